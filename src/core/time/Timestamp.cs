using Newtonsoft.Json;

namespace KalnCore;

/// <summary>Tells on whose clock a point in time was measured.</summary>
public interface IEnvironment;

public readonly struct Server : IEnvironment;

public readonly struct Client : IEnvironment;

/// <summary>A point in time: the count of <typeparamref name="TTime"/> since 1970-01-01 00:00:00 UTC on the clock <typeparamref name="TEnv"/>.</summary>
[JsonConverter(typeof(TimestampJsonConverter))]
public readonly struct Timestamp<TTime, TEnv>(Time<TTime> value) : ILongConvertible, IEquatable<Timestamp<TTime, TEnv>>
    where TTime : ITimeUnit where TEnv : IEnvironment
{
    private readonly Time<TTime> _value = value;

    public Timestamp(long value) : this(new Time<TTime>(value)) { }

    public long ToLong() => _value.ToLong();

    public static Timestamp<TTime, TEnv> operator +(Timestamp<TTime, TEnv> stamp, Time<TTime> time) => new(stamp._value + time);
    public static Time<TTime> operator -(Timestamp<TTime, TEnv> a, Timestamp<TTime, TEnv> b) => a._value - b._value;
    public static bool operator <(Timestamp<TTime, TEnv> a, Timestamp<TTime, TEnv> b) => a._value < b._value;
    public static bool operator >(Timestamp<TTime, TEnv> a, Timestamp<TTime, TEnv> b) => a._value > b._value;
    public static bool operator <=(Timestamp<TTime, TEnv> a, Timestamp<TTime, TEnv> b) => a._value <= b._value;
    public static bool operator >=(Timestamp<TTime, TEnv> a, Timestamp<TTime, TEnv> b) => a._value >= b._value;
    public static bool operator ==(Timestamp<TTime, TEnv> a, Timestamp<TTime, TEnv> b) => a._value == b._value;
    public static bool operator !=(Timestamp<TTime, TEnv> a, Timestamp<TTime, TEnv> b) => a._value != b._value;

    public bool Equals(Timestamp<TTime, TEnv> other) => _value == other._value;
    public override bool Equals(object? obj) => obj is Timestamp<TTime, TEnv> other && Equals(other);
    public override int GetHashCode() => _value.GetHashCode();
    public override string ToString() => $"[Timestamp:{_value}]";

    public long TotalSeconds() => _value.TotalSeconds();
    public long TotalMilliseconds() => _value.TotalMilliseconds();

    /// <summary>The current time of the source, on the clock of this stamp. The stamp's own value does not matter.</summary>
    public DateTime GetCurrentTimeUtcAsDateTime(ITimeSource source) => source.GetCurrentTimeUtcAsDateTime<TEnv>();
}

public interface ITimeSource
{
    Timestamp<Milliseconds, Server> GetServerTime();
    /// <summary>The client time for <see cref="Client"/>, the server time otherwise.</summary>
    DateTime GetCurrentTimeUtcAsDateTime<TEnv>() where TEnv : IEnvironment;
    DateTime GetServerTimeUtcAsDateTime();
    DateTime CurrentClientTimeUtc();
}
