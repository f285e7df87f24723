/*
 * Builds the tooltip of an upgrade and fills the two labels of the battle pass tooltip on the
 * battle screen. The tooltip of an applied upgrade is the inventory one with a separated line
 * added, so a change to the inventory tooltip shows in both.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

// What explains upgrades, books and the offer of a campaign's hero
public static partial class KalnLocalization
{
    public static partial class Tooltips
    {
        /// <summary>One that a hero has already.</summary>
        public static DynamicTooltipDefinition AppliedUpgrade(IUpgradeModel upgrade) => Inventory_Upgrade(upgrade).AddSeparator().AddInfo("UI/ApplyUnitUpgradePopup_UpgradeAlreadyApplied");

        public static DynamicTooltipDefinition Inventory_Upgrade(IUpgradeModel upgrade) => new DynamicTooltipDefinition()
            .AddTitle(text => text.Show(Upgrades.UpgradeNameTerm(upgrade.Id))).AddDescription(text => Upgrades.ColouredRarityNameWithUpgrade(text, upgrade.GetRarity())).AddSeparator()
            .Add(new DynamicTooltipUpgradeStat(upgrade.GetItemStat()));

        public static void BattlePass_BattleScreen_Info(Localize title, Localize description, int score)
        {
            title.Show("UI/BattlePass_Tooltip_Title_BattleScreen");
            // The score fills POINTS in the body; the title takes no parameter.
            description.Show("UI/BattlePass_Tooltip_Body_BattleScreen", ("POINTS", score));
        }
    }
}
