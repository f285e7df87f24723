using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The water around the unit freezes, and the unit grows.</summary>
[Shows(TriggeredAbilityType.Slush)]
public sealed class SlushVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        yield return Lay("ring");
        yield return Draw(GetEffectRefreshingTiles(EffectType.Ice));
    }
}
