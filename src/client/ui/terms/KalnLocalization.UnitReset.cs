using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class UnitReset
    {
        public static void UnitReset_Confirmation_Popup_Title(Localize label) => label.Show("UI/UnitReset_Confirmation_Popup_Title");
        public static void UnitReset_Summary_Popup_Title(Localize label) => label.Show("UI/UnitReset_Summary_Popup_Title");
        public static void UnitReset_Summary_Popup_Description(Localize label) => label.Show("UI/UnitReset_Summary_Popup_Description");
        public static void UnitReset_Summary_Popup_Button_Continue(Localize label) => label.Show("UI/UnitReset_Summary_Popup_Button_Continue");
        public static void UnitReset_Summary_Popup_Preview_Title(Localize label, string unitId) =>
            label.Show("UI/UnitReset_Summary_Popup_Preview_Title", ("UNIT_NAME", Units.UnitShortNameTerm(unitId)));
        public static void UnitReset_Summary_Popup_Preview_Title_Rarity(Localize label, UnitRarity rarity) =>
            label.Show("UI/UnitReset_Summary_Popup_Preview_Title_Rarity", ("RARITY", Units.ColouredRarityNameTerm(rarity)));
    }
}
