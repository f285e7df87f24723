namespace KalnClient;

/// <summary>Writes the time that is left as a short text.</summary>
public static class TimeStringUtil
{
    public enum TimeScale { Days = 0, Hours = 1, Minutes = 2, Seconds = 3 }

    public static string GetDays(int days) => KalnLocalization.Time.CompactTime(days, TimeScale.Days);
    public static string GetHours(int hours) => KalnLocalization.Time.CompactTime(hours, TimeScale.Hours);
    public static string GetMinutes(int minutes) => KalnLocalization.Time.CompactTime(minutes, TimeScale.Minutes);
    public static string GetSeconds(int seconds) => KalnLocalization.Time.CompactTime(seconds, TimeScale.Seconds);

    /// <summary>The second largest unit of the time; empty below a minute.</summary>
    public static string GetSecondaryTimeLeft(TimeSpan timeSpan) =>
        timeSpan.Days >= 1 ? GetHours(timeSpan.Hours) : timeSpan.Hours >= 1 ? GetMinutes(timeSpan.Minutes) : timeSpan.Minutes >= 1 ? GetSeconds(timeSpan.Seconds) : "";

    /// <summary>The two largest units of the time. Below a minute it is one unit, rounded up to whole seconds.</summary>
    public static string GetPrimaryTimeLeft(TimeSpan timeSpan) => GetPrimaryTimeLeft(timeSpan, OneLineFormat);

    /// <param name="format">Joins both units. The second one may be null.</param>
    public static string GetPrimaryTimeLeft(TimeSpan timeSpan, Func<string, string?, string> format) => timeSpan switch
    {
        { Days: >= 1 } => format(GetDays(timeSpan.Days), GetHours(timeSpan.Hours)),
        { Hours: >= 1 } => format(GetHours(timeSpan.Hours), GetMinutes(timeSpan.Minutes)),
        { Minutes: < 1 } => format(GetSeconds(timeSpan.Seconds + (timeSpan.Milliseconds > 0 ? 1 : 0)), null),
        _ => format(GetMinutes(timeSpan.Minutes), GetSeconds(timeSpan.Seconds)),
    };

    public static string OneLineFormat(string first, string? second) => second == null ? first : $"{first} {second}";
}
