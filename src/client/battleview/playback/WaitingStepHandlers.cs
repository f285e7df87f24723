/*
 * Plays single steps of a battle: units and machines that arrive, move or leave, turns, and the
 * end of the match. Each handler starts its visuals in ExecuteInternal and calls Finish when the
 * battle may go on, either from a callback of the view or HUD, or at once if there is nothing to
 * wait for. Handlers that keep a view deregister their callback from it in Abort.
 * PrepareTurnStepHandler stores the current player in the shared MatchView and
 * StartTurnStepHandler reads it there, so they must run in this order.
 */
using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>Adds a unit, and finishes when it has arrived, or at once if it can't be shown.</summary>
public sealed class AddUnitStepHandler(IKalnGameViews views, EntityId? lookAtId, EntityId? lookAwayFromId, IKalnGameHud hud) : AStepHandlerBase
{
    private UnitView? _unitView;

    protected override void ExecuteInternal()
    {
        var tags = Step.Tags;
        AddUnitOptions options = new(
            tags.GetValueOrDefault(TagKey.UnitStats_IsBoss) == 1, tags.GetValueOrDefault(TagKey.Unit_IsSummoned) == 1,
            lookAtId is { } lookAt ? views.GetBoardElementView(lookAt) : null, lookAwayFromId is { } lookAway ? views.GetBoardElementView(lookAway) : null);
        // The owner is read without a fallback, so the step must carry it, while a missing parent
        // becomes id 0. The view comes back through the out parameter and stays null if the unit
        // can't be shown.
        views.AddUnit(
            Step.EntityId, (EntityId)tags[TagKey.Unit_Owner_Id], (EntityId)tags.GetValueOrDefault(TagKey.Unit_Parent_Id), Step.ParseUnitFeetTileIds(),
            options, OnFinishedSpawning, out _unitView);

        // Sound and HUD react when the unit is added, not when it has arrived. A missing tag
        // counts as the source with the value 0.
        var source = (SpawnSource)tags.GetValueOrDefault(TagKey.Unit_SpawnSource);
        if (source == SpawnSource.AfterTurn) SoundPlayer.Instance?.OnOnslaughtSpawnEnemyInCastle();
        else if (source == SpawnSource.Drafting) SoundPlayer.Instance?.OnUnitDeploy();
        hud.HandleOnUnitAdded(Step.EntityId, source == SpawnSource.Drafting);
        if (_unitView == null) Finish();
    }

    public override void Abort() => _unitView?.DeregisterOnFinishedSpawning(OnFinishedSpawning);

    /// <summary>
    /// A named method rather than a lambda, so that Abort can pass a delegate equal to the
    /// registered one.
    /// </summary>
    private void OnFinishedSpawning(AUnitView? unitView) => Finish();
}

/// <inheritdoc cref="AddUnitStepHandler"/>
public sealed class AddMachineStepHandler(IKalnGameViews views, EntityId? lookAtId, EntityId? lookAwayFromId) : AStepHandlerBase
{
    private MachineView? _machineView;

    protected override void ExecuteInternal()
    {
        AddUnitOptions options = new(
            false, false, lookAtId is { } lookAt ? views.GetBoardElementView(lookAt) : null,
            lookAwayFromId is { } lookAway ? views.GetBoardElementView(lookAway) : null);
        // Owner and team must both be in the tags. Unlike units, machines get no parent or tiles
        // from the step here.
        views.AddMachine(
            Step.EntityId, (EntityId)Step.Tags[TagKey.Unit_Owner_Id], (TeamId)Step.Tags[TagKey.Team_Index], options, OnFinishedSpawning, out _machineView);
        if (_machineView == null) Finish();
    }

    public override void Abort() => _machineView?.DeregisterOnFinishedSpawning(OnFinishedSpawning);

    private void OnFinishedSpawning(AUnitView? unitView) => Finish();
}

/// <inheritdoc cref="AddUnitStepHandler"/>
public sealed class ResurrectStepHandler(IKalnGameViews views, EntityToTriggeredEffectVisualsMap triggeredEffectVisualsMap) : AStepHandlerBase
{
    private UnitView? _unitView;

    protected override void ExecuteInternal()
    {
        var tags = Step.Tags;
        // The unit comes back under the same id, so the map's entry for it is cleared before the
        // view is revived.
        triggeredEffectVisualsMap.ClearEntity(Step.EntityId);
        // True only if the passive ability is TimeFlux and the step has no tag for an active
        // ability. A step with both tags therefore passes 0 to ResurrectUnit, and one with only
        // the passive TimeFlux passes 1.
        bool isTimeFlux = !tags.ContainsKey(TagKey.Active_Ability_Type)
            && tags.TryGetValue(TagKey.Passive_Ability_Type, out int ability) && ability == (int)TriggeredAbilityType.TimeFlux;
        views.ResurrectUnit(
            Step.EntityId, (EntityId)tags[TagKey.Unit_Owner_Id], Step.ParseUnitFeetTileIds(), tags.GetValueOrDefault(TagKey.Unit_IsSummoned) == 1,
            tags[TagKey.UnitStats_NumberOfMembers], OnFinishedSpawning, isTimeFlux ? 1 : 0, out _unitView);
        if (_unitView == null) Finish();
    }

    public override void Abort() => _unitView?.DeregisterOnFinishedSpawning(OnFinishedSpawning);

    private void OnFinishedSpawning(AUnitView? unitView) => Finish();
}

/// <summary>Moves a unit by one step, and finishes when it has arrived.</summary>
public sealed class ChangePositionStepHandler(IKalnGameViews views) : AStepHandlerBase
{
    private readonly IKalnGameViews _views = views;

    /// <summary>
    /// The name can be asked for before a step is set, and then it is only the class name. Without
    /// a view it shows the entity's id instead; the cast to object lets both types stand in one
    /// expression.
    /// </summary>
    public override string Name => Step is null
        ? nameof(ChangePositionStepHandler)
        : $"{nameof(ChangePositionStepHandler)}(Unit: {(object?)_views.GetUnitView(Step.EntityId) ?? Step.EntityId})";

    protected override void ExecuteInternal()
    {
        if (_views.GetUnitView(Step.EntityId) is { } view)
        {
            // An attack that kills may also push its target, but the body stays where it was hit.
            if (view.IsDead()) Finish();
            else view.Move([UnitMovementPathNodeFromStep(Step, _views)], Finish, true);
            return;
        }
        // A missing view is logged and the step still finishes, as no movement would ever call
        // Finish and the battle would stand still.
        KalnViewLogger.Log(
            "ChangePositionStepHandler.ExecuteInternal: cannot find UnitView", LogTopic.BattleVisuals, LogLevel.Error,
            StackDict.New("id", Step.EntityId, "isBattleOver", _views.IsBattleOver()));
        Finish();
    }

    /// <summary>
    /// Shared with User_MoveUnit_GroupHandler, which collects several nodes before it moves the
    /// unit. A missing Is_Last_Tile counts as true, so only a value other than 1, such as 0, marks
    /// a tile that isn't the last. A missing Is_Switch counts as false.
    /// </summary>
    public static UnitMovementPathNode UnitMovementPathNodeFromStep(StepMessage step, IKalnGameViews views) =>
        new(
            views.GetTileViews(step.ParseUnitFeetTileIds()), !step.Tags.TryGetValue(TagKey.Is_Last_Tile, out int isLast) || isLast == 1,
            step.Tags.GetValueOrDefault(TagKey.Is_Switch) == 1);
}

/// <summary>Lets a unit die or leave, and removes it from the board. The battle waits only for the death of a boss that ends it.</summary>
public sealed class RemoveUnitStepHandler(IKalnGameHud hud, IKalnGameViews views, IVisualBattleQuery battleQuery, Behaviour routineStarter) : AStepHandlerBase
{
    private AUnitView? _dyingUnit;
    /// <summary>
    /// Set before the death callback is registered, because OnDeath decides by it whether to finish
    /// the step or to remove the unit.
    /// </summary>
    private bool _staysOnBoard;

    protected override void ExecuteInternal()
    {
        if (views.GetUnitView(Step.EntityId) is not { } unit)
        {
            Finish();
            return;
        }
        _dyingUnit = unit;
        _staysOnBoard = unit.IsBoss && battleQuery.HasVictoryCondition(VictoryConditionType.KillEnemyBossUnit);
        // A step without the tag means death. Only a tag with another value than 1, such as 0,
        // lets the unit leave alive.
        bool isDying = !Step.Tags.TryGetValue(TagKey.Unit_IsDying, out int dying) || dying == 1;
        if (isDying)
        {
            hud.HandleDyingUnit(Step.EntityId);
            unit.PlayDeadOrOverkillIfNotAlready(Step.Tags.GetValueOrDefault(TagKey.Unit_WasOverkilled) == 1);
            unit.RegisterOnDeath(OnDeath);
        }
        else
        {
            Remove();
        }
        // Units that leave alive are registered here as well.
        hud.RegisterDeadUnit(Step.EntityId);

        // If the boss leaves alive, or if its death is prevented, there is nothing to wait for.
        if (!_staysOnBoard || !isDying || unit.State is not (UnitState.Dying or UnitState.Dead)) Finish();
    }

    /// <summary>
    /// After this the death no longer leads to OnDeath, so it neither finishes the step nor starts
    /// the removal.
    /// </summary>
    public override void Abort() => _dyingUnit?.DeregisterOnDeath(OnDeath);

    /// <summary>
    /// A boss that stays is left on the board, and its death ends the wait. For other units
    /// ExecuteInternal finishes the step itself, so here only the removal is left to do.
    /// </summary>
    private void OnDeath(AUnitView unitView)
    {
        if (_staysOnBoard) Finish();
        else Remove();
    }

    /// <summary>
    /// Called only after _dyingUnit has been set. The routine starts from the callback of
    /// PlayRemove, so the view is disposed of after that has played.
    /// </summary>
    private void Remove() => _dyingUnit!.PlayRemove(() => routineStarter.Run(RemoveWhenAbilityVisualsDone(_dyingUnit, views)), 0.5f);

    /// <summary>Removes the unit after the visuals of its ability have ended. They belong to the unit, so the battle would wait for them forever otherwise.</summary>
    internal static IEnumerator RemoveWhenAbilityVisualsDone(AUnitView unit, IKalnGameViews views)
    {
        KalnViewLogger.AddBreadcrumb("RemoveUnitStepHandler: RemoveUnitWhenAbilityVisualsDone {0}", unit.Id);
        while (!unit.IsNullOrDisposed() && unit.HasRunningAbilityVisuals()) yield return new WaitSeconds(1);
        // The loop also ends when something else has disposed of the unit, and then it must not be
        // disposed of again. As the visuals are checked once a second, removal can come up to
        // about a second after their end; without visuals there is no wait.
        if (unit.IsNullOrDisposed()) yield break;
        if (unit is UnitView unitView) views.DisposeUnit(unit.Id, unitView);
        else if (unit is MachineView machineView) views.DisposeMachine(unit.Id, machineView);
    }
}

/// <summary>Removes a machine. The battle continues at once.</summary>
public sealed class RemoveMachineStepHandler(IKalnGameHud hud, IKalnGameViews views, Behaviour routineStarter) : AStepHandlerBase
{
    private MachineView? _dyingMachine;

    protected override void ExecuteInternal()
    {
        if (views.GetMachineView(Step.EntityId) is { } machine)
        {
            _dyingMachine = machine;
            // As for units, a missing tag means death, so only a present value other than 1
            // removes the machine without playing its death.
            if (Step.Tags.TryGetValue(TagKey.Unit_IsDying, out int dying) && dying != 1)
            {
                Remove(machine);
            }
            else
            {
                hud.HandleDyingUnit(Step.EntityId);
                machine.PlayDeadOrOverkillIfNotAlready(false);
                machine.RegisterOnDeath(Remove);
            }
        }
        // Reached in every case, also without a view, so the death and removal go on while later
        // steps play.
        Finish();
    }

    public override void Abort() => _dyingMachine?.DeregisterOnDeath(Remove);

    private void Remove(AUnitView machine)
    {
        // A dying machine is registered as dead only when its death callback comes, whereas
        // RemoveUnitStepHandler does so while the step executes.
        hud.RegisterDeadUnit(machine.Id);
        machine.PlayRemove(() => routineStarter.Run(RemoveUnitStepHandler.RemoveWhenAbilityVisualsDone(machine, views)), 0.5f);
    }
}

/// <summary>Shows the end of the match, with a short delay unless a player has surrendered. The same handler is used for the whole battle.</summary>
public sealed class FinishMatchStepHandler(
    IKalnGameHud hud, IUnitSelectionFsmStateChanger unitSelectionFsm, Behaviour routineStarter, IVisualBattleQuery visualBattleQuery, IKalnGameViews views)
    : AStepHandlerBase
{
    /// <summary>
    /// The delayed end that is still pending, or null. As the handler is used again, a leftover
    /// routine has to be stopped before a new end is shown.
    /// </summary>
    private Routine? _waiting;

    protected override void ExecuteInternal()
    {
        unitSelectionFsm.FinishMatch();
        var reason = (BattleWinnerReason)Step.Tags.GetValueOrDefault(TagKey.Match_Winner_Reason);
        KalnViewLogger.Log($"FinishMatchStepHandler: Start: {reason}", LogTopic.BattleVisuals, LogLevel.Info);
        // A winner decides first, and Match_Lost counts only without one. With neither tag the HUD
        // isn't told to finish, and only the step ends.
        if (Step.Tags.TryGetValue(TagKey.Match_Winner, out int winner))
        {
            if (reason == BattleWinnerReason.EnemySurrendered)
            {
                // Stops a delayed end that may still be pending, which would otherwise finish the
                // HUD a second time.
                Abort();
                FinishMatch();
            }
            else
            {
                // When the rounds have run out, the losing side's machines stay intact.
                if (reason != BattleWinnerReason.OutOfRounds) DestroyMachinesOfEnemies((EntityId)winner);
                FinishMatchSoon();
            }
        }
        else if (Step.Tags.ContainsKey(TagKey.Match_Lost))
        {
            FinishMatchSoon();
        }
        // The step ends at once, even if the HUD is finished a second later by the routine.
        Finish();
    }

    public override void Abort()
    {
        routineStarter.Stop(_waiting);
        _waiting = null;
    }

    private void DestroyMachinesOfEnemies(EntityId winner)
    {
        var enemies = visualBattleQuery.GetEnemyPlayerIds(winner);
        foreach (var machine in views.GetAllMachineViews())
        {
            if (enemies.Contains(machine.PlayerEntityId)) machine.PlayDead();
        }
    }

    private void FinishMatchSoon()
    {
        Abort();
        _waiting = routineStarter.Run(WaitAndFinish());
    }

    private IEnumerator WaitAndFinish()
    {
        yield return new WaitSeconds(1);
        // Cleared before the end is shown, so that a later Abort doesn't try to stop a routine
        // that has already run.
        _waiting = null;
        FinishMatch();
    }

    private void FinishMatch()
    {
        KalnViewLogger.Log("FinishMatchStepHandler: Finish match", LogTopic.BattleVisuals, LogLevel.Info);
        hud.Finish();
    }
}

/// <summary>Announces the next turn. The start of the turn reads the player from the match view.</summary>
public sealed class PrepareTurnStepHandler(
    IKalnGameHud hud, IKalnGameViews views, MatchView matchView, IGameModeSource gameModeSource, IBattleStatisticQuery battleStatisticQuery) : AStepHandlerBase
{
    protected override void ExecuteInternal()
    {
        var player = (EntityId)Step.Tags[TagKey.Match_CurrentPlayerId];
        // The match view must be up to date before the HUD receives it below.
        matchView.SetCurrentPlayer(
            player, Step.Tags[TagKey.Match_AmountOfTurnsStartedByCurrentPlayer], views.IsPlayerHumanControlled(player), views.IsPlayerEnvironment(player),
            views.IsPlayerAlliedToHuman(player));
        gameModeSource.SetPlayerHp(battleStatisticQuery.GetMainUnitsHealth(), battleStatisticQuery.GetMainUnitsHealthPct());
        // The HUD finishes the step through the callback. The flag is true only if the parent
        // group starts the match; a step without a parent gives false.
        hud.PrepareTurn(matchView, Step.Parent?.Type == GroupType.System_StartMatch, Finish);
    }
}

/// <summary>
/// Starts the turn of the player in the match view. Only the HUD's callback finishes the step; the
/// other calls are made without waiting for it.
/// </summary>
public sealed class StartTurnStepHandler(
    IKalnGameHud hud, IUnitSelectionFsmStateChanger unitSelectionFsm, IKalnGameViews views, MatchView matchView, IStateMachineActions stateMachineActions,
    ITutorialManager tutorialManager, Behaviour routineStarter) : AStepHandlerBase
{
    protected override void ExecuteInternal()
    {
        var player = matchView.CurrentPlayerId;
        var isHuman = views.IsPlayerHumanControlled(player);
        // The environment is checked first and gets 0, then a human gets 0.1 and the computer 0.5.
        hud.StartTurn(matchView, Finish, views.IsPlayerEnvironment(player) ? 0 : isHuman ? 0.1f : 0.5f);
        unitSelectionFsm.StartTurn(isHuman, views.UseSyncPvpEnemyTurnInputState);
        routineStarter.Run(UpdateZoneOfTerror(player));
        tutorialManager.CheckForNumberOfTurnStarts(matchView.AmountOfTurnsTotal);
        views.RemovePlaceholderUnits();
    }

    /// <summary>
    /// Asks again who controls the player after the first yield, instead of using the answer from
    /// ExecuteInternal, which may be outdated by then.
    /// </summary>
    private IEnumerator UpdateZoneOfTerror(EntityId player)
    {
        yield return null;
        // The computer may have taken over the heroes meanwhile, or returned them.
        if (views.IsPlayerHumanControlled(player)) stateMachineActions.ShowTemporarilyHiddenZoneOfTerror();
        else stateMachineActions.TemporarilyHideZoneOfTerror();
    }
}
