using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class LegendaryEvent
    {
        public static void HighscoreTooltip(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/LegendaryEvent_Tooltip_Highscore_Title_Explanation", "UI/LegendaryEvent_Tooltip_Highscore_explanation");
        public static void TotalScorePointsBESTooltip(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/LegendaryEvent_Tooltip_Calculation_Title", "UI/LegendaryEvent_Tooltip_BES_Calculation_Description");
        public static void EventIsOver(Localize label) => label.Show("UI/SyncPvp_BES_EventOver");
        public static void HighScore(Localize text, int score) => text.Show("UI/LegendaryEvent_BPS_HighScore_WithParameter", ("SCORE", score));
        public static void RemainingPoints(Localize text, int score) => text.Show("UI/LegendaryEvent_BPS_RemainingPoints_WithParameter", ("SCORE", score));
        public static void BattleTitle(Localize title, int battleNr) => title.Show("UI/LootLocation_Standard_Battle_Title", ("INDEX", battleNr));
        public static void Tooltip_ScorePoints(Localize title, int scorePoints, bool addition) =>
            title.Show(addition ? "UI/LegendaryEvent_BES_ScorePoints_Addition" : "UI/LegendaryEvent_BES_ScorePoints", ("AMOUNT", scorePoints));
        public static void Tooltip_Number_EnemyKillscore(Localize title, int enemyCount, int killpoints) =>
            title.Show("UI/LegendaryEvent_Tooltip_Number_EnemyKillscore", ("AMOUNT", killpoints), ("ENEMY_COUNT", enemyCount));
        public static void Tooltip_RemainingPoints_addendum(Localize title, int remainingScorePoints) =>
            title.Show("UI/LegendaryEvent_Tooltip_RemainingPoints_addendum", ("AMOUNT", remainingScorePoints));
        public static void Tooltip_Breakdown_Label_Wave(Localize title, int waveNumber) =>
            title.Show("UI/LegendaryEvent_Tooltip_Breakdown_Label_Wave", ("WAVE_NUMBER", waveNumber));
        public static void InfoTooltip(Localize label, string factionId) =>
            label.Show("UI/LegendaryEvent_GameMode_InfoTooltip", ("FACTION", Units.FactionNameTerm(factionId)));
        public static void GetMaximumScore(Localize maximumPointsLabel, int maximumScore) =>
            maximumPointsLabel.Show("UI/LegendaryEvent_ES_Maximum_Points", ("AMOUNT", maximumScore));
        public static void InfoTooltip(Localize label, string factionId, int days) =>
            label.Show("UI/LegendaryEvent_ES_InfoTooltip", ("FACTION", Units.FactionNameTerm(factionId)), ("AMOUNT", days));
        public static void DaysPassed(Localize header, int eventDay) => header.Show("UI/LegendaryEvent_ES_Day", ("AMOUNT", eventDay));

        // Letters about an event that may be over: its names come from the faction.

        public static void Inbox_End_Sender(Localize label, string factionId) => Letter(label, factionId, "Inbox/Sender_LegendaryEvent");
        public static void Inbox_End_Headline(Localize label, string factionId) => Letter(label, factionId, "Inbox/Title_LegendaryEventEndOfEvent");
        public static void Inbox_End_Body(Localize label, string factionId, int amount, int maxAmount) =>
            Letter(label, factionId, "Inbox/Body_LegendaryEventSummary", ("AMOUNT", amount), ("MAX_AMOUNT", maxAmount));
        public static void Inbox_ConversionEnd_Body(Localize label, string factionId, int amount, int maxAmount) =>
            Letter(label, factionId, "Inbox/Body_LegendaryEventSummaryEnd", ("AMOUNT", amount), ("MAX_AMOUNT", maxAmount));

        private static void Letter(Localize label, string factionId, string term, params ReadOnlySpan<(string Name, object? Value)> parameters)
        {
            LegendaryEventLocalizationParameterManager.SetParametersManually(label, factionId);
            label.Show(term, parameters);
        }
    }
}
