using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The shell explodes where it lands, and its splinters hold the units that they reach.</summary>
[Shows(ActiveAbilityType.FestrangMortar)]
public sealed class FestrangMortarVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        if (GetInitialTarget() is not { } place) yield break;
        yield return Throw(place);
        // The damage comes from the shell, so there is no further shot.
        if (HitTargets.Exists(IsLeft)) yield return Pulse(place);
        else Crash(place);
        yield return Splinter(place, [
            .. GetEffectRefreshingUnits(EffectType.Pinned), .. GetEffectRefreshingUnits(EffectType.Contaminated), .. GetEffectRefreshingTiles(EffectType.Pinned), .. GetEffectRefreshingTiles(EffectType.Contaminated),
        ]);
    }
}
