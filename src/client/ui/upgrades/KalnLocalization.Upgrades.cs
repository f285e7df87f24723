/*
 * Picks the term for a text from the state it is given and hands it to a label with its named
 * parameters. The parameter names belong to the terms, so the two have to be changed together.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class Ui
    {
        /// <summary>
        /// Owning exactly enough is not missing: 4 of 5 takes the missing term, 5 of 5 the plain
        /// one.
        /// </summary>
        public static void Ingredient_Amount(Localize label, int owned, int needed) =>
            label.Show(owned < needed ? "UI/Ingredient_Amount_Missing" : "UI/Ingredient_Amount", ("AMOUNT", owned), ("NEEDED_AMOUNT", needed));
    }

    public static partial class Items
    {
        public static string ItemTypeTerm(ItemType itemType) => Ui.ItemSlotNameTerm(itemType);
    }

    public static partial class Upgrades
    {
        /// <summary>
        /// The style name is built from the name of the enum member, so renaming a member also
        /// changes which style is asked for.
        /// </summary>
        public static void ColouredRarityNameWithUpgrade(Localize label, UpgradeRarity upgradeRarity) =>
            label.Show("Upgrades/ColouredRarityName_WithUpgrade", ("RARITY_STYLE", $"Rarity_{upgradeRarity}"), ("RARITY", RarityNameTerm(upgradeRarity)));
    }

    public static partial class LoadingScreens
    {
    }

    public static partial class UnitReset
    {
        /// <param name="starAmount">Of a hero who belongs to an event.</param>
        public static void UnitReset_Confirmation_Popup_Description(Localize label, string unitId, UnitRarity baseRarity, int? starAmount, bool isEventCharacter)
        {
            FixParametersNotBeingReplaced(label);
            var (name, rarity) = (Units.UnitShortNameTerm(unitId), Units.ColouredRarityNameTerm(baseRarity));
            // The two terms name the rarity differently, RARITY here and BASE_RARITY below; only
            // this one takes the stars, with null shown as 0.
            if (isEventCharacter) label.Show("UI/UnitReset_Confirmation_Popup_Description_EventCharacter", ("RARITY", rarity), ("AMOUNT", starAmount ?? 0), ("UNIT_NAME", name));
            else label.Show("UI/UnitReset_Confirmation_Popup_Description", ("BASE_RARITY", rarity), ("UNIT_NAME", name));
        }

        public static void UnitResetError(Localize label, UnitResetError error, string unitId, string? factionId)
        {
            // Both managers get the label and the faction before any text is shown, whichever
            // error it is.
            LegendaryEventLocalizationParameterManager.SetParametersManually(label, factionId);
            HeroReleaseEventLocalizationParameterManager.SetParametersManually(label, factionId);
            // These two errors have a term of their own, whose key ends in the name of the error;
            // the others share one general message that does not name the hero.
            if (error is KalnMeta.UnitResetError.UnitCurrentlyPartOfHRE or KalnMeta.UnitResetError.UnitCurrentlyPartOfLEG)
                label.Show($"UI/UnitReset_Confirmation_Error_{error}", ("UNIT_NAME", Units.UnitShortNameTerm(unitId)));
            else label.Show("UI/UnitReset_Connection_Message_Server_Error");
        }
    }
}
