/*
 * Builds texts for events that start, end or fill up their tokens, and one label for a gift from a
 * guild member. The event methods return finished strings instead of filling a label, so names go
 * in as translated text from UnitShortName or FactionName, not as terms. The gift message works on
 * a label and can pass a term for the upgrade.
 */
using Engine;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Notifications
    {
        public static string LinearHeroEventStart(string heroId) => HudTexts.Get("LocalNotifications/lhe_start", ("UNIT", Units.UnitShortName(heroId)));
        public static string LinearHeroEventEnd(string heroId) => HudTexts.Get("LocalNotifications/lhe_end", ("UNIT", Units.UnitShortName(heroId)));
        public static string LinearHeroEventTokensFull(string heroId) =>
            HudTexts.Get("LocalNotifications/lhe_tokens_full", ("UNIT", Units.UnitShortName(heroId)));
        public static string HeroReleaseEventStart(string heroId, string factionId) =>
            HudTexts.Get("LocalNotifications/hre_start", ("UNIT", Units.UnitShortName(heroId)), ("FACTION", Units.FactionName(factionId)));
        /// <summary>
        /// The week is written as it comes in, with no shift, so the caller passes the number that
        /// players should read.
        /// </summary>
        public static string HeroReleaseEventWeekEnd(int week, string factionId) =>
            HudTexts.Get("LocalNotifications/hre_week_end", ("AMOUNT", $"{week}"), ("FACTION", Units.FactionName(factionId)));
        public static string HeroReleaseEventEnd(string factionId) => HudTexts.Get("LocalNotifications/hre_end", ("FACTION", Units.FactionName(factionId)));
        public static string LegendaryEventStart(string heroId, string factionId) =>
            HudTexts.Get("LocalNotifications/leg_start", ("UNIT", Units.UnitShortName(heroId)), ("FACTION", Units.FactionName(factionId)));
        public static string LegendaryEventEnd(string factionId) => HudTexts.Get("LocalNotifications/leg_end", ("FACTION", Units.FactionName(factionId)));
        public static string BattlePassEventStarted() => HudTexts.Get("LocalNotifications/battle_pass_season_started");
        public static string BattlePassEventEndingSoon() => HudTexts.Get("LocalNotifications/battle_pass_season_ending_soon");
        /// <summary>
        /// Takes the generated string and lets the event's manager fill in the placeholders; the
        /// result can be null, so callers must be ready for that. The end message works the same
        /// way.
        /// </summary>
        public static string? SeasonalEventStart() => SeasonalEventEventLocalizationParameterManager.ReplaceParametersManually(ScriptLocalization.LocalNotifications.seasonal_event_start);
        public static string? SeasonalEventEnd() => SeasonalEventEventLocalizationParameterManager.ReplaceParametersManually(ScriptLocalization.LocalNotifications.seasonal_event_end);
        /// <summary>
        /// The player's name goes through PlayerText.Of before it enters the text, unlike the
        /// upgrade, which goes in as a term.
        /// </summary>
        public static void GuildGiftingDonationReceived(Localize label, string upgradeId, int amount, string playerName) =>
            label.Show("UI/Notifications_GuildGiftingDonationReceived", ("UPGRADE_NAME", Upgrades.UpgradeNameTerm(upgradeId)), ("AMOUNT", amount), ("PLAYER_NAME", PlayerText.Of(playerName)));
    }
}
