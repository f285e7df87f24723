/*
 * Defines the modifiers that live events bring, from their JSON to their effect.
 * ModifierConfigJsonConverter picks a configuration class by type, a Modifier class wraps the
 * configuration with its source id and a function that tells whether the source is active, and the
 * extension classes apply lists of modifiers. Experience goes through ModifierCalculator, which
 * returns only the change, so that changes can be summed. Battle abilities are merged into the
 * EnvironmentAbilities that the caller passes in. Apply doesn't check activity, so the list has to
 * be filtered before.
 */
using KalnBattle;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>
/// Zero is also what a configuration holds when its JSON leaves the operator out, so multiplying is
/// the default.
/// </summary>
public enum ModificationOperator { multiply = 0 }

/// <summary>The configuration of something that a live event changes while it runs.</summary>
[JsonConverter(typeof(ModifierConfigJsonConverter))]
public abstract class AModifierConfig
{
    public ModifierType type;
    public string? locaKey;
    public string? source;

    public override string ToString() => $"type: {type}, locaKey: {locaKey}, source: {source}";
}

/// <summary>
/// Comes from the converter's CreateDefault. ModifierProgression logs it and makes no modifier from
/// it.
/// </summary>
public class ModifierConfig_Unknown : AModifierConfig;

/// <summary>A change of a number.</summary>
public abstract class AModifierConfigOperation : AModifierConfig
{
    public ModificationOperator modificationOperator;
    /// <summary>
    /// With percentageModifier, 150 means a factor of 1.5; without it, 2 means a factor of 2. A
    /// factor of 1 changes nothing.
    /// </summary>
    public int modifier;
    /// <summary>Whether the number is in percent.</summary>
    public bool percentageModifier;
}

public class ModifierConfig_UnitXp : AModifierConfigOperation, IGameModeRestrictions
{
    public GameModeRestrictions? gameModeRestrictions;
    public TraitRestrictions? traitRestrictions;

    /// <summary>
    /// The interface needs a property while the JSON is read into the field, so the property is
    /// kept out of the JSON.
    /// </summary>
    [JsonIgnore] public GameModeRestrictions? GameModeRestrictions => gameModeRestrictions;
}

public class ModifierConfig_BattleEnvironmentAbility : AModifierConfig, IGameModeRestrictions
{
    /// <summary>The ability's id, with ":" and a variant if there are several.</summary>
    public string? abilityId;
    public int? stack;
    public string? target;
    public GameModeRestrictions? gameModeRestrictions;

    [JsonIgnore] public GameModeRestrictions? GameModeRestrictions => gameModeRestrictions;
    /// <summary>
    /// Either field is enough: a target without a stack counts as stack 1, and a stack without a
    /// target gives an empty target list.
    /// </summary>
    public bool IsEnhancementAbility() => stack != null || target != null;
    public override string ToString() => $"{base.ToString()}, abilityId: {abilityId}, stack: {stack}, target: {target}";
}

public sealed class ModifierConfigJsonConverter : AEnumTypeToClassJsonConverter<ModifierType, AModifierConfig>
{
    /// <summary>
    /// A new configuration class needs an entry here and a case in ModifierProgression's switch,
    /// which otherwise only logs an error.
    /// </summary>
    protected override IReadOnlyDictionary<ModifierType, Func<AModifierConfig>> Creators { get; } = new Dictionary<ModifierType, Func<AModifierConfig>>
    {
        [ModifierType.unitXp] = () => new ModifierConfig_UnitXp(),
        [ModifierType.battleEnvironmentAbility] = () => new ModifierConfig_BattleEnvironmentAbility(),
    };

    protected override ModifierType DefaultType => ModifierType.unknown;
    protected override AModifierConfig CreateDefault() => new ModifierConfig_Unknown();
}

/// <param name="isActive">Tells whether the modifier's source is active.</param>
public abstract class AModifier(ModifierType type, string sourceId, Func<string, bool> isActive)
{
    public ModifierType Type { get; } = type;
    public string SourceId { get; } = sourceId;

    /// <summary>
    /// Asks the source each time and keeps no result, so the answer can change during the
    /// modifier's life.
    /// </summary>
    public bool IsActive() => isActive(SourceId);
}

public class Modifier_UnitXp(ModifierConfig_UnitXp config, string sourceId, Func<string, bool> isActive) : AModifier(config.type, sourceId, isActive), IGameModeRestrictions
{
    public GameModeRestrictions? GameModeRestrictions => config.gameModeRestrictions;
    public TraitRestrictions? TraitRestrictions => config.traitRestrictions;

    /// <returns>The amount that is added to the experience.</returns>
    public Fix64 Calculate(Fix64 unitXp) => ModifierCalculator.CalculateOperation(config, unitXp);
}

public class Modifier_BattleEnvironmentAbility(
    ModifierConfig_BattleEnvironmentAbility config, string sourceId, Func<string, bool> isActive, IUnitProgression unitProgression)
    : AModifier(config.type, sourceId, isActive), IGameModeRestrictions
{
    /// <summary>
    /// Parsed once, when the modifier is created. The type None marks an id that yields no ability.
    /// </summary>
    private readonly TriggeredAbilityConfigId _configId = TriggeredAbilityConfigId.CreateFromString(config.abilityId);

    public ModifierConfig_BattleEnvironmentAbility Config => config;
    public GameModeRestrictions? GameModeRestrictions => config.gameModeRestrictions;
    public bool IsEnhancementAbility() => config.IsEnhancementAbility();

    /// <returns>Empty for an unknown ability.</returns>
    public (EnvironmentAbilityConfiguration? Ability, AbilityConfiguration? Configuration) GetEnvironmentAbility()
    {
        // The default is a pair of nulls, which Apply skips. This check comes before abilityId is
        // used as not null.
        if (_configId.AbilityType == TriggeredAbilityType.None) return default;
        AbilityConfiguration? configuration = unitProgression.GetAbilityConfig(config.abilityId!);
        if (!IsEnhancementAbility()) return (new() { ConfigId = _configId }, configuration);
        // The stack goes to the ability and to its target alike: a target with no stack given
        // yields Stack 1 and one target with stack 1.
        int stack = config.stack ?? 1;
        return (new EnhancementsEnvironmentAbilityConfiguration
        {
            ConfigId = _configId, Stack = stack,
            Targets = config.target == null ? [] : [new() { Target = UnitConfigId.CreateFromString(config.target), Stack = stack }],
        }, configuration);
    }
}

/// <summary>Marks a unit that is lent to the player for a battle.</summary>
public class Modifier_BorrowedUnit(string unitId) : AModifier(ModifierType.borrowedUnit, unitId, _ => true);

public static class ModifierCalculator
{
    public static Fix64 CalculateOperation(AModifierConfigOperation config, Fix64 value)
    {
        // An operator added to the enum throws here until it gets its own calculation.
        if (config.modificationOperator != ModificationOperator.multiply)
        {
            throw new InvalidOperationException($"Modification operator: {config.modificationOperator} not yet implemented.");
        }
        // The cast comes before the division to keep the fraction: as integers, 125 / 100 would be
        // 1 instead of 1.25.
        Fix64 factor = config.percentageModifier ? (Fix64)config.modifier / 100 : config.modifier;
        // The new total is rounded before the old value is taken off: 10 at 112 percent is 11.2,
        // rounded to 11, so the change is 1.
        return Fix64.Round(value * factor) - value;
    }
}

public static class AModifierExtensions
{
    /// <returns>Null when there are none.</returns>
    public static List<T>? Filter<T>(this List<AModifier>? modifiers) where T : AModifier => modifiers?.OfType<T>().ToList() is { Count: > 0 } found ? found : null;

    public static bool Has(this List<AModifier>? modifiers, ModifierType type) => modifiers?.Exists(modifier => modifier.Type == type) == true;
}

public static class Modifier_UnitXpExtensions
{
    /// <summary>Adds all modifiers. Each is computed from the original experience.</summary>
    public static Fix64 Apply(this List<Modifier_UnitXp>? modifiers, Fix64 unitXp, UnitProperties unitProperties)
    {
        // Bonuses add up instead of compounding: 20 and 50 percent on 100 give 100 + 20 + 50 =
        // 170, not 180.
        Fix64 change = 0;
        foreach (Modifier_UnitXp modifier in modifiers ?? [])
        {
            if (unitProperties.Traits == null || Allows(modifier.TraitRestrictions, unitProperties.Traits)) change += modifier.Calculate(unitXp);
        }
        return unitXp + change;
    }

    /// <summary>
    /// One modifier that fits the unit is enough. A null list gives false.
    /// </summary>
    public static bool CanApply(this List<Modifier_UnitXp>? modifiers, UnitProperties unitProperties) => modifiers?.Exists(
        modifier => modifier.TraitRestrictions == null || unitProperties.Traits != null && Allows(modifier.TraitRestrictions, unitProperties.Traits)) == true;

    /// <summary>
    /// A unit needs every trait in allowed and none in disallowed: with A and B allowed, a unit
    /// that has only A is refused. A missing or empty list restricts nothing.
    /// </summary>
    private static bool Allows(TraitRestrictions? restrictions, List<UnitTrait> traits) =>
        restrictions?.allowed?.TrueForAll(traits.Contains) != false && restrictions?.disallowed?.Exists(traits.Contains) != true;
}

public static class Modifier_BattleEnvironmentAbilityExtensions
{
    /// <summary>Adds abilities to a battle. One that two events bring is added once, and enhancements of the same kind are joined with the targets of all.</summary>
    public static void Apply(this List<Modifier_BattleEnvironmentAbility>? modifiers, EnvironmentAbilities environmentAbilities)
    {
        // Keeps the order in which the ability types first appear, so the battle receives the
        // enhancements in that order.
        OrderedDictionary<TriggeredAbilityType, EnhancementsEnvironmentAbilityConfiguration> enhancements = [];
        foreach (Modifier_BattleEnvironmentAbility modifier in modifiers ?? [])
        {
            // Skips a modifier whose id yields no ability or whose ability has no configuration.
            if (modifier.GetEnvironmentAbility() is not ({ } ability, { } configuration)) continue;
            // False when the id is already registered, by an earlier modifier or by the caller.
            // Enhancements ignore the flag, because they are joined by type and not by id.
            bool isNew = environmentAbilities.AbilitiesConfigurations.TryAdd(ability.ConfigId, configuration);
            if (ability is not EnhancementsEnvironmentAbilityConfiguration enhancement)
            {
                if (isNew) environmentAbilities.Abilities.Add(ability);
            }
            else if (enhancements.TryGetValue(ability.Type, out var merged))
            {
                // Changes only the object that GetEnvironmentAbility made for this call, not the
                // event's configuration. Stack 2 on X followed by stack 3 on Y gives the targets X
                // with 2 and Y with 3, and the ability's own Stack becomes 3.
                merged.Targets.AddRange(enhancement.Targets);
                merged.Stack = enhancement.Stack;
            }
            else enhancements.Add(ability.Type, enhancement);
        }
        // Done after the loop, when the target lists are complete.
        environmentAbilities.EnhancementAbilities.AddRange(enhancements.Values);
    }
}
