using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class LinearHeroEvent
    {
        public static void Inbox_End_Sender(Localize label) => label.Show("UI/LinearHeroEvent_Inbox_Sender");
        public static void Inbox_BonusOffer_Sender(Localize label) => label.Show("Offers/LinearHeroEvent_SpecialOffer_AdventureOffer_Inbox_Sender");
        public static void Inbox_BonusOffer_Title(Localize label) => label.Show("Offers/LinearHeroEvent_SpecialOffer_AdventureOffer_Inbox_Title");
        public static void LinearHeroEvent_RefillTokens_ConfirmationPopup_Title(Localize label) => label.Show("UI/LinearHeroEvent_RefillTokens_ConfirmationPopup_Title");
        public static void LinearHeroEvent_RefillTokens_ConfirmationPopup_Description(Localize label) => label.Show("UI/LinearHeroEvent_RefillTokens_ConfirmationPopup_Description");
        public static void LinearHeroEvent_BPPBES_InfoTooltip(Localize label) => label.Show("UI/LinearHeroEvent_BPPBES_InfoTooltip");
        public static void LinearHeroEvent_BPP_NotEnoughUnits_Title(Localize label) => label.Show("UI/LinearHeroEvent_BPP_NotEnoughUnits_Title");
        public static void Inbox_End_Headline(Localize label, string unitId) =>
            label.Show("UI/LinearHeroEvent_Inbox_Headline", ("EVENT_HERO", Units.UnitShortNameTerm(unitId)));
        public static void Inbox_End_Body(Localize label, string unitId, int amount, int maxAmount) =>
            label.Show("UI/LinearHeroEvent_Inbox_Body", ("EVENT_HERO", Units.UnitShortNameTerm(unitId)), ("AMOUNT", amount), ("MAX_AMOUNT", maxAmount));
        public static void Inbox_BonusOffer_Body(Localize label, string unitId) =>
            label.Show("Offers/LinearHeroEvent_SpecialOffer_AdventureOffer_Inbox_Body", ("EVENT_HERO", Units.UnitShortNameTerm(unitId)));
        public static void RarityWithEncounter(Localize label, Rarity rarity, int battleIndex) =>
            label.Show("UI/LinearHeroEvent_RarityWithEncounter_Title", ("RARITY", Ui.ColouredRarityNameTerm(rarity)), ("INDEX", battleIndex + 1));
        public static void BattleTitle(Localize label, int battleIndex) => label.Show("UI/LinearHeroEvent_BattleContainer_Title", ("INDEX", battleIndex + 1));
        public static void LinearHeroEvent_BPP_InfoTooltip_LightningVictory(Localize label, int amount) =>
            label.Show("UI/LinearHeroEvent_BPP_InfoTooltip_LightningVictory", ("AMOUNT", amount));
        public static void LinearHeroEvent_BPP_NotEnoughUnits_Description(Localize label, int minAmount, int availableAmount) =>
            label.Show("UI/LinearHeroEvent_BPP_NotEnoughUnits_Description", ("AVAILABLE_AMOUNT", availableAmount), ("MIN_AMOUNT", minAmount));
        public static void LinearHeroEvent_BPP_InfoTooltip_StarRating(Localize label, int amount) =>
            label.Show("UI/LinearHeroEvent_BPP_InfoTooltip_StarRating", ("AMOUNT", amount));
        public static void LinearHeroEvent_MilestoneTooltip(Localize label, int currentVictories, int requiredVictories) =>
            label.Show("UI/LinearHeroEvent_MilestoneTooltip", ("CURRENT", currentVictories), ("REQUIRED", requiredVictories));
        public static void LootLocation_Encounter_Description(Localize label, string unitId, int encounterIndex) =>
            label.Show("UI/LootLocation_LinearHeroEvent_Title", ("EVENT_HERO", Units.UnitShortNameTerm(unitId)), ("BATTLE_NUM", encounterIndex + 1));
        public static void LootLocation_Crate_Title(Localize label, string unitId) =>
            label.Show("UI/LootLocation_LinearHeroEvent_Title", ("EVENT_HERO", Units.UnitShortNameTerm(unitId)));
        public static void LootLocation_Crate_Description(Localize label, string unitId) =>
            label.Show("UI/LootLocation_LinearHeroEvent_Crate_Description", ("EVENT_HERO", Units.UnitShortNameTerm(unitId)));
    }
}
