/*
 * Answers questions about the visible campaign event: which campaigns it offers, which battles are
 * unlocked, which heroes may fight and how hard a battle is. Lookups go through Module to
 * FindCampaign, where a null id means the selected campaign. A CampaignEventBattleLocation, a
 * difficulty mode plus a node index, then leads to a node, the node's battle id to the config, and
 * the location to the saved state; the private GetBattle joins these three. Own heroes are capped
 * by the battle's rarity and filtered by its restrictions before their power is compared.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// The player's progress in a campaign event. Everything is read from the event's state each time, because the server may replace it at any moment; only the counters of attempts are kept.
/// </summary>
public sealed partial class CampaignEventProgression : TieredRewardsSingleLiveEventBasedProgression<CampaignEventModuleData>, ICampaignEventProgression, IRewardBonusCalculator
{
    public const string EC_BONUS_REWARD_ID = "campaignEventEcBonus";

    private readonly MetaServices _services;
    private readonly IUnitProgression _unitProgression;
    private readonly IGameEventService _gameEventService;
    private readonly IRandomGenerator _random;
    private readonly IQuestEvents _questEvents;
    private readonly IQuestEventHandler _questEventHandler;
    private readonly ITrackerProgression _trackerProgression;
    private readonly ILootProgression _lootProgression;
    private readonly IUserProgressionSave _userProgressionSave;
    private readonly IBattlePassProgression _battlePassProgression;
    private readonly IHeroReleaseEventProgression _heroReleaseEventProgression;
    private readonly ITutorialStatus _tutorialStatus;
    private readonly IStaminaProgression _staminaProgression;
    private readonly IResourceProgression _resourceProgression;
    private readonly IOnlineFeatureDecider _onlineFeatureDecider;
    private readonly IBattleReconciliationProgression _battleReconciliationProgression;
    private readonly IProductProgression _productProgression;
    /// <summary>
    /// Keyed by difficulty mode and node index, with no event id, so an entry of a former event
    /// would also match a battle of the next one. OnLiveEventCacheInvalidated therefore empties it.
    /// </summary>
    private readonly Dictionary<CampaignEventBattleLocation, ICampaignTokenProgression> _tokenProgressions = [];
    /// <summary>
    /// Not readonly, because UpdateConfig replaces it together with _campaignsConfigDto. Read both
    /// through the fields instead of keeping copies, or a config update goes unnoticed.
    /// </summary>
    private GlobalValuesDTO _globalValuesDto;
    private CampaignsConfigDto _campaignsConfigDto;

    public event Action? OnStateUpdated;

    public CampaignEventProgression(
        ITieredProgressRewardsProgression tieredProgressRewardsProgression, ILiveEventsProgression liveEventsProgression, MetaServices services,
        CampaignsConfigDto campaignsConfig, BattleServices battleServices, GlobalValuesDTO globalValuesDto,
        IHeroReleaseEventProgression heroReleaseEventProgression, ITutorialStatus tutorialStatus, IStaminaProgression staminaProgression)
        : base(tieredProgressRewardsProgression, liveEventsProgression, services.ConfigUpdates, services.State, services.Time, services.Logger)
    {
        _services = services;
        (_campaignsConfigDto, _globalValuesDto, _gameEventService, _unitProgression, _random) =
            (campaignsConfig, globalValuesDto, services.Server, battleServices.Units, services.Random);
        (_questEvents, _questEventHandler, _trackerProgression, _lootProgression) =
            (services.QuestChanges, services.Quests, battleServices.Trackers, battleServices.Loot);
        (_userProgressionSave, _battlePassProgression, _heroReleaseEventProgression) = (services.Save, battleServices.BattlePass, heroReleaseEventProgression);
        (_tutorialStatus, _staminaProgression, _resourceProgression) = (tutorialStatus, staminaProgression, battleServices.Resources);
        (_onlineFeatureDecider, _battleReconciliationProgression, _productProgression) =
            (battleServices.OnlineFeatures, battleServices.Reconciliation, battleServices.Products);
        // The lambda reads OnStateUpdated when the sync fires, so listeners that subscribe after
        // construction are told too.
        services.State.OnSyncedPlayerState += () => OnStateUpdated?.Invoke();
    }

    public void UpdateConfig(GlobalValuesDTO globalValuesDto, CampaignsConfigDto campaignsConfigDto) =>
        (_globalValuesDto, _campaignsConfigDto) = (globalValuesDto, campaignsConfigDto);

    public override bool IsUnlocked() => true;
    protected override void OnLiveEventCacheInvalidated() => _tokenProgressions.Clear();
    protected override LiveEventProgressionData? GetLiveEvent() => GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out _) ? liveEvent : null;

    /// <summary>
    /// Looked up anew on each access and null without a visible event. A method that needs it more
    /// than once takes it into a local first, as FindCampaign does, so that its reads agree with
    /// each other.
    /// </summary>
    private CampaignEventModuleData? Module => GetVisibleLiveEventComponent(out CampaignEventModuleData? module) ? module : null;

    // Campaigns

    public SelectedCampaignEventDataDto? GetSelectedCampaign() => Module?.selectedCampaign;
    public bool HasSelectedCampaign() => GetSelectedCampaign() != null;
    public string? GetEventCampaignId() => GetSelectedCampaign()?.eventCampaignId;
    /// <summary>
    /// OfType drops campaigns without an id. Without a visible event the list is empty, not null.
    /// </summary>
    public List<string> GetSelectableCampaigns() => Module?.campaigns?.Select(campaign => campaign.eventCampaignId).OfType<string>().ToList() ?? [];
    public bool HasNewEventCampaign() => FindNewCampaign() != null;
    public string? GetNewEventCampaignId() => FindNewCampaign()?.eventCampaignId;
    public string GetFactionId(string? eventCampaignId) => FindCampaign(eventCampaignId)?.selectedCampaignConfig?.factionId ?? "";
    public string GetCampaignId(CampaignEventDifficultyMode difficultyMode, string? specifiedCampaignId) =>
        FindCampaign(specifiedCampaignId).GetBattlesCampaignId(difficultyMode);

    public bool IsExtremisUnlocked(string? specifiedCampaignId) => IsExtremisUnlocked(FindCampaign(specifiedCampaignId));

    /// <summary>Only easier battles of the same campaign count, whatever else the conditions name.</summary>
    private bool IsExtremisUnlocked(SelectedCampaignEventDataDto? campaign)
    {
        if (campaign == null) return false;
        // The conditions sit in the config of the Extremis battles, which has its own campaign id,
        // and not in the event's state.
        List<CompletedCampaignUnlockCondition>? conditions = FindConfig(campaign, CampaignEventDifficultyMode.Extremis)?.unlockConditions?.completedCampaigns;
        string standard = campaign.GetBattlesCampaignId(CampaignEventDifficultyMode.Standard);
        // A config without conditions, or with none that names the Standard campaign, leaves
        // Extremis open.
        if (conditions?.Exists(condition => condition.campaignId == standard) != true) return true;
        // Only the last Standard node is checked, and one star there is enough. An empty node list
        // or a battle without state fails the test, so Extremis stays locked.
        return campaign.GetBattleNodes(CampaignEventDifficultyMode.Standard) is [.., var last]
            && campaign.GetBattleState(last.index, CampaignEventDifficultyMode.Standard)?.stars > 0;
    }

    private SelectedCampaignEventDataDto? FindNewCampaign() => Module?.campaigns?.Find(campaign => campaign.selectedCampaignConfig?.@new == true);

    /// <summary>
    /// Resolves the optional campaign id that the public methods take. Null means the selected
    /// campaign. The id of the selected campaign also leads to module.selectedCampaign and not to
    /// the entry of the same id in module.campaigns, so both ways of asking read the same object.
    /// An unknown id gives null.
    /// </summary>
    private SelectedCampaignEventDataDto? FindCampaign(string? specifiedCampaignId)
    {
        if (Module is not { } module) return null;
        return specifiedCampaignId == null || specifiedCampaignId == module.selectedCampaign?.eventCampaignId
            ? module.selectedCampaign
            : module.campaigns?.Find(campaign => campaign.eventCampaignId == specifiedCampaignId);
    }

    /// <summary>
    /// Finds the battles config by the id that belongs to the mode, so Standard and Extremis can
    /// have different battles and unlock conditions. Null when there are no event campaigns in the
    /// config or none has that id.
    /// </summary>
    private CampaignBattlesConfig? FindConfig(SelectedCampaignEventDataDto? campaign, CampaignEventDifficultyMode mode)
    {
        string id = campaign.GetBattlesCampaignId(mode);
        return _campaignsConfigDto.GetValueOrDefault(CampaignType.Event)?.Find(config => config.id == id);
    }

    /// <summary>
    /// Goes from location to node to battle id. The node index is not a position in the config's
    /// battle list, so don't use it to index that list.
    /// </summary>
    private CampaignConfigDto? FindBattleConfig(SelectedCampaignEventDataDto? campaign, CampaignEventBattleLocation location) => campaign.GetBattleNode(location) is { } node
        ? FindConfig(campaign, location.DifficultyMode)?.battles.Find(battle => battle.battleId == node.campaignBattleId)
        : null;

    // Battles

    public Dictionary<string, CampaignEventBattleData> GetBattles(CampaignEventDifficultyMode difficultyMode, string? specifiedCampaignId)
    {
        Dictionary<string, CampaignEventBattleData> battles = [];
        if (GetLiveEvent() is not { } liveEvent || FindCampaign(specifiedCampaignId) is not { } campaign) return battles;
        // Uses node.index for the location, not the position in the loop, because state and nodes
        // are looked up by that index.
        foreach (CampaignNodeDto node in campaign.GetBattleNodes(difficultyMode) ?? [])
        {
            // The private GetBattle logs and returns null when the config is missing, so one
            // broken node is left out and the others still appear. A battle without an id is left
            // out as well, and of two nodes with the same battle id the later one stays.
            if (GetBattle(new(difficultyMode, node.index), campaign, liveEvent.liveEventId) is { Config.BattleId: { } id } battle) battles[id] = battle;
        }
        return battles;
    }

    /// <summary>
    /// Unlike GetBattles, which quietly returns nothing, this logs an error when the event or the
    /// campaign is missing. Ask only for battles that are expected to exist.
    /// </summary>
    public CampaignEventBattleData? GetBattle(CampaignEventBattleLocation location, string? specifiedCampaignId)
    {
        if (GetLiveEvent() is not { } liveEvent)
        {
            _logger.LogError("Couldnt find campaign event module in GetBattle");
            return null;
        }
        if (FindCampaign(specifiedCampaignId) is { } campaign) return GetBattle(location, campaign, liveEvent.liveEventId);
        _logger.LogError("selectedCampaignData null in GetBattle");
        return null;
    }

    /// <summary>
    /// Joins the node, the battle config and the player's state. The first two are required and
    /// their absence is logged; the state is optional.
    /// </summary>
    private CampaignEventBattleData? GetBattle(CampaignEventBattleLocation location, SelectedCampaignEventDataDto campaign, LiveEventId liveEventId)
    {
        if (campaign.GetBattleNode(location) is not { } node)
        {
            _logger.LogError("Couldn't find campaign node in GetBattle");
            return null;
        }
        if (FindBattleConfig(campaign, location) is not { } config)
        {
            _logger.LogError("Couldn't find campaign battle {0} in GetBattle", node.campaignBattleId);
            return null;
        }
        // A battle without state counts as unplayed: zero stars, wins and losses, and no lightning
        // victory. The mastery is clamped to 0 to 3 before it becomes a medal, so a value of 5 is
        // read as 3.
        CampaignEventBattleStateDto? state = campaign.GetBattleState(location);
        return new(liveEventId, CampaignEventBattleConfigData.FromDto(config, location.DifficultyMode, node))
        {
            State = new()
            {
                LightningVictoryAchieved = state?.lightningVictory == true, Stars = state?.stars ?? 0,
                Medal = CampaignEventExtensions.GetCampaignEventMedalFromMasteryLevel(Math.Clamp(state?.mastery ?? 0, 0, 3)),
                IsUnlocked = IsUnlocked(campaign, location.DifficultyMode, node), timesLost = state?.timesLost ?? 0, timesWon = state?.timesWon ?? 0,
            },
        };
    }

    /// <summary>A battle that was never started does not open the next one, even where that needs no stars.</summary>
    private bool IsUnlocked(SelectedCampaignEventDataDto campaign, CampaignEventDifficultyMode mode, CampaignNodeDto node) =>
        (mode != CampaignEventDifficultyMode.Extremis || IsExtremisUnlocked(campaign))
        && (node.unlockedBy ?? []).TrueForAll(needed => campaign.GetBattleState(needed.index, mode)?.stars >= needed.stars);

    public Dictionary<string, CampaignEventBattleData> GetUnlockableBattles(string battleId, CampaignEventDifficultyMode difficultyMode, string? specifiedCampaignEventId) =>
        GetBattles(difficultyMode, specifiedCampaignEventId).GetUnlockableBattles(battleId);
    /// <summary>
    /// Indexes start at 0: with 5 nodes, index 3 has a next battle and index 4 has none. If the
    /// campaign or its nodes are missing, the comparison with null is false. Whether the next
    /// battle is unlocked is not checked.
    /// </summary>
    public bool HasNextBattle(CampaignEventBattleLocation location, string? specifiedCampaignId) =>
        location.NodeIndex < FindCampaign(specifiedCampaignId).GetBattleNodes(location.DifficultyMode)?.Count - 1;
    public bool HasPreviousBattle(CampaignEventBattleLocation location) => location.NodeIndex > 0;
    /// <summary>
    /// The answer holds for the whole game mode; the location does not change it.
    /// </summary>
    public bool IsBattleOnlineOnly(CampaignEventBattleLocation location) => _onlineFeatureDecider.IsLoadBattleCallOnlineOnly(GameMode.CampaignEvent);
    /// <summary>
    /// Empty places are skipped but repeated enemies are kept, so an enemy that appears twice in
    /// the battle is in the list twice.
    /// </summary>
    public List<IUnitModel> GetEnemies(CampaignEventBattleConfigData config) =>
        _unitProgression.GetNpcUnits([.. config.GetAllEnemies(allowNullEntries: false, allowDoubleEntries: true).OfType<string>()]);
    public IUnitModel? GetBoss(CampaignEventBattleConfigData config) => config.GetBoss() is { } boss ? _unitProgression.GetNpcUnit(boss.Unit) : null;

    /// <summary>
    /// Also 0 when the battle cannot be found, so 0 alone does not tell that a battle exists.
    /// </summary>
    public int GetDifficultyIndex(CampaignEventBattleLocation location, string? specifiedCampaignId, List<string>? playerUnits) =>
        GetBattleInfo(location, specifiedCampaignId, playerUnits)?.DifficultyIndex ?? 0;

    /// <summary>
    /// Rates a battle for a team. With playerUnits null the team comes from GetStrongestUnits; with
    /// a list, even an empty one, only the player's capped and allowed heroes whose ids are in it
    /// count. Null is returned if the event, campaign, battle or config is missing.
    /// </summary>
    public CampaignBattleInfo? GetBattleInfo(CampaignEventBattleLocation location, string? specifiedCampaignId, List<string>? playerUnits)
    {
        if (!HasEventForInfo() || FindCampaign(specifiedCampaignId) is not { } campaign) return null;
        if (GetBattle(location, specifiedCampaignId) is not { } battle || FindBattleConfig(campaign, location) is not { } config) return null;
        List<IUnitModel> units = playerUnits == null
            ? GetStrongestUnits(battle.Config, config, specifiedCampaignId)
            : GetCappedUnitsAllowedInBattle(battle.Config, specifiedCampaignId).FindAll(unit => playerUnits.Contains(unit.Id));
        return CampaignBattleInfo.GetBattleInfo(
            config, battle.State.Stars, _unitProgression, _globalValuesDto, FindConfig(campaign, location.DifficultyMode)?.unlockConditions, units);
    }

    /// <summary>
    /// Guards the methods that describe a battle or its restrictions. It logs on failure, so it is
    /// not meant as a plain test for an event.
    /// </summary>
    private bool HasEventForInfo()
    {
        if (Module != null) return true;
        _logger.LogError("Could not find campaign event when getting battle info.");
        return false;
    }

    // Heroes

    public List<IUnitModel> GetCappedUnitsAllowedInBattle(CampaignEventBattleConfigData config, string? specifiedCampaignId)
    {
        // This list comes from a pool and has to be given back below.
        List<IUnitModel> unlocked = _unitProgression.GetUnlockedUnits();
        // Each hero is wrapped in a model limited to the highest progression level that the
        // battle's rarity allows, so later power comparisons use the capped values.
        List<IUnitModel> units = unlocked.ConvertAll<IUnitModel>(unit => new UnitModelCappedAtProgressionIndex(
            _unitProgression, unit, _unitProgression.GetMaxProgressionLevelForRarity(config.Rarity, unit.Id)));
        // ConvertAll made a new list, so the pooled one can go back now. It must not be touched
        // after this line.
        ListPool<IUnitModel>.Release(unlocked);
        // Removes from the new list in place, which must not be done to the pooled one. Without
        // restrictions all heroes stay.
        GetBattleRestrictions(config.Location, specifiedCampaignId)?.RemoveUnallowedUnitsInPlace(units);
        return units;
    }

    /// <summary>
    /// Builds the heroes that the campaign lends for a battle. Extremis lends none, and a campaign
    /// without borrowed characters gives an empty list.
    /// </summary>
    public List<IUnitModel> GetBorrowableUnits(CampaignEventBattleConfigData config, string? specifiedCampaignId)
    {
        if (config.Location.DifficultyMode == CampaignEventDifficultyMode.Extremis) return [];
        return FindCampaign(specifiedCampaignId)?.selectedCampaignConfig?.borrowedCharacters?.ConvertAll<IUnitModel>(id =>
        {
            // The battle's rarity sets the progression step, and rank and ability level are then
            // the highest for that step. The strength of a borrowed hero thus depends on the
            // battle, not on the player's own copy.
            int step = _unitProgression.GetMaxProgressionLevelForRarity(config.Rarity, id);
            return new UnitModelWithOverride(
                _unitProgression.GetUnit(id), step, _unitProgression, _unitProgression.GetMaxRankForProgressionIndex(step, id),
                _unitProgression.GetMaxAbilityLevelForProgressionIndex(step, id), lockedType: UnitLockedType.Unlocked, isBorrowed: true,
                automaticItemLevel: AutomaticItemLevel.One);
        }) ?? [];
    }

    /// <summary>
    /// The restrictions can depend on the stars already won in this battle, so ask again after a
    /// victory. The unlock conditions of the whole campaign are passed in too.
    /// </summary>
    public CampaignBattleRestrictions? GetBattleRestrictions(CampaignEventBattleLocation location, string? specifiedCampaignId)
    {
        if (!HasEventForInfo() || FindCampaign(specifiedCampaignId) is not { } campaign || FindBattleConfig(campaign, location) is not { } battle) return null;
        return CampaignBattleInfo.GetBattleRestrictions(
            battle, campaign.GetBattleState(location)?.stars ?? 0, FindConfig(campaign, location.DifficultyMode)?.unlockConditions, _unitProgression);
    }

    /// <summary>
    /// Restrictions of the campaign as a whole, taken from the required units in its unlock
    /// conditions. Those of a single battle come from GetBattleRestrictions.
    /// </summary>
    public CampaignBattleRestrictions? GetCampaignRestrictions(CampaignEventDifficultyMode difficultyMode, string? specifiedCampaignId)
    {
        if (!HasEventForInfo() || FindCampaign(specifiedCampaignId) is not { } campaign) return null;
        CampaignUnitConditions? conditions = FindConfig(campaign, difficultyMode)?.unlockConditions?.requiredUnits;
        return CampaignBattleInfo.GetBattleRestrictions(conditions?.allowedFactions, conditions?.unlockedUnitIds, _unitProgression);
    }

    public int GetCampaignEligibleUnitAmount(CampaignEventDifficultyMode difficultyMode, string? specifiedCampaignId)
    {
        List<string>? factions = GetCampaignRestrictions(difficultyMode, specifiedCampaignId)?.RequiredFactions;
        List<IUnitModel> unlocked = _unitProgression.GetUnlockedUnits();
        // Without required factions each unlocked hero counts. With them, a hero without a faction
        // is compared as an empty text. Count runs at once, so the pooled list can be released on
        // the next line.
        int amount = unlocked.Count(unit => factions is not { Count: > 0 } || factions.Contains(unit.GetProperties().FactionId ?? ""));
        ListPool<IUnitModel>.Release(unlocked);
        return amount;
    }

    /// <summary>Proposes heroes: first those whom the battle demands, then the strongest. An own hero comes before a borrowed one of the same power.</summary>
    private List<IUnitModel> GetStrongestUnits(CampaignEventBattleConfigData battle, CampaignConfigDto config, string? specifiedCampaignId)
    {
        int amount = CampaignBattleInfo.GetAmountOfUnitsToBring(config, _globalValuesDto);
        // Both calls give new lists, so Take may remove heroes from them without changing anything
        // elsewhere.
        List<IUnitModel> borrowed = GetBorrowableUnits(battle, null), own = GetCappedUnitsAllowedInBattle(battle, specifiedCampaignId), units = [];
        // Take removes the required hero from both lists, also the copy that is not chosen, so the
        // hero cannot come back when the remaining places are filled.
        foreach (string id in GetBattleRestrictions(battle.Location, specifiedCampaignId)?.RequiredUnits ?? [])
        {
            (IUnitModel? lent, IUnitModel? mine) = (Take(borrowed, id), Take(own, id));
            // The lent copy wins only if it is strictly stronger or there is no own one: at 500
            // against 500 the own hero goes. If neither list has the hero, the demand is skipped.
            if ((mine == null || lent?.GetPower() > mine.GetPower() ? lent : mine) is { } unit) units.Add(unit);
        }
        // With room for 5 and 2 demanded heroes already in, 3 more are taken. If the demanded
        // heroes fill or exceed the room, none are added and none are removed.
        units.AddRange(borrowed.Concat(own).OrderByDescending(unit => unit.GetPower()).Take(Math.Max(0, amount - units.Count)));
        return units;

        static IUnitModel? Take(List<IUnitModel> from, string id)
        {
            IUnitModel? unit = from.Find(unit => unit.Id == id);
            if (unit != null) from.Remove(unit);
            return unit;
        }
    }

    // Tutorials

    public string GetTutorialToTrigger(CampaignEventBattleLocation location, string trigger) =>
        _tutorialStatus.GetIfAvailable(GetBattle(location, null)?.Config.Tutorials?.GetValueOrDefault(trigger)) ?? "";
    public string GetTutorialToTriggerForFirstBattleOpen() => _tutorialStatus.GetIfAvailable(_globalValuesDto.tutorial?.CampaignEventIntroBeforeFirstBattle) ?? "";
    public string GetTutorialToTriggerForFirstBattleWin() => _tutorialStatus.GetIfAvailable(_globalValuesDto.tutorial?.CampaignEventIntroWinFirstBattle) ?? "";

    /// <summary>
    /// Tries the tutorial of the selected campaign, then the general intro, then the one for the
    /// first win. The chain relies on GetIfAvailable returning null for a tutorial that cannot be
    /// shown; an empty text would end it early.
    /// </summary>
    public string GetTutorialToTriggerForScreen()
    {
        SelectedCampaignEventDataDto? campaign = GetSelectedCampaign();
        // The last choice needs a win in Standard node 0. A missing campaign or state compares as
        // false and gives an empty text.
        return _tutorialStatus.GetIfAvailable(campaign?.selectedCampaignConfig?.tutorialId) ?? _tutorialStatus.GetIfAvailable(_globalValuesDto.tutorial?.CampaignEventIntroMeta)
            ?? (campaign.GetBattleState(0, CampaignEventDifficultyMode.Standard)?.timesWon > 0 ? GetTutorialToTriggerForFirstBattleWin() : "");
    }
}
