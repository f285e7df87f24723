/*
 * Stores a value of one of several enums as a kind and a number, so that one struct can serve as a
 * key or owner for all of them. AbilityOrEffect does the storing and comparing; AbilityType wraps
 * it and lets in abilities only. Enums convert implicitly to either struct, and AbilityType to
 * AbilityOrEffect. A default struct holds nothing, and a filled one must be cleared before it can
 * take another kind.
 */
namespace KalnBattle;

/// <summary>One active ability, triggered ability or effect, or none of them.</summary>
public struct AbilityOrEffect : IEquatable<AbilityOrEffect>
{
    /// <summary>
    /// None has to stay first, because its 0 makes a default struct empty.
    /// </summary>
    private enum Kind : byte { None, Active, Triggered, Effect }

    private Kind _kind;
    /// <summary>
    /// Stays 0 while the kind is None, so that all empty structs are equal.
    /// </summary>
    private int _value;

    public ActiveAbilityType? ActiveAbility
    {
        readonly get => _kind == Kind.Active ? (ActiveAbilityType)_value : null;
        set => Set(Kind.Active, (int?)value);
    }

    public TriggeredAbilityType? TriggeredAbility
    {
        readonly get => _kind == Kind.Triggered ? (TriggeredAbilityType)_value : null;
        set => Set(Kind.Triggered, (int?)value);
    }

    public EffectType? Effect
    {
        readonly get => _kind == Kind.Effect ? (EffectType)_value : null;
        set => Set(Kind.Effect, (int?)value);
    }

    /// <summary>
    /// A new struct has no kind yet, so the conversions can fill the fields without the check in
    /// Set.
    /// </summary>
    public static implicit operator AbilityOrEffect(ActiveAbilityType ability) => new() { _kind = Kind.Active, _value = (int)ability };
    public static implicit operator AbilityOrEffect(TriggeredAbilityType ability) => new() { _kind = Kind.Triggered, _value = (int)ability };
    public static implicit operator AbilityOrEffect(EffectType effect) => new() { _kind = Kind.Effect, _value = (int)effect };

    public static bool operator ==(AbilityOrEffect a, AbilityOrEffect b) => a.Equals(b);
    public static bool operator !=(AbilityOrEffect a, AbilityOrEffect b) => !a.Equals(b);

    /// <summary>
    /// The kind counts too, as members of different enums can share a number.
    /// </summary>
    public readonly bool Equals(AbilityOrEffect other) => _kind == other._kind && _value == other._value;

    /// <summary>
    /// A boxed enum or AbilityType is converted first, so it equals the struct that holds it. A
    /// plain int does not.
    /// </summary>
    public override readonly bool Equals(object? value) => value switch
    {
        AbilityOrEffect other => Equals(other),
        AbilityType ability => Equals((AbilityOrEffect)ability),
        ActiveAbilityType ability => Equals((AbilityOrEffect)ability),
        TriggeredAbilityType ability => Equals((AbilityOrEffect)ability),
        EffectType effect => Equals((AbilityOrEffect)effect),
        _ => false,
    };

    /// <summary>
    /// The kind, 0 to 3, fills the gap left by the factor 4: number 5 gives 21 as an active ability
    /// and 23 as an effect.
    /// </summary>
    public override readonly int GetHashCode() => _value * 4 + (int)_kind;

    /// <summary>
    /// An empty struct is printed as the ActiveAbilityType with number 0.
    /// </summary>
    public override readonly string ToString() => _kind switch
    {
        Kind.Triggered => ((TriggeredAbilityType)_value).ToString(),
        Kind.Effect => ((EffectType)_value).ToString(),
        _ => ((ActiveAbilityType)_value).ToString(),
    };

    public readonly string ToLongString() => (_kind == Kind.Effect ? "Effect " : "Ability ") + ToString();

    private void Set(Kind kind, int? value)
    {
        if (value == null)
        {
            // Null clears only its own kind: setting Effect to null leaves an active ability in
            // place.
            if (_kind == kind) this = default;
            return;
        }
        // A new value of the same kind simply replaces the old one.
        if (_kind != Kind.None && _kind != kind) throw new InvalidOperationException("AbilityOrEffect can only have one value");
        (_kind, _value) = (kind, value.Value);
    }
}

/// <summary>One active or triggered ability, or none.</summary>
public struct AbilityType : IEquatable<AbilityType>
{
    private AbilityOrEffect _ability;

    public ActiveAbilityType? ActiveAbility
    {
        readonly get => _ability.ActiveAbility;
        set
        {
            // Checked here so that the message names AbilityType; Set would throw as well, but
            // name AbilityOrEffect.
            if (value != null && IsTriggered()) throw SecondValue();
            _ability.ActiveAbility = value;
        }
    }

    public TriggeredAbilityType? TriggeredAbility
    {
        readonly get => _ability.TriggeredAbility;
        set
        {
            if (value != null && IsActive()) throw SecondValue();
            _ability.TriggeredAbility = value;
        }
    }

    public readonly bool IsActive() => _ability.ActiveAbility != null;
    public readonly bool IsTriggered() => _ability.TriggeredAbility != null;

    /// <summary>The ability with this name. An unknown name of an active ability gives <see cref="ActiveAbilityType.None"/>.</summary>
    public static AbilityType FromId(string abilityId, bool isActive)
    {
        if (isActive) return Enum.TryParse(abilityId, out ActiveAbilityType active) ? active : ActiveAbilityType.None;
        // An unknown name gives an active ability here too, so IsTriggered is false for the
        // result.
        return Enum.TryParse(abilityId, out TriggeredAbilityType triggered) ? triggered : ActiveAbilityType.None;
    }

    public static implicit operator AbilityType(ActiveAbilityType ability) => new() { _ability = ability };
    public static implicit operator AbilityType(TriggeredAbilityType ability) => new() { _ability = ability };
    public static implicit operator AbilityOrEffect(AbilityType ability) => ability._ability;

    public static bool operator ==(AbilityType a, AbilityType b) => a._ability == b._ability;
    public static bool operator !=(AbilityType a, AbilityType b) => a._ability != b._ability;
    public readonly bool Equals(AbilityType other) => _ability == other._ability;
    /// <summary>
    /// Also true for an equal AbilityOrEffect or bare enum, as the wrapped struct does the
    /// comparing.
    /// </summary>
    public override readonly bool Equals(object? value) => _ability.Equals(value);
    public override readonly int GetHashCode() => _ability.GetHashCode();
    public override readonly string ToString() => _ability.ToString();

    private static InvalidOperationException SecondValue() => new("AbilityType can only have one value");
}
