/*
 * Leads the player through the event: choosing a machine, starting and ending runs, and judging
 * progress on tiers and maps. The state lives in the module of the visible live event, which is
 * looked up at each access instead of being kept here. Init has to come before any query for
 * heroes; then SelectUnit loads the battles of a machine, StartRun sets selectedTier and
 * currentRun, and EndRun records the tier reached and clears both. Choosing and starting change
 * the battles and the run only when the server has answered. A machine has either linear tiers or
 * maps, whose node states are derived from what the current run has won and claimed.
 */
using System.Diagnostics.CodeAnalysis;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <inheritdoc cref="IMachinesOfWarEventProgression"/>
public sealed partial class MachinesOfWarEventProgression : SingleLiveEventBasedProgression<MachinesOfWarEventModuleData>, IMachinesOfWarEventProgression
{
    /// <summary>
    /// BATTLES_PER_TIER holds for linear tiers; on a map the nodes decide how many battles there
    /// are.
    /// </summary>
    public const int BATTLES_PER_TIER = 15, STAMINA_COST_PER_RUN = 1, RAID_TICKET_COST_PER_RAID = 1, MAX_STARS_OF_LOCATION = 3;
    /// <summary>
    /// Id of the reward that starts the bonus, see CheckRewardsForBonusPayouts.
    /// </summary>
    public const string EC_BONUS_REWARD_ID = "mowEcBonus";
    /// <summary>
    /// With fewer living heroes than this IsRunOver ends the run.
    /// </summary>
    private const int MinLivingHeroes = 3;

    private readonly ILiveEventsStaminaProgression _liveEventsStaminaProgression;
    private readonly ILootProgression _lootProgression;
    private readonly IGameEventService _gameEventService;
    private readonly IFeatureUnlocker _featureUnlocker;
    private readonly IProductProgression _productProgression;
    private readonly IRandomGenerator _random;
    private readonly MetaServices _services;
    private readonly IQuestEvents _questEvents;
    private readonly ITrackerProgression _trackerProgression;
    private readonly IQuestEventHandler _questEventHandler;
    private readonly IBattlePassProgression _battlePassProgression;
    private readonly IBattleReconciliationProgression _battleReconciliationProgression;
    private readonly IResourceProgression _resourceProgression;
    private readonly IUserProgressionSave _userProgressionSave;
    private readonly IModifierProgression _modifierProgression;
    /// <summary>
    /// Null until Init is called, so methods that deal with heroes must not run before it.
    /// </summary>
    private IUnitProgression _unitProgression = null!;

    /// <summary>
    /// Raised when the player state has been synced. SelectUnit, StartRun and EndRun do not raise
    /// it themselves; the first two report through onComplete.
    /// </summary>
    public event Action? OnStateUpdated;

    public MachinesOfWarEventProgression(
        ILiveEventsProgression liveEventsProgression, MetaServices services, ILiveEventsStaminaProgression liveEventsStaminaProgression,
        ILootProgression lootProgression, IFeatureUnlocker featureUnlocker, IProductProgression productProgression, ITrackerProgression trackerProgression,
        IBattlePassProgression battlePassProgression, IBattleReconciliationProgression battleReconciliationProgression,
        IResourceProgression resourceProgression, IModifierProgression modifierProgression)
        : base(liveEventsProgression, services.ConfigUpdates, services.State, services.Time, services.Logger)
    {
        _services = services;
        (_liveEventsStaminaProgression, _lootProgression, _gameEventService) = (liveEventsStaminaProgression, lootProgression, services.Server);
        (_featureUnlocker, _productProgression, _random, _questEvents) = (featureUnlocker, productProgression, services.Random, services.QuestChanges);
        (_trackerProgression, _questEventHandler, _battlePassProgression) = (trackerProgression, services.Quests, battlePassProgression);
        (_battleReconciliationProgression, _resourceProgression) = (battleReconciliationProgression, resourceProgression);
        (_userProgressionSave, _modifierProgression) = (services.Save, modifierProgression);
        services.State.OnSyncedPlayerState += () => OnStateUpdated?.Invoke();
    }

    public void Init(IUnitProgression unitProgression) => _unitProgression = unitProgression;

    public override bool IsUnlocked() => _featureUnlocker.HasUnlockedMowEvent();

    /// <summary>
    /// Null while no event is visible. Do not keep the result across a server call, since a sync
    /// may replace the module.
    /// </summary>
    private MachinesOfWarEventModuleData? Module => GetVisibleLiveEventComponent(out MachinesOfWarEventModuleData? module) ? module : null;

    public IAbstractStaminaProgression? GetStaminaProgression() =>
        GetCurrentLiveEventId() is { } liveEventId ? _liveEventsStaminaProgression.GetStaminaProgression(liveEventId) : null;

    // Machines

    public string? GetChosenUnit() => Module?.selectedUnitId;
    public IReadOnlyList<MowEventTrackConfigDto> GetSelectableUnits() => Module?.mowConfig?.mows ?? [];
    public int GetMinUnitsOfGrandAllianceNeeded() => Module?.mowConfig?.minUnitsOfGrandAllianceNeeded ?? 0;
    public List<string> GetNewUnits() => [.. GetSelectableUnits().Where(track => track.@new).Select(track => track.unitId!)];
    public List<string> GetUpdatedUnits() => [.. GetSelectableUnits().Where(track => track.updated).Select(track => track.unitId!)];
    public bool IsV2() => Module?.IsV2 == true;
    /// <summary>
    /// Reads the version from the machine's own track, so it also answers for machines that are not
    /// selected.
    /// </summary>
    public bool IsV2(string unitId) => GetEventConfig(unitId)?.IsV2 == true;

    /// <summary>
    /// The selection changes only after a good answer, so a failure leaves the previous machine and
    /// its battles in place.
    /// </summary>
    public void SelectUnit(string unitId, Action<MowEventActionResult>? onComplete)
    {
        if (!GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out _))
        {
            _logger.LogError("Could not find mow event when selecting unit.");
            onComplete?.Invoke(MowEventActionResult.Failure);
            return;
        }
        // Happens before the server answers, so the popup counts as shown even if the selection
        // then fails.
        MarkUpdatedEventInfoPopupAsShown(unitId);
        // Kept for the callback, which compares it with the event visible by then.
        LiveEventId liveEventId = liveEvent.liveEventId;
        _gameEventService.SelectMowEventUnit(liveEventId, unitId, (answer, error) =>
        {
            if (error != null || answer == null || !IsStillThere(liveEventId, out _, out MachinesOfWarEventModuleData? module))
            {
                onComplete?.Invoke(MowEventActionResult.Failure);
                return;
            }
            (module.battleConfigForSelectedMow, module.battleConfigForSelectedMowV2) = (answer.battleConfigForSelectedMow, answer.battleConfigForSelectedMowV2);
            // Linear battles in the answer mean version 1; without them it is version 2, even if
            // the maps are missing as well.
            module.selectedUnitEventVersion = answer.battleConfigForSelectedMow == null ? 2 : 1;
            module.selectedUnitId = unitId;
            // There is one tier per entry in the config of the machine's version. Without a config
            // the progress is created with no tiers.
            InitProgressStateIfNeeded(module, (module.IsV2 ? module.battleConfigForSelectedMowV2?.Count : module.battleConfigForSelectedMow?.Count) ?? 0, unitId);
            _userProgressionSave.Save(UserProgressionSaveType.All);
            onComplete?.Invoke(MowEventActionResult.Success);
        });
    }

    /// <summary>Prepares the progress of a machine that is chosen for the first time.</summary>
    private static void InitProgressStateIfNeeded(MachinesOfWarEventModuleData module, int numTiers, string unitId)
    {
        module.eventProgress ??= [];
        // Choosing a machine again must keep its stars, so existing progress is left untouched.
        if (module.GetProgressForUnit(unitId) != null) return;
        List<MowEventTierProgressDto> tiers = [.. Enumerable.Range(0, numTiers).Select(tier => new MowEventTierProgressDto { tier = tier })];
        if (tiers.Count > 0)
        {
            // The later tiers are prepared by their first run.
            if (module.IsV2)
            {
                tiers[0].levelsV2 = [];
                // Index 0 exists if there are maps, because tiers has one entry per map. Only
                // battles get a record: with battles at 0 and 2 and a chest at 1 the keys are 0
                // and 2.
                foreach (MapNodeDto node in module.battleConfigForSelectedMowV2?[0].mapNodes ?? [])
                {
                    if (node.type == MapNodeType.incursionBattle) tiers[0].levelsV2![node.index] = new();
                }
            }
            else tiers[0].levels = [.. Enumerable.Range(0, BATTLES_PER_TIER).Select(_ => new CampaignLevelPlayerStateDto())];
        }
        module.eventProgress.Add(new() { unitId = unitId, tiers = tiers });
    }

    public bool ShouldShowUpdatedEventInfoPopup(string unitId) => Module.GetProgressForUnit(unitId)?.showUpdatedPopup == true;

    private void MarkUpdatedEventInfoPopupAsShown(string unitId)
    {
        if (Module.GetProgressForUnit(unitId) is { } progress) progress.showUpdatedPopup = false;
    }

    /// <summary>
    /// Logs only when the event is missing; a machine that is not part of it gives null quietly.
    /// </summary>
    private MowEventTrackConfigDto? GetEventConfig(string? machineOfWarUnitId)
    {
        if (Module is { } module) return module.mowConfig?.mows?.Find(track => track.unitId == machineOfWarUnitId);
        _logger.LogError("Could not find mow event when getting event config");
        return null;
    }

    public MowEventTrackConfigDto? GetEventConfigForSelectedUnit() => GetChosenUnit() is "" ? null : GetEventConfig(GetChosenUnit());

    // Runs

    public void StartRun(int tier, Action<MowEventActionResult>? onComplete)
    {
        if (!GetVisibleLiveEvent(out LiveEventProgressionData? visible, out _))
        {
            _logger.LogError($"Could not find mow event when starting run at tier {tier}");
            onComplete?.Invoke(MowEventActionResult.Failure);
            return;
        }
        // Kept for the callback, so that an answer for one event is never applied to another.
        LiveEventId liveEventId = visible.liveEventId;
        _gameEventService.StartMowEventRun(liveEventId, tier, (answer, error) =>
        {
            if (error != null || answer == null || !IsStillThere(liveEventId, out LiveEventProgressionData? liveEvent, out MachinesOfWarEventModuleData? module))
            {
                onComplete?.Invoke(MowEventActionResult.Failure);
                return;
            }
            // Paid only after the server has accepted the run, so a failed start costs no stamina
            // here.
            GetStaminaProgression()?.Spend(STAMINA_COST_PER_RUN);
            List<BattleLevelProgressDto> levels = answer.levels ?? [];
            module.selectedTier = tier;
            // The chests already claimed come with the answer, so that IsTieredChestCollected
            // knows them from the start.
            module.currentRun = new() { levels = levels, claimedTieredRewards = answer.claimedTieredRewards };

            // The run and the saved tier share the records of battles, so that a star counts for both.
            foreach (BattleLevelProgressDto level in levels) level.level ??= new();
            // The saved records are replaced, not merged, so stars from earlier runs have to be
            // contained in the answer.
            if (GetSavedTier(module, tier) is { } saved)
            {
                if (module.IsV2) saved.levelsV2 = GetLevelsByNode(levels);
                else saved.levels = levels.ConvertAll(level => level.level!);
            }
            // Replaces the health left over from the last run. Without units in the answer the run
            // has no heroes.
            if (liveEvent.TryGetComponent(out UnitsStateEventModuleData? units)) units.units = answer.units ?? [];
            onComplete?.Invoke(MowEventActionResult.Success);
        });
    }

    /// <summary>Whether the event is still running: before the answer came, a state of the server may have replaced or ended it.</summary>
    private bool IsStillThere(
        LiveEventId liveEventId, [NotNullWhen(true)] out LiveEventProgressionData? liveEvent, [NotNullWhen(true)] out MachinesOfWarEventModuleData? module) =>
        GetVisibleLiveEvent(out liveEvent, out module) && liveEvent.liveEventId == liveEventId;

    /// <summary>
    /// Order matters: the highest tier is worked out from currentRun and selectedTier, so it has to
    /// be stored before they are cleared.
    /// </summary>
    public void EndRun()
    {
        if (!GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out MachinesOfWarEventModuleData? module))
        {
            _logger.LogError("Could not find mow event when ending run.");
            return;
        }
        // Makes a second call do nothing, neither on the server nor in the save.
        if (module.currentRun == null && module.selectedTier == null) return;
        // The enhancements hold for one run only, so their modifiers go with it.
        if (liveEvent.GetComponent<ModifierEventModuleData>()?.modifiers is { } modifiers)
        {
            modifiers.Clear();
            _modifierProgression.OnModifiersChanged();
        }
        // A tier counts as reached only if the first battle in the list has a star; merely
        // starting a run is not enough.
        if (module.selectedTier is { } tier && module.currentRun?.levels?.FirstOrDefault()?.level?.stars >= 1 && module.GetProgressForChosenUnit() is { } progress)
        {
            // Completing tier 2 gives 3, leaving it unfinished gives 2, and an earlier 5 stays 5.
            // After the last tier the value equals the number of tiers, so it is not always a
            // valid index.
            progress.highestReachedTier = Math.Max(progress.highestReachedTier, IsTierCompleted(module.currentRun, tier) ? tier + 1 : tier);
        }
        (module.startedBattlesInCurrentRun, module.lastUsedLineup, module.selectedTier, module.currentRun) = (0, null, null, null);
        _gameEventService.EndMowEventRun(liveEvent.liveEventId);
        _userProgressionSave.Save(UserProgressionSaveType.All);
    }

    /// <summary>
    /// The order of the checks decides the answer. Grace comes before the questions about the run,
    /// and completion before the count of heroes, so a last battle won with two survivors is
    /// BattlesCompleted.
    /// </summary>
    public RunStatus IsRunOver()
    {
        if (Module is not { } module) return RunStatus.Unknown;
        if (HasLiveEventState(LiveEventState.Grace)) return RunStatus.EventIsOver;
        if (module.currentRun == null || module.selectedTier is not { } tier) return RunStatus.Unknown;
        if (IsTierCompleted(module.currentRun, tier)) return RunStatus.BattlesCompleted;
        // Two living heroes end the run, three keep it going.
        return GetAvailableUnits(tier, null).Count(unit => unit.RemainingHealth > 0) < MinLivingHeroes ? RunStatus.NotEnoughUnitsLeft : RunStatus.RunActive;
    }

    public bool IsRunStarted(int tierIndex) => GetCurrentTier() == tierIndex;
    public int? GetCurrentTier() => Module?.selectedTier;

    // Tiers

    public List<MowEventTierConfigDto> GetTiers() => GetEventConfigForSelectedUnit()?.tiers ?? [];
    /// <summary>
    /// Searches by the tier's number, not by its position, and falls back to Common.
    /// </summary>
    public Rarity GetTierRarity(int tierIndex) => GetTiers().Find(tier => tier.tier == tierIndex)?.rarity ?? Rarity.Common;

    /// <summary>
    /// The visual id tank with the suffix gold gives tank_gold. Without a tier or a suffix the
    /// track's plain id is used.
    /// </summary>
    public string? GetVisualId(int? tierIndex)
    {
        MowEventTrackConfigDto? track = GetEventConfigForSelectedUnit();
        string? suffix = tierIndex == null ? null : track?.tiers?.Find(tier => tier.tier == tierIndex)?.visualIdSuffix;
        return string.IsNullOrEmpty(suffix) ? track?.visualId : $"{track!.visualId}_{suffix}";
    }

    public int GetHighestReachedTier(string unitId) => Module.GetProgressForUnit(unitId)?.highestReachedTier ?? 0;
    public int GetHighestReachedTierForChosenUnit() => Module is { } module && module.HasSelectedUnit() ? GetHighestReachedTier(module.selectedUnitId!) : 0;
    public int GetTotalTiersForUnit(string unitId) => GetEventConfig(unitId)?.tiers?.Count ?? 0;

    /// <summary>
    /// One entry per saved tier, judged by the saved progress and not by the current run; empty if
    /// the machine has never been chosen.
    /// </summary>
    public List<bool> GetCompletedTiers(string unitId)
    {
        if (Module is not { } module || module.GetProgressForUnit(unitId)?.tiers is not { Count: > 0 } tiers) return [];
        bool isV2 = IsV2(unitId);
        return tiers.ConvertAll(tier => IsTierCompleted(tier, isV2, module));
    }

    /// <summary>Whether a tier is completed in the current run.</summary>
    private bool IsTierCompleted(MoWEventCurrentTierStateDto? currentTierState, int tier)
    {
        if (Module is not { } module) return false;
        // Ways may fork, so one completed node at the greatest depth is enough.
        if (module.IsV2) return MachineOfWarEventMapNodeStateCalculator.GetNodesWithHighestDepth(GetMap(module, tier)).Exists(node => IsNodeCompleted(module, node));
        // Indices start at 0: of 15 levels the last has index 14, so 14 completes the tier and 13
        // does not.
        return currentTierState is { levels: { } levels, completedBattleIndex: { } last } && levels.Count == last + 1;
    }

    /// <summary>Whether a tier was completed in any run.</summary>
    private static bool IsTierCompleted(MowEventTierProgressDto mowTier, bool isV2, MachinesOfWarEventModuleData module)
    {
        if (!isV2) return mowTier.NumBattlesCompleted() >= BATTLES_PER_TIER;
        if (mowTier.levelsV2 is not { Count: > 0 } levels) return false;
        // Without the maps the depth of a node is unknown, so the last stored record decides.
        if (module.battleConfigForSelectedMowV2 is not { } maps) return levels.Values.Last().stars > 0;
        // Looks at the deepest battles instead of the deepest nodes, because only battles have
        // saved stars. One star on one of them is enough.
        return MachineOfWarEventMapNodeStateCalculator.GetBattleNodesWithHighestDepthWhichIncludesABattle(maps.ElementAtOrDefault(mowTier.tier)?.mapNodes ?? [])
            .Exists(node => levels.GetValueOrDefault(node)?.stars > 0);
    }

    /// <summary>
    /// Goes by position, which equals the tier's number in the list that InitProgressStateIfNeeded
    /// creates.
    /// </summary>
    private static MowEventTierProgressDto? GetSavedTier(MachinesOfWarEventModuleData module, int tierIndex) =>
        module.GetProgressForChosenUnit()?.tiers?.ElementAtOrDefault(tierIndex);

    // Maps

    public List<MachineOfWarMapNode> GetAllMapNodes(int tierIndex) => GetMap(Module, tierIndex).ConvertAll(node => new MachineOfWarMapNode(node.index, node.type));

    public int GetMaxNodeDepth(int tierIndex, bool excludeChests)
    {
        List<MapNodeDto> map = GetMap(Module, tierIndex);
        // DefaultIfEmpty makes an empty map give 0, where Max alone would throw.
        int depth = map.Select(node => node.nodeDepth).DefaultIfEmpty().Max();
        // Takes off one step per chest: a depth of 10 with 2 chests gives 8. This presumes that
        // each chest has a depth to itself.
        return excludeChests ? depth - map.Count(node => node.type == MapNodeType.chest) : depth;
    }

    /// <summary>
    /// Without an event the state is Unknown, without a run NotReached. Otherwise it is calculated
    /// from the run's map, with IsNodeCompleted as the test for each node asked about.
    /// </summary>
    public MachineOfWarMapNodeState GetNodeState(int nodeIndex)
    {
        if (Module is not { } module) return MachineOfWarMapNodeState.Unknown;
        return module.currentRun == null
            ? MachineOfWarMapNodeState.NotReached
            : MachineOfWarEventMapNodeStateCalculator.CalculateNodeState(GetMapOfRun(module), nodeIndex, node => IsNodeCompleted(module, node));
    }

    /// <summary>
    /// Follows the unlockedBy links backwards, within the map of the current run; outside a run the
    /// list is empty.
    /// </summary>
    public List<int> GetNodesUnlockedBy(int nodeIndex) =>
        [.. GetMapOfRun(Module).Where(node => node.unlockedBy?.Exists(unlocking => unlocking.index == nodeIndex) == true).Select(node => node.index)];

    /// <summary>
    /// Each type of node has its own proof of completion in the current run. An index outside the
    /// map counts as not completed.
    /// </summary>
    private bool IsNodeCompleted(MachinesOfWarEventModuleData module, int nodeIndex) => GetMapOfRun(module).ElementAtOrDefault(nodeIndex)?.type switch
    {
        // A chest that was opened in an earlier run stays open, but the way to it has to be won again.
        MapNodeType.chest => IsTieredChestCollected(nodeIndex) && IsReached(module, nodeIndex),
        MapNodeType.incursionEnhancement => module.currentRun?.claimedNodesIndices?.Contains(nodeIndex) == true,
        MapNodeType.incursionBattle => module.currentRun?.levels?.Find(level => level.nodeIndex == nodeIndex)?.completed == true,
        _ => false,
    };

    /// <summary>
    /// A node without locks is reached from the start, otherwise one completed predecessor is
    /// enough: a chest unlocked by 1 or 2 needs only one of them. Together with IsNodeCompleted
    /// this walks back through collected chests, so the links must not form a circle. The index
    /// must exist in the map, which IsNodeCompleted has checked before.
    /// </summary>
    private bool IsReached(MachinesOfWarEventModuleData module, int nodeIndex) =>
        GetMapOfRun(module)[nodeIndex].unlockedBy is not { Count: > 0 } locks || locks.Exists(unlocking => IsNodeCompleted(module, unlocking.index));

    /// <summary>
    /// Takes nodeIndex as the position in the list, so a node's index has to equal its position.
    /// Out of range gives null.
    /// </summary>
    private MapNodeDto? GetMapNode(int tierIndex, int nodeIndex) => GetMap(Module, tierIndex).ElementAtOrDefault(nodeIndex);

    private static List<MapNodeDto> GetMapOfRun(MachinesOfWarEventModuleData? module) => module?.selectedTier is { } tier ? GetMap(module, tier) : [];
    /// <summary>
    /// Gives an empty list for linear machines, without a selected machine and for an unknown tier,
    /// so callers need no null check.
    /// </summary>
    private static List<MapNodeDto> GetMap(MachinesOfWarEventModuleData? module, int tierIndex) =>
        module is { IsV2: true } && module.HasSelectedUnit() ? module.battleConfigForSelectedMowV2?.ElementAtOrDefault(tierIndex)?.mapNodes ?? [] : [];
}
