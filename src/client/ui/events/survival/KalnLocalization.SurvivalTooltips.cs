/*
 * Builds the texts and tooltips that tell what the waves of a survival battle are worth, out of
 * wave states, score breakdowns and reward data. Each tooltip method starts a set of rows, adds to
 * it in the order in which they are read, and returns it for the caller to show. Most texts are
 * callbacks that get their label later, so the helpers Each, Sum and Cleared return actions and
 * not strings, and Pair puts two of them side by side.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// What the waves of a survival battle are worth
public static partial class KalnLocalization
{
    public static partial class Survival
    {
        /// <summary>What boosts make better.</summary>
        public static string Names(IEnumerable<ItemStat> stats) => string.Join(", ", stats.Select(stat => HudTexts.Get(Stats.StatsNameTerm(stat))));
        /// <summary>
        /// Fills the two places of the banner text: a rise of 20 for two stats passes "20" and both
        /// names joined with a comma. No percent sign is added here.
        /// </summary>
        public static string StatBoost(int totalPctIncrease, IEnumerable<ItemStat> stats) => HudTexts.Get("UI/Survival_MainScreen_Label_Banner", ("AMOUNT", $"{totalPctIncrease}"), ("STATS", Names(stats)));
    }

    public static partial class Tooltips
    {
        /// <summary>
        /// Beginnings of terms. The rest is added where a text is shown, so a search for a whole
        /// term does not find its use here.
        /// </summary>
        private const string Score = "UI/Survival_Tooltip_Description_ScoreBreakdown_", Milestone = "UI/Survival_BPP_Milestone_";

        /// <summary>Damage stands a little to the right, under the enemy it was done to.</summary>
        private static readonly Vector2 _indented = new(0.1f, 1);

        /// <summary>What a unit that joins the player's side does, or what the higher rarity means.</summary>
        public static void SurvivalIngameRewardTitle(Localize title, Localize description, SurvivalBattleRewardWidget.ViewData viewData, IUnitProgression unitProgression)
        {
            // A rarity goes first: when it is set, the unit is not looked at.
            if (viewData.RarityUp is { } rarity)
            {
                Survival.RarityUp_Name(title, rarity);
                description.Show("UI/Survival_RarityUp_Description");
                return;
            }
            // Only the first passive ability is explained. Without a unit id, a known unit or such
            // an ability, both labels stay as they are.
            if (viewData.PowerUpId is not { } unitId || unitProgression.GetNpcUnit(unitId) is not { } unit || unit.GetPassiveAbilities() is not [{ Id: { } ability }, ..]) return;
            // The wave's rarity gives the unit's highest progression level, and that gives the
            // highest ability level to describe. Without a rarity the default state is passed on.
            var level = viewData.waveRarity is { } waveRarity
                ? new AbilityState(unitProgression.GetMaxXpLevelForProgressionIndex(unitProgression.GetMaxProgressionLevelForRarity(waveRarity.ToUnitRarity(), unit.Id), unit.Id)) : default;
            Abilities.CurrentLevelDescription(description, ability, unitProgression.GetAbilityConfig(ability, level), unitId, true, false);
            Abilities.Name(title, ability, true, false);
        }

        /// <summary>What clearing a wave brings into the battle.</summary>
        public static DynamicTooltipDefinition SurvivalWaveRewards(Rarity? rarityUp, IEnumerable<string>? powerUpIds)
        {
            var rows = Begin("UI/Survival_Tooltip_Title_WaveReward").AddDescription(Term("UI/Survival_Tooltip_Description_WaveReward"));
            if (rarityUp is { } rarity) rows.AddInfo(text => Survival.RarityUp_Name(text, rarity), withBackground: true);
            // The loop variable is a new one on each turn, so each callback keeps its own unit
            // although it runs later. No list means no rows.
            foreach (var unit in powerUpIds ?? []) rows.AddInfo(text => Units.UnitLongName(text, unit), withBackground: true);
            return rows;
        }

        /// <summary>What a wave can give.</summary>
        public static DynamicTooltipDefinition SurvivalScoreBreakdown(SurvivalWaveState survivalWaveState)
        {
            var (rows, wave) = (Begin("UI/Survival_Tooltip_Title_ScoreBreakdown"), survivalWaveState.WaveState);
            foreach (var (i, enemy) in wave.Enemies.Index())
            {
                rows.Add(Pair(text => text.Show(Score + "Enemy_Label", ("INDEX", i + 1)), Each(enemy.MaxAmount, enemy.PointsPerUnit)));
                // Has the same numbers as the row above it: 3 enemies at 50 points give 3 and 50
                // in both.
                rows.Add(Pair(Term(Score + "DmgDealt_Label"), Each(enemy.MaxAmount, enemy.PointsPerUnit), isIndented: true));
            }
            return rows.Add(Pair(Cleared(wave.Index), Sum(survivalWaveState.ScoreForClearingWave))).AddSeparator()
                .Add(Pair(Term(Score + "MaxScore"), Sum(survivalWaveState.GetMaxAchievablePointsForClearingTheWave()))).AddSpace().AddSeparator().AddInfo(Score + "DmgDealt_Info");
        }

        /// <summary>What a wave gave.</summary>
        public static DynamicTooltipDefinition SurvivalBattleEndScoreBreakdown(SurvivalWaveScoreUIBreakdown scores)
        {
            var rows = Begin("UI/Survival_Tooltip_Title_ScoreBreakdown");
            // The number in the label is the place in this dictionary, so it can differ from the
            // number that SurvivalScoreBreakdown gives the same enemy.
            foreach (var (i, enemy) in scores.Enemies.Values.Index())
            {
                // Points per kill are a whole-number quotient: 100 points for 3 kills show as 3
                // and 33. Without kills only the sum is shown, and the count is never divided by.
                rows.Add(Pair(text => text.Show(Score + "Enemy_Label", ("INDEX", i + 1)), enemy.KillsCount != 0 ? Each(enemy.KillsCount, enemy.ScorePerKill) : Sum(enemy.Kills)));
                rows.Add(Pair(Term(Score + "DmgDealt_Label"), Sum(enemy.Damage), isIndented: true));
            }
            if (scores.Enemies.Count > 0) rows.AddSeparator();
            if (scores.Skipped > 0) rows.Add(Pair(Term(Score + "SkipWave"), Sum(scores.Skipped)));
            if (scores.Completed > 0) rows.Add(Pair(Cleared(scores.Index), Sum(scores.Completed)));
            // A separator comes only after a group that has rows, so two never follow each other.
            // A wave with nothing but skipped turns shows that row, a line and the total.
            if (scores.Skipped > 0 || scores.Completed > 0) rows.AddSeparator();
            rows.Add(Pair(Term(Score + "Total"), Sum(scores.Total)));
            return scores.Enemies.Count == 0 ? rows : rows.AddSeparator().AddInfo(Score + "DmgDealt_Info");
        }

        /// <summary>
        /// A flag counts only together with its value, and the rarity is asked before the medal. If
        /// neither holds, the title and the general note remain.
        /// </summary>
        public static DynamicTooltipDefinition SurvivalMilestoneIcon(SurvivalBattlePreviewMilestoneWidget.ViewData viewData)
        {
            var rows = new DynamicTooltipDefinition().AddTitle(Milestone + "Header_Generic");
            if (viewData.ShowRarityUpgrade && viewData.SurvivalWaveState.WaveState.RarityUpgradeOnCompletion is { } rarity)
                rows.AddDescription(text => text.Show(Milestone + "Title_RarityUp", ("RARITY", Ui.RarityNameTerm(rarity))));
            else if (viewData.ShowMedal && viewData.SurvivalWaveState.Medal is { } medal) rows.AddDescription(text => text.Show(Milestone + "Title_Medal", ("MEDAL", Survival.MedalTerm(medal))));
            return rows.AddSeparator().AddInfo(Milestone + "Info_Generic");
        }

        private static DynamicTooltipDoubleTextInfo Pair(Action<Localize> left, Action<Localize> right, bool isIndented = false) => new(left, right, isIndented ? _indented : null);
        private static Action<Localize> Each(int amount, int score) => text => text.Show(Score + "EnemyNumbers", ("AMOUNT", amount), ("SCORE", score));
        private static Action<Localize> Sum(int score) => text => text.Show(Score + "WaveNumbers", ("SCORE", score));
        /// <summary>
        /// Waves are counted from 0 in the data and from 1 on the screen, so index 4 is shown as 5.
        /// </summary>
        private static Action<Localize> Cleared(int waveIndex) => text => text.Show(Score + "WaveCleared_Label", ("INDEX", waveIndex + 1));
    }
}
