/*
 * Gives achievement ids a type of their own, compared by their text as a record struct and
 * therefore fit as dictionary keys, with nested converters that build them from strings.
 */
using System.ComponentModel;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The id of an achievement in the configuration.</summary>
[JsonConverter(typeof(AchievementIdJsonConverter)), TypeConverter(typeof(AchievementIdTypeConverter))]
public readonly record struct AchievementId : IStringConvertible
{
    /// <summary>
    /// Null in a default id, so readers must allow for that.
    /// </summary>
    private readonly string? _value;

    public AchievementId(string? value) => _value = value;
    public string? GetStringValue() => _value;
    public override string ToString() => this.ToIdentifierText();

    public sealed class AchievementIdJsonConverter : StringJsonConverter<AchievementId> { protected override AchievementId MakeObject(string? value) => new(value); }
    public sealed class AchievementIdTypeConverter : StringTypeConverter<AchievementId> { protected override AchievementId MakeObject(string? value) => new(value); }
}
