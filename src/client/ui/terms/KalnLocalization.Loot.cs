using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class Loot
    {
        public static string ItemAscensionResource(string rarityId) => $"Loot/itemAscensionResources_{rarityId}";

        public static partial class DropTablePopup
        {
            public static void DroptableRewardPopup_Disclaimer_Hardcoded(Localize label) => label.Show("UI/DropChancePopup_Disclaimer");
            public static void DroptableRewardPopup_Disclaimer_BattlePass(Localize label) => label.Show("UI/DroptableRewardPopup_Disclaimer_BattlePass");
            public static void DroptableRewardPopup_Disclaimer_BattlePassStarter(Localize label) => label.Show("UI/DroptableRewardPopup_Disclaimer_BattlePassStarter");
            public static void DroptableRewardPopup_TrackLabel_CrateContents(Localize label) => label.Show("UI/DroptableRewardPopup_TrackLabel_CrateContents");
            public static void DroptableRewardPopup_TrackLabel_DropChances(Localize label) => label.Show("UI/DroptableRewardPopup_TrackLabel_DropChances");
            public static void DroptableRewardPopup_TrackLabel_OfferContents(Localize label) => label.Show("UI/DroptableRewardPopup_TrackLabel_OfferContents");
            public static void DroptableRewardPopup_TrackLabel_BattlePass_Premium(Localize label) => label.Show("UI/DroptableRewardPopup_TrackLabel_BattlePass_Premium");
            public static void DroptableRewardPopup_TrackLabel_BattlePass_StarterPass(Localize label) => label.Show("UI/DroptableRewardPopup_TrackLabel_BattlePass_StarterPass");
            public static void DroptableRewardPopup_TrackLabel_BattlePass_ExtraPremium(Localize label) => label.Show("UI/DroptableRewardPopup_TrackLabel_BattlePass_ExtraPremium");
        }
    }
}
