/*
 * Writes the texts of the legendary event's screens, tooltips and letters to labels that the
 * caller passes in. A method picks a term, at times by a flag, a count or an objective's type, and
 * hands the numbers and names to Show as named parameters. Tooltips with a fixed title and
 * description only set Term on both labels. Letters go through Letter, which sets up the faction's
 * parameters first, and battle objectives go through ShowObjective. The class keeps no state, so
 * calls don't depend on each other.
 */
using System.Diagnostics.CodeAnalysis;
using Engine;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class LegendaryEvent
    {
        /// <summary>
        /// Both labels just get a new Term, without Show, because these texts are given no
        /// parameters. A text that needs a number has to go through Show instead.
        /// </summary>
        public static void HighscoreTooltip(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/LegendaryEvent_Tooltip_Highscore_Title_Explanation", "UI/LegendaryEvent_Tooltip_Highscore_explanation");
        public static void TotalScorePointsBESTooltip(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/LegendaryEvent_Tooltip_Calculation_Title", "UI/LegendaryEvent_Tooltip_BES_Calculation_Description");
        public static void CurrentScoreHeader(Localize label) => label.Show("UI/LegendaryEvent_ES_Current_Points");
        public static void EventIsOver(Localize label) => label.Show("UI/SyncPvp_BES_EventOver");
        public static void FreeToken_Tooltip(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/LegendaryEvent_FreeToken_Tooltip_Title", "UI/LegendaryEvent_FreeToken_Tooltip_Description");
        public static void AdToken_Tooltip(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/LegendaryEvent_TokenThroughAd_Tooltip_Title", "UI/LegendaryEvent_TokenThroughAd_Tooltip_Description");
        public static void OutOfAttempts_Flyout(Localize label) => label.Show("UI/LegendaryEvent_Token_OutOfAttempts_Flyout");
        public static void HighScore(Localize text, int score) => text.Show("UI/LegendaryEvent_BPS_HighScore_WithParameter", ("SCORE", score));
        public static void RemainingPoints(Localize text, int score) => text.Show("UI/LegendaryEvent_BPS_RemainingPoints_WithParameter", ("SCORE", score));
        /// <summary>
        /// The number is shown as it is passed, so the caller must count from one.
        /// LinearHeroEvent.BattleTitle differs: it takes an index from zero and adds one itself.
        /// </summary>
        public static void BattleTitle(Localize title, int battleNr) => title.Show("UI/LootLocation_Standard_Battle_Title", ("INDEX", battleNr));
        /// <summary>
        /// The flag only changes the wording; both texts receive the same AMOUNT, so a translation
        /// of either can use it.
        /// </summary>
        public static void Tooltip_ScorePoints(Localize title, int scorePoints, bool addition) =>
            title.Show(addition ? "UI/LegendaryEvent_BES_ScorePoints_Addition" : "UI/LegendaryEvent_BES_ScorePoints", ("AMOUNT", scorePoints));
        /// <summary>
        /// Both counts are ints, so swapped arguments would compile: the enemies come first in the
        /// signature, but the kill points fill AMOUNT.
        /// </summary>
        public static void Tooltip_Number_EnemyKillscore(Localize title, int enemyCount, int killpoints) =>
            title.Show("UI/LegendaryEvent_Tooltip_Number_EnemyKillscore", ("AMOUNT", killpoints), ("ENEMY_COUNT", enemyCount));
        public static void Tooltip_RemainingPoints_addendum(Localize title, int remainingScorePoints) =>
            title.Show("UI/LegendaryEvent_Tooltip_RemainingPoints_addendum", ("AMOUNT", remainingScorePoints));
        public static void Tooltip_Breakdown_Label_Wave(Localize title, int waveNumber) =>
            title.Show("UI/LegendaryEvent_Tooltip_Breakdown_Label_Wave", ("WAVE_NUMBER", waveNumber));
        /// <summary>
        /// This overload has no number of days and uses a different term from the one with days, so
        /// adding or dropping that argument changes the whole text and not just a number.
        /// </summary>
        public static void InfoTooltip(Localize label, string factionId) =>
            label.Show("UI/LegendaryEvent_GameMode_InfoTooltip", ("FACTION", Units.FactionNameTerm(factionId)));
        /// <summary>
        /// Tabs are counted from zero: 0 is the progress and 1 to 3 are Alpha, Beta and Gamma. For
        /// another index, such as 4, the label's present term is shown again, so its text isn't
        /// replaced by that of a wrong tab.
        /// </summary>
        public static void HubTabs(Localize title, int tabIndex) =>
            title.Show(tabIndex switch { 0 => "UI/HeroReleaseScreen_Tabs_Progress", 1 => "UI/LegendaryEvent_ES_Alpha", 2 => "UI/LegendaryEvent_ES_Beta", 3 => "UI/LegendaryEvent_ES_Gamma", _ => title.Term });
        /// <summary>
        /// Despite its name it returns nothing; it writes the given maximum to the label.
        /// </summary>
        public static void GetMaximumScore(Localize maximumPointsLabel, int maximumScore) =>
            maximumPointsLabel.Show("UI/LegendaryEvent_ES_Maximum_Points", ("AMOUNT", maximumScore));
        public static void InfoTooltip(Localize label, string factionId, int days) =>
            label.Show("UI/LegendaryEvent_ES_InfoTooltip", ("FACTION", Units.FactionNameTerm(factionId)), ("AMOUNT", days));
        public static void DaysPassed(Localize header, int eventDay) => header.Show("UI/LegendaryEvent_ES_Day", ("AMOUNT", eventDay));
        /// <summary>
        /// Hero and faction are passed as terms built by Units, not as translated names.
        /// </summary>
        public static void Interstitial_InfoText(Localize label, string unitId, string factionId) =>
            label.Show("UI/HeroRelease_Interstitial_Info", ("HERO_NAME", Units.UnitShortNameTerm(unitId)), ("FACTION", Units.FactionNameTerm(factionId)));

        // Texts of letters. The event may be over, so that its names are taken from the faction.

        public static void Inbox_End_Sender(Localize label, string factionId) => Letter(label, factionId, "Inbox/Sender_LegendaryEvent");

        public static void Inbox_End_Headline(Localize label, string factionId) => Letter(label, factionId, "Inbox/Title_LegendaryEventEndOfEvent");
        public static void Inbox_End_Body(Localize label, string factionId, int amount, int maxAmount) =>
            Letter(label, factionId, "Inbox/Body_LegendaryEventSummary", ("AMOUNT", amount), ("MAX_AMOUNT", maxAmount));
        /// <summary>
        /// Takes the same numbers as Inbox_End_Body and differs only in the term, so a new
        /// parameter for one letter has to be added to the other separately.
        /// </summary>
        public static void Inbox_ConversionEnd_Body(Localize label, string factionId, int amount, int maxAmount) =>
            Letter(label, factionId, "Inbox/Body_LegendaryEventSummaryEnd", ("AMOUNT", amount), ("MAX_AMOUNT", maxAmount));

        /// <summary>
        /// Shared by the letters, so that each of them gets the faction's parameters and none has
        /// to set them itself. Callers without numbers, such as the sender and the headline, pass
        /// an empty list of parameters.
        /// </summary>
        private static void Letter(Localize label, string factionId, string term, params ReadOnlySpan<(string Name, object? Value)> parameters)
        {
            // The faction's parameters are attached to the label before Show, so that they are in
            // place when the text is written.
            LegendaryEventLocalizationParameterManager.SetParametersManually(label, factionId);
            label.Show(term, parameters);
        }

        /// <summary>
        /// The objective's type is part of the term, so a new type needs its own name and
        /// description text. The asterisk is handed to ShowObjective separately and never becomes
        /// part of the term.
        /// </summary>
        public static void BattleObjective_Name(Localize label, BattleObjective battleObjective, bool showAsterisk) =>
            ShowObjective(label, $"UI/LegendaryEvent_Objective_Name_{battleObjective.ObjectiveType}", battleObjective, showAsterisk ? "*" : "");
        public static void BattleObjective_Description(Localize label, BattleObjective battleObjective) =>
            ShowObjective(label, $"UI/LegendaryEvent_Objective_Description_{battleObjective.ObjectiveType}", battleObjective);

        /// <summary>
        /// Shows the points alone or together with a maximum, depending on whether there is one.
        /// </summary>
        public static void Killpoints(Localize title, int killpoints, int? maxKillPoints)
        {
            // Only null means that there is no maximum. A maximum of 0 still counts as one: 5
            // points with 0 are shown by the text with both numbers, 5 points with null by the
            // text with one.
            if (maxKillPoints is { } most) title.Show("UI/LegendaryEvent_Killscore_Amount", ("AMOUNT", killpoints), ("MAX_AMOUNT", most));
            else title.Show("UI/LegendaryEvent_Killpoints", ("AMOUNT", killpoints));
        }

        /// <summary>
        /// Without addition the plain text is used for any number, even 0. With addition, 0 points
        /// choose the text for nothing earned, and 12 points the one that adds 12.
        /// </summary>
        public static void Tooltip_Number_Killscore(Localize title, int killpoints, bool addition) => title.Show(
            !addition ? "UI/LegendaryEvent_Tooltip_Number_Killscore" : killpoints == 0 ? "UI/LegendaryEvent_BES_PointsEarned_None" : "UI/LegendaryEvent_BES_KillPoints_Addition", ("AMOUNT", killpoints));

        /// <summary>
        /// Run 3 of 3 gives the label for the final event, which takes no numbers; run 2 of 3 gives
        /// the repeated one with 2 and 3.
        /// </summary>
        public static void AmountOfRepeatedTimes(Localize label, int currentEventRunTimes, int eventTotalTimes)
        {
            if (currentEventRunTimes == eventTotalTimes) label.Show("UI/LegendaryEvent_Final_Event_Label");
            else label.Show("UI/LegendaryEvent_Repeated_Event_Label", ("AMOUNT", currentEventRunTimes), ("MAX_AMOUNT", eventTotalTimes));
        }

        /// <summary>The label keeps the text that the page has set.</summary>
        [SuppressMessage("Style", "IDE0060", Justification = "Texts are asked for alike.")]
        public static void BattleScorePointProgressBar_Tooltip(Localize description) { }

        /// <summary>Writes whether the event will be repeated, and what happens to remaining resources after the last time.</summary>
        public static void RepeatTooltip(
            Localize title, Localize description, Localize text, int currentEventRunTimes, int currentEventMaxRunTimes, int finalEventShardsPerLegShard, int finalEventGoldPerLegCurrency)
        {
            // Title, description and amount all follow from this one comparison, so they can't
            // contradict each other. Run 2 of 3 gives the texts for a repeated event in all three
            // labels, run 3 of 3 those for the final one.
            var isLast = currentEventMaxRunTimes == currentEventRunTimes;
            title.Show(isLast ? "UI/LegendaryEvent_Final_Event" : "UI/LegendaryEvent_Repeated_Event");
            // The two conversion rates are used only here, as leftover resources are explained
            // only for the last run. For earlier runs their values have no effect.
            if (isLast)
                description.Show(
                    "UI/LegendaryEvent_Repeated_Explanation_Final_Event", ("SHARDS_PER_LEG_SHARD", finalEventShardsPerLegShard), ("GOLD_PER_LEG_CURRENCY", finalEventGoldPerLegCurrency));
            else description.Show("UI/LegendaryEvent_Repeated_Event_Tooltip_Body_New");
            // If the number of repetitions is not limited, the text has no number.
            text.Show(
                isLast ? "UI/LegendaryEvent_Final_Event_Amount_Label" : "UI/LegendaryEvent_Repeated_Event_Label", ("AMOUNT", currentEventRunTimes),
                ("MAX_AMOUNT", isLast && currentEventMaxRunTimes == 0 ? "?" : currentEventMaxRunTimes));
        }
    }
}
