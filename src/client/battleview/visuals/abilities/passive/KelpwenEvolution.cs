/*
 * Swells and shrinks the caster's body before the inherited summoning. The resizing is skipped if
 * the caster has no shared visuals or is dead, but the summoning runs in any case.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The unit swells and shrinks, and then changes into another one.</summary>
[Shows(
    TriggeredAbilityType.KelpwenEggEvolution, TriggeredAbilityType.KelpwenTadpoleEvolution, TriggeredAbilityType.KelpwenFrogEvolution,
    TriggeredAbilityType.KelpwenNpcEggEvolution, TriggeredAbilityType.KelpwenNpcTadpoleEvolution, TriggeredAbilityType.KelpwenNpcFrogEvolution)]
public sealed class KelpwenTadpoleEvolutionVisuals : SummoningGrowingVisuals
{
    public float EvolutionDelay = 0.3f, UpscaleAmount = 2, DownscaleAmount = 0.8f, ScaleUpTime = 0.2f, ScaleDownTime = 0.2f;

    protected override IEnumerator Show()
    {
        if (PewPewSharedVisuals.Of(Caster) is { } body && !Caster.IsDead())
        {
            yield return Utils.Flow.Wait.WaitForSeconds(EvolutionDelay);
            Caster.HideHealthAndArmorBar(1);
            yield return Resize(body, 1, UpscaleAmount, ScaleUpTime);
            // With the default values the body goes from scale 1 to 2 and then to 0.8, where it
            // stays, because nothing here sets it back.
            yield return Resize(body, UpscaleAmount, DownscaleAmount, ScaleDownTime);
            if (!Caster.IsNullOrDisposed()) Utils.Actions.Animate.PlayCasterPassiveAbilityAnimationNow();
        }
        yield return base.Show();
    }

    private static IEnumerator Resize(PewPewSharedVisuals body, float from, float to, float seconds) => AbilityVisualsUtils.MoveActions.Over(seconds, share =>
    {
        // The body may be gone before the time is over, so each step checks it.
        if (body != null) body.Resize(float.Lerp(from, to, share));
    });
}
