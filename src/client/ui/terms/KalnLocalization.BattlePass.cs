/*
 * Puts the texts of the battle pass on labels: buttons, claim hints, quest containers, season
 * timers and the tooltip that lists points by game mode. Most methods only pair a fixed term with
 * its parameters, whose names have to match the placeholders in the translated text. The points
 * tooltip takes more steps: the scores are filtered down to the modes that can be played, each one
 * left is written as a row, and the joined rows become the single parameter SCORES. Nothing is
 * stored here, so the caller supplies scores, event ids and times on each call.
 */
using System.Diagnostics.CodeAnalysis;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class BattlePass
    {
        // These methods do nothing, as the tabs already have their titles
        [SuppressMessage("Style", "IDE0060", Justification = "Texts are asked for alike.")]
        public static void BattlePass_TabTitle_Main(Localize localize) { }
        [SuppressMessage("Style", "IDE0060", Justification = "Texts are asked for alike.")]
        public static void BattlePass_TabTitle_Quest(Localize localize) { }

        public static void BattlePassStarter_Button_Flyout_ClaimAllRewards(Localize label) => label.Show("UI/BattlePassStarter_Button_Flyout_ClaimAllRewards");
        /// <summary>
        /// The offer button has two texts: this one is the title of the starter pass, while
        /// BattlePass_OfferButton chooses between the usual title and the extra premium banner.
        /// </summary>
        public static void BattlePass_OfferButton_StartPass(Localize label) => label.Show("UI/BattlePassStarter_Button_Title");
        public static void BattlePassButton_ComingSoonDescription(Localize label) => label.Show("UI/BattlePass_NotRunning_Description");
        public static void BattlePass_Claim_ClaimEarlierRewardsFirst(Localize label) => label.Show("UI/BattlePass_Claim_ClaimEarlierRewardsFirst");
        public static void BattlePass_Claim_Claimed(Localize label) => label.Show("UI/BattlePass_Claim_Claimed");
        public static void BattlePass_Claim_GetPremium_Flyout(Localize label) => label.Show("UI/BattlePass_Claim_GetPremium_Flyout");
        public static void BattlePass_Claim_GetExtraPremium_Flyout(Localize label) => label.Show("UI/BattlePass_Claim_GetExtraPremium_Flyout");
        public static void BattlePass_Tooltip_Title_Winpoints(Localize label) => label.Show("UI/BattlePass_Tooltip_Title_Winpoints");
        /// <summary>
        /// The time is shown as given, so the caller has to format it first.
        /// </summary>
        public static void BattlePassStarter_Booster_Label(Localize label, string formattedTime) =>
            label.Show("UI/BattlePassStarter_Booster_Label", ("TIME_LEFT", formattedTime));
        public static void BattlePass_OfferButton(Localize label, bool extraPremium) =>
            label.Show(extraPremium ? "UI/BattlePass_ExtraPremium_Banner_Button" : "UI/BattlePass_Title");
        public static void BattlePassButton_LockedDescription(Localize label, Level powerLevel) =>
            label.Show("UI/BattlePass_Locked_Description", ("POWER_LEVEL_REQUIRED", powerLevel));
        /// <summary>
        /// UNIT receives the result of UnitShortNameTerm. The score rows below use UnitShortName
        /// instead, because HudTexts.Get inserts its values into the text as they are.
        /// </summary>
        public static void BattlePassStarter_Teaser_Disclaimer(Localize label, string unitId) =>
            label.Show("UI/BattlePassStarter_Teaser_Disclaimer", ("UNIT", Units.UnitShortNameTerm(unitId)));
        /// <summary>
        /// The category becomes part of the term as it is written, so "daily" gives
        /// "UI/BattlePass_Tooltip_MissionContainer_daily_Body". Unlike
        /// BattlePass_QuestContainerTitle, this method doesn't check for an empty category.
        /// </summary>
        public static void BattlePass_QuestContainer_Tooltip_Body(Localize label, string questCategory) =>
            label.Show($"UI/BattlePass_Tooltip_MissionContainer_{questCategory}_Body");
        /// <summary>
        /// Takes a time span and formats it here, unlike the methods that expect a finished text,
        /// so that both container tooltips write the remaining time alike.
        /// </summary>
        public static void BattlePass_QuestContainer_Tooltip_Info(Localize label, TimeSpan remainingTime) =>
            label.Show("UI/BattlePass_Tooltip_MissionContainer_Info", ("TIME", Time.DaysOrHoursOrMinutesOrLessThanMinuteTimeFormat(remainingTime)));
        public static void QuestContainer_Tooltip_End(Localize label, TimeSpan remainingTime) =>
            label.Show("UI/BattlePass_Tooltip_MissionContainer_End", ("TIME", Time.DaysOrHoursOrMinutesOrLessThanMinuteTimeFormat(remainingTime)));
        public static void BattlePass_Missions_Empty_new_missions(Localize label, string formattedTime) =>
            label.Show("UI/BattlePass_Missions_Empty_new_missions", ("TIME", formattedTime));
        public static void BattlePass_SeasonEnding_RefreshTime(Localize label, string formattedTime) =>
            label.Show("UI/BattlePass_SeasonEnding_RefreshTime", ("TIME", formattedTime));
        public static void BattlePass_ScreenDisabled_Title(Localize label) => label.Show("UI/BattlePass_SeasonEnding_Title");
        public static void BattlePass_ScreenDisabled_Description(Localize label) => label.Show("UI/BattlePass_SeasonEnding_Description");
        /// <summary>
        /// The second time is optional. With "3d" and null the joined text is "3d " and trimming
        /// its end leaves "3d"; with "3d" and "4h" it is "3d 4h".
        /// </summary>
        public static void BattlePass_SeasonTimer(Localize label, string time1, string? time2) => label.Show("UI/BattlePass_SeasonTimer", ("TIME", $"{time1} {time2}".TrimEnd()));

        /// <summary>Writes which actions bring points for the pass.</summary>
        /// <param name="legendaryEventFactionId">The faction of the legendary event; null when there is no such event. The same holds for the next two.</param>
        public static void BattlePass_Tooltip_Body_Winpoints(
            Localize label, Dictionary<GameMode, int> scores, string? legendaryEventFactionId, string? linearHeroEventHeroId, string? campaignEventId, bool isStarterBp) =>
            label.Show(
                isStarterBp ? "UI/BattlePass_Tooltip_Body_Winpoints_Starter" : "UI/BattlePass_Tooltip_Body_Winpoints",
                ("SCORES", BattlePass_Scores_Summary(scores, legendaryEventFactionId, linearHeroEventHeroId, campaignEventId)));

        /// <summary>A line for each game mode that can be played now. Mirror campaigns only have one when they bring other points.</summary>
        public static string BattlePass_Scores_Summary(Dictionary<GameMode, int> scores, string? legendaryEventFactionId, string? linearHeroEventHeroId, string? campaignEventId) =>
            string.Concat(scores.Where(it => it.Key switch
            {
                GameMode.LinearHeroEvent => !string.IsNullOrEmpty(linearHeroEventHeroId),
                GameMode.LegendaryEvent => !string.IsNullOrEmpty(legendaryEventFactionId),
                GameMode.CampaignEvent => !string.IsNullOrEmpty(campaignEventId),
                GameMode.MirrorCampaign => !scores.TryGetValue(GameMode.Campaign, out var same) || same != it.Value,
                GameMode.MirrorEliteCampaign => !scores.TryGetValue(GameMode.EliteCampaign, out var same) || same != it.Value,
                _ => true,
            }).Select(it => BattlePass_Scores_Summary(it.Key, it.Value, legendaryEventFactionId, linearHeroEventHeroId, campaignEventId) + "\n"));

        /// <summary>
        /// Writes one row without a line break; the overload for all scores adds one after each
        /// row, the last included. That overload also decides which modes get a row: with 10 points
        /// for both Campaign and MirrorCampaign only the first is listed, but with 10 and 15 both
        /// are.
        /// </summary>
        public static string BattlePass_Scores_Summary(GameMode gameMode, int score, string? legendaryEventFactionId, string? linearHeroEventHeroId, string? campaignEventId)
        {
            // The hero and campaign names are passed for each mode, as a value whose placeholder
            // isn't in the text has no effect. A mode without a name term gets an empty name, and
            // its row is still written with the score.
            var mode = Ui.GetGameModeNameTerm(gameMode, legendaryEventFactionId) is not { } name ? "" : HudTexts.Get(
                name, ("EVENT_HERO", linearHeroEventHeroId == null ? "" : Units.UnitShortName(linearHeroEventHeroId)),
                ("G_CE_NAME", campaignEventId == null ? "" : HudTexts.Get(CampaignEvent.GetCampaignEventTitleTerm(campaignEventId))));
            // The first letter is a capital, as the name begins a line.
            if (mode != "") mode = $"{char.ToUpperInvariant(mode[0])}{mode[1..]}";
            // The score is turned into text first, as HudTexts.Get only takes strings.
            return HudTexts.Get("UI/BattlePass_Tooltip_Body_Winpoints_GameModeRow", ("GAME_MODE", mode), ("SCORE", Numbers.Write(score)));
        }

        /// <summary>
        /// MIN_AMOUNT is filled with the current amount and MAX_AMOUNT with the total. The method
        /// for weeks differs only in its term, so a change to the parameters has to be made in
        /// both.
        /// </summary>
        public static void BattlePass_QuestContainer_TimeUnitAmount_Day(Localize label, int amount, int max) =>
            label.Show("UI/BattlePass_Missions_Day_Amount", ("MIN_AMOUNT", amount), ("MAX_AMOUNT", max));

        public static void BattlePass_QuestContainer_TimeUnitAmount_Week(Localize label, int amount, int max) =>
            label.Show("UI/BattlePass_Missions_Week_Amount", ("MIN_AMOUNT", amount), ("MAX_AMOUNT", max));

        /// <summary>For null the label is unchanged.</summary>
        public static void BattlePass_QuestContainerTitle(Localize label, string? questCategory)
        {
            // An empty category is treated like null, since it would give a term with a gap in the
            // middle.
            if (!string.IsNullOrEmpty(questCategory)) label.Show($"UI/BattlePass_MissionContainer_{questCategory}_title");
        }

        /// <summary>
        /// The term for "daily" ends in "title" with a small letter and those for other categories
        /// in "Title", so "weekly" gives "UI/BattlePass_Tooltip_MissionContainer_weekly_Title". The
        /// comparison is case-sensitive: "Daily" would get the capital. The container's own title
        /// above ends in "title" for each category.
        /// </summary>
        public static void BattlePass_QuestContainer_Tooltip_Title(Localize label, string questCategory) =>
            label.Show($"UI/BattlePass_Tooltip_MissionContainer_{questCategory}_{(questCategory == "daily" ? "title" : "Title")}");
    }
}
