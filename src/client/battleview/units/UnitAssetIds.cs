/*
 * Wraps asset names in two separate types, so that the compiler refuses a unit's name where the
 * name for its stage is expected. IDs of the same type are equal if their strings are. The nested
 * converters supply MakeObject, which turns a string back into the ID.
 */
using System.ComponentModel;
using KalnCore;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>The name of a unit's assets.</summary>
[JsonConverter(typeof(CustomJsonConverter)), TypeConverter(typeof(CustomTypeConverter))]
public readonly record struct UnitAssetId(string? _value) : IStringConvertible
{
    public string? GetStringValue() => _value;
    /// <summary>
    /// An ID without a value gives an empty text here but null from GetStringValue. It doesn't
    /// equal an ID made from "".
    /// </summary>
    public override string ToString() => _value ?? "";

    public sealed class CustomJsonConverter : StringJsonConverter<UnitAssetId>
    {
        protected override UnitAssetId MakeObject(string? value) => new(value);
    }

    public sealed class CustomTypeConverter : StringTypeConverter<UnitAssetId>
    {
        protected override UnitAssetId MakeObject(string? value) => new(value);
    }
}

/// <summary>The name of a unit's assets for its stage.</summary>
[JsonConverter(typeof(CustomJsonConverter)), TypeConverter(typeof(CustomTypeConverter))]
public readonly record struct UnitStageAssetId(string? _value) : IStringConvertible
{
    public string? GetStringValue() => _value;
    public override string ToString() => _value ?? "";

    public sealed class CustomJsonConverter : StringJsonConverter<UnitStageAssetId>
    {
        protected override UnitStageAssetId MakeObject(string? value) => new(value);
    }

    public sealed class CustomTypeConverter : StringTypeConverter<UnitStageAssetId>
    {
        protected override UnitStageAssetId MakeObject(string? value) => new(value);
    }
}
