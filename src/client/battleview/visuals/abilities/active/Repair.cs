/*
 * Shows three repairs. Two take their sequence from BlessAbilityVisuals, one of them with the
 * normal attack animation, while the galvanic one runs its own, from the sign to the repair
 * messages.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>A repair with a current that hits enemies nearby.</summary>
[Shows(ActiveAbilityType.Repair_GalvanicField)]
public sealed class Repair_GalvanicFieldVisuals : AActiveAbilityVisualsBase
{
    protected override IEnumerator ExecuteInternal()
    {
        ShowSign();
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget();
        // Without an initial target only the lights are left out; the animation and the messages
        // still run.
        if (GetInitialTarget() is { } machine)
        {
            Shine(StyledVisualsExtensions.MiddleOf(Caster), machine, 1.2f);
            ShowAt(machine, "dome", 1.1f);
        }
        Utils.Actions.Animate.PlayCasterActiveAbilityAnimationNow();
        // The repair messages stay behind this wait, so the healing matches the gesture.
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(Caster, "heal", delay1Frame: true);
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesInParallel(GetStepMessages(StepType.RepairInfo));
    }
}

/// <summary>The caster repairs with the tool that is also his weapon.</summary>
[Shows(ActiveAbilityType.Repair)]
public sealed class RepairVisuals : BlessAbilityVisuals
{
    protected override void Animate() => Utils.Actions.Animate.PlayCasterNormalAttackAnimationNow();
}

[Shows(ActiveAbilityType.BattleTinkererRepair)]
public sealed class BattleTinkererRepairVisuals : BlessAbilityVisuals;
