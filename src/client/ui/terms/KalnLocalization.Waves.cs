/*
 * Supplies the texts of the waves mode, from tier and battle titles to the round details of the
 * battle preview. Methods ending in Term compose a key from a number, and the label methods pass
 * such keys or plain numbers on as parameters. Tier, battle and wave indices count from zero and
 * are raised by one here, whereas rounds, turns and amounts go in as they are given.
 */
using Engine;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Waves
    {
        public static void Battle_WaveUnitDeployment_Title(Localize label) => label.Show("UI/Battle_WaveUnitDeployment_Title");
        public static void BattlePreviewPopup_RoundInfo_DefeatedWave(Localize label) => label.Show("UI/WavesGameMode_BattlePreviewPopup_RoundInfo_DefeatedWave");
        public static void BattlePreviewPopup_RoundInfo_OngoingWave(Localize label) => label.Show("UI/WavesGameMode_BattlePreviewPopup_RoundInfo_OngoingWave");
        public static void TierTitle(Localize label, int tierIndex) => label.Show(TierTitleTerm(tierIndex));
        /// <summary>
        /// Index 0 gives "Waves/Tier_1_Title", so callers must not add one themselves.
        /// </summary>
        public static string TierTitleTerm(int tierIndex) => $"Waves/Tier_{tierIndex + 1}_Title";
        public static void BattleTitle(Localize label, int battleIndex) => label.Show(BattleTitleTerm(battleIndex));
        public static string BattleTitleTerm(int battleIndex) => $"Waves/Battle_{battleIndex + 1}_Title";
        /// <summary>
        /// Both titles are passed as terms inside a third text, which decides their order. Tier
        /// index 0 and battle index 2 give "Waves/Tier_1_Title" and "Waves/Battle_3_Title".
        /// </summary>
        public static void BattleTitleLong(Localize label, int tierIndex, int battleIndex) =>
            label.Show("Waves/Battle_Title_Long", ("TIER_TITLE", TierTitleTerm(tierIndex)), ("BATTLE_TITLE", BattleTitleTerm(battleIndex)));
        public static void BattleSubtitle(Localize label, int amountOfWaves, int points) => label.Show("UI/WavesGameMode_WavesAmount", ("WAVES", amountOfWaves), ("POINTS", points));
        public static void WaveTitle(Localize label, int waveIndex) => label.Show("UI/WavesGameMode_Wave", ("INDEX", waveIndex + 1));
        /// <summary>
        /// Unlike the index in WaveTitle, the round is shown unchanged, so it must already count
        /// the way players see it.
        /// </summary>
        public static void BattlePreviewPopup_RoundInfo(Localize label, int round) =>
            label.Show("UI/WavesGameMode_BattlePreviewPopup_RoundInfo", ("ROUND", round));
        public static void BattlePreviewPopup_NotEnoughUnits_Title(Localize label, string grandAllianceId) =>
            label.Show("UI/WavesGameMode_BattlePreviewPopup_NotEnoughUnits_Title", ("GRAND_ALLIANCE", Units.GrandAllianceNameTerm(grandAllianceId)));
        public static void WaveTurnInfo(Localize label, int turnsLeft) => label.Show("UI/WavesGameMode_Hud_WaveSpawnInfo", ("AMOUNT", turnsLeft));

        /// <summary>
        /// Shows the distance in rounds, not the round itself: wave round 5 at enemy round 3 gives
        /// 2. The difference is not clamped, so a wave that is not in the future would give zero or
        /// a negative number.
        /// </summary>
        public static void BattlePreviewPopup_RoundInfo_FutureWave(Localize label, int waveRound, int currentEnemyRound) =>
            label.Show("UI/WavesGameMode_BattlePreviewPopup_RoundInfo_FutureWave", ("AMOUNT", waveRound - currentEnemyRound));

        /// <param name="minPower">The power that heroes need; null when all may fight.</param>
        public static void BattlePreviewPopup_NotEnoughUnits_Description(Localize label, int minUnitAmount, int availableUnitAmount, int? minPower, string grandAllianceId) => label.Show(
            minPower == null ? "UI/WavesGameMode_BattlePreviewPopup_NotEnoughUnits_NoPower_Description" : "UI/WavesGameMode_BattlePreviewPopup_NotEnoughUnits_Description",
            ("MIN_AMOUNT", minUnitAmount), ("AVAILABLE_AMOUNT", availableUnitAmount), ("MIN_POWER", minPower), ("GRAND_ALLIANCE", Units.GrandAllianceNameTerm(grandAllianceId)));
    }
}
