/*
 * Builds the term of a month's short name: 3 gives "UI/Month_3_short".
 */
namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Date
    {
        public static string ShortMonthNameTerm(int monthNumber) => $"UI/Month_{monthNumber}_short";
    }
}
