/*
 * Shows a post's date from the day number and the term that Date gives for the month.
 */
using Engine;

namespace KalnClient;

public static partial class KalnLocalization
{
    /// <summary>Texts of the news page.</summary>
    public static class DoduvAdo
    {
        public static void Post_Date(Localize label, DateTime date) => label.Show("UI/DoduvAdoScreen_Post_Date", ("DAY", date.Day), ("MONTH", Date.ShortMonthNameTerm(date.Month)));
    }
}
