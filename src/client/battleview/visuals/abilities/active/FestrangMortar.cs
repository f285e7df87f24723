using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>It bursts where it lands, and its splinters hold whom they reach.</summary>
[Shows(ActiveAbilityType.FestrangMortar)]
public sealed class FestrangMortarVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        if (GetInitialTarget() is not { } place) yield break;
        yield return Throw(place);
        // Whoever is hurt is so by the shell, and not by another shot.
        if (HitTargets.Exists(IsLeft)) yield return Pulse(place);
        else Crash(place);
        yield return Splinter(place, [
            .. GetEffectRefreshingUnits(EffectType.Pinned), .. GetEffectRefreshingUnits(EffectType.Contaminated), .. GetEffectRefreshingTiles(EffectType.Pinned), .. GetEffectRefreshingTiles(EffectType.Contaminated),
        ]);
    }
}
