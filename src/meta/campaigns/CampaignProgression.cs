/*
 * Answers questions about one campaign by combining its configured battles with the player's
 * stored levels: what is reached, won, deployable or claimable. The constructor ends in
 * UpdateConfig, which has to run again when the configuration changes, because it also hands the
 * battles to the stored data. Opened levels come from _data and battles from _config, and the two
 * may differ in length. GetLastLocationIndexReached is the base of the reached and tutorial
 * checks, GetStarsOfLocation that of the victory, completion and chest checks. Indexes of
 * locations and parts begin at 0.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>
/// How far the player has come in a campaign. A battle that was opened is reached once the player has seen it; the first one counts as reached
/// in any case.
/// </summary>
public sealed partial class CampaignProgression : ICampaignProgression
{
    public const int MAX_STARS = 3;

    private readonly ICampaignProgressionData _data;
    private readonly IUnitProgression _unitProgression;
    private readonly ILootProgression _lootProgression;
    private readonly IStaminaProgression _staminaProgression;
    private readonly IProductProgression _productProgression;
    private readonly IResourceProgression _resourceProgression;
    private readonly IFeatureUnlocker _featureUnlocker;
    private readonly IOnlineFeatureDecider _onlineFeatureDecider;
    private readonly ITrackerProgression _trackerProgression;
    private readonly IBattlePassProgression _battlePassProgression;
    private readonly IHeroReleaseEventProgression _heroReleaseEventProgression;
    private readonly IBattleReconciliationProgression _battleReconciliationProgression;
    private readonly IGameEventService _gameEventService;
    private readonly IQuestEventHandler _questEventHandler;
    private readonly IQuestEvents _questEvents;
    private readonly ICampaignProgressionsChecks _checks;
    private readonly IRandomGenerator _random;
    private readonly MetaServices _services;
    private readonly ITutorialStatus _tutorialStatus;
    private readonly IUserProgressionSave _userProgressionSave;
    private readonly IKalnLogger _logger;
    private readonly bool _shouldCheckForDiscrepancies;
    private CampaignBattlesConfig _config = null!;
    private GlobalValuesDTO _globalValuesConfig = null!;

    /// <param name="hasTutorialsBattles">Whether the campaign begins with the battles that introduce the game.</param>
    public CampaignProgression(
        CampaignType campaignType, ICampaignProgressionsChecks campaignProgressionsChecks, ICampaignProgressionData data, CampaignBattlesConfig config,
        GlobalValuesDTO globalValuesConfig, BattleServices battleServices, MetaServices services, IStaminaProgression staminaProgression,
        IFeatureUnlocker featureUnlocker, IHeroReleaseEventProgression heroReleaseEventProgression, ITutorialStatus tutorialStatus, int campaignIndex, bool hasTutorialsBattles,
        bool shouldCheckForDiscrepancies)
    {
        (CampaignType, CampaignId, _data, _unitProgression, _checks) = (campaignType, config.id, data, battleServices.Units, campaignProgressionsChecks);
        (_lootProgression, _battlePassProgression, _random, _userProgressionSave, _logger) =
            (battleServices.Loot, battleServices.BattlePass, services.Random, services.Save, services.Logger);
        (_battleReconciliationProgression, _gameEventService, _questEventHandler, _questEvents) =
            (battleServices.Reconciliation, services.Server, services.Quests, services.QuestChanges);
        (_services, _tutorialStatus) = (services, tutorialStatus);
        (_staminaProgression, _productProgression, _resourceProgression, _featureUnlocker) =
            (staminaProgression, battleServices.Products, battleServices.Resources, featureUnlocker);
        (_onlineFeatureDecider, _trackerProgression, _heroReleaseEventProgression, CampaignIndex) =
            (battleServices.OnlineFeatures, battleServices.Trackers, heroReleaseEventProgression, campaignIndex);
        (AMOUNT_OF_TUTORIAL_LEVELS, FIRST_LOCKED_LEVEL_FOR_PLAYERS) = (hasTutorialsBattles ? globalValuesConfig.nrOfIntroLevels : 0, config.lastPlayableLevel);
        _shouldCheckForDiscrepancies = shouldCheckForDiscrepancies;
        // Needs _data, to which it passes the battles, so it has to stay behind the assignments
        // above.
        UpdateConfig(config, globalValuesConfig);
    }

    public CampaignType CampaignType { get; }
    public string CampaignId { get; }
    public GameMode GameMode => CampaignType.ToGameMode();
    public int CampaignIndex { get; }
    /// <summary>
    /// Used as a count, though it reads like an index: with 40, players get the locations 0 to 39.
    /// </summary>
    public int FIRST_LOCKED_LEVEL_FOR_PLAYERS { get; }
    public int AMOUNT_OF_TUTORIAL_LEVELS { get; }
    public int LevelsPerPart => CampaignAddress.Config[CampaignType].LevelsPerPart;
    /// <summary>
    /// Whole parts only: 45 battles with 10 per part give 4, and the last 5 battles are not counted
    /// as a part.
    /// </summary>
    public int Parts => _config.battles.Count / LevelsPerPart;

    public void UpdateConfig(CampaignBattlesConfig config, GlobalValuesDTO globalValuesConfig)
    {
        (_config, _globalValuesConfig) = (config, globalValuesConfig);
        _data.UpdateConfig(config.battles);
    }

    // Battles

    public bool IsLocked() => !_data.HasLevel(0);

    /// <summary>The number of battles. Developers also see those that are not released.</summary>
    public int GetNumberOfLocations() => _featureUnlocker.IsCheatModeEnabled() ? _config.battles.Count : Math.Min(_config.battles.Count, FIRST_LOCKED_LEVEL_FOR_PLAYERS);

    /// <summary>
    /// Takes the opened levels without an unseen last one, or all opened levels when
    /// ignoreIfLastLevelWasMarkedAsReachedByPlayer is set. With 5 opened and the last unseen the
    /// index is 3, or 4 with that flag. The two caps then limit it to what players may open and to
    /// the configured battles.
    /// </summary>
    public int GetLastLocationIndexReached(
        bool capToMaxLocationIndex = false, bool capToLockedLevelsForPlayers = false, bool ignoreIfLastLevelWasMarkedAsReachedByPlayer = false)
    {
        int levels = ignoreIfLastLevelWasMarkedAsReachedByPlayer ? _data.GetAmountOfReachedLevelsIgnoringIfLastLevelWasMarkedAsReached() : _data.GetAmountOfReachedLevels();
        // With no level, or a single unseen one, the subtraction gives -1; the floor of 0 makes
        // the first battle count as reached.
        int index = Math.Max(0, levels - 1);
        if (capToLockedLevelsForPlayers) index = Math.Min(index, FIRST_LOCKED_LEVEL_FOR_PLAYERS - 1);
        return capToMaxLocationIndex ? Math.Min(index, _config.battles.Count - 1) : index;
    }

    public bool IsLocationReached(int locationIndex) => locationIndex <= GetLastLocationIndexReached();
    public bool IsAtLocation(int locationIndex) => locationIndex == GetLastLocationIndexReached() + 1;
    /// <summary>
    /// Gives null for a negative index or one that HasReached refuses, which the getters below turn
    /// into 0 or false.
    /// </summary>
    private CampaignLevelProgressionData? FindLevel(int locationIndex) => locationIndex >= 0 && HasReached(locationIndex) ? _data.GetLevel(locationIndex) : null;
    public int GetStarsOfLocation(int locationIndex) => FindLevel(locationIndex)?.GetStars() ?? 0;
    public bool HasLightningVictory(int locationIndex) => FindLevel(locationIndex)?.GetLightningVictory() == true;
    public int GetTimesWon(int locationIndex) => FindLevel(locationIndex)?.GetWins() ?? 0;
    public int GetTimesLost(int locationIndex) => FindLevel(locationIndex)?.GetLoses() ?? 0;
    public bool HasWonLocation(int locationIndex) => GetStarsOfLocation(locationIndex) > 0;
    public LastCampaignBattleDto? GetLastCampaignBattleData() => _data.GetLastCampaignBattleData();
    public void ResetLastCampaignBattleData() => _data.ResetLastCampaignBattleData();
    public int GetMaxConfiguredLocationIndex() => _config.battles.Count - 1;
    public int GetReachedPartIndex() => _data.GetAmountOfReachedLevels() / LevelsPerPart;
    /// <summary>
    /// With 5 introductory battles this holds up to index 4 and ends at 5. With none it is false,
    /// as the index is at least 0.
    /// </summary>
    public bool IsInCampaignTutorial() => AMOUNT_OF_TUTORIAL_LEVELS > GetLastLocationIndexReached();
    public int GetSpawnPointsForLocation(int locationIndex) => GetCampaignBattle(locationIndex)?.spawnpoints ?? 0;

    // Tutorials

    public string GetTutorialToTrigger(int locationIndex, string trigger) => IsLocationReached(locationIndex)
        ? _tutorialStatus.GetIfAvailable(GetCampaignBattle(locationIndex)?.tutorials?.GetValueOrDefault(trigger)) ?? "" : "";
    public bool WasTutorialAlreadyShown(string tutorialId) => _tutorialStatus.WasTutorialAlreadyShown(tutorialId);
    public void MarkTutorialAsShown(string tutorialId) => _tutorialStatus.MarkTutorialAsShown(tutorialId);
    public bool CheckAndSetIfTutorialWasShown(string tutorialId) => _tutorialStatus.CheckAndSetIfTutorialWasShown(tutorialId);
    public bool IsTutorialDisabled(string tutorialId) => _tutorialStatus.IsTutorialDisabled(tutorialId);
    public void MarkTutorialAsDisabled(string tutorialId) => _tutorialStatus.MarkTutorialAsDisabled(tutorialId);
    public void ResetDisabledTutorials() => _tutorialStatus.ResetDisabledTutorials();
    public bool LoadBattleIsOnlineOnly() => _onlineFeatureDecider.IsLoadBattleCallOnlineOnly(GameMode);

    public bool IsDeploymentUnlocked(int locationIndex)
    {
        Dictionary<string, int> needed = _globalValuesConfig.unitDeploymentUnlockRequirements;
        // Either condition is enough. The campaign value is compared with an index from 0, so 5 is
        // met when the sixth location is reached. The configuration must hold the key
        // CampaignLevel, and NrOfHeroes too whenever the first test fails, or the lookup throws.
        return needed["CampaignLevel"] <= GetLastLocationIndexReached() || _unitProgression.AmountOfUnlockedUnits() >= needed["NrOfHeroes"];
    }

    // Each part ends with its boss

    private int GetBossLocationIndex(int part) => (part + 1) * LevelsPerPart - 1;
    /// <summary>
    /// With 10 battles per part, the boss of part 0 is at index 9 and that of part 1 at 19; a part
    /// beyond the battles gives null.
    /// </summary>
    public string? GetBossId(int part) => GetCampaignBattle(GetBossLocationIndex(part))?.boss;
    public string? GetFactionId(int part) => _unitProgression.GetPropertiesForUnit(GetBossId(part))?.FactionId;
    public List<int> GetAllBossLocationIndices() => ListPool<int>.Get(Enumerable.Range(0, Parts).Select(GetBossLocationIndex));

    public bool AllowsDeploymentOfAnyFaction(HashSet<string> factionIds) => _config.unlockConditions?.requiredUnits?.allowedFactions.Exists(factionIds.Contains) == true;
    /// <summary>
    /// Examines the first battle only, so the campaign needs at least one, or the indexer in
    /// GetBattleInfo throws.
    /// </summary>
    public bool HasEnemiesOfAnyFaction(HashSet<string> factionIds) => GetBattleInfo(0).Enemies.Exists(enemy => factionIds.Contains(enemy.GetProperties().FactionId ?? ""));

    // Who fights

    public CampaignConfigDto? GetCampaignBattle(int locationIndex) => _config.battles.ElementAtOrDefault(locationIndex);
    public List<CampaignConfigDto> GetCampaignBattles() => _config.battles;

    public List<CampaignUnit> GetDeployableUnits(int? locationIndex, bool onlyUnlocked)
    {
        (CampaignConfigDto, int)? battle = locationIndex is { } index && GetCampaignBattle(index) is { } config ? (config, GetStarsOfLocation(index)) : null;
        // An index that matches no battle also leaves battle null, so it is told apart here from a
        // call without an index.
        if (locationIndex != null && battle == null) return [];
        using DisposableList<IUnitModel>? all = onlyUnlocked ? null : _unitProgression.GetAllUnits();
        // The list in all is disposed on return, so its units have to be turned into the result
        // before that.
        return CampaignBattleInfo.GetDeployableUnits(battle, _config.unlockConditions, all ?? (IEnumerable<IUnitModel>)_unitProgression.GetUnlockedUnits());
    }

    public bool HasCompletedCampaign()
    {
        for (int i = AMOUNT_OF_TUTORIAL_LEVELS; i < _config.battles.Count; i++)
        {
            if (GetStarsOfLocation(i) < MAX_STARS) return false;
        }
        return true;
    }

    /// <summary>
    /// The stored total includes the introductory battles, so their stars are taken off: a total of
    /// 20 with 5 such battles at 3 stars leaves 5. The floor keeps the result from going below 0.
    /// </summary>
    public int GetTotalAmountOfStarsClaimedExcludingTutorialLevels() =>
        Math.Max(0, _data.GetTotalAmountOfStarsClaimed() - Enumerable.Range(0, AMOUNT_OF_TUTORIAL_LEVELS).Sum(GetStarsOfLocation));
    public int GetMaxAmountOfStars() => Math.Max(0, MAX_STARS * (_config.battles.Count - AMOUNT_OF_TUTORIAL_LEVELS));

    /// <summary>
    /// Decided in order: no level means locked, no star in the last configured battle means
    /// ongoing, and then the total decides. With 40 battles, 5 of them introductory, the maximum is
    /// 105, so 60 stars give UnlockedFinished and 105 or more give UnlockedCompleted.
    /// </summary>
    public CampaignLockedState GetCampaignLockedState()
    {
        if (IsLocked()) return CampaignLockedState.Locked;
        if (GetStarsOfLocation(_config.battles.Count - 1) == 0) return CampaignLockedState.UnlockedOngoing;
        // The player may have more stars than there are now, from battles that the campaign no longer has.
        return GetTotalAmountOfStarsClaimedExcludingTutorialLevels() < GetMaxAmountOfStars() ? CampaignLockedState.UnlockedFinished : CampaignLockedState.UnlockedCompleted;
    }

    public int GetEnemyPower(int locationIndex) => GetCampaignBattle(locationIndex) is { } battle ? CampaignBattleInfo.GetEnemyPower(battle, _unitProgression) : 0;

    public int GetDifficultyIndex(int locationIndex, List<string>? playerUnits)
    {
        if (GetCampaignBattle(locationIndex) is not { } battle) return 0;
        return CampaignBattleInfo.GetDifficultyIndex(
            battle, GetEnemyPower(locationIndex), _unitProgression, _globalValuesConfig, GetStarsOfLocation(locationIndex),
            _config.unlockConditions, playerUnits?.ConvertAll(_unitProgression.GetUnit));
    }

    public CampaignBattleRestrictions GetBattleRestrictions(int locationIndex) => CampaignBattleInfo.GetBattleRestrictions(
        _config.battles[locationIndex], GetStarsOfLocation(locationIndex), _config.unlockConditions, _unitProgression);

    /// <summary>
    /// Passes on the unlocked units that the restrictions allow. These are worked out once per
    /// call, since the method group is bound to a single restrictions object. The index must name a
    /// configured battle.
    /// </summary>
    public CampaignBattleInfo GetBattleInfo(int locationIndex) => CampaignBattleInfo.GetBattleInfo(
        _config.battles[locationIndex], GetStarsOfLocation(locationIndex), _unitProgression, _globalValuesConfig, _config.unlockConditions,
        _unitProgression.GetUnlockedUnits().FindAll(GetBattleRestrictions(locationIndex).IsUnitAllowed));

    // Chests for the stars of each part

    public CampaignStarChestStateForPart GetCampaignStarChestStateForPart(int partIndex)
    {
        // With 10 battles per part and 5 introductory ones, part 0 sums the locations 5 to 9 and
        // part 2 the locations 20 to 29.
        int stars = 0;
        // The first battles, which introduce the game, give everybody stars and do not count.
        for (int i = partIndex == 0 ? AMOUNT_OF_TUTORIAL_LEVELS : 0; i < LevelsPerPart; i++) stars += GetStarsOfLocation(partIndex * LevelsPerPart + i);
        // A part without configured chests gets an empty list; with 0 claimed that equals its
        // length, so the part is finished and nothing is pending.
        List<CampaignStarChestPartConfigDto> chests = _config.starChests.ElementAtOrDefault(partIndex) ?? [];
        int claimed = _data.GetStarsClaimedOfPart(partIndex);
        // Claimed chests are skipped: for chests at 5, 10 and 15 stars with 1 claimed, 12 stars
        // leave the second one pending; with 2 claimed nothing is pending, as 15 is out of reach.
        return new(claimed == chests.Count, claimed != chests.Count && chests.Skip(claimed).Any(chest => chest.stars <= stars), claimed, stars, chests);
    }

    /// <summary>
    /// Parts + 1 takes in an incomplete last part: 45 battles in parts of 10 are checked as parts 0
    /// to 4. A part with several chests due counts once.
    /// </summary>
    public int GetUnclaimedStarChestsAmount() =>
        Enumerable.Range(0, Parts + 1).Count(part => GetCampaignStarChestStateForPart(part).IsPendingClaim);
}
