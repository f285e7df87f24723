namespace KalnClient;

public sealed partial class ViewCommandExecutor
{
    public void ToInitialScreenAfterLoading(bool inhibitOpeningQuestScreen)
    {
        // The map shows what a battle has changed.
        foreach (var campaign in menus.Player.campaignProgressions.IterateOverAllCampaigns())
        {
            if (campaign.GetLastCampaignBattleData() == null) continue;
            ToCampaign(false, campaign.CampaignType, null, null);
            return;
        }
        ToHome(false);
    }
}
