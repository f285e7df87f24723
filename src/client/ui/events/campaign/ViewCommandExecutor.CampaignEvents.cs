using KalnBattle;
using KalnMeta;

namespace KalnClient;

public sealed partial class MenuSystems
{
    internal ShowCampaignEventCampaignViewCommand CampaignEventMap { get; } = new();
}

// Campaigns of an event
public sealed partial class ViewCommandExecutor
{
    private ICampaignEventProgression CampaignEvent => menus.Player.CampaignEventProgression;

    public void ShowCampaignEventPreviewPopup(
        CampaignEventBattleData battleData, Action<ShowCampaignEventCampaignViewCommand.BeforeBattleData> saveBeforeBattleData, Action onRaidingFinished, IUpgradeModel? upgrade,
        CraftableUpgradeIngredientPath? craftableUpgradeIngredientPath, string? eventCampaignId) =>
        new ShowCampaignEventBattlePreviewPopupCommand(menus).Execute(battleData, saveBeforeBattleData, onRaidingFinished, upgrade, craftableUpgradeIngredientPath, eventCampaignId);

    // Raids

    public void RaidCampaignEventLocation(
        CampaignEventBattleData battleData, Action onRaidingFinished, bool isLightningRaid, IUpgradeModel? upgrade, CraftableUpgradeIngredientPath? craftableUpgradeIngredientPath)
    {
        if (!CampaignEvent.IsLiveEventVisible() || RaidCampaignEvent(battleData.Config, isLightningRaid) is not { } loot) return;
        menus.campaignEventPreview.Try(popup => popup.ImmediatelyHide());
        menus.raidRewardsScreen.Get()!.Show(new RaidRewardsScreen.CampaignEventViewData(
            loot, CampaignEvent.GetCampaignTokenProgression(battleData.Config.Location), GameMode.CampaignEvent, Again, battleData.Config.StaminaCost, CampaignEvent.GetRaidingTicketCost(isLightningRaid),
            onRaidingFinished, null, upgrade, craftableUpgradeIngredientPath));

        void Again()
        {
            if (RaidCampaignEvent(battleData.Config, isLightningRaid) is { } more) menus.raidRewardsScreen.Get()!.AppendRewards(more);
        }
    }

    /// <summary>None when the player lacks something, which is said then.</summary>
    private LootResult? RaidCampaignEvent(CampaignEventBattleConfigData battle, bool isLightningRaid)
    {
        if (!CampaignEvent.HasStaminaToPlayBattle(battle.Location, null)) Self.ShowStaminaProductPopup();
        else if (!CampaignEvent.HasTicketsToRaidBattle(battle.Location, isLightningRaid)) ShowOutOfRaidTicketsPopup();
        else if (CampaignEvent.GetCampaignTokenProgression(battle.Location)?.CanSpendDefaultAmount() == false) Self.ShowSimpleMessagePopup("UI/NotEnoughResources_campaignBattleTokens_Description");
        else return CampaignEvent.RaidLocation(battle.Location, cameFromWhereToFind: false, isLightningRaid);
        return null;
    }
}

public static class CampaignEventRewards
{
    /// <summary>All that the points of the event bring, from the first to the last.</summary>
    public static void ShowCampaignEventRewards(this IViewCommandExecutor commands, UserProgression player)
    {
        if (player.CampaignEventProgression.GetTieredRewardEventModuleDataComponent() is not { } track) return;
        player.TieredProgressRewardsProgression.TryGetCurrentProgress(track.uuid, out var points);
        commands.ShowMilestoneRewardsPopup(player.CampaignEventProgression.GetMilestoneRewards(), points);
    }
}
