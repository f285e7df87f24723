/*
 * Stands in for the progress of campaigns, so that maps, battle previews and results can be shown
 * without saved data. A scene sets delegates and values on TestCampaignProgression, then files it
 * under its type and id in TestCampaignProgressions, from which screens fetch it. Methods that
 * finish or start a battle pass their data to a delegate and turn a missing one into an empty or
 * null result. They do not record progress, so a won location changes nothing unless the scene's
 * delegate does so.
 */
using KalnBattle;
using KalnMeta;

namespace KalnClient;

[Refuses("GetRewardsForLocation GetAllBossLocationIndices GetNumberOfLocations"), AnswersNone("GetBattleRestrictions GetDeployableUnits GetBattleInfo")]
public class TestCampaignProgression : TestDouble<ICampaignProgression>
{
    /// <summary>
    /// Receives location, stars, lightning victory and the experience from BattleEnd, in that
    /// order; the two neighbouring ints are easily swapped.
    /// </summary>
    public Func<int, int, bool, Dictionary<string, int>, LootResult>? _CompleteLocation;
    public Func<int, Dictionary<string, int>, LootResult>? _FailLocation;
    public Func<int, CampaignConfigDto?>? _GetCampaignBattle;
    public Func<List<CampaignConfigDto>>? _GetCampaignBattles;
    public Func<int>? _GetLastIndexReached;
    public Func<int, int>? _GetStarsOfLocation, _GetTimesLost, _GetTimesWon;
    public Func<int, string, string> _GetTutorialToTrigger = (_, _) => "";
    public Func<int, bool>? _HasStaminaToPlayCampaignBattle, _IsLocationReached, _HasWonLocation, _IsAtLocation;
    public Func<bool>? _IsInCampaignTutorial;
    public Func<int, List<PossibleReward>>? _PossibleRewardsLeftForLocation;
    public Func<int, int, List<string>, Action<bool>?, bool>? _StartLocation;
    public Func<int, string?>? _GetBossId;
    public Func<string, bool>? _WasTutorialAlreadyShown, _CheckAndSetIfTutorialWasShown;
    public Action<string>? _MarkTutorialAsShown;
    /// <summary>
    /// Called without a null check, unlike the optional delegates above, so a scene may replace it
    /// but not clear it.
    /// </summary>
    public Func<int> _GetTotalAmountOfStarsClaimed = () => 3;
    public Action? _MarkAllPendingLocationsAsReached;
    /// <summary>
    /// Null until UpdateConfig or a scene sets it. UpdateConfig keeps a reference to the
    /// configuration's own list, so later changes to that list show here as well.
    /// </summary>
    public List<List<CampaignStarChestPartConfigDto>>? _campaignStarChestPartConfig;
    public bool _IsDeploymentUnlocked = true, _IsRaidEnabledForLocation = true, _HasTokensToPlayCampaignBattle = true, _AllowsDeploymentOfAnyFaction = true, _HasEnemiesOfAnyFaction = true;
    public int _GetTicketsCostToRaidLocation = 1, _GetDifficultyIndex = 2, _GetSpawnPointsForLocation = 3, _GetUnclaimedStarChestsAmount = 1, _GetMaxConfiguredLocationIndex = 99, _GetReachedPartIndex = -1,
        _GetEnemyPower = 112;

    public CampaignType CampaignType { get; set; }
    public string CampaignId { get; set; } = "";
    public GameMode GameMode => GameMode.Campaign;
    public int FIRST_LOCKED_LEVEL_FOR_PLAYERS { get; set; }
    public int AMOUNT_OF_TUTORIAL_LEVELS { get; set; }
    public int LevelsPerPart { get; set; }
    public int Parts { get; set; }

    /// <summary>Takes over the rewards for stars; the rest of the configuration is not needed.</summary>
    public void UpdateConfig(CampaignBattlesConfig config) => _campaignStarChestPartConfig = config.starChests;

    /// <summary>
    /// The experience is taken out of the BattleEnd, and the delegate never sees the rest of it.
    /// Without a delegate the loot is empty rather than null.
    /// </summary>
    public LootResult CompleteLocation(BattleEnd end, int locationIndex, int stars, bool hasLightningVictory) =>
        _CompleteLocation?.Invoke(locationIndex, stars, hasLightningVictory, end.Xp) ?? LootResult.Empty();
    public LootResult FailLocation(BattleEnd end, int locationIndex) => _FailLocation?.Invoke(locationIndex, end.Xp) ?? LootResult.Empty();
    public int GetLastLocationIndexReached() => _GetLastIndexReached?.Invoke() ?? 0;
    public int GetTotalAmountOfStarsClaimedExcludingTutorialLevels() => _GetTotalAmountOfStarsClaimed();
    public CampaignLockedState GetCampaignLockedState() => CampaignLockedState.UnlockedOngoing;
    public string GetFactionId() => "Sarmanites";
    public LootResult RaidLocation() => LootResult.Empty();

    /// <summary>
    /// Only a delegate that returns true yields battle data; false or no delegate gives null,
    /// meaning not started. The callback is merely handed on, so the delegate has to call it if the
    /// code under test waits for it.
    /// </summary>
    public TempBattleData? StartLocation(int locationIndex, int lineupIndex, List<string> unitIds, Action<bool>? onStartLocationCompleted) =>
        _StartLocation?.Invoke(locationIndex, lineupIndex, unitIds, onStartLocationCompleted) == true ? new() : null;

    /// <summary>
    /// Without a configuration the part has no chests. With one, partIndex must lie within the
    /// list: for two parts, 0 and 1 work and 2 throws.
    /// </summary>
    public CampaignStarChestStateForPart GetCampaignStarChestStateForPart(int partIndex) => new(false, false, 0, 0, _campaignStarChestPartConfig?[partIndex] ?? []);
}

public class TestCampaignProgressions : TestDouble<ICampaignProgressions>
{
    /// <summary>
    /// The order of insertion matters, because GetFunnelCampaign takes the first entry.
    /// </summary>
    public OrderedDictionary<CampaignType, OrderedDictionary<string, ICampaignProgression>> CampaignProgressions = [];
    public bool _IsCampaignUnlocked = true;

    /// <summary>
    /// The type must have been added before, even with no campaigns in it, or the lookup throws.
    /// The caller gets the live dictionary, so campaigns added later appear in it.
    /// </summary>
    public IReadOnlyDictionary<string, ICampaignProgression> GetCampaigns(CampaignType campaignType) => CampaignProgressions[campaignType];
    public ICampaignProgression GetCampaign(CampaignType campaignType, string campaignId) => CampaignProgressions[campaignType][campaignId];
    /// <summary>
    /// Needs at least one Standard campaign, or taking the entry at index 0 throws.
    /// </summary>
    public ICampaignProgression GetFunnelCampaign() => CampaignProgressions[CampaignType.Standard].GetAt(0).Value;
}

[Refuses(RefusesAttribute.All)]
public class TestCampaignEventProgression : TestDouble<ICampaignEventProgression>
{
    /// <summary>
    /// Shared by both questions below, so the screen and the first battle ask for the same
    /// tutorial.
    /// </summary>
    private const string Tutorial = "test";

    public string GetTutorialToTriggerForScreen() => Tutorial;
    public string GetTutorialToTriggerForFirstBattleOpen() => Tutorial;
}
