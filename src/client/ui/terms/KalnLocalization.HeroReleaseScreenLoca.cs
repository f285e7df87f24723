/*
 * Writes the texts of the hero release event: its screen, teaser button, interstitial and inbox
 * letters. Each method gives a label one key and, where needed, named parameters. Faction, unit
 * and rarity ids are first turned into keys by Units, and the label translates those while filling
 * the text. The inbox methods share Letter, which sets the label's event parameters from a faction
 * before showing the term. Nothing is stored here, and the caller decides which state of the event
 * or progress bar applies.
 */
using Engine;
using KalnBattle;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class HeroReleaseScreenLoca
    {
        public static void EventCurrency_Tooltip(Localize label) => label.Show("UI/HeroReleaseScreen_EventCurrency_Tooltip");
        public static void LeaderboardPosition_Tooltip(Localize label) => label.Show("UI/HeroReleaseScreen_LeaderboardPosition_Tooltip");
        public static void ShardProgressBar_Tooltip(Localize label) => label.Show("UI/HeroReleaseScreen_ShardProgressBar_Tooltip");
        public static void ScorePointProgressBar_Tooltip(Localize label) => label.Show("UI/HeroReleaseScreen_ScorePointProgressBar_Tooltip");
        public static void ShardProgressBar_Subtitle_Promote(Localize label) => label.Show("UI/HeroReleaseScreen_ShardProgressBar_Subtitle_Promote");
        /// <summary>
        /// The event has no name of its own in the arguments; it is named after the faction, whose
        /// key goes into one common term.
        /// </summary>
        public static void Name(Localize title, string factionId) => title.Show("UI/HeroReleaseEvent_Name", ("FACTION", Units.FactionNameTerm(factionId)));
        public static void WeeklyProgressTooltip(Localize label, int day) => label.Show("UI/HeroReleaseScreen_WeeklyProgressTooltip", ("DAY", day));
        public static void InfoTooltip(Localize label, string factionId, int weekAmount) =>
            label.Show("UI/HeroReleaseScreen_InfoTooltip", ("FACTION", Units.FactionNameTerm(factionId)), ("AMOUNT", weekAmount));
        public static void EventCurrencyBonus_Tooltip(Localize label, int eventCurrencyAmount) =>
            label.Show("UI/HeroReleaseScreen_EventCurrencyBonus_Tooltip", ("EVENT_CURRENCY_AMOUNT", eventCurrencyAmount));
        /// <summary>
        /// The rarity uses the coloured variant of its name, as in the unlock subtitle below. The
        /// promote subtitle takes no rarity, because its text names none.
        /// </summary>
        public static void ShardProgressBar_Subtitle_Ascend(Localize label, UnitRarity rarity) =>
            label.Show("UI/HeroReleaseScreen_ShardProgressBar_Subtitle_Ascend", ("RARITY", Units.ColouredRarityNameTerm(rarity)));
        public static void ShardProgressBar_Subtitle_Unlock(Localize label, UnitRarity rarity) =>
            label.Show("UI/HeroReleaseScreen_ShardProgressBar_Subtitle_Unlock", ("RARITY", Units.ColouredRarityNameTerm(rarity)));
        public static void GracePeriod_Description(Localize label, string factionId) =>
            label.Show("UI/HeroReleaseScreen_GracePeriod_Description", ("FACTION", Units.FactionNameTerm(factionId)));
        /// <summary>
        /// Takes long values, unlike the shard bar's ints, and always shows both numbers; there is
        /// no separate text for a full bar.
        /// </summary>
        public static void ScorePointProgressBar_Text(Localize label, long current, long max) =>
            label.Show("UI/HeroReleaseScreen_ScorePointProgressBar_Text", ("CURRENT", current), ("MAX", max));
        /// <summary>
        /// Uses the short unit name, as the interstitial does, but the parameter is called UNIT
        /// here and HERO_NAME there. Translations depend on these names, so they can't be unified
        /// in code alone.
        /// </summary>
        public static void HeroDetailsScreen_UnlockText(Localize label, string unitId, string factionId) =>
            label.Show("UI/HeroReleaseEvent_HeroDetailsScreen_UnlockText", ("UNIT", Units.UnitShortNameTerm(unitId)), ("FACTION", Units.FactionNameTerm(factionId)));
        public static void Interstitial_InfoText(Localize label, string unitId, string factionId) =>
            label.Show("UI/HeroRelease_Interstitial_Info", ("HERO_NAME", Units.UnitShortNameTerm(unitId)), ("FACTION", Units.FactionNameTerm(factionId)));

        // Texts of letters. The event may be over, so that its names are taken from the faction.

        public static void Inbox_HeroReleaseEvent_Sender(Localize label, string factionId) => Letter(label, factionId, "UI/Inbox_HeroReleaseEvent_Sender");

        public static void Inbox_HeroReleaseEvent_EndConversion_Title(Localize label, string factionId) => Letter(label, factionId, "UI/Inbox_HeroReleaseEvent_EndConversion_Title");
        public static void Inbox_HeroReleaseEvent_EndConversion_Body(Localize label, string factionId) => Letter(label, factionId, "UI/Inbox_HeroReleaseEvent_EndConversion_Body");

        /// <summary>
        /// Common path of the inbox texts, which differ only in their term. A new letter text
        /// should go through here too, so that it doesn't depend on a running event.
        /// </summary>
        private static void Letter(Localize label, string factionId, string term)
        {
            // Must come before Show, so that the label already has the parameters of this
            // faction's event when the term is filled in.
            HeroReleaseEventLocalizationParameterManager.SetParametersManually(label, factionId);
            label.Show(term, ("FACTION", Units.FactionNameTerm(factionId)));
        }

        public static void TeaserGameModeButtonFlyout(Localize label) => label.Show("UI/HeroReleaseEvent_Teaser_DidntStartYet");
        public static void Tabs_Progress(Localize label) => label.Show("UI/HeroReleaseScreen_Tabs_Progress");
        public static void Tabs_Leaderboard(Localize label) => label.Show("UI/HeroReleaseScreen_Tabs_Leaderboard");
        public static void DailyPayout_Tooltip(Localize label) => label.Show("UI/HeroReleaseScreen_DailyPayout_Tooltip");
        public static void Leaderboard_DailyPayout_Tooltip(Localize label) => label.Show("UI/HeroReleaseScreen_Leaderboard_DailyPayout_Tooltip");

        /// <param name="max">The number of shards for the next step; null after the last one.</param>
        public static void ShardProgressBar_Text(Localize label, int current, int? max)
        {
            // Null is the only sign that no further step exists. With 30 and 80 the label shows
            // progress towards 80; with 30 and null it uses the full text, which gets just the
            // current count and no MAX.
            if (max is { } needed) label.Show("UI/HeroReleaseScreen_ShardProgressBar_Text", ("CURRENT", current), ("MAX", needed));
            else label.Show("UI/HeroReleaseScreen_ShardProgressBar_Text_Full", ("CURRENT", current));
        }

        /// <summary>
        /// The locked and the teaser name are separate terms for the same game mode button; the
        /// caller picks one by the event's state.
        /// </summary>
        public static void LockedGameModeButtonName(Localize label) => label.Show("UI/GameMode_Screen_HeroReleaseEvent_Locked_Title");
        public static void TeaserGameModeButtonName(Localize label) => label.Show("UI/HeroReleaseEvent_Teaser_StartsIn");
    }
}
