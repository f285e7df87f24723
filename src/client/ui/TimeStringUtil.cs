namespace KalnClient;

/// <summary>Short texts for times that are left.</summary>
public static class TimeStringUtil
{
    public enum TimeScale { Days = 0, Hours = 1, Minutes = 2, Seconds = 3 }

    public static string GetDays(int days) => KalnLocalization.Time.CompactTime(days, TimeScale.Days);
    public static string GetHours(int hours) => KalnLocalization.Time.CompactTime(hours, TimeScale.Hours);
    public static string GetMinutes(int minutes) => KalnLocalization.Time.CompactTime(minutes, TimeScale.Minutes);
    public static string GetSeconds(int seconds) => KalnLocalization.Time.CompactTime(seconds, TimeScale.Seconds);

    /// <summary>The unit below the largest; empty below a minute.</summary>
    public static string GetSecondaryTimeLeft(TimeSpan timeSpan) =>
        timeSpan.Days >= 1 ? GetHours(timeSpan.Hours) : timeSpan.Hours >= 1 ? GetMinutes(timeSpan.Minutes) : timeSpan.Minutes >= 1 ? GetSeconds(timeSpan.Seconds) : "";

    /// <summary>The two largest units; below a minute one, in which a begun second counts.</summary>
    public static string GetPrimaryTimeLeft(TimeSpan timeSpan) => GetPrimaryTimeLeft(timeSpan, OneLineFormat);

    /// <param name="format">Joins both; there may be no second one.</param>
    public static string GetPrimaryTimeLeft(TimeSpan timeSpan, Func<string, string?, string> format) => timeSpan switch
    {
        { Days: >= 1 } => format(GetDays(timeSpan.Days), GetHours(timeSpan.Hours)),
        { Hours: >= 1 } => format(GetHours(timeSpan.Hours), GetMinutes(timeSpan.Minutes)),
        { Minutes: < 1 } => format(GetSeconds(timeSpan.Seconds + (timeSpan.Milliseconds > 0 ? 1 : 0)), null),
        _ => format(GetMinutes(timeSpan.Minutes), GetSeconds(timeSpan.Seconds)),
    };

    public static string OneLineFormat(string first, string? second) => second == null ? first : $"{first} {second}";
}
