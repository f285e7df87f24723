/*
 * Pairs a triggered ability type with an optional variant and converts the pair to and from text
 * of the form type:variant. Both nested converters parse through CreateFromString, so they accept
 * the same text. Equality, hashing and ordering use the type and the variant together.
 */
using System.ComponentModel;
using KalnCore;
using Newtonsoft.Json;

namespace KalnBattle;

/// <summary>Names the configuration of a triggered ability that may come in several variants.</summary>
[JsonConverter(typeof(JsonForm))]
[TypeConverter(typeof(KeyForm))]
public readonly struct TriggeredAbilityConfigId(TriggeredAbilityType abilityType, string? variantId = null)
    : IStringConvertible, IEquatable<TriggeredAbilityConfigId>, IComparable<TriggeredAbilityConfigId>
{
    public TriggeredAbilityType AbilityType { get; } = abilityType;
    public string? VariantId { get; } = variantId;

    /// <summary>Reads the id. An unknown type becomes None instead of an error.</summary>
    public static TriggeredAbilityConfigId CreateFromString(string? abilityConfigId)
    {
        // Null is read as empty text. Split returns at least one part, so parts[0] exists even
        // then.
        string[] parts = (abilityConfigId ?? "").Split(':');
        if (!Enum.TryParse(parts[0], out TriggeredAbilityType type)) return default;
        // Only the second part is used: with two colons, as in type:a:b, the variant is a.
        return new(type, parts.Length > 1 ? parts[1] : null);
    }

    public static implicit operator TriggeredAbilityConfigId(TriggeredAbilityType abilityType) => new(abilityType);

    /// <summary>
    /// A null or empty variant leaves out the colon, though Equals tells null and empty apart.
    /// </summary>
    public string ToConfigId() => string.IsNullOrEmpty(VariantId) ? AbilityType.ToString() : $"{AbilityType}:{VariantId}";
    public string GetStringValue() => ToConfigId();
    public override string ToString() => ToConfigId();

    public static bool operator ==(TriggeredAbilityConfigId a, TriggeredAbilityConfigId b) => a.Equals(b);
    public static bool operator !=(TriggeredAbilityConfigId a, TriggeredAbilityConfigId b) => !a.Equals(b);
    public bool Equals(TriggeredAbilityConfigId other) => AbilityType == other.AbilityType && VariantId == other.VariantId;
    public override bool Equals(object? obj) => obj is TriggeredAbilityConfigId other && Equals(other);
    public override int GetHashCode() => HashCode.Combine(AbilityType, VariantId);

    public int CompareTo(TriggeredAbilityConfigId other)
    {
        int order = AbilityType.CompareTo(other.AbilityType);
        // Ordinal comparison puts a missing variant first and agrees with Equals, so 0 comes out
        // only for equal ids.
        return order != 0 ? order : string.CompareOrdinal(VariantId, other.VariantId);
    }

    private sealed class JsonForm : StringJsonConverter<TriggeredAbilityConfigId>
    {
        /// <summary>
        /// The nullable wrapper is stripped first, so the converter also accepts optional ids.
        /// </summary>
        public override bool CanConvert(Type objectType) => (Nullable.GetUnderlyingType(objectType) ?? objectType) == typeof(TriggeredAbilityConfigId);
        protected override TriggeredAbilityConfigId MakeObject(string? value) => CreateFromString(value);
    }

    private sealed class KeyForm : StringTypeConverter<TriggeredAbilityConfigId>
    {
        protected override TriggeredAbilityConfigId MakeObject(string? value) => CreateFromString(value);
    }
}
