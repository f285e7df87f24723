/*
 * Fills labels of the hero events whose text depends on values: objectives, kill points, repeats
 * of an event, and the tooltips that explain the points of a legendary battle. Objectives go
 * through ShowObjective, which takes the parameter for the target from GetTarget and then shows
 * the term. Tooltips are chains of rows that hold callbacks instead of finished texts; Term, Kills
 * and Points make such callbacks, and Sides joins two of them in a row. The sums in the tooltips
 * come from the caller or the wave and are not added up here.
 */
using System.Globalization;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// Texts of the events around one hero that need more than their term
public static partial class KalnLocalization
{
    /// <summary>What an objective asks for, as the parameter that its texts have; none for those that name nothing.</summary>
    /// <exception cref="ArgumentException">It names no trait, damage type or number.</exception>
    private static (string Name, object? Value)? GetTarget(BattleObjective objective) => objective.ObjectiveType switch
    {
        BattleObjectiveType.Trait or BattleObjectiveType.NotTrait => ("TRAIT_NAME", Traits.TraitNameTerm(Enum.Parse<UnitTrait>(objective.ObjectiveTarget ?? ""))),
        BattleObjectiveType.Faction or BattleObjectiveType.NotFaction => ("FACTION_NAME", Units.StylizedFactionNameTerm(objective.ObjectiveTarget ?? "")),
        BattleObjectiveType.DamageType or BattleObjectiveType.NotDamageType => ("DAMAGE_TYPE", Units.WeaponDamageProfileRawNameTerm(Enum.Parse<DamageProfileType>(objective.ObjectiveTarget ?? ""))),
        BattleObjectiveType.MinHits or BattleObjectiveType.MaxHits =>
            ("HITS", int.TryParse(objective.ObjectiveTarget, NumberStyles.Integer, CultureInfo.InvariantCulture, out var hits) ? hits : throw new ArgumentException($"'{objective.ObjectiveTarget}' is no number of hits")),
        _ => null,
    };

    /// <summary>A term that is not there leaves the label as it was.</summary>
    private static void ShowObjective(Localize label, string term, BattleObjective objective, string asterisk = "")
    {
        // Both parameters are set on each call, so a label that is used again does not keep the
        // score or the star of an earlier objective.
        label.SetParameter("AMOUNT", $"{objective.Score}");
        label.SetParameter("ASTERISK", asterisk);
        // An objective MinHits with the target "3" sets HITS to "3", written the same way in all
        // cultures. A target that cannot be read throws here, before the term is shown.
        if (GetTarget(objective) is { } target) label.SetParameter(target.Name, Convert.ToString(target.Value, CultureInfo.InvariantCulture));
        if (Terms.Has(term)) label.Show(term);
    }

    public static partial class LegendaryEvent
    {
        /// <summary>
        /// The end of the term is the name of the enum member, so MinHits looks for
        /// UI/LegendaryEvent_Objective_Name_MinHits. Renaming a member changes the term too, and a
        /// missing term raises no error.
        /// </summary>
        public static void BattleObjective_Name(Localize label, BattleObjective battleObjective, bool showAsterisk) =>
            ShowObjective(label, $"UI/LegendaryEvent_Objective_Name_{battleObjective.ObjectiveType}", battleObjective, showAsterisk ? "*" : "");
        public static void BattleObjective_Description(Localize label, BattleObjective battleObjective) =>
            ShowObjective(label, $"UI/LegendaryEvent_Objective_Description_{battleObjective.ObjectiveType}", battleObjective);

        public static void Killpoints(Localize title, int killpoints, int? maxKillPoints)
        {
            // Only null means that there is no maximum; a maximum of 0 still takes the text with
            // both amounts.
            if (maxKillPoints is { } most) title.Show("UI/LegendaryEvent_Killscore_Amount", ("AMOUNT", killpoints), ("MAX_AMOUNT", most));
            else title.Show("UI/LegendaryEvent_Killpoints", ("AMOUNT", killpoints));
        }

        /// <summary>
        /// A plain score uses the first term even at 0. As an addition, 0 gets the words for no
        /// points, and 5 gets the text for added points.
        /// </summary>
        public static void Tooltip_Number_Killscore(Localize title, int killpoints, bool addition) => title.Show(
            !addition ? "UI/LegendaryEvent_Tooltip_Number_Killscore" : killpoints == 0 ? "UI/LegendaryEvent_BES_PointsEarned_None" : "UI/LegendaryEvent_BES_KillPoints_Addition", ("AMOUNT", killpoints));

        /// <summary>Whether the event comes back, and what becomes of the rest after its last time.</summary>
        public static void RepeatTooltip(
            Localize title, Localize description, Localize text, int currentEventRunTimes, int currentEventMaxRunTimes, int finalEventShardsPerLegShard, int finalEventGoldPerLegCurrency)
        {
            // The third run of three is the last one, the second of three is not. With a maximum
            // of 0, a first run counts as repeated.
            var isLast = currentEventMaxRunTimes == currentEventRunTimes;
            title.Show(isLast ? "UI/LegendaryEvent_Final_Event" : "UI/LegendaryEvent_Repeated_Event");
            // The exchange rates for leftover shards and currency are passed only for the last
            // run, as the other text takes no parameters.
            if (isLast)
                description.Show(
                    "UI/LegendaryEvent_Repeated_Explanation_Final_Event", ("SHARDS_PER_LEG_SHARD", finalEventShardsPerLegShard), ("GOLD_PER_LEG_CURRENCY", finalEventGoldPerLegCurrency));
            else description.Show("UI/LegendaryEvent_Repeated_Event_Tooltip_Body_New");
            // A maximum of 0 is shown as a question mark, so run 2 gives the amounts 2 and "?".
            text.Show(
                isLast ? "UI/LegendaryEvent_Final_Event_Amount_Label" : "UI/LegendaryEvent_Repeated_Event_Label", ("AMOUNT", currentEventRunTimes),
                ("MAX_AMOUNT", currentEventMaxRunTimes == 0 ? "?" : currentEventMaxRunTimes));
        }
    }

    public static partial class LinearHeroEvent
    {
        /// <summary>
        /// The term for NoDamageTakenByAnyHero ends in Perfect_Run instead of the member's name;
        /// the other types use their own names.
        /// </summary>
        public static void LinearHeroEvent_BPP_InfoTooltip_BattleObjective(Localize label, BattleObjective battleObjective) => ShowObjective(
            label, "UI/LinearHeroEvent_BPP_InfoTooltip_" + (battleObjective.ObjectiveType == BattleObjectiveType.NoDamageTakenByAnyHero ? "Perfect_Run" : $"{battleObjective.ObjectiveType}"), battleObjective);

        /// <param name="isAnniversary">It has words of its own, which the label brings.</param>
        public static void InfoTooltip(Localize label, bool isAnniversary)
        {
            if (!isAnniversary) label.Show("UI/LinearHeroEvent_GameMode_InfoTooltip_Description");
        }
    }

    public static partial class HeroReleaseScreenLoca
    {
    }

    // Where the points of a legendary battle come from
    public static partial class Tooltips
    {
        /// <summary>
        /// Common start of the tooltip terms; "RemainingPoints_Title" becomes
        /// UI/LegendaryEvent_Tooltip_RemainingPoints_Title.
        /// </summary>
        private const string Leg = "UI/LegendaryEvent_Tooltip_";

        private static DynamicTooltipDefinition Begin(string title) => new DynamicTooltipDefinition().AddTitle(title).AddSeparator();

        /// <summary>
        /// The flag changes only the variant of the row; the alignment to both edges stays the
        /// same.
        /// </summary>
        private static DynamicTooltipTitleLeftAndRight Sides(Action<Localize> left, Action<Localize> right, bool isContent) => new(
            left, right, Align.MiddleLeft, Align.MiddleRight, isContent ? DynamicTooltipTitleLeftAndRight.ComponentVariant.Content : DynamicTooltipTitleLeftAndRight.ComponentVariant.Text);

        /// <summary>
        /// These helpers return a callback, because the row is described before there is a label to
        /// write on.
        /// </summary>
        private static Action<Localize> Term(string term) => label => label.Show(term);
        private static Action<Localize> Kills(int points, bool addition = false) => label => LegendaryEvent.Tooltip_Number_Killscore(label, points, addition);
        private static Action<Localize> Points(int points, bool addition = false) => label => LegendaryEvent.Tooltip_ScorePoints(label, points, addition);

        /// <summary>What each kind of enemy is worth.</summary>
        public static DynamicTooltipDefinition LegendaryEventWaveBreakdown(WaveState waveState)
        {
            // Waves count from zero in the data and from one on screen, so index 0 is titled as
            // wave 1.
            var rows = new DynamicTooltipDefinition().AddTitle(title => LegendaryEvent.Tooltip_Breakdown_Label_Wave(title, waveState.Index + 1)).AddSeparator().AddInfo(Leg + "Breakdown_Label_Kills")
                .Add(Sides(Term(Leg + "WafeBreakDown_label"), Term(Leg + "Breakdown_Label_Points"), isContent: false));
            // The result of Add is dropped here, so the loop relies on Add changing the definition
            // itself.
            foreach (var enemy in waveState.Enemies)
                rows.Add(Sides(Term(Units.UnitShortNameTerm(enemy.Unit.Id)), label => LegendaryEvent.Tooltip_Number_EnemyKillscore(label, enemy.MaxAmount, enemy.PointsPerUnit), isContent: true));
            return rows.AddSeparator().Add(Sides(Term(Leg + "Breakdown_Label_TotalAchievable"), Kills(waveState.GetTotalEnemyPoints()), isContent: false));
        }

        /// <summary>
        /// The three amounts are shown as given; nothing here checks that the remaining points are
        /// the maximum less the accumulated ones.
        /// </summary>
        public static DynamicTooltipDefinition LegendaryEventRemainingScorePoints(int scorePoints, int maxScorePoints, int remainingScorePoints) => Begin(Leg + "RemainingPoints_Title")
            .Add(new DynamicTooltipAccumulatedMaximum(Term(Leg + "RemainingPoints_label_accumulated"), Points(scorePoints), Term(Leg + "RemainingPoints_label_maximum"), Points(maxScorePoints)))
            .AddInfo(Leg + "RemainingPoints_explanation").AddSeparator().AddInfo(label => LegendaryEvent.Tooltip_RemainingPoints_addendum(label, remainingScorePoints));

        /// <summary>
        /// A result that does not beat the old one appears as "-". With 40 before and 55 now the
        /// row reads 55, 40 and the difference; with 40 before and 30 now it reads "-" and 40.
        /// </summary>
        public static DynamicTooltipDefinition LegendaryEventHighScoreDiff(int killPointsOld, int killPointsNew, int killPointsDiff, int scorePointsAddition) => Begin(Leg + "Highscore_Title_Explanation")
            .Add(new DynamicTooltipLeftMiddleRight(Term(Leg + "Highscore_label_new"), Term(Leg + "Highscore_label_old"), Term(Leg + "Highscore_label_dif"), false))
            .Add(new DynamicTooltipLeftMiddleRight(killPointsNew > killPointsOld ? Kills(killPointsNew) : label => label.SetRawText("-"), Kills(killPointsOld), Kills(killPointsDiff, addition: true), true))
            .AddInfo(Leg + "Highscore_explanation_asteriks").AddSeparator().Add(Sides(Term(Leg + "breakdown_TotalPoints"), Points(scorePointsAddition, addition: true), isContent: true));

        public static DynamicTooltipDefinition LegendaryEventKillScore(IEnumerable<WaveState> waveStates, int totalKillPoints, int scorePointsEarned, int remainingEarnableScorePoints)
        {
            var rows = Begin(Leg + "Killscore_Title_explanation")
                .Add(new DynamicTooltipLeftMiddleRight(Term(Leg + "Killscore_label_wave"), Term(Leg + "Killscore_label_kills"), Term(Leg + "Killscore_label_points"), false));
            foreach (var wave in waveStates)
            {
                // The values are read once per wave into locals of the loop body, so each row's
                // callbacks keep the numbers of their own wave. Index 1 with 30 of 50 points gives
                // wave 2, 30 against 50, and 30.
                var (number, points, most) = (wave.Index + 1, wave.GetCurrentPoints(), wave.GetTotalEnemyPoints());
                rows.Add(new DynamicTooltipLeftMiddleRight(label => label.SetRawText(number), label => Ui.AmountMaxAmount(label, points, most), Kills(points), true));
            }
            // Only the earned score points are worded as an addition; the other two sums are plain
            // amounts.
            return rows.AddSeparator().Add(Sides(Term(Leg + "breakdown_total_killpoints"), Kills(totalKillPoints), isContent: true))
                .Add(Sides(Term(Leg + "breakdown_score_points_earned"), Points(scorePointsEarned, addition: true), isContent: true))
                .Add(Sides(Term(Leg + "breakdown_remaining_earnable_score_points"), Points(remainingEarnableScorePoints), isContent: true));
        }

        /// <summary>
        /// The variant without waves explains the kill score in words and puts the missing kill
        /// points into the note at the end.
        /// </summary>
        public static DynamicTooltipDefinition LegendaryEventKillScore(int killPointsLeft) => Begin(Leg + "Killscore_Title_explanation")
            .AddInfo(Leg + "Killscore_explanation").AddSeparator().AddInfo(label => label.Show(Leg + "Killscore_Asteriks", ("AMOUNT", killPointsLeft)));

        public static DynamicTooltipDefinition LegendaryEventObjectiveScorePoints(List<LegendaryEventObjective> objectives, int totalEarnedPoints)
        {
            var rows = Begin(Leg + "Objectives_Title").AddInfo(Leg + "Objectives_Asteriks");
            // A completed objective gets the star, and the text under the title belongs to that
            // star.
            foreach (var it in objectives) rows.Add(new DynamicTooltipLegendaryEventObjective(label => LegendaryEvent.BattleObjective_Name(label, it.Objective, it.IsCompleted), it));
            // A total of 0 is worded as a plain amount, a higher one as an addition.
            return rows.AddSeparator().Add(Sides(Term(Leg + "label_TotalPoints"), Points(totalEarnedPoints, addition: totalEarnedPoints > 0), isContent: true));
        }
    }
}
