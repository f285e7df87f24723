/*
 * Raids campaign locations, which yields loot without loading a battle. Both public raid methods
 * go through Raid, which checks the costs and carries out the raid, and they stop when it returns
 * null. RaidLocation opens the rewards screen and gives it a callback to RaidAgainLocation, which
 * adds the next loot to that screen.
 */
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// Raids
public sealed partial class ViewCommandExecutor
{
    public void RaidLocation(
        string campaignId, int index, CampaignType campaignType, Action? onBackButtonPressed, IUpgradeModel? upgrade, CraftableUpgradeIngredientPath? craftableUpgradeIngredientPath)
    {
        if (Raid(campaignId, index, campaignType) is not var (campaign, loot)) return;
        // Reached only after a successful raid, so a refused one leaves the preview popup as it
        // is.
        menus.battlePreviewPopup.Try(popup => popup.ImmediatelyHide());
        menus.raidRewardsScreen.Get()!.Show(new RaidRewardsScreen.CampaignViewData(
            loot, campaignId, index, campaignType, campaign.GetTokenProgression(index), campaignType.ToGameMode(), () => RaidAgainLocation(campaignId, index, campaignType),
            campaign.GetCampaignBattle(index)!.staminaCost, campaign.GetTicketsCostToRaidLocation(), null, onBackButtonPressed, upgrade, craftableUpgradeIngredientPath));
        menus.Refresh();
    }

    /// <summary>
    /// Expects the rewards screen to have been filled by RaidLocation, since it appends loot and
    /// passes no campaign data.
    /// </summary>
    public void RaidAgainLocation(string campaignId, int index, CampaignType campaignType)
    {
        if (Raid(campaignId, index, campaignType) is not var (_, loot)) return;
        menus.raidRewardsScreen.Get()!.AppendRewards(loot);
        menus.Refresh();
    }

    public void ShowOutOfRaidTicketsPopup() => Self.ShowGenericMessagePopup(
        null, static text => text.Show("UI/NotEnoughResources_raidTickets_Description"), null,
        GenericMessagePopup.ButtonConfig.TappableTurquoiseButton(null, static text => text.Show("UI/ApplyUnitUpgradePopup_FindButton_Title"), () =>
        {
            CloseGenericMessagePopup();
            Self.ShowWhereToFindResourcePopup(ResourceCategory.Global, ResourceType.raidTicket.ToConfigString());
        }), GenericMessagePopup.ButtonConfig.TappableGreenButton(null, null, CloseGenericMessagePopup));

    /// <summary>Null when the player lacks something for the raid, which is then shown.</summary>
    private (ICampaignProgression Campaign, LootResult Loot)? Raid(string campaignId, int index, CampaignType campaignType)
    {
        if (menus.Player.campaignProgressions.GetCampaign(campaignType, campaignId) is not { } campaign) return null;
        // The ticket popup appears only when stamina suffices. With too little stamina, CanPay
        // decides, even if tickets are lacking too. It runs before the raid, so false from it
        // means RaidLocation is not called; a raid without loot also ends in null.
        if (campaign.HasStaminaToPlayCampaignBattle(index) && !campaign.HasTicketsToRaidBattle(index)) ShowOutOfRaidTicketsPopup();
        else if (ShowCampaignBattlePreviewPopupCommand.CanPay(menus, campaign, index) && campaign.RaidLocation(index) is { } loot) return (campaign, loot);
        return null;
    }
}
