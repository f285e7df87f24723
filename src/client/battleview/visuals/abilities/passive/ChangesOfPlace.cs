/*
 * Shows units that trade places, jump, shield others or run away. Simple swaps and steps use one
 * inherited move, while the longer coroutines read the steps of their message group to learn who
 * moves and where to. They test units for being gone before use, partly again after a wait,
 * because the battle goes on meanwhile. SaviorProtocolsVisuals spreads one scene over several
 * blows and keeps no field for it: the message stream tells which blow is first or last.
 */
using System.Collections;
using Art;
using KalnBattle;
using KalnCore;

namespace KalnClient;

// Who changes places, comes between others, or runs

/// <summary>A step aside, faster than the eye.</summary>
[Shows(TriggeredAbilityType.JestersPanoply)]
public sealed class JestersPanoplyVisuals : SteppingVisuals
{
    protected override IEnumerator Show() => Teleport();
}

[Shows(TriggeredAbilityType.SorcerousFacade_Switch)]
public sealed class SorcerousFacade_SwitchVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Swap();
}

/// <summary>The guard takes the place of whom it has sworn to.</summary>
[Shows(TriggeredAbilityType.SwornProtector_Protect)]
public sealed class SwornProtector_ProtectVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Swap();
}

/// <summary>Away, and down on whoever is there, who is thrown aside.</summary>
[Shows(TriggeredAbilityType.Bounce)]
public sealed class BounceVisuals : StyledPassiveVisuals
{
    private const float BounceDuration = 0.5f, ArcHeight = 4, ScaleAtPeak = 1.1f;
    protected override GroupMessage GetMainGroup() => FindBlows();
    protected override bool IsAlwaysSeen => OwnMoves().Count > 0;

    protected override IEnumerator Show()
    {
        var jump = OwnMoves();
        if (jump.Count > 0)
        {
            ShowAt(Caster, "dust", 1.2f);
            yield return Utils.Actions.Move.MoveInArcCoroutine(Caster, Caster.Position, EndOf(Caster, jump), BounceDuration, ArcHeight, ScaleAtPeak);
            Crash(Caster);
        }
        // Goes over a copy, so a strike that changes HitTargets can't break the loop.
        foreach (var target in HitTargets.ToArray()) Strike(target);
        // The tile is free only when whoever stood there has left it.
        Push();
        if (jump.Count > 0) Arrive(Caster, jump);
    }
}

/// <summary>The protector flies between the two at the first blow, takes all of them, and returns after the last one.</summary>
[Shows(TriggeredAbilityType.SaviorProtocols)]
public sealed class SaviorProtocolsVisuals : DivertingVisuals
{
    private const float DefendDistance = 1.2f, FlyTime = 0.15f, FlyTimeBack = 0.25f;

    protected override IEnumerator Show()
    {
        var transfer = GetStepMessage(StepType.TransferDamage);
        // In the transfer step Caster_Id is the attacker and Original_Target_Id the unit that was
        // meant. The protector is Caster itself.
        var (attacker, guarded) = (Utils.Stream.Info.GetUnit(transfer, TagKey.Caster_Id), Utils.Stream.Info.GetUnit(transfer, TagKey.Original_Target_Id));
        if (Caster!.IsNullOrDisposed() || guarded!.IsNullOrDisposed())
        {
            // Warns only if there is a transfer whose guarded unit can't be found. A missing
            // transfer or a disposed unit falls back to Divert without a word.
            if (transfer != null && guarded == null) KalnViewLogger.Log("Saviour Protocol visuals were not executed because messages were out of order", LogTopic.BattleVisuals, LogLevel.Warning);
            yield return Divert();
            yield break;
        }
        // What is left of the group when the attack ends would be shown once more.
        transfer!.SetExecuted();
        // Taken from the tiles and not from Position, because at a later blow the protector
        // already hovers between the two.
        var home = Caster.CalculatePositionBasedOnCurrentTiles();
        // A point 1.2 from the guarded unit towards the attacker: with the guarded at 0 and the
        // attacker at 5 on one axis, it is 1.2. If the attacker is missing, home gives the
        // direction; if both points are the same, the direction is zero and the goal is the
        // guarded unit's own position.
        var between = guarded!.Position + ((attacker?.Position ?? home) - guarded.Position).NormalizedOrZero() * DefendDistance;
        if (Utils.Stream.Messages.IsFirstMessageWithSameTypeAndEntityInParentGroup(RootGroup)) yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(Caster, home, between, FlyTime);
        // Three stand in one place, and much light would hide them all.
        foreach (var target in HitTargets.ToArray()) Utils.Flow.Execute.HitTarget(target, AbilityArt.Effect("burst", Element.Steel), false, hitEffectScale: 0.5f);
        // Blows before the last one end here and leave the protector in between, ready for the
        // next.
        if (!Utils.Stream.Messages.IsLastMessageWithSameTypeAndEntityInParentGroup(RootGroup)) yield break;
        // Waits for the groups with the same source and entity under the same parent. Without a
        // parent the comparison is null == true, which is false, so there is no wait.
        yield return Utils.Flow.Wait.WaitWhile(() => RootGroup.Parent?.GetGroupMessages(other => other.Source == RootGroup.Source && other.EntityId == RootGroup.EntityId).Exists(other => !other.WasExecuted) == true);
        // Tested again, since the caster may have died during the wait.
        if (!Caster.IsNullOrDisposed() && !Caster.IsDead()) yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(Caster, Caster.Position, home, FlyTimeBack);
    }
}

/// <summary>Whoever has lost heart runs, and is gone.</summary>
[Shows(TriggeredAbilityType.BattleFatigue)]
public sealed class BattleFatigueVisuals : StyledPassiveVisuals
{
    private const int Steps = 2;
    private const float FadeTime = 0.4f;
    protected override bool IsAlwaysSeen => GetStepMessage(StepType.UnitFled) != null;

    protected override IEnumerator Show()
    {
        // An execution is another ability's to show.
        if (GetStepMessage(StepType.UnitFled) is not { WasExecuted: false } flight || GetGroupMessage(TriggeredAbilityType.SummaryExecution) != null || Caster!.IsNullOrDisposed()) yield break;
        var feared = Utils.Stream.Info.GetEntityId(TagKey.Attacker_Id);
        var goal = Utils.Board.Tiles.GetFurthestTileViewAwayFromSource(Caster.EntityId, feared, Steps);
        Utils.Flow.Execute.ExecuteMessage(flight);
        Caster.HideHealthAndArmorBar(1);
        ShowAt(Caster, "dust", 1.2f);
        // If no tile was found, the unit keeps its place: it looks at its own position, and only
        // the fade plays.
        Caster.LookAt(goal?.Position ?? Caster.Position);
        Caster.PlayFinalFade(null, FadeTime);
        if (goal != null) yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(Caster, Caster.Position, goal.Position, FadeTime);
    }
}

/// <summary>Who runs is shot by his own side.</summary>
[Shows(TriggeredAbilityType.SummaryExecution)]
public sealed class SummaryExecutionVisuals : StyledPassiveVisuals
{
    private const int Shots = 2, Steps = 2;
    private const float BetweenShots = 0.12f, RunTime = 0.4f;

    protected override IEnumerator Show()
    {
        // The victim is the unit named by the RemoveUnit step, and not one from HitTargets.
        if (GetStepMessage(StepType.RemoveUnit) is not { } removal || Utils.Board.Units.Get(removal.EntityId) is not { IsDisposed: false } target || Caster!.IsNullOrDisposed()) yield break;
        target.ShowFledFlyout();
        if (Utils.Board.Tiles.GetFurthestTileViewAwayFromSource(target.EntityId, Caster.EntityId, Steps) is { } goal)
        {
            target.LookAt(goal.Position);
            yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(target, target.Position, target.CalculatePositionBasedOnTile(goal), RunTime);
        }
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowards(target);
        yield return LetGo();
        // Starts at the full number instead of counting up shot by shot. If the first dart lands
        // before the second leaves, it goes from 2 to 1 and not to 0.
        var flying = Shots;
        for (var i = 0; i < Shots; i++)
        {
            Utils.Effects.Projectiles.SpawnProjectile(AbilityArt.Light(Element, "dart"), Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position, StyledVisualsExtensions.MiddleOf(target),
                onHit: _ => ShowAt(target, "burst"), onFinish: () => flying--);
            yield return Utils.Flow.Wait.WaitForSeconds(BetweenShots);
        }
        yield return Utils.Flow.Wait.WaitWhile(() => flying > 0);
        // The target may have been disposed while the darts were in the air.
        if (target.IsDisposed) yield break;
        target.ShowExecutedFlyout();
        Utils.Actions.Death.PlayDead(target);
    }
}
