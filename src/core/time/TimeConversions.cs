/*
 * Converts between dates, time spans, time stamps and millisecond counts since 1970, and makes the
 * texts of clock displays. The way back to a date ends in the ToDateTimeUtcFromUnixMs that takes a
 * plain long, so the nullable, text, day and time stamp forms share its limits. Clock texts take
 * another path: the formatter asks TimeString for each part, which mostly answers from tables
 * filled once.
 */
using System.Globalization;

namespace KalnCore;

public static class DateTimeExtension
{
    /// <summary>Whole milliseconds; the kind of <paramref name="time"/> is ignored.</summary>
    public static long ToMillisSince1970Long(this DateTime time) => (time - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond;
    /// <summary>
    /// Division cuts towards zero, also before 1970: one and a half seconds before the epoch give
    /// -1, not -2.
    /// </summary>
    public static long ToSecondsSince1970Long(this DateTime time) => (time - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerSecond;
    public static string ToMillisSince1970(this DateTime time) => ToMillisSince1970Long(time).ToString(CultureInfo.InvariantCulture);
}

public static class DateTimeExtensions
{
    public static Timestamp<Milliseconds, TEnv> ToMillisecondTimestamp<TEnv>(this DateTime dateTime) where TEnv : IEnvironment =>
        new(dateTime.ToMillisSince1970Long());

    public static DateTime ToDateTime<TEnv>(this Timestamp<Milliseconds, TEnv> timestamp) where TEnv : IEnvironment =>
        timestamp.ToLong().ToDateTimeUtcFromUnixMs();

    public static Time<Milliseconds> ToTime(this TimeSpan timeSpan) => new(timeSpan.Ticks / TimeSpan.TicksPerMillisecond);

    /// <summary>The same calendar day at midnight, of unspecified kind.</summary>
    public static DateTime ToDateWithoutTime(this DateTime dateTime) => new(dateTime.Year, dateTime.Month, dateTime.Day);
}

public static class LongExtensions
{
    /// <summary>
    /// The limits are the first and last whole millisecond that a DateTime can hold. Clamping comes
    /// before the multiplication, so neither the product nor AddTicks can overflow; a count beyond
    /// a limit yields the limit itself.
    /// </summary>
    public static DateTime ToDateTimeUtcFromUnixMs(this long millisecondsSince1970) =>
        DateTime.UnixEpoch.AddTicks(Math.Clamp(millisecondsSince1970, -62135596800000, 253402300799999) * TimeSpan.TicksPerMillisecond);

    public static DateTime? ToDateTimeUtcFromUnixMs(this long? millisecondsSince1970) => millisecondsSince1970?.ToDateTimeUtcFromUnixMs();

    /// <summary>The UTC calendar day.</summary>
    public static DateTime GetDay(this long millisecondsSince1970) => millisecondsSince1970.ToDateTimeUtcFromUnixMs().ToDateWithoutTime();
}

public static partial class StringExtension
{
    /// <summary>No value for a missing or empty text; an error for one that is no number.</summary>
    public static DateTime? ToDateTimeUtcFromUnixMs(this string? unixMillisString)
    {
        if (string.IsNullOrEmpty(unixMillisString)) return null;
        // Reading a double lets "1.5e3" and "1,000" through as well. NaN and infinity do parse, so
        // they need their own test before the cast to long. A text of blanks is not empty and ends
        // in the error.
        if (!double.TryParse(unixMillisString, NumberStyles.Float | NumberStyles.AllowThousands, CultureInfo.InvariantCulture, out var number)
            || !double.IsFinite(number))
            throw new ArgumentException($"Cannot parse \"{unixMillisString}\" as a number for DateTime conversion");
        // Halves go away from zero: "2.5" gives 3, where the default rounding would give 2.
        return ((long)Math.Round(number, MidpointRounding.AwayFromZero)).ToDateTimeUtcFromUnixMs();
    }
}

/// <summary>Number texts of clock displays, made once.</summary>
public static class TimeString
{
    /// <summary>
    /// Holds 0 to 60, the same bound that GetCachedStringValue tests before it indexes; change both
    /// together.
    /// </summary>
    private static readonly string[] _cache = Make(61, "00");
    private static readonly string[] _cacheNoLeadingZero = Make(10, "0");

    public static string GetCachedStringValue(int fromInt, bool leadingZero)
    {
        // The two forms differ only below 10: 7 gives "7" here and "07" from the other table.
        // Numbers outside 0 to 60 are formatted on each call without padding.
        if (!leadingZero && fromInt is >= 0 and < 10) return _cacheNoLeadingZero[fromInt];
        return fromInt is >= 0 and <= 60 ? _cache[fromInt] : fromInt.ToString(CultureInfo.InvariantCulture);
    }

    private static string[] Make(int count, string format)
    {
        var texts = new string[count];
        for (var i = 0; i < count; i++) texts[i] = i.ToString(format, CultureInfo.InvariantCulture);
        return texts;
    }
}

public static class TimeSpanExtensions
{
    /// <summary>"01:02:05". Whole days are not shown.</summary>
    public static string FastHourMinuteSecondFormat(this TimeSpan value) => string.Concat(
        [Part(value.Hours), ":", Part(value.Minutes), ":", Part(value.Seconds)]);

    private static string Part(int number) => TimeString.GetCachedStringValue(number, true);
}
