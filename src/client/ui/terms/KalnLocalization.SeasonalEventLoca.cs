/*
 * Puts the texts of the seasonal event on labels: its screen, tabs, quests, teaser and letters.
 * Many methods show one fixed term, while others build the key from a quest category, quest type
 * or theme, so a new value of these needs terms whose keys match exactly. The letters about the
 * end of the event all go through Letter, which prepares the label for the theme before it shows
 * the term.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class SeasonalEventLoca
    {
        public static void ScorePointProgressBar_Tooltip(Localize label) => label.Show("UI/SeasonalEventScreen_ScorePointProgressBar_Tooltip");
        public static void ScorePointProgressBar_Tooltip_Survival(Localize label) => label.Show("UI/SeasonalEventScreen_ScorePointProgressBar_Tooltip_Survival");
        public static void CurrentScoreHeader(Localize label) => label.Show("UI/SeasonalEvent_Current_EventPoints");
        public static void GracePeriod_Description(Localize label) => label.Show("UI/SeasonalEventScreen_Title_GracePeriod_Description");
        public static void HubTabs(Localize label, int tabIndex)
        {
            // Known tabs are 0, 1 and 2. For another index the switch gives null, the pattern does
            // not match, and the label keeps its text. The leaderboard tab reuses a term of the
            // survival mode.
            if (tabIndex switch { 0 => "UI/SeasonalEvent_Tabs_Progress", 1 => "UI/SeasonalEvent_Tabs_Missions", 2 => "UI/Survival_Tab_Label_Leaderboard", _ => null } is { } term) label.Show(term);
        }

        public static void Name(Localize title) => title.Show("UI/SeasonalEventScreen_Title");
        public static void EventCurrencyBonus_Tooltip(Localize label, int eventCurrencyAmount) =>
            label.Show("UI/SeasonalEvent_EventCurrencyBonus_Tooltip", ("EVENT_CURRENCY_AMOUNT", eventCurrencyAmount));
        /// <summary>
        /// The category becomes part of the key as it is, without the check for empty values that
        /// QuestContainerTitle makes, so callers need to pass a real category.
        /// </summary>
        public static void QuestContainer_Tooltip_Body(Localize label, string questCategory) =>
            label.Show($"UI/SeasonalEvent_Tooltip_QuestContainer_{questCategory}_Body");
        /// <summary>
        /// The time is turned into text here, so the label receives a finished string and does not
        /// count down by itself.
        /// </summary>
        public static void QuestContainer_Tooltip_Info(Localize label, TimeSpan remainingTime) =>
            label.Show("UI/SeasonalEvent_Tooltip_QuestContainer_Info", ("TIME", Time.DaysOrHoursOrMinutesOrLessThanMinuteTimeFormat(remainingTime)));
        public static void Interstitial_SubTitle(Localize label) => label.Show("UI/SeasonalEvent_Interstitial_SubTitle");

        // Texts of letters. The event may be over, so that its names are taken from the theme.

        public static void Inbox_End_Sender(Localize label, string theme) => Letter(label, theme, "Sender");

        /// <summary>
        /// The headline uses the part "Title", so its key is Inbox/Title_SeasonalEventEndRewards_
        /// followed by the theme.
        /// </summary>
        public static void Inbox_End_Headline(Localize label, string theme) => Letter(label, theme, "Title");
        /// <summary>
        /// Of the three letter texts only the body has numbers: the converted amount and its
        /// maximum.
        /// </summary>
        public static void Inbox_ConversionEnd_Body(Localize label, string theme, int amount, int maxAmount) => Letter(label, theme, "Body", ("AMOUNT", amount), ("MAX_AMOUNT", maxAmount));

        /// <summary>For an empty category the label is unchanged.</summary>
        public static void QuestContainerTitle(Localize label, string? questCategory)
        {
            // Null or empty would otherwise build a key with no category in it.
            if (!string.IsNullOrEmpty(questCategory)) label.Show($"UI/SeasonalEvent_QuestContainer_{questCategory}_title");
        }

        /// <summary>
        /// The tooltip has the same title as the container, and so the same rule for an empty
        /// category.
        /// </summary>
        public static void QuestContainer_Tooltip_Title(Localize label, string? questCategory) => QuestContainerTitle(label, questCategory);

        /// <summary>
        /// An empty offer name leads to the text about the finished event for Premium quests only.
        /// Other quest types take the term with their type in its key, whatever the offer name is.
        /// </summary>
        public static void QuestTypeLockedFlyout(Localize label, QuestType questType, string offerNameTerm)
        {
            // Done before the branch, so that it applies to both texts.
            FixParametersNotBeingReplaced(label);
            // The offer that unlocks these quests is not sold any more, as the event is over.
            if (questType == QuestType.Premium && offerNameTerm == "") LegendaryEvent.EventIsOver(label);
            else label.Show($"Quests/QuestType_{questType}_SeasonalEventQuestLocked_Flyout", ("OFFER_NAME", offerNameTerm));
        }

        /// <summary>
        /// Builds a letter's key from part and theme: "Body" with theme X gives
        /// Inbox/Body_SeasonalEventEndRewards_X. Sender and headline pass no parameters, which
        /// gives an empty span.
        /// </summary>
        private static void Letter(Localize label, string theme, string part, params ReadOnlySpan<(string Name, object? Value)> parameters)
        {
            // Ties the label to the theme that was passed in, not to a running event. This and the
            // next call come before Show, so the label is prepared when its term is set.
            SeasonalEventEventLocalizationParameterManager.SetParametersManually(label, theme);
            FixParametersNotBeingReplaced(label);
            label.Show($"Inbox/{part}_SeasonalEventEndRewards_{theme}", parameters);
        }

        public static void TeaserGameModeButtonFlyout(Localize label) => label.Show("UI/SeasonalEvent_Teaser_DidntStartYet");
        public static void Teaser_StartsIn(Localize label) => label.Show("UI/SeasonalEvent_Teaser_StartsIn");
        public static void GracePeriod_GameModeButton(Localize label) => label.Show("UI/SeasonalEventScreen_Title_GracePeriod_GameModeButton");
    }
}
