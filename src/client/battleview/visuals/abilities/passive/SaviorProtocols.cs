using System.Collections;
using Art;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>The protector flies between the attacker and the target at the first hit, takes all hits, and returns after the last one.</summary>
[Shows(TriggeredAbilityType.SaviorProtocols)]
public sealed class SaviorProtocolsVisuals : DivertingVisuals
{
    private const float DefendDistance = 1.2f, FlyTime = 0.2f, FlyTimeBack = 0.3f;

    protected override IEnumerator Show()
    {
        var transfer = GetStepMessage(StepType.TransferDamage);
        var (attacker, guarded) = (Utils.Stream.Info.GetUnit(transfer, TagKey.Caster_Id), Utils.Stream.Info.GetUnit(transfer, TagKey.Original_Target_Id));
        if (Caster!.IsNullOrDisposed() || guarded!.IsNullOrDisposed())
        {
            if (transfer != null && guarded == null) KalnViewLogger.Log("Saviour Protocol visuals were not executed because messages were out of order", LogTopic.BattleVisuals, LogLevel.Warning);
            yield return Divert();
            yield break;
        }
        // The message is marked as executed, because it would be played again at the end of the attack otherwise.
        transfer!.SetExecuted();
        var home = Caster.CalculatePositionBasedOnCurrentTiles();
        var between = guarded!.Position + ((attacker?.Position ?? home) - guarded.Position).NormalizedOrZero() * DefendDistance;
        if (Utils.Stream.Messages.IsFirstMessageWithSameTypeAndEntityInParentGroup(RootGroup))
        {
            // The protector turns during his flight, so that he faces the attacker from his new place.
            if (attacker is { IsDisposed: false }) Utils.Flow.Wait.StartManagedCoroutine(Utils.Actions.Rotate.WaitForCasterRotationTowards(home + attacker.Position - between));
            Caster.StartPassiveAbilityTimeline();
            yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(Caster, home, between, FlyTime);
        }
        // Three units stand close together here, so the light is small.
        foreach (var target in HitTargets.ToArray()) Utils.Flow.Execute.HitTarget(target, AbilityArt.Effect("burst", Element.Steel), false, hitEffectScale: 0.5f);
        if (!Utils.Stream.Messages.IsLastMessageWithSameTypeAndEntityInParentGroup(RootGroup)) yield break;
        // The group waits until all hits were played, and then for the protector's return.
        yield return Utils.Flow.Wait.WaitWhile(() => HitTargets.Exists(target => !target.WasExecuted)
            || RootGroup.Parent?.GetGroupMessages(other => other != RootGroup && other.Source == RootGroup.Source && other.EntityId == RootGroup.EntityId).Exists(other => !other.WasExecuted) == true);
        if (!Caster.IsNullOrDisposed() && !Caster.IsDead()) yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(Caster, Caster.Position, home, FlyTimeBack);
    }
}
