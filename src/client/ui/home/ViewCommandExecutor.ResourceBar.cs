using Engine;
using KalnMeta;

namespace KalnClient;

public sealed partial class ViewCommandExecutor
{
    private ResourcesBar ResourcesBar => menus.resourcesBar.Get()!;

    public void ShowResourceBar(bool hidePlusIcons) => ResourcesBar.Show();
    public void HideResourceBar() => ResourcesBar.Hide();
    public void EnableResourceBarInteraction() => ResourcesBar.EnableInteraction();
    public void DisableResourceBarInteraction() => ResourcesBar.DisableInteraction();
    public void ShowResourceBarUnitResetTokens() => ResourcesBar.ShowUnitResetTokens();

    /// <returns>None when the counter is not there: the player has to see the gain in another way.</returns>
    public ManualResourceAnimationTrigger? QueueManualAnimationTriggeringOfResourceToBar(ResourceBarContentType resourceType, int amount) =>
        ResourcesBar.IsShown(resourceType) ? ResourcesBar.QueueManualAnimationTriggering(resourceType, amount) : null;

    public void ExecuteManualAnimationTriggeringOfResourceToBar(ResourceBarContentType resourceType, int amount, Transform source)
    {
        var place = source is RectTransform rect ? rect.OnScreen().Center : Display.Size / 2;
        ResourcesBar.QueueManualAnimationTriggering(resourceType, amount).Execute(new(place, 0));
    }
}
