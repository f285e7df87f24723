/*
 * Looks up, prices and upgrades the abilities of units, and builds their configurations for battle
 * and display. The player's own levels come from _unitProgressionData and the rules from
 * _unitsConfig and _globalValuesDto. An upgrade runs through CanAbilityBeUpgraded, then
 * AbilityUpgradeCosts, then local payment, the level change, the game event and Save. The
 * configuration methods narrow down to one lookup by ability name and state, which falls back to
 * the globally configured passive abilities. A unit the player does not own has locked abilities,
 * and most configuration paths treat these as level 1.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public partial class UnitProgression
{
    /// <summary>
    /// A given level wins over the player's own. A locked ability is shown at level 1 and always
    /// has a next level, but IsLocked is set only for units of the lineup.
    /// </summary>
    public UnitAbility GetAbility(string unitId, string? abilityId, Level? level)
    {
        var (config, isLineup) = GetUnitConfig(unitId, stripLevel: true);
        bool isPrimary = config != null && config.PrimaryAbility == abilityId;
        // The locked level must survive here, because IsLocked and HasNextLevel below are read
        // from it.
        Level shown = level ?? GetAbilityLevel(unitId, isPrimary, allowLockedLevelIfUnitIsUnlocked: true);
        return new()
        {
            Id = abilityId, IsPrimary = isPrimary, IsActive = abilityId != null && config?.activeAbilities?.Contains(abilityId) == true,
            IsLocked = isLineup && shown.IsLocked, Level = shown.IsLocked ? new(1) : shown,
            HasNextLevel = shown.IsLocked || shown < GetMaxAbilityLevel(abilityId, IsMachineOfWar(unitId)),
        };
    }

    public UnitAbility GetAbility(string unitId, bool isPrimary, Level? level = null) =>
        GetAbility(unitId, GetUnitConfig(unitId, stripLevel: true).Config?.GetAbility(isPrimary), level);

    public UnitAbility GetPrimaryAbility(string unitId, Level? level = null) => GetAbility(unitId, isPrimary: true, level);
    public UnitAbility GetSecondaryAbility(string unitId, Level? level = null) => GetAbility(unitId, isPrimary: false, level);

    /// <summary>
    /// An unknown unit or a missing list gives an empty list, not null.
    /// </summary>
    public List<UnitAbility> GetAbilities(string unitId, bool isActive, Level? level = null)
    {
        BaseUnitConfigDto? config = GetUnitConfig(unitId, stripLevel: true).Config;
        return (isActive ? config?.activeAbilities : config?.passiveAbilities)?.ConvertAll(id => GetAbility(unitId, id, level)) ?? [];
    }

    /// <summary>
    /// The flag matters only for owned units: with false, their locked ability is returned as level
    /// 1. A unit that is not owned gives a locked level in both cases, so callers must still test
    /// for it.
    /// </summary>
    public Level GetAbilityLevel(string unitId, bool isPrimary, bool allowLockedLevelIfUnitIsUnlocked)
    {
        if (!_unitProgressionData.HasUnit(unitId)) return Level.CreateLocked();
        IUnitProgressData unit = _unitProgressionData.GetUnit(unitId);
        Level level = isPrimary ? unit.primaryAbility : unit.secondaryAbility;
        return level.IsLocked && !allowLockedLevelIfUnitIsUnlocked ? new(1) : level;
    }

    /// <summary>
    /// An upgrade requires the unit's level to be above the ability's level, so an ability at level
    /// 5 needs unit level 6.
    /// </summary>
    public Level GetXpLevelToUpgradeAbility(string unitId, bool isActive) =>
        Level.CreateValidOrLockedLevel(GetAbilityLevel(unitId, isActive, allowLockedLevelIfUnitIsUnlocked: false).GetValue() + 1);

    /// <summary>
    /// Active abilities come first. Within the same kind, the lower level comes first: levels 2 and
    /// 5 give -3.
    /// </summary>
    public int SortAbilities(UnitAbility a, UnitAbility b) =>
        a.IsActive != b.IsActive ? (a.IsActive ? -1 : 1) : a.Level.ToZeroBasedIndex() - b.Level.ToZeroBasedIndex();

    public int ProgressionLevelNeededToUnlockPrimaryAbility(bool isMachineOfWar) => isMachineOfWar
        ? _globalValuesDto.activeAbilityUnlockProgressionRequirementMow
        : _globalValuesDto.activeAbilityUnlockProgressionRequirement;

    public int ProgressionLevelNeededToUnlockSecondaryAbility(bool isMachineOfWar) => isMachineOfWar
        ? _globalValuesDto.passiveAbilityUnlockProgressionRequirementMow
        : _globalValuesDto.passiveAbilityUnlockProgressionRequirement;

    // Highest levels

    public Level GetMaxAbilityLevelForProgressionIndex(int progressionIndex, string unitId)
    {
        // Machines of war have their own list of steps and their own ability limit. For other
        // units the unit level limit of the step is also the ability limit. A step outside the
        // list gives a locked level.
        bool isMachineOfWar = IsMachineOfWar(unitId);
        List<HeroProgressionStepDto>? steps = GetHeroProgressionStepsConfig(isMachineOfWar);
        if (steps == null || progressionIndex < 0 || progressionIndex >= steps.Count) return Level.CreateLocked();
        return isMachineOfWar ? steps[progressionIndex].maxAbilityLevel : steps[progressionIndex].maxXpLevel;
    }

    /// <summary>
    /// Same limit as above for machines of war, but a step outside the list is also logged as an
    /// error.
    /// </summary>
    public Level GetMachineOfWarMaxAbilityLevel(int progressionIndex)
    {
        List<HeroProgressionStepDto> steps = _unitsConfig.heroProgressionStepsMoW;
        if (progressionIndex >= 0 && progressionIndex < steps.Count) return steps[progressionIndex].maxAbilityLevel;
        _logger.Log(
            "Progression index out of range", LogTopic.Units, LogLevel.Error,
            StackDict.New("progressionIndex", progressionIndex, "heroProgressionStepsMoW.Count", steps.Count));
        return Level.CreateLocked();
    }

    public Level GetMaxAbilityLevel(string? abilityId, bool isMachineOfWar)
    {
        if (string.IsNullOrEmpty(abilityId) || !_unitsConfig.abilities.TryGetValue(abilityId, out var ability)) return Level.CreateLocked();
        // The number of values of the first variable is taken as the number of levels; an ability
        // without variables has one.
        int levels = ability.variables?.Values.FirstOrDefault()?.Count ?? 1;
        // Each table entry pays for one step between levels, so 49 entries allow 50 levels. With
        // 60 values per variable the result is min(50, 60) = 50. It never falls below 1.
        return new(Math.Max(1, Math.Min(GetAbilityCostTable(isMachineOfWar).Count + 1, levels)));
    }

    private bool IsHighestAbilityLevel(string unitId, bool isPrimary, Level level) =>
        level >= GetMaxAbilityLevel(GetUnitConfig(unitId, stripLevel: true).Config?.GetAbility(isPrimary), IsMachineOfWar(unitId));

    // Upgrades

    public OperationRequirements CanAbilityBeUpgraded(string unitId, bool isPrimary)
    {
        if (!_unitProgressionData.HasUnit(unitId)) return OperationRequirements.Invalid;
        IUnitProgressData unit = _unitProgressionData.GetUnit(unitId);
        bool isMachineOfWar = IsMachineOfWar(unitId);
        Level level = GetAbilityLevel(unitId, isPrimary, allowLockedLevelIfUnitIsUnlocked: true);
        // Locked abilities are turned away here as well, so the checks below work with a real
        // level.
        if (level.IsLocked || IsHighestAbilityLevel(unitId, isPrimary, level)) return OperationRequirements.Used;
        // An ability at level 5 on a unit of level 5 must wait. A machine of war may still go on
        // if its progression step allows more than 5.
        if (level >= unit.xpLevel && !(isMachineOfWar && level < GetMachineOfWarMaxAbilityLevel(unit.progressionIndex)))
        {
            return OperationRequirements.MissingExtraRequirements;
        }
        OperationRequirements? missing = null;
        var (costs, upgrades) = AbilityUpgradeCosts(unitId, isPrimary);
        foreach (ResourceAmount cost in costs)
        {
            if (CanPay(cost)) continue;
            bool isGold = cost.Category == ResourceCategory.Global && cost.GetResourceType() == ResourceType.gold;
            // MissingResources is returned only when gold is the single cost that cannot be paid.
            // If gold and another resource are short, the second one found turns the result into
            // MissingDependencies, in whichever order they come.
            missing = missing == null && isGold ? OperationRequirements.MissingResources : OperationRequirements.MissingDependencies;
        }
        // Upgrades are checked only when all resource costs can be paid, so a shortage of gold is
        // reported before a missing upgrade.
        return missing ?? (upgrades.TrueForAll(_upgradesProgression.HasUpgrade) ? OperationRequirements.Ready : OperationRequirements.MissingDependencies);
    }

    public (List<ResourceAmount> Resources, List<string> Upgrades) AbilityUpgradeCosts(string unitId, bool isPrimary)
    {
        Level level = GetAbilityLevel(unitId, isPrimary, allowLockedLevelIfUnitIsUnlocked: false);
        // A unit that is not owned still gives a locked level here; its costs are shown as for
        // level 1.
        if (level.IsLocked) level = new(1);
        List<Dictionary<string, int>> table = GetAbilityCostTable(unitId);
        // An ability at its highest level costs nothing more, even if the table has further entries.
        if (IsHighestAbilityLevel(unitId, isPrimary, level)) return ([], []);
        // The entry at index 0 is the price from level 1 to 2. The return above keeps the highest
        // level from reading past the end: with 49 entries, level 50 would ask for index 49.
        return (ConvertToUnitSpecificCosts(unitId, table[level.ToZeroBasedIndex()]) ?? [], GetUpgradesForAbilityLevel(IsMachineOfWar(unitId), unitId, isPrimary, level));
    }

    public ResourceAmount GetMainMissingAbilityUpgradeCost(string unitId, bool isActive)
    {
        if (!_unitProgressionData.HasUnit(unitId)) return default;
        List<ResourceAmount> missing = AbilityUpgradeCosts(unitId, isActive).Resources.FindAll(cost => !CanPay(cost));
        // The last missing cost that is not global is preferred. If gold and two unit resources
        // are short, the second of the two is returned; if only gold is short, gold is. Nothing
        // missing gives the default value.
        int last = missing.FindLastIndex(cost => cost.Category != ResourceCategory.Global);
        return last >= 0 ? missing[last] : missing.FirstOrDefault();
    }

    public void UpgradeAbility(string unitId, bool isPrimary)
    {
        Breadcrumb("Upgrade ability for: {0}, isActive: {1}", unitId, isPrimary);
        // Checked again here, because the screen may show an older state.
        if (CanAbilityBeUpgraded(unitId, isPrimary) != OperationRequirements.Ready) return;
        // Costs must be read before the level is raised, because they depend on the current level.
        var (costs, upgrades) = AbilityUpgradeCosts(unitId, isPrimary);
        foreach (ResourceAmount cost in costs)
        {
            if (cost.Category != ResourceCategory.Global) _resourceProgression.ReduceResourceLocally(cost.Category, cost.Id ?? "", cost.Amount);
            else if (cost.GetResourceType() is { } type) _resourceProgression.ReduceResourceLocally(type, cost.Amount);
        }
        // One copy of each listed upgrade is used up.
        foreach (string upgrade in upgrades) _upgradesProgression.RemoveUpgradeLocally(upgrade, 1);
        IUnitProgressData unit = _unitProgressionData.GetUnit(unitId);
        if (isPrimary) unit.UpgradePrimaryAbility();
        else unit.UpgradeSecondaryAbility();
        // Must follow the level change, so that the power level is worked out from the new ability
        // level.
        _playerProgression.UpdatePowerLevelLocally();
        _questEventHandler.UpgradedAnAbility();
        _gameEventService.UpgradeAbility(unitId, isPrimary, _questEvents.ClaimQuestChanges(), CreatePowerConcern());
        Save();
    }

    // Configurations

    public AbilityConfiguration? GetAbilityConfig(string abilityName) =>
        _unitsConfig.abilities.TryGetValue(abilityName, out var ability) ? ability.ToAbilityConfiguration() : GetPassiveAbilityConfigFromGlobals(abilityName);

    public StatefulAbilityConfiguration? GetAbilityConfig(string abilityName, AbilityState abilityState)
    {
        // Some abilities take their configuration from another one. The comparison with the own
        // name stops an ability that names itself from calling this method forever.
        if (StaticBattleRules.GetOverridingAbilityForConfig(abilityName) is { } overriding && overriding != abilityName) return GetAbilityConfig(overriding, abilityState);
        // Abilities known only from the global values ignore the given state and come back with a
        // default one.
        if (!_unitsConfig.abilities.TryGetValue(abilityName, out var ability)) return GetPassiveAbilityConfigFromGlobals(abilityName);
        StatefulAbilityConfiguration configuration = ability.ToAbilityConfiguration(abilityState);
        // An ability that spawns a unit also shows that unit's loot. The configured id contains
        // the level, so id and level are split before the lookup.
        if (configuration.TryGetStringVariableForLevel(AbilityVariableType.unitToSpawn, abilityState, out string? unitId))
        {
            configuration.PossibleLoot = GetNpcLootAsRewards(UnitNamingConventions.GetUnitIdWithoutLevel(unitId), UnitNamingConventions.GetLevelFromUnitId(unitId));
        }
        return configuration;
    }

    /// <summary>
    /// The progression step affects the configuration only through the percentage applied to the
    /// ability's variables.
    /// </summary>
    public StatefulAbilityConfiguration? GetAbilityConfig(string unitId, string abilityId, Level abilityLevel, int progressionLevel) => GetAbilityConfig(
        abilityId, new AbilityState { Level = abilityLevel, VariableMultiplierPercentage = GetAbilityVariablesMultiplierPercentageForProgressionIndex(progressionLevel, unitId) });

    /// <summary>
    /// An ability that is not the primary one is given the level of the secondary slot, even if it
    /// is neither.
    /// </summary>
    public StatefulAbilityConfiguration? GetAbilityConfig(string unitId, string abilityId) =>
        GetAbilityConfig(unitId, abilityId, GetLevelForConfig(unitId, GetUnitConfig(unitId, stripLevel: true).Config?.PrimaryAbility == abilityId), GetProgressionLevel(unitId));

    public StatefulAbilityConfiguration GetPrimaryAbilityConfig(string unitId) => GetSlotConfig(unitId, true, GetLevelForConfig(unitId, true), GetProgressionLevel(unitId));
    public StatefulAbilityConfiguration GetPrimaryAbilityConfig(string unitId, Level abilityLevel, int progressionLevel) =>
        GetSlotConfig(unitId, true, abilityLevel, progressionLevel);
    public StatefulAbilityConfiguration GetSecondaryAbilityConfig(string unitId) => GetSlotConfig(unitId, false, GetLevelForConfig(unitId, false), GetProgressionLevel(unitId));
    public StatefulAbilityConfiguration GetSecondaryAbilityConfig(string unitId, Level abilityLevel, int progressionLevel) =>
        GetSlotConfig(unitId, false, abilityLevel, progressionLevel);

    public int GetAbilityVariablesMultiplierPercentage(string unitId) =>
        GetAbilityVariablesMultiplierPercentageForProgressionIndex(GetProgressionLevel(unitId), unitId);

    public StatefulAbilityConfiguration GetTraitAbilityConfig(UnitTrait trait)
    {
        AbilityState state = new(1);
        // A triggered ability is preferred to an active one. The global trait values are asked
        // only when the trait has neither, and if the chosen lookup finds nothing, an empty
        // configuration at level 1 is returned.
        string? ability = StaticBattleRules.Trait.GetTriggeredAbility(trait)?.ToString() ?? StaticBattleRules.Trait.GetActiveAbility(trait)?.ToString();
        return (ability != null ? GetAbilityConfig(ability, state) : GetTraitConfigFromGlobals(trait)) ?? new(state);
    }

    /// <summary>
    /// The name must be that of a triggered ability type and be present in the global table;
    /// otherwise the result is null.
    /// </summary>
    public StatefulAbilityConfiguration? GetPassiveAbilityConfigFromGlobals(string abilityName) =>
        Enum.TryParse(abilityName, out TriggeredAbilityType type) && LoadAllGloballyConfiguredPassiveAbilityConfigs().TryGetValue(type, out var configuration)
            ? new(default, configuration)
            : null;

    public StatefulAbilityConfiguration? GetTraitConfigFromGlobals(UnitTrait trait) =>
        LoadAllGloballyConfiguredTraitConfigs().TryGetValue(trait, out var configuration) ? new(default, configuration) : null;

    /// <summary>
    /// Built at the first call and then kept, so callers share one dictionary and a change made to
    /// it is seen by the others. The trait table below is built anew at each call.
    /// </summary>
    public OrderedDictionary<TriggeredAbilityConfigId, AbilityConfiguration> LoadAllGloballyConfiguredPassiveAbilityConfigs() =>
        _globallyConfiguredPassiveAbilityConfigs ??= BuiltInAbilities.CreatePassive(_globalValuesDto);

    public OrderedDictionary<UnitTrait, AbilityConfiguration> LoadAllGloballyConfiguredTraitConfigs() => BuiltInAbilities.CreateTraits(_globalValuesDto);

    /// <summary>
    /// Never returns null: without a unit, ability or configuration, callers get an empty
    /// configuration with the asked level and an unchanged multiplier of 100 percent.
    /// </summary>
    private StatefulAbilityConfiguration GetSlotConfig(string unitId, bool isPrimary, Level abilityLevel, int progressionLevel) =>
        GetUnitConfig(unitId, stripLevel: true).Config?.GetAbility(isPrimary) is { } ability && GetAbilityConfig(unitId, ability, abilityLevel, progressionLevel) is { } configuration
            ? configuration
            : new(new AbilityState { Level = abilityLevel, VariableMultiplierPercentage = 100 });

    /// <summary>
    /// Configurations need a real level, so locked abilities and units that are not owned count as
    /// level 1.
    /// </summary>
    private Level GetLevelForConfig(string unitId, bool isPrimary)
    {
        Level level = GetAbilityLevel(unitId, isPrimary, allowLockedLevelIfUnitIsUnlocked: false);
        return level.IsLocked ? new(1) : level;
    }

    private List<Dictionary<string, int>> GetAbilityCostTable(string unitId) => GetAbilityCostTable(IsMachineOfWar(unitId));
    private List<Dictionary<string, int>> GetAbilityCostTable(bool isMachineOfWar) =>
        (isMachineOfWar ? _unitsConfig.abilityUpgradeCostsMoW : _unitsConfig.abilityUpgradeCosts) ?? [];
    private bool CanPay(ResourceAmount cost) => _resourceProgression.HasResourceAmount(cost.Category, cost.Id ?? "", cost.Amount);
}
