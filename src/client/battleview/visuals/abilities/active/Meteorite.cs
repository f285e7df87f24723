using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The rock remains where it has fallen.</summary>
[Shows(ActiveAbilityType.Meteorite)]
public sealed class MeteoriteVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Bombard();
        yield return Summon();
    }
}
