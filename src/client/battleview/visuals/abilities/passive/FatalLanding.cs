using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The units below move aside before the caster lands. The ground breaks at the impact.</summary>
[Shows(TriggeredAbilityType.FatalLandingAbility)]
public sealed class FatalLandingAbilityVisuals : StyledPassiveVisuals
{
    protected override AbilityVisualsConfig Config => new(base.Config.Options | AbilityVisualsOption.IgnoreHitTiles);
    protected override bool IsAlwaysSeen => true;

    protected override IEnumerator Show()
    {
        // The landing runs separately, because the movement to it begins only after this method has ended.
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
