using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The rock stays where it fell.</summary>
[Shows(ActiveAbilityType.Meteorite)]
public sealed class MeteoriteVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Bombard();
        yield return Summon();
    }
}
