/*
 * Holds what a campaign event knows: the campaigns on offer, the chosen one with its configuration
 * and the player's state, and the points that battles are worth. The event's progress is not kept
 * in the module itself but in the state of the chosen campaign, which the progress methods read
 * and write. Configuration and state each have one battle list per difficulty, joined by node
 * index.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>The data of an event with several small campaigns, of which the player chooses one.</summary>
public class CampaignEventModuleData : LiveEventProgressionDataModule, ITieredProgressRewardsEventProgress
{
    /// <summary>
    /// Null while no campaign is chosen; SelectCampaignEvent fills it from the server's answer.
    /// </summary>
    public SelectedCampaignEventDataDto? selectedCampaign;
    public CampaignEventsProgressPointsConfigDto? progressPoints;
    /// <summary>
    /// The campaigns to choose from, emptied as soon as one is chosen.
    /// </summary>
    public List<SelectedCampaignEventDataDto>? campaigns;
    /// <summary>
    /// Raid tickets for one lightning raid; ordinary raids have a fixed price.
    /// </summary>
    public int lightningRaidCost;
    public LiveEventECBonusDto? ecBonus;
    /// <summary>
    /// Goes up by one per payout, not by the amount paid.
    /// </summary>
    public int ecBonusPayouts;

    /// <summary>
    /// The component id plays no part, since there is just one count of points per event.
    /// </summary>
    public int GetCurrentProgress(LiveEventComponentUuid? uuid) => selectedCampaign?.selectedCampaignState?.points ?? 0;

    public void SetCurrentProgress(int progress, LiveEventComponentUuid? uuid)
    {
        // Without a state the write is dropped silently, and GetCurrentProgress goes on answering
        // 0.
        if (selectedCampaign?.selectedCampaignState is { } state) state.points = progress;
    }

    public void AddCurrentProgress(int progress, LiveEventComponentUuid? uuid) => SetCurrentProgress(GetCurrentProgress(uuid) + progress, uuid);
    public string? GetTheme() => config?.VisualId;
}

/// <summary>The points for battles, by their kind.</summary>
public class CampaignEventsProgressPointsConfigDto
{
    /// <summary>
    /// GetPointsConfigEntry picks one of the four by difficulty and by whether the battle is a
    /// challenge.
    /// </summary>
    public CampaignEventsProgressPointsConfigEntryDto? standardNormal;
    public CampaignEventsProgressPointsConfigEntryDto? standardChallenge;
    public CampaignEventsProgressPointsConfigEntryDto? extremisNormal;
    public CampaignEventsProgressPointsConfigEntryDto? extremisChallenge;
}

public class CampaignEventsProgressPointsConfigEntryDto
{
    public int @base;
    public int star1;
    public int star2;
    public int star3;
    public int bronze;
    public int silver;
    public int gold;
    public int lightningVictory;

    /// <summary>A copy in which each victory is worth this many points more.</summary>
    public CampaignEventsProgressPointsConfigEntryDto WithBonus(int points)
    {
        // The entry is shared configuration, so the bonus goes into a copy. With a base of 10 and
        // 5 points more, the copy has 15 and the entry keeps 10; stars and medals are worth the
        // same in both.
        var it = (CampaignEventsProgressPointsConfigEntryDto)MemberwiseClone();
        it.@base += points;
        return it;
    }
}

public class SelectedCampaignEventDataDto
{
    public string? eventCampaignId;
    public SelectedCampaignEventConfigDto? selectedCampaignConfig;
    public SelectedCampaignEventStateDto? selectedCampaignState;
    public OfferConfigId? passOfferId;
}

public class SelectedCampaignEventConfigDto
{
    public bool @new;
    public string? standardCampaignId;
    public string? extremisCampaignId;
    /// <summary>
    /// The position in this list is the node index that locations and saved states refer to.
    /// </summary>
    public List<CampaignNodeDto>? standardBattles;
    public List<CampaignNodeDto>? extremisBattles;
    /// <summary>The units that the event lends to the player.</summary>
    public List<string>? borrowedCharacters;
    public string? tutorialId;
    public string? factionId;
}

public class SelectedCampaignEventStateDto
{
    public int points;
    /// <summary>
    /// Sparse and in order of creation, so look entries up by campaignNodeIndex and not by
    /// position.
    /// </summary>
    public List<CampaignEventBattleStateDto>? standardBattles;
    public List<CampaignEventBattleStateDto>? extremisBattles;
}

public class CampaignEventBattleStateDto : CampaignLevelPlayerStateDto
{
    /// <summary>
    /// Ties the entry to the battle at this position in the configured list of the same difficulty.
    /// </summary>
    public int campaignNodeIndex;
    /// <summary>The medal that the player has won: 0 none, 1 bronze, 2 silver, 3 gold.</summary>
    public int mastery;
}
