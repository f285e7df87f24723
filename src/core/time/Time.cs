/*
 * Carries a 64-bit count whose unit exists only as a type argument, so the compiler refuses to add
 * or compare counts of different units. Operators, equality and hashing work on the bare count.
 * Every conversion goes through ToTimeSpan, which multiplies the count by the factor that
 * TicksPerUnit picks for the unit.
 */
using Newtonsoft.Json;

namespace KalnCore;

public interface ITimeUnit;

public readonly struct Hours : ITimeUnit;

public readonly struct Minutes : ITimeUnit;

public readonly struct Seconds : ITimeUnit;

public readonly struct Milliseconds : ITimeUnit;

/// <summary>A duration counted in the unit <typeparamref name="T"/>.</summary>
[JsonConverter(typeof(TimeJsonConverter))]
public readonly struct Time<T>(long value) : ILongConvertible, IEquatable<Time<T>> where T : ITimeUnit
{
    private readonly long _value = value;

    public long ToLong() => _value;

    public static Time<T> operator +(Time<T> a, Time<T> b) => new(a._value + b._value);
    public static Time<T> operator -(Time<T> a, Time<T> b) => new(a._value - b._value);
    public static bool operator <(Time<T> a, Time<T> b) => a._value < b._value;
    public static bool operator >(Time<T> a, Time<T> b) => a._value > b._value;
    public static bool operator <=(Time<T> a, Time<T> b) => a._value <= b._value;
    public static bool operator >=(Time<T> a, Time<T> b) => a._value >= b._value;
    public static bool operator ==(Time<T> a, Time<T> b) => a._value == b._value;
    public static bool operator !=(Time<T> a, Time<T> b) => a._value != b._value;
    /// <summary>
    /// Being implicit, this can raise ToTimeSpan's overflow error wherever a Time is merely passed
    /// as a TimeSpan.
    /// </summary>
    public static implicit operator TimeSpan(Time<T> time) => time.ToTimeSpan();

    public bool Equals(Time<T> other) => _value == other._value;
    public override bool Equals(object? obj) => obj is Time<T> other && Equals(other);
    public override int GetHashCode() => _value.GetHashCode();
    public override string ToString() => $"[{typeof(T).Name}:{_value}]";

    /// <exception cref="OverflowException">The count is beyond the range of a time span.</exception>
    public TimeSpan ToTimeSpan() => new(checked(_value * TicksPerUnit));
    public long TotalMilliseconds() => ToTimeSpan().Ticks / TimeSpan.TicksPerMillisecond;
    /// <summary>
    /// Integer division drops the fraction towards zero: 1500 Milliseconds give 1, and -1500 give
    /// -1.
    /// </summary>
    public long TotalSeconds() => ToTimeSpan().Ticks / TimeSpan.TicksPerSecond;

    /// <summary>
    /// A unit without a branch of its own counts as milliseconds, so a new unit struct needs a
    /// branch here. Two Minutes become 2 * 600,000,000 ticks.
    /// </summary>
    private static long TicksPerUnit =>
        typeof(T) == typeof(Hours) ? TimeSpan.TicksPerHour
        : typeof(T) == typeof(Minutes) ? TimeSpan.TicksPerMinute
        : typeof(T) == typeof(Seconds) ? TimeSpan.TicksPerSecond
        : TimeSpan.TicksPerMillisecond;
}
