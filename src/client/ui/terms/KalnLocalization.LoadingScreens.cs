/*
 * Shows the quotes and names on loading screens, using terms built from the faction's or
 * location's id, which must therefore match the tables exactly.
 */
using Engine;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class LoadingScreens
    {
        public static void FactionQuote(Localize label, string factionId) => label.Show($"LoadingScreens/{factionId}_Quote");
        public static void LocationQuote(Localize label, string locationId) => label.Show($"LoadingScreens/{locationId}_Quote");
        public static void LocationName(Localize label, string locationId) => label.Show($"LoadingScreens/{locationId}_Name");
    }
}
