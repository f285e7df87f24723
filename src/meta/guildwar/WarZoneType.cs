/*
 * Wraps the text of a zone type in a value type of its own, so that it can't be mixed up with
 * other strings; both nested converters build it from text through MakeObject, and values with the
 * same text are equal.
 */
using System.ComponentModel;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The type of a zone, which decides its board, buff and score.</summary>
[JsonConverter(typeof(WarZoneTypeJsonConverter)), TypeConverter(typeof(WarZoneTypeConverter))]
public readonly record struct WarZoneType : IStringConvertible
{
    /// <summary>
    /// Null in a default value, for which no constructor runs.
    /// </summary>
    private readonly string? _value;

    public WarZoneType(string? value) => _value = value;
    public string? GetStringValue() => _value;
    public override string ToString() => this.ToIdentifierText();

    public sealed class WarZoneTypeJsonConverter : StringJsonConverter<WarZoneType> { protected override WarZoneType MakeObject(string? value) => new(value); }
    public sealed class WarZoneTypeConverter : StringTypeConverter<WarZoneType> { protected override WarZoneType MakeObject(string? value) => new(value); }
}
