/*
 * Holds the services, saved units and configuration behind the player's units, and answers what a
 * unit is, how far it has grown and how much experience it has. A progression index points into a
 * list of steps, one list for heroes and one for machines of war, and a step gives the rarity,
 * stars and caps for rank and level. LoadConfig replaces the configuration and the values derived
 * from it; UpdateConfig also runs the migrations. Experience is a running total that
 * GrantXpLocally turns into levels, within the cap of the unit's step.
 */
using System.Diagnostics.CodeAnalysis;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>The player's units and those of the configuration. Each call reads the saved units and the configuration anew.</summary>
public partial class UnitProgression : IUnitProgression
{
    /// <summary>
    /// The slot count also bounds the search for applicable upgrades across units, so slots beyond
    /// it would not be counted there.
    /// </summary>
    public const int NUM_PROGRESS_UPGRADE_SLOTS = 6, STAR_LEVEL_MAX = 5;
    public const string UNIT_STATUS_RELEASED = "released", UNIT_STATUS_COMING_SOON = "comingSoon";

    public event Action<string>? OnNewUnitAdded;
    public event Action? OnNewUnitsAdded;
    public event Action<string>? OnUnitEvolved;

    private readonly IGameEventService _gameEventService;
    private readonly IUnitProgressionData _unitProgressionData;
    /// <summary>
    /// Not readonly, because LoadConfig replaces the whole object. Don't keep parts of it across a
    /// config update.
    /// </summary>
    private UnitsConfigDto _unitsConfig;
    private IReadOnlyDictionary<string, GuildBossUnitsGlobalConfig>? _guildBossUnitsSetsGlobalConfig;
    private DamageProfilesDto _damageProfilesDtoConfig;
    private readonly IUpgradeProgression _upgradesProgression;
    private readonly IConsumableProgression _consumablesProgression;
    private readonly IHeroReleaseEventProgression _heroReleaseEventProgression;
    private readonly ILegendaryEventProgression _legendaryEventProgression;
    private readonly IPlayerProgression _playerProgression;
    private readonly IResourceProgression _resourceProgression;
    private readonly IStatsFormula _statsFormula;
    private readonly IPowerFormula _powerFormula;
    private readonly IUserProgressionSave _userProgressionSave;
    private readonly IInboxProgression _inboxProgression;
    private readonly IKalnLogger _logger;
    private readonly IQuestEvents _questEvents;
    private readonly IQuestEventHandler _questEventHandler;
    private readonly IQuestProgression _questProgression;
    private readonly IGuildBossProgression _guildBossProgression;
    private readonly ITracking _tracking;
    private readonly IItemProgression _itemProgression;
    private readonly ILootProgression _lootProgression;
    private readonly MetaServices _services;
    private GlobalValuesDTO _globalValuesDto;
    /// <summary>
    /// Shared by the calls of the CanUpgradeBeApplied overload that returns a list, so a caller
    /// must read its result before the next call.
    /// </summary>
    private readonly List<OperationRequirements> _reusableUpgradeRequirementsList = new(NUM_PROGRESS_UPGRADE_SLOTS);
    /// <summary>
    /// LoadConfig sets this to null, so that entries from a former configuration are not used with
    /// a new one.
    /// </summary>
    private OrderedDictionary<TriggeredAbilityConfigId, AbilityConfiguration>? _globallyConfiguredPassiveAbilityConfigs;
    /// <summary>
    /// Factors for Easy, Normal and Hard in this order, as fractions of 1.
    /// GetDifficultyIndexForPower returns positions in this array.
    /// </summary>
    private float[] _difficulties;
    /// <summary>
    /// Each faction once, in the order in which the lineup first mentions it.
    /// </summary>
    private readonly List<string> _configOrderedFactions = [];
    private readonly ITimeSource _timeSource;

    public UnitProgression(
        IUnitProgressionData unitProgressionData, IPlayerFeatures player, UnitsConfigDto unitsConfig,
        IReadOnlyDictionary<string, GuildBossUnitsGlobalConfig>? guildBossUnitsSetsGlobalConfig, DamageProfilesDto damageProfilesDtoConfig,
        GlobalValuesDTO globalValues, MetaServices services, IStatsFormula statsFormula, IPowerFormula powerFormula)
    {
        (_unitProgressionData, _upgradesProgression, _resourceProgression, _itemProgression) =
            (unitProgressionData, player.UpgradeProgression, player.resourceProgression, player.itemProgression);
        (_consumablesProgression, _heroReleaseEventProgression, _legendaryEventProgression, _playerProgression) =
            (player.consumablesProgression, player.HeroReleaseEventProgression, player.LegendaryEventProgression, player.playerProgression);
        (_lootProgression, _guildBossProgression, _gameEventService, _statsFormula, _powerFormula) =
            (player.LootProgression, player.guildBossProgression, services.Server, statsFormula, powerFormula);
        (_questEvents, _questEventHandler, _questProgression, _userProgressionSave) =
            (services.QuestChanges, services.Quests, player.questProgression, services.Save);
        (_services, _logger, _tracking, _timeSource, _inboxProgression) = (services, services.Logger, services.Tracking, services.Time, player.InboxProgression);
        unitProgressionData.Init(services.Logger);
        _guildBossUnitsSetsGlobalConfig = guildBossUnitsSetsGlobalConfig;
        // Comes after the service fields are assigned, because LoadConfig already calls methods of
        // this class. Migrations are not part of it and need their own call.
        LoadConfig(unitsConfig, globalValues);
        // Has to follow LoadConfig, which fills the same field from the units config. The
        // constructor's argument holds until the next LoadConfig.
        _damageProfilesDtoConfig = damageProfilesDtoConfig;
    }

    /// <summary>
    /// The attribute tells the compiler that these fields are set after the call, so the
    /// constructor needn't assign them itself. The fields are assigned first, as the faction loop
    /// below reads the new configuration.
    /// </summary>
    [MemberNotNull(nameof(_unitsConfig), nameof(_globalValuesDto), nameof(_difficulties), nameof(_damageProfilesDtoConfig))]
    public void LoadConfig(UnitsConfigDto unitsConfig, GlobalValuesDTO globalValues)
    {
        (_globalValuesDto, _unitsConfig, _damageProfilesDtoConfig) = (globalValues, unitsConfig, unitsConfig.damageProfiles);
        _globallyConfiguredPassiveAbilityConfigs = null;
        // The config holds percentages: 120 becomes 1.2. A missing entry, or a missing table,
        // counts as 100 and thus as 1.
        _difficulties = [.. new[] { "Easy", "Normal", "Hard" }.Select(name => (globalValues.battleDifficultyFactors?.GetValueOrDefault(name, 100) ?? 100) / 100f)];
        // The list is readonly and reused, so without this a config update would keep factions of
        // the former lineup.
        _configOrderedFactions.Clear();
        foreach (string unitId in unitsConfig.lineup.Keys)
        {
            if (GetPropertiesForUnit(unitId)?.FactionId is { } faction && !_configOrderedFactions.Contains(faction)) _configOrderedFactions.Add(faction);
        }
    }

    /// <summary>
    /// Migrations must come second, because they compare saved experience with the new table.
    /// </summary>
    public void UpdateConfig(UnitsConfigDto unitsConfig, GlobalValuesDTO globalValues)
    {
        LoadConfig(unitsConfig, globalValues);
        RunMigrations();
    }

    public void UpdateGlobalConfig(IReadOnlyDictionary<string, GuildBossUnitsGlobalConfig>? guildBossUnitsSetsGlobalConfig) =>
        _guildBossUnitsSetsGlobalConfig = guildBossUnitsSetsGlobalConfig;

    public void RunMigrations()
    {
        // The loop below runs over a copy of the unit list, so granting experience and saving
        // can't disturb the enumeration.
        Breadcrumb("Running migrations");
        // A newer configuration may demand more experience for a level. Units get the difference.
        foreach (IUnitProgressData unit in _unitProgressionData.GetUnits().ToList())
        {
            // Level 1 needs no experience, so such a unit can't be short of any.
            if (unit.xpLevel <= new Level(1)) continue;
            // If level 3 now takes 300 and the unit has 250, it gets 50.
            int missing = GetTotalXpOfLevel(unit.xpLevel) - unit.xp;
            if (missing <= 0) continue;
            Breadcrumb("Migration: Adding {0} XP to {1}", missing, unit.unitId);
            GrantXpLocally(unit.unitId, missing);
        }
    }

    // What a unit is

    public bool IsMachineOfWar(string? unitId) => UnitConfigUtil.IsMachineOfWar(_unitsConfig, unitId);
    public bool IsNpcConfig(string unitId) => UnitConfigUtil.IsNpcConfig(_unitsConfig, _guildBossUnitsSetsGlobalConfig, unitId);
    public bool IsSummon(string unitId) => _unitsConfig.summons.ContainsKey(unitId);
    public bool IsParagoth(string? unitId) => unitId != null && _guildBossProgression.IsParagoth(unitId);

    /// <summary>
    /// IsLineup tells which kind of config was found. Unlike GetConfigFromAnyKind, this hands the
    /// logger to the lookup and lets the caller choose whether a level in the id is stripped.
    /// </summary>
    public (BaseUnitConfigDto? Config, bool IsLineup) GetUnitConfig(string? unitId, bool stripLevel) =>
        UnitConfigUtil.GetConfigFromAnyKind(_unitsConfig, _guildBossProgression.GetGuildBossUnitsConfig, unitId, stripLevel, _logger);

    /// <summary>
    /// The id is looked up as it stands, with its level, and no logger is passed on.
    /// </summary>
    public BaseUnitConfigDto? GetConfigFromAnyKind(string? unitId) =>
        UnitConfigUtil.GetConfigFromAnyKind(_unitsConfig, _guildBossProgression.GetGuildBossUnitsConfig, unitId, stripLevel: false).Config;

    public TieredUnitConfigDto? GetTieredUnitConfig(string? unitId) =>
        UnitConfigUtil.GetTieredUnitConfig(_unitsConfig, _guildBossProgression.GetGuildBossUnitsConfig, unitId, _logger);

    public string GetVisualUnitId(string unitId) => GetVisualUnitId(unitId, GetConfigFromAnyKind(unitId));
    /// <summary>
    /// An empty visual id counts as not set, just like null, and the unit's own id is used.
    /// </summary>
    public static string GetVisualUnitId(string unitId, BaseUnitConfigDto? config) => string.IsNullOrEmpty(config?.visualId) ? unitId : config.visualId;

    public string GetQuestUnitId(string unitId)
    {
        BaseUnitConfigDto? config = GetConfigFromAnyKind(unitId);
        // The quest id comes first, then the visual id, then the unit's own id. The config found
        // above is passed on, which saves a second lookup.
        return string.IsNullOrEmpty(config?.questUnitId) ? GetVisualUnitId(unitId, config) : config.questUnitId;
    }

    /// <summary>
    /// A result of -1 means either that the unit isn't in the sorting list or that there is no such
    /// list.
    /// </summary>
    public int GetIndex(string unitId) => _unitsConfig.sorting?.IndexOf(unitId) ?? -1;
    public DamageProfileDto GetDamageProfile(DamageProfileType damageProfileType) => _damageProfilesDtoConfig[damageProfileType];
    public static string GetDefaultFactionSummon(UnitFaction faction) => BuiltInAbilities.GetDefaultFactionSummon(faction);

    // Stars, rarity and rank

    public int GetProgressionLevel(string unitId)
    {
        // Saved progress wins over an event. Only a unit the player doesn't own takes the first
        // step of the event's rarity, or else the configured step.
        if (_unitProgressionData.HasUnit(unitId)) return _unitProgressionData.GetUnit(unitId).progressionIndex;
        return GetEventHero(unitId) is { } hero ? GetMinProgressionLevelForRarity(hero.baseRarity, unitId) : GetConfiguredProgressionIndex(unitId);
    }

    /// <summary>
    /// Leaves events out, so for an event hero the player doesn't own it can differ from
    /// GetProgressionLevel.
    /// </summary>
    public int GetCurrentProgressionIndex(string unitId) =>
        _unitProgressionData.HasUnit(unitId) ? _unitProgressionData.GetUnit(unitId).progressionIndex : GetConfiguredProgressionIndex(unitId);

    /// <summary>
    /// Ignores saved progress, so it gives the starting step even for a unit that has since risen.
    /// </summary>
    public int GetBaseProgressionIndex(string unitId) =>
        GetEventHero(unitId) is { } hero ? GetMinProgressionLevelForRarity(hero.baseRarity, unitId) : GetConfiguredProgressionIndex(unitId);

    public int GetNextProgressionLevel(string unitId)
    {
        int level = GetProgressionLevel(unitId);
        // At the last step the same index is returned, so callers can't take a changed number for
        // granted.
        return level < GetMaxProgressionLevel(unitId) ? level + 1 : level;
    }

    /// <summary>
    /// An index and not a count: with 10 steps the result is 9.
    /// </summary>
    public int GetMaxProgressionLevel(string unitId) => GetSteps(unitId).Count - 1;
    public int GetMaxHeroProgressionLevel() => _unitsConfig.heroProgressionSteps.Count - 1;
    public bool IsMaxProgressionLevel(int progressionIndex, string unitId) => progressionIndex >= GetMaxProgressionLevel(unitId);
    public int GetMinProgressionLevelForRarity(UnitRarity rarity, string unitId) => GetProgressionIndexForRarity(rarity, IsMachineOfWar(unitId));
    /// <summary>
    /// Finds the first step of the rarity. FindIndex gives -1 if no step has it, which Max turns
    /// into step 0.
    /// </summary>
    public int GetProgressionIndexForRarity(UnitRarity rarity, bool isMachineOfWar) =>
        Math.Max(0, GetHeroProgressionStepsConfig(isMachineOfWar).FindIndex(step => step.rarity == rarity));
    /// <summary>
    /// The last step of the rarity: if steps 3, 4 and 5 share it, this gives 5 and
    /// GetMinProgressionLevelForRarity gives 3.
    /// </summary>
    public int GetMaxProgressionLevelForRarity(UnitRarity rarity, string unitId) => Math.Max(0, GetSteps(unitId).FindLastIndex(step => step.rarity == rarity));
    public int GetMaxHeroProgressionLevelForRarity(UnitRarity rarity) =>
        Math.Max(0, _unitsConfig.heroProgressionSteps.FindLastIndex(step => step.rarity == rarity));
    public List<HeroProgressionStepDto> GetHeroProgressionStepsConfig(bool isMachineOfWar) =>
        UnitConfigUtil.GetHeroProgressionStepsConfig(_unitsConfig, isMachineOfWar);

    /// <summary>
    /// This and the getters below go through GetStep, so an index outside the list uses the nearest
    /// step and doesn't throw.
    /// </summary>
    public UnitRarity GetRarityForProgressionIndex(int progressionIndex, string unitId) => GetStep(progressionIndex, unitId).rarity;
    public int GetStarLevelForProgressionIndex(int progressionIndex, string unitId) => GetStep(progressionIndex, unitId).stars;
    public int GetMaxRankForProgressionIndex(int progressionIndex, string unitId) => GetStep(progressionIndex, unitId).maxRank;
    public Level GetMaxXpLevelForProgressionIndex(int progressionIndex, string unitId) => GetStep(progressionIndex, unitId).maxXpLevel;
    public int GetAbilityPowerMultiplierForProgressionIndex(int progressionIndex, string unitId) => GetStep(progressionIndex, unitId).abilityPowerMultiplier;
    public int GetAbilityVariablesMultiplierPercentageForProgressionIndex(int progressionIndex, string unitId) =>
        GetStep(progressionIndex, unitId).AbilityStatMultiplierPct;

    public UnitRarity GetRarity(string unitId)
    {
        // A hero on offer in an event shows the event's rarity directly, until the player owns it
        // and its saved step decides.
        if (!_unitProgressionData.HasUnit(unitId) && GetEventHero(unitId) is { } hero) return hero.baseRarity;
        return GetRarityForProgressionIndex(GetCurrentProgressionIndex(unitId), unitId);
    }

    /// <summary>
    /// Unlike GetRarity, this uses the event's rarity even for a unit the player already owns.
    /// </summary>
    public UnitRarity GetBaseRarity(string unitId) => GetEventHero(unitId)?.baseRarity ?? UnitConfigUtil.GetBaseRarity(_unitsConfig, unitId);
    public int GetCurrentStarLevel(string unitId) => GetStarLevelForProgressionIndex(GetCurrentProgressionIndex(unitId), unitId);
    public int GetRank(string unitId) => _unitProgressionData.HasUnit(unitId) ? _unitProgressionData.GetUnit(unitId).rank : 0;

    public bool IsMaxRank(string unitId)
    {
        if (!_unitProgressionData.HasUnit(unitId)) return false;
        IUnitProgressData unit = _unitProgressionData.GetUnit(unitId);
        LineupUnitConfigDto config = _unitsConfig.lineup[unitId];
        // Machines of war count as being at their highest rank from the start. For the others, the
        // bounds check must precede the indexer; an empty upgrade list also means that the unit
        // can't go further.
        return config.traits?.Contains(UnitTrait.MachineOfWar) == true || unit.rank >= GetMaxRankForProgressionIndex(unit.progressionIndex, unitId)
            || unit.rank >= config.upgrades.Count || config.upgrades[unit.rank].Count == 0;
    }

    public bool IsUnitMaxedOutAtRarity(string unitId, UnitRarity rarity)
    {
        // The conditions are measured at the last step of the rarity, not at the unit's own step,
        // which may be higher.
        int last = GetMaxProgressionLevelForRarity(rarity, unitId);
        if (GetProgressionLevel(unitId) < last) return false;
        Level maxAbilityLevel = GetMaxAbilityLevelForProgressionIndex(last, unitId);
        if (!HasGrown(isPrimary: true) || !HasGrown(isPrimary: false)) return false;
        if (GetRank(unitId) < GetMaxRankForProgressionIndex(last, unitId)) return false;
        List<IItemModel> items = GetItemModelsOfUnit(unitId);
        // The third item, the trinket, is needed only if that last step reaches its unlock step.
        // Each item must have at least the unit rarity, compared by number through the cast, and
        // its highest level.
        return items.Count >= (last >= _globalValuesDto.trinketUnlockProgressionRequirement ? 3 : 2)
            && items.TrueForAll(item => item.Rarity() >= (ItemRarity)rarity && item.IsMaxLevel());

        // Reaching the ability's own highest level is enough, since some abilities may end below
        // the cap of the step.
        bool HasGrown(bool isPrimary) => GetAbilityLevel(unitId, isPrimary, false) is var level && (level >= maxAbilityLevel || IsHighestAbilityLevel(unitId, isPrimary, level));
    }

    /// <summary>Whether the hero's own progression steps apply. Those of a legendary hero apply until the hero's last event has ended.</summary>
    public bool UseHeroSpecificProgressionSteps(string unitId) =>
        GetUnitConfig(unitId, stripLevel: true).Config?.eventMetadata?.leg is not { } legendary || legendary.finalEventEndDate >= ServerTime;

    // Experience

    public int GetXpForNextLevel(Level currentXpLevel)
    {
        // The table holds running totals, and entry 0 is the total for level 2. With 100, 250 and
        // 450, level 1 needs 100 and level 2 needs 150. Level 4 has no entry, so callers must stop
        // at the table's length.
        int index = currentXpLevel.ToZeroBasedIndex();
        return index == 0 ? _unitsConfig.xpLevels[0] : _unitsConfig.xpLevels[index] - _unitsConfig.xpLevels[index - 1];
    }

    public UnitXp GetXpForUnit(string unitId) => GetXpForUnit(unitId, _unitProgressionData.HasUnit(unitId) ? _unitProgressionData.GetUnit(unitId).progressionIndex : 0);

    public UnitXp GetXpForUnit(string unitId, int unitProgressionLevel)
    {
        if (!_unitProgressionData.HasUnit(unitId))
        {
            // A unit the player doesn't own is shown at level 1 of 1, but with the cost of the
            // first level for display. The given step isn't used.
            return new() { CurrentLevel = new(1), MaxLevel = new(1), MaxXpForLevel = _unitsConfig.xpLevels[0], HasNextLevel = true, MaxXpForNextLevels = [] };
        }
        IUnitProgressData unit = _unitProgressionData.GetUnit(unitId);
        // The cap comes from the step passed in, not the saved one, so callers can ask how far
        // another step would let the unit rise.
        Level maxLevel = GetMaxXpLevelForProgressionIndex(unitProgressionLevel, unitId);
        List<int> next = [];
        // Lists the cost of each level still open. With totals 100, 250 and 450, a unit at level 2
        // with a cap of 4 gets 150 and 200. The second condition stops before the table runs out.
        for (Level level = unit.xpLevel; level < maxLevel && level.GetValue() <= _unitsConfig.xpLevels.Count; level++) next.Add(GetXpForNextLevel(level));
        // Saved experience is a total, so the share within the level is a difference: 300 at level
        // 3, which starts at 250, gives 50. Max keeps it from going negative if a new table
        // demands more than the unit has.
        return new()
        {
            CurrentLevel = unit.xpLevel, MaxLevel = maxLevel, CurrentXp = Math.Max(0, unit.xp - GetTotalXpOfLevel(unit.xpLevel)),
            MaxXpForLevel = next.FirstOrDefault(), HasNextLevel = next.Count > 0, MaxXpForNextLevels = [.. next],
            RemainingXpNeededToReachMaxXpLevelForCurrentUnitRarity = GetTotalXpOfLevel(maxLevel) - unit.xp,
        };
    }

    public void GrantXpLocally(string unitId, int amount)
    {
        if (!_unitProgressionData.HasUnit(unitId)) return;
        IUnitProgressData unit = _unitProgressionData.GetUnit(unitId);
        Breadcrumb("Grant xp locally for: {0}, amount: {1}, currently has: {2}", unitId, amount, unit.xp);
        if (amount == 0) return;
        // Three table entries allow four levels, as level 1 needs none. The lower of this and the
        // step's cap applies.
        int cap = Math.Min(_unitsConfig.xpLevels.Count + 1, GetMaxXpLevelForProgressionIndex(unit.progressionIndex, unitId).GetValue());
        if (unit.xpLevel.GetValue() >= cap) return;
        int missing = GetTotalXpOfLevel(new(cap)) - unit.xp;
        if (missing < 1) return;
        // Experience beyond the cap is dropped. With totals 100, 250 and 450, a cap of 4 and a
        // unit holding 50, a grant of 500 adds only 400.
        unit.AddXp(Math.Min(missing, amount));
        bool hasLevelledUp = false;
        // One grant can bring several levels: a unit at level 1 that now has 450 in that table
        // passes 100, 250 and 450 and stops at level 4.
        while (unit.xpLevel.GetValue() < cap && unit.xp >= GetTotalXpOfLevel(unit.xpLevel + 1))
        {
            unit.LevelUp();
            hasLevelledUp = true;
            Breadcrumb("XP levelling up {0}, it's now {1} with {2} xp total", unitId, unit.xpLevel, unit.xp);
        }
        // Quests hear of it once per grant, however many levels were gained.
        if (hasLevelledUp) _questEventHandler.HeroXpLevelChanged();
        Save();
    }

    public OperationRequirements CanXpBookBeConsumed(string unitId, string xpBookId)
    {
        if (!_unitProgressionData.HasUnit(unitId)) return OperationRequirements.Invalid;
        if (_consumablesProgression.GetAmountOfBook(xpBookId) < 1) return OperationRequirements.MissingObject;
        // A unit at its highest level can't gain experience.
        if (GetXpForUnit(unitId).HasReachedMaxLevel) return OperationRequirements.MissingExtraRequirements;
        // Owning the book isn't enough, since using it also costs gold.
        return _consumablesProgression.CanAfford(xpBookId) ? OperationRequirements.Ready : OperationRequirements.MissingResources;
    }

    public void ConsumeXpBook(string unitId, string xpBookId)
    {
        Breadcrumb("Consume xp book: {0}, book: {1}", unitId, xpBookId);
        // Checked again here, because the screen may show an older state.
        if (CanXpBookBeConsumed(unitId, xpBookId) != OperationRequirements.Ready) return;
        int xp = _consumablesProgression.GetXpIncreaseFromBook(xpBookId);
        _resourceProgression.ReduceResourceLocally(ResourceType.gold, _consumablesProgression.GetCostOfBook(xpBookId));
        // Runs before the quest changes are claimed below, because a level gained here informs the
        // quests. Experience beyond the cap is lost along with the book.
        GrantXpLocally(unitId, xp);
        _consumablesProgression.ConsumeXpBookLocally(xpBookId);
        _gameEventService.ConsumeXpBook(unitId, xpBookId, _questEvents.ClaimQuestChanges());
        // GrantXpLocally may have saved already, but before the book was consumed, so this second
        // save is needed.
        Save();
    }

    /// <summary>The total experience for a level. The table may have become shorter; higher levels then need as much as its last one.</summary>
    private int GetTotalXpOfLevel(Level level) =>
        level <= new Level(1) || _unitsConfig.xpLevels.Count == 0 ? 0 : _unitsConfig.xpLevels[Math.Min(level.GetValue() - 2, _unitsConfig.xpLevels.Count - 1)];

    private List<HeroProgressionStepDto> GetSteps(string unitId) => GetHeroProgressionStepsConfig(IsMachineOfWar(unitId));

    /// <summary>The saved index may come from a newer version with further steps.</summary>
    private HeroProgressionStepDto GetStep(int progressionIndex, string unitId) => GetSteps(unitId)[Math.Clamp(progressionIndex, 0, GetSteps(unitId).Count - 1)];

    /// <summary>
    /// Units outside the lineup, NPCs for example, start at step 0.
    /// </summary>
    private int GetConfiguredProgressionIndex(string unitId) => _unitsConfig.lineup.TryGetValue(unitId, out var config) ? config.stats.ProgressionIndex : 0;

    /// <summary>The unit's entry in a visible event whose hero it is; null for other units.</summary>
    private UnlockableHeroDto? GetEventHero(string unitId)
    {
        // The hero release event is asked first, so it wins if both events offer the same hero.
        if (_heroReleaseEventProgression.GetVisibleLiveEventComponent(out var release) && release.unlockableHero.heroId == unitId) return release.unlockableHero;
        return _legendaryEventProgression.GetVisibleLiveEventComponent(out var legendary) && legendary.unlockableHero.heroId == unitId ? legendary.unlockableHero : null;
    }

    /// <summary>
    /// Read anew on each use. The unit is milliseconds, which an event's end date must share to be
    /// comparable.
    /// </summary>
    private long ServerTime => _timeSource.GetServerTime().TotalMilliseconds();
    private void Save() => _userProgressionSave.Save(UserProgressionSaveType.All);
    private void Breadcrumb(string format, params object?[] args) => _logger.AddBreadcrumb(LogTopic.Units, format, args);
    private void LogUnitsError<T>(string message, string key, T value) => _logger.Log(message, LogTopic.Units, LogLevel.Error, StackDict.New(key, value));
    /// <summary>
    /// Made anew for each event that is sent. ApplyUpgrade creates it after the unit has changed
    /// but before the player's power level is updated.
    /// </summary>
    private SendPlayerPowerConcern CreatePowerConcern() => new(LoggerErrorReporter.Instance(_logger), _playerProgression, fillAtOnce: true);
}
