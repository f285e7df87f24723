using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class HeroReleaseScreenLoca
    {
        public static void EventCurrency_Tooltip(Localize label) => label.Show("UI/HeroReleaseScreen_EventCurrency_Tooltip");
        public static void ShardProgressBar_Tooltip(Localize label) => label.Show("UI/HeroReleaseScreen_ShardProgressBar_Tooltip");
        public static void ScorePointProgressBar_Tooltip(Localize label) => label.Show("UI/HeroReleaseScreen_ScorePointProgressBar_Tooltip");
        public static void Name(Localize title, string factionId) => title.Show("UI/HeroReleaseEvent_Name", ("FACTION", Units.FactionNameTerm(factionId)));
        public static void InfoTooltip(Localize label, string factionId, int weekAmount) =>
            label.Show("UI/HeroReleaseScreen_InfoTooltip", ("FACTION", Units.FactionNameTerm(factionId)), ("AMOUNT", weekAmount));
        public static void EventCurrencyBonus_Tooltip(Localize label, int eventCurrencyAmount) =>
            label.Show("UI/HeroReleaseScreen_EventCurrencyBonus_Tooltip", ("EVENT_CURRENCY_AMOUNT", eventCurrencyAmount));

        // Letters about an event that may be over: its names come from the faction.

        public static void Inbox_HeroReleaseEvent_Sender(Localize label, string factionId) => Letter(label, factionId, "UI/Inbox_HeroReleaseEvent_Sender");
        public static void Inbox_HeroReleaseEvent_EndConversion_Title(Localize label, string factionId) => Letter(label, factionId, "UI/Inbox_HeroReleaseEvent_EndConversion_Title");
        public static void Inbox_HeroReleaseEvent_EndConversion_Body(Localize label, string factionId) => Letter(label, factionId, "UI/Inbox_HeroReleaseEvent_EndConversion_Body");

        private static void Letter(Localize label, string factionId, string term)
        {
            HeroReleaseEventLocalizationParameterManager.SetParametersManually(label, factionId);
            label.Show(term, ("FACTION", Units.FactionNameTerm(factionId)));
        }
    }
}
