/*
 * Wraps a battleQuery and computes no answer itself: a query is passed on with its arguments, and
 * the result comes back unchanged. What differs is the step before that call. The first group
 * turns entities into ids with Id or Ids and hands a request message to the replay recorder, the
 * second logs a warning, and the last and largest holds a SimulationBan while the wrapped query
 * runs. GetBestTileToAttackFrom does none of these. The shared state is the logger, which
 * InitLogger can replace, and IsSimulationDisallowed on the match state, which NoSimulation sets
 * and the ban's Dispose clears.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Answers queries from outside the battle. Queries that need a simulation are recorded as simulation requests, so that a repeated battle can run them again at the same points.</summary>
public sealed class RecordedSimulationRequestsBattleQuery(
    IReplayRecorder runnerReplayRecorder, IBattleQuery battleQuery, IMatchState state, IKalnLogger logger) : IBattleQuery
{
    /// <summary>
    /// The constructor's logger only provides the first value. Code below must use this field and
    /// not the constructor parameter, or it would keep writing to the first logger after
    /// InitLogger.
    /// </summary>
    private IKalnLogger _logger = logger;

    /// <summary>
    /// The parameter hides the constructor parameter of the same name. The new logger counts from
    /// the next warning on. Recording and the simulation ban do not use the logger, so they work
    /// the same before and after this call.
    /// </summary>
    public void InitLogger(IKalnLogger logger) => _logger = logger;

    // Queries that are recorded as simulation requests

    public OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity? selectedAttackerTile, ActiveAbilityType abilityType)
    {
        // The message is complete before the recorder sees it. Id throws on a null entity, so a
        // question with a null tile leaves no request and does not reach the wrapped query. The
        // request is added before the query runs, which keeps requests in the order of the calls
        // and leaves one behind even if the query then throws.
        AddRequestMessage(new GetAllPredictionsRequestMessage
        {
            AttackerId = Id(attacker), SelectedAttackerTile = Id(selectedAttackerTile), AbilityType = abilityType,
        });
        // The wrapped query gets the entities themselves, not the ids from the message. There is
        // no check for an earlier equal question, so asking the same thing twice records two
        // requests.
        return battleQuery.GetAllPredictions(attacker, selectedAttackerTile, abilityType);
    }

    /// <summary>
    /// The three GetAllPredictions overloads differ in their number of arguments, and each has its
    /// own message type. The type of the message is what tells a replay which overload was asked,
    /// so a new overload needs a new message type or an existing one that describes the same
    /// question.
    /// </summary>
    public OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity target, IEntity suggestedAttackerTile, ActiveAbilityType abilityType)
    {
        AddRequestMessage(new GetAllPredictions2RequestMessage
        {
            AttackerId = Id(attacker), TargetId = Id(target), SuggestedAttackerTileId = Id(suggestedAttackerTile), AbilityType = abilityType,
        });
        return battleQuery.GetAllPredictions(attacker, target, suggestedAttackerTile, abilityType);
    }

    /// <summary>
    /// The suggested tile comes before the selected tile. Both are IEntity, so swapped arguments
    /// compile, and then both the recorded question and the answer are about the wrong tiles.
    /// </summary>
    public OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity target, IEntity suggestedAttackerTile, IEntity selectedAttackerTile, ActiveAbilityType abilityType)
    {
        AddRequestMessage(new GetAllPredictions3RequestMessage
        {
            AttackerId = Id(attacker), TargetId = Id(target), SuggestedAttackerTileId = Id(suggestedAttackerTile),
            SelectedAttackerTileId = Id(selectedAttackerTile), AbilityType = abilityType,
        });
        return battleQuery.GetAllPredictions(attacker, target, suggestedAttackerTile, selectedAttackerTile, abilityType);
    }

    /// <summary>
    /// Only this overload, which takes a tile, is recorded. The one with a UnitPosition logs a
    /// warning instead, so the type of the third argument decides whether a replay sees the
    /// question. A null casterTile ends in an ArgumentNullException from Id.
    /// </summary>
    public DamagePredictionResult GetNormalAttackPrediction(IEntity caster, IEntity target, IEntity? casterTile)
    {
        AddRequestMessage(new GetNormalAttackPredictionRequestMessage { CasterId = Id(caster), TargetId = Id(target), CasterTileId = Id(casterTile) });
        return battleQuery.GetNormalAttackPrediction(caster, target, casterTile);
    }

    /// <summary>
    /// The unit's id is the whole question, because the method has no tile or ability to choose.
    /// One call makes one request, however many tiles and abilities the wrapped query has to try.
    /// </summary>
    public bool CanAttackAnyUnitFromAnyTileWithAnyAbility(IEntity unit)
    {
        AddRequestMessage(new CanAttackAnyUnitFromAnyTileWithAnyAbilityRequestMessage { UnitId = Id(unit) });
        return battleQuery.CanAttackAnyUnitFromAnyTileWithAnyAbility(unit);
    }

    /// <summary>
    /// The message has no attacker tile because the question is not about a single one. Use
    /// GetInvalidTargetReason to ask about a given tile or position.
    /// </summary>
    public IBrokenTargetingRule GetMainInvalidTargetReasonForAllMovementTiles(
        IEntity attacker, IEntity targetUnitOrTile, ActiveAbilityType activeAbilityType)
    {
        AddRequestMessage(new GetMainInvalidTargetReasonForAllMovementTilesRequestMessage
        {
            AttackerId = Id(attacker), TargetUnitOrTileId = Id(targetUnitOrTile), ActiveAbilityType = activeAbilityType,
        });
        return battleQuery.GetMainInvalidTargetReasonForAllMovementTiles(attacker, targetUnitOrTile, activeAbilityType);
    }

    /// <summary>
    /// This overload records one tile id, while the two overloads below record a list of ids in
    /// another message type. All three entities go through Id, so none of them can be null in a
    /// recorded question.
    /// </summary>
    public IBrokenTargetingRule GetInvalidTargetReason(
        IEntity attacker, IEntity? attackerTile, IEntity? targetUnitOrTile, ActiveAbilityType activeAbilityType)
    {
        AddRequestMessage(new GetInvalidTargetReasonRequestMessage
        {
            AttackerId = Id(attacker), AttackerTileId = Id(attackerTile), TargetUnitOrTileId = Id(targetUnitOrTile), ActiveAbilityType = activeAbilityType,
        });
        return battleQuery.GetInvalidTargetReason(attacker, attackerTile, targetUnitOrTile, activeAbilityType);
    }

    /// <summary>
    /// Ids makes a new list in the same order, so a caller that changes attackerTiles later does
    /// not change the request. An empty list is recorded as an empty list, but a null list or a
    /// null entry throws before anything is recorded.
    /// </summary>
    public IBrokenTargetingRule GetInvalidTargetReason(
        IEntity attacker, List<IEntity> attackerTiles, IEntity targetUnitOrTile, ActiveAbilityType activeAbilityType)
    {
        AddRequestMessage(new GetInvalidTargetReason2RequestMessage
        {
            AttackerId = Id(attacker), AttackerTileIds = Ids(attackerTiles), TargetUnitOrTileId = Id(targetUnitOrTile), ActiveAbilityType = activeAbilityType,
        });
        return battleQuery.GetInvalidTargetReason(attacker, attackerTiles, targetUnitOrTile, activeAbilityType);
    }

    /// <summary>
    /// A position is recorded only by its tiles, with the same message type as the list overload. A
    /// position on tiles A and B therefore leaves the same request as the list A, B, and a replay
    /// cannot tell which of the two overloads was called.
    /// </summary>
    public IBrokenTargetingRule GetInvalidTargetReason(
        IEntity attacker, UnitPosition attackerPosition, IEntity? targetUnitOrTile, ActiveAbilityType activeAbilityType)
    {
        AddRequestMessage(new GetInvalidTargetReason2RequestMessage
        {
            AttackerId = Id(attacker), AttackerTileIds = Ids(attackerPosition.Tiles), TargetUnitOrTileId = Id(targetUnitOrTile),
            ActiveAbilityType = activeAbilityType,
        });
        return battleQuery.GetInvalidTargetReason(attacker, attackerPosition, targetUnitOrTile, activeAbilityType);
    }

    /// <summary>
    /// Here the tile is allowed to be missing.
    /// </summary>
    public IBrokenTargetingRule GetInvalidCasterReason(IEntity attacker, IEntity? attackerTile, ActiveAbilityType activeAbilityType)
    {
        // A null attackerTile is written as EntityId.NO_ENTITY instead of going through Id, which
        // would throw. Whoever reads the request has to turn NO_ENTITY back into null to ask the
        // same question, since the wrapped query below receives the null itself.
        AddRequestMessage(new GetInvalidCasterReasonRequestMessage
        {
            AttackerId = Id(attacker), AttackerTileId = attackerTile?.Id ?? EntityId.NO_ENTITY, ActiveAbilityType = activeAbilityType,
        });
        return battleQuery.GetInvalidCasterReason(attacker, attackerTile, activeAbilityType);
    }

    /// <summary>
    /// The answer is only a bool, but finding it can take a simulation, so it is recorded like the
    /// larger queries. The request holds the question and not the answer.
    /// </summary>
    public bool HasValidTargets(IEntity attacker, UnitPosition attackerPosition, ActiveAbilityType abilityType)
    {
        AddRequestMessage(new HasValidTargetsRequestMessage
        {
            AttackerId = Id(attacker), AttackerTileIds = Ids(attackerPosition.Tiles), ActiveAbilityType = abilityType,
        });
        return battleQuery.HasValidTargets(attacker, attackerPosition, abilityType);
    }

    /// <summary>
    /// From is a list of ids here and a single id in the overload below. The message types differ
    /// too, so a position of one tile and that same tile passed as an entity leave different
    /// requests.
    /// </summary>
    public ValidTargets GetValidTargets(IEntity unit, UnitPosition from, ActiveAbilityType abilityType)
    {
        AddRequestMessage(new GetValidTargetsRequestMessage { UnitId = Id(unit), From = Ids(from.Tiles), AbilityType = abilityType });
        return battleQuery.GetValidTargets(unit, from, abilityType);
    }

    public ValidTargets GetValidTargets(IEntity unit, IEntity from, ActiveAbilityType abilityType)
    {
        AddRequestMessage(new GetValidTargets2RequestMessage { UnitId = Id(unit), From = Id(from), AbilityType = abilityType });
        return battleQuery.GetValidTargets(unit, from, abilityType);
    }

    /// <summary>
    /// The flag changes which question is asked, so it belongs in the request. Any further optional
    /// argument that affects the answer has to be copied into the message as well, or a replay
    /// would run another simulation than the battle did.
    /// </summary>
    public ValidTargets GetAllValidTargetsFromAllPossibleMovementTiles(IEntity unit, ActiveAbilityType abilityType, bool ignoreMovementFlag = false)
    {
        AddRequestMessage(new GetAllValidTargetsFromAllPossibleMovementTilesRequestMessage
        {
            UnitId = Id(unit), AbilityType = abilityType, IgnoreMovementFlag = ignoreMovementFlag,
        });
        return battleQuery.GetAllValidTargetsFromAllPossibleMovementTiles(unit, abilityType, ignoreMovementFlag);
    }

    /// <summary>This is recorded as a request for all valid targets, because it simulates every tile unless the valid targets are cached.</summary>
    public bool CanBeAttackedFromAnyMovementTile(IEntity attacker, IEntity defender, ActiveAbilityType abilityType)
    {
        // The defender is not part of the request, so calls for two defenders with the same
        // attacker and ability leave two equal requests. IgnoreMovementFlag is not set either and
        // keeps the message's own default. Because the defender does not pass through Id, a null
        // defender is not stopped here.
        AddRequestMessage(new GetAllValidTargetsFromAllPossibleMovementTilesRequestMessage { UnitId = Id(attacker), AbilityType = abilityType });
        return battleQuery.CanBeAttackedFromAnyMovementTile(attacker, defender, abilityType);
    }

    /// <summary>
    /// The unit's id is stored as ActorId. The overload is chosen by the argument's type: an entity
    /// leads here, but an EntityId leads to the player's query below.
    /// </summary>
    public ZoneOfTerror GetZoneOfTerror(IEntity unit)
    {
        AddRequestMessage(new GetZoneOfTerrorSimulationRequestMessage { ActorId = Id(unit) });
        return battleQuery.GetZoneOfTerror(unit);
    }

    /// <summary>
    /// Machines have their own query and message type. A machine is also an IEntity, so passing it
    /// to GetZoneOfTerror compiles but records and asks the unit question.
    /// </summary>
    public ZoneOfTerror GetMachineZoneOfTerror(IEntity machine)
    {
        AddRequestMessage(new GetMachineZoneOfTerrorRequestMessage { MachineId = Id(machine) });
        return battleQuery.GetMachineZoneOfTerror(machine);
    }

    /// <summary>
    /// The id is written as given, with no check by Id. Note that GetZoneOfTerror(unit.Id) compiles
    /// and ends up here, where the unit's id is taken for a player's.
    /// </summary>
    public ZoneOfTerror GetZoneOfTerror(EntityId playerId)
    {
        AddRequestMessage(new GetZoneOfTerrorPlayerSimulationRequestMessage { PlayerId = playerId });
        return battleQuery.GetZoneOfTerror(playerId);
    }

    // Queries that are not recorded, because only the battle itself should use them

    public DamagePredictionResult GetNormalAttackPrediction(IEntity caster, IEntity target, UnitPosition casterPosition)
    {
        // The warning does not refuse the call. The caller still gets a real answer, but no
        // request is recorded and simulations are not banned meanwhile, so a replay has no sign
        // that the question was asked.
        LogShouldNotBeUsed(nameof(GetNormalAttackPrediction));
        return battleQuery.GetNormalAttackPrediction(caster, target, casterPosition);
    }

    /// <summary>
    /// In this group nothing goes through Id, so a null casterTile or ability reaches the wrapped
    /// query as null. The amount is a fixed number here, while the overloads with delegates leave
    /// damage and hits to be calculated later.
    /// </summary>
    public DamagePredictionResult GetAttackPrediction(
        IEntity caster, IEntity target, IEntity? casterTile, AbilityOrEffect? ability, int amount, bool bypassArmor = false,
        DamageProfileType? damageProfileType = null, int? defenderInitialHealth = null, DamagePredictionDamage? previousHitsPrediction = null)
    {
        LogShouldNotBeUsed(nameof(GetAttackPrediction));
        return battleQuery.GetAttackPrediction(
            caster, target, casterTile, ability, amount, bypassArmor, damageProfileType, defenderInitialHealth, previousHitsPrediction);
    }

    /// <summary>
    /// This differs from the overload above only in the third parameter. A tile describes one
    /// place, while a UnitPosition can hold several tiles, as its Tiles list shows.
    /// </summary>
    public DamagePredictionResult GetAttackPrediction(
        IEntity caster, IEntity target, UnitPosition casterPosition, AbilityOrEffect? ability, int amount, bool bypassArmor = false,
        DamageProfileType? damageProfileType = null, int? defenderInitialHealth = null, DamagePredictionDamage? previousHitsPrediction = null)
    {
        // nameof gives the bare method name, so all GetAttackPrediction overloads log the same
        // text. The warning alone does not show which of them was called.
        LogShouldNotBeUsed(nameof(GetAttackPrediction));
        return battleQuery.GetAttackPrediction(
            caster, target, casterPosition, ability, amount, bypassArmor, damageProfileType, defenderInitialHealth, previousHitsPrediction);
    }

    /// <summary>
    /// The delegates are handed on and not run here. The warning is therefore logged before any of
    /// them can run, and an exception from one of them passes through to the caller.
    /// </summary>
    public DamagePredictionResult GetAttackPrediction(
        IEntity caster, IEntity target, IEntity? casterTile, AbilityOrEffect? ability, Func<int> calculateDamageAtTile, Func<int> calculateHitsAtTile,
        bool bypassArmor = false, DamageProfile? damageProfile = null, int? defenderInitialHealth = null,
        DamagePredictionDamage? previousHitsPrediction = null, Action? prePredictionAction = null, Action? postPredictionAction = null)
    {
        LogShouldNotBeUsed(nameof(GetAttackPrediction));
        return battleQuery.GetAttackPrediction(
            caster, target, casterTile, ability, calculateDamageAtTile, calculateHitsAtTile, bypassArmor, damageProfile, defenderInitialHealth,
            previousHitsPrediction, prePredictionAction, postPredictionAction);
    }

    /// <summary>
    /// Two pairs of parameters have equal types: the damage and hits functions, and the actions
    /// before and after the prediction. The compiler does not notice a swap within a pair, so check
    /// their order when you change this call.
    /// </summary>
    public DamagePredictionResult GetAttackPrediction(
        IEntity caster, IEntity target, UnitPosition casterPosition, AbilityOrEffect? ability, Func<int> calculateDamageAtTile,
        Func<int> calculateHitsAtTile, bool bypassArmor = false, DamageProfile? damageProfile = null, int? defenderInitialHealth = null,
        DamagePredictionDamage? previousHitsPrediction = null, Action? prePredictionAction = null, Action? postPredictionAction = null)
    {
        LogShouldNotBeUsed(nameof(GetAttackPrediction));
        return battleQuery.GetAttackPrediction(
            caster, target, casterPosition, ability, calculateDamageAtTile, calculateHitsAtTile, bypassArmor, damageProfile, defenderInitialHealth,
            previousHitsPrediction, prePredictionAction, postPredictionAction);
    }

    /// <summary>
    /// The AbilityEntities value takes the place of the separate caster, target, position and
    /// ability. This overload alone has max, placed right after defenderInitialHealth. Both are
    /// int?, so a positional call copied from another overload needs care, and named arguments
    /// help.
    /// </summary>
    public DamagePredictionResult GetAttackPrediction(
        AbilityEntities entities, Func<int> calculateDamageAtTile, Func<int> calculateHitsAtTile, bool bypassArmor = false,
        DamageProfile? damageProfile = null, int? defenderInitialHealth = null, int? max = null, DamagePredictionDamage? previousHitsPrediction = null,
        Action? prePredictionAction = null, Action? postPredictionAction = null)
    {
        LogShouldNotBeUsed(nameof(GetAttackPrediction));
        return battleQuery.GetAttackPrediction(
            entities, calculateDamageAtTile, calculateHitsAtTile, bypassArmor, damageProfile, defenderInitialHealth, max, previousHitsPrediction,
            prePredictionAction, postPredictionAction);
    }

    /// <summary>
    /// The parameter damageProfile holds a DamageProfileType and not a DamageProfile, unlike in the
    /// overloads with delegates. Damage and hits are both int on either side of it, so 3 hits of 10
    /// must be passed as 10, profile, 3.
    /// </summary>
    public DamagePredictionResult GetMultiHitAttackPrediction(
        IEntity caster, IEntity target, UnitPosition casterPosition, AbilityOrEffect? ability, int damage, DamageProfileType? damageProfile, int hits)
    {
        LogShouldNotBeUsed(nameof(GetMultiHitAttackPrediction));
        return battleQuery.GetMultiHitAttackPrediction(caster, target, casterPosition, ability, damage, damageProfile, hits);
    }

    /// <summary>
    /// The caster's tile stands before the target, and both are entities. GetRepairPrediction has
    /// the same order but takes a UnitPosition there, so only here would a swap compile.
    /// </summary>
    public HealPredictionResult GetHealPrediction(IEntity caster, IEntity? casterTile, IEntity target, int amount, HealScope scope)
    {
        LogShouldNotBeUsed(nameof(GetHealPrediction));
        return battleQuery.GetHealPrediction(caster, casterTile, target, amount, scope);
    }

    public RepairPredictionResult GetRepairPrediction(IEntity caster, UnitPosition unitPosition, IEntity target, int amount, HealScope scope)
    {
        LogShouldNotBeUsed(nameof(GetRepairPrediction));
        return battleQuery.GetRepairPrediction(caster, unitPosition, target, amount, scope);
    }

    /// <summary>
    /// The stat taken from the target comes first and the stat given to the beneficiaries second,
    /// both as StatType. A null amountConversion is passed on as it is and not replaced by a
    /// function that returns its input.
    /// </summary>
    public StealPredictionResult GetStealStatPrediction(
        IEntity target, List<List<IEntity>> beneficiaryGroups, StatType targetStatType, StatType benefitStatType, StatAddMode statAddMode, int amount,
        Func<int, int>? amountConversion = null)
    {
        LogShouldNotBeUsed(nameof(GetStealStatPrediction));
        return battleQuery.GetStealStatPrediction(target, beneficiaryGroups, targetStatType, benefitStatType, statAddMode, amount, amountConversion);
    }

    /// <summary>
    /// HasValidTargets is the recorded query that comes closest: it takes the same attacker,
    /// position and ability but asks about no particular target.
    /// </summary>
    public bool IsValidTarget(IEntity attacker, UnitPosition attackerPosition, IEntity target, ActiveAbilityType abilityType)
    {
        LogShouldNotBeUsed(nameof(IsValidTarget));
        return battleQuery.IsValidTarget(attacker, attackerPosition, target, abilityType);
    }

    /// <summary>
    /// This method is no iterator itself, so the warning is logged once, at the call, and not at
    /// each step. The work of the steps happens when the caller advances the enumerator, after this
    /// method has returned.
    /// </summary>
    public IEnumerator<ValidTargets?> GetAllValidTargetsFromAllPossibleMovementTilesInSteps(IEntity unit, ActiveAbilityType abilityType)
    {
        LogShouldNotBeUsed(nameof(GetAllValidTargetsFromAllPossibleMovementTilesInSteps));
        return battleQuery.GetAllValidTargetsFromAllPossibleMovementTilesInSteps(unit, abilityType);
    }

    // Queries that are not recorded, but may use simulations

    public IEntity? GetBestTileToAttackFrom(IEntity attacker, IEntity defender, ActiveAbilityType abilityType) =>
        battleQuery.GetBestTileToAttackFrom(attacker, defender, abilityType);

    // Queries that need no simulation

    public bool IsMeleeAttack(AbilityOrEffect? abilityType, UnitPosition casterPosition, IEntity? target)
    {
        // This is the pattern for the rest of the class. NoSimulation sets the flag, the wrapped
        // query computes its result, and then the using statement disposes the ban, also when the
        // query throws. Without the using, the flag would stay true and affect later queries that
        // may simulate.
        using (NoSimulation()) return battleQuery.IsMeleeAttack(abilityType, casterPosition, target);
    }

    public bool IsRangedAttack(AbilityOrEffect? abilityType, UnitPosition casterPosition, IEntity? target)
    {
        using (NoSimulation()) return battleQuery.IsRangedAttack(abilityType, casterPosition, target);
    }

    public bool AreUnitsInMelee(IEntity caster, IEntity target) { using (NoSimulation()) return battleQuery.AreUnitsInMelee(caster, target); }

    /// <summary>
    /// A null list is passed on here, whereas a recorded query would throw on it in Ids. Queries
    /// under the ban write no message, so they need no ids and make no demands on their arguments.
    /// </summary>
    public bool AreUnitsInMelee(List<IEntity>? casterTiles, IEntity? target)
    {
        using (NoSimulation()) return battleQuery.AreUnitsInMelee(casterTiles, target);
    }

    public bool AreUnitsInMelee(UnitPosition casterPosition, UnitPosition targetPosition)
    {
        using (NoSimulation()) return battleQuery.AreUnitsInMelee(casterPosition, targetPosition);
    }

    /// <summary>
    /// C# takes the value of an omitted argument from the type the caller sees, either this class
    /// or IBattleQuery. Keep the defaults equal in both, or the same call would mean different
    /// things depending on the variable's type.
    /// </summary>
    public OrderedSet<IEntity> GetCurrentAndMovableTilesOf(IEntity unit, bool ignoreFlags = false, int? overrideRange = null)
    {
        using (NoSimulation()) return battleQuery.GetCurrentAndMovableTilesOf(unit, ignoreFlags, overrideRange);
    }

    public OrderedSet<IEntity> GetMovableTilesFor(IEntity unit, bool ignoreFlags = false, MovementOptions options = default)
    {
        using (NoSimulation()) return battleQuery.GetMovableTilesFor(unit, ignoreFlags, options);
    }

    /// <summary>
    /// With unitTile as the second argument, ignoreFlags moves to third place.
    /// GetMovableTilesFor(unit, true) calls the overload above, GetMovableTilesFor(unit, tile,
    /// true) this one.
    /// </summary>
    public OrderedSet<IEntity> GetMovableTilesFor(IEntity unit, IEntity? unitTile, bool ignoreFlags = false, MovementOptions options = default)
    {
        using (NoSimulation()) return battleQuery.GetMovableTilesFor(unit, unitTile, ignoreFlags, options);
    }

    public OrderedSet<UnitPosition> GetMovablePositionsFor(IEntity unit, bool ignoreFlags = false, MovementOptions options = default)
    {
        using (NoSimulation()) return battleQuery.GetMovablePositionsFor(unit, ignoreFlags, options);
    }

    /// <summary>
    /// This returns a List where GetMovablePositionsFor returns an OrderedSet, and it takes a plain
    /// range instead of MovementOptions. The two can't simply be exchanged in calling code.
    /// </summary>
    public List<UnitPosition> GetCurrentAndMovablePositionsFor(IEntity unit, bool ignoreFlags = false, int? overrideRange = null)
    {
        using (NoSimulation()) return battleQuery.GetCurrentAndMovablePositionsFor(unit, ignoreFlags, overrideRange);
    }

    /// <summary>
    /// If the wrapped query calls the condition, it does so before this method returns, so the
    /// condition runs under the ban too. It must not need a simulation.
    /// </summary>
    public OrderedSet<IEntity> GetChainedUnits(IEntity unit, bool onlyFriends, Func<IEntity, bool>? additionalCondition = null)
    {
        using (NoSimulation()) return battleQuery.GetChainedUnits(unit, onlyFriends, additionalCondition);
    }

    public List<IEntity> GetUsableUnitsFor(EntityId playerEntityId, bool includeSummons)
    {
        using (NoSimulation()) return battleQuery.GetUsableUnitsFor(playerEntityId, includeSummons);
    }

    /// <summary>
    /// A null path is a possible result and is passed on, so callers have to check for it before
    /// they use the list.
    /// </summary>
    public List<IEntity>? GetPathTo(IEntity unit, IEntity? from, IEntity? to) { using (NoSimulation()) return battleQuery.GetPathTo(unit, from, to); }
    public List<IEntity>? GetPathTo(IEntity unit, IEntity to) { using (NoSimulation()) return battleQuery.GetPathTo(unit, to); }

    /// <summary>
    /// Compared with the other form of three arguments, the first one is the starting point here
    /// and not the unit. The compiler picks between them by the type of the last argument: a
    /// PathfinderType leads here, an entity leads to the form with unit, from and to.
    /// </summary>
    public List<IEntity>? GetPathTo(IEntity from, IEntity to, PathfinderType pathfinderType)
    {
        using (NoSimulation()) return battleQuery.GetPathTo(from, to, pathfinderType);
    }

    /// <summary>
    /// Unlike GetPathTo, this declares a list that is not null, so the two need different handling
    /// by the caller.
    /// </summary>
    public List<IEntity> GetConnectedPathTo(IEntity entity, IEntity from, IEntity to)
    {
        using (NoSimulation()) return battleQuery.GetConnectedPathTo(entity, from, to);
    }

    public int GetMinPathLength(IEntity unit, IEntity from, List<IEntity> to)
    {
        using (NoSimulation()) return battleQuery.GetMinPathLength(unit, from, to);
    }

    /// <summary>
    /// The turn order lists PlayerId values, while GetActivePlayer returns an EntityId. These are
    /// different types, so the active player cannot be looked up in this list directly.
    /// </summary>
    public List<PlayerId> GetPlayerTurnOrder() { using (NoSimulation()) return battleQuery.GetPlayerTurnOrder(); }
    public EntityId GetActivePlayer() { using (NoSimulation()) return battleQuery.GetActivePlayer(); }
    public bool ShouldPlayerSkipTurn(IEntity player) { using (NoSimulation()) return battleQuery.ShouldPlayerSkipTurn(player); }
    public bool HasMinimumRemainingTurns(IEntity unit, int turns) { using (NoSimulation()) return battleQuery.HasMinimumRemainingTurns(unit, turns); }
    public int ConvertRoundsToTurns(int rounds) { using (NoSimulation()) return battleQuery.ConvertRoundsToTurns(rounds); }
    public bool IsStartTurnAutomaticAfterHuman() { using (NoSimulation()) return battleQuery.IsStartTurnAutomaticAfterHuman(); }
    public bool HasHumanPlayer() { using (NoSimulation()) return battleQuery.HasHumanPlayer(); }
    public bool UnitCanBeHealed(IEntity unit, HealScope scope) { using (NoSimulation()) return battleQuery.UnitCanBeHealed(unit, scope); }
    public bool CanBeRepaired(IEntity entity, HealScope scope) { using (NoSimulation()) return battleQuery.CanBeRepaired(entity, scope); }
    /// <summary>
    /// Reviving and resurrecting depend on a HealType, healing and repairing on a HealScope. They
    /// are four separate questions, and none of them is derived from another here.
    /// </summary>
    public bool CanBeRevived(IEntity entity, HealType healType) { using (NoSimulation()) return battleQuery.CanBeRevived(entity, healType); }
    public bool CanBeResurrected(IEntity entity, HealType healType) { using (NoSimulation()) return battleQuery.CanBeResurrected(entity, healType); }
    public int GetMaximumReviveHealth(IEntity target) { using (NoSimulation()) return battleQuery.GetMaximumReviveHealth(target); }
    public bool IsInMovementRange(IEntity unit, IEntity tile) { using (NoSimulation()) return battleQuery.IsInMovementRange(unit, tile); }
    public bool IsTurnOfUnit(IEntity unit) { using (NoSimulation()) return battleQuery.IsTurnOfUnit(unit); }

    public TargetingOptions GetAbilityTargetingOptions(ActiveAbilityType ability)
    {
        using (NoSimulation()) return battleQuery.GetAbilityTargetingOptions(ability);
    }

    /// <summary>
    /// The ban covers only fetching the ability. It has ended when the caller receives the object,
    /// so calls made on that object later are not covered.
    /// </summary>
    public IActiveAbility GetActiveAbilityImpl(ActiveAbilityType ability) { using (NoSimulation()) return battleQuery.GetActiveAbilityImpl(ability); }

    /// <summary>
    /// Because it runs under the ban, this can serve as a cheap check before HasValidTargets, which
    /// may simulate and is recorded. Only true settles the matter: false means that there is no
    /// guarantee, not that a valid target exists.
    /// </summary>
    public bool IsGuaranteedToHaveNoValidTargetsOnBoard(IEntity unit, ActiveAbilityType abilityType)
    {
        using (NoSimulation()) return battleQuery.IsGuaranteedToHaveNoValidTargetsOnBoard(unit, abilityType);
    }

    public IEntity? GetNearestEnemy(IEntity caster, UnitPosition? position = null)
    {
        using (NoSimulation()) return battleQuery.GetNearestEnemy(caster, position);
    }

    /// <summary>
    /// The units are not enumerated here. A lazy sequence runs inside the wrapped query and so
    /// under the ban, which means that its filters must not start simulations either.
    /// </summary>
    public IEntity? GetNearestUnit(IEntity from, IEnumerable<IEntity>? units = null)
    {
        using (NoSimulation()) return battleQuery.GetNearestUnit(from, units);
    }

    public List<IEntity> GetMinimumTiles180Front(IEntity unit, IEntity otherUnit, bool isReachable)
    {
        using (NoSimulation()) return battleQuery.GetMinimumTiles180Front(unit, otherUnit, isReachable);
    }

    public List<IEntity> GetAllTilesBehind(IEntity from, IEntity target) { using (NoSimulation()) return battleQuery.GetAllTilesBehind(from, target); }

    public List<IEntity> GetMinimumTiles180Behind(IEntity unit, IEntity otherUnit)
    {
        using (NoSimulation()) return battleQuery.GetMinimumTiles180Behind(unit, otherUnit);
    }

    /// <summary>
    /// This starts from a tile and not from a unit, which lets a caller ask about a place where the
    /// caster does not stand. The separate name is needed because both methods take two entities
    /// and could not be overloads.
    /// </summary>
    public List<IEntity> GetMinimumTiles180BehindFromTile(IEntity? casterTile, IEntity otherUnit)
    {
        using (NoSimulation()) return battleQuery.GetMinimumTiles180BehindFromTile(casterTile, otherUnit);
    }

    /// <summary>
    /// The defaults of the three flags are false, true, true. They are easy to mix up by position:
    /// GetAdjacentTiles(tile, false, false) turns off onlyWalkableTiles and leaves allowTemporary
    /// on.
    /// </summary>
    public OrderedSet<IEntity> GetAdjacentTiles(IEntity? from, bool onlyEmptyOrSteppable = false, bool onlyWalkableTiles = true, bool allowTemporary = true)
    {
        using (NoSimulation()) return battleQuery.GetAdjacentTiles(from, onlyEmptyOrSteppable, onlyWalkableTiles, allowTemporary);
    }

    public OrderedSet<IEntity> GetAdjacentTiles(
        List<IEntity> from, bool onlyEmptyOrSteppable = false, bool onlyWalkableTiles = true, bool allowTemporary = true)
    {
        using (NoSimulation()) return battleQuery.GetAdjacentTiles(from, onlyEmptyOrSteppable, onlyWalkableTiles, allowTemporary);
    }

    public OrderedSet<IEntity> GetFreeAdjacentTiles(IEntity? from) { using (NoSimulation()) return battleQuery.GetFreeAdjacentTiles(from); }
    public OrderedSet<IEntity> GetFreeAdjacentTiles(List<IEntity> from) { using (NoSimulation()) return battleQuery.GetFreeAdjacentTiles(from); }

    /// <summary>
    /// The direction is given by an entity, not by a vector. The two flags have no defaults, so a
    /// caller has to decide on both, while an omitted maxAmount is passed on as null.
    /// </summary>
    public List<IEntity> GetTilesBehind(IEntity from, IEntity direction, bool untilBlocker, bool changePositionsPerTile, int? maxAmount = null)
    {
        using (NoSimulation()) return battleQuery.GetTilesBehind(from, direction, untilBlocker, changePositionsPerTile, maxAmount);
    }

    public List<IEntity> GetTilesBehindFilled(IEntity from, IEntity direction, bool checkElevation)
    {
        using (NoSimulation()) return battleQuery.GetTilesBehindFilled(from, direction, checkElevation);
    }

    public List<IEntity> GetTilesBetweenInLine(IEntity fromTile, IEntity toTile)
    {
        using (NoSimulation()) return battleQuery.GetTilesBetweenInLine(fromTile, toTile);
    }

    /// <summary>
    /// A UnitPosition can cover several tiles, so the start of the line is not one given tile as it
    /// is in GetTilesBetweenInLine. Choosing it is left to the wrapped query.
    /// </summary>
    public List<IEntity> GetTilesBetweenInLineFromUnit(UnitPosition unitPosition, IEntity toTile)
    {
        using (NoSimulation()) return battleQuery.GetTilesBetweenInLineFromUnit(unitPosition, toTile);
    }

    public List<IEntity> GetTilesValidForUnitAtTile(IEntity unit, IEntity toTile)
    {
        using (NoSimulation()) return battleQuery.GetTilesValidForUnitAtTile(unit, toTile);
    }

    public List<IEntity> GetTileBehindTargetFromSourceDirection(IEntity sourceTile, IEntity targetTile)
    {
        using (NoSimulation()) return battleQuery.GetTileBehindTargetFromSourceDirection(sourceTile, targetTile);
    }

    /// <summary>
    /// The three tiles have the same type, but only the first is the main tile. Keep their order
    /// when you pass them on.
    /// </summary>
    public List<IEntity> GetTilesInConeShape(IEntity mainTile, IEntity secondaryTile1, IEntity secondaryTile2, int length)
    {
        using (NoSimulation()) return battleQuery.GetTilesInConeShape(mainTile, secondaryTile1, secondaryTile2, length);
    }

    /// <summary>
    /// The direction is one of the six Corner values. GetTilesInDiamondShape takes a KalnVector for
    /// its direction instead, so a direction can't be shared between the two without a conversion.
    /// </summary>
    public List<IEntity> GetTilesInTriangleShape(IEntity startTile, Corner direction)
    {
        using (NoSimulation()) return battleQuery.GetTilesInTriangleShape(startTile, direction);
    }

    public List<IEntity> GetTilesInDiamondShape(IEntity start, KalnVector direction, int sideLength)
    {
        using (NoSimulation()) return battleQuery.GetTilesInDiamondShape(start, direction, sideLength);
    }

    public List<IEntity> GetCenterTiles(List<IEntity> tiles) { using (NoSimulation()) return battleQuery.GetCenterTiles(tiles); }
    /// <summary>
    /// The singular form can return null, while GetCenterTiles always declares a list. Code that
    /// switches from the list to the single tile needs a null check.
    /// </summary>
    public IEntity? GetCenterTile(List<IEntity> tiles) { using (NoSimulation()) return battleQuery.GetCenterTile(tiles); }

    public IEntity? GetTileInDirection(IEntity? startTile, KalnVector vector)
    {
        using (NoSimulation()) return battleQuery.GetTileInDirection(startTile, vector);
    }

    /// <summary>
    /// A literal null as the first argument does not compile when the second is an entity, because
    /// it fits both IEntity and the list. Cast it or pass a typed variable.
    /// </summary>
    public bool AreEntitiesAdjacent(IEntity? entity1, IEntity? entity2) { using (NoSimulation()) return battleQuery.AreEntitiesAdjacent(entity1, entity2); }

    public bool AreEntitiesAdjacent(List<IEntity>? tiles1, IEntity? entity2)
    {
        using (NoSimulation()) return battleQuery.AreEntitiesAdjacent(tiles1, entity2);
    }

    public bool AreEntitiesAdjacent(List<IEntity>? tiles1, List<IEntity> tiles2)
    {
        using (NoSimulation()) return battleQuery.AreEntitiesAdjacent(tiles1, tiles2);
    }

    public OrderedSet<IEntity> GetTilesAtDistance(IEntity? centerTile, int distance, bool onlyEmptyOrSteppable = false)
    {
        using (NoSimulation()) return battleQuery.GetTilesAtDistance(centerTile, distance, onlyEmptyOrSteppable);
    }

    public OrderedSet<IEntity> GetTilesAtDistance(List<IEntity> centerTiles, int distance, bool onlyEmptyOrSteppable = false)
    {
        using (NoSimulation()) return battleQuery.GetTilesAtDistance(centerTiles, distance, onlyEmptyOrSteppable);
    }

    /// <summary>
    /// With four flags in a row, named arguments are the clearest. The third argument means
    /// something else in GetFreeSurroundingTiles: GetSurroundingTiles(tile, 2, true) sets
    /// onlyEmptyOrSteppable, while GetFreeSurroundingTiles(tile, 2, true) sets includeCenter.
    /// </summary>
    public OrderedSet<IEntity> GetSurroundingTiles(
        IEntity? center, int distance, bool onlyEmptyOrSteppable = false, bool onlyWalkable = false, bool onlyMovable = false, bool includeCenter = false)
    {
        using (NoSimulation()) return battleQuery.GetSurroundingTiles(center, distance, onlyEmptyOrSteppable, onlyWalkable, onlyMovable, includeCenter);
    }

    public OrderedSet<IEntity> GetSurroundingTiles(
        List<IEntity>? center, int distance, bool onlyEmptyOrSteppable = false, bool onlyWalkable = false, bool onlyMovable = false,
        bool includeCenter = false)
    {
        using (NoSimulation()) return battleQuery.GetSurroundingTiles(center, distance, onlyEmptyOrSteppable, onlyWalkable, onlyMovable, includeCenter);
    }

    public OrderedSet<IEntity> GetFreeSurroundingTiles(IEntity? center, int distance, bool includeCenter = false)
    {
        using (NoSimulation()) return battleQuery.GetFreeSurroundingTiles(center, distance, includeCenter);
    }

    public OrderedSet<IEntity> GetAllTiles() { using (NoSimulation()) return battleQuery.GetAllTiles(); }
    public int GetBoardHeight() { using (NoSimulation()) return battleQuery.GetBoardHeight(); }
    public int GetDistanceToBoardCenter(IEntity entity) { using (NoSimulation()) return battleQuery.GetDistanceToBoardCenter(entity); }
    /// <summary>
    /// The GetDistance overloads accept a tile or a list of tiles. There is none with a list first
    /// and a single tile second, so such a caller has to swap the arguments or wrap the tile in a
    /// list.
    /// </summary>
    public int GetDistance(IEntity? tileA, IEntity? tileB) { using (NoSimulation()) return battleQuery.GetDistance(tileA, tileB); }
    public int GetDistance(IEntity? tileA, List<IEntity>? tilesB) { using (NoSimulation()) return battleQuery.GetDistance(tileA, tilesB); }
    public int GetDistance(List<IEntity>? tilesA, List<IEntity> tilesB) { using (NoSimulation()) return battleQuery.GetDistance(tilesA, tilesB); }
    public int GetMinDistance(List<IEntity> tilesA, List<IEntity> tilesB) { using (NoSimulation()) return battleQuery.GetMinDistance(tilesA, tilesB); }

    /// <summary>
    /// The defaultValue goes to the wrapped query, which decides when to use it. With the default
    /// of 0, a caller cannot tell a fallback from a real average of 0, so pass another number where
    /// that matters.
    /// </summary>
    public int GetAverageDistance(List<IEntity> tilesA, List<IEntity> tilesB, int defaultValue = 0)
    {
        using (NoSimulation()) return battleQuery.GetAverageDistance(tilesA, tilesB, defaultValue);
    }

    public KalnVector GetVector(IEntity tileA, IEntity tileB) { using (NoSimulation()) return battleQuery.GetVector(tileA, tileB); }

    public int GetAngleBetweenVectors(KalnVector vectorA, KalnVector vectorB)
    {
        using (NoSimulation()) return battleQuery.GetAngleBetweenVectors(vectorA, vectorB);
    }

    public OrderedSet<IEntity> GetUnitsAtDistance(IEntity? centerTile, int distance)
    {
        using (NoSimulation()) return battleQuery.GetUnitsAtDistance(centerTile, distance);
    }

    public OrderedSet<IEntity> GetUnitsAtDistance(List<IEntity> centerTiles, int distance)
    {
        using (NoSimulation()) return battleQuery.GetUnitsAtDistance(centerTiles, distance);
    }

    /// <summary>
    /// The third argument selects the overload: an entity restricts the units by friendsOf, a bool
    /// is includeCenter of the overload below.
    /// </summary>
    public OrderedSet<IEntity> GetSurroundingUnits(IEntity from, int range, IEntity friendsOf, bool includeCenter = false)
    {
        using (NoSimulation()) return battleQuery.GetSurroundingUnits(from, range, friendsOf, includeCenter);
    }

    public OrderedSet<IEntity> GetSurroundingUnits(IEntity from, int range, bool includeCenter = false)
    {
        using (NoSimulation()) return battleQuery.GetSurroundingUnits(from, range, includeCenter);
    }

    public OrderedSet<IEntity> GetSurroundingUnits(List<IEntity>? from, int range, bool includeCenter = false)
    {
        using (NoSimulation()) return battleQuery.GetSurroundingUnits(from, range, includeCenter);
    }

    /// <summary>
    /// The actor and the tiles are separate arguments, so the search can start from tiles where the
    /// actor does not stand. The list may be null and is then passed on as null.
    /// </summary>
    public OrderedSet<IEntity> GetSurroundingEnemies(IEntity actor, List<IEntity>? from, int range, bool includeCenter = false)
    {
        using (NoSimulation()) return battleQuery.GetSurroundingEnemies(actor, from, range, includeCenter);
    }

    public OrderedSet<IEntity> GetSurroundingFriends(IEntity actor, List<IEntity>? from, int range, bool includeCenter = false)
    {
        using (NoSimulation()) return battleQuery.GetSurroundingFriends(actor, from, range, includeCenter);
    }

    /// <summary>
    /// Both filters are optional entities, and friendsOf comes first. GetAdjacentUnits(tile, unit)
    /// therefore asks for friends, and a caller who wants enemies has to write enemiesOf: unit.
    /// </summary>
    public OrderedSet<IEntity> GetAdjacentUnits(IEntity? from, IEntity? friendsOf = null, IEntity? enemiesOf = null)
    {
        using (NoSimulation()) return battleQuery.GetAdjacentUnits(from, friendsOf, enemiesOf);
    }

    public OrderedSet<IEntity> GetAdjacentUnits(List<IEntity>? tiles, IEntity? friendsOf = null, IEntity? enemiesOf = null)
    {
        using (NoSimulation()) return battleQuery.GetAdjacentUnits(tiles, friendsOf, enemiesOf);
    }

    /// <summary>
    /// The second argument is the id of a player. GetAdjacentEnemies(tile, unit.Id) compiles but
    /// passes a unit's id as if it were a player's, so hand over the unit itself to reach the
    /// overload for units. The same goes for GetAdjacentFriends.
    /// </summary>
    public OrderedSet<IEntity> GetAdjacentEnemies(IEntity? from, EntityId playerEntityId)
    {
        using (NoSimulation()) return battleQuery.GetAdjacentEnemies(from, playerEntityId);
    }

    public OrderedSet<IEntity> GetAdjacentEnemies(UnitPosition from, EntityId playerEntityId)
    {
        using (NoSimulation()) return battleQuery.GetAdjacentEnemies(from, playerEntityId);
    }

    public OrderedSet<IEntity> GetAdjacentEnemies(IEntity? from, IEntity unit) { using (NoSimulation()) return battleQuery.GetAdjacentEnemies(from, unit); }

    public OrderedSet<IEntity> GetAdjacentEnemies(UnitPosition from, IEntity unit)
    {
        using (NoSimulation()) return battleQuery.GetAdjacentEnemies(from, unit);
    }

    public OrderedSet<IEntity> GetAdjacentFriends(IEntity? from, EntityId playerEntityId)
    {
        using (NoSimulation()) return battleQuery.GetAdjacentFriends(from, playerEntityId);
    }

    public OrderedSet<IEntity> GetAdjacentFriends(UnitPosition from, EntityId playerEntityId)
    {
        using (NoSimulation()) return battleQuery.GetAdjacentFriends(from, playerEntityId);
    }

    public OrderedSet<IEntity> GetAdjacentFriends(IEntity? from, IEntity unit) { using (NoSimulation()) return battleQuery.GetAdjacentFriends(from, unit); }

    public OrderedSet<IEntity> GetAdjacentFriends(UnitPosition from, IEntity unit)
    {
        using (NoSimulation()) return battleQuery.GetAdjacentFriends(from, unit);
    }

    /// <summary>
    /// As an IEnumerable, the tiles can be a set, a list or a lazy sequence. They are passed on
    /// without a copy, so they must not change while the query runs.
    /// </summary>
    public OrderedSet<IEntity> GetEnemiesOnTiles(IEntity unit, IEnumerable<IEntity> tiles)
    {
        using (NoSimulation()) return battleQuery.GetEnemiesOnTiles(unit, tiles);
    }

    public OrderedSet<IEntity> GetFriendsOnTiles(IEntity unit, IEnumerable<IEntity> tiles)
    {
        using (NoSimulation()) return battleQuery.GetFriendsOnTiles(unit, tiles);
    }

    public OrderedSet<IEntity> GetDeadUnitsKilledBy(IEntity killer) { using (NoSimulation()) return battleQuery.GetDeadUnitsKilledBy(killer); }
    public OrderedSet<IEntity> GetAllUnits(EntityId? playerEntityId = null) { using (NoSimulation()) return battleQuery.GetAllUnits(playerEntityId); }

    /// <summary>
    /// An omitted player is passed on as null and not replaced by the active player. The same holds
    /// for GetAllUnits, GetAllDeadUnits and GetAllAliveMachines.
    /// </summary>
    public OrderedSet<IEntity> GetAllAliveUnits(EntityId? playerEntityId = null)
    {
        using (NoSimulation()) return battleQuery.GetAllAliveUnits(playerEntityId);
    }

    public OrderedSet<IEntity> GetAllDeadUnits(EntityId? playerEntityId = null)
    {
        using (NoSimulation()) return battleQuery.GetAllDeadUnits(playerEntityId);
    }

    public OrderedSet<IEntity> GetAllEnemiesOf(EntityId playerEntityId) { using (NoSimulation()) return battleQuery.GetAllEnemiesOf(playerEntityId); }
    public OrderedSet<IEntity> GetSteppableUnits(List<IEntity> tiles) { using (NoSimulation()) return battleQuery.GetSteppableUnits(tiles); }

    /// <summary>
    /// The tile is given separately from the unit, so a caller can ask what would be obscured from
    /// a tile before the unit moves there.
    /// </summary>
    public OrderedSet<IEntity> GetAllObscuredTilesFor(IEntity unit, IEntity from, ActiveAbilityType type)
    {
        using (NoSimulation()) return battleQuery.GetAllObscuredTilesFor(unit, from, type);
    }

    public OrderedSet<IEntity> GetObscuredTileReasons(IEntity unit, IEntity unitTile, ActiveAbilityType activeAbilityType)
    {
        using (NoSimulation()) return battleQuery.GetObscuredTileReasons(unit, unitTile, activeAbilityType);
    }

    /// <summary>
    /// The selection type has no default, so each caller has to say which kind of friendship it
    /// means. Two units can be friends under one type and not under another.
    /// </summary>
    public bool AreFriends(IEntity unit1, IEntity unit2, UnitTeamSelectionType selectionType)
    {
        using (NoSimulation()) return battleQuery.AreFriends(unit1, unit2, selectionType);
    }

    public bool AreUnitsFriendlyPossessedUnits(IEntity? unit1, IEntity unit2)
    {
        using (NoSimulation()) return battleQuery.AreUnitsFriendlyPossessedUnits(unit1, unit2);
    }

    /// <summary>
    /// This and GetTeamActiveAuraAmount identify the side by TeamId, unlike the queries for friends
    /// and enemies, which take a player's EntityId or a unit.
    /// </summary>
    public bool IsInTeamAuraRange(EffectType effectType, TeamId team, IEntity target)
    {
        using (NoSimulation()) return battleQuery.IsInTeamAuraRange(effectType, team, target);
    }

    public int GetTeamActiveAuraAmount(EffectType effectType, TeamId team, IEntity target)
    {
        using (NoSimulation()) return battleQuery.GetTeamActiveAuraAmount(effectType, team, target);
    }

    public OrderedSet<IEntity> GetAllAliveMachines(EntityId? playerEntityId = null)
    {
        using (NoSimulation()) return battleQuery.GetAllAliveMachines(playerEntityId);
    }

    public OrderedSet<IEntity> GetFriendlyMachines(EntityId playerEntityId)
    {
        using (NoSimulation()) return battleQuery.GetFriendlyMachines(playerEntityId);
    }

    public OrderedSet<IEntity> GetEnemyMachines(EntityId playerEntityId) { using (NoSimulation()) return battleQuery.GetEnemyMachines(playerEntityId); }

    public List<SpawnPointConfiguration> GetSpawnPointsForPlayer(PlayerId playerId)
    {
        using (NoSimulation()) return battleQuery.GetSpawnPointsForPlayer(playerId);
    }

    /// <summary>
    /// This overload takes the player's entity, which may be null, and the one above takes a
    /// PlayerId. The conversion between them is left to the wrapped query.
    /// </summary>
    public List<SpawnPointConfiguration> GetSpawnPointsForPlayer(IEntity? player)
    {
        using (NoSimulation()) return battleQuery.GetSpawnPointsForPlayer(player);
    }

    public MachineOfWarPosition GetPositionMachineForPlayer(IEntity player)
    {
        using (NoSimulation()) return battleQuery.GetPositionMachineForPlayer(player);
    }

    /// <summary>
    /// Each tile comes with a flag, so callers have to read both parts of the tuple. A list of
    /// tiles alone would lose which ones are for the original unit.
    /// </summary>
    public List<(IEntity Tile, bool IsForOriginalUnit)> GetSpawnTilesForPlayer(IEntity player)
    {
        using (NoSimulation()) return battleQuery.GetSpawnTilesForPlayer(player);
    }

    public PlayerConfiguration GetPlayerConfiguration(PlayerId playerId) { using (NoSimulation()) return battleQuery.GetPlayerConfiguration(playerId); }
    public List<List<IEntity>> GetBossPlatforms() { using (NoSimulation()) return battleQuery.GetBossPlatforms(); }
    public bool IsWalkableTile(IEntity tile) { using (NoSimulation()) return battleQuery.IsWalkableTile(tile); }
    public bool IsEdgeTile(IEntity tile) { using (NoSimulation()) return battleQuery.IsEdgeTile(tile); }
    public bool IsCornerTile(IEntity tile) { using (NoSimulation()) return battleQuery.IsCornerTile(tile); }
    public bool IsEdgePosition(UnitPosition position) { using (NoSimulation()) return battleQuery.IsEdgePosition(position); }

    /// <summary>
    /// The tiles are passed as a list because a unit can stand on more than one. For a single tile,
    /// wrap it in a list.
    /// </summary>
    public bool IsTileReservedForAnotherUnit(List<IEntity> tiles, IEntity unit)
    {
        using (NoSimulation()) return battleQuery.IsTileReservedForAnotherUnit(tiles, unit);
    }

    /// <summary>
    /// The column comes first, then the row. Both are int, so GetTileAt(2, 5) and GetTileAt(5, 2)
    /// compile alike but ask for different places. The result can be null and needs a check.
    /// </summary>
    public IEntity? GetTileAt(int column, int row) { using (NoSimulation()) return battleQuery.GetTileAt(column, row); }
    public List<IEntity> GetTilesFromPath(PathDefinition pathDefinition) { using (NoSimulation()) return battleQuery.GetTilesFromPath(pathDefinition); }
    public List<IEntity> GetPullTiles(IEntity caster, IEntity target) { using (NoSimulation()) return battleQuery.GetPullTiles(caster, target); }
    public VictoryConfiguration GetVictoryConfig() { using (NoSimulation()) return battleQuery.GetVictoryConfig(); }
    /// <summary>
    /// The unitId is a string here, as in GetUnitMaxRange, and names a configuration.
    /// GetWaveIndexOfUnit has a parameter of the same name that is an EntityId and names a unit in
    /// the battle. The result can be null.
    /// </summary>
    public UnitConfiguration? GetUnitConfig(string unitId) { using (NoSimulation()) return battleQuery.GetUnitConfig(unitId); }
    public int GetHighestMaxHealthFromNoneBossConfig() { using (NoSimulation()) return battleQuery.GetHighestMaxHealthFromNoneBossConfig(); }
    public int GetUnitMaxRange(string unitId) { using (NoSimulation()) return battleQuery.GetUnitMaxRange(unitId); }

    public NullableRef<DamageProfile> GetDamageProfile(DamageProfileType damageProfileType)
    {
        using (NoSimulation()) return battleQuery.GetDamageProfile(damageProfileType);
    }

    /// <summary>
    /// This returns a DamageProfile directly, while GetDamageProfile wraps it in a NullableRef that
    /// the caller has to unpack. The fallback is chosen by the wrapped query and not here.
    /// </summary>
    public DamageProfile GetDamageProfileOrDefault(DamageProfileType damageProfileType)
    {
        using (NoSimulation()) return battleQuery.GetDamageProfileOrDefault(damageProfileType);
    }

    public NullableRef<WeaponProfile> GetAttackWeaponForDefaultNormalAttack(IEntity attacker, List<IEntity> attackerTiles)
    {
        using (NoSimulation()) return battleQuery.GetAttackWeaponForDefaultNormalAttack(attacker, attackerTiles);
    }

    /// <summary>
    /// The third argument tells the overloads apart: none, a target or the target's tiles. A
    /// literal null in third place does not compile, because it fits both the entity and the list.
    /// </summary>
    public NullableRef<WeaponProfile> GetAttackWeaponForDefaultNormalAttack(IEntity? attacker, List<IEntity>? attackerTiles, IEntity? target)
    {
        using (NoSimulation()) return battleQuery.GetAttackWeaponForDefaultNormalAttack(attacker, attackerTiles, target);
    }

    public NullableRef<WeaponProfile> GetAttackWeaponForDefaultNormalAttack(IEntity attacker, List<IEntity>? attackerTiles, List<IEntity> targetTiles)
    {
        using (NoSimulation()) return battleQuery.GetAttackWeaponForDefaultNormalAttack(attacker, attackerTiles, targetTiles);
    }

    /// <summary>
    /// The flag is handed on as it is. FindWeapon(unit, true) is not redirected to FindRangedWeapon
    /// here, so a change to one of these methods does not affect the others.
    /// </summary>
    public NullableRef<WeaponProfile> FindWeapon(IEntity unit, bool ranged) { using (NoSimulation()) return battleQuery.FindWeapon(unit, ranged); }
    public NullableRef<WeaponProfile> FindMeleeWeapon(IEntity unit) { using (NoSimulation()) return battleQuery.FindMeleeWeapon(unit); }
    public NullableRef<WeaponProfile> FindRangedWeapon(IEntity unit) { using (NoSimulation()) return battleQuery.FindRangedWeapon(unit); }
    public NullableRef<WeaponProfile> GetBestWeapon(IEntity unit) { using (NoSimulation()) return battleQuery.GetBestWeapon(unit); }

    /// <summary>
    /// The attackWeaponHits value is an input that the caller has to look up first, for example
    /// from a weapon profile. The result is the number to use for the attack.
    /// </summary>
    public int GetAttackHits(IEntity attacker, IEntity target, AbilityOrEffect currentAbility, int attackWeaponHits)
    {
        using (NoSimulation()) return battleQuery.GetAttackHits(attacker, target, currentAbility, attackWeaponHits);
    }

    public int GetAttackHits(IEntity attacker, IEntity target, AbilityExecutionContext context, int attackWeaponHits)
    {
        using (NoSimulation()) return battleQuery.GetAttackHits(attacker, target, context, attackWeaponHits);
    }

    public int GetDefaultAttackHits(IEntity attacker, int attackWeaponHits, bool isMelee)
    {
        using (NoSimulation()) return battleQuery.GetDefaultAttackHits(attacker, attackWeaponHits, isMelee);
    }

    /// <summary>
    /// An omitted remainingHealth is passed on as null, which is different from 0. Pass a number to
    /// ask about a health value that the unit does not have at the moment.
    /// </summary>
    public int GetGroupUnitRemainingMemberCount(IEntity unit, int? remainingHealth = null)
    {
        using (NoSimulation()) return battleQuery.GetGroupUnitRemainingMemberCount(unit, remainingHealth);
    }

    public int GetGroupUnitMaxHealthWithRemainingMembers(IEntity unit, int aliveMembers)
    {
        using (NoSimulation()) return battleQuery.GetGroupUnitMaxHealthWithRemainingMembers(unit, aliveMembers);
    }

    public bool UseGroupForAddUnit() { using (NoSimulation()) return battleQuery.UseGroupForAddUnit(); }
    public bool NoAutomaticUnitTurns() { using (NoSimulation()) return battleQuery.NoAutomaticUnitTurns(); }
    public bool IsKalnAbilitiesEnabled() { using (NoSimulation()) return battleQuery.IsKalnAbilitiesEnabled(); }
    public bool HasTimeoutsDisabled() { using (NoSimulation()) return battleQuery.HasTimeoutsDisabled(); }
    /// <summary>
    /// The result is a plain int whose meaning depends on the type asked for, so values for two
    /// types should not be compared or added without knowing both.
    /// </summary>
    public int GetEffectConfig(EffectConfigType type) { using (NoSimulation()) return battleQuery.GetEffectConfig(type); }

    public List<IEntity> GetActiveEffects(EffectType effectType, IEntity? target = null)
    {
        using (NoSimulation()) return battleQuery.GetActiveEffects(effectType, target);
    }

    public WeaponProfile? GetRangedWeaponProfileFromConfig(string unitId)
    {
        using (NoSimulation()) return battleQuery.GetRangedWeaponProfileFromConfig(unitId);
    }

    /// <summary>
    /// The summon is named by the string id of its configuration, because it need not be on the
    /// board yet. That is also why the parent and the tile are passed separately: there is no
    /// entity to read them from.
    /// </summary>
    public bool HasSummonTargetInAttackRangeAndMovementRangFromTile(IEntity parent, string unitId, IEntity tile)
    {
        using (NoSimulation()) return battleQuery.HasSummonTargetInAttackRangeAndMovementRangFromTile(parent, unitId, tile);
    }

    public bool HasSummonTargetInAttackRangeAtTile(IEntity parent, string unitId, IEntity tile)
    {
        using (NoSimulation()) return battleQuery.HasSummonTargetInAttackRangeAtTile(parent, unitId, tile);
    }

    /// <summary>
    /// Here the target is given and may be null, while the two queries above look for one
    /// themselves.
    /// </summary>
    public bool IsTargetInAttackRangeForSummon(IEntity parent, string unitId, IEntity tile, IEntity? target)
    {
        using (NoSimulation()) return battleQuery.IsTargetInAttackRangeForSummon(parent, unitId, tile, target);
    }

    public bool IsTileInRangeOfAnyAbility(IEntity unit, IEntity tile) { using (NoSimulation()) return battleQuery.IsTileInRangeOfAnyAbility(unit, tile); }
    public bool IsOnStraightLine(IEntity first, IEntity target) { using (NoSimulation()) return battleQuery.IsOnStraightLine(first, target); }
    public int? GetWaveIndexOfUnit(EntityId unitId) { using (NoSimulation()) return battleQuery.GetWaveIndexOfUnit(unitId); }
    public OngoingAttack GetCurrentAttackOrDefault() { using (NoSimulation()) return battleQuery.GetCurrentAttackOrDefault(); }
    /// <summary>
    /// This is passed on as its own query. GetCurrentAttackOrDefault does not call it here, so
    /// overriding the behaviour of one leaves the other as it is.
    /// </summary>
    public OngoingAttack GetDefaultAttack() { using (NoSimulation()) return battleQuery.GetDefaultAttack(); }

    public bool ReachedSummonCap(IEntity caster, AbilityType controlEdict)
    {
        using (NoSimulation()) return battleQuery.ReachedSummonCap(caster, controlEdict);
    }

    /// <summary>
    /// Despite its name, the parameter id is the entity itself. Don't pass an EntityId.
    /// </summary>
    public bool IsUnitImmuneTo(IEntity id, EffectType effectType) { using (NoSimulation()) return battleQuery.IsUnitImmuneTo(id, effectType); }
    public bool IsCharging(IEntity caster, IEntity target) { using (NoSimulation()) return battleQuery.IsCharging(caster, target); }

    /// <summary>
    /// In contrast to IsCharging, the starting tile is an argument, so the question can be asked
    /// before the caster has moved. A null fromTile is passed on.
    /// </summary>
    public bool WillBeCharging(IEntity caster, IEntity? fromTile, IEntity target)
    {
        using (NoSimulation()) return battleQuery.WillBeCharging(caster, fromTile, target);
    }

    public bool HasPlayerEnoughAmmo(EntityId playerId, int ammoCost) { using (NoSimulation()) return battleQuery.HasPlayerEnoughAmmo(playerId, ammoCost); }

    /// <summary>
    /// The two numbers have no names, so only their order tells them apart. The whole pair can be
    /// null, and a caller has to check that before it takes the pair apart.
    /// </summary>
    public (int, int)? GetTurnsThatWouldBeSkippedForNextWaveSkipping(PlayerId searchPlayer)
    {
        using (NoSimulation()) return battleQuery.GetTurnsThatWouldBeSkippedForNextWaveSkipping(searchPlayer);
    }

    public int GetScoreForTurnSkipping(int turns) { using (NoSimulation()) return battleQuery.GetScoreForTurnSkipping(turns); }
    /// <summary>
    /// The overload follows from the type of the enum, triggered here and active below. Keep the
    /// two apart in calling code, because equal numbers in the two enums need not mean the same
    /// ability.
    /// </summary>
    public AbilityConfiguration GetAbilityConfig(TriggeredAbilityType type) { using (NoSimulation()) return battleQuery.GetAbilityConfig(type); }
    public AbilityConfiguration GetAbilityConfig(ActiveAbilityType type) { using (NoSimulation()) return battleQuery.GetAbilityConfig(type); }
    public AbilityState? GetAbilityState(AbilityStateReference reference) { using (NoSimulation()) return battleQuery.GetAbilityState(reference); }
    public int GetMaxAbilityLevelForRarity(Rarity rarity) { using (NoSimulation()) return battleQuery.GetMaxAbilityLevelForRarity(rarity); }
    /// <summary>
    /// The three values have no names either, and all are int. Their order has to stay the same
    /// from the wrapped query to the caller.
    /// </summary>
    public (int, int, int) GetReinforcementShield() { using (NoSimulation()) return battleQuery.GetReinforcementShield(); }
    /// <summary>
    /// A null result is handed on and is not turned into 0 or a large number, so a comparison with
    /// it has to handle null first. In C#, rounds &gt; null is false.
    /// </summary>
    public int? GetMaxRounds() { using (NoSimulation()) return battleQuery.GetMaxRounds(); }

    /// <summary>
    /// All recorded queries pass through here, so this is the place for anything that should happen
    /// to every request. It does not touch IsSimulationDisallowed, because these queries are
    /// expected to simulate.
    /// </summary>
    private void AddRequestMessage(BaseSimulationRequestMessage request) => runnerReplayRecorder.AddSimulationRequest(request);

    /// <summary>
    /// A null logger skips the warning, and the query is still answered. For GetHealPrediction the
    /// text reads "GetHealPrediction is not supported to be called outside of the battle logic".
    /// </summary>
    private void LogShouldNotBeUsed(string operation) => _logger?.LogWarning(operation + " is not supported to be called outside of the battle logic");

    /// <summary>
    /// Call this only in a using statement. The flag is already true when the method returns, and
    /// only Dispose on the returned value sets it back.
    /// </summary>
    private SimulationBan NoSimulation()
    {
        // The flag is set before the struct exists, so the ban is in force before the wrapped
        // query is called. It sits on the match state and not on this object, which is how code in
        // the battle can see it.
        state.IsSimulationDisallowed = true;
        return new(state);
    }

    /// <summary>
    /// Throws instead of recording a gap, so each id in a message made through here belongs to an
    /// entity that was given. The exception names the parameter entity of this helper, so look at
    /// the stack trace to find the argument that was null.
    /// </summary>
    private static EntityId Id(IEntity? entity) => entity?.Id ?? throw Incomplete(nameof(entity));
    /// <summary>
    /// Converts entry by entry through Id: two entities give two ids in the same order, and an
    /// empty list gives an empty one. A null list is reported as entities, a null entry inside it
    /// as entity, which tells the two cases apart.
    /// </summary>
    private static List<EntityId> Ids(List<IEntity>? entities) => entities?.ConvertAll(Id) ?? throw Incomplete(nameof(entities));
    /// <summary>
    /// Only creates the exception. The callers throw it themselves, because a throw expression can
    /// stand to the right of ?? while a call that returns nothing cannot.
    /// </summary>
    private static ArgumentNullException Incomplete(string name) => new(name, "Only a complete question can be recorded");

    /// <summary>Reports every simulation that starts before it is disposed.</summary>
    private readonly struct SimulationBan(IMatchState state) : IDisposable
    {
        /// <summary>
        /// Sets the flag to false whatever it was before NoSimulation. It is a bool and not a
        /// count, so a ban lasts until the first Dispose that follows it.
        /// </summary>
        public void Dispose() => state.IsSimulationDisallowed = false;
    }
}
