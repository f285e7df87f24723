/*
 * Writes the texts of the linear hero event: its screens, battle tooltips, letters, offers and
 * loot locations. The methods hold no state; they choose a term and fill its named parameters,
 * with hero and rarity names passed as terms from Units and Ui. Battles and encounters come in as
 * indexes from zero and are shown from one. LootLocation_Encounter_Title is different, as it joins
 * several translated texts and so has to translate the names itself before it sets the label's raw
 * text.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class LinearHeroEvent
    {
        /// <summary>
        /// This and the following methods without further arguments show a fixed term, so the text
        /// can be changed in the tables alone, as long as it needs no parameter.
        /// </summary>
        public static void Inbox_End_Sender(Localize label) => label.Show("UI/LinearHeroEvent_Inbox_Sender");
        public static void Inbox_BonusOffer_Sender(Localize label) => label.Show("Offers/LinearHeroEvent_SpecialOffer_AdventureOffer_Inbox_Sender");
        public static void Inbox_BonusOffer_Title(Localize label) => label.Show("Offers/LinearHeroEvent_SpecialOffer_AdventureOffer_Inbox_Title");
        public static void ClearPreviousTier(Localize label) => label.Show("UI/LinearHeroEvent_Screen_LockedTier_Flyout");
        public static void ClearPreviousBattle(Localize label) => label.Show("UI/LinearHeroEvent_BattleContainer_LockedSubtitle");
        public static void TeaserGameModeButtonFlyout(Localize label) => label.Show("UI/LinearHeroEvent_GameModeButton_Flyout");
        public static void LinearHeroEvent_RefillTokens_ConfirmationPopup_Title(Localize label) => label.Show("UI/LinearHeroEvent_RefillTokens_ConfirmationPopup_Title");
        public static void LinearHeroEvent_RefillTokens_ConfirmationPopup_Description(Localize label) => label.Show("UI/LinearHeroEvent_RefillTokens_ConfirmationPopup_Description");
        public static void LinearHeroEvent_BPPBES_InfoTooltip(Localize label) => label.Show("UI/LinearHeroEvent_BPPBES_InfoTooltip");
        public static void LinearHeroEvent_BPP_NotEnoughUnits_Title(Localize label) => label.Show("UI/LinearHeroEvent_BPP_NotEnoughUnits_Title");
        public static void Inbox_BonusOffer_InfoTooltip_Title(Localize label) => label.Show("Offers/LinearHeroEvent_SpecialOffer_AdventureOffer_InfoTooltip_Title");
        /// <summary>
        /// EVENT_HERO receives the term of the hero's short name and not the name itself. The
        /// placeholder is spelled the same in all texts here that name the hero, so renaming it
        /// means changing the code and every table.
        /// </summary>
        public static void Inbox_End_Headline(Localize label, string unitId) =>
            label.Show("UI/LinearHeroEvent_Inbox_Headline", ("EVENT_HERO", Units.UnitShortNameTerm(unitId)));
        public static void Inbox_End_Body(Localize label, string unitId, int amount, int maxAmount) =>
            label.Show("UI/LinearHeroEvent_Inbox_Body", ("EVENT_HERO", Units.UnitShortNameTerm(unitId)), ("AMOUNT", amount), ("MAX_AMOUNT", maxAmount));
        public static void Inbox_BonusOffer_Body(Localize label, string unitId) =>
            label.Show("Offers/LinearHeroEvent_SpecialOffer_AdventureOffer_Inbox_Body", ("EVENT_HERO", Units.UnitShortNameTerm(unitId)));
        public static void GameModeButtonName(Localize title, string unitId) =>
            title.Show("UI/LinearHeroEvent_GameModeButton_Headline", ("EVENT_HERO", Units.UnitShortNameTerm(unitId)));
        /// <summary>
        /// The rarity's own term is the whole text here, whereas MainScreenTierCapped places the
        /// same term inside a longer text.
        /// </summary>
        public static void MainScreenTierName(Localize label, Rarity rarity) => label.Show(Ui.ColouredRarityNameTerm(rarity));
        public static void MainScreenTierCapped(Localize label, Rarity rarity) =>
            label.Show("UI/LinearHeroEvent_Screen_Rarity", ("RARITY", Ui.ColouredRarityNameTerm(rarity)));
        /// <summary>
        /// The index counts from zero, so battleIndex 0 is shown as battle 1. A caller that has
        /// already added one would show a number too high.
        /// </summary>
        public static void RarityWithEncounter(Localize label, Rarity rarity, int battleIndex) =>
            label.Show("UI/LinearHeroEvent_RarityWithEncounter_Title", ("RARITY", Ui.ColouredRarityNameTerm(rarity)), ("INDEX", battleIndex + 1));
        public static void BattleTitle(Localize label, int battleIndex) => label.Show("UI/LinearHeroEvent_BattleContainer_Title", ("INDEX", battleIndex + 1));
        public static void LinearHeroEvent_BPP_InfoTooltip_LightningVictory(Localize label, int amount) =>
            label.Show("UI/LinearHeroEvent_BPP_InfoTooltip_LightningVictory", ("AMOUNT", amount));
        /// <summary>
        /// The minimum comes first in the signature and the available number second. Both are ints,
        /// so only the parameter names in the text keep them apart.
        /// </summary>
        public static void LinearHeroEvent_BPP_NotEnoughUnits_Description(Localize label, int minAmount, int availableAmount) =>
            label.Show("UI/LinearHeroEvent_BPP_NotEnoughUnits_Description", ("AVAILABLE_AMOUNT", availableAmount), ("MIN_AMOUNT", minAmount));
        public static void LinearHeroEvent_BPP_InfoTooltip_StarRating(Localize label, int amount) =>
            label.Show("UI/LinearHeroEvent_BPP_InfoTooltip_StarRating", ("AMOUNT", amount));
        public static void LinearHeroEvent_Deployment_HeroMissing(Localize label, string heroIdNeeded) =>
            label.Show("UI/LinearHeroEvent_Deployment_HeroMissing_Flyout", ("EVENT_HERO", Units.UnitShortNameTerm(heroIdNeeded)));
        /// <summary>
        /// The unit may be null here, unlike in the methods for letters and offers, and is passed
        /// on to UnitShortNameTerm as it is. The null check must therefore not be expected from
        /// this method.
        /// </summary>
        public static void BattleUnitDeploymentHud_LinearHeroEvent(Localize label, string? unitId, Rarity rarity) =>
            label.Show("UI/LinearHeroEvent_Deployment_Header", ("RARITY", Ui.ColouredRarityNameTerm(rarity)), ("EVENT_HERO", Units.UnitShortNameTerm(unitId)));
        /// <summary>
        /// Both numbers are shown as passed; the victories are not capped at the required number
        /// here.
        /// </summary>
        public static void LinearHeroEvent_MilestoneTooltip(Localize label, int currentVictories, int requiredVictories) =>
            label.Show("UI/LinearHeroEvent_MilestoneTooltip", ("CURRENT", currentVictories), ("REQUIRED", requiredVictories));
        /// <summary>
        /// The encounter's index is turned into a number from one: encounterIndex 4 fills
        /// BATTLE_NUM with 5.
        /// </summary>
        public static void LootLocation_Encounter_Description(Localize label, string unitId, int encounterIndex) =>
            label.Show("UI/LootLocation_LinearHeroEvent_Title", ("EVENT_HERO", Units.UnitShortNameTerm(unitId)), ("BATTLE_NUM", encounterIndex + 1));
        public static void LootLocation_Crate_Title(Localize label, string unitId) =>
            label.Show("UI/LootLocation_LinearHeroEvent_Title", ("EVENT_HERO", Units.UnitShortNameTerm(unitId)));
        public static void LootLocation_Crate_Description(Localize label, string unitId) =>
            label.Show("UI/LootLocation_LinearHeroEvent_Crate_Description", ("EVENT_HERO", Units.UnitShortNameTerm(unitId)));
        public static void Inbox_BonusOffer_InfoTooltip_TitleDescription(Localize label, string heroId) =>
            label.Show("Offers/LinearHeroEvent_SpecialOffer_AdventureOffer_InfoTooltip_Description", ("EVENT_HERO", Units.UnitShortNameTerm(heroId)));
        public static void AdventureBundleOfferStickerText(Localize label, string heroId) =>
            label.Show("Offers/LinearHeroEvent_SpecialOffer_AdventureOffer_Sticker", ("EVENT_HERO", Units.UnitShortNameTerm(heroId)));
        public static void AdventureBundleOfferSummaryText(Localize label, string heroId) =>
            label.Show("Offers/LinearHeroEvent_SpecialOffer_AdventureOffer_Subtitle", ("EVENT_HERO", Units.UnitShortNameTerm(heroId)));
        /// <summary>
        /// The type's name normally ends the term, but NoDamageTakenByAnyHero uses the ending
        /// "Perfect_Run". Renaming another type in code therefore changes its term, and the text
        /// must be renamed with it.
        /// </summary>
        public static void LinearHeroEvent_BPP_InfoTooltip_BattleObjective(Localize label, BattleObjective battleObjective) => ShowObjective(
            label, "UI/LinearHeroEvent_BPP_InfoTooltip_" + (battleObjective.ObjectiveType == BattleObjectiveType.NoDamageTakenByAnyHero ? "Perfect_Run" : $"{battleObjective.ObjectiveType}"), battleObjective);
        /// <summary>
        /// Takes the same arguments as the header for the linear hero event, and also accepts a
        /// null unit, but shows the survival text.
        /// </summary>
        public static void BattleUnitDeploymentHud_Survival(Localize label, string? unitId, Rarity rarity) =>
            label.Show("UI/Survival_Deploy_Info", ("RARITY", Ui.ColouredRarityNameTerm(rarity)), ("EVENT_HERO", Units.UnitShortNameTerm(unitId)));

        /// <param name="isAnniversary">Whether it is an anniversary, for which the label keeps its own text.</param>
        public static void InfoTooltip(Localize label, bool isAnniversary)
        {
            // For an anniversary the method returns without touching the label, so the label must
            // already have its text by then.
            if (!isAnniversary) label.Show("UI/LinearHeroEvent_GameMode_InfoTooltip_Description");
        }

        /// <summary>Writes a title such as "Rare - Rancivor, battle 3".</summary>
        public static void LootLocation_Encounter_Title(Localize label, string unitId, int encounterIndex, Rarity rarity)
        {
            // The title is made of two texts with a dash between them, so no single term can be
            // given to Show. The parameters are collected here and filled in when the raw text is
            // set.
            StringReplaceParameters parameters = new();
            // The name is translated here, as this value goes into raw text; a bare term could
            // appear to the player as it is.
            parameters.AddOrReplaceParameter("EVENT_HERO", GetTranslatedString(Units.UnitShortNameTerm(unitId)));
            // The index counts from zero, so encounterIndex 2 becomes the text "3".
            parameters.AddOrReplaceParameter("BATTLE_NUM", $"{encounterIndex + 1}");
            // The rarity is translated first and the encounter's title second, and the parameters
            // are applied to the joined text. The result is fixed text without a term of its own.
            SetRawTextWithComposition(label, $"{GetTranslatedString(Ui.ColouredRarityNameTerm(rarity))} - {GetTranslatedString("UI/LootLocation_LinearHeroEvent_Encounter_Title")}", parameters);
        }
    }
}
