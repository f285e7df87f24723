using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Whoever is there gives way before it comes down. The ground breaks when it does.</summary>
[Shows(TriggeredAbilityType.FatalLandingAbility)]
public sealed class FatalLandingAbilityVisuals : StyledPassiveVisuals
{
    protected override AbilityVisualsConfig Config => new(base.Config.Options | AbilityVisualsOption.IgnoreHitTiles);
    protected override bool IsAlwaysSeen => true;

    protected override IEnumerator Show()
    {
        // The way begins when this is over.
        Run(Land(Caster));
        yield break;
    }

    private IEnumerator Land(AUnitView unit)
    {
        yield return Utils.Flow.Wait.WaitForMoveToFinish(unit, waitForNextMove: true);
        if (unit.IsNullOrDisposed() || unit.IsDead()) yield break;
        Crash(unit, 0.8f);
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound("impact"));
    }
}
