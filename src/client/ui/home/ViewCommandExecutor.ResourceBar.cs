/*
 * Passes requests of the screens on to the shared resource bar and the tabs, both of which are
 * fetched from the menus at each call. Most of the choice lies in two places: which counter takes
 * the third slot, depending on whether the player needs ammunition, and from where a gain flies to
 * its counter.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

public sealed partial class ViewCommandExecutor
{
    private ResourcesBar ResourcesBar => menus.resourcesBar.Get()!;

    public void ShowResourceBar(bool hidePlusIcons) => ResourcesBar.Show(hidePlusIcons);
    public void HideResourceBar() => ResourcesBar.Hide();
    /// <summary>
    /// Asks the bar only once it is instantiated. Before that the answer is false, so false does
    /// not prove that the bar is visible.
    /// </summary>
    public bool IsResourceBarHidden() => menus.resourcesBar.IsInstantiated() && ResourcesBar.IsHidden();
    public void EnableResourceBarInteraction() => ResourcesBar.EnableInteraction();
    public void DisableResourceBarInteraction() => ResourcesBar.DisableInteraction();
    public void ShowResourceBarDust(Action? dustPlusTappedCallback) => ResourcesBar.ShowDust(dustPlusTappedCallback);
    public void ShowResourceBarUnitResetTokens() => ResourcesBar.ShowUnitResetTokens();
    public void ShowResourceBarItemAscensionResource(ItemRarity rarity) => ResourcesBar.ShowItemAscensionResource(rarity);

    public void ShowResourceBarAbilityTokens(ResourceCategory resourceCategory, string grandAllianceId, Action closeCallback) =>
        ResourcesBar.ShowAbilityToken(resourceCategory, grandAllianceId, closeCallback);

    public void ShowResourceActionAmount(ResourceBarContentType resourceBarContentType, int amount) => ResourcesBar.ShowActionAmount(resourceBarContentType, amount);

    /// <summary>
    /// Gold and gems keep the outer slots; callers choose just the two between them.
    /// </summary>
    public void ShowResourceBarSlotsExclusively(ResourceBarSlot2? slot2, ResourceBarSlot3? slot3) =>
        ResourcesBar.ShowExclusively(ResourceBarSlot1.Gold, slot2, slot3, ResourceBarSlot4.Gems);

    public void ShowResourceBarMachinesOfWarAmmoInIfNecessary(ResourceBarSlot2? slot2)
    {
        // When no ammunition is needed, the bar stays as it is and slot2 is not applied either.
        // The method below sets the slots in both cases.
        if (NeedsAmmunition) ShowResourceBarSlotsExclusively(slot2, ResourceBarSlot3.MachinesOfWarAmmo);
    }

    public void ShowResourceBarMachinesOfWarAmmoOrAlternativeIfNecessary(ResourceBarSlot2? slot2, ResourceBarSlot3? alternative) =>
        ShowResourceBarSlotsExclusively(slot2, NeedsAmmunition ? ResourceBarSlot3.MachinesOfWarAmmo : alternative);

    /// <returns>Null when the counter is not visible. The gain then has to be shown in another way.</returns>
    public ManualResourceAnimationTrigger? QueueManualAnimationTriggeringOfResourceToBar(ResourceBarContentType resourceType, int amount) =>
        ResourcesBar.IsShown(resourceType) ? ResourcesBar.QueueManualAnimationTriggering(resourceType, amount) : null;

    /// <summary>
    /// Queues the gain and starts it at once. Unlike the method above, it does not check whether
    /// the counter is shown.
    /// </summary>
    public void ExecuteManualAnimationTriggeringOfResourceToBar(ResourceBarContentType resourceType, int amount, Transform source)
    {
        // A source without a rectangle has no place on the screen here, so the gain starts from
        // the middle of the display.
        var place = source is RectTransform rect ? rect.OnScreen().Center : Display.Size / 2;
        ResourcesBar.QueueManualAnimationTriggering(resourceType, amount).Execute(new(place, 0));
    }

    public void ShowTabs() => menus.tabs.Get()!.Show();
    public void HideTabs() => menus.tabs.Get()!.Hide();

    private bool NeedsAmmunition => menus.Player.UnitProgression.NeedsAmmunition();
}
