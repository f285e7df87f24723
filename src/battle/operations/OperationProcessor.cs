/*
 * Gives battle code one entry point for changing a match, with the real work done in operation
 * objects. Init stores the state, services, configuration and runner, and the private properties
 * at the end hand each operation what it needs when it is built. Nearly all operations also
 * receive this processor, so one can start another through it and a single call may set off a
 * chain. Methods that forward to the same operation share its one object and whatever that object
 * holds. The forwarding itself decides little: it fixes a flag, fills in a null, wraps a tile in a
 * list or reorders arguments.
 */
namespace KalnBattle;

/// <summary>Keeps one object of each operation, created when it is first needed, and passes every call on to it.</summary>
public sealed class OperationProcessor : IOperationProcessor
{
    /// <summary>
    /// Null until Init has run; the null! only quiets the compiler. An operation receives the
    /// reference as it stands when the operation is built, so one built before Init would keep the
    /// null.
    /// </summary>
    private IMatchState _state = null!;
    private IEntityServices _services = null!;
    /// <summary>
    /// Read when the operations for game setup, turn spawns and scores are built, and by no other
    /// operation here.
    /// </summary>
    private BattleConfiguration _battleConfiguration = null!;
    /// <summary>
    /// Goes only to the game setup and to the invalidation of caches; the other operations work
    /// through the services, the state and this processor.
    /// </summary>
    private IKalnRunner _runner = null!;

    /// <summary>Must be called once, before any operation.</summary>
    public void Init(IMatchState state, IEntityServices services, BattleConfiguration battleConfiguration, IKalnRunner kalnRunner)
    {
        // These assignments build no operation, so the order among them does not matter. A second
        // Init would reach only the operations not yet built, since those already cached keep the
        // references they were given.
        _state = state;
        _services = services;
        _battleConfiguration = battleConfiguration;
        _runner = kalnRunner;
    }

    /// <summary>Whether all units of a turn's waves come at once.</summary>
    public static bool TurnSpawnUseAtomicGroup(BattleConfiguration battleConfiguration) =>
        battleConfiguration?.UnitSpawningOverTime?.UseAtomicGroup == true;

    /// <summary>
    /// The name before the dot is the private property further down, which shares its name with its
    /// type. Reading it builds the operation on the first call and returns the same object
    /// afterwards; the other forwarding methods work the same way.
    /// </summary>
    public void SetupGame() => SetupGameOperation.Execute();

    /// <summary>
    /// Caster and target may both be null and are passed on unchecked, so the operation has to deal
    /// with that. The bool returned is the operation's own answer.
    /// </summary>
    public bool ActiveAbility(IEntity? caster, IEntity? target, ActiveAbilityType activeAbilityType, ActiveAbilityOptions options) =>
        ActiveAbilityOperation.Execute(caster, target, activeAbilityType, options);

    /// <summary>
    /// Takes only the ability type, as there is no caster or target to name. It uses a second entry
    /// point of the object that also serves ActiveAbility.
    /// </summary>
    public void ExecuteEnvironmentActiveAbility(ActiveAbilityType activeAbilityType) => ActiveAbilityOperation.ExecuteEnvironmentAbility(activeAbilityType);
    public void AddTile(AddTileConfig addTileConfig) => AddTileOperation.Execute(addTileConfig);

    /// <summary>
    /// The operation's return value is wrapped in an AddUnitResult, the type the interface
    /// promises. A change to what the operation returns must therefore still fit that constructor.
    /// </summary>
    public AddUnitResult AddUnit(string unitId, List<EntityId> unitFeetTileIds, EntityId playerId, SpawnSource spawnSource, AddUnitOptions options) =>
        new(AddUnitOperation.Execute(unitId, unitFeetTileIds, playerId, spawnSource, options));

    /// <summary>
    /// The two flags are passed by position and are both bools, so swapping them would still
    /// compile. Keep removeEffects before keepActive here and in the operation.
    /// </summary>
    public void RemoveUnit(IEntity unit, bool removeEffects, bool keepActive) => RemoveUnitOperation.Execute(unit, removeEffects, keepActive);
    public void RemoveUnitFromTiles(IEntity unit, bool removeTileFromUnit) => RemoveUnitFromTilesOperation.Execute(unit, removeTileFromUnit);
    /// <summary>
    /// The whole list goes to the operation in one call instead of looping over the single-unit
    /// method, so how the batch is ordered and handled is decided there.
    /// </summary>
    public void RemoveUnitsFromTiles(List<IEntity> units, bool removeTileFromUnit) => RemoveUnitFromTilesOperation.Execute(units, removeTileFromUnit);
    /// <summary>
    /// Machines have their own operations for being added, removed and destroyed, so a change to
    /// the unit versions does not carry over to them by itself.
    /// </summary>
    public void RemoveMachine(IEntity machine, bool removeEffects, bool keepActive) => RemoveMachineOperation.Execute(machine, removeEffects, keepActive);
    /// <summary>
    /// A null unitIndex is a valid argument and arrives as null, not as 0, which would be an index
    /// of its own.
    /// </summary>
    public void PickUnit(int? unitIndex, bool continuePhase) => PickUnitOperation.Execute(unitIndex, continuePhase);

    /// <summary>
    /// The ten arguments go on in the same order. The last two are both ints, so a mix-up between
    /// reinforcementShield and draftingCost would not be caught by the compiler.
    /// </summary>
    public void AddPlayer(
        PlayerId playerId, TeamId teamId, string? name, List<string> draftings, OrderedDictionary<int, UnitSpawningOverTimeConfiguration.Wave> spawnsPerTurn,
        PlayerType playerType, int ammo, Rarity? playerStartRarity, int reinforcementShield, int draftingCost) =>
        AddPlayerOperation.Execute(playerId, teamId, name, draftings, spawnsPerTurn, playerType, ammo, playerStartRarity, reinforcementShield, draftingCost);

    public void UpdatePlayerAverageUnitLevels() => UpdatePlayerAverageUnitLevelsOperation.Execute();
    public void AddEnvironmentAbility(EnvironmentAbilityConfiguration config) => AddEnvironmentAbilityOperation.Execute(config);

    /// <summary>
    /// Uses the entity as both source and owner, and passes default for the first builder argument,
    /// so only the bonded entity's id comes from the caller. The options set just Turns and
    /// StartLevel: with turns 3 and startLevel null, they hold 3 and null, and any other option
    /// keeps its default. The call then takes the same path as every other added effect.
    /// </summary>
    public AddEffectResult UserAddEffect(IEntity entity, EffectType effectType, int? turns, EntityId bondedEntityId, int? startLevel) =>
        AddEffect(
            entity, entity, AddEffectBehaviour.GetEffectBuilder(default, bondedEntityId), effectType,
            new() { Turns = turns, StartLevel = startLevel });

    /// <summary>
    /// The source may be null, but an owner is required. UserAddEffect ends here too, so a change
    /// in this method affects both ways of adding an effect.
    /// </summary>
    public AddEffectResult AddEffect(IEntity? source, IEntity owner, EffectBuilder effectBuilder, EffectType effectType, AddEffectOptions options) =>
        AddEffectOperation.Execute(source, owner, effectBuilder, effectType, options);

    /// <summary>
    /// Expects the effect's own entity. To clear effects starting from the unit that has them, use
    /// RemoveEffects or RemoveUnitEffects, which run other operations.
    /// </summary>
    public void RemoveEffect(IEntity effect) => RemoveEffectOperation.Execute(effect);
    public void StartMatch() => StartMatchOperation.Execute();
    public void Surrender(EntityId messagePlayerId) => SurrenderOperation.Execute(messagePlayerId);
    /// <summary>
    /// Takes neither a reason nor a winner, unlike FinishMatch, whose caller must already have
    /// settled both.
    /// </summary>
    public void VerifyMatchEnd() => VerifyMatchEndOperation.Execute();
    public void FinishMatch(BattleWinnerReason reason, EntityId winnerId) => FinishMatchOperation.Execute(reason, winnerId);

    /// <summary>
    /// A null requestedTurnStage means that the caller names no stage, and it reaches the operation
    /// as null. The two bools after it are passed by position, forceEndTurn first.
    /// </summary>
    public void ContinueTurnPhase(TurnStage? requestedTurnStage, bool forceEndTurn, bool isManual) =>
        ContinueTurnPhaseOperation.Execute(requestedTurnStage, forceEndTurn, isManual);

    /// <summary>
    /// Changing, preparing, starting and ending a turn are separate operations, and no method here
    /// runs them in sequence. Their order has to come from the callers or from the operations,
    /// which can call back into this processor.
    /// </summary>
    public void ChangeTurn() => ChangeTurnOperation.Execute();
    public void PrepareTurn() => PrepareTurnOperation.Execute();
    /// <summary>
    /// Normal drafting and resurrect drafting are checked by two different operation objects, so
    /// calling this one does not cover the other.
    /// </summary>
    public void VerifyNextDrafting() => NextDraftingOperation.Execute();
    public void VerifyNextResurrectDrafting() => NextResurrectDraftOperation.Execute();
    public void RerollDraftOptions() => RerollDraftOptionOperation.Execute();
    public void StartTurn() => StartTurnOperation.Execute();
    public void EndTurn(bool isAutomatically) => EndTurnOperation.Execute(isAutomatically);
    /// <summary>
    /// The operation takes two spawn settings from the configuration when it is built, which is at
    /// the first call that needs it, not at each turn.
    /// </summary>
    public void SpawnUnitsOfTurn() => SpawnUnitsOfTurnOperation.Execute();

    /// <summary>
    /// Both flags are bools in fixed positions: skipPendingSpawns first, isForcedEndTurn second. A
    /// swapped pair would compile and change the meaning of the call.
    /// </summary>
    public void VerifyAutomaticTurnEnd(bool skipPendingSpawns, bool isForcedEndTurn) =>
        VerifyAutomaticTurnEndOperation.Execute(skipPendingSpawns, isForcedEndTurn);

    /// <summary>
    /// Leaving out the argument passes again as false, so a repeated check has to be asked for
    /// explicitly.
    /// </summary>
    public void VerifyUnitsTurnFinished(bool again = false) => VerifyUnitsTurnFinishedOperation.Execute(again);
    /// <summary>
    /// Checks one unit through another method of the object that VerifyUnitsTurnFinished uses, so
    /// both checks live in the same operation class and should be changed together.
    /// </summary>
    public void VerifyAndRefreshUnitTurnFinished(IEntity unit) => VerifyUnitsTurnFinishedOperation.VerifyUnitTurnEnded(unit);
    public void FinishUnitTurn(IEntity unit) => FinishUnitTurnOperation.Execute(unit);
    /// <summary>
    /// Names no player, so the operation must find the current one itself. FinishUnitTurn is the
    /// version for one known unit.
    /// </summary>
    public void FinishAllCurrentPlayerUnitTurns() => FinishAllCurrentPlayerUnitTurnsOperation.Execute();
    /// <summary>
    /// The ordered dictionary keeps the tags in the order in which the caller added them, which a
    /// plain dictionary would not promise.
    /// </summary>
    public void Inform(OrderedDictionary<TagKey, int> tags) => InformOperation.Execute(tags);
    /// <summary>
    /// Adding and removing a trait both carry isTemporary, so a caller has to know on removal which
    /// kind of trait it means.
    /// </summary>
    public void AddTrait(IEntity target, UnitTrait trait, bool isTemporary) => AddTraitOperation.Execute(target, trait, isTemporary);
    public void RemoveTrait(IEntity target, UnitTrait trait, bool isTemporary) => RemoveTraitOperation.Execute(target, trait, isTemporary);

    /// <summary>
    /// The caller supplies the ability's starting state, while RemoveActiveAbility needs only the
    /// type. Active and triggered abilities have separate types and operations, so one call never
    /// handles both.
    /// </summary>
    public void AddActiveAbility(IEntity target, ActiveAbilityType activeAbilityType, AbilityState abilityState) =>
        AddActiveAbilityOperation.Execute(target, activeAbilityType, abilityState);

    public void AddTriggeredAbility(IEntity target, TriggeredAbilityType triggeredAbilityType, AbilityState abilityState) =>
        AddTriggeredAbilityOperation.Execute(target, triggeredAbilityType, abilityState);

    public void RemoveActiveAbility(IEntity target, ActiveAbilityType activeAbilityType) => RemoveActiveAbilityOperation.Execute(target, activeAbilityType);

    public void RemoveTriggeredAbility(IEntity target, TriggeredAbilityType triggeredAbilityType) =>
        RemoveTriggeredAbilityOperation.Execute(target, triggeredAbilityType);

    public void ActivateEffect(IEntity effect) => ActivateEffectOperation.Execute(effect);
    public void DeactivateEffect(IEntity effect) => DeactivateEffectOperation.Execute(effect);
    /// <summary>
    /// The two RefreshEffects overloads differ only in what describes the refresh: an event here,
    /// options in the next. Both reach the same operation object, which chooses between them by
    /// parameter type.
    /// </summary>
    public void RefreshEffects(EffectRefreshEvent refreshEffectEvent) => RefreshEffectsOperation.Execute(refreshEffectEvent);
    public void RefreshEffects(RefreshEffectOptions refreshOptions) => RefreshEffectsOperation.Execute(refreshOptions);
    /// <summary>
    /// Goes to a separate method for refreshing at once and is given the id of one effect, where
    /// the other two calls take an event or options.
    /// </summary>
    public void ImmediatelyRefreshEffects(EntityId effectId) => RefreshEffectsOperation.ImmediatelyExecute(effectId);
    /// <summary>
    /// Pausing and unpausing are two objects, so the paused mark must live outside both of them.
    /// Nothing here pairs the calls: a caller that pauses must make sure that an unpause follows.
    /// </summary>
    public void PauseAutomaticEffectUpdates() => PauseEffectUpdatesOperation.Execute();
    public void UnpauseAutomaticEffectUpdates() => UnpauseEffectUpdatesOperation.Execute();
    public void ComputerAction(IEntity unit, bool forced) => ComputerActionOperation.Execute(unit, forced);
    /// <summary>
    /// Hands over the list as a whole, so the operation sees all the units of the batch and can
    /// decide among them. Looping over the single-unit overload would take that away.
    /// </summary>
    public void ComputerAction(List<IEntity> units, bool forced) => ComputerActionOperation.Execute(units, forced);

    /// <summary>
    /// Both overrides may be null, which leaves the choice of range and tile utility to the
    /// operation.
    /// </summary>
    public void ComputerMovementAction(IEntity unit, int? overrideRange, UtilityDefinition? overrideTileUtility) =>
        ComputerActionOperation.ExecuteMovementFor(unit, overrideRange, overrideTileUtility);

    /// <summary>
    /// Always passes force as true, since naming the ability already makes this an explicit
    /// request. ComputerAction, in contrast, lets its caller choose. The null overrides are handed
    /// on as they are.
    /// </summary>
    public void ComputerAbilityAction(IEntity unit, ActiveAbilityType abilityType, bool allowOnlyMove, int? overrideRange, UtilityDefinition? customUtility) =>
        ComputerActionOperation.ExecuteAbilityActionFor(unit, abilityType, allowOnlyMove, overrideRange, customUtility, force: true);

    /// <summary>
    /// Takes the tiles for the movement as a list instead of a range and a utility, and has no
    /// allowOnlyMove. The list's type selects the other overload of ExecuteAbilityActionFor; force
    /// stays true.
    /// </summary>
    public void ComputerAbilityAction(IEntity unit, ActiveAbilityType abilityType, List<IEntity> movementTiles) =>
        ComputerActionOperation.ExecuteAbilityActionFor(unit, abilityType, movementTiles, force: true);

    /// <summary>
    /// Starting and finishing an attack are separate calls with the same kinds of arguments. This
    /// method does not finish what it starts, so a later FinishAttack has to come from elsewhere.
    /// </summary>
    public void StartAttack(IEntity attacker, IEntity target, AttackOptions options) => StartAttackOperation.Execute(attacker, target, options);
    public void FinishAttack(IEntity attacker, IEntity target, AttackOptions options) => FinishAttackOperation.Execute(attacker, target, options);

    /// <summary>
    /// The AbilityOrEffect names what caused the damage. The OperationResult comes straight from
    /// the operation, as it does for the other damage methods, so callers can act on the outcome.
    /// </summary>
    public OperationResult AttackDamage(IEntity caster, IEntity defender, AbilityOrEffect abilityOrEffect, AttackDamageOptions attackDamageOptions) =>
        AttackDamageOperation.Execute(caster, defender, abilityOrEffect, attackDamageOptions);

    /// <summary>
    /// The damage profile and onlyEffectType may each be null, so a caller can give either, both or
    /// neither. executeAdditionalHits is passed on too, so the operation is called even when it is
    /// false.
    /// </summary>
    public OperationResult ExecuteAdditionalHitsWithDamageProfileType(
        AbilityEntities entities, AbilityOrEffect abilityOrEffect, DamageProfileType? damageProfileType, EffectType? onlyEffectType,
        bool executeAdditionalHits) =>
        ExecuteAdditionalHitsWithDamageProfileTypeOperation.Execute(entities, abilityOrEffect, damageProfileType, onlyEffectType, executeAdditionalHits);

    public void AttackTile(IEntity targetTile) => AttackTileOperation.Execute(targetTile);

    public OperationResult AbilityDamage(IEntity caster, IEntity target, AbilityOrEffect abilityOrEffect, AbilityDamageOptions options) =>
        AbilityDamageOperation.Execute(caster, target, abilityOrEffect, options);

    /// <summary>
    /// The caller gives the damage as a number of its own, whereas AttackDamage and AbilityDamage
    /// have no such parameter.
    /// </summary>
    public OperationResult DirectDamage(
        IEntity caster, IEntity target, int damage, DamageProfileType damageProfile, AbilityOrEffect abilityOrEffect, DirectBehaviourOptions options) =>
        DirectDamageOperation.Execute(caster, target, damage, damageProfile, abilityOrEffect, options);

    /// <summary>
    /// The order changes on the way: the ability moves ahead of the two numbers. A call with hits 2
    /// and destroyChance 50 reaches the operation as caster, target, ability, 2, 50. Both numbers
    /// are ints, so the compiler would not notice if they were swapped.
    /// </summary>
    public OperationResult MachineDamage(IEntity caster, IEntity target, int hits, int destroyChance, AbilityOrEffect ability) =>
        MachineDamageOperation.Execute(caster, target, ability, hits, destroyChance);

    /// <summary>
    /// Takes a description of the damage to deal, while ApplyDamage takes a DamageAppliedResult.
    /// The two are separate operations, and this method does not itself call the other.
    /// </summary>
    public OperationResult DealDamage(IEntity source, IEntity target, DealDamageInfo damageInfo) => DealDamageOperation.Execute(source, target, damageInfo);

    /// <summary>
    /// With skipDamageEventTrigger a caller tells the operation to leave out the damage event, for
    /// example when it raises one itself.
    /// </summary>
    public OperationResult ApplyDamage(IEntity caster, IEntity target, DamageAppliedResult damageResult, bool skipDamageEventTrigger) =>
        ApplyDamageOperation.Execute(caster, target, damageResult, skipDamageEventTrigger);

    /// <summary>
    /// Carries the index of the hit, which TransferHit does not ask for. In both, the original
    /// target is kept apart from the list of those who take over, so the two must not be mixed.
    /// </summary>
    public OperationResult TransferDamage(
        IEntity caster, IEntity originalTarget, List<IEntity> transferTargets, AbilityOrEffect abilityOrEffect, int hitIndex) =>
        TransferDamageOperation.Execute(caster, originalTarget, transferTargets, abilityOrEffect, hitIndex);

    public OperationResult TransferHit(IEntity caster, IEntity originalTarget, List<IEntity> transferTargets, AbilityOrEffect abilityOrEffect) =>
        TransferHitOperation.Execute(caster, originalTarget, transferTargets, abilityOrEffect);

    public OperationResult DiscardHit(IEntity target) => DiscardHitOperation.Execute(target);

    /// <summary>
    /// All three arguments may be null, so the operation must cope with damage that has no known
    /// source, caster or target.
    /// </summary>
    public void ProcessPostDamageEvent(AbilityOrEffect? source, IEntity? caster, IEntity? target) =>
        ProcessPostDamageEventOperation.Execute(source, caster, target);

    /// <summary>
    /// Only the fleeing unit is required. The trigger and the attack are two values of the same
    /// type next to each other, so keep their order: trigger first, then attack.
    /// </summary>
    public void Flee(
        IEntity unit, IEntity? triggeringUnit, IEntity? defendingUnit, AbilityOrEffect? trigger, AbilityOrEffect? attack, DamageProfileType? damageProfile) =>
        FleeOperation.Execute(unit, triggeringUnit, defendingUnit, trigger, attack, damageProfile);

    public OperationResult OverrideMovementTarget(IEntity unit, List<IEntity> tiles) => OverrideMovementTargetOperation.Execute(unit, tiles);
    /// <summary>
    /// Attacks, damage and blocks are registered by three separate operations. Registering an
    /// attack here therefore records neither its damage nor a block; each needs its own call.
    /// </summary>
    public void RegisterAttack(IEntity attacker, IEntity defender, int totalCrits) => RegisterAttackOperation.Execute(attacker, defender, totalCrits);

    public void RegisterDamage(IEntity attacker, IEntity defender, DamageProfileType damageProfileType) =>
        RegisterDamageOperation.Execute(attacker, defender, damageProfileType);

    public void RegisterBlock(IEntity defender) => RegisterBlockOperation.Execute(defender);
    /// <summary>
    /// Passes a ready set of entities to the operation that evaluates triggers. The overloads that
    /// take loose entities build such a set first and end at the same operation.
    /// </summary>
    public void EvaluateAbilities(EventTriggerType trigger, AbilityEntities entities) => EvaluateTriggerOperation.Execute(trigger, entities);
    /// <summary>
    /// For callers that already have a BattleEvent, which replaces the separate trigger and
    /// entities.
    /// </summary>
    public void EvaluateAbilities(BattleEvent battleEvent) => EvaluateTriggerOperation.Execute(battleEvent);

    public void EvaluateAbilities(EventTriggerType trigger, AbilityEntities entities, OperationResult previousResult) =>
        EvaluateTriggerOperation.Execute(trigger, entities);

    /// <summary>
    /// Uses the operation's immediate path instead of Execute. Choose it when the abilities must be
    /// evaluated at this point in the caller's sequence.
    /// </summary>
    public void EvaluateAbilitiesImmediately(EventTriggerType trigger, AbilityEntities entities) =>
        EvaluateTriggerOperation.ExecuteImmediately(trigger, entities);

    /// <summary>
    /// Short form for callers without tiles: it fills in null for both tile lists and false for
    /// wasCrit, then calls the longer overload, which packs everything into one object.
    /// </summary>
    public void EvaluateAbilities(IEntity? actor, IEntity? caster, IEntity? target, EventTriggerType trigger, AbilityOrEffect? ability) =>
        EvaluateAbilities(actor, caster, target, null, null, trigger, ability, wasCrit: false);

    /// <summary>
    /// Packs the loose arguments into one AbilityEntities. Mind the order: this method takes the
    /// actor first, but the constructor takes the caster first, and both are entities, so a swap
    /// would compile. The one ability is used both as the current and as the triggering one.
    /// </summary>
    public void EvaluateAbilities(
        IEntity? actor, IEntity? caster, IEntity? target, List<IEntity>? casterTiles, List<IEntity>? targetTiles, EventTriggerType trigger, AbilityOrEffect? ability,
        bool wasCrit) =>
        EvaluateAbilities(
            trigger,
            new(
                caster, actor, target, casterTiles: casterTiles, targetTiles: targetTiles, currentAbilityOrEffect: ability, triggerAbilityOrEffect: ability,
                wasCrit: wasCrit),
            default);

    /// <summary>
    /// Runs the simulation path of the same operation, so the real and the simulated evaluation are
    /// kept in one class and can be changed together.
    /// </summary>
    public void SimulateEvaluateAbilities(EventTriggerType trigger, AbilityEntities entities) => EvaluateTriggerOperation.ExecuteSimulation(trigger, entities);
    /// <summary>
    /// The counterpart is UnregisterEntityFromTriggers. Nothing here pairs the two, so whoever
    /// registers an entity must see that it is also unregistered when its time is over.
    /// </summary>
    public void RegisterEntityForTriggers(IEntity entity) => RegisterEntityForTriggersOperation.Execute(entity);
    public void UnregisterEntityFromTriggers(IEntity entity) => UnregisterEntityFromTriggersOperation.Execute(entity);

    /// <summary>
    /// Builds the entities itself, with the caster before the actor although the parameters come
    /// the other way round. The feet tiles become the caster's tiles, and no target tiles are
    /// given.
    /// </summary>
    public void TriggerAbility(
        IEntity entity, TriggeredAbilityType triggeredAbilityType, IEntity? actor, IEntity? caster, IEntity? target, List<IEntity>? casterFeetTiles,
        OperationResult previousResult, bool ignoreUnitHavingAbility) =>
        TriggerTriggeredAbilityOperation.Execute(
            entity, triggeredAbilityType, new AbilityEntities(caster, actor, target, casterTiles: casterFeetTiles), ignoreUnitHavingAbility);

    /// <summary>
    /// For callers that already hold an AbilityEntities. Both overloads call the same Execute, so a
    /// rule about ignoreUnitHavingAbility belongs in the operation.
    /// </summary>
    public void TriggerAbility(
        IEntity entity, TriggeredAbilityType triggeredAbilityType, AbilityEntities entities, OperationResult previousResult, bool ignoreUnitHavingAbility) =>
        TriggerTriggeredAbilityOperation.Execute(entity, triggeredAbilityType, entities, ignoreUnitHavingAbility);

    /// <summary>
    /// The scope chooses between the whole unit and one of its members, see HealScope. Healing and
    /// repairing are separate operations, although both take an amount and a scope.
    /// </summary>
    public OperationResult HealUnit(IEntity healer, IEntity target, int amount, HealScope scope, bool removeEffects) =>
        HealUnitOperation.Execute(healer, target, amount, scope, removeEffects);

    public OperationResult RepairUnit(IEntity handyman, IEntity target, int amount, HealScope scope, bool removeEffects, AbilityOrEffect abilityOrEffect) =>
        RepairUnitOperation.Execute(handyman, target, amount, scope, removeEffects);

    /// <summary>
    /// A null armorType is allowed, for callers that do not restrict the call to one type of
    /// armour.
    /// </summary>
    public OperationResult RestoreUnitArmor(IEntity caster, IEntity target, int amount, DamageType? armorType) =>
        RestoreUnitArmorOperation.Execute(caster, target, amount, armorType);

    /// <summary>
    /// The stat taken from the target and the stat given to the beneficiaries are separate
    /// arguments of one type, so keep the target's first. The beneficiaries come as a list of
    /// groups. The conversion function may be null, so the operation must not call it unchecked.
    /// </summary>
    public OperationResult StealStat(
        IEntity caster, IEntity target, List<List<IEntity>> beneficiaryGroups, StatType targetStatType, StatType benefitStatType, StatAddMode statAddMode,
        int amount, AbilityOrEffect? sourceAbilityOrEffect, Func<int, int>? amountConversion) =>
        StealStatOperation.Execute(
            caster, target, beneficiaryGroups, targetStatType, benefitStatType, statAddMode, amount, sourceAbilityOrEffect, amountConversion);

    /// <summary>
    /// Here beneficiaryGroups is a flat list of entities, not a list of groups as in StealStat.
    /// </summary>
    public OperationResult EqualizeStats(List<IEntity> beneficiaryGroups, Stat stat) => EqualizeStatOperation.Execute(beneficiaryGroups, stat);

    /// <summary>
    /// Both keep and createdByEffect may be null, for a shield that no effect created. Note that
    /// friendly and combineAmount are bools at different places in the list.
    /// </summary>
    public void CreateShield(
        IEntity unit, int amount, bool friendly, EffectType? keep, EntityId? createdByEffect, AbilityOrEffect? source, bool combineAmount) =>
        CreateShieldOperation.Execute(unit, amount, friendly, keep, createdByEffect, source, combineAmount);

    /// <summary>
    /// With an effect's id, only a shield from that effect is meant; null sets no such limit.
    /// </summary>
    public void DestroyShield(IEntity unit, EntityId? onlyFromEffect) => DestroyShieldOperation.Execute(unit, onlyFromEffect);
    public void RemoveEffects(IEntity owner, RemoveEffectsOptions options) => RemoveEffectsOperation.Execute(owner, options);

    /// <summary>
    /// Chooses by positive and negative, where RemoveEffects takes an options object. The two flags
    /// are independent: true and false asks for the positive effects alone. The type in keep is an
    /// exception and may be null.
    /// </summary>
    public OperationResult RemoveUnitEffects(IEntity unit, bool includePositive, bool includeNegative, EffectType? keep) =>
        RemoveUnitEffectsOperation.Execute(unit, includePositive, includeNegative, keep);

    public void UpdateUnitMembers(IEntity unit) => UpdateUnitMembersOperation.Execute(unit);
    public void InitializeConnectivity() => InitializeConnectivityOperation.Execute();

    /// <summary>
    /// Width comes before height, and both are ints, so a swap would only show on a board that is
    /// not square. A null unitsOfTurnAbility is allowed.
    /// </summary>
    public void InitializeMatch(EntityId matchEntityId, int width, int height, ActiveAbilityType? unitsOfTurnAbility, bool isTestBattle) =>
        InitializeMatchOperation.Execute(matchEntityId, width, height, unitsOfTurnAbility, isTestBattle);

    public void InitializeActorAbilities(IEntity unit) => InitializeActorAbilitiesOperation.Execute(unit);
    /// <summary>
    /// One operation handles both directions: enable true turns the protection on and false turns
    /// it off, so a caller that enables it must also end it.
    /// </summary>
    public void PreventDeath(IEntity killed, bool enable) => PreventDeathOperation.Execute(killed, enable);
    /// <summary>
    /// The killer may be null, as a unit can die without one. The killed unit is required.
    /// </summary>
    public void KillUnit(IEntity? killer, IEntity killed, KillUnitOperationOptions options) => KillUnitOperation.Execute(killer, killed, options);
    public void DestroyMachine(IEntity? killer, IEntity killed) => DestroyMachineOperation.Execute(killer, killed);

    /// <summary>
    /// Recording a kill is an operation of its own and takes the killer and the killed in the same
    /// order as KillUnit. Calling it does not by itself remove the unit.
    /// </summary>
    public void RecordKill(IEntity? killer, IEntity killed, AbilityOrEffect? triggeringAbilityOrEffect) =>
        RecordKillOperation.Execute(killer, killed, triggeringAbilityOrEffect);

    public void ReviveUnit(IEntity killed) => ReviveUnitOperation.Execute(killed);

    /// <summary>
    /// The operation takes a list of tiles, so the single tile is wrapped in a list of one. Unlike
    /// ReviveUnit, the caller also chooses the health and the type of healing.
    /// </summary>
    public void ResurrectUnit(IEntity unit, HealType healType, IEntity? tile, int health, AbilityType? abilityType, ResurrectUnitOptions options) =>
        ResurrectUnitOperation.Execute(unit, healType, [tile!], health, abilityType, options);

    public void MoveUnit(IEntity unit, UnitPosition unitPosition, AbilityOrEffect? triggeringAbilityOrEffect, MoveUnitOptions options) =>
        MoveUnitOperation.Execute(unit, unitPosition, triggeringAbilityOrEffect, options);

    public void TransformUnit(IEntity entity, List<StatModifier> stats, bool isHidden) => TransformUnitOperation.Execute(entity, stats, isHidden);
    /// <summary>
    /// Forwards a rarity to the operation whose name speaks of a config id, so look there and not
    /// in TransformUnitOperation when changing this behaviour.
    /// </summary>
    public void TransformUnitToRarity(IEntity entity, Rarity rarity) => TransformUnitToConfigIdOperation.Execute(entity, rarity);
    public void TransformPlayerToRarity(IEntity player, Rarity rarity) => TransformPlayerToRarityOperation.Execute(player, rarity);

    /// <summary>
    /// Adding and removing share one operation and differ only in the add flag, which is named at
    /// the call so that it is not confused with isHidden, the bool before it.
    /// </summary>
    public void AddMultiValueStatEntry(IEntity entity, List<MultiValueStatChangeEntry> stats, bool isHidden) =>
        AddOrRemoveMultiStatOperation.Execute(entity, stats, isHidden, add: true);

    public void RemoveMultiValueStatEntry(IEntity entity, List<MultiValueStatChangeEntry> stats, bool isHidden) =>
        AddOrRemoveMultiStatOperation.Execute(entity, stats, isHidden, add: false);

    /// <summary>
    /// Reorders the arguments: the elevation difference moves from the last place to the fourth,
    /// and applyKnockbackDamage goes behind the tile list. Compare both parameter lists before
    /// adding one. The tile list and the elevation difference may be null.
    /// </summary>
    public void DisplaceUnit(
        IEntity caster, IEntity target, DisplaceDirection direction, bool applyKnockbackDamage, List<IEntity>? tileList, KalnVector vector,
        int? elevationDifferenceForKnockback) =>
        DisplaceUnitOperation.Execute(caster, target, direction, elevationDifferenceForKnockback, tileList, applyKnockbackDamage, vector);

    public void AddUnitBonus(IEntity unit, UnitBonus bonus) => AddUnitBonusOperation.Execute(unit, bonus);
    /// <summary>
    /// Takes an optional upper limit, where null sets none. SetEffectLevel and DecreaseEffectLevel
    /// have no limit to pass.
    /// </summary>
    public void IncreaseEffectLevel(IEntity effect, int amount, int? max) => IncreaseEffectLevelOperation.Execute(effect, amount, max);
    public void SetEffectLevel(IEntity effect, int amount) => SetEffectLevelOperation.Execute(effect, amount);
    public void DecreaseEffectLevel(IEntity effect, int amount) => DecreaseEffectLevelOperation.Execute(effect, amount);
    public void ChangeEffectTurns(IEntity effect, int amount) => ChangeEffectTurnsOperation.Execute(effect, amount);
    public void IncreaseLootMultiplier(IEntity unit, IEntity target, int amount) => IncreaseLootMultiplierOperation.Execute(unit, target, amount);
    /// <summary>
    /// Differs from FinishAutomaticUnitsTurn only in skipAction: false lets the units act, true
    /// ends their turn without it. A change to the operation touches both.
    /// </summary>
    public void PlayAutomaticUnits(IEntity player) => PlayAutomaticUnitsOperation.Execute(player, skipAction: false);
    public void FinishAutomaticUnitsTurn(IEntity player) => PlayAutomaticUnitsOperation.Execute(player, skipAction: true);

    /// <summary>
    /// One call serves for blocking and unblocking, by isBlocked. The effect is passed along with
    /// the caster and target. Three bools follow one another, so check their order at each call.
    /// </summary>
    public void UpdateActiveAbilityBlocker(
        IEntity caster, IEntity target, IEntity effect, bool isBlocked, bool includeNormalAttack, bool includeMachinePrimaryAbility) =>
        UpdateActiveAbilityBlockerOperation.Execute(caster, target, effect, isBlocked, includeNormalAttack, includeMachinePrimaryAbility);

    public void SetActiveAbilityUsed(IEntity unit, ActiveAbilityType activeAbilityType) => SetActiveAbilityUsedOperation.Execute(unit, activeAbilityType);
    public void ResetActiveAbility(IEntity unit) => ResetActiveAbilityOperation.Execute(unit);
    /// <summary>
    /// Shares its operation with MarkUnitAsActionAvailable, which passes reverse as true to undo
    /// the mark.
    /// </summary>
    public void MarkUnitAsNoActionAvailable(IEntity unit) => MarkUnitAsNoActionAvailableOperation.Execute(unit, reverse: false);
    public void MarkUnitAsActionAvailable(IEntity unit) => MarkUnitAsNoActionAvailableOperation.Execute(unit, reverse: true);
    /// <summary>
    /// Turns the tile into a UnitPosition and then calls the same Execute as the next overload. The
    /// value returned has the type that the action yields, so a caller can read any result out of
    /// the simulation.
    /// </summary>
    public T SimulateEffects<T>(IEntity unit, IEntity tile, Func<T> action) => SimulateEffectsOperation.Execute(unit, new UnitPosition(tile), action);
    public T SimulateEffects<T>(IEntity unit, UnitPosition position, Func<T> action) => SimulateEffectsOperation.Execute(unit, position, action);

    /// <summary>
    /// Simulates with an effect instead of a position, and here the unit may be null. The bonded
    /// entity's id comes after the action, at the end.
    /// </summary>
    public T SimulateEffects<T>(IEntity? unit, EffectType effectType, Func<T> action, EntityId bondedEntityId) =>
        SimulateEffectsOperation.Execute(unit, effectType, action, bondedEntityId);

    /// <summary>
    /// The work of the group comes as a delegate and returns nothing, so a caller that needs a
    /// value must store it from inside the action. The entity, the initial target and the source id
    /// may be null.
    /// </summary>
    public void CreateAtomicGroup(GroupType groupType, Action action, IEntity? entity, IEntity? initialTarget, string? sourceId) =>
        AtomicGroupOperation.Execute(groupType, action, entity, initialTarget, sourceId);

    public void InvalidateCaches() => InvalidateCachesOperation.Execute();
    public void SetUnitPosition(IEntity unit, List<IEntity> tiles, bool resetPreviousTile) => SetUnitPositionOperation.Execute(unit, tiles, resetPreviousTile);
    /// <summary>
    /// Wraps the single tile in a list of one, so units on one tile and on several go through the
    /// same code.
    /// </summary>
    public void SetUnitPosition(IEntity unit, IEntity tile, bool resetPreviousTile) => SetUnitPositionOperation.Execute(unit, [tile], resetPreviousTile);
    /// <summary>
    /// The new owner is not named directly: the operation is given another unit as reference.
    /// ResetUnitOwner needs no reference, so it must find the owner to restore by itself.
    /// </summary>
    public void ChangeUnitOwner(IEntity unit, IEntity referenceUnit) => ChangeUnitOwnerOperation.Execute(unit, referenceUnit);
    public void ResetUnitOwner(IEntity unit) => ResetUnitOwnerOperation.Execute(unit);
    public void VerifyTerritoryCapture(IEntity tile) => VerifyTerritoryCaptureOperation.Execute(tile);
    public void ProcessVictoryPointEvent(IVictoryPointEvent victoryPointEvent) => ProcessVictoryPointEventOperation.Execute(victoryPointEvent);
    /// <summary>
    /// Adding takes an amount, while RemoveVictoryPoints names only the player and the source.
    /// </summary>
    public void AddVictoryPoints(EntityId playerId, VictoryPointSourceType source, int amount) => AddVictoryPointsOperation.Execute(playerId, source, amount);
    public void RemoveVictoryPoints(EntityId playerId, VictoryPointSourceType source) => RemoveVictoryPointsOperation.Execute(playerId, source);

    /// <summary>
    /// The maximum may be null. Setting up a modification and adding to it are separate operations,
    /// and AddUnitActiveAbilityModification does not call this one here.
    /// </summary>
    public void InitUnitActiveAbilityModification(IEntity unit, AbilityVarOrConst varType, int? maxAmount) =>
        InitUnitActiveAbilityModificationOperation.Execute(unit, varType, maxAmount);

    public void AddUnitActiveAbilityModification(IEntity unit, AbilityVarOrConst varType, int amount) =>
        AddUnitActiveAbilityModificationOperation.Execute(unit, varType, amount);

    public void RotateUnit(IEntity unit, KalnVector direction) => RotateUnitOperation.Execute(unit, direction);

    /// <summary>
    /// Wraps the operation's result in an AddMachineResult, as AddUnit does for units. No tiles are
    /// passed as an argument of their own.
    /// </summary>
    public AddMachineResult AddMachine(string unitId, EntityId playerId, AddMachineOptions options) =>
        new(AddMachineOperation.Execute(unitId, playerId, options));

    public void AddMachineOfWarPlatform(MachineOfWarPosition bottom) => AddMachineOfWarPlatformOperation.Execute(bottom);
    public void SpendAmmo(IEntity caster, int ammoCost) => SpendAmmoOperation.Execute(caster, ammoCost);
    /// <summary>
    /// Takes no amount, whereas RemoveReinforcementPoint takes one, so the two calls are not exact
    /// opposites.
    /// </summary>
    public void AddReinforcementPoint(IEntity player) => AddReinforcementPointOperation.Execute(player);
    public void RemoveReinforcementPoint(IEntity player, int amount) => RemoveReinforcementPointOperation.Execute(player, amount);
    public void AddReinforcementShield(IEntity player, int amount) => AddReinforcementShieldOperation.Execute(player, amount);
    public void SkipToNextWave() => SkipToNextWaveOperation.Execute();
    public void VerifyCompleteWave() => VerifyCompleteWaveOperation.Execute();
    public void AddScore(IScoreEvent scoreEvent) => AddScoreOperation.Execute(scoreEvent);
    /// <summary>
    /// ResetTempPlayerTurn takes no player and runs another object, so what it needs to undo this
    /// must be kept outside both operations.
    /// </summary>
    public void SetTempPlayerTurn(IEntity player) => SetTempPlayerTurnOperation.Execute(player);
    public void ResetTempPlayerTurn() => ResetTempPlayerTurnOperation.Execute();

    public void ChangeAbilityCooldown(IEntity actor, ActiveAbilityType activeAbility, int amount) =>
        ChangeAbilityCooldownOperation.Execute(actor, activeAbility, amount);

    public void AddResurrectDraftPoint(IEntity player) => AddResurrectDraftPointOperation.Execute(player);

    /// <summary>
    /// The field keyword stands for the property's hidden storage, and ??= fills it at the first
    /// read only. Building late lets each operation receive this processor without all of them
    /// having to exist first. This one also takes the configuration and the runner, ahead of the
    /// services.
    /// </summary>
    private SetupGameOperation SetupGameOperation => field ??= new(_battleConfiguration, _runner, _services, _state, this);
    /// <summary>
    /// The usual shape is services, state, then this processor. A new operation needs such a
    /// property and a public method that forwards to it.
    /// </summary>
    private ActiveAbilityOperation ActiveAbilityOperation => field ??= new(_services, _state, this);
    private AddTileOperation AddTileOperation => field ??= new(_services, _state, this);
    private AddUnitOperation AddUnitOperation => field ??= new(_services, _state, this);
    private RemoveUnitOperation RemoveUnitOperation => field ??= new(_services, _state, this);
    private RemoveUnitFromTilesOperation RemoveUnitFromTilesOperation => field ??= new(_services, _state, this);
    private RemoveMachineOperation RemoveMachineOperation => field ??= new(_services, _state, this);
    private PickUnitOperation PickUnitOperation => field ??= new(_services, _state, this);
    private AddPlayerOperation AddPlayerOperation => field ??= new(_services, _state, this);
    private UpdatePlayerAverageUnitLevelsOperation UpdatePlayerAverageUnitLevelsOperation => field ??= new(_services, _state, this);
    private AddEnvironmentAbilityOperation AddEnvironmentAbilityOperation => field ??= new(_services, _state, this);
    private AddEffectOperation AddEffectOperation => field ??= new(_services, _state, this);
    private RemoveEffectOperation RemoveEffectOperation => field ??= new(_services, _state, this);
    private StartMatchOperation StartMatchOperation => field ??= new(_services, _state, this);
    private SurrenderOperation SurrenderOperation => field ??= new(_services, _state, this);
    private VerifyMatchEndOperation VerifyMatchEndOperation => field ??= new(_services, _state, this);
    private FinishMatchOperation FinishMatchOperation => field ??= new(_services, _state, this);
    private ContinueTurnPhaseOperation ContinueTurnPhaseOperation => field ??= new(_services, _state, this);
    private ChangeTurnOperation ChangeTurnOperation => field ??= new(_services, _state, this);
    private PrepareTurnOperation PrepareTurnOperation => field ??= new(_services, _state, this);
    private NextDraftingOperation NextDraftingOperation => field ??= new(_services, _state, this);
    private NextResurrectDraftOperation NextResurrectDraftOperation => field ??= new(_services, _state, this);
    private RerollDraftOptionOperation RerollDraftOptionOperation => field ??= new(_services, _state, this);
    private StartTurnOperation StartTurnOperation => field ??= new(_services, _state, this);
    private EndTurnOperation EndTurnOperation => field ??= new(_services, _state, this);
    /// <summary>
    /// Comparing with true turns a missing configuration or a missing spawning section into false.
    /// If UnitSpawningOverTime is null, both flags are false; if only UseAtomicGroup is true, they
    /// are true and false. They are worked out once, so later changes to the configuration do not
    /// reach this object.
    /// </summary>
    private SpawnUnitsOfTurnOperation SpawnUnitsOfTurnOperation => field ??= new(
        _services, _state, this, TurnSpawnUseAtomicGroup(_battleConfiguration),
        _battleConfiguration?.UnitSpawningOverTime?.UseSpawnPointFromUnitIndex == true);
    private VerifyAutomaticTurnEndOperation VerifyAutomaticTurnEndOperation => field ??= new(_services, _state, this);
    private VerifyUnitsTurnFinishedOperation VerifyUnitsTurnFinishedOperation => field ??= new(_services, _state, this);
    private FinishUnitTurnOperation FinishUnitTurnOperation => field ??= new(_services, _state, this);
    private FinishAllCurrentPlayerUnitTurnsOperation FinishAllCurrentPlayerUnitTurnsOperation => field ??= new(_services, _state, this);
    private InformOperation InformOperation => field ??= new(_services, _state, this);
    private AddTraitOperation AddTraitOperation => field ??= new(_services, _state, this);
    private RemoveTraitOperation RemoveTraitOperation => field ??= new(_services, _state, this);
    private AddActiveAbilityOperation AddActiveAbilityOperation => field ??= new(_services, _state, this);
    private AddTriggeredAbilityOperation AddTriggeredAbilityOperation => field ??= new(_services, _state, this);
    private RemoveActiveAbilityOperation RemoveActiveAbilityOperation => field ??= new(_services, _state, this);
    private RemoveTriggeredAbilityOperation RemoveTriggeredAbilityOperation => field ??= new(_services, _state, this);
    private ActivateEffectOperation ActivateEffectOperation => field ??= new(_services, _state, this);
    private DeactivateEffectOperation DeactivateEffectOperation => field ??= new(_services, _state, this);
    /// <summary>
    /// Serves the event, options and immediate refreshes alike, so anything this object remembers
    /// carries over between them.
    /// </summary>
    private RefreshEffectsOperation RefreshEffectsOperation => field ??= new(_services, _state, this);
    private PauseEffectUpdatesOperation PauseEffectUpdatesOperation => field ??= new(_services, _state, this);
    private UnpauseEffectUpdatesOperation UnpauseEffectUpdatesOperation => field ??= new(_services, _state, this);
    /// <summary>
    /// Shared by the general, movement and ability actions of the computer, for one unit as well as
    /// for a list.
    /// </summary>
    private ComputerActionOperation ComputerActionOperation => field ??= new(_services, _state, this);
    private StartAttackOperation StartAttackOperation => field ??= new(_services, _state, this);
    private FinishAttackOperation FinishAttackOperation => field ??= new(_services, _state, this);
    private AttackDamageOperation AttackDamageOperation => field ??= new(_services, _state, this);
    private ExecuteAdditionalHitsWithDamageProfileTypeOperation ExecuteAdditionalHitsWithDamageProfileTypeOperation => field ??= new(_services, _state, this);
    private AttackTileOperation AttackTileOperation => field ??= new(_services, _state, this);
    private AbilityDamageOperation AbilityDamageOperation => field ??= new(_services, _state, this);
    private DirectDamageOperation DirectDamageOperation => field ??= new(_services, _state, this);
    private MachineDamageOperation MachineDamageOperation => field ??= new(_services, _state, this);
    private DealDamageOperation DealDamageOperation => field ??= new(_services, _state, this);
    private ApplyDamageOperation ApplyDamageOperation => field ??= new(_services, _state, this);
    private TransferDamageOperation TransferDamageOperation => field ??= new(_services, _state, this);
    private TransferHitOperation TransferHitOperation => field ??= new(_services, _state, this);
    private DiscardHitOperation DiscardHitOperation => field ??= new(_services, _state, this);
    private ProcessPostDamageEventOperation ProcessPostDamageEventOperation => field ??= new(_services, _state, this);
    private FleeOperation FleeOperation => field ??= new(_services, _state, this);
    private OverrideMovementTargetOperation OverrideMovementTargetOperation => field ??= new(_services, _state, this);
    private RegisterAttackOperation RegisterAttackOperation => field ??= new(_services, _state, this);
    private RegisterDamageOperation RegisterDamageOperation => field ??= new(_services, _state, this);
    private RegisterBlockOperation RegisterBlockOperation => field ??= new(_services, _state, this);
    /// <summary>
    /// All the evaluation methods, simulated ones included, meet in this one object.
    /// </summary>
    private EvaluateTriggerOperation EvaluateTriggerOperation => field ??= new(_services, _state, this);
    private RegisterEntityForTriggersOperation RegisterEntityForTriggersOperation => field ??= new(_services, _state, this);
    private UnregisterEntityFromTriggersOperation UnregisterEntityFromTriggersOperation => field ??= new(_services, _state, this);
    private TriggerTriggeredAbilityOperation TriggerTriggeredAbilityOperation => field ??= new(_services, _state, this);
    private HealUnitOperation HealUnitOperation => field ??= new(_services, _state, this);
    private RepairUnitOperation RepairUnitOperation => field ??= new(_services, _state, this);
    private RestoreUnitArmorOperation RestoreUnitArmorOperation => field ??= new(_services, _state, this);
    private StealStatOperation StealStatOperation => field ??= new(_services, _state, this);
    private EqualizeStatOperation EqualizeStatOperation => field ??= new(_services, _state, this);
    private CreateShieldOperation CreateShieldOperation => field ??= new(_services, _state, this);
    private DestroyShieldOperation DestroyShieldOperation => field ??= new(_services, _state, this);
    private RemoveEffectsOperation RemoveEffectsOperation => field ??= new(_services, _state, this);
    private RemoveUnitEffectsOperation RemoveUnitEffectsOperation => field ??= new(_services, _state, this);
    private UpdateUnitMembersOperation UpdateUnitMembersOperation => field ??= new(_services, _state, this);
    private InitializeConnectivityOperation InitializeConnectivityOperation => field ??= new(_services, _state, this);
    private InitializeMatchOperation InitializeMatchOperation => field ??= new(_services, _state, this);
    private InitializeActorAbilitiesOperation InitializeActorAbilitiesOperation => field ??= new(_services, _state, this);
    private PreventDeathOperation PreventDeathOperation => field ??= new(_services, _state, this);
    private KillUnitOperation KillUnitOperation => field ??= new(_services, _state, this);
    private DestroyMachineOperation DestroyMachineOperation => field ??= new(_services, _state, this);
    private RecordKillOperation RecordKillOperation => field ??= new(_services, _state, this);
    private ReviveUnitOperation ReviveUnitOperation => field ??= new(_services, _state, this);
    private ResurrectUnitOperation ResurrectUnitOperation => field ??= new(_services, _state, this);
    private MoveUnitOperation MoveUnitOperation => field ??= new(_services, _state, this);
    private TransformUnitOperation TransformUnitOperation => field ??= new(_services, _state, this);
    private TransformUnitToConfigIdOperation TransformUnitToConfigIdOperation => field ??= new(_services, _state, this);
    private TransformPlayerToRarityOperation TransformPlayerToRarityOperation => field ??= new(_services, _state, this);
    private AddOrRemoveMultiStatOperation AddOrRemoveMultiStatOperation => field ??= new(_services, _state, this);
    private DisplaceUnitOperation DisplaceUnitOperation => field ??= new(_services, _state, this);
    private AddUnitBonusOperation AddUnitBonusOperation => field ??= new(_services, _state, this);
    private IncreaseEffectLevelOperation IncreaseEffectLevelOperation => field ??= new(_services, _state, this);
    private SetEffectLevelOperation SetEffectLevelOperation => field ??= new(_services, _state, this);
    private DecreaseEffectLevelOperation DecreaseEffectLevelOperation => field ??= new(_services, _state, this);
    private ChangeEffectTurnsOperation ChangeEffectTurnsOperation => field ??= new(_services, _state, this);
    private IncreaseLootMultiplierOperation IncreaseLootMultiplierOperation => field ??= new(_services, _state, this);
    private PlayAutomaticUnitsOperation PlayAutomaticUnitsOperation => field ??= new(_services, _state, this);
    private UpdateActiveAbilityBlockerOperation UpdateActiveAbilityBlockerOperation => field ??= new(_services, _state, this);
    private SetActiveAbilityUsedOperation SetActiveAbilityUsedOperation => field ??= new(_services, _state, this);
    private ResetActiveAbilityOperation ResetActiveAbilityOperation => field ??= new(_services, _state, this);
    private MarkUnitAsNoActionAvailableOperation MarkUnitAsNoActionAvailableOperation => field ??= new(_services, _state, this);
    private SimulateEffectsOperation SimulateEffectsOperation => field ??= new(_services, _state, this);
    private AtomicGroupOperation AtomicGroupOperation => field ??= new(_services, _state, this);
    /// <summary>
    /// The only operation built from the runner alone. Without the processor it has no direct way
    /// to start other operations.
    /// </summary>
    private InvalidateCachesOperation InvalidateCachesOperation => field ??= new(_runner);
    private SetUnitPositionOperation SetUnitPositionOperation => field ??= new(_services, _state, this);
    private ChangeUnitOwnerOperation ChangeUnitOwnerOperation => field ??= new(_services, _state, this);
    private ResetUnitOwnerOperation ResetUnitOwnerOperation => field ??= new(_services, _state, this);
    private VerifyTerritoryCaptureOperation VerifyTerritoryCaptureOperation => field ??= new(_services, _state, this);
    private ProcessVictoryPointEventOperation ProcessVictoryPointEventOperation => field ??= new(_services, _state, this);
    private AddVictoryPointsOperation AddVictoryPointsOperation => field ??= new(_services, _state, this);
    private RemoveVictoryPointsOperation RemoveVictoryPointsOperation => field ??= new(_services, _state, this);
    private InitUnitActiveAbilityModificationOperation InitUnitActiveAbilityModificationOperation => field ??= new(_services, _state, this);
    private AddUnitActiveAbilityModificationOperation AddUnitActiveAbilityModificationOperation => field ??= new(_services, _state, this);
    private RotateUnitOperation RotateUnitOperation => field ??= new(_services, _state, this);
    private AddMachineOperation AddMachineOperation => field ??= new(_services, _state, this);
    private AddMachineOfWarPlatformOperation AddMachineOfWarPlatformOperation => field ??= new(_services, _state, this);
    private SpendAmmoOperation SpendAmmoOperation => field ??= new(_services, _state, this);
    private AddReinforcementPointOperation AddReinforcementPointOperation => field ??= new(_services, _state, this);
    private RemoveReinforcementPointOperation RemoveReinforcementPointOperation => field ??= new(_services, _state, this);
    private AddReinforcementShieldOperation AddReinforcementShieldOperation => field ??= new(_services, _state, this);
    private SkipToNextWaveOperation SkipToNextWaveOperation => field ??= new(_services, _state, this);
    private VerifyCompleteWaveOperation VerifyCompleteWaveOperation => field ??= new(_services, _state, this);
    /// <summary>
    /// Gets the whole configuration as a fourth argument, unlike the spawn operation, which gets
    /// only two bools worked out from it. A missing configuration would arrive here as null.
    /// </summary>
    private AddScoreOperation AddScoreOperation => field ??= new(_services, _state, this, _battleConfiguration);
    private SetTempPlayerTurnOperation SetTempPlayerTurnOperation => field ??= new(_services, _state, this);
    private ResetTempPlayerTurnOperation ResetTempPlayerTurnOperation => field ??= new(_services, _state, this);
    private ChangeAbilityCooldownOperation ChangeAbilityCooldownOperation => field ??= new(_services, _state, this);
    private AddResurrectDraftPointOperation AddResurrectDraftPointOperation => field ??= new(_services, _state, this);
}
