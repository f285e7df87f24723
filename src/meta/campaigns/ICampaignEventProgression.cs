namespace KalnMeta;

/// <summary>Campaigns of a live event.</summary>
public interface ICampaignEventProgression
{
    LiveEventState GetLiveEventState();
    LiveEventId? GetCurrentLiveEventId();

    /// <summary>The campaign of the event that the player has chosen.</summary>
    string GetEventCampaignId();
    bool CanClaimEventPointReward();

    /// <summary>The hardest battles are open.</summary>
    bool IsExtremisUnlocked(string campaignId);
}
