/*
 * Plays the caster's own hit with a burst and then runs its stat changes in sequence. Without a
 * caster view or a stat change nothing is shown.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The strong attack also hurts the attacker.</summary>
[Shows(TriggeredAbilityType.PowerTrip)]
public sealed class PowerTripVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        if (Caster.IsNullOrDisposed() || Utils.Stream.Messages.GetStatChangeMessages(Caster) is not { Count: > 0 } changes) yield break;
        Caster.PlayOnlyHitAnimation();
        ShowAt(Caster, "burst", 0.8f);
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesInSequence(changes);
    }
}
