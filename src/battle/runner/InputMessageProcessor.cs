/*
 * Turns each message into operations on the battle: Apply lets the message call its Visit
 * overload, which looks up the entities and usually runs the operation in RunPhase, inside a group
 * of the output stream. RunPhase then works through the queues of deaths, damage events and
 * triggered abilities in the state. Their handlers call RunPhase again, so the recursion goes as
 * deep as the consequences do. Until a StartBattleMessage is accepted, a phase runs its action
 * alone and leaves the queues untouched. Initialize must come before the first message.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>
/// Executes messages. All consequences of a message are finished before the next one starts. After each phase, deaths, reactions to damage, triggered abilities, waves, drafting and turns follow in a fixed order.
/// </summary>
public sealed class InputMessageProcessor(IMatchState state) : IInputMessageProcessor, IInputMessageVisitor
{
    /// <summary>The reinforcement points that the cheat message gives.</summary>
    private const int CheatReinforcementPoints = 99;

    /// <summary>The number of nested reactions that are allowed. Units that strike back and heal in turn could otherwise continue until the stack overflows.</summary>
    private const int MaxReactions = 500;

    /// <summary>
    /// Null until Initialize has run, like the two fields below, so no message may be applied
    /// before that.
    /// </summary>
    private IOperationProcessor _operations = null!;
    private IStreamDispatcher _events = null!;
    private IKalnLogger _logger = null!;

    /// <summary>
    /// Set by an accepted StartBattleMessage and not reset here. It switches RunPhase from the bare
    /// action to the full course, and RunTurnPhase from refusing to running.
    /// </summary>
    private bool _hasStarted;

    /// <summary>
    /// The current nesting depth of ProcessDamageEvents, not a total. Any number of reactions may
    /// follow one another, but the 501st inside 500 open ones is cut off.
    /// </summary>
    private int _reactions;

    public void Initialize(IOperationProcessor operationProcessor, IStreamDispatcher dispatcher, IKalnLogger logger, IEntityServices services)
    {
        _operations = operationProcessor;
        _events = dispatcher;
        _logger = logger;
    }

    public void Apply(IInputMessage message) => message.Accept(this);

    public void Visit(AddUnitMessage message)
    {
        var player = state.GetPlayer(message.PlayerId);
        var tiles = GetTiles(message.UnitFeetPositions);
        if (player == null || message.UnitId == null || tiles.Count == 0)
        {
            Refuse(message, player == null ? "no such player" : "no such place on the board");
            return;
        }
        // Without ExecuteInPhase the unit is added at once and no consequences are run. Whatever
        // the operation queues waits for the next phase.
        if (message.ExecuteInPhase) RunPhase(PhaseType.AddUnit, Add);
        else Add();

        void Add() => InGroup(GroupType.User_PlaceUnit, EntityId.NO_ENTITY, () =>
        {
            // The player's current rarity replaces the one in the id, and the level is dropped.
            // Without a current rarity the id is used as it was sent.
            var unitId = player.GetComponent<PlayerComponent>().CurrentRarity is { } rarity
                ? (UnitConfigId.CreateFromString(message.UnitId) with { Rarity = rarity, Level = null }).ToConfigId()
                : message.UnitId;
            _operations.AddUnit(unitId, tiles.GetIds(), player.Id, message.SpawnSource, new()
            {
                Parent = message.ParentId,
                IsBoss = message.IsBoss,
                OverrideStats = message.OverrideStats,
                AllowSteppables = true,
            });
        });
    }

    /// <summary>
    /// The unit is looked up inside the group, so an unknown id still leaves an empty group in the
    /// stream. No phase surrounds the removal.
    /// </summary>
    public void Visit(RemoveUnitMessage message) =>
        InGroup(GroupType.User_RemoveUnit, EntityId.NO_ENTITY, () => With(
            message, message.UnitId, unit => _operations.RemoveUnit(unit, removeEffects: true, keepActive: false)));

    public void Visit(MoveUnitMessage message) => Move(message, PhaseType.MoveUnit, message.UnitId, message.UnitFeetPositions, new()
    {
        SkipArrivedAtFinalTileFlag = message.SkipFlags,
        SkipMovedFlag = message.SkipFlags,
    });

    /// <summary>
    /// Takes the same path as a normal move, but in a Cheat phase and with the flying pathfinder,
    /// whatever the unit itself uses.
    /// </summary>
    public void Visit(CheatMoveUnitMessage message) =>
        Move(message, PhaseType.Cheat, message.UnitId, message.UnitFeetPositions, new() { OverridePathfinderType = PathfinderType.Fly });

    public void Visit(PickUnitMessage message) =>
        RunTurnPhase(message, PhaseType.PickUnit, () => _operations.PickUnit(message.UnitDraftIndex, continuePhase: true));

    public void Visit(StartBattleMessage message)
    {
        if (!state.IsNotStarted())
        {
            Refuse(message, "the battle has started already");
            return;
        }
        // Must be set before RunPhase, which would otherwise run the start alone and leave its
        // deaths, damage events and abilities in the queues.
        _hasStarted = true;
        // As an internal phase, the start does not verify waves, drafting or the end of the turn.
        // These checks wait for the next phase that is not internal.
        RunPhase(PhaseType.StartBattle, () => InMatchGroup(GroupType.System_StartMatch, _operations.StartMatch), isInternalPhase: true);
    }

    /// <summary>
    /// The one message that passes isManualTurnEnd. RunPhase hands it on as isForcedEndTurn after
    /// the consequences of finishing the units' turns.
    /// </summary>
    public void Visit(EndTurnMessage message) => RunTurnPhase(
        message, PhaseType.EndTurn, () => InMatchGroup(GroupType.User_EndTurn, _operations.FinishAllCurrentPlayerUnitTurns), isManualTurnEnd: true);

    public void Visit(StartTurnMessage message) => RunTurnPhase(message, PhaseType.StartTurn, () => InMatchGroup(
        GroupType.System_StartTurn, () => _operations.ContinueTurnPhase(TurnStage.Start, forceEndTurn: false, isManual: true)));

    public void Visit(SurrenderMessage message) =>
        RunTurnPhase(message, PhaseType.Surrender, () => InMatchGroup(GroupType.User_Surrender, () => _operations.Surrender(message.PlayerId)));

    public void Visit(ActiveAbilityMessage message)
    {
        var caster = state.Get(message.CasterId);
        var target = state.Get(message.TargetId);
        // Drops the message without phase, group or log entry when either side is no longer alive
        // or has fled.
        if (!caster.IsAliveAndNotFled() || !target.IsAliveAndNotFled()) return;
        RunPhase(PhaseType.ActiveAbility, () => InGroup(
            GroupType.User_UseAbility, message.CasterId,
            () => _operations.ActiveAbility(caster, target, message.ActiveAbilityType, new()
            {
                InvalidTargetPolicy = message.InvalidTargetPolicy,
                SkipEndTurnFlag = message.SkipFlags,
                SkipAbilityFlag = message.SkipFlags,
            }),
            message.ActiveAbilityType.ToString(), message.TargetId));
    }

    public void Visit(AbilityDamageMessage message) => Damage(message, GroupType.Test_AbilityDamage, message.CasterId, message.TargetId, (caster, target) =>
    {
        // The damage lies between StartAttack and FinishAttack, and the phase goes on only after
        // both. Deaths and reactions are therefore processed when the whole attack is over, not
        // between its hits.
        _operations.StartAttack(caster, target, default);
        _operations.AbilityDamage(caster, target, default, new()
        {
            Damage = new(message.Damage),
            DamageProfile = message.DamageProfile,
            Hits = message.Hits,
        });
        _operations.FinishAttack(caster, target, default);
    });

    public void Visit(DirectDamageMessage message) => Damage(
        message, GroupType.Test_DirectDamage, message.CasterId, message.TargetId,
        (caster, target) => _operations.DirectDamage(caster, target, message.Damage, DamageProfileType.None, default));

    public void Visit(MachineDamageMessage message) => Damage(
        message, GroupType.Test_MachineDamage, message.CasterId, message.TargetId,
        (caster, target) => _operations.MachineDamage(caster, target, message.Hits, message.DestroyChance, ActiveAbilityType.None));

    public void Visit(FleeMessage message) => RunPhase(PhaseType.Cheat, () => With(message, message.ActorId, unit => _operations.Flee(
        unit, state.Get(message.attackingUnitId), message.defendingUnitId is { } defender ? state.Get(defender) : null, null, null, null)));

    public void Visit(FinishUnitTurnMessage message) =>
        RunPhase(PhaseType.FinishUnitTurn, () => With(message, message.UnitId, _operations.FinishUnitTurn));

    /// <summary>
    /// Runs in a group but not in a phase, so anything the effect queues stays there until a later
    /// phase takes it.
    /// </summary>
    public void Visit(AddTileEffectMessage message) => InGroup(
        GroupType.User_Effect_Manipulation, message.TargetId,
        () => With(message, message.TargetId, target => _operations.UserAddEffect(target, message.EffectType, message.Turns, EntityId.NO_ENTITY, null)));

    public void Visit(RemoveTileEffectMessage message)
    {
        if (state.Get(message.EffectId) is { } effect)
            InGroup(GroupType.User_Effect_Manipulation, message.TargetId, () => _operations.RemoveEffect(effect));
    }

    public void Visit(KillUnitMessage message) => RunPhase(PhaseType.Cheat, () => With(message, message.UnitId, unit =>
    {
        // The unit is its own attacker, so no other unit is needed. No kill operation is called
        // here: in a started battle, a death comes about through the pending deaths, which the
        // phase processes after the damage.
        _operations.StartAttack(unit, unit, default);
        _operations.DealDamage(unit, unit, new() { Damage = message.Damage });
        _operations.FinishAttack(unit, unit, default);
    }));

    public void Visit(ResurrectUnitMessage message) => RunPhase(PhaseType.Cheat, () => With(message, message.UnitId, unit => _operations.ResurrectUnit(
        unit, message.HealType, state.Get(message.TileId), message.Health, message.AbilityType)));

    /// <summary>
    /// Changes only the current part of the stat. Neither a group nor a phase surrounds it, so no
    /// consequences are run here.
    /// </summary>
    public void Visit(ModifyStatMessage message) => With(
        message, message.UnitId, unit => _operations.TransformUnit(unit, [new(message.StatType, StatPart.Current, message.Amount)], isHidden: false));

    public void Visit(ResetActiveAbilityMessage message) =>
        RunPhase(PhaseType.Cheat, () => With(message, message.UnitId, _operations.ResetActiveAbility));

    /// <summary>
    /// A container does not alter the execution: its inner message visits this processor as if it
    /// had been sent alone. Containers inside containers are unpacked in the same way.
    /// </summary>
    public void Visit(TestContainerMessage message) => VisitInner(message);
    public void Visit(AiContainerMessage message) => VisitInner(message);
    public void Visit(ExternalPlayerMessage message) => VisitInner(message);
    public void Visit(StartingActionContainerMessage message) => VisitInner(message);

    public void Visit(AddUnitBonusMessage message)
    {
        if (state.Get(message.UnitId) is { } unit) _operations.AddUnitBonus(unit, message.Bonus);
    }

    public void Visit(AddMachineMessage message)
    {
        // The player is checked first, so when both the player and the machine are missing, only
        // the player is reported.
        if (state.GetPlayer(message.PlayerId) is not { } player) Refuse(message, "no such player");
        else if (message.UnitId is not { } machine) Refuse(message, "no machine is named");
        else InGroup(GroupType.User_PlaceUnit, EntityId.NO_ENTITY, () => _operations.AddMachine(machine, player.Id));
    }

    public void Visit(DestroyMachineMessage message) =>
        RunPhase(PhaseType.Cheat, () => With(message, message.MachineId, machine => _operations.DestroyMachine(null, machine)));

    public void Visit(SetAmmoMessage message) => RunPhase(PhaseType.Cheat, () =>
    {
        var player = state.GetPlayer(message.PlayerId)!;
        InGroup(GroupType.User_CheatAmmo, player.Id, () =>
        {
            var component = player.GetComponent<PlayerComponent>();
            component.Ammo = message.Ammo;
            // Leaves only the inner action, so InGroup still closes the group. The ammo is already
            // stored at this point, also for a player without a machine.
            if (state.Get(component.MachineId) is not { } machine) return;
            var ability = machine.GetComponent<ActiveAbilityComponent>().Abilities[machine.GetMachinePrimaryAbilityType()];
            // The stored flag has to follow the new ammo: with a cost of 3, ammo 3 is enough and
            // ammo 2 is not. An ability without a cost keeps its flag, and the step below is sent
            // in both cases.
            if (ability.AmmoCost is { } cost) ability.HasEnoughAmmo = message.Ammo >= cost;
            _events.Action(StepType.ChangeAbility, machine.Id, new()
            {
                { TagKey.UnitStats_ActiveAbility_Id, (int)ability.AbilityName },
                { TagKey.UnitStats_TriggeredAbility_EnoughAmmo, ability.HasEnoughAmmo ? 1 : 0 },
            });
        });
    });

    public void Visit(SkipToNextWaveMessage message) => RunTurnPhase(message, PhaseType.SkipToNextWave, _operations.SkipToNextWave);
    public void Visit(RerollDraftOptionMessage message) => RunTurnPhase(message, PhaseType.RerollDraftOption, _operations.RerollDraftOptions);

    /// <summary>Gives the current player many reinforcement points, or takes them away again.</summary>
    public void Visit(CheatReinforcementMessage message) => RunPhase(PhaseType.Cheat, () =>
    {
        var player = state.GetCurrentPlayer()!;
        var drafting = player.GetComponent<DraftingComponent>();
        // A toggle that does not remember the earlier balance: 5 points become 99, and the next
        // message turns 99 into 0, not back into 5.
        drafting.ResurrectDraftingPoints = drafting.ResurrectDraftingPoints == CheatReinforcementPoints ? 0 : CheatReinforcementPoints;
        _events.Action(StepType.ChangePlayerReinforcement, player.Id, new() { { TagKey.ReinforcementPoints, drafting.ResurrectDraftingPoints } });
    });

    public void Visit(CheatTransformUnitRarityMessage message)
    {
        if (state.Get(message.UnitId) is { } unit) RunPhase(PhaseType.Cheat, () => _operations.TransformUnitToRarity(unit, message.Rarity));
    }

    /// <summary>Runs an action and then all its consequences. Phases can be nested.</summary>
    /// <param name="type">The type of the phase.</param>
    /// <param name="action">The action of the phase.</param>
    /// <param name="isInternalPhase">Whether the phase is a consequence of another one. Turns and waves then continue only after the outer phase.</param>
    /// <param name="isManualTurnEnd">Whether the player has ended the turn.</param>
    public void RunPhase(PhaseType type, Action action, bool isInternalPhase = false, bool isManualTurnEnd = false)
    {
        // Before the start, units can be placed and changed without deaths, reactions or turn
        // checks. The queues keep their entries for the first phase after the start.
        if (!_hasStarted)
        {
            state.StartPhase(type);
            action();
            state.EndPhase(type);
            return;
        }
        // The match is read again each time, because the state may have been replaced by that of another battle.
        if (state.GetMatch().Stage == MatchStage.Finished) return;

        state.StartPhase(type);
        action();
        // Deaths come first, so that reactions and triggered abilities meet a state in which they
        // are settled. Each of the three calls runs nested phases that repeat this sequence, so a
        // death caused by a reaction is handled before the next pending ability.
        VerifyDeaths();
        ProcessDamageEvents();
        ProcessPendingTriggeredAbilities();
        // Only the outermost course goes on to waves and turns. When an ability kills a unit, for
        // example, the ProcessDeaths phase runs inside the ActiveAbility phase, and the end of the
        // turn is verified once, after all deaths and reactions.
        if (!isInternalPhase)
        {
            ResetTileReservations();
            _operations.EvaluateAbilities(EventTriggerType.PhaseEnd, default(AbilityEntities));
        }
        // Verified in internal phases too, so the match can end in the middle of a chain. Once its
        // stage is Finished, further nested phases return without running their action.
        _operations.VerifyMatchEnd();
        if (!isInternalPhase)
        {
            _operations.VerifyCompleteWave();
            _operations.VerifyNextDrafting();
            _operations.VerifyNextResurrectDrafting();
            _operations.VerifyUnitsTurnFinished();
            // Comes after waves and drafting, so that the turn is judged by the state they leave
            // behind. Only an EndTurnMessage forces the end.
            _operations.VerifyAutomaticTurnEnd(skipPendingSpawns: false, isForcedEndTurn: isManualTurnEnd);
            // The checks above can themselves cause deaths and damage, for example when a turn
            // changes. Both queues are therefore worked through again before the phase closes.
            VerifyDeaths();
            ProcessDamageEvents();
            // Repeated because the deaths and reactions just processed may have changed which
            // units are finished.
            _operations.VerifyUnitsTurnFinished(again: true);
        }
        state.EndPhase(type);
    }

    /// <summary>Runs a phase that belongs to a player's turn. It is refused before the battle has started.</summary>
    private void RunTurnPhase(IInputMessage message, PhaseType type, Action action, bool isManualTurnEnd = false)
    {
        if (!_hasStarted) Refuse(message, "the battle has not started");
        else RunPhase(type, action, isInternalPhase: false, isManualTurnEnd);
    }

    private void VerifyDeaths()
    {
        // Ends the recursion: the nested phase calls this method again and finds the queue empty,
        // unless one death has caused another.
        if (state.GetPendingDeaths().Count == 0) return;
        RunPhase(PhaseType.ProcessDeaths, () =>
        {
            var deaths = TakeAll(state.GetPendingDeaths());
            InMatchGroup(GroupType.System_ProcessDeaths, () =>
            {
                foreach (var death in deaths) Kill(death);
            });
        }, isInternalPhase: true);
        // A death can complete a wave, and RunPhase skips this check for internal phases, so it is
        // made here.
        _operations.VerifyCompleteWave();
    }

    private void Kill(PendingDeath death)
    {
        var killed = state.Get(death.KilledId)!;
        // A unit can be queued more than once, for example by two hits of one attack. The first
        // entry kills it, and the later ones must not kill it again.
        if (state.IsInPool(killed, EntityPool.DeadUnits)) return;
        var killer = state.Get(death.KillerId);
        if (killed.IsUnit()) _operations.KillUnit(killer, killed, KillUnitOperationOptions.ForDefault with { Ability = death.TriggeringAbilityOrEffect });
        else _operations.DestroyMachine(killer, killed);
    }

    private void ProcessDamageEvents()
    {
        if (state.GetDamageEvents().Count == 0) return;
        // At the limit the waiting events are discarded, not postponed, which breaks the chain.
        // The queue was found not to be empty above, so there is a last event to log.
        if (_reactions == MaxReactions)
        {
            var last = TakeAll(state.GetDamageEvents())[^1];
            _logger.Log($"Reactions to damage do not end, the last by {last.Source} of {state.Get(last.CasterId)} to {state.Get(last.TargetId)}", LogTopic.BattleLogic, LogLevel.Error);
            return;
        }
        _reactions++;
        try
        {
            RunPhase(PhaseType.ProcessDamageEvents, () =>
            {
                foreach (var damage in TakeAll(state.GetDamageEvents()))
                    _operations.ProcessPostDamageEvent(damage.Source, state.Get(damage.CasterId), state.Get(damage.TargetId));
            }, isInternalPhase: true);
        }
        finally
        {
            // Must also happen when the phase throws. Otherwise the depth would stay too high, and
            // later chains would be cut off too early.
            _reactions--;
        }
    }

    private void ProcessPendingTriggeredAbilities()
    {
        // Each ability gets a phase of its own, so that all its consequences come before the next ability.
        foreach (var ability in TakeAll(state.GetPendingTriggeredAbilities()))
        {
            RunPhase(
                PhaseType.ProcessPendingTriggeredAbilities,
                () =>
                {
                    // An earlier ability in the list may have removed the owner. The ability is
                    // then skipped, but its phase still processes whatever else is queued.
                    if (state.Get(ability.OwnerId) is { } owner)
                        _operations.TriggerAbility(owner, ability.TriggeredAbilityType, ability.Entities, default, ignoreUnitHavingAbility: false);
                },
                isInternalPhase: true);
        }
    }

    /// <summary>
    /// Empties the queue before its items are handled, because handling them can add new ones, and
    /// a Queue that changes during foreach throws. New items stay in the queue for the nested
    /// phases.
    /// </summary>
    private static T[] TakeAll<T>(Queue<T> queue)
    {
        if (queue.Count == 0) return [];
        var all = queue.ToArray();
        queue.Clear();
        return all;
    }

    /// <summary>
    /// Called only at the end of a phase that is not internal, before the PhaseEnd abilities, so
    /// these find no reservation left over from the action. Nested phases leave reservations alone.
    /// </summary>
    private void ResetTileReservations()
    {
        foreach (var tile in state.GetAllTiles())
        {
            var component = tile.GetComponent<TileComponent>();
            if (component.ReservedFor is not { } unitId) continue;
            _logger.Log(
                $"tile : {tile} was still reserved for: {state.Get(unitId)?.ToString() ?? unitId.ToString()}. " +
                "Reservation should be clean up before the phase ends", LogLevel.Warning);
            component.ReservedFor = null;
        }
    }

    private void Move(IInputMessage message, PhaseType phase, EntityId unitId, List<Position>? positions, MoveUnitOptions options)
    {
        // An unknown unit is ignored without a log entry, while a bad position is refused with
        // one. Both checks come before the phase, so a failed move has no consequences to process.
        if (state.Get(unitId) is not { } unit) return;
        var tiles = GetTiles(positions);
        if (tiles.Count == 0)
        {
            Refuse(message, "no such place on the board");
            return;
        }
        RunPhase(phase, () => InGroup(GroupType.User_MoveUnit, unit.Id, () => _operations.MoveUnit(unit, new UnitPosition(tiles), null, options)));
    }

    /// <summary>
    /// Looks up both entities before the phase starts. If one is missing, the message is refused,
    /// and neither a phase nor a group is opened.
    /// </summary>
    private void Damage(IInputMessage message, GroupType group, EntityId casterId, EntityId targetId, Action<IEntity, IEntity> deal) =>
        With(message, casterId, caster => With(message, targetId, target =>
            RunPhase(PhaseType.Damage, () => InGroup(group, casterId, () => deal(caster, target)))));

    private void InMatchGroup(GroupType type, Action action) => InGroup(type, state.GetMatchEntity().Id, action);

    /// <summary>
    /// Steps sent by the action fall between start and finish, so listeners see them as its
    /// effects. Groups opened by the action nest inside this one and close before it.
    /// </summary>
    private void InGroup(GroupType type, EntityId actorId, Action action, string source = "", EntityId? target = null)
    {
        _events.StartGroup(type, actorId, source, target);
        action();
        _events.FinishGroup();
    }

    private void VisitInner(ContainerMessage message) => message.Message?.Accept(this);

    /// <summary>The tiles at the positions; an empty list when one of the positions is off the board.</summary>
    private List<IEntity> GetTiles(List<Position>? positions)
    {
        List<IEntity> tiles = [];
        foreach (var position in positions ?? [])
        {
            // One bad position discards the tiles found so far, so a unit that covers several
            // tiles is never placed on only some of them. A null list also gives an empty result,
            // so callers need just one check.
            if (state.GetTileAt(position.Column, position.Row) is not { } tile) return [];
            tiles.Add(tile);
        }
        return tiles;
    }

    /// <summary>
    /// The id is resolved when this method runs. Inside a phase or group that is after it has
    /// opened, so a refusal does not prevent it from opening.
    /// </summary>
    private void With(IInputMessage message, EntityId id, Action<IEntity> action)
    {
        if (state.Get(id) is { } entity) action(entity);
        else Refuse(message, $"there is no entity {id}");
    }

    /// <summary>
    /// Only logs a warning and does not throw, so the caller itself must make sure that nothing
    /// more is executed.
    /// </summary>
    private void Refuse(IInputMessage message, string reason) =>
        _logger.Log($"Message refused: {reason}", LogTopic.BattleLogic, LogLevel.Warning, StackDict.New("message", message.ToString()));
}
