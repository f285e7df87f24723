/*
 * Turns a TimeSpan into short text, either by its largest unit or as a list of days, hours and
 * minutes. CompactTime builds each piece.
 */
using System.Globalization;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Time
    {
        public static string DaysOrHoursOrMinutesOrLessThanMinuteTimeFormat(TimeSpan value) => Largest(value) ?? "<" + CompactTime(1, TimeStringUtil.TimeScale.Minutes);
        /// <summary>
        /// The enum name becomes part of the key, so Days reads UI/Time_Days. An undefined scale
        /// gives the bare number.
        /// </summary>
        public static string CompactTime(int value, TimeStringUtil.TimeScale timeScale) =>
            Enum.IsDefined(timeScale) ? HudTexts.Format($"UI/Time_{timeScale}", value) : value.ToString(CultureInfo.CurrentCulture);

        /// <summary>
        /// Null means less than one minute, and each caller supplies its own text for that. 26
        /// hours gives one day; the other two hours are dropped.
        /// </summary>
        private static string? Largest(TimeSpan value) => value switch
        {
            { Days: >= 1 } => CompactTime(value.Days, TimeStringUtil.TimeScale.Days),
            { Hours: >= 1 } => CompactTime(value.Hours, TimeStringUtil.TimeScale.Hours),
            { Minutes: >= 1 } => CompactTime(value.Minutes, TimeStringUtil.TimeScale.Minutes),
            _ => null,
        };

        /// <summary>
        /// Units that are zero are left out: 1 day and 5 minutes gives two parts.
        /// </summary>
        public static string DaysHoursMinutesFormat(TimeSpan value)
        {
            List<string> parts = [];
            if (value.Days >= 1) parts.Add(CompactTime(value.Days, TimeStringUtil.TimeScale.Days));
            if (value.Hours >= 1) parts.Add(CompactTime(value.Hours, TimeStringUtil.TimeScale.Hours));
            if (value.Minutes >= 1) parts.Add(CompactTime(value.Minutes, TimeStringUtil.TimeScale.Minutes));
            else if (value.TotalSeconds < 60) parts.Add(" " + CompactTime(1, TimeStringUtil.TimeScale.Minutes));
            return string.Join(' ', parts);
        }

        /// <summary>Writes the largest unit of a time. Seconds are rounded up.</summary>
        public static string DaysOrHoursOrMinutesOrSecondsFormat(TimeSpan value) =>
            Largest(value) ?? CompactTime(value.Seconds + (value.Milliseconds >= 1 ? 1 : 0), TimeStringUtil.TimeScale.Seconds);

        /// <summary>
        /// Adds the blank between the parts if neither is empty; two nulls give "".
        /// </summary>
        public static string FormatTime(string? time1, string? time2) => string.IsNullOrEmpty(time1) ? time2 ?? "" : string.IsNullOrEmpty(time2) ? time1 : $"{time1} {time2}";
    }
}
