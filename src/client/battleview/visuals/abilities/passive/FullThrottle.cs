using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The machine flies over the board out of control and explodes.</summary>
[Shows(TriggeredAbilityType.FullThrottle)]
public sealed class FullThrottleVisuals : StyledPassiveVisuals
{
    private const float FlyingTime = 1, FlyingLoopHeight = 10, Radius = 4.5f, EndScale = 1.6f, FadeTime = 0.1f;
    protected override bool Shakes => true;

    protected override IEnumerator Show()
    {
        if (GetStepMessage(StepType.DirectlyKillUnit) == null || Caster.IsNullOrDisposed()) yield break;
        var (start, size, side) = (Caster.Position, Caster.Transform.LocalScale, Rng.Range(0, 2) * 2 - 1);
        var wake = Utils.Effects.Instantiate.InstantiateEffectOn(AbilityArt.LastingEffect("trail", Element, 0.9f), Caster, UnitViewPivotPoint.Chest);
        yield return AbilityVisualsUtils.MoveActions.Over(FlyingTime, share =>
        {
            if (Caster.IsNullOrDisposed()) return;
            // The flight is a circle that begins and ends at the machine's place.
            var (sin, cos) = MathF.SinCos(share * MathF.Tau);
            Caster.UpdatePosition(start + new Vector3(side * (1 - cos) * Radius, MathF.Sin(share * MathF.PI) * FlyingLoopHeight, sin * Radius));
            Caster.Transform.Rotation = Turn.Towards(new Vector3(side * sin, 0, cos));
            Caster.Transform.LocalScale = size * (1 + (EndScale - 1) * MathF.Sin(share * MathF.PI));
        });
        Utils.Effects.Fade.FadeOutAndDestroy(wake);
        // Only the explosion is heard.
        Utils.Effects.Sound.PreventRegularDeathSound(Caster);
        Crash(Caster, 1.2f);
        // The machine disappears, because no body is left.
        if (!Caster.IsNullOrDisposed()) Caster.PlayFinalFade(null, FadeTime);
    }
}
