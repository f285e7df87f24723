using KalnCore;

namespace KalnBattle;

/// <summary>Takes the turn from stage to stage, until it has to wait for a player.</summary>
public sealed class ContinueTurnPhaseOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    private int _calls;

    /// <param name="requestedTurnStage">The stage at which to stop; null for the one requested before.</param>
    /// <param name="forceEndTurn">Whether the turn does not wait for anything.</param>
    /// <param name="isManual">Whether a player asked for the next turn. This lets one turn begin, not those after it.</param>
    public void Execute(TurnStage? requestedTurnStage, bool forceEndTurn, bool isManual)
    {
        var call = ++_calls;
        var turn = State.GetMatchTurn();
        if (requestedTurnStage is { } requested) turn.RequestNewTurnStage(requested);
        // A stage may end the turn and call this method again. The inner call has then moved on to another turn, so the outer one must stop.
        while (call == _calls && turn.GetNextTurnStage() is { } stage && !State.IsMatchFinished())
            if (!HandleNextTurn(turn, stage, forceEndTurn, ref isManual))
                return;
    }

    /// <returns>Whether the turn may go on.</returns>
    private bool HandleNextTurn(TurnComponent turn, TurnStage stage, bool forceEndTurn, ref bool isManual)
    {
        if (stage == TurnStage.Prepare)
        {
            if (!isManual && !forceEndTurn && !IsStartAutomatic())
            {
                Logger.Log("Waiting for turn start (not automatic)", LogTopic.BattleLogic, LogLevel.Info);
                return false;
            }
            isManual = false;
        }
        if (turn.CurrentTurnStage == TurnStage.Draft && State.GetCurrentPlayer() is { } player
            && player.TryGetComponent(out DraftingComponent? drafting) && drafting.IsPendingDraftingDecision)
        {
            if (!forceEndTurn) return false;
            var options = drafting.PendingDraftingUnitIndices;
            Processor.PickUnit(null, continuePhase: false);
            // The same draft is still open when its unit could not be placed. A turn that is forced to end does not wait for it.
            if (!drafting.IsPendingDraftingDecision || drafting.PendingDraftingUnitIndices != options) return true;
        }
        ExecuteStage(turn, stage, forceEndTurn);
        return true;
    }

    private bool IsStartAutomatic() =>
        State.GetPreviousPlayer().GetPlayerComponent() is { Type: not (PlayerType.Human or PlayerType.Network) }
        || BattleQuery.IsStartTurnAutomaticAfterHuman();

    private void ExecuteStage(TurnComponent turn, TurnStage stage, bool forceEndTurn)
    {
        turn.UpdateTurnStage(stage);
        switch (stage)
        {
            case TurnStage.Change: Processor.ChangeTurn(); break;
            case TurnStage.Prepare: Processor.PrepareTurn(); break;
            case TurnStage.Draft: Processor.VerifyNextDrafting(); break;
            case TurnStage.Start: Processor.StartTurn(); break;
            case TurnStage.End: Processor.EndTurn(isAutomatically: !forceEndTurn); break;
        }
    }
}

/// <summary>Hands the turn to the next player who can still play.</summary>
public sealed class ChangeTurnOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute() => ChangePlayer([]);

    /// <param name="passed">The environment players that already had their turn during this change.</param>
    private void ChangePlayer(List<EntityId> passed)
    {
        // Without the second condition a match in which only the environment can play would never leave this method.
        if (FindNextPlayer() is not { } next || passed.Contains(next.Id))
        {
            // A human player can leave such a match, but without one the last turn would end again and again.
            if (State.IsMatchRunning() && !BattleQuery.HasHumanPlayer()) Processor.FinishMatch(BattleWinnerReason.EveryoneLost, EntityId.NO_ENTITY);
            return;
        }
        var turn = State.GetMatchTurn();
        var previousPlayerId = turn.CurrentPlayerId;
        turn.SetCurrentPlayer(next.Id);
        if (next.GetComponent<PlayerComponent>().Type == PlayerType.Environment)
        {
            passed.Add(next.Id);
            Processor.VerifyMatchEnd();
            ChangePlayer(passed);
            turn.SetPreviousPlayer(previousPlayerId);
        }
        Processor.VerifyMatchEnd();
    }

    private IEntity? FindNextPlayer()
    {
        if (State.IsMatchFinished()) return null;
        var order = BattleQuery.GetPlayerTurnOrder();
        if (order.Count == 0) return null;
        var start = State.GetCurrentPlayerId() is { } current ? order.IndexOf(current) : -1;
        var candidates = State.GetFirstWithComponent<ActivePlayersComponent>().PlayerIds.Count;
        for (var i = 1; i <= candidates; i++)
            if (State.GetPlayer(order[(start + i) % order.Count]) is { } player && !BattleQuery.ShouldPlayerSkipTurn(player))
                return player;
        return null;
    }
}

/// <summary>Publishes whose turn comes.</summary>
public sealed class PrepareTurnOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute()
    {
        var turn = State.GetMatchTurn();
        Events.Action(StepType.PrepareTurn, State.GetMatchEntity().Id, new()
        {
            { TagKey.Match_CurrentPlayerId, turn.CurrentPlayerId.Int() },
            { TagKey.Match_PreviousPlayerId, turn.PreviousPlayerId.Int() },
            { TagKey.Match_AmountOfTurnsStartedByCurrentPlayer, turn.GetAmountOfTurnsStartedByCurrentPlayer() },
        });
    }
}

/// <summary>Readies all units for a new turn and lets abilities and effects react to it.</summary>
public sealed class StartTurnOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    private static readonly EventTriggerType[] _triggers =
    [
        EventTriggerType.TurnStart_EffectActivation, EventTriggerType.TurnStart_Other, EventTriggerType.TurnStart_EnvironmentEffects,
        EventTriggerType.TurnStart_DelayedAttacks, EventTriggerType.TurnStart_Actions,
    ];

    private const int MaxTurnsWithoutPlayers = 100;

    private EntityId _endsEmptyTurn;
    private int _openStarts;

    /// <summary>
    /// Starts the turn. When all units act by themselves, a turn ends during its own start, and the next one starts within it. After too many such turns the
    /// match ends without a winner, since no player would ever get to act.
    /// </summary>
    public void Execute()
    {
        if (_openStarts == MaxTurnsWithoutPlayers)
        {
            Processor.FinishMatch(BattleWinnerReason.EveryoneLost, EntityId.NO_ENTITY);
            return;
        }
        _openStarts++;
        try
        {
            Start();
        }
        finally
        {
            _openStarts--;
        }
    }

    private void Start()
    {
        var match = State.GetMatchEntity();
        if (State.GetCurrentPlayer() is not { } player) return;
        var playerComponent = player.GetComponent<PlayerComponent>();

        foreach (var unitId in playerComponent.CurrentlyOwnedUnitIds)
        {
            if (State.Get(unitId) is not { } unit) continue;
            var component = unit.GetComponent<UnitComponent>();
            component.StartedTurns++;
            component.CurrentRoundStartTileId = unit.GetMainTileId(State);
            unit.GetComponent<MovementComponent>().TurnStartPosition = new UnitPositionId(unit.GetTiles(State));
        }
        foreach (var unit in State.GetPool(EntityPool.AllUnits)) ResetUnit(unit);
        foreach (var machine in State.GetPool(EntityPool.AliveMachines)) ResetMachine(machine);
        foreach (var machine in State.GetPool(EntityPool.DestroyedMachines)) ResetMachine(machine);
        foreach (var unitId in playerComponent.CurrentlyOwnedUnitIds)
            State.Get(unitId)?.GetComponent<UnitFlagsComponent>().RemoveTurnFlags(removeNoActionAvailable: false, removeMoved: true);
        if (State.Get(playerComponent.MachineId) is { } ownMachine)
        {
            ownMachine.GetComponent<UnitFlagsComponent>().RemoveTurnFlags(removeNoActionAvailable: false, removeMoved: false);
            var component = ownMachine.GetComponent<MachineComponent>();
            component.StartedTurns++;
            component.ResetUnitsAttackedThisTurn();
        }

        Events.StartGroup(GroupType.StartTurn, match.Id, "", null);
        Events.Action(StepType.StartTurn, match.Id, new() { { TagKey.Match_PreviousPlayerId, State.GetPreviousPlayerEntityId().Int() } });
        RefreshEffects(RefreshEffectTrigger.TurnChanged);
        foreach (var trigger in _triggers) Processor.EvaluateAbilities(trigger, new AbilityEntities(actor: match));
        Processor.VerifyUnitsTurnFinished();
        Events.FinishGroup();

        if (!BattleQuery.NoAutomaticUnitTurns() && playerComponent.Type is PlayerType.Human or PlayerType.Network) Processor.PlayAutomaticUnits(player);
        Processor.VerifyNextDrafting();
        if (State.GetMatchTurn().GetAmountOfTurnsStartedByPlayer(player.Id) == 1 && playerComponent.CurrentlyOwnedUnitIds.Count == 0) EndEmptyTurn(player.Id);
        Services.CacheInvalidator.Invalidate();
    }

    private void EndEmptyTurn(EntityId playerId)
    {
        // When no other player can play, the same empty turn starts again at once. It must not end itself again.
        if (_endsEmptyTurn == playerId) return;
        var outer = _endsEmptyTurn;
        _endsEmptyTurn = playerId;
        try
        {
            Processor.VerifyAutomaticTurnEnd(skipPendingSpawns: false, isForcedEndTurn: true);
        }
        finally
        {
            _endsEmptyTurn = outer;
        }
    }

    private static void ResetUnit(IEntity unit)
    {
        var component = unit.GetComponent<UnitComponent>();
        component.ResetAttacksReceivedThisTurn();
        component.NumCritAttacksReceivedThisTurn = 0;
        component.ResetBlocksMadeThisTurn();
        component.ResetReceivedDamageThisTurn();
        component.ResetUnitsAttackedThisTurn();
        component.LastHitDamageTakenLastTurn = component.LastHitDamageTakenThisTurn;
        component.LastHitDamageTakenThisTurn = 0;
        component.NumAICalculationsThisTurn = 0;
        component.KilledThisTurn = false;
        unit.GetComponent<MovementComponent>().PreviousPositionThisTurn = null;
    }

    private static void ResetMachine(IEntity machine)
    {
        var component = machine.GetComponent<MachineComponent>();
        component.ResetUnitsAttackedThisTurn();
        component.NumAICalculationsThisTurn = 0;
    }
}

/// <summary>Ends the turns of all the player's units and counts down effects and cool-downs.</summary>
public sealed class EndTurnOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(bool isAutomatically)
    {
        var player = State.GetCurrentPlayer();
        if (player != null)
        {
            var playerComponent = player.GetComponent<PlayerComponent>();
            FinishUnitTurns(playerComponent);
            if (State.Get(playerComponent.MachineId) is { } machine)
            {
                Processor.FinishUnitTurn(machine);
                machine.GetComponent<MachineComponent>().FinishedTurns++;
                DecreaseCooldowns(machine);
            }
            Processor.EvaluateAbilities(EventTriggerType.TurnEnd, new AbilityEntities(actor: State.GetMatchEntity()));
        }
        CountDownEffects();
        if (isAutomatically && player != null) Services.SystemActions.EndTurnAutomatically(player.GetComponent<PlayerComponent>().PlayerId);
    }

    private void FinishUnitTurns(PlayerComponent player)
    {
        using var unitIds = ListPool<EntityId>.GetDisposable(player.CurrentlyOwnedUnitIds);
        foreach (var unitId in unitIds)
        {
            if (State.Get(unitId) is not { } unit) continue;
            Processor.FinishUnitTurn(unit);
            var component = unit.GetComponent<UnitComponent>();
            component.FinishedTurns++;
            ResetAbilities(unit);
            DecreaseCooldowns(unit);
            component.LastRoundStartTileId = component.CurrentRoundStartTileId;
            component.ResetTilesMovedThisTurn();
        }
    }

    private void ResetAbilities(IEntity unit)
    {
        var abilities = unit.GetComponent<ActiveAbilityComponent>().Abilities;
        for (var i = 0; i < abilities.Count; i++)
            if (AbilitiesDatabase.GetActive(abilities[i].AbilityName).ResetAbilityOnOwnerEndTurn()) Processor.ResetActiveAbility(unit);
    }

    private void DecreaseCooldowns(IEntity actor)
    {
        var abilities = actor.GetComponent<ActiveAbilityComponent>().Abilities;
        for (var i = 0; i < abilities.Count; i++)
            if (abilities[i].RemainingCooldownTurns > 0) Processor.ChangeAbilityCooldown(actor, abilities[i].AbilityName, -1);
    }

    private void CountDownEffects()
    {
        foreach (var entity in State.GetAllWith<EffectComponent>())
        {
            var effect = entity.GetComponent<EffectComponent>();
            if (effect.Removed || !effect.HasTurns) continue;
            effect.RemoveOneTurn();
            Events.StartGroup(GroupType.Effect_Refresh, entity.Id, effect.EffectType.ToString(), null);
            Events.Action(StepType.UpdateEffectTurns, effect.OwnerId, new() { { TagKey.Effect_RemainingTurns, effect.RemainingTurns } });
            Events.FinishGroup();
        }
        RefreshEffects(RefreshEffectTrigger.TurnChanged);
    }
}

/// <summary>Ends the turn once none of the player's units can act.</summary>
public sealed class VerifyAutomaticTurnEndOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="skipPendingSpawns">Whether the turn ends although some of its units have not come yet.</param>
    /// <param name="isForcedEndTurn">Whether the player ends the turn. An open draft is then decided at random.</param>
    public void Execute(bool skipPendingSpawns, bool isForcedEndTurn)
    {
        while (State.IsMatchRunning() && State.GetCurrentPlayer() is { } player)
        {
            if (BattleQuery.GetUsableUnitsFor(player.Id, includeSummons: true).Count > 0) return;
            var turn = State.GetMatchTurn();
            var isHeld = turn.IsTurnChangeBlocked || turn.HasTempPlayer
                || !isForcedEndTurn && player.GetComponent<DraftingComponent>().IsPendingDraftingDecision;
            if (isHeld && !turn.HasTempPlayer) return;

            if (!skipPendingSpawns && player.HasPendingSpawnsForTurn(State))
            {
                Processor.SpawnUnitsOfTurn();
                return;
            }
            if (!isHeld)
            {
                Processor.ContinueTurnPhase(TurnStage.End, isForcedEndTurn, isManual: false);
                Processor.ContinueTurnPhase(TurnStage.Start, forceEndTurn: false, isManual: false);
                return;
            }
            Processor.ResetTempPlayerTurn();
        }
    }
}

/// <summary>Lets another player act in the middle of a turn. The turn can't end meanwhile.</summary>
public sealed class SetTempPlayerTurnOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity player)
    {
        var turn = State.GetMatchTurn();
        // The turn is blocked only once, because the end of the interruption lifts only one block.
        if (!turn.HasTempPlayer) turn.BlockTurnChange();
        turn.SetTempChangeToPlayer(player.Id);
        Events.Action(StepType.SetTempPlayer, player.Id, new() { { TagKey.Match_CurrentPlayerId, player.Id.Int() } });
    }
}

/// <summary>Gives the turn back to its player after another one acted.</summary>
public sealed class ResetTempPlayerTurnOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute()
    {
        var turn = State.GetMatchTurn();
        turn.ResetTempPlayerTurn();
        turn.UnblockTurnChange();
        if (State.GetCurrentPlayer() is not { } player) return;
        if (!BattleQuery.NoAutomaticUnitTurns() && player.GetComponent<PlayerComponent>().Type is PlayerType.Human or PlayerType.Network)
            Processor.FinishAutomaticUnitsTurn(player);
        Events.Action(StepType.ResetTempPlayer, player.Id, new() { { TagKey.Match_CurrentPlayerId, player.Id.Int() } });
    }
}

/// <summary>Marks a player as surrendered. The next check for the match's end takes it into account.</summary>
public sealed class SurrenderOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(EntityId playerId)
    {
        if (State.Get(playerId).GetPlayerComponent() is { } player) player.Surrendered = true;
    }
}

/// <summary>Ends the match. Further calls do nothing.</summary>
public sealed class FinishMatchOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="winnerId"><see cref="EntityId.NO_ENTITY"/> when nobody wins.</param>
    public void Execute(BattleWinnerReason reason, EntityId winnerId)
    {
        var match = State.GetMatch();
        if (match.Stage == MatchStage.Finished) return;
        Logger.Log($"Finish Match: {reason}", LogTopic.BattleLogic, LogLevel.Info);
        (match.Stage, match.WinnerId, match.EndReason) = (MatchStage.Finished, winnerId, reason);
        Processor.EvaluateAbilities(EventTriggerType.MatchEnd, default(AbilityEntities));

        var tags = new OrderedDictionary<TagKey, int> { { TagKey.Match_Winner_Reason, (int)reason } };
        if (winnerId != EntityId.NO_ENTITY) tags.Add(TagKey.Match_Winner, winnerId.Int());
        if (reason == BattleWinnerReason.EveryoneLost) tags.Add(TagKey.Match_Lost, 1);
        Events.Action(StepType.FinishMatch, State.GetMatchEntity().Id, tags);
    }
}
