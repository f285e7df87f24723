/*
 * Opens the event's screen and battle preview, and carries out raids. A raid asks the event for
 * the loot, adds the player's bonus to it and then starts the animations of the rewards.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

// Machines of war events
public sealed partial class ViewCommandExecutor
{
    private IMachinesOfWarEventProgression MachinesOfWar => menus.Player.MachinesOfWarEventProgression;

    public void ShowMachinesOfWarEventScreen() => Navigation.ToMachinesOfWarEvent();

    public void ShowMachinesOfWarEventBattlePreviewPopup(
        int tierIndex, int nodeOrBattleIndex, Action<ShowMachinesOfWarCampaignViewCommand.BeforeBattleData> saveBeforeBattleData,
        ShowMachinesOfWarCampaignViewCommand showMachinesOfWarCampaignViewCommand, Action? onBackButtonPressed, Action? onCloseButtonPressed) =>
        new ShowMachinesOfWarEventBattlePreviewPopupCommand(menus).Execute(
            tierIndex, nodeOrBattleIndex, saveBeforeBattleData, showMachinesOfWarCampaignViewCommand, onBackButtonPressed, onCloseButtonPressed);

    public bool RaidMachinesOfWarEventLocation(int tierIndex, int battleIndex, Transform rewardsOrigin)
    {
        // No loot means that the raid did not take place. The caller relies on false here to save
        // no earlier state and show no success message.
        if (MachinesOfWar.RaidLocation(tierIndex, battleIndex) is not { } loot) return false;
        loot = menus.Player.LootProgression.AddResourceBonusAmount(loot, LootSource.MachinesOfWar);
        // Rewards fly from the given place if it has a rectangle on the screen, otherwise from the
        // middle of the display.
        var origin = rewardsOrigin is RectTransform place ? place.OnScreen().Center : Display.Size / 2;
        foreach (var (trigger, _) in Self.QueueManualAnimationTriggeringOfAllRewardResources(loot.Rewards.Select(it => it.Reward).OfType<Reward>())) trigger?.Execute(new(origin.X, origin.Y, 0));
        return true;
    }
}
