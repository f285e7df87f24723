/*
 * Writes the texts of the Treasure Beach mode into labels. Tier and battle indexes come in counted
 * from 0 and get 1 added for keys and visible numbers.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class TreasureBeach
    {
        public static string TierTitleTerm(int tierIndex) => $"TreasureBeach/Tier_{tierIndex + 1}_Title";
        public static void BattleTitle(Localize label, int battleIndex) => label.Show("TreasureBeach/Battle_Title", ("INDEX", battleIndex + 1));
        /// <summary>
        /// The tier's title goes in as a term, not as finished text. Tier 0 and battle 2 give
        /// TreasureBeach/Tier_1_Title and INDEX 3.
        /// </summary>
        public static void BattleTitleLong(Localize label, int tierIndex, int battleIndex) =>
            label.Show("TreasureBeach/Battle_Title_Long", ("TIER_TITLE", TierTitleTerm(tierIndex)), ("INDEX", battleIndex + 1));
        public static void BattleSubtitle(Localize label, int amountOfTurns) =>
            label.Show("UI/Treasurebeach_BattleContainer_EncounterWaves", ("TURNS", amountOfTurns));
        public static void TreasureBeach_ProgressBar_Text(Localize label, int currentProgress, int maxProgress) =>
            label.Show("UI/TreasureBeach_ProgressBar_Text", ("CURRENT", currentProgress), ("MAX", maxProgress));

        /// <param name="tierIndex">The index of the tier, from 0.</param>
        public static void TierTitle(Localize label, int tierIndex) => label.Show($"TreasureBeach/Tier_{tierIndex + 1}_Title");

        public static void BattleEndScreenSubtitle(Localize label, TreasureBeachEndResult.TreasureBeachStatus status) => label.Show($"TreasureBeach/BattleEndScreen_Subtitle_{status}");

        /// <summary>
        /// With 1 turn left, or 0, the text for the last turn is shown; 2 is the lowest count that
        /// gets the other one.
        /// </summary>
        public static void TreasureBeachHud_Turns(Localize label, int turnsLeft) => label.Show(turnsLeft < 2 ? "UI/TreasureBeach_HUD_Last_Turn" : "UI/TreasureBeach_HUD_TurnsLeft");
    }
}
