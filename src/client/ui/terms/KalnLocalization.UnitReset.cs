/*
 * Fills the labels of the popups for resetting a unit: confirmation, summary, preview and error.
 * Unit names and rarities come from Units as terms, not as translated text, and are passed as
 * parameters of the popup's own term. The confirmation text depends on whether the unit is an
 * event character, and the error text on whether the error has a message of its own.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class UnitReset
    {
        public static void UnitReset_Confirmation_Popup_Title(Localize label) => label.Show("UI/UnitReset_Confirmation_Popup_Title");
        public static void UnitReset_Summary_Popup_Title(Localize label) => label.Show("UI/UnitReset_Summary_Popup_Title");
        public static void UnitReset_Summary_Popup_Description(Localize label) => label.Show("UI/UnitReset_Summary_Popup_Description");
        public static void UnitReset_Summary_Popup_Button_Continue(Localize label) => label.Show("UI/UnitReset_Summary_Popup_Button_Continue");
        /// <summary>
        /// A unit without a translated short name appears here as "Units/NotLocalized", which
        /// UnitShortNameTerm returns in that case.
        /// </summary>
        public static void UnitReset_Summary_Popup_Preview_Title(Localize label, string unitId) =>
            label.Show("UI/UnitReset_Summary_Popup_Preview_Title", ("UNIT_NAME", Units.UnitShortNameTerm(unitId)));
        public static void UnitReset_Summary_Popup_Preview_Title_Rarity(Localize label, UnitRarity rarity) =>
            label.Show("UI/UnitReset_Summary_Popup_Preview_Title_Rarity", ("RARITY", Units.ColouredRarityNameTerm(rarity)));

        /// <param name="starAmount">The number of stars that an event's hero keeps; null for other heroes.</param>
        public static void UnitReset_Confirmation_Popup_Description(Localize label, string unitId, UnitRarity baseRarity, int? starAmount, bool isEventCharacter)
        {
            FixParametersNotBeingReplaced(label);
            var (name, rarity) = (Units.UnitShortNameTerm(unitId), Units.ColouredRarityNameTerm(baseRarity));
            // The flag picks the text, not starAmount; a null amount for an event character is
            // shown as 0. The rarity is called RARITY in this text but BASE_RARITY in the other,
            // so the placeholders of the two translations aren't interchangeable.
            if (isEventCharacter) label.Show("UI/UnitReset_Confirmation_Popup_Description_EventCharacter", ("RARITY", rarity), ("AMOUNT", starAmount ?? 0), ("UNIT_NAME", name));
            else label.Show("UI/UnitReset_Confirmation_Popup_Description", ("BASE_RARITY", rarity), ("UNIT_NAME", name));
        }

        public static void UnitResetError(Localize label, UnitResetError error, string unitId, string? factionId)
        {
            // Both managers set their parameters on the label before a text is chosen, whatever
            // the error is, and factionId may be null.
            LegendaryEventLocalizationParameterManager.SetParametersManually(label, factionId);
            HeroReleaseEventLocalizationParameterManager.SetParametersManually(label, factionId);
            // The enum is qualified because the plain name would mean this method inside an
            // expression. The error's name becomes part of the term, as in
            // "UI/UnitReset_Confirmation_Error_UnitCurrentlyPartOfHRE", so renaming a value
            // changes the key, and a new message needs both a term and an entry here.
            if (error is KalnMeta.UnitResetError.UnitCurrentlyPartOfHRE or KalnMeta.UnitResetError.UnitCurrentlyPartOfLEG)
                label.Show($"UI/UnitReset_Confirmation_Error_{error}", ("UNIT_NAME", Units.UnitShortNameTerm(unitId)));
            else label.Show("UI/UnitReset_Connection_Message_Server_Error");
        }
    }
}
