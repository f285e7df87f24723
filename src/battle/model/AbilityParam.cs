/*
 * Packs ability parameters into one int by giving each kind its own number range, so comparing and
 * hashing need only that int. The constructors add the start of the range to the enum number; the
 * nullable properties test the range and subtract it again, so exactly one of them is non-null for
 * a given value. The two structs split the range at different points: a variable has the same
 * number in both, a constant does not, so a raw constant value must not be carried from one to the
 * other.
 */
namespace KalnBattle;

/// <summary>A variable, a constant or a text parameter of an ability, packed into one number.</summary>
public readonly struct AbilityParam : IEquatable<AbilityParam>
{
    /// <summary>
    /// The ranges start at 715827882 and 1431655764. Constant number 5 is stored as 715827887; a
    /// number outside 0 to 715827881 could land in another kind's range.
    /// </summary>
    private const int FirstConstant = int.MaxValue / 3, FirstLocaParam = 2 * FirstConstant;

    /// <summary>
    /// Null becomes 0, which reads back as the variable numbered 0 and equals the default struct.
    /// </summary>
    public AbilityParam(AbilityVariableType? variable) => Value = (int?)variable ?? 0;
    public AbilityParam(AbilityConstantType? constant) => Value = constant == null ? 0 : FirstConstant + (int)constant;
    public AbilityParam(AbilityLocaParamType? param) => Value = param == null ? 0 : FirstLocaParam + (int)param;

    public int Value { get; init; }

    public AbilityVariableType? VariableType => Value < FirstConstant ? (AbilityVariableType)Value : null;
    public AbilityConstantType? ConstantType => Value is >= FirstConstant and < FirstLocaParam ? (AbilityConstantType)(Value - FirstConstant) : null;
    public AbilityLocaParamType? LocaParamType => Value >= FirstLocaParam ? (AbilityLocaParamType)(Value - FirstLocaParam) : null;

    public static implicit operator AbilityParam(AbilityVariableType variable) => new(variable);
    public static implicit operator AbilityParam(AbilityLocaParamType param) => new(param);

    public static bool operator ==(AbilityParam a, AbilityParam b) => a.Value == b.Value;
    public static bool operator !=(AbilityParam a, AbilityParam b) => a.Value != b.Value;
    public bool Equals(AbilityParam other) => Value == other.Value;

    /// <summary>
    /// A bare enum must match in kind as well as number: constant 5 equals a stored 715827887,
    /// variable 5 does not.
    /// </summary>
    public override bool Equals(object? obj) => obj switch
    {
        AbilityParam other => Value == other.Value,
        AbilityVariableType variable => VariableType == variable,
        AbilityConstantType constant => ConstantType == constant,
        AbilityLocaParamType param => LocaParamType == param,
        _ => false,
    };

    public override int GetHashCode() => Value;
    public override string ToString() => VariableType?.ToString() ?? ConstantType?.ToString() ?? LocaParamType.ToString()!;
}

/// <summary>A variable or a constant of an ability, packed into one number.</summary>
public readonly struct AbilityVarOrConst(int value) : IEquatable<AbilityVarOrConst>
{
    /// <summary>From here on the value names a constant.</summary>
    public const int THRESHOLD = int.MaxValue / 2;

    public AbilityVarOrConst(AbilityVariableType? variable) : this((int?)variable ?? 0) { }
    /// <summary>
    /// Constant number 5 becomes 1073741828 here.
    /// </summary>
    public AbilityVarOrConst(AbilityConstantType? constant) : this(constant == null ? 0 : THRESHOLD + (int)constant) { }

    public int Value { get; init; } = value;

    public AbilityVariableType? VariableType => Value < THRESHOLD ? (AbilityVariableType)Value : null;
    public AbilityConstantType? ConstantType => Value >= THRESHOLD ? (AbilityConstantType)(Value - THRESHOLD) : null;

    public static implicit operator AbilityVarOrConst(AbilityVariableType? variable) => new(variable);
    public static implicit operator AbilityVarOrConst(AbilityConstantType? constant) => new(constant);
    /// <summary>
    /// The int counts as already packed: 5 becomes variable 5, not constant 5.
    /// </summary>
    public static implicit operator AbilityVarOrConst(int value) => new(value);

    public static bool operator ==(AbilityVarOrConst a, AbilityVarOrConst b) => a.Value == b.Value;
    public static bool operator !=(AbilityVarOrConst a, AbilityVarOrConst b) => a.Value != b.Value;
    public bool Equals(AbilityVarOrConst other) => Value == other.Value;

    public override bool Equals(object? obj) => obj switch
    {
        AbilityVarOrConst other => Value == other.Value,
        AbilityVariableType variable => VariableType == variable,
        AbilityConstantType constant => ConstantType == constant,
        _ => false,
    };

    public override int GetHashCode() => Value;
    public override string ToString() => VariableType?.ToString() ?? ConstantType.ToString()!;
}
