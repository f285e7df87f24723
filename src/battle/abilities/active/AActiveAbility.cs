using KalnCore;

namespace KalnBattle;

/// <summary>Base of active abilities. One object serves all units of a battle and keeps no state between uses.</summary>
public abstract class AActiveAbility : IActiveAbility
{
    protected ActiveAbilityType AbilityType;
    protected IMatchState State = null!;
    protected IBattleQuery BattleQuery = null!;
    protected IAttackQuery AttackQuery = null!;
    protected DSLFactory DSL = null!;
    protected IMovementQuery MovementQuery = null!;
    protected IOperationProcessor OperationProcessor = null!;
    protected IEffectsQuery EffectsQuery = null!;
    protected IKalnLogger Logger = null!;
    protected ITargetingQuery TargetingQuery = null!;

    // The options without the configured range. The properties add the range.
    private TargetingOptions _targetingOptions;
    private TargetingOptions _targetingOptionsForContinue;

    public AbilityConfiguration Config { get; private set; } = null!;
    public AbilityAttackType AbilityAttackType { get; }

    /// <summary>The options for starting the ability.</summary>
    public TargetingOptions TargetingOptions => WithConfiguredRange(ref _targetingOptions);

    /// <summary>The options for a use that continues an earlier one.</summary>
    public TargetingOptions TargetingOptionsForContinue => WithConfiguredRange(ref _targetingOptionsForContinue);

    protected AActiveAbility(TargetingOptions targetingOptions, AbilityAttackType abilityAttackType)
    {
        _targetingOptions = WithOwnChecks(targetingOptions);
        _targetingOptionsForContinue = WithOwnChecks(GetTargetingOptionsForContinue() ?? targetingOptions);
        AbilityAttackType = abilityAttackType;
    }

    public void Init(
        ActiveAbilityType abilityType, IMatchState state, IBattleQuery battleQuery, IAttackQuery attackQuery, AbilityConfiguration? config, DSLFactory dsl,
        IMovementQuery movementQuery, ITargetingQuery targetingQuery, IEffectsQuery effectsQuery, IOperationProcessor operationProcessor, IKalnLogger logger)
    {
        AbilityType = abilityType;
        State = state;
        BattleQuery = battleQuery;
        AttackQuery = attackQuery;
        Config = new LinkedAbilityConfiguration(abilityType, config ?? new());
        DSL = dsl;
        MovementQuery = movementQuery;
        TargetingQuery = targetingQuery;
        EffectsQuery = effectsQuery;
        OperationProcessor = operationProcessor;
        Logger = logger;
    }

    public bool HasValidTargets(IEntity caster, UnitPosition casterPosition)
    {
        VerifySimulationMode(nameof(HasValidTargets));
        return GetValidTargets(caster, casterPosition, true).AllTargets.Count > 0;
    }

    public virtual ValidTargets GetValidTargets(IEntity caster, UnitPosition casterPosition) => GetValidTargets(caster, casterPosition, false);

    protected virtual ValidTargets GetValidTargets(IEntity caster, UnitPosition casterPosition, bool onlySendFirst)
    {
        VerifySimulationMode(nameof(GetValidTargets));
        return TargetingQuery.GetValidTargets(caster, casterPosition, TargetingOptions, onlySendFirst);
    }

    public IBrokenTargetingRule GetInvalidTargetReason(IEntity caster, List<IEntity>? casterTiles, IEntity? targetUnitOrTile) =>
        GetInvalidTargetReasonWithRules(caster, casterTiles, targetUnitOrTile, TargetingOptions);

    public IBrokenTargetingRule GetInvalidTargetReasonForContinue(IEntity caster, List<IEntity> casterTiles, IEntity targetUnitOrTile) =>
        GetInvalidTargetReasonWithRules(caster, casterTiles, targetUnitOrTile, TargetingOptionsForContinue);

    private IBrokenTargetingRule GetInvalidTargetReasonWithRules(IEntity caster, List<IEntity>? casterTiles, IEntity? targetUnitOrTile, TargetingOptions options)
    {
        VerifySimulationMode(nameof(GetInvalidTargetReason));
        return caster == null || targetUnitOrTile == null
            ? TargetingRule.ValidRequest.GenericBrokenTargetingRule()
            : TargetingQuery.GetInvalidTargetReason(caster, casterTiles, targetUnitOrTile, options);
    }

    public IBrokenTargetingRule GetInvalidCasterReason(IEntity caster, IEntity? casterTile)
    {
        VerifySimulationMode(nameof(GetInvalidCasterReason));
        return caster == null
            ? TargetingRule.ValidRequest.GenericBrokenTargetingRule()
            : TargetingQuery.GetInvalidCasterReason(caster, casterTile, TargetingOptions);
    }

    public OrderedSet<IEntity> GetPossibleTargetTiles(IEntity caster, IEntity? casterTile) =>
        TargetingQuery.GetPossibleTargetTiles(caster, casterTile, TargetingOptions);

    public virtual OrderedSet<IEntity>? GetPossibleAdditionalTargetTilesForDangerZone(
        IEntity caster, IEntity? casterTile, OrderedSet<IEntity> targetTiles) => null;

    public OrderedSet<IEntity> GetAllObscuredTiles(IEntity caster, IEntity casterTile) =>
        TargetingQuery.GetAllObscuredTiles(caster, casterTile, TargetingOptions);

    public OrderedSet<IEntity> GetObscuredTileReasons(IEntity caster, IEntity casterTile) =>
        TargetingQuery.GetObscuredTileReasons(caster, casterTile, TargetingOptions);

    public bool IsGuaranteedToHaveNoValidTargetsOnBoard(IEntity caster) =>
        TargetingQuery.IsGuaranteedToHaveNoValidTargetsOnBoard(caster, TargetingOptions);

    public IEntity? GetActualTarget(IEntity caster, IEntity? target) => TargetingQuery.GetActualTarget(TargetingOptionsForContinue, caster, target);

    public bool CanContinueOnDeadTarget() => (_targetingOptionsForContinue.Rules & TargetingRule.AllowDeadTarget) != 0;

    public virtual AttackRangeType GetAttackRangeType() => Config.AttackRangeType;
    /// <summary>Whether the ability lets its target attack at once. It is of little use on a target that can't attack.</summary>
    public virtual bool LetsTargetAttack => false;

    public virtual bool BeginsWithCharge => false;

    /// <summary>Whether each use costs the caster health.</summary>
    public virtual bool HurtsCaster => false;

    public virtual bool CanBeReset() => true;
    public virtual bool IsDisabled(IEntity caster) => StaticBattleRules.ActiveAbility.IsDisabled(AbilityType, Config);

    /// <summary>Whether the ability can be used again this turn. Bosses and players' machines may use it any number of times, the computer's machines and units once.</summary>
    public virtual bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) =>
        caster.IsBoss() || (caster.IsMachine() && CanMachineAbilityStillBeUSed(caster, amountOfTimesAlreadyUsed)) || amountOfTimesAlreadyUsed == 0;

    private bool CanMachineAbilityStillBeUSed(IEntity machine, int amountOfTimesAlreadyUsed) =>
        machine.GetMachinePrimaryAbilityType() != AbilityType ||
        machine.GetOriginalPlayerComponent(State)?.Type != PlayerType.AI ||
        amountOfTimesAlreadyUsed == 0;

    public virtual int? GetCooldownAfterUse() => GetConstant(AbilityConstantType.cooldownTurns);
    public virtual int? GetInitialCooldown() => GetConstant(AbilityConstantType.initialCooldownTurns);
    public virtual IAbilityTrigger EndsTurn() => DSL.True;
    public virtual bool ResetAbilityOnOwnerEndTurn() => false;
    public virtual bool ActiveAbilityIsUsed(IEntity caster) => true;

    public void ExecuteOn(AbilityState abilityState, AbilityEntities entities)
    {
        var turn = State.GetMatchTurn();
        turn.BlockTurnChange();
        try
        {
            entities.CurrentAbilityOrEffect = AbilityType;
            ExecuteBehaviour(abilityState, entities);
        }
        finally
        {
            turn.UnblockTurnChange();
        }
    }

    protected abstract void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities);

    /// <summary>Predicts the ability's damage. Only abilities with predictable damage override this, and only they are asked.</summary>
    public virtual DamagePredictionResult PredictAttack(AbilityEntities entities, AbilityState abilityState, bool bypassArmor) =>
        throw new NotSupportedException($"TODO: Implement PredictAttack for {AbilityType}");

    /// <summary>The options for a use that continues an earlier one. By default the range stays the same, and a caster that is forced to attack certain targets may strike others too.</summary>
    protected virtual TargetingOptions? GetTargetingOptionsForContinue() =>
        new TargetingOptions(_targetingOptions, TargetingRule.AllowIgnoreForcedAttackTarget) { ForceMeleeTarget = RangedBool.False };

    protected virtual TargetingRule GetDynamicInvalidCasterReason(IEntity caster, List<IEntity> casterTiles) => TargetingRule.None;

    protected virtual TargetingRule GetDynamicInvalidTargetReason(
        IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) => TargetingRule.None;

    public virtual Dictionary<AbilityParam, int>? GetLocalizationData(AbilityState abilityState, AbilityEntities entities) => null;

    protected OperationResult Execute(IAbilityBehaviour behaviour, AbilityEntities entities) => behaviour.Execute(entities, OperationProcessor);

    protected void ExecuteAtomic(IAbilityBehaviour behaviour, AbilityEntities entities, GroupType groupType) =>
        DSL.AtomicGroup(groupType, () => Execute(behaviour, entities), entities.Target);

    protected IAmountFormula DmgDamage(AbilityState abilityState) => DSL.Direct(Config.GetVariableForLevel(AbilityVariableType.dmg, abilityState));

    // The damage between the two configured numbers: a random one, or their average for a prediction, which must not draw numbers.
    protected IAmountFormula MinMaxDamage(AbilityState abilityState, bool isPrediction = false) =>
        Between(AbilityVariableType.minDmg, AbilityVariableType.maxDmg, abilityState, isPrediction);

    protected IAmountFormula MinMaxDamage2(AbilityState abilityState, bool isPrediction = false) =>
        Between(AbilityVariableType.minDmg_2, AbilityVariableType.maxDmg_2, abilityState, isPrediction);

    protected IAmountFormula MinMaxDamage3(AbilityState abilityState, bool isPrediction = false) =>
        Between(AbilityVariableType.minDmg_3, AbilityVariableType.maxDmg_3, abilityState, isPrediction);

    protected IAmountFormula MinMaxAdjacentDamage(AbilityState abilityState, bool isPrediction = false) =>
        Between(AbilityVariableType.minAdjacentDmg, AbilityVariableType.maxAdjacentDmg, abilityState, isPrediction);

    protected IAmountFormula MinMaxBaseDamage(AbilityState abilityState, bool isPrediction = false) =>
        Between(AbilityVariableType.minBaseDmg, AbilityVariableType.maxBaseDmg, abilityState, isPrediction);

    protected IAmountFormula MinMaxDamageAverage(AbilityState abilityState) => MinMaxDamage(abilityState, true);
    protected IAmountFormula MinMaxDamage2Average(AbilityState abilityState) => MinMaxDamage2(abilityState, true);
    protected IAmountFormula MinMaxDamage3Average(AbilityState abilityState) => MinMaxDamage3(abilityState, true);
    protected IAmountFormula MinMaxAdjacentDamageAverage(AbilityState abilityState) => MinMaxAdjacentDamage(abilityState, true);
    protected IAmountFormula MinMaxBaseDamageAverage(AbilityState abilityState) => MinMaxBaseDamage(abilityState, true);

    public DamageProfileType? GetDamageProfile() => Config.GetDamageProfile();
    public DamageProfileType GetDamageProfileOrDefault(DamageProfileType defaultValue) => Config.GetDamageProfile() ?? defaultValue;
    public DamageProfileType GetDamageProfile2OrDefault(DamageProfileType defaultValue) => Config.GetDamageProfile2() ?? defaultValue;
    public DamageProfileType GetDamageProfile3OrDefault(DamageProfileType defaultValue) => Config.GetDamageProfile3() ?? defaultValue;
    public int GetHits() => Config.GetNumberConstant(AbilityConstantType.nrOfHits);
    public int GetHits2() => Config.GetNumberConstant(AbilityConstantType.nrOfHits_2);

    /// <summary>Selects the state in which the caster has this ability.</summary>
    protected IAbilityStateSelector AbilityStateReference => DSL.AbilityState(DSL.Caster, AbilityType);

    /// <summary>Lets the caster attack the targets with attack damage, in the name of this ability. The configured damage profile and number of hits are used where none are given.</summary>
    protected AbilityBehaviour Strike(
        ITargetsSelector targets, IAmountFormula damage, IAmountFormula? hits = null, DamageProfileType? profile = null,
        AttackDamageBehaviourOptions? options = null) =>
        DSL.AttackWithAttackDamage(
            DSL.Caster, targets, damage, DSL.Direct(profile ?? GetDamageProfile()), hits ?? DSL.Direct(GetHits()), AbilityType, options);

    /// <summary>As <see cref="Strike"/>, but with ability damage.</summary>
    protected AbilityBehaviour StrikeWithAbility(
        ITargetsSelector targets, IAmountFormula damage, IAmountFormula? hits = null, DamageProfileType? profile = null) =>
        DSL.AttackWithAbilityDamage(DSL.Caster, targets, damage, DSL.Direct(profile ?? GetDamageProfile()), hits ?? DSL.Direct(GetHits()), AbilityType);

    /// <summary>As <see cref="Strike"/>, with the configured damage, profile and number of hits of the second strike.</summary>
    protected AbilityBehaviour SecondStrike(ITargetsSelector targets, AbilityState abilityState) =>
        DSL.AttackWithAttackDamage(DSL.Caster, targets, MinMaxDamage2(abilityState), Config.GetDamageProfile2(), GetHits2(), AbilityType);

    /// <summary>The enemies next to the caster that its regular attack can strike.</summary>
    protected TargetsSelector AdjacentAttackTargets() =>
        DSL.ValidNormalAttackTargets(DSL.Caster, DSL.CasterTile) & DSL.AdjacentEnemies(DSL.Caster, unique: true);

    /// <summary>Adds an effect to the targets, with the caster as its source and at the level of this ability.</summary>
    protected AbilityBehaviour AddEffect(EffectType effectType, ITargetsSelector targets, IAmountFormula? turns = null) =>
        DSL.AddEffect(effectType, AbilityStateReference, DSL.Caster, targets, turns);

    /// <summary>As <see cref="AddEffect"/>, but the effect ends when the caster is gone.</summary>
    protected AbilityBehaviour AddBondToCaster(EffectType effectType, ITargetsSelector targets, IAmountFormula? turns = null) =>
        DSL.AddBondEffect(effectType, AbilityStateReference, DSL.Caster, targets, DSL.Caster, turns);

    /// <summary>The options for units that the ability spawns, with the stats from its configuration.</summary>
    protected SpawnUnitOptions SummonOptions(AbilityState abilityState, IAmountFormula? abilitiesLevel = null) =>
        SpawnUnitOptions.WithStatsFromConfig(Config, abilityState, abilitiesLevel);

    /// <summary>Lets the caster attack each target with one hit without a damage profile.</summary>
    protected AbilityBehaviour Hit(ITargetsSelector targets, IAmountFormula damage, AttackDamageBehaviourOptions? options = null) =>
        DSL.AttackWithAttackDamage(DSL.Caster, targets, damage, AbilityType, options);

    /// <summary>As <see cref="Hit"/>, but with ability damage.</summary>
    protected AbilityBehaviour HitWithAbility(
        ITargetsSelector targets, IAmountFormula damage, DamageType damageType, AbilityDamageBehaviourOptions options = default) =>
        DSL.AttackWithAbilityDamage(DSL.Caster, targets, damage, AbilityType, damageType, options);

    /// <summary>Moves the caster next to the target, unless it is there already. The strike follows if the caster is still alive.</summary>
    protected AbilityBehaviour MoveThenStrike(ITargetsSelector landingTile, AbilityBehaviour strike) =>
        DSL.If(!DSL.IsAdjacent(DSL.Caster, DSL.Target), DSL.MoveUnit(DSL.Caster, landingTile)) & DSL.If(DSL.OwnerIsAlive(), strike);

    /// <summary>The configured variable at the level of the ability.</summary>
    protected IAmountFormula Variable(AbilityVariableType variable, AbilityState abilityState) =>
        DSL.Direct(Config.GetVariableForLevel(variable, abilityState));

    /// <summary>The configured constant.</summary>
    protected IAmountFormula Constant(AbilityConstantType constant) => DSL.Direct(Config.GetNumberConstant(constant));

    /// <summary>A stat of units that the ability spawns, read from a variable.</summary>
    protected StatModifier Stat(StatType type, StatPart part, AbilityVariableType variable, AbilityState abilityState) =>
        new(type, part, Config.GetVariableForLevel(variable, abilityState));

    /// <summary>The attack and health of units that the ability spawns.</summary>
    protected StatModifier[] AttackAndHealth(AbilityState abilityState) =>
    [
        Stat(StatType.Attack, StatPart.Initial, AbilityVariableType.summonDmg, abilityState),
        Stat(StatType.Health, StatPart.Maximum, AbilityVariableType.summonHp, abilityState),
        Stat(StatType.Health, StatPart.Current, AbilityVariableType.summonHp, abilityState),
    ];

    /// <summary>Gives the triggered abilities of spawned units the level of this ability.</summary>
    protected internal static StatModifier[] PassiveLevel(AbilityState abilityState) =>
    [
        new(StatType.PassiveAbilityLevel, StatPart.Current, abilityState.Level.GetValue()),
        new(StatType.PassiveAbilityVariableMultiplierPercentage, StatPart.Current, abilityState.VariableMultiplierPercentage),
    ];

    /// <summary>Gives the active abilities of spawned units the level of this ability.</summary>
    protected internal static StatModifier[] ActiveLevel(AbilityState abilityState) =>
    [
        new(StatType.ActiveAbilityLevel, StatPart.Current, abilityState.Level.GetValue()),
        new(StatType.ActiveAbilityVariableMultiplierPercentage, StatPart.Current, abilityState.VariableMultiplierPercentage),
    ];

    /// <summary>
    /// Why the caster can't charge the target; None when it can. The caster must not have moved this turn, and needs a free tile next to the target. A caster next to the target needs neither.
    /// </summary>
    protected TargetingRule GetInvalidChargeReason(IEntity caster, List<IEntity> casterTiles, List<IEntity> targetTiles)
    {
        if (BattleQuery.AreEntitiesAdjacent(casterTiles, targetTiles)) return TargetingRule.None;
        if (caster.HasFlag(UnitFlag.Moved) || casterTiles.Count == 0 || !casterTiles[0].Equals(caster.GetMainTile(State))) return TargetingRule.CasterHasNotMoved;
        var hasRoom = BattleQuery.GetAdjacentTiles(targetTiles, onlyEmptyOrSteppable: true, allowTemporary: false).Count > 0;
        return hasRoom ? TargetingRule.None : TargetingRule.TargetHasFreeAdjacentTile;
    }

    /// <summary>Why the caster can't leap to the target; None when it can. A leap needs a free tile in range next to the target, whatever lies between.</summary>
    protected TargetingRule GetInvalidLeapReason(IEntity caster, List<IEntity> casterTiles, List<IEntity> targetTiles)
    {
        if (!caster.CanMove()) return TargetingRule.CasterCanMove;
        var range = Config.GetNumberConstant(Const.range);
        foreach (var tile in BattleQuery.GetFreeAdjacentTiles(targetTiles))
            if (BattleQuery.GetDistance(tile, casterTiles) <= range)
                return TargetingRule.None;
        return TargetingRule.TargetHasFreeAdjacentTile;
    }

    /// <summary>The tiles of all paths that the ability could take, one path for each target tile.</summary>
    protected static OrderedSet<IEntity> GetTilesOnTheWay(Func<TargetsSelector> way, IEntity caster, IEntity? casterTile, OrderedSet<IEntity> targetTiles)
    {
        OrderedSet<IEntity> tiles = [];
        if (casterTile == null) return tiles;
        foreach (var target in targetTiles)
            tiles.AddRange(way().SelectTiles(new(
                caster: caster, actor: caster, owner: caster, target: target, casterTile: casterTile, casterTiles: [casterTile], targetTiles: [target])));
        return tiles;
    }

    /// <summary>The tiles to which the caster can run, and the tiles next to them, where units can be charged.</summary>
    protected OrderedSet<IEntity> GetTilesInCharge(IEntity caster, IEntity? casterTile, IAmountFormula range)
    {
        if (casterTile == null) return [];
        var reachable = DSL.MovableTilesInRange(DSL.Caster, DSL.CasterTile, range, ignoreFlags: true)
            .SelectTiles(new(caster: caster, actor: caster, owner: caster, casterTile: casterTile, casterTiles: [casterTile]));
        OrderedSet<IEntity> tiles = [.. reachable];
        tiles.AddRange(BattleQuery.GetAdjacentTiles(reachable));
        return tiles;
    }

    protected bool HasEnemiesInArea(IEntity caster, IEntity? target, List<IEntity> casterTiles, List<IEntity> targetTiles)
    {
        var entities = new AbilityEntities(caster: caster, actor: caster, owner: caster, target: target, casterTiles: casterTiles);
        return DSL.Enemies(DSL.Get(caster), DSL.Units(DSL.Get(targetTiles), true)).SelectUnit(entities) != null;
    }

    /// <returns>A pooled list, which the caller disposes.</returns>
    protected DisposableList<AdditionalHitsWithEntity> GetAdditionalHitsFromEffectsForPrediction(
        AbilityEntities entities, DamageProfileType? damageProfileType) =>
        AdditionalHitsFromEffects.GetAdditionalHitsFromEffects(entities, State, OperationProcessor, EffectsQuery, damageProfileType, true);

    /// <summary>Adds the hits that effects give to the attack.</summary>
    protected DamagePredictionResult AddAdditionalHitsToPrediction(
        AbilityEntities entities, DamagePredictionResult prediction, DamageProfileType attackDamageProfileType,
        List<AdditionalHitsWithEntity> additionalHits, Action? prePredictionAction = null, Action? postPredictionAction = null)
    {
        entities.HitIndex = prediction.AppliedHits;
        foreach (var (hits, _, _) in additionalHits)
        {
            var profileType = hits.DamageProfileType == DamageProfileType.None ? attackDamageProfileType : hits.DamageProfileType;
            prediction.Add(GetEffectAdditionalHitPrediction(
                entities, hits.PredictionDamage, hits.Hits, false, BattleQuery.GetDamageProfile(profileType)?.Value, prediction.DefaultBlockScenario.Damage,
                hits.MaxDamage, prePredictionAction, postPredictionAction));
        }
        return prediction;
    }

    protected DamagePredictionResult GetEffectAdditionalHitPrediction(
        AbilityEntities entities, int damage, int hits, bool bypassArmor, DamageProfile? damageProfile, DamagePredictionDamage? previousHitsPrediction,
        int? max, Action? prePredictionAction = null, Action? postPredictionAction = null) =>
        BattleQuery.GetAttackPrediction(
            entities, () => damage, () => hits, bypassArmor, damageProfile, entities.Target.GetStat(StatType.Health, StatPart.Current), max,
            previousHitsPrediction, prePredictionAction, postPredictionAction);

    private IAmountFormula Between(AbilityVariableType min, AbilityVariableType max, AbilityState abilityState, bool isPrediction)
    {
        int from = Config.GetVariableForLevel(min, abilityState), to = Config.GetVariableForLevel(max, abilityState);
        return isPrediction ? DSL.Average(from, to) : DSL.RandomAmount(from, to);
    }

    private int? GetConstant(AbilityConstantType constant) => Config.TryGetNumberConstant(constant, out int value) ? value : null;

    private TargetingOptions WithOwnChecks(TargetingOptions options)
    {
        options.GetDynamicInvalidCasterReason = GetDynamicInvalidCasterReason;
        options.GetDynamicInvalidTargetReason = GetDynamicInvalidTargetReason;
        return options;
    }

    private TargetingOptions WithConfiguredRange(ref TargetingOptions options)
    {
        if (Config != null && options.Range is { UseRangeFromConfig: true, OverrideRange: null })
            options.Range = options.Range with { OverrideRange = Config.GetNumberConstant(AbilityConstantType.range) };
        return options;
    }

    // Possible targets depend on effects at the caster's position, so they are only correct while that position is simulated.
    private void VerifySimulationMode(string operation)
    {
        if (!State.InSimulationMode)
            Logger.LogError(LogTopic.BattleLogic, $"AActiveAbility.{operation} should not be called if not in SimulationMode");
    }
}

/// <summary>Base of active abilities whose whole behaviour is one tree, built anew for each use. Despite its name it is also the right base for new ones.</summary>
public abstract class ADeprecatedActiveAbility(TargetingOptions targetingOptions, AbilityAttackType abilityAttackType)
    : AActiveAbility(targetingOptions, abilityAttackType)
{
    protected abstract IAbilityBehaviour CreateBehaviour(AbilityState abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(CreateBehaviour(abilityState), entities);
}

/// <summary>Base of a unit's regular attack, which may be repeated.</summary>
public abstract class ANormalAttackAbility(TargetingOptions targetingOptions, AbilityAttackType abilityAttackType)
    : AActiveAbility(targetingOptions, abilityAttackType)
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Normal;
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => true;
}
