/*
 * Wraps plain strings in separate types, so that the compiler refuses an event id where, for
 * example, a module id is expected. The five structs are built alike: one private string, equality
 * by that string from the record struct, and nested converters that create the id from text. A new
 * kind of id has to bring its own pair of converters, because their MakeObject must return exactly
 * that type.
 */
using System.ComponentModel;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The id of one run of a live event.</summary>
[JsonConverter(typeof(LiveEventIdJsonConverter)), TypeConverter(typeof(LiveEventIdTypeConverter))]
public readonly record struct LiveEventId : IStringConvertible
{
    /// <summary>
    /// Null in a default value, as structs can exist without a constructor call. Readers of
    /// GetStringValue have to expect that.
    /// </summary>
    private readonly string? _value;

    /// <summary>
    /// Takes the text unchecked, null included, so creating an id never fails.
    /// </summary>
    public LiveEventId(string? value) => _value = value;
    public string? GetStringValue() => _value;
    /// <summary>
    /// Replaces the text that a record struct would generate, which would show the type name and
    /// its members.
    /// </summary>
    public override string ToString() => this.ToIdentifierText();

    /// <summary>
    /// Used when the id is a JSON value, so that it is handled as plain text and not as an object
    /// with members.
    /// </summary>
    public sealed class LiveEventIdJsonConverter : StringJsonConverter<LiveEventId> { protected override LiveEventId MakeObject(string? value) => new(value); }
    /// <summary>
    /// Json.NET does not use the JSON converter for the keys of a dictionary but goes through the
    /// TypeConverter, so an id used as a key needs this second class.
    /// </summary>
    public sealed class LiveEventIdTypeConverter : StringTypeConverter<LiveEventId> { protected override LiveEventId MakeObject(string? value) => new(value); }
}

/// <summary>The id of a live event in the configuration.</summary>
[JsonConverter(typeof(LiveEventConfigIdJsonConverter)), TypeConverter(typeof(LiveEventConfigIdTypeConverter))]
public readonly record struct LiveEventConfigId : IStringConvertible
{
    /// <summary>
    /// Compared exactly, including case, when LiveEventsProgression looks up a configuration by
    /// this id. "Pass1" does not find "pass1".
    /// </summary>
    private readonly string? _value;

    /// <summary>
    /// An id made from null is still an id. A module without configuration is marked differently,
    /// by a null LiveEventConfigId?.
    /// </summary>
    public LiveEventConfigId(string? value) => _value = value;
    public string? GetStringValue() => _value;
    public override string ToString() => this.ToIdentifierText();

    public sealed class LiveEventConfigIdJsonConverter : StringJsonConverter<LiveEventConfigId> { protected override LiveEventConfigId MakeObject(string? value) => new(value); }
    public sealed class LiveEventConfigIdTypeConverter : StringTypeConverter<LiveEventConfigId> { protected override LiveEventConfigId MakeObject(string? value) => new(value); }
}

/// <summary>The id of a module of a live event.</summary>
[JsonConverter(typeof(LiveEventComponentUuidJsonConverter)), TypeConverter(typeof(LiveEventComponentUuidTypeConverter))]
public readonly record struct LiveEventComponentUuid : IStringConvertible
{
    /// <summary>
    /// Modules that came without an id share the null value and are equal by id, so a search by id
    /// then returns the first that fits.
    /// </summary>
    private readonly string? _value;

    public LiveEventComponentUuid(string? value) => _value = value;
    public string? GetStringValue() => _value;
    public override string ToString() => this.ToIdentifierText();

    public sealed class LiveEventComponentUuidJsonConverter : StringJsonConverter<LiveEventComponentUuid> { protected override LiveEventComponentUuid MakeObject(string? value) => new(value); }
    public sealed class LiveEventComponentUuidTypeConverter : StringTypeConverter<LiveEventComponentUuid> { protected override LiveEventComponentUuid MakeObject(string? value) => new(value); }
}

/// <summary>The id of a table of rewards by progress.</summary>
[JsonConverter(typeof(TieredProgressRewardConfigIdJsonConverter)), TypeConverter(typeof(TieredProgressRewardConfigIdTypeConverter))]
public readonly record struct TieredProgressRewardConfigId : IStringConvertible
{
    /// <summary>
    /// Being readonly, the id can't change while it serves as a key in a dictionary or a set.
    /// </summary>
    private readonly string? _value;

    public TieredProgressRewardConfigId(string? value) => _value = value;
    public string? GetStringValue() => _value;
    public override string ToString() => this.ToIdentifierText();

    public sealed class TieredProgressRewardConfigIdJsonConverter : StringJsonConverter<TieredProgressRewardConfigId> { protected override TieredProgressRewardConfigId MakeObject(string? value) => new(value); }
    public sealed class TieredProgressRewardConfigIdTypeConverter : StringTypeConverter<TieredProgressRewardConfigId> { protected override TieredProgressRewardConfigId MakeObject(string? value) => new(value); }
}

/// <summary>The id of a battle of a linear hero event.</summary>
[JsonConverter(typeof(LinearHeroEventEncounterIdJsonConverter)), TypeConverter(typeof(LinearHeroEventEncounterIdTypeConverter))]
public readonly record struct LinearHeroEventEncounterId : IStringConvertible
{
    /// <summary>
    /// Two ids with the same text are equal even if they were read separately, so no shared
    /// instance is needed.
    /// </summary>
    private readonly string? _value;

    public LinearHeroEventEncounterId(string? value) => _value = value;
    public string? GetStringValue() => _value;
    public override string ToString() => this.ToIdentifierText();

    public sealed class LinearHeroEventEncounterIdJsonConverter : StringJsonConverter<LinearHeroEventEncounterId> { protected override LinearHeroEventEncounterId MakeObject(string? value) => new(value); }
    public sealed class LinearHeroEventEncounterIdTypeConverter : StringTypeConverter<LinearHeroEventEncounterId> { protected override LinearHeroEventEncounterId MakeObject(string? value) => new(value); }
}
