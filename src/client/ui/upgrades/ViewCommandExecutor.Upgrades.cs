/*
 * Connects the upgrade popups with the player's progression. The Show methods choose a view from
 * what the hero and the player have, and hand the popup its callbacks. TryApply and Craft run from
 * those callbacks: they ask for the requirements at that moment, then either issue the command or
 * show what is missing. Reopen actions repeat a Show call with the same arguments, so the view is
 * built again from the current state.
 */
using KalnMeta;

namespace KalnClient;

// Applying, making and finding upgrades for heroes
public sealed partial class ViewCommandExecutor
{
    public void ShowApplyUnitUpgradePopup(IUnitModel unit, UnitUpgrade upgrade, bool openInUpgradeFinder)
    {
        var (popup, model) = (menus.applyUpgrade.Get()!, menus.Player.UpgradeProgression.GetUpgrade(upgrade.UpgradeId!));
        // The order of the checks matters: a hero who misses the extra requirement gets the level
        // view even if the player owns the upgrade. After that, an amount of 1 or more gives the
        // applicable view, and 0 the view for a missing upgrade.
        if (unit.CanUpgradeBeApplied(upgrade.Index) == OperationRequirements.MissingExtraRequirements)
            popup.ShowMissingXpLevel(unit, upgrade.Index, CheatApplied, model, unit.GetUpgradeLevelRequirement(upgrade.Index), Close, Again);
        else if (model.GetAmount() > 0) popup.ShowApplicable(unit, upgrade.Index, model, () => TryApply(unit, upgrade.Index, popup), CheatApplied, SelectUnit, Close, Again);
        else popup.ShowNoUpgrade(unit, upgrade.Index, CheatApplied, model, Close, Again);

        // Runs the whole choice again, so a different view may open, for example the applicable
        // one once the player has obtained the upgrade.
        void Again() => ShowApplyUnitUpgradePopup(unit, upgrade, openInUpgradeFinder);
        void Close() => popup.AnimateHide();
        void CheatApplied()
        {
            // The pages are refreshed here because the cheat does not pass through TryApply.
            menus.Refresh();
            Close();
        }
    }

    public void ShowWhereToFindUpgradePopup(IUpgradeModel upgrade, Action? onClose) => menus.applyUpgrade.Get()!.ShowWhereToFind(upgrade, onClose);

    public void ShowCraftableUnitUpgradePopup(IUnitModel unit, UnitUpgrade upgrade, CraftableUpgradeIngredientPath? craftableUpgradeIngredientPath)
    {
        var popup = menus.craftableUpgrades.Get()!;
        // Keeps the path, so that reopening returns to the same ingredient and not to the upgrade
        // itself.
        popup.Reopen = () => ShowCraftableUnitUpgradePopup(unit, upgrade, craftableUpgradeIngredientPath);
        // The reopen action given to Find uses the path just tapped, not the one this popup was
        // opened with, so the player comes back to the ingredient being looked for.
        CraftableUpgradesPopup.Actions actions = new(
            SelectUnit, () => TryApply(unit, upgrade.Index, popup), Craft, popup.AnimateHide, (path, isBack) => Find(unit, path, isBack, () => ShowCraftableUnitUpgradePopup(unit, upgrade, path)));
        // A null path means the upgrade itself is shown; otherwise the popup starts at the
        // ingredient the path leads to.
        if (craftableUpgradeIngredientPath != null) popup.ShowIngredientFind(unit, craftableUpgradeIngredientPath, upgrade.Index, actions);
        else popup.Show(unit, menus.Player.UpgradeProgression.GetUpgrade(upgrade.UpgradeId!), upgrade.Index, actions);
    }

    public void ShowCraftableUnitUpgradePopup(IUpgradeModel upgradeModel, int? neededAmount)
    {
        var popup = menus.craftableUpgrades.Get()!;
        popup.Reopen = () => ShowCraftableUnitUpgradePopup(upgradeModel, neededAmount);
        // No hero is involved here, so the apply action is null and Find gets a null unit. Find
        // returns through the Reopen action set above.
        popup.ShowCraftingOnly(upgradeModel, new(SelectUnit, null, Craft, popup.AnimateHide, (path, isBack) => Find(null, path, isBack, popup.Reopen)), neededAmount);
    }

    /// <summary>
    /// The model shown is that of the ingredient at which the path aims, not that of the upgrade
    /// being crafted.
    /// </summary>
    public void ShowFindIngredientUpgradePopup(
        IUnitModel? unit, CraftableUpgradeIngredientPath craftableUpgradeIngredientPath, Action? onHide, bool openInUpgradeFinder, Action? onBackButtonClosed) => menus.applyUpgrade.Get()!.ShowIngredientVariant(
        unit, menus.Player.UpgradeProgression.GetUpgrade(craftableUpgradeIngredientPath.TargetUpgradeIngredient.Id), craftableUpgradeIngredientPath, SelectUnit, onHide, onBackButtonClosed);

    /// <summary>Opens the popup of a missing part over that of its upgrade.</summary>
    /// <param name="reopen">Opens both popups again when the player returns from another page.</param>
    private void Find(IUnitModel? unit, CraftableUpgradeIngredientPath path, bool isBack, Action reopen)
    {
        var popup = menus.craftableUpgrades.Get()!;
        // Going back refreshes the crafting popup but keeps it on its present level, unlike the
        // refresh after crafting.
        Self.ShowFindIngredientUpgradePopup(unit, path, popup.ImmediatelyHide, isBack, () => popup.Refresh(goToParentIfParentIsRefreshable: false));
        menus.applyUpgrade.Get()!.Reopen = reopen;
    }

    /// <param name="popup">The popup in which the player has tapped the button.</param>
    private void TryApply(IUnitModel unit, int upgradeIndex, PanelPopup popup)
    {
        // Checked at the tap, because the state may have changed since the popup opened. Only
        // Ready applies the upgrade and closes the popup directly; for missing gold the closing is
        // handed on as a callback, and the other cases just show a message. A result not listed
        // does nothing.
        switch (unit.CanUpgradeBeApplied(upgradeIndex))
        {
            case OperationRequirements.Ready:
                Self.ApplyUnitUpgrade(unit.Id, upgradeIndex);
                popup.AnimateHide();
                break;
            case OperationRequirements.MissingResources: Self.ShowNotEnoughResourcesPopup(ResourceType.gold, popup.AnimateHide); break;
            case OperationRequirements.MissingObject: Self.ShowSimpleMessagePopup(KalnLocalization.Ui.ApplyUnitUpgradePopup_MissingUpgrade); break;
            case OperationRequirements.MissingExtraRequirements: Self.ShowSimpleMessagePopup("UI/ApplyUnitUpgradePopup_MissingRequirementMessage"); break;
            case OperationRequirements.MissingDependencies: Self.ShowSimpleMessagePopup(KalnLocalization.Ui.CraftableUpgradesPopup_NotEnoughIngredients); break;
        }
    }

    private void Craft(IUpgradeModel upgrade)
    {
        var popup = menus.craftableUpgrades.Get()!;
        switch (menus.Player.UpgradeProgression.CanUpgradeBeCrafted(upgrade.Id))
        {
            case OperationRequirements.Ready:
                Self.CraftUnitUpgrade(upgrade);
                // A crafted ingredient may be what its parent was waiting for, so the popup is
                // allowed to move up to the parent here.
                popup.Refresh(goToParentIfParentIsRefreshable: true);
                break;
            case OperationRequirements.MissingResources: Self.ShowNotEnoughResourcesPopup(ResourceType.gold, popup.AnimateHide); break;
            case OperationRequirements.MissingDependencies: Self.ShowSimpleMessagePopup(KalnLocalization.Ui.CraftableUpgradesPopup_NotEnoughIngredients); break;
        }
    }

    /// <summary>Opens the page of another hero who can use the upgrade.</summary>
    private void SelectUnit(IUnitModel unit)
    {
        // Both popups are closed, since this callback is given to each of them and the ingredient
        // view can lie over the crafting popup.
        menus.applyUpgrade.Try(popup => popup.AnimateHide());
        menus.craftableUpgrades.Try(popup => popup.AnimateHide());
        ToHeroCollectionTab(unit.Id);
    }
}
