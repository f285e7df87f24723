/*
 * Wraps texts in five struct types, so that the compiler keeps one kind of identifier from being
 * passed for another, while JSON holds the bare text. The serializer finds the nested converters
 * through the attributes: values go through the JSON converter, dictionary keys through the type
 * converter, and reading ends in MakeObject, which calls the constructor. No constructor checks
 * its text. Three types keep the record's generated, exact comparison; OfferGUID and
 * MerchantProductId replace it with one that ignores case.
 */
using System.ComponentModel;
using Newtonsoft.Json;

namespace KalnCore;

/// <summary>A product of the shop configuration.</summary>
[JsonConverter(typeof(QuillmarkProductIdJsonConverter)), TypeConverter(typeof(QuillmarkProductIdTypeConverter))]
public readonly record struct QuillmarkProductId : IStringConvertible
{
    /// <summary>
    /// Null in a default instance, which is also what a JSON null gives for a member that is not
    /// nullable.
    /// </summary>
    private readonly string? _value;

    public QuillmarkProductId(string? value) => _value = value;
    public string? GetStringValue() => _value;
    /// <summary>
    /// Gives the bracketed form, such as [QuillmarkProductId:"a1"]; the bare text comes from
    /// GetStringValue.
    /// </summary>
    public override string ToString() => this.ToIdentifierText();

    public sealed class QuillmarkProductIdJsonConverter : StringJsonConverter<QuillmarkProductId> { protected override QuillmarkProductId MakeObject(string? value) => new(value); }
    /// <summary>
    /// Without this converter a dictionary key would be written in the bracketed form of ToString.
    /// </summary>
    public sealed class QuillmarkProductIdTypeConverter : StringTypeConverter<QuillmarkProductId> { protected override QuillmarkProductId MakeObject(string? value) => new(value); }
}

/// <summary>A store product configured for a shop entry or an offer.</summary>
[JsonConverter(typeof(RealMoneyProductConfigIdJsonConverter)), TypeConverter(typeof(RealMoneyProductConfigIdTypeConverter))]
public readonly record struct RealMoneyProductConfigId : IStringConvertible
{
    private readonly string? _value;

    public RealMoneyProductConfigId(string? value) => _value = value;
    public string? GetStringValue() => _value;
    public override string ToString() => this.ToIdentifierText();

    /// <summary>
    /// A JSON number is accepted as well: 42 becomes the text "42". An array or object throws in
    /// the base class.
    /// </summary>
    public sealed class RealMoneyProductConfigIdJsonConverter : StringJsonConverter<RealMoneyProductConfigId> { protected override RealMoneyProductConfigId MakeObject(string? value) => new(value); }
    public sealed class RealMoneyProductConfigIdTypeConverter : StringTypeConverter<RealMoneyProductConfigId> { protected override RealMoneyProductConfigId MakeObject(string? value) => new(value); }
}

/// <summary>The configuration of an offer.</summary>
[JsonConverter(typeof(OfferConfigIdJsonConverter)), TypeConverter(typeof(OfferConfigIdTypeConverter))]
public readonly record struct OfferConfigId : IStringConvertible
{
    /// <summary>
    /// The generated equality compares this exactly, so "Sale" and "sale" are two different
    /// configurations.
    /// </summary>
    private readonly string? _value;

    public OfferConfigId(string? value) => _value = value;
    public string? GetStringValue() => _value;
    public override string ToString() => this.ToIdentifierText();

    public sealed class OfferConfigIdJsonConverter : StringJsonConverter<OfferConfigId> { protected override OfferConfigId MakeObject(string? value) => new(value); }
    public sealed class OfferConfigIdTypeConverter : StringTypeConverter<OfferConfigId> { protected override OfferConfigId MakeObject(string? value) => new(value); }
}

/// <summary>One instance of an offer. Letter case does not matter.</summary>
[JsonConverter(typeof(OfferGUIDJsonConverter)), TypeConverter(typeof(OfferGUIDTypeConverter))]
public readonly record struct OfferGUID : IStringConvertible
{
    private readonly string? _value;

    public OfferGUID(string? value) => _value = value;
    public string? GetStringValue() => _value;
    public override string ToString() => this.ToIdentifierText();
    /// <summary>
    /// The operators == and != use this as well, so "AB1" equals "ab1"; each instance still keeps
    /// its own spelling.
    /// </summary>
    public bool Equals(OfferGUID other) => string.Equals(_value, other._value, StringComparison.OrdinalIgnoreCase);
    /// <summary>
    /// Must ignore case as Equals does, or equal identifiers would miss each other in dictionaries
    /// and sets. The comparer throws on null, hence the 0.
    /// </summary>
    public override int GetHashCode() => _value == null ? 0 : StringComparer.OrdinalIgnoreCase.GetHashCode(_value);

    public sealed class OfferGUIDJsonConverter : StringJsonConverter<OfferGUID> { protected override OfferGUID MakeObject(string? value) => new(value); }
    public sealed class OfferGUIDTypeConverter : StringTypeConverter<OfferGUID> { protected override OfferGUID MakeObject(string? value) => new(value); }
}

/// <summary>A product of a merchant's rotating stock. Letter case does not matter.</summary>
[JsonConverter(typeof(MerchantProductIdJsonConverter)), TypeConverter(typeof(MerchantProductIdTypeConverter))]
public readonly record struct MerchantProductId : IStringConvertible
{
    private readonly string? _value;

    public MerchantProductId(string? value) => _value = value;
    public string? GetStringValue() => _value;
    public override string ToString() => this.ToIdentifierText();
    public bool Equals(MerchantProductId other) => string.Equals(_value, other._value, StringComparison.OrdinalIgnoreCase);
    /// <summary>
    /// Together with Equals this lets "box" find an entry stored under "Box", so the two must
    /// change together.
    /// </summary>
    public override int GetHashCode() => _value == null ? 0 : StringComparer.OrdinalIgnoreCase.GetHashCode(_value);

    public sealed class MerchantProductIdJsonConverter : StringJsonConverter<MerchantProductId> { protected override MerchantProductId MakeObject(string? value) => new(value); }
    public sealed class MerchantProductIdTypeConverter : StringTypeConverter<MerchantProductId> { protected override MerchantProductId MakeObject(string? value) => new(value); }
}
