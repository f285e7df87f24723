/*
 * Brings a hidden unit back at its new position. The move is executed first, so that sign, dust
 * and crash appear where the unit comes up, and the coroutine ends only when the caster is idle
 * again.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The unit comes up at another place and attacks at once.</summary>
[Shows(ActiveAbilityType.Burrowers_Appear, ActiveAbilityType.TunnelingHorror_Appear)]
public sealed class BurrowersAppearVisuals : AActiveAbilityVisualsBase
{
    private const float FadeTime = 0.25f;

    protected override IEnumerator ExecuteInternal()
    {
        var move = RootGroup.GetStepMessagesRecursively(step => step.Type == StepType.ChangePosition && step.EntityId == Caster.EntityId).FirstOrDefault();
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessages(move!);
        // The caster can be gone once the move has been played.
        if (Caster!.IsNullOrDisposed()) yield break;
        ShowSign();
        ShowAt(Caster, "dust", 1.6f);
        Crash(Caster, 0.9f);
        // Undoes the ShowPlace(false) with which BurrowersVisuals ends.
        Caster.PooledView.ShowPlace(true);
        Caster.PlayFadeIn(fadeTime: FadeTime);
        Caster.SetAnimatorTrigger(Engine.Animator.Hash("Appear"));
        Caster.ShowHealthAndArmorBar();
        yield return Utils.Flow.Wait.WaitForSeconds(FadeTime);
        yield return Utils.Flow.Wait.WaitForCasterIsIdle();
    }
}
