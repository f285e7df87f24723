/*
 * Supplies the texts of the survival mode: scores, waves, milestones, boosts and reinforcements.
 * Most methods pair a term with its parameters, and methods that take a wave index add one to it
 * for display. Names resolves each statistic to finished text through HudTexts and joins the
 * results with commas, so StatBoost passes plain text for STATS rather than a term, and an empty
 * list gives an empty text. StatBoost serves both the main screen's banner and the reward tooltip
 * in Tooltips.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Survival
    {
        /// <summary>Writes what points were given for. Enemies that have fled count as defeated.</summary>
        public static void ScoreEvent(Localize label, ScoreEventType scoreEventType, int amount) =>
            label.Show($"UI/Survival_Score_Trigger_{(scoreEventType == ScoreEventType.Flee ? ScoreEventType.Kill : scoreEventType)}", ("AMOUNT", amount));
        /// <summary>
        /// Without a highscore a dash takes the place of the number. A highscore of 0 is not null
        /// and is written as 0.
        /// </summary>
        public static void CurrentHighscore(Localize label, int? currentHighScore) =>
            label.Show("UI/Survival_BPP_Highscore_Label", ("AMOUNT", currentHighScore is { } score ? score : "- "));
        public static void Draft_CTA(Localize label) => label.Show("UI/Survival_Draft_CTA");
        public static void StatBoost_NotActive(Localize label) => label.Show("UI/Survival_MainScreen_Label_Banner_NotActive");
        public static void TooltipDailyPayoutDescription(Localize label) => label.Show("UI/Survival_MainScreen_Tooltip_DailyPayout_Description");
        /// <summary>
        /// The parameter is spelled shieldPct, unlike the capital names elsewhere, because the term
        /// belongs to the ability texts. The spelling is part of the contract with that term.
        /// </summary>
        public static void Tooltip_ReinforcementShield_Description(Localize label, int shieldPct) =>
            label.Show("Abilities/PowerUp_ReinforcementShield_CurrentLevelDescription", ("shieldPct", shieldPct));
        /// <summary>
        /// Gives the number of shields, whereas the description above gives the strength in
        /// percent.
        /// </summary>
        public static void Tooltip_ReinforcementShield_Info(Localize label, int shields) =>
            label.Show("Abilities/PowerUp_ReinforcementShield_CurrentAmountInfo", ("AMOUNT", shields));
        /// <summary>
        /// Passes the rarity as a term key for its coloured name, not as finished text.
        /// </summary>
        public static void RarityUp_Name(Localize label, Rarity rarity) =>
            label.Show("UI/Survival_RarityUp_Name", ("RARITY", Ui.ColouredRarityNameTerm(rarity)));
        public static void ReinforcementPoint_Amount(Localize label, int amount) => label.Show("UI/Survival_ReinforcementPoint_Amount", ("AMOUNT", amount));
        public static void HUD_InfoPanel_Queue_Wave(Localize label, int points) => label.Show("UI/Survival_HUD_InfoPanel_Queue_Wave", ("POINTS", points));
        public static void HUD_NextWave_AtRest(Localize label, int points) => label.Show("UI/Survival_HUD_NextWave_AtRest", ("POINTS", points));
        /// <summary>
        /// Wave indexes start at 0 and players count from 1, so index 0 is shown as wave 1 and
        /// index 9 as wave 10.
        /// </summary>
        public static void WaveTitle(Localize label, int waveIndex) => label.Show("UI/Survival_Wave_Info", ("WAVE", waveIndex + 1));
        /// <summary>
        /// Takes an index like WaveTitle and adds one in the same way, so the condition names the
        /// wave by the number in its title. Callers must not add one themselves.
        /// </summary>
        public static void Milestone_Condition(Localize label, int waveIndex) => label.Show("UI/Survival_Wave_Milestone_Condition", ("WAVE", waveIndex + 1));
        /// <summary>
        /// Also takes an index that starts at 0; only the term differs from the ordinary milestone.
        /// </summary>
        public static void Milestone_RarityUp_Condition(Localize label, int waveIndex) =>
            label.Show("UI/Survival_Wave_Milestone_RarityUp_Condition", ("WAVE", waveIndex + 1));
        /// <summary>
        /// Both values are counts and are shown as they are, without the added one that wave
        /// indexes get.
        /// </summary>
        public static void Milestone_RarityUp_Condition_Count(Localize label, int enemiesKilled, int totalMaxEnemies) =>
            label.Show("UI/Survival_Wave_Milestone_RarityUp_Condition_Counter", ("AMOUNT_CURRENT", enemiesKilled), ("AMOUNT_NEEDED", totalMaxEnemies));
        public static void WaveInfoScore(Localize label, int score) => label.Show("UI/Survival_Wave_Info_Score", ("AMOUNT", score));
        public static void Highscore_Amount(Localize label, int highScore) => label.Show("UI/Survival_Highscore_Amount", ("AMOUNT", highScore));
        /// <summary>
        /// Returns only the key. The medal tooltip passes it on as the value of a parameter.
        /// </summary>
        public static string MedalTerm(Medal medal) => $"UnitDetails/ColouredMedalName_{medal}";

        /// <summary>
        /// The type of the last argument selects the overload: a Rarity describes a rarity
        /// milestone, a Medal a medal milestone. This one uses the plain rarity name, while
        /// RarityUp_Name uses the coloured one.
        /// </summary>
        public static void Tooltip_BattleEndScreen_Milestone_LootSource(Localize title, Localize description, Rarity rarity)
        {
            title.Show("UI/Survival_BPP_Milestone_Header_Generic");
            description.Show("UI/Survival_BPP_Milestone_Title_RarityUp", ("RARITY", Ui.RarityNameTerm(rarity)));
        }

        /// <summary>
        /// Has the same general header as the rarity overload; only the description tells the two
        /// kinds of milestone apart.
        /// </summary>
        public static void Tooltip_BattleEndScreen_Milestone_LootSource(Localize title, Localize description, Medal medal)
        {
            title.Show("UI/Survival_BPP_Milestone_Header_Generic");
            description.Show("UI/Survival_BPP_Milestone_Title_Medal", ("MEDAL", MedalTerm(medal)));
        }

        /// <summary>The names of the statistics that boosts raise.</summary>
        public static string Names(IEnumerable<ItemStat> stats) => string.Join(", ", stats.Select(stat => HudTexts.Get(Stats.StatsNameTerm(stat))));

        /// <param name="forReward">Whether the text describes a single boost as a reward, instead of the sum of all boosts.</param>
        public static void StatBoost(Localize label, int totalPctIncrease, IEnumerable<ItemStat> stats, bool forReward) =>
            label.Show(forReward ? "UI/SurvivalBoost_Stat_Reward_Description" : "UI/Survival_MainScreen_Label_Banner", ("AMOUNT", totalPctIncrease), ("STATS", Names(stats)));
        public static void HUD_InfoPanel_Queue_Wave_Flyout_NoWaves(Localize label) => label.Show("UI/Survival_HUD_InfoPanel_Queue_Wave_Flyout_NoWaves");
        public static void HUD_InfoPanel_Queue_Wave_Flyout_Choosing(Localize label) => label.Show("UI/Survival_HUD_InfoPanel_Queue_Wave_Flyout_Choosing");
        public static void HUD_InfoPanel_Queue_Wave_Flyout_NextTurn(Localize label) => label.Show("UI/Survival_HUD_InfoPanel_Queue_Wave_Flyout_NextTurn");
        /// <summary>
        /// Uses the ability's own name as the title, in line with the description and info texts,
        /// which come from the same group of ability terms.
        /// </summary>
        public static void Tooltip_ReinforcementShield_Title(Localize label) => label.Show("Abilities/PowerUp_ReinforcementShield_Name");
        public static void Tooltip_Title_WaveReward(Localize label) => label.Show("UI/Survival_Tooltip_Title_WaveReward");
        public static void Tooltip_Description_WaveReward(Localize label) => label.Show("UI/Survival_Tooltip_Description_WaveReward");
        public static void ReinforcementPoint_Name(Localize label) => label.Show("UI/Survival_ReinforcementPoint_Name");
        public static void ReinforcementPoint_Description(Localize label) => label.Show("UI/Survival_ReinforcementPoint_Description");

        /// <summary>
        /// Expects the number of finished waves, not the index of the current one: 3 of 5 is passed
        /// as 3 and 5, and nothing is added.
        /// </summary>
        public static void Milestone_Condition_Count(Localize label, int wavesFinished, int wavesToFinish) =>
            label.Show("UI/Survival_Wave_Milestone_Condition_Counter", ("AMOUNT_CURRENT", wavesFinished), ("AMOUNT_NEEDED", wavesToFinish));
    }
}
