/*
 * Holds back the damage messages of the additional hits until the attacker's animation reaches
 * "fire_remaining", then executes them in sequence.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Plays the additional hits together with the last shots of the attacker.</summary>
[Shows(EffectType.MasterAnnihilator_extraHit)]
public sealed class MasterAnnihilator_extraHitEffectVisuals : DefaultTriggeredEffectVisuals
{
    protected override IEnumerator ExecuteAdditionalHitsInternal(GroupMessage groupMessage)
    {
        var damage = groupMessage.GetGroupMessages(GroupType.Damage);
        var attacker = Utils.Stream.Info.GetUnit(groupMessage.GetStepMessage(StepType.Info), TagKey.Attacker_Id);
        // Without damage or an attacker it ends here, since there would be nothing to show or no
        // animation to wait for.
        if (damage.Count == 0 || attacker == null) yield break;
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(attacker, "fire_remaining", delay1Frame: true);
        Utils.Flow.Execute.ExecuteMessagesInSequence(damage);
    }
}
