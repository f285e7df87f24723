using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Friends come, all get faster, and the caster is off already.</summary>
[Shows(ActiveAbilityType.Hurrok)]
public sealed class HurrokVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Summon(Arrival.OnFoot, apart: 0);
        yield return Bless();
        yield return Run();
    }
}
