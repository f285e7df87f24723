using System.Globalization;

namespace KalnCore;

public static class DateTimeExtension
{
    /// <summary>Whole milliseconds; the kind of <paramref name="time"/> is ignored.</summary>
    public static long ToMillisSince1970Long(this DateTime time) => (time - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond;
    public static string ToMillisSince1970(this DateTime time) => ToMillisSince1970Long(time).ToString(CultureInfo.InvariantCulture);
}

public static class DateTimeExtensions
{
    public static Timestamp<Milliseconds, TEnv> ToMillisecondTimestamp<TEnv>(this DateTime dateTime) where TEnv : IEnvironment =>
        new(dateTime.ToMillisSince1970Long());

    public static DateTime ToDateTime<TEnv>(this Timestamp<Milliseconds, TEnv> timestamp) where TEnv : IEnvironment =>
        timestamp.ToLong().ToDateTimeUtcFromUnixMs();

    public static Time<Milliseconds> ToTime(this TimeSpan timeSpan) => new(timeSpan.Ticks / TimeSpan.TicksPerMillisecond);
}

public static class LongExtensions
{
    public static DateTime ToDateTimeUtcFromUnixMs(this long millisecondsSince1970) =>
        DateTime.UnixEpoch.AddTicks(Math.Clamp(millisecondsSince1970, -62135596800000, 253402300799999) * TimeSpan.TicksPerMillisecond);

    public static DateTime? ToDateTimeUtcFromUnixMs(this long? millisecondsSince1970) => millisecondsSince1970?.ToDateTimeUtcFromUnixMs();
}

public static partial class StringExtension
{
    /// <summary>No value for a missing or empty text; an error for one that is no number.</summary>
    public static DateTime? ToDateTimeUtcFromUnixMs(this string? unixMillisString)
    {
        if (string.IsNullOrEmpty(unixMillisString)) return null;
        if (!double.TryParse(unixMillisString, NumberStyles.Float | NumberStyles.AllowThousands, CultureInfo.InvariantCulture, out var number)
            || !double.IsFinite(number))
            throw new ArgumentException($"Cannot parse \"{unixMillisString}\" as a number for DateTime conversion");
        return ((long)Math.Round(number, MidpointRounding.AwayFromZero)).ToDateTimeUtcFromUnixMs();
    }
}
