/*
 * Keeps level numbers apart from plain ints and zero-based indexes. Level's constructor refuses
 * numbers below 1, and the casts from int and the arithmetic go through it, so a locked level
 * arises only as the struct's default value. LevelJsonConverter stores the bare number and
 * rebuilds it through CreateValidOrLockedLevel, which keeps the same rule. UnitLevel, an enum
 * without named members, gets its index from an extension method.
 */
using System.Globalization;
using Newtonsoft.Json;

namespace KalnCore;

/// <summary>A level counted from 1; 0 stands for locked.</summary>
[JsonConverter(typeof(LevelJsonConverter))]
public readonly struct Level : IEquatable<Level>, IComparable<Level>
{
    private readonly int _val;

    public Level(int n)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(n, 1);
        _val = n;
    }

    public static Level CreateLocked() => default;

    /// <summary>
    /// Only 0 becomes locked; a negative number reaches the constructor and throws.
    /// </summary>
    public static Level CreateValidOrLockedLevel(int raw) => raw == 0 ? CreateLocked() : new(raw);

    public bool IsLocked => _val == 0;

    public int GetValue() => _val;

    public int ToZeroBasedIndex() => _val > 0 ? _val - 1 : throw new InvalidOperationException("A locked level has no index");

    public static explicit operator Level(int n) => new(n);
    public static explicit operator int(Level level) => level._val;

    public static Level operator ++(Level level) => new(level._val + 1);
    /// <summary>
    /// Locked counts as 0 here, so locked + 3 is level 3.
    /// </summary>
    public static Level operator +(Level level, int b) => new(level._val + b);
    /// <summary>
    /// A result below 1 throws: 5 - 2 is level 3, but 1 - 1 does not give a locked level.
    /// </summary>
    public static Level operator -(Level level, int b) => new(level._val - b);
    /// <summary>
    /// Locked sorts below every real level, since its value is 0.
    /// </summary>
    public static bool operator <(Level a, Level b) => a._val < b._val;
    public static bool operator >(Level a, Level b) => a._val > b._val;
    public static bool operator <=(Level a, Level b) => a._val <= b._val;
    public static bool operator >=(Level a, Level b) => a._val >= b._val;
    public static bool operator ==(Level a, Level b) => a._val == b._val;
    public static bool operator !=(Level a, Level b) => a._val != b._val;

    public bool Equals(Level other) => _val == other._val;
    public override bool Equals(object? other) => other is Level level && _val == level._val;
    public override int GetHashCode() => _val;
    public int CompareTo(Level other) => _val.CompareTo(other._val);
    public override string ToString() => _val.ToString(CultureInfo.InvariantCulture);
}

/// <summary>A level is a JSON integer, 0 when locked. Text that is no number reads as locked.</summary>
public class LevelJsonConverter : JsonConverter
{
    public override bool CanConvert(Type objectType) => objectType == typeof(Level) || objectType == typeof(Level?);

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer)
    {
        // A Level? with a value is boxed as a plain Level, so this branch serves both types.
        if (value is Level level) writer.WriteValue(level.GetValue());
        else writer.WriteNull();
    }

    public override object? ReadJson(JsonReader? reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        if (reader == null || reader.TokenType == JsonToken.Null) return objectType == typeof(Level) ? Level.CreateLocked() : null;
        string? text = Convert.ToString(reader.Value, CultureInfo.InvariantCulture);
        // Quoted digits such as "12" read as level 12 and 2.5 as locked, while -3 parses and then
        // throws in the constructor.
        return int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out int raw)
            ? Level.CreateValidOrLockedLevel(raw)
            : Level.CreateLocked();
    }
}

/// <summary>The level of a unit; its value is the number.</summary>
public enum UnitLevel;

public static class UnitLevelExtensions
{
    /// <summary>
    /// Level 1 gives index 0; 0 and negative values throw.
    /// </summary>
    public static int ToZeroBasedIndex(this UnitLevel level) =>
        level > 0 ? (int)level - 1 : throw new InvalidOperationException("A unit without a level has no index");
}
