/*
 * Finds a league's name under its id, either as translated text or directly on a label.
 */
using Engine;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class PvP
    {
        public static string? GetLeagueName(string? leagueId) => Translate($"PvP/Title_{leagueId}");
        public static void LeagueName(Localize label, string leagueId) => label.Show($"PvP/Title_{leagueId}");
    }
}
