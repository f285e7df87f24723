using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The index of a tier in a guild-boss season.</summary>
[JsonConverter(typeof(TierIndexJsonConverter))]
public readonly record struct TierIndex
{
    private readonly int _value;

    public TierIndex(int value) => _value = value;
    public int GetIntValue() => _value;
    public override string ToString() => $"[TierIndex:{_value}]";

    public sealed class TierIndexJsonConverter() : NumberJsonConverter<TierIndex>("tier index", value => new(value), index => index._value);
}

/// <summary>The index of a set in a tier.</summary>
[JsonConverter(typeof(SetIndexJsonConverter))]
public readonly record struct SetIndex
{
    private readonly int _value;

    public SetIndex(int value) => _value = value;
    public int GetIntValue() => _value;
    public override string ToString() => $"[SetIndex:{_value}]";

    public sealed class SetIndexJsonConverter() : NumberJsonConverter<SetIndex>("set index", value => new(value), index => index._value);
}

/// <summary>The index of an encounter in a set; the boss comes first.</summary>
[JsonConverter(typeof(EncounterIndexJsonConverter))]
public readonly record struct EncounterIndex
{
    private readonly int _value;

    public EncounterIndex(int value) => _value = value;
    public int GetIntValue() => _value;
    public override string ToString() => $"[EncounterIndex:{_value}]";

    public sealed class EncounterIndexJsonConverter() : NumberJsonConverter<EncounterIndex>("encounter index", value => new(value), index => index._value);
}
