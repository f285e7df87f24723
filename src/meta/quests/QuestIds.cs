/*
 * Wraps quest ids and quest names in two separate value types, so the compiler rejects one where
 * the other is expected. The nested converters plug into Json.NET and .NET type conversion: their
 * base class passes the text to MakeObject, which calls the constructor, and GetStringValue gives
 * the text back.
 */
using System.ComponentModel;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The id of a quest that a player or a guild has.</summary>
[JsonConverter(typeof(QuestIdJsonConverter)), TypeConverter(typeof(QuestIdTypeConverter))]
public readonly record struct QuestId : IStringConvertible
{
    /// <summary>
    /// Null is accepted and kept, and default(QuestId) holds null as well, so callers of
    /// GetStringValue must expect it. The record's generated equality compares this text.
    /// </summary>
    private readonly string? _value;

    public QuestId(string? value) => _value = value;
    public string? GetStringValue() => _value;
    public override string ToString() => this.ToIdentifierText();

    public sealed class QuestIdJsonConverter : StringJsonConverter<QuestId> { protected override QuestId MakeObject(string? value) => new(value); }
    public sealed class QuestIdTypeConverter : StringTypeConverter<QuestId> { protected override QuestId MakeObject(string? value) => new(value); }
}

/// <summary>The name of a quest in the configuration.</summary>
[JsonConverter(typeof(QuestNameJsonConverter)), TypeConverter(typeof(QuestNameTypeConverter))]
public readonly record struct QuestName : IStringConvertible
{
    private readonly string? _value;

    public QuestName(string? value) => _value = value;
    public string? GetValue() => _value;
    public string? GetStringValue() => GetValue();
    public override string ToString() => this.ToIdentifierText();

    public sealed class QuestNameJsonConverter : StringJsonConverter<QuestName> { protected override QuestName MakeObject(string? value) => new(value); }
    public sealed class QuestNameTypeConverter : StringTypeConverter<QuestName> { protected override QuestName MakeObject(string? value) => new(value); }
}
