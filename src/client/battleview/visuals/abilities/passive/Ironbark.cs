/*
 * Plays the healing through the base class and skips the armour messages in Heal, so that Show can
 * run them afterwards in sequence and close with a repair effect.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The health is restored first, and then the armour.</summary>
[Shows(TriggeredAbilityType.Ironbark)]
public sealed class IronbarkVisuals : BlessingVisuals
{
    public float SecondsToWaitBetweenHealAndRepair = 0.3f;

    protected override IEnumerator Show()
    {
        yield return base.Show();
        var repairs = Utils.Stream.Messages.GetUnexecuted(GetStepMessages(StepType.RestoreArmorInfo));
        if (repairs.Count == 0) yield break;
        // The pause separates two visible steps, so without a heal message the armour follows at
        // once.
        if (GetStepMessage(StepType.HealInfo) != null) yield return Utils.Flow.Wait.WaitForSeconds(SecondsToWaitBetweenHealAndRepair);
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesInSequence(repairs);
        Caster?.PlayRepairEffect();
    }

    protected override void Heal(IMessage message)
    {
        if (message.Step?.Type != StepType.RestoreArmorInfo) base.Heal(message);
    }
}
