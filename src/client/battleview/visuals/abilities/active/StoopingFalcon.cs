using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>A bird of prey flies over the line in front of its owner.</summary>
[Shows(ActiveAbilityType.Brem_StoopingFalcon)]
public sealed class StoopingFalconVisuals : FalconryVisuals
{
    protected override IEnumerator Show()
    {
        if (Way is var way && way != default) yield return TakeOff(Caster.Position + way * 2 + new Vector3(0, 5.5f, 0), way, this.Closeness);
        yield return Pass(2, follows: true);
    }
}
