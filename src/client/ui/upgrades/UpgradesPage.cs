/*
 * Brings the game into a chosen state for upgrades and opens the matching popup, so that
 * developers can look at it. Each entry of States pairs a name with an action. Most actions go
 * through Open, which searches the player's heroes for a fitting slot, and the two tree states go
 * through OpenTree, which uses a fixed upgrade. Both change the local player's belongings on the
 * way, so states opened one after the other build on each other.
 */
using KalnMeta;

namespace KalnClient;

/// <summary>For developers: opens the popups that a tap on a slot for upgrades leads to.</summary>
public sealed class UpgradesPage : MenuPage
{
    public const string Ready = "Ready", Missing = "Missing", Level = "Level", Parts = "Parts", Craft = "Craft", Tree = "Tree", All = "All", Part = "Part",
        HeldTooEarly = "Held too early", MadeTooEarly = "Parts held too early";

    public override string Name => "upgrades";

    protected override (string, Action<MenuSystems>)[] States =>
    [
        (Ready, menus => Open(menus, OperationRequirements.Ready, isCraftable: false)),
        (Missing, menus => Open(menus, OperationRequirements.MissingObject, isCraftable: false)),
        (Level, menus => Open(menus, OperationRequirements.MissingExtraRequirements, isCraftable: false)),
        (HeldTooEarly, menus => Open(menus, OperationRequirements.MissingExtraRequirements, isCraftable: false, isHeld: true)),
        (Parts, menus => Open(menus, OperationRequirements.MissingDependencies, isCraftable: true)),
        (Part, menus =>
        {
            // Opens the popup of the upgrade with its parts missing, then presses on until the
            // apply popup is visible, five times at most.
            Open(menus, OperationRequirements.MissingDependencies, isCraftable: true);
            // The missing part may be a part of a part.
            for (var depth = 0; depth < 5 && menus.applyUpgrade.Get()!.IsHidden(); depth++) menus.craftableUpgrades.Get()!.Debug_DoApplyOrCraftOrPressMissingIngredient();
        }),
        (Craft, menus => Open(menus, OperationRequirements.Ready, isCraftable: true)),
        (MadeTooEarly, menus => Open(menus, OperationRequirements.MissingExtraRequirements, isCraftable: true, isHeld: true)),
        (Tree, menus => OpenTree(menus, "upgHpR011", "upgHpR009")),
        (All, menus => OpenTree(menus, "upgHpR011", "upgHpR009", "upgHpR009")),
    ];

    /// <summary>Opens an upgrade with a part that is made of others, for a player who has some of the parts.</summary>
    private void OpenTree(MenuSystems menus, params ReadOnlySpan<string> parts)
    {
        menus.viewCommandExecutor.ToHome(false);
        menus.Player.resourceProgression.AddResourceLocally(ResourceType.gold, 10_000);
        // An id that is listed twice is added twice, which is how All differs from Tree.
        foreach (var part in parts) menus.Player.UpgradeProgression.AddUpgradeLocally(part, 1);
        menus.viewCommandExecutor.ShowCraftableUnitUpgradePopup(menus.Player.UpgradeProgression.GetUpgrade("upgHpR011C"), 1);
    }

    /// <summary>Opens the first slot of a hero that is in this state. The heroes grow until there is one.</summary>
    private void Open(MenuSystems menus, OperationRequirements state, bool isCraftable, bool isHeld = false)
    {
        var player = menus.Player;
        Grow(30);
        menus.viewCommandExecutor.ToHome(false);
        // Heroes of the highest rank are tried first. If no slot fits, the home page stays without
        // a popup.
        foreach (var hero in player.UnitProgression.GetUnlockedUnits().OrderByDescending(hero => hero.GetRank()))
        {
            foreach (var upgrade in hero.GetUpgrades())
            {
                if (upgrade.Applied || player.UpgradeProgression.IsCraftable(upgrade.UpgradeId!) != isCraftable) continue;
                // Parts are added before the check below, because its result depends on them. A
                // slot that needs no crafting gets one piece of the upgrade itself. Slots that
                // then fail the check leave their parts with the player.
                if (isHeld || state == OperationRequirements.Ready)
                    foreach (var part in isCraftable ? player.UpgradeProgression.GetCraftableIngredients(upgrade.UpgradeId!)! : [new(upgrade.UpgradeId!, 1)])
                        player.UpgradeProgression.AddUpgradeLocally(part.Id, part.Amount);
                // The result has to match exactly, so a held upgrade whose hero lacks the level is
                // found by MissingExtraRequirements.
                if (hero.CanUpgradeBeApplied(upgrade.Index) != state) continue;
                if (isCraftable) menus.viewCommandExecutor.ShowCraftableUnitUpgradePopup(hero, upgrade, null!);
                else menus.viewCommandExecutor.ShowApplyUnitUpgradePopup(hero, upgrade);
                return;
            }
        }
    }
}
