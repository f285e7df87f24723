/*
 * Carries out the player's commands for improving heroes and opens two related message popups. A
 * command changes the player's progress first and then updates the view, so the page reads the new
 * state. Most refresh all menus, but promotion and XP books leave the update to the hero's page
 * alone.
 */
using KalnMeta;

namespace KalnClient;

// Improving heroes. After each action the hero's page is updated, even when the action was refused.
public sealed partial class ViewCommandExecutor
{
    /// <summary>
    /// ApplyUpgrade returns the changed statistics, which the page receives after the refresh, when
    /// the menus already reflect the upgrade.
    /// </summary>
    public void ApplyUnitUpgrade(string unitId, int upgradeIndex)
    {
        var changedStats = menus.Player.UnitProgression.ApplyUpgrade(unitId, upgradeIndex);
        menus.Refresh();
        menus.heroDetails.Try(page => page.HandleUnitUpgradeApplied(upgradeIndex, changedStats));
    }

    public void CraftUnitUpgrade(IUpgradeModel upgradeModel)
    {
        menus.Player.UpgradeProgression.CraftUpgrade(upgradeModel.Id);
        menus.Refresh();
        menus.heroDetails.Try(page => page.HandleUnitUpgradeCrafted());
    }

    /// <summary>
    /// No call to the page is needed for effects: MachineOfWarAbilityUpgradeCostsWidget plays its
    /// own after this returns.
    /// </summary>
    public void UpgradeUnitAbility(string unitId, bool isPrimary)
    {
        menus.Player.UnitProgression.UpgradeAbility(unitId, isPrimary);
        menus.Refresh();
    }

    /// <summary>The page shows the new rank step by step, so that it must not be filled again before.</summary>
    public void PromoteUnit(string unitId)
    {
        menus.Player.UnitProgression.PromoteUnit(unitId);
        menus.heroDetails.Try(page => page.PlayPromotionTimeline());
    }

    /// <summary>
    /// Only the page's XP display is renewed here, without a refresh of the menus.
    /// </summary>
    public void ConsumeXpBook(string unitId, string xpBookId)
    {
        menus.Player.UnitProgression.ConsumeXpBook(unitId, xpBookId);
        menus.heroDetails.Try(page => page.RefreshXp());
    }

    /// <summary>
    /// Cancel just closes the popup, so onConfirm runs from the green button alone.
    /// </summary>
    public void ShowApplyXpBookWarningPopup(string consumableId, int usableXp, int wastedXp, Action onConfirm) => ShowGenericMessagePopup(
        title => KalnLocalization.Consumables.ConsumableName(title, consumableId),
        text => KalnLocalization.Ui.HeroDetailsScreen_ApplyXpBook_NotAllXpAppliedWarningPopup_Description(text, usableXp, wastedXp), null,
        GenericMessagePopup.ButtonConfig.TappableRedButton(null, KalnLocalization.Ui.Button_Cancel, CloseGenericMessagePopup),
        GenericMessagePopup.ButtonConfig.TappableGreenButton(null, KalnLocalization.Ui.ApplyButton, () =>
        {
            // Closing comes first, so that a popup opened by onConfirm is not closed at once.
            CloseGenericMessagePopup();
            onConfirm?.Invoke();
        }).Irrevocably(), null, null, null, null, showCloseButtons: true, usePlainTextComponent: false, canCloseSelf: true);

    /// <param name="minPowerLevel">The power level that heroes need; null when all may fight.</param>
    public void ShowNotEnoughUnitsPopup(int requiredAmount, int availableAmount, string grandAllianceId, int? minPowerLevel)
    {
        // A null power level is passed on as it is, and the text method has to handle it.
        ShowGenericMessagePopup(
            title => KalnLocalization.Waves.BattlePreviewPopup_NotEnoughUnits_Title(title, grandAllianceId),
            text => KalnLocalization.Waves.BattlePreviewPopup_NotEnoughUnits_Description(text, requiredAmount, availableAmount, minPowerLevel, grandAllianceId), null,
            GenericMessagePopup.ButtonConfig.TappableGreenButton(null, KalnLocalization.Ui.Button_OK, CloseGenericMessagePopup), null, null, null, null, null,
            showCloseButtons: false, usePlainTextComponent: false, canCloseSelf: true);
    }
}
