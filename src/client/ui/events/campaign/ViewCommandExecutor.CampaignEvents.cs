/*
 * Opens the preview of a campaign event's battle, raids its location and shows the rewards for the
 * event's points. A raid runs through one chain of checks that either returns loot or tells the
 * player what is lacking, and the rewards screen calls back into the same chain for each repeat.
 * The state from before a battle is shared through the menus: a first raid without loot clears it,
 * while one with loot leaves it in place. The rewards popup is separate from this and only reads
 * the player's progress.
 */
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Lives as long as the menus, whereas the preview command is created anew for each call.
    /// </summary>
    internal ShowCampaignEventCampaignViewCommand CampaignEventMap { get; } = new();
}

// Campaign events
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
        if (RaidCampaignEvent(battleData.Config, isLightningRaid) is not { } loot)
        {
            // Nothing has changed, so that the map has nothing to animate.
            menus.CampaignEventMap.ResetBeforeBattleData();
            return;
        }
        // The preview closes only once there is loot; after a failed check it stays open.
        menus.campaignEventPreview.Try(popup => popup.ImmediatelyHide());
        // The callback is handed to the screen and not called here, so a raid without loot never
        // reports that raiding has finished.
        menus.raidRewardsScreen.Get()!.Show(new RaidRewardsScreen.CampaignEventViewData(
            loot, CampaignEvent.GetCampaignTokenProgression(battleData.Config.Location), GameMode.CampaignEvent, Again, battleData.Config.StaminaCost, CampaignEvent.GetRaidingTicketCost(isLightningRaid),
            onRaidingFinished, null, upgrade, craftableUpgradeIngredientPath));

        void Again()
        {
            // A repeat without loot keeps the rewards already on the screen and the saved state,
            // because the first raid did change something.
            if (RaidCampaignEvent(battleData.Config, isLightningRaid) is { } more) menus.raidRewardsScreen.Get()!.AppendRewards(more);
        }
    }

    /// <summary>Null when the player lacks something for the raid, which is then shown.</summary>
    private LootResult? RaidCampaignEvent(CampaignEventBattleConfigData battle, bool isLightningRaid)
    {
        // Only the first failed check is shown: a player without stamina and tickets sees just the
        // stamina popup. A location without token progression has no limit of attempts here.
        if (!CampaignEvent.IsLiveEventVisible()) Self.ShowSimpleMessagePopup(KalnLocalization.LegendaryEvent.EventIsOver);
        else if (!CampaignEvent.HasStaminaToPlayBattle(battle.Location, null)) Self.ShowStaminaProductPopup();
        else if (!CampaignEvent.HasTicketsToRaidBattle(battle.Location, isLightningRaid)) ShowOutOfRaidTicketsPopup();
        else if (CampaignEvent.GetCampaignTokenProgression(battle.Location) is { } attempts && !attempts.CanSpendDefaultAmount())
            Self.ShowSimpleMessagePopup(ShowCampaignBattlePreviewPopupCommand.WhyNoAttempt(attempts.IsLastDay(forRaids: true)));
        else return CampaignEvent.RaidLocation(battle.Location, cameFromWhereToFind: false, isLightningRaid);
        return null;
    }
}

public static class CampaignEventRewards
{
    /// <summary>Shows all rewards for the event's points. When they are always the same chest, it shows what the next one can contain.</summary>
    public static void ShowCampaignEventRewards(this IViewCommandExecutor commands, UserProgression player)
    {
        var (campaignEvent, tracks) = (player.CampaignEventProgression, player.TieredProgressRewardsProgression);
        if (campaignEvent.GetTieredRewardEventModuleDataComponent() is not { } track) return;
        // Each step must bring a chest: 10 chests for 10 models open the chest popup, 9 for 10 the
        // list of milestones. Requiring more than 0 keeps an empty track, where 0 equals 0, out of
        // this branch.
        if (tracks.GetMilestoneChestTiers(track.uuid) is { Chests.Count: > 0 and var chests } && chests == tracks.GetModels(track.uuid).Count)
        {
            // Without any progress the ladder starts at level 0.
            ChestTiers ladder = new() { TierIndex = campaignEvent.GetTieredRewardsProgress()?.CurrentProgression.level ?? 0 };
            foreach (var chest in campaignEvent.GetMilestoneChestRewards()) ladder.AddChestTierData(chest, new());
            commands.ShowGenericChestContentPopup(ladder);
            return;
        }
        tracks.TryGetCurrentProgress(track.uuid, out var points);
        commands.ShowMilestoneRewardsPopup(campaignEvent.GetMilestoneRewards(), points);
    }
}
