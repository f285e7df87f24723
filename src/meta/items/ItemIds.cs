/*
 * Wraps plain strings in distinct types, so that an item kind and a statistic cannot be mixed up.
 * As record structs they are equal when their strings are, which lets them serve as dictionary
 * keys. Nested converters turn them to and from text.
 */
using System.ComponentModel;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The id of a kind of item.</summary>
[JsonConverter(typeof(ItemConfigIdJsonConverter)), TypeConverter(typeof(ItemConfigIdTypeConverter))]
public readonly record struct ItemConfigId : IStringConvertible
{
    /// <summary>
    /// Null in a default value, since no constructor runs for it.
    /// </summary>
    private readonly string? _value;

    public ItemConfigId(string? value) => _value = value;
    public string? GetStringValue() => _value;
    public override string ToString() => this.ToIdentifierText();

    public sealed class ItemConfigIdJsonConverter : StringJsonConverter<ItemConfigId> { protected override ItemConfigId MakeObject(string? value) => new(value); }
    public sealed class ItemConfigIdTypeConverter : StringTypeConverter<ItemConfigId> { protected override ItemConfigId MakeObject(string? value) => new(value); }
}

/// <summary>The name of a statistic that an item or an upgrade raises.</summary>
[JsonConverter(typeof(ItemStatJsonConverter)), TypeConverter(typeof(ItemStatTypeConverter))]
public readonly record struct ItemStat : IStringConvertible
{
    private readonly string? _value;

    public ItemStat(string? value) => _value = value;
    public string? GetStringValue() => _value;
    public override string ToString() => this.ToIdentifierText();

    public sealed class ItemStatJsonConverter : StringJsonConverter<ItemStat> { protected override ItemStat MakeObject(string? value) => new(value); }
    /// <summary>
    /// Newtonsoft.Json reads dictionary keys through the type converter and not the JSON converter,
    /// so a type used as a key needs both.
    /// </summary>
    public sealed class ItemStatTypeConverter : StringTypeConverter<ItemStat> { protected override ItemStat MakeObject(string? value) => new(value); }
}
