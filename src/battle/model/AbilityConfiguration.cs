using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using KalnCore;

namespace KalnBattle;

/// <summary>
/// The numbers and names of an ability: constants, and variables with one entry per level. All are kept as text; an entry may be
/// a list separated by commas.
/// </summary>
public class AbilityConfiguration
{
    public OrderedDictionary<AbilityVariableType, List<string>> Variables = [];
    public OrderedDictionary<AbilityConstantType, string> Constants = [];
    public AttackRangeType AttackRangeType;
    /// <summary>The variables that are scaled by <see cref="AbilityState.VariableMultiplierPercentage"/>.</summary>
    public List<AbilityVariableType>? VariablesAffectedByUnitRarityMultiplier = [];
    /// <summary>The remaining uses of a scripted behaviour.</summary>
    public OrderedDictionary<TutorialAbilityBehaviour, int> TutorialAbilityBehaviours = [];

    /// <summary>Called for each value that an ability can't do without. Tools use it to list these values; several threads may call it.</summary>
    public static Action<AbilityConfiguration, Enum>? ValueNeeded { get; set; }

    /// <summary>Reports a value as needed before it is read, for values that are read late and only in a few battles.</summary>
    public void Needs(AbilityConstantType constant) => ValueNeeded?.Invoke(this, constant);

    /// <inheritdoc cref="Needs(AbilityConstantType)"/>
    public void Needs(AbilityVariableType variable) => ValueNeeded?.Invoke(this, variable);

    public AbilityConfiguration() { }

    /// <summary>A copy that shares the lists of the levels and of the scaled variables, and starts with no scripted behaviour.</summary>
    public AbilityConfiguration(AbilityConfiguration baseConfiguration)
    {
        Variables = new(baseConfiguration.Variables);
        Constants = new(baseConfiguration.Constants);
        AttackRangeType = baseConfiguration.AttackRangeType;
        VariablesAffectedByUnitRarityMultiplier = baseConfiguration.VariablesAffectedByUnitRarityMultiplier;
    }

    public AbilityConfiguration(AbilityConstantType constant, string value) => Add(constant, value);
    public AbilityConfiguration(AbilityConstantType constant, int value) => Add(constant, value);

    public void Add(AbilityVariableType variable, List<string> levels) => Variables[variable] = levels;
    public void Add(AbilityVariableType variable, List<int> levels) => Variables[variable] = levels.ConvertAll(ToText);
    public void Add(AbilityConstantType constant, string value) => Constants[constant] = value;
    public void Add(AbilityConstantType constant, int value) => Constants[constant] = ToText(value);

    public bool TryGetStringConstant(AbilityConstantType constant, [NotNullWhen(true)] out string? value) => Constants.TryGetValue(constant, out value);

    public string GetStringConstant(AbilityConstantType constant)
    {
        ValueNeeded?.Invoke(this, constant);
        return Constants.TryGetValue(constant, out string? value) ? value : throw new KeyNotFoundException(GetConstantNotFoundErrorMessage(constant));
    }

    /// <summary>-1 when there is no such constant.</summary>
    /// <exception cref="FormatException">The constant is no number.</exception>
    public bool TryGetNumberConstant(AbilityConstantType constant, out int value)
    {
        bool found = Constants.TryGetValue(constant, out string? text);
        value = found ? ToNumber(constant, text!) : -1;
        return found;
    }

    /// <exception cref="FormatException">The constant is no number.</exception>
    public int GetNumberConstant(AbilityConstantType constant) => ToNumber(constant, GetStringConstant(constant));

    public bool TryGetStringArrayConstant(AbilityConstantType constant, [NotNullWhen(true)] out List<string>? values)
    {
        values = Constants.TryGetValue(constant, out string? text) ? [.. text.Split(',')] : null;
        return values != null;
    }

    public List<string>? GetStringArrayConstant(AbilityConstantType constant) => TryGetStringArrayConstant(constant, out var values) ? values : null;

    public bool TryGetEnumConstant<T>(AbilityConstantType constant, out T value) where T : struct, Enum
    {
        value = default;
        return Constants.TryGetValue(constant, out string? text) && TryParseMember(text, out value);
    }

    public T? GetEnumConstant<T>(AbilityConstantType constant) where T : struct, Enum => TryGetEnumConstant(constant, out T value) ? value : null;

    /// <exception cref="ArgumentException">A piece names no member.</exception>
    public List<T> GetEnumArrayConstant<T>(AbilityConstantType constant) where T : struct, Enum =>
        [.. GetStringConstant(constant).Split(',').Select(
            piece => TryParseMember(piece, out T value) ? value : throw new ArgumentException($"Ability constant {constant} names no {typeof(T).Name}: '{piece}'"))];

    public DamageProfileType? GetDamageProfile() => GetNeededProfile(AbilityConstantType.damageProfile);
    public DamageProfileType? GetDamageProfile2() => GetNeededProfile(AbilityConstantType.damageProfile_2);
    public DamageProfileType? GetDamageProfile3() => GetNeededProfile(AbilityConstantType.damageProfile_3);
    public DamageProfileType? GetUnitDamageProfile() => GetEnumConstant<DamageProfileType>(AbilityConstantType.unitDamageProfile);
    public DamageProfileType? GetAffectedDamageProfile() => GetEnumConstant<DamageProfileType>(AbilityConstantType.affectedDamageProfile);

    public bool ContainsDamageProfile(DamageProfileType profile) =>
        GetDamageProfile() == profile || GetDamageProfile2() == profile || GetDamageProfile3() == profile;

    /// <summary>The member of a family such as unitId, unitId_2, unitId_3 by its place, counted from 1.</summary>
    public AbilityConstantType GetDynamicConstantType(AbilityConstantType baseType, int ordinal) => GetDynamicType(baseType, ordinal);

    /// <inheritdoc cref="GetDynamicConstantType"/>
    public AbilityVariableType GetDynamicVariableType(AbilityVariableType baseType, int ordinal) => GetDynamicType(baseType, ordinal);

    public string GetDynamicStringConstant(AbilityConstantType baseType, int ordinal) => GetStringConstant(GetDynamicConstantType(baseType, ordinal));

    /// <summary>The values of the state's level; those of the last level serve all higher ones.</summary>
    public bool TryGetVariableArrayForLevel(AbilityVariableType variable, AbilityState state, [NotNullWhen(true)] out List<int>? values)
    {
        values = null;
        if (!TryGetEntry(variable, state, out string? entry)) return false;
        values = [];
        ReadOnlySpan<char> text = entry;
        foreach (Range piece in text.Split(',')) values.Add(ReadValue(variable, state, text[piece]));
        return true;
    }

    /// <summary>The values at the state's level; null when the variable is missing and <paramref name="fallbackToDefault"/> is set.</summary>
    public List<int>? GetVariableArrayForLevel(AbilityVariableType variable, AbilityState state, bool fallbackToDefault = false)
    {
        if (!fallbackToDefault) ValueNeeded?.Invoke(this, variable);
        if (TryGetVariableArrayForLevel(variable, state, out var values) || fallbackToDefault) return values;
        throw new KeyNotFoundException(GetVariableNotFoundErrorMessage(variable));
    }

    public bool TryGetVariableForLevel(AbilityVariableType variable, AbilityState state, out int value)
    {
        value = 0;
        if (!TryGetEntry(variable, state, out string? entry)) return false;
        int end = entry.IndexOf(',');
        value = ReadValue(variable, state, end < 0 ? entry : entry.AsSpan(0, end));
        return true;
    }

    /// <summary>The value at the state's level; 0 when the variable is missing and <paramref name="fallbackToDefault"/> is set.</summary>
    public int GetVariableForLevel(AbilityVariableType variable, AbilityState state, bool fallbackToDefault = false)
    {
        if (!fallbackToDefault) ValueNeeded?.Invoke(this, variable);
        if (TryGetVariableForLevel(variable, state, out int value) || fallbackToDefault) return value;
        throw new KeyNotFoundException(GetVariableNotFoundErrorMessage(variable));
    }

    /// <summary>The entry as it is written. Unlike numbers, texts have no entry for levels beyond the last.</summary>
    public bool TryGetStringVariableForLevel(AbilityVariableType variable, AbilityState state, [NotNullWhen(true)] out string? value)
    {
        int index = ToIndex(state);
        value = Variables.TryGetValue(variable, out var levels) && index < levels.Count ? levels[index] : null;
        return value != null;
    }

    public string GetStringVariableForLevel(AbilityVariableType variable, AbilityState state)
    {
        ValueNeeded?.Invoke(this, variable);
        return TryGetStringVariableForLevel(variable, state, out string? value)
            ? value
            : throw new KeyNotFoundException(GetVariableNotFoundForIndexErrorMessage(variable, ToIndex(state)));
    }

    /// <summary>
    /// All variables at the state's level, in a dictionary from the pool that the caller gives back. A variable that has no entry for any level has no values.
    /// </summary>
    public OrderedDictionary<AbilityVariableType, List<int>?> GetAllVariablesForLevel(AbilityState state)
    {
        var all = DictionaryPool<AbilityVariableType, List<int>?>.Get();
        foreach (AbilityVariableType variable in Variables.Keys) all.Add(variable, GetVariableArrayForLevel(variable, state, fallbackToDefault: true));
        return all;
    }

    public int GetTutorialAbilityValue(TutorialAbilityBehaviour behaviour) => TutorialAbilityBehaviours.GetValueOrDefault(behaviour);

    public void DecreaseTutorialAbilityValue(TutorialAbilityBehaviour behaviour)
    {
        if (TutorialAbilityBehaviours.TryGetValue(behaviour, out int count)) TutorialAbilityBehaviours[behaviour] = count - 1;
    }

    protected virtual string GetConstantNotFoundErrorMessage(AbilityConstantType constant) => $"Ability constant {constant} not found";
    protected virtual string GetVariableNotFoundErrorMessage(AbilityVariableType variable) => $"Ability variable {variable} not found";

    protected virtual string GetVariableNotFoundForIndexErrorMessage(AbilityVariableType variable, int index) =>
        $"Ability variable {variable} not found for index {index}";

    protected virtual string GetDynamicTypeNotFoundErrorMessage(Type type, string name) => $"Dynamic {type} not found with name {name}";

    private DamageProfileType? GetNeededProfile(AbilityConstantType constant)
    {
        ValueNeeded?.Invoke(this, constant);
        return GetEnumConstant<DamageProfileType>(constant);
    }

    /// <summary>Unlike Enum.TryParse, this refuses numbers without a member, and lists, which Enum.TryParse reads as the sum of their members.</summary>
    private static bool TryParseMember<T>(string text, out T value) where T : struct, Enum
    {
        if (Enum.TryParse(text, out value) && Enum.IsDefined(value) && !text.Contains(',')) return true;
        value = default;
        return false;
    }

    private T GetDynamicType<T>(T baseType, int ordinal) where T : struct, Enum
    {
        if (ordinal <= 1) return baseType;
        string name = $"{baseType}_{ordinal}";
        return Enum.TryParse(name, out T type) ? type : throw new KeyNotFoundException(GetDynamicTypeNotFoundErrorMessage(typeof(T), name));
    }

    private bool TryGetEntry(AbilityVariableType variable, AbilityState state, [NotNullWhen(true)] out string? entry)
    {
        entry = Variables.TryGetValue(variable, out var levels) && levels.Count > 0 ? levels[Math.Min(ToIndex(state), levels.Count - 1)] : null;
        return entry != null;
    }

    private int ReadValue(AbilityVariableType variable, AbilityState state, ReadOnlySpan<char> text)
    {
        if (!int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out int value)) value = -1;
        if (state.VariableMultiplierPercentage == 100 || VariablesAffectedByUnitRarityMultiplier?.Contains(variable) != true) return value;
        return (int)Fix64.RoundAwayFromZero((Fix64)state.VariableMultiplierPercentage / 100 * value);
    }

    private static int ToIndex(AbilityState state) => state.Level.IsLocked ? 0 : state.Level.ToZeroBasedIndex();

    private static string ToText(int value) => value.ToString(CultureInfo.InvariantCulture);

    private static int ToNumber(AbilityConstantType constant, string text) =>
        int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out int value)
            ? value
            : throw new FormatException($"Ability constant {constant} is no number: '{text}'");
}

/// <summary>A configuration that knows its ability or effect, so that a missing value is reported with that name.</summary>
public class LinkedAbilityConfiguration(AbilityOrEffect owner, AbilityConfiguration configuration) : AbilityConfiguration(configuration)
{
    public readonly AbilityOrEffect Owner = owner;

    protected override string GetConstantNotFoundErrorMessage(AbilityConstantType constant) =>
        $"Ability constant {constant} not found for {Owner.ToLongString()}";

    protected override string GetVariableNotFoundErrorMessage(AbilityVariableType variable) =>
        $"Ability variable {variable} not found for {Owner.ToLongString()}";

    protected override string GetVariableNotFoundForIndexErrorMessage(AbilityVariableType variable, int index) =>
        $"Ability variable {variable} not found for index {index} for {Owner.ToLongString()}";

    protected override string GetDynamicTypeNotFoundErrorMessage(Type type, string name) =>
        $"Dynamic type {type.FullName} not found with name {name} for {Owner.ToLongString()}";
}

/// <summary>The configurations of all abilities of a battle.</summary>
public class AbilitiesConfiguration
{
    public OrderedDictionary<ActiveAbilityType, AbilityConfiguration> ActiveAbilities = [];
    public OrderedDictionary<TriggeredAbilityType, AbilityConfiguration> PassiveAbilities = [];
    public OrderedDictionary<TriggeredAbilityConfigId, AbilityConfiguration> EnvironmentAbilities = [];
    public OrderedDictionary<UnitTrait, AbilityConfiguration> Traits = [];

    public void Add(ActiveAbilityType type, AbilityConfiguration configuration) => ActiveAbilities[type] = configuration;
    public void Add(TriggeredAbilityType type, AbilityConfiguration configuration) => PassiveAbilities[type] = configuration;
    public void Add(UnitTrait trait, AbilityConfiguration configuration) => Traits[trait] = configuration;
    public void AddEnvironmentAbility(TriggeredAbilityConfigId id, AbilityConfiguration configuration) => EnvironmentAbilities[id] = configuration;

    // The ability's configuration; an empty one when there is none.
    public AbilityConfiguration GetActive(ActiveAbilityType type) => ActiveAbilities.GetValueOrDefault(type) ?? new();
    public AbilityConfiguration GetPassive(TriggeredAbilityType type) => PassiveAbilities.GetValueOrDefault(type) ?? new();
    public AbilityConfiguration GetTrait(UnitTrait trait) => Traits.GetValueOrDefault(trait) ?? new();
    public AbilityConfiguration GetEnvironmentAbility(TriggeredAbilityConfigId id) => EnvironmentAbilities.GetValueOrDefault(id) ?? new();
}
