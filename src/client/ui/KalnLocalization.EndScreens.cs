/*
 * Supplies the texts for the end of a battle: unit names, PvP rating and position, guild war power
 * and score, treasure beach results and two tooltips. Most methods choose a term, by a sign, a
 * threshold or a flag, and show it on the label they are given with its parameters. A few return a
 * string instead, for callers that place it themselves. Indexes that count from 0 are raised by
 * one before a player sees them.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// Texts of what a battle brought
public static partial class KalnLocalization
{
    public static partial class Units
    {
        /// <summary>
        /// The unit id is converted before it becomes part of the key, so the key need not contain
        /// the id that was passed in.
        /// </summary>
        public static string LongNameTerm(string unitId) => $"Units/{UnitNamingConventions.GetUnitIdForUniverse(unitId)}_Name";
        public static void UnitLongName(Localize label, string unitId) => label.Show(LongNameTerm(unitId));
    }

    public static partial class Ui
    {
        public static string ForcedRewardAmountTranslation(int amount) => HudTexts.Get("UI/ForcedRewardAmount", ("REWARD_AMOUNT", $"{amount}"));
        /// <summary>
        /// More than two stars offer to play again; 0 to 2 offer a retry.
        /// </summary>
        public static void BattleEndScreen_RetryButton(Localize label, int starsEarned) =>
            label.Show(starsEarned > 2 ? "UI/BattleEndScreen_PlayAgain" : "UI/BattleEndScreen_Retry");

        /// <summary>
        /// The sign picks the text, with zero having a neutral one. The number keeps its sign, so a
        /// loss of 12 arrives as RATING -12.
        /// </summary>
        public static void BattleEndScreen_Pvp_RatingChange(Localize label, int ratingChange) => label.Show(
            ratingChange > 0 ? "UI/Pvp_RatingChangeOnVictory" : ratingChange < 0 ? "UI/Pvp_RatingChangeOnDefeat" : "UI/BattleEndScreen_Pvp_RatingChange_Neutral",
            ("RATING", ratingChange));

        /// <param name="position">Counted from 0.</param>
        public static void BattleEndScreen_Pvp_NewPosition(Localize label, int position) => label.Show("UI/BattleEndScreen_Pvp_NewPosition", ("POSITION", position + 1));
        public static void BattleEndScreen_Pvp_NewPositionTitle(Localize label) => label.Show("UI/BattleEndScreen_Pvp_NewPositionTitle");
        public static void BattleEndScreen_Pvp_PositionTitle(Localize label) => label.Show("UI/BattleEndScreen_Pvp_PositionTitle");
    }

    public static partial class GuildWars
    {
        /// <summary>None names a place that nobody has taken.</summary>
        public static string PlayerName(string? name) => name ?? HudTexts.Get("UI/GuildWars_Attack_Player_Unoccupied");

        /// <summary>
        /// Unchanged power is shown as a bare number without a term. Otherwise the new value and
        /// the signed difference go in: 80 after 100 gives AMOUNT 80 and AMOUNT_CHANGED -20.
        /// </summary>
        public static void BattleEndScreen_PowerChanged(Localize label, int power, int previousPower)
        {
            if (power == previousPower) label.SetRawText(power);
            else label.Show("UI/GuildWars_BES_PowerChanged", ("AMOUNT", power), ("AMOUNT_CHANGED", power - previousPower));
        }

        /// <param name="slotIndex">From 0.</param>
        public static void BattleEndScreen_EnemySlotIndex(Localize label, int slotIndex) => label.Show("UI/GuildWars_BES_EnemyLineup", ("AMOUNT", slotIndex + 1));
        /// <summary>
        /// With a taken zone only the wording changes; the score is passed on as it is and nothing
        /// is added to it here.
        /// </summary>
        public static void BattleEndScreen_ScoreAmountText(Localize label, int score, bool isZoneTaken = false) => label.Show(isZoneTaken ? "UI/GuildWars_BES_ScoreAmountWithZone" : "UI/GuildWars_BES_ScoreAmount", ("AMOUNT", score));
        /// <summary>
        /// Expects the percentage itself, such as 15, and not a fraction, as an int is put into the
        /// text unchanged.
        /// </summary>
        public static void AttemptsDebuffDescription(Localize label, int hpReductionPercentage) => label.Show("UI/GuildWars_AttemptsDebuff_Description", ("AMOUNT", hpReductionPercentage));
        public static void AttemptsDebuffInfo(Localize label, int attempts) => label.Show("UI/GuildWars_AttemptsDebuff_Info", ("AMOUNT", attempts));
        public static void BattleEndScreen_RewardAmountText(Localize label, int amount) => label.Show("UI/GuildWars_BES_RewardAmount", ("AMOUNT", amount));
    }

    public static partial class TreasureBeach
    {
        /// <param name="tierIndex">From 0.</param>
        public static void TierTitle(Localize label, int tierIndex) => label.Show($"TreasureBeach/Tier_{tierIndex + 1}_Title");
        /// <summary>
        /// The name of the status is part of the key, so renaming or adding an enum member needs a
        /// matching term.
        /// </summary>
        public static void BattleEndScreenSubtitle(Localize label, TreasureBeachEndResult.TreasureBeachStatus status) => label.Show($"TreasureBeach/BattleEndScreen_Subtitle_{status}");
    }

    public static partial class Tooltips
    {
        /// <summary>
        /// Fills both parts of a tooltip, title and description, which are separate labels with
        /// separate terms.
        /// </summary>
        public static void Waves_Description(Localize title, Localize description)
        {
            title.Show("UI/GameMode_Screen_Waves_Title");
            description.Show("UI/WavesGameMode_Description");
        }

        /// <summary>
        /// Only the description takes the number of rounds; the title has no parameters.
        /// </summary>
        public static void LightningVictory(Localize title, Localize description, int rounds)
        {
            title.Show("UI/BattlePreviewPopup_LightningVictory_TooltipTitle");
            description.Show("UI/BattlePreviewPopup_LightningVictory_TooltipDescription", ("ROUNDS", rounds));
        }
    }
}
