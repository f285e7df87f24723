/*
 * Formulas that read a number from the battle's data: ability configurations and levels, player
 * data, effect levels, unit stats, auras and enhancement stacks. Constructors only store selectors
 * and queries; Calculate resolves them against the passed entities, so one instance can give a
 * different amount for each context. When a selection or lookup finds nothing, the formulas fall
 * back to a neutral number, 1 for the two about player rarity and player level and 0 for the
 * others. None of them reads the result parameter or calls another, and only ConfigAmount keeps
 * something between calls.
 */
using KalnCore;

namespace KalnBattle;

// Amounts from configurations, levels and stats.

/// <summary>A constant of an ability's configuration, or a variable at the unit's level of the ability.</summary>
public sealed class ConfigAmount : ASimpleAmountFormula
{
    /// <summary>
    /// Not readonly, because constructors that get an ability type instead of a configuration leave
    /// it null until the first Calculate.
    /// </summary>
    private AbilityConfiguration? _config;
    private readonly IAbilityStateSelector? _abilityStateSelector;
    private readonly AbilityState? _abilityState;
    /// <summary>
    /// Each constructor sets either this or _constantType, never both; that choice decides whether
    /// an ability state is needed.
    /// </summary>
    private readonly AbilityVariableType? _variableType;
    private readonly AbilityConstantType? _constantType;
    /// <summary>
    /// At most one of the two ability types is set. Both stay null when the configuration is passed
    /// in directly.
    /// </summary>
    private readonly TriggeredAbilityType? _triggeredAbilityType;
    private readonly ActiveAbilityType? _activeAbilityType;
    private readonly ITargetsSelector? _unit;
    /// <summary>
    /// Set only together with _abilityStateSelector, so it may be used only after checking that
    /// selector.
    /// </summary>
    private readonly IBattleQuery _query = null!;
    /// <summary>
    /// Set by the constructors that take an ability type; a new constructor that sets a type must
    /// set this as well.
    /// </summary>
    private readonly IAbilitiesDatabase _abilitiesDatabase = null!;

    public ConfigAmount(AbilityConfiguration config, AbilityConstantType constantType) => (_config, _constantType) = (config, constantType);

    /// <summary>
    /// Bound to one ability state: the entities passed to Calculate have no influence on which
    /// state is used.
    /// </summary>
    public ConfigAmount(AbilityConfiguration config, AbilityState abilityState, AbilityVariableType variableType) =>
        (_config, _abilityState, _variableType) = (config, abilityState, variableType);

    /// <summary>
    /// The selector runs on every calculation, so the state can differ with the entities.
    /// </summary>
    public ConfigAmount(IBattleQuery query, AbilityConfiguration config, IAbilityStateSelector abilityState, AbilityVariableType variableType) =>
        (_query, _config, _abilityStateSelector, _variableType) = (query, config, abilityState, variableType);

    public ConfigAmount(
        TriggeredAbilityType triggeredAbilityType, IAbilitiesDatabase abilitiesDatabase, ITargetsSelector unit, AbilityVariableType variableType) =>
        (_triggeredAbilityType, _abilitiesDatabase, _unit, _variableType) = (triggeredAbilityType, abilitiesDatabase, unit, variableType);

    /// <summary>
    /// The enum type of the last argument picks the overload. Here it is a constant, so Calculate
    /// never consults the unit; only GetAbilityState does.
    /// </summary>
    public ConfigAmount(
        TriggeredAbilityType triggeredAbilityType, IAbilitiesDatabase abilitiesDatabase, ITargetsSelector unit, AbilityConstantType variableType) =>
        (_triggeredAbilityType, _abilitiesDatabase, _unit, _constantType) = (triggeredAbilityType, abilitiesDatabase, unit, variableType);

    public ConfigAmount(TriggeredAbilityType triggeredAbilityType, IAbilitiesDatabase abilitiesDatabase, AbilityConstantType variableType) =>
        (_triggeredAbilityType, _abilitiesDatabase, _constantType) = (triggeredAbilityType, abilitiesDatabase, variableType);

    public ConfigAmount(ActiveAbilityType abilityType, IAbilitiesDatabase abilitiesDatabase, ITargetsSelector unit, AbilityVariableType variableType) =>
        (_activeAbilityType, _abilitiesDatabase, _unit, _variableType) = (abilityType, abilitiesDatabase, unit, variableType);

    public ConfigAmount(ActiveAbilityType abilityType, IAbilitiesDatabase abilitiesDatabase, ITargetsSelector unit, AbilityConstantType variableType) =>
        (_activeAbilityType, _abilitiesDatabase, _unit, _constantType) = (abilityType, abilitiesDatabase, unit, variableType);

    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        // Looks the configuration up once and keeps it for later calls.
        _config ??= _triggeredAbilityType is { } triggered ? _abilitiesDatabase.GetConfig(triggered)
            : _activeAbilityType is { } active ? _abilitiesDatabase.GetConfig(active)
            : null;
        if (_config == null) return 0;
        // A variable depends on the level, so without an ability state the amount is 0, which a
        // caller cannot tell from a configured 0.
        if (_variableType is { } variable) return GetAbilityState(entities) is { } state ? _config.GetVariableForLevel(variable, state) : 0;
        return _constantType is { } constant ? _config.GetNumberConstant(constant) : 0;
    }

    /// <summary>The ability state for reading a variable.</summary>
    public AbilityState? GetAbilityState(in AbilityEntities entities)
    {
        // The sources are tried in a fixed order: given state, selector, unit. The first one that
        // was configured decides, even if it finds nothing; a selector without a match gives null
        // and does not fall through to the unit.
        if (_abilityState != null) return _abilityState;
        if (_abilityStateSelector != null) return _abilityStateSelector.Select(entities) is { } reference ? _query.GetAbilityState(reference) : null;
        // Asks for Any so that the selection is not limited to living units. The result is null if
        // no unit selector was given or it selects nothing.
        if (_unit?.SelectUnit(entities, UnitSelectionType.Any) is not { } unit) return null;
        return _triggeredAbilityType is { } triggered ? unit.GetAbilityState(triggered)
            : _activeAbilityType is { } active ? unit.GetAbilityState(active)
            : null;
    }
}

public sealed class AbilityLevelAmount(ITargetsSelector unit, AbilityType abilityType) : ASimpleAmountFormula
{
    /// <summary>
    /// Gives 0 both when no actor is selected and when the actor lacks the ability.
    /// </summary>
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        unit.SelectActor(entities)?.GetAbilityState(abilityType)?.Level.GetValue() ?? 0;
}

/// <summary>The level of the first ability that is no regular attack; 0 when there is none.</summary>
public sealed class PrimaryActiveAbilityLevelAmount(ITargetsSelector unit) : ASimpleAmountFormula
{
    /// <summary>
    /// The actor is expected to have an ActiveAbilityComponent; only a missing actor or a missing
    /// active ability becomes 0.
    /// </summary>
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        unit.SelectActor(entities)?.GetComponent<ActiveAbilityComponent>().GetActive()?.AbilityState.Level.GetValue() ?? 0;
}

/// <summary>The amount that has been added to a variable or constant of the unit's abilities.</summary>
public sealed class AbilityModificationAmount(AbilityVarOrConst varOrConst, ITargetsSelector unit) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        unit.SelectUnit(entities)?.GetAbilityStatModification(varOrConst) ?? 0;
}

/// <summary>The highest level that abilities may have at the player's rarity; 1 without a rarity.</summary>
public sealed class AbilityLevelFromPlayerCurrentRarityFormula(IBattleQuery query, ITargetsSelector player) : ASimpleAmountFormula
{
    /// <summary>
    /// This is the cap for the rarity, not the level of an ability the player has. A selection
    /// without a player component also gives 1.
    /// </summary>
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        player.SelectFirst(entities).GetPlayerComponent()?.CurrentRarity is { } rarity ? query.GetMaxAbilityLevelForRarity(rarity) : 1;
}

/// <summary>The average unit level of the selected players, rounded down; 1 when none has a level. A player that is selected twice counts twice.</summary>
public sealed class PlayerAverageUnitLevelFormula(IMatchState state, ITargetsSelector player) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        int sum = 0, count = 0;
        foreach (var entity in player.Select(entities))
        {
            // Skipped before the count rises, so players without a level do not pull the average
            // down: levels 5, none and 8 give 13 / 2 = 6.
            if (entity.GetOriginalPlayerComponent(state)?.AverageUnitLevel is not { } level) continue;
            sum += level;
            count++;
        }
        // The check also prevents a division by zero when nobody was counted.
        return count == 0 ? 1 : sum / count;
    }
}

/// <summary>The sum of the levels of all selected effects.</summary>
public sealed class EffectLevelFormula(ITargetsSelector effect) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        int sum = 0;
        // With no effect selected the sum stays 0; levels 2 and 3 give 5.
        foreach (var entity in effect.SelectEffects(entities)) sum += entity.GetEffectLevel();
        return sum;
    }
}

/// <summary>The sum of a stat over all selected units.</summary>
/// <param name="modificationEntity">The source of the modification, when that part of the stat is read.</param>
public sealed class StatAmountFormula(
    ITargetsSelector unitsSelector, StatType statType, StatPart statPart, ITargetsSelector? modificationEntity, UnitSelectionType selectionType)
    : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        // Stays null without a modification entity or when it selects nothing. The same source is
        // used for all units.
        var source = modificationEntity?.SelectFirst(entities)?.Id;
        int sum = 0;
        // Units are taken uniquely, so one that is selected twice adds its stat once, unlike the
        // players in PlayerAverageUnitLevelFormula.
        foreach (var unit in unitsSelector.SelectUniqueUnits(entities, selectionType)) sum += unit.GetStat(statType, statPart, source);
        return sum;
    }
}

/// <summary>The value that one of the unit's effects gives to a multi-value stat.</summary>
public sealed class MultiStatValueFromEffectFormula(IMatchState state, ITargetsSelector unit, EffectType effectType, StatType stat) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        if (unit.SelectUnit(entities)?.GetOwnedEffect(state, effectType) is not { } effect) return 0;
        if (!effect.TryGetComponent(out MultiValueStatEntryComponent? component)) return 0;
        // The first entry for the stat wins and later ones are not added: entries of 2 and 5 for
        // the same stat give 2.
        foreach (var entry in component.Stats)
            if (entry.StatType == stat)
                return entry.Value;
        return 0;
    }
}

/// <summary>The current change of the unit's stat by the effect.</summary>
public sealed class CurrentStatModifierAmountFormula(IEffectsQuery effects, ITargetsSelector target, EffectType effectType, StatType stat)
    : ASimpleAmountFormula
{
    /// <summary>
    /// Passes the effect's entity id as the source, so GetStat is asked for this effect's share of
    /// the modification. The effect is found by the unit it targets, not by its owner as in
    /// MultiStatValueFromEffectFormula.
    /// </summary>
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        target.SelectUnit(entities) is { } unit && effects.GetEffectTargetingEntity(unit, effectType) is { } effect
            ? unit.GetStat(stat, StatPart.Modification, effect.EffectEntity.Id)
            : 0;
}

/// <summary>The range of the unit's aura; 0 when the effect is no aura.</summary>
public sealed class AuraEffectRangeFormula(
    IEffectsQuery effects, ITargetsSelector unit, EffectType effectType, UnitSelectionType unitSelectionType = UnitSelectionType.OnlyAlive,
    bool isNextTurn = false) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        // The effect is looked up by type alone; the unit only supplies the owner for the range.
        if (unit.SelectUnit(entities, unitSelectionType) is not { } carrier || effects.GetEffect(effectType) is not IAuraEffect aura) return 0;
        // The range is itself a formula. It is calculated on a copy of the entities with the
        // carrier as Owner, so owner-based ranges refer to this unit while the caller's entities
        // stay unchanged.
        return (isNextTurn ? aura.GetNextTurnRange() : aura.GetCurrentRange()).Calculate(entities with { Owner = carrier });
    }
}

/// <summary>The number of times that an enhancement applies.</summary>
public sealed class EnhancementStackFormula(ITargetsSelector enhancementEnvironmentAbilityEntity, IKalnLogger logger) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        // Selecting nothing is an accepted case and gives 0 silently, whereas an entity of the
        // wrong kind is logged below.
        if (enhancementEnvironmentAbilityEntity.SelectFirst(entities) is not { } entity) return 0;
        if (entity.TryGetComponent(out EnhancementComponent? enhancement)) return enhancement.StackAmount;
        logger.Log($"entity {entity.ToShortString()} is not an Enhancement", LogLevel.Warning);
        return 0;
    }
}

/// <summary>The number of times that an enhancement applies to the unit.</summary>
public sealed class EnhancementStackForTargetFormula(ITargetsSelector enhancementEnvironmentAbilityEntity, ITargetsSelector unit) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        // Stacks are stored per unit id. If Targets holds 2 for the unit the result is 2, and a
        // unit that is not listed gives 0. An entity without the component also gives 0, here
        // without a warning.
        IEntity? entity = enhancementEnvironmentAbilityEntity.SelectFirst(entities), target = unit.SelectUnit(entities);
        return entity != null && target != null && entity.TryGetComponent(out EnhancementComponent? enhancement)
            ? enhancement.Targets.GetValueOrDefault(target.GetUnitId())
            : 0;
    }
}
