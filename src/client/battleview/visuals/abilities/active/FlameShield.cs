using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>All fires around end in a shield.</summary>
[Shows(ActiveAbilityType.FlameShield)]
public sealed class FlameShieldVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Draw([.. GetEffectRefreshingTiles(EffectType.Fire), .. GetRemainingArmorChangingUnits()]);
        AddShield();
        yield return Bless();
    }
}
