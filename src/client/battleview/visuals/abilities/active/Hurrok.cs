using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Friends arrive and all of them become faster, while the caster already moves on.</summary>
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
