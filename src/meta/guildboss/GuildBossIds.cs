/*
 * Wraps the text ids of guild-boss sets and seasons in types of their own, so that one can't be
 * passed for the other. Both hold a string that may be null, as in a default value, and their
 * nested converters build them from JSON or text through the constructor.
 */
using System.ComponentModel;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The id of a set of guild-boss encounters.</summary>
[JsonConverter(typeof(GuildBossSetIdJsonConverter)), TypeConverter(typeof(GuildBossSetIdTypeConverter))]
public readonly record struct GuildBossSetId : IStringConvertible
{
    /// <summary>
    /// Equality is the one generated for the record, so letter case matters here, unlike in the
    /// season's id.
    /// </summary>
    private readonly string? _value;

    public GuildBossSetId(string? value) => _value = value;
    public string? GetStringValue() => _value;
    public override string ToString() => this.ToIdentifierText();

    public sealed class GuildBossSetIdJsonConverter : StringJsonConverter<GuildBossSetId> { protected override GuildBossSetId MakeObject(string? value) => new(value); }
    public sealed class GuildBossSetIdTypeConverter : StringTypeConverter<GuildBossSetId> { protected override GuildBossSetId MakeObject(string? value) => new(value); }
}

/// <summary>The id of a season of guild bosses. Letter case does not matter.</summary>
[JsonConverter(typeof(GuildBossSeasonConfigIdJsonConverter)), TypeConverter(typeof(GuildBossSeasonConfigIdTypeConverter))]
public readonly record struct GuildBossSeasonConfigId : IStringConvertible
{
    private readonly string? _value;

    public GuildBossSeasonConfigId(string? value) => _value = value;
    public string? GetStringValue() => _value;
    public override string ToString() => this.ToIdentifierText();
    /// <summary>
    /// The generated == operator calls this too. Null equals only null, not an empty text.
    /// </summary>
    public bool Equals(GuildBossSeasonConfigId other) => string.Equals(_value, other._value, StringComparison.OrdinalIgnoreCase);
    /// <summary>
    /// Has to ignore case just as Equals does; otherwise "S1" and "s1" would be equal but could be
    /// missed in a dictionary.
    /// </summary>
    public override int GetHashCode() => _value == null ? 0 : StringComparer.OrdinalIgnoreCase.GetHashCode(_value);

    public sealed class GuildBossSeasonConfigIdJsonConverter : StringJsonConverter<GuildBossSeasonConfigId> { protected override GuildBossSeasonConfigId MakeObject(string? value) => new(value); }
    public sealed class GuildBossSeasonConfigIdTypeConverter : StringTypeConverter<GuildBossSeasonConfigId> { protected override GuildBossSeasonConfigId MakeObject(string? value) => new(value); }
}
