using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class BattlePass
    {
        public static void BattlePassStarter_Button_Flyout_ClaimAllRewards(Localize label) => label.Show("UI/BattlePassStarter_Button_Flyout_ClaimAllRewards");
        public static void BattlePass_Claim_ClaimEarlierRewardsFirst(Localize label) => label.Show("UI/BattlePass_Claim_ClaimEarlierRewardsFirst");
        public static void BattlePass_Claim_Claimed(Localize label) => label.Show("UI/BattlePass_Claim_Claimed");
        public static void BattlePass_Claim_GetPremium_Flyout(Localize label) => label.Show("UI/BattlePass_Claim_GetPremium_Flyout");
        public static void BattlePass_Claim_GetExtraPremium_Flyout(Localize label) => label.Show("UI/BattlePass_Claim_GetExtraPremium_Flyout");
        public static void BattlePassStarter_Booster_Label(Localize label, string formattedTime) =>
            label.Show("UI/BattlePassStarter_Booster_Label", ("TIME_LEFT", formattedTime));
        public static void BattlePass_OfferButton(Localize label, bool extraPremium) =>
            label.Show(extraPremium ? "UI/BattlePass_ExtraPremium_Banner_Button" : "UI/BattlePass_Title");
        public static void BattlePassStarter_Teaser_Disclaimer(Localize label, string unitId) =>
            label.Show("UI/BattlePassStarter_Teaser_Disclaimer", ("UNIT", Units.UnitShortNameTerm(unitId)));
        public static void BattlePass_QuestContainer_Tooltip_Body(Localize label, string questCategory) =>
            label.Show($"UI/BattlePass_Tooltip_MissionContainer_{questCategory}_Body");
        public static void BattlePass_QuestContainer_Tooltip_Info(Localize label, TimeSpan remainingTime) =>
            label.Show("UI/BattlePass_Tooltip_MissionContainer_Info", ("TIME", Time.DaysOrHoursOrMinutesOrLessThanMinuteTimeFormat(remainingTime)));
        public static void BattlePass_Missions_Empty_new_missions(Localize label, string formattedTime) =>
            label.Show("UI/BattlePass_Missions_Empty_new_missions", ("TIME", formattedTime));
        public static void BattlePass_SeasonEnding_RefreshTime(Localize label, string formattedTime) =>
            label.Show("UI/BattlePass_SeasonEnding_RefreshTime", ("TIME", formattedTime));
    }
}
