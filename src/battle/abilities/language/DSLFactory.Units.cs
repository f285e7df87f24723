namespace KalnBattle;

// Methods for behaviours that spawn, kill, move and change units.
public partial class DSLFactory
{
    // Spawning units

    public AbilityBehaviour Spawn(ITargetsSelector parentSelector, ITargetsSelector tiles, string spawnUnitId, SpawnUnitOptions options) =>
        Spawn(parentSelector, tiles, new DirectStringFormula(spawnUnitId), options);

    public AbilityBehaviour Spawn(ITargetsSelector parentSelector, ITargetsSelector tiles, IStringFormula spawnUnitId, SpawnUnitOptions options) =>
        new SpawnUnitBehaviour(parentSelector, tiles, spawnUnitId, options, _state, _random);

    /// <summary>Spawns units of one kind, chosen at random from several.</summary>
    public AbilityBehaviour SpawnRandom(
        ITargetsSelector parentSelector, ITargetsSelector tiles, List<(IStringFormula UnitId, SpawnUnitOptions Options)> randomUnitOptions) =>
        new SpawnUnitBehaviour(parentSelector, tiles, randomUnitOptions, _state, _random);

    /// <summary>Spawns copies of the target on the tiles.</summary>
    public AbilityBehaviour Clone(
        ITargetsSelector clonerSelector, ITargetsSelector targetSelector, ITargetsSelector tiles, CloneUnitOptions options = default) =>
        new CloneUnitBehaviour(_state, _operationProcessor, clonerSelector, targetSelector, tiles, options);

    public AbilityBehaviour CloneMachine(ITargetsSelector cloner, ITargetsSelector target, CloneMachineOptions options = default) =>
        new CloneMachineBehaviour(_state, _operationProcessor, cloner, target, options);

    /// <summary>Replaces each unit by another. Of the options only the stats are used.</summary>
    public AbilityBehaviour ReplaceUnit(ITargetsSelector unit, string unitToSpawnId, SpawnUnitOptions options = default) =>
        new ReplaceUnitBehaviour(unit, unitToSpawnId, _state, options);

    /// <summary>Replaces each unit by another.</summary>
    public AbilityBehaviour ReplaceUnit(ITargetsSelector unit, IStringFormula unitToSpawnId) => new ReplaceUnitBehaviour(unit, unitToSpawnId, _state, default);

    /// <summary>Prepares the revival of dead units, which takes place after all current events have been handled.</summary>
    public AbilityBehaviour Revive(
        ITargetsSelector caster, ITargetsSelector targets, IAmountFormula hp, HealType healType, AbilityOrEffect? ability,
        ITargetsSelector? targetsTile = null) =>
        new ReviveBehaviour(caster, targets, hp, healType, _state, _battleQuery, targetsTile, ability);

    /// <summary>Resurrects dead units on tiles, the first unit on the first tile, and so on.</summary>
    public AbilityBehaviour Resurrect(
        ITargetsSelector targets, ITargetsSelector targetTiles, IAmountFormula hp, HealType healType, AbilityType? abilityType,
        ResurrectUnitOptions options = default) =>
        new ResurrectBehaviour(_state, _battleQuery, targets, targetTiles, hp, healType, abilityType, options);

    /// <summary>Gives the entity's player a reinforcement point.</summary>
    public AbilityBehaviour AddReinforcementPoint(ITargetsSelector entity) => new AddReinforcementPointBehaviour(entity, _state);

    /// <summary>Gives the entity's player a draft of a fallen hero.</summary>
    public AbilityBehaviour AddResurrectDraftPoint(ITargetsSelector entity) => new AddResurrectDraftPointBehaviour(entity, _state);

    // Killing and removing units

    public AbilityBehaviour Kill(ITargetsSelector killer, ITargetsSelector targets, KillUnitBehaviourOptions options = default) =>
        new KillUnitBehaviour(killer, targets, options);

    /// <summary>Kills units that have lost their health but are still on the board.</summary>
    public AbilityBehaviour KillDeadUnits(ITargetsSelector killer, ITargetsSelector targets) =>
        KillDeadUnits(killer, targets, KillUnitBehaviourOptions.ForClearDeadUnits());

    /// <inheritdoc cref="KillDeadUnits(ITargetsSelector, ITargetsSelector)"/>
    public AbilityBehaviour KillDeadUnits(ITargetsSelector killer, ITargetsSelector targets, KillUnitBehaviourOptions options) =>
        Kill(killer, PendingDeadUnits(targets), options);

    /// <summary>The units that have lost their health but are still on the board.</summary>
    public TargetsSelector PendingDeadUnits(ITargetsSelector targets) => UnitsWithoutFlag(DeadUnits(targets), UnitFlag.Dead, UnitSelectionType.Any);

    /// <summary>Lets units survive the next damage that would kill them, or ends this protection.</summary>
    public AbilityBehaviour PreventDeath(ITargetsSelector units, bool enable) => new PreventDeathBehaviour(units, enable);

    /// <summary>Removes units and their effects from the battle. They do not die.</summary>
    public AbilityBehaviour RemoveUnit(ITargetsSelector unit) => new RemoveUnitBehaviour(unit);

    public AbilityBehaviour RemoveMachine(ITargetsSelector unit) => new RemoveMachineBehaviour(unit);

    /// <param name="removeTileFromUnit">Whether the units forget their tiles, too.</param>
    public AbilityBehaviour RemoveUnitFromItsTiles(ITargetsSelector unit, bool removeTileFromUnit) =>
        new RemoveUnitFromItsTilesBehaviour(unit, removeTileFromUnit);

    /// <param name="triggeringAbility">The ability or effect that causes the flight.</param>
    public AbilityBehaviour Flee(
        ITargetsSelector unit, ITargetsSelector triggeringUnit, ITargetsSelector defendingUnit, AbilityOrEffect? triggeringAbility,
        IDamageProfileSelector triggeringDamageProfile) =>
        new FleeBehaviour(unit, triggeringUnit, defendingUnit, triggeringAbility, triggeringDamageProfile);

    /// <summary>Raises the loot that the player gets for the units. The target is only published.</summary>
    /// <param name="amount">The increase in percent.</param>
    public AbilityBehaviour IncreaseLootMultiplier(ITargetsSelector units, ITargetsSelector target, IAmountFormula amount) =>
        new IncreaseLootMultiplierBehaviour(units, target, amount);

    // Moving units

    public AbilityBehaviour MoveUnit(ITargetsSelector unit, ITargetsSelector tile, MoveUnitBehaviourOptions options = default) =>
        new MoveUnitBehaviour(unit, tile, options);

    /// <summary>Changes the target of a unit that is moving.</summary>
    public AbilityBehaviour OverrideUnitMovementTarget(ITargetsSelector unit, ITargetsSelector newTile) =>
        new OverrideUnitMovementTargetBehaviour(unit, newTile);

    /// <summary>Lets units move again this turn.</summary>
    public AbilityBehaviour ResetMovement(ITargetsSelector targets) => new ResetMovementBehavior(targets);

    /// <summary>Makes units forget their previous position.</summary>
    public AbilityBehaviour ResetPreviousPosition(ITargetsSelector units) => new ResetPreviousPositionBehaviour(units);

    public AbilityBehaviour RotateUnit(ITargetsSelector unit, IVectorFormula direction) => new RotateUnitBehavior(unit, direction);

    /// <summary>Reserves the tile for the unit, so that no other unit can be put there.</summary>
    public AbilityBehaviour Reserve(ITargetsSelector unit, ITargetsSelector tile) => new ReserveTileForUnitBehavior(unit, tile);

    public AbilityBehaviour RemoveReservation(ITargetsSelector unit, ITargetsSelector tile) => new ReserveTileForUnitBehavior(unit, tile, reverse: true);

    // Pushing and pulling. A unit that meets an obstacle takes damage, unless this is switched off.

    public AbilityBehaviour PullUnit(ITargetsSelector pullingUnit, ITargetsSelector pulledUnit) => Displace(DisplaceDirection.Pull, pullingUnit, pulledUnit);

    public AbilityBehaviour PullUnitOneTile(ITargetsSelector pullingUnit, ITargetsSelector pulledUnit, int elevationDifferenceForKnockback) =>
        Displace(DisplaceDirection.PullOnce, pullingUnit, pulledUnit, elevationDifference: elevationDifferenceForKnockback);

    public AbilityBehaviour PushUnit(ITargetsSelector pushingUnit, ITargetsSelector pushedUnit) => Displace(DisplaceDirection.Push, pushingUnit, pushedUnit);

    /// <param name="blacklist">The tiles to which the unit must not be pushed.</param>
    public AbilityBehaviour PushAwayFromBlacklistTiles(
        ITargetsSelector pushingUnit, ITargetsSelector pushedUnit, ITargetsSelector blacklist, bool knockbackDamage,
        UnitSelectionType targetSelectionType = UnitSelectionType.OnlyTargetable) =>
        Displace(DisplaceDirection.PushFromBlacklist, pushingUnit, pushedUnit, blacklist, knockbackDamage: knockbackDamage, selectionType: targetSelectionType);

    public AbilityBehaviour PushToPrioritizedTiles(
        ITargetsSelector pushingUnit, ITargetsSelector pushedUnit, ITargetsSelector prioritizedTiles, bool knockbackDamage) =>
        Displace(DisplaceDirection.PushToPrioritizedTile, pushingUnit, pushedUnit, prioritizedTiles, knockbackDamage: knockbackDamage);

    public AbilityBehaviour DisplaceUnit(ITargetsSelector pushingUnit, ITargetsSelector pushedUnit, ITargetsSelector tile, bool knockbackDamage) =>
        Displace(DisplaceDirection.Direct, pushingUnit, pushedUnit, tile, knockbackDamage: knockbackDamage);

    public AbilityBehaviour DisplaceUnitInAdjacentDirection(ITargetsSelector caster, ITargetsSelector target, IVectorFormula? vector = null) =>
        Displace(DisplaceDirection.AdjacentVector, caster, target, vector: vector);

    public AbilityBehaviour SwitchPosition(ITargetsSelector unit1, ITargetsSelector unit2) =>
        Displace(DisplaceDirection.Switch, unit1, unit2, knockbackDamage: false);

    // Stats, health and shields

    /// <summary>Changes stats permanently.</summary>
    public AbilityBehaviour Transform(
        ITargetsSelector unitSelector, IEnumerable<StatModifier> statModifiers,
        UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable, bool isHiddenModification = false) =>
        new TransformUnitBehaviour(unitSelector, null, statModifiers, selectionType, isHiddenModification);

    /// <param name="modificationEntity">The source of the modification, for the mode <see cref="ChangeStatMode.Modify"/>.</param>
    public AbilityBehaviour ChangeStat(
        ITargetsSelector targets, Stat stat, ChangeStatMode mode, IAmountFormula amount, ITargetsSelector? modificationEntity = null,
        UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable, bool isModifiable = false, bool isHiddenModification = false) =>
        new ChangeStatBehaviour(
            targets, stat, mode, amount, modificationEntity ?? Entity(null), this, selectionType, isModifiable, isHiddenModification);

    /// <summary>Raises both the maximum and the current health.</summary>
    public AbilityBehaviour AddHealth(ITargetsSelector unitSelector, IAmountFormula amount) => AddToMaximumAndCurrent(StatType.Health, unitSelector, amount);

    /// <summary>Raises both the maximum and the current armour.</summary>
    public AbilityBehaviour AddArmor(ITargetsSelector unitSelector, IAmountFormula amount) => AddToMaximumAndCurrent(StatType.Armor, unitSelector, amount);

    /// <summary>Distributes the units' total of a stat evenly among them.</summary>
    public AbilityBehaviour EqualizeStat(ITargetsSelector targets, Stat stat) => new EqualizeStatBehaviour(targets, stat);

    /// <summary>Gives the units a shield that lasts until it breaks, or for a number of turns.</summary>
    /// <param name="friendly">Whether the shield comes from the unit's own side.</param>
    public AbilityBehaviour CreateShield(ITargetsSelector unitSelector, IAmountFormula amount, bool friendly, int? shieldTurnAmount = null)
    {
        var shield = new CreateShieldBehaviour(unitSelector, amount, friendly);
        return shieldTurnAmount is { } turns ? shield & AddEffect(EffectType.RemoveShield, null, unitSelector, turns) : shield;
    }

    /// <param name="friendly">Whether the shield comes from the unit's own side.</param>
    /// <param name="combineAmount">Whether the amount is added to an existing shield instead of replacing it.</param>
    public AbilityBehaviour CreateShield(
        ITargetsSelector unitSelector, IAmountFormula amount, bool friendly, IAmountFormula shieldTurnAmount, AbilityOrEffect? source = null,
        bool combineAmount = false) =>
        new CreateShieldBehaviour(unitSelector, amount, friendly, source, combineAmount) &
        AddEffect(EffectType.RemoveShield, null, unitSelector, shieldTurnAmount);

    public AbilityBehaviour Heal(ITargetsSelector healer, ITargetsSelector selector, IAmountFormula amount, HealBehaviourOptions? options = null) =>
        new HealBehaviour(healer, selector, amount, options);

    public AbilityBehaviour Repair(
        ITargetsSelector mechanic, ITargetsSelector selector, IAmountFormula amount, AbilityOrEffect source, RepairBehaviourOptions? options = null) =>
        new RepairBehaviour(mechanic, selector, amount, source, options);

    /// <param name="armorType">The type of armour to restore; null for any.</param>
    public AbilityBehaviour RestoreArmor(ITargetsSelector targets, IAmountFormula maxAmount, DamageType? armorType = null) =>
        new RestoreArmorBehaviour(targets, maxAmount, armorType);

    /// <param name="conversionFormula">Converts the amount taken into the amount given.</param>
    public AbilityBehaviour StealHealth(
        ITargetsSelector caster, List<ITargetsSelector> beneficiaryGroups, ITargetsSelector targets, StatAddMode statAddMode, IAmountFormula amount,
        AbilityOrEffect? sourceAbility = null, Func<int, int>? conversionFormula = null) =>
        new StealBehaviour(caster, beneficiaryGroups, targets, amount, StatType.Health, StatType.Health, statAddMode, sourceAbility, conversionFormula);

    /// <inheritdoc cref="StealHealth"/>
    public AbilityBehaviour StealArmor(
        ITargetsSelector caster, List<ITargetsSelector> beneficiaryGroups, ITargetsSelector targets, IAmountFormula amount,
        AbilityOrEffect? sourceAbility = null, Func<int, int>? conversionFormula = null) =>
        new StealBehaviour(caster, beneficiaryGroups, targets, amount, StatType.Armor, StatType.Armor, StatAddMode.Add, sourceAbility, conversionFormula);

    /// <inheritdoc cref="StealHealth"/>
    public AbilityBehaviour StealArmorToShield(
        ITargetsSelector caster, List<ITargetsSelector> beneficiaryGroups, ITargetsSelector targets, IAmountFormula amount,
        AbilityOrEffect? sourceAbility = null, Func<int, int>? conversionFormula = null) =>
        new StealBehaviour(caster, beneficiaryGroups, targets, amount, StatType.Shield, StatType.Armor, StatAddMode.Add, sourceAbility, conversionFormula);

    private AbilityBehaviour AddToMaximumAndCurrent(StatType statType, ITargetsSelector units, IAmountFormula amount) =>
        ChangeStat(units, new(statType, StatPart.Maximum), ChangeStatMode.Add, amount) &
        ChangeStat(units, new(statType, StatPart.Current), ChangeStatMode.Add, amount);

    private static AbilityBehaviour Displace(
        DisplaceDirection direction, ITargetsSelector displacing, ITargetsSelector displaced, ITargetsSelector? tiles = null, IVectorFormula? vector = null,
        bool knockbackDamage = true, int? elevationDifference = null, UnitSelectionType selectionType = UnitSelectionType.OnlyTargetable) =>
        new DisplaceUnitBehaviour(direction, displacing, displaced, tiles, vector, knockbackDamage, elevationDifference, selectionType);
}
