/*
 * Decides which upgrades fit a unit's current rank, whether each can be applied, and applies them.
 * An upgrade is addressed by its slot, the position in the rank's list, because one id may fill
 * several slots. The CanUpgradeBeApplied overloads check ownership, slot, level, ingredients and
 * cost in turn, and the first failing check is the answer. ApplyUpgrade repeats that check, then
 * changes the local state, reports to quests and server, and returns the gain in stats. The
 * machine ability upgrades at the end are a separate lookup.
 */
using KalnCore;

namespace KalnMeta;

public partial class UnitProgression
{
    /// <summary>
    /// Null covers an unknown unit, a negative rank and a rank beyond the list. The count check
    /// fails for a null list, which is why the later access can suppress the null warning.
    /// </summary>
    public List<string>? GetUpgradesForRankOrNull(string unitId, int rank) =>
        _unitsConfig.lineup.TryGetValue(unitId, out var config) && rank >= 0 && rank < (config.upgrades?.Count ?? 0) ? config.upgrades![rank] : null;

    public List<UnitUpgrade> GetUpgradesForUnit(string unitId)
    {
        IUnitProgressData? unit = _unitProgressionData.HasUnit(unitId) ? _unitProgressionData.GetUnit(unitId) : null;
        int rank = unit?.rank ?? 0;
        // At the highest rank of its step a unit has nothing more to apply, even if the config
        // lists upgrades for that rank.
        if (unit != null && rank >= GetMaxRankForProgressionIndex(unit.progressionIndex, unitId)) return [];
        // A unit the player doesn't own is shown with the upgrades of rank 0, none of them
        // applied.
        return [.. (GetUpgradesForRankOrNull(unitId, rank) ?? []).Select((id, i) => new UnitUpgrade { UpgradeId = id, Index = i, Applied = unit?.HasUpgrade(i) == true })];
    }

    /// <summary>Can return the saved list itself, which must not be changed.</summary>
    public List<int> GetIndicesOfAppliedUpgrades(string unitId, int rank) =>
        _unitProgressionData.HasUnit(unitId) && _unitProgressionData.GetUnit(unitId) is var unit && unit.rank == rank ? unit.upgrades : [];

    public Level GetUpgradeLevelRequirement(string unitId, int upgradeIndex)
    {
        const string error = "Tried to get upgrade level requirement but ";
        int rank = GetRank(unitId);
        List<List<Level>>? requirements = _unitsConfig?.upgradeSlots?.xpLevelRequirements;
        // The order matters: each check relies on the ones before it, so that the indexers are
        // reached only with existing lists. The text names the first gap found.
        string? gap = _unitsConfig == null ? "`unitsConfig` is null"
            : _unitsConfig.upgradeSlots == null ? "`_unitsConfig.upgradeSlots` is null"
            : requirements == null ? "`_unitsConfig.upgradeSlots.xpLevelRequirements` is null"
            : rank >= requirements.Count ? "`_unitsConfig.upgradeSlots.xpLevelRequirements[rank]` is out of range"
            : upgradeIndex < 0 || upgradeIndex >= requirements[rank].Count ? "`_unitsConfig.upgradeSlots.xpLevelRequirements[rank][upgradeIndex]` is out of range"
            : null;
        if (gap == null) return requirements![rank][upgradeIndex];
        _logger.Log(error + gap, LogTopic.Units, LogLevel.Error, StackDict.New("unitId", unitId, "upgradeIndex", upgradeIndex, "rank", rank));
        // CanApplyUpgradeAtSlot treats a locked level as a refusal, so a gap in the config blocks
        // the slot instead of opening it.
        return Level.CreateLocked();
    }

    public (int Rank, Level Level, int Upgrades)? FindRankThatNeedsMore(string unitId)
    {
        Level level = GetXpForUnit(unitId).CurrentLevel;
        List<List<Level>> requirements = _unitsConfig?.upgradeSlots?.xpLevelRequirements ?? [];
        // Starts after the current rank and stops at the first rank without upgrades. At level 10,
        // a rank requiring 8, 12, 12 and 15 leaves 12, 12 and 15, so the result is level 12 with 2
        // upgrades. A rank with nothing above the unit's level is passed over.
        for (int rank = GetRank(unitId) + 1; rank < requirements.Count && GetUpgradesForRankOrNull(unitId, rank) is { Count: > 0 }; rank++)
            if (requirements[rank].Where(needed => needed > level).OrderBy(needed => needed.GetValue()).ToList() is [var first, ..] more) return (rank, first, more.Count(needed => needed == first));
        return null;
    }

    public bool CanApplyUpgradeAtSlot(string unitId, int upgradeIndex)
    {
        Level requirement = GetUpgradeLevelRequirement(unitId, upgradeIndex);
        return !requirement.IsLocked && requirement <= GetXpForUnit(unitId).CurrentLevel;
    }

    public OperationRequirements CanUpgradeBeApplied(string unitId, int upgradeIndex) => CanUpgradeBeApplied(unitId, upgradeIndex, ignoreResourceCost: false);

    public OperationRequirements CanUpgradeBeApplied(string unitId, int upgradeIndex, bool ignoreResourceCost)
    {
        // A missing unit or rank list is Invalid, just like a slot outside the list; callers can't
        // tell these apart.
        if (!_unitProgressionData.HasUnit(unitId) || GetUpgradesForRankOrNull(unitId, GetRank(unitId)) is not { } upgrades) return OperationRequirements.Invalid;
        if (upgradeIndex < 0 || upgradeIndex >= upgrades.Count) return OperationRequirements.Invalid;
        if (!CanApplyUpgradeAtSlot(unitId, upgradeIndex)) return OperationRequirements.MissingExtraRequirements;
        string upgradeId = upgrades[upgradeIndex];
        // The upgrade must be owned or craftable before the remaining checks make sense; otherwise
        // there is no object to apply.
        return _upgradesProgression.HasUpgrade(upgradeId) || _upgradesProgression.IsCraftable(upgradeId)
            ? CanUpgradeBeApplied(unitId, upgradeIndex, upgradeId, ignoreResourceCost)
            : OperationRequirements.MissingObject;
    }

    /// <summary>
    /// Callers must pass the id that belongs to the slot, since it isn't compared here. Used comes
    /// before the rank and level checks, so an applied slot reports Used even at the highest rank.
    /// </summary>
    public OperationRequirements CanUpgradeBeApplied(string unitId, int upgradeIndex, string upgradeId, bool ignoreResourceCost)
    {
        if (!_unitProgressionData.HasUnit(unitId)) return OperationRequirements.Invalid;
        if (_unitProgressionData.GetUnit(unitId).HasUpgrade(upgradeIndex)) return OperationRequirements.Used;
        if (IsMaxRank(unitId)) return OperationRequirements.IsAtMaxRank;
        if (!CanApplyUpgradeAtSlot(unitId, upgradeIndex)) return OperationRequirements.MissingExtraRequirements;
        // Ingredients matter only if the upgrade isn't owned and would have to be crafted. This
        // check also runs when the cost is ignored.
        if (!_upgradesProgression.HasUpgrade(upgradeId) && _upgradesProgression.IsCraftable(upgradeId) && !_upgradesProgression.HasAllCraftableIngredients(upgradeId))
        {
            return OperationRequirements.MissingDependencies;
        }
        return ignoreResourceCost || _upgradesProgression.CanConsumeUpgrade(upgradeId) ? OperationRequirements.Ready : OperationRequirements.MissingResources;
    }

    /// <summary>Each call returns the same list with new results.</summary>
    public List<OperationRequirements>? CanUpgradeBeApplied(string unitId, string upgradeId)
    {
        if (!_unitProgressionData.HasUnit(unitId)) return null;
        // Cleared before the rank check, so a list kept from an earlier call is emptied even when
        // this call returns null.
        _reusableUpgradeRequirementsList.Clear();
        if (GetUpgradesForRankOrNull(unitId, GetRank(unitId)) is not { } upgrades) return null;
        for (int i = 0; i < upgrades.Count; i++)
        {
            // Slots that don't involve the upgrade add nothing, so positions in the result are not
            // slot indices. Two slots with the same id add two results.
            if (upgrades[i] == upgradeId) _reusableUpgradeRequirementsList.Add(CanUpgradeBeApplied(unitId, i, upgradeId, ignoreResourceCost: false));
            else if (_upgradesProgression.IsIngredientForCraftableUpgrade(upgrades[i], upgradeId)
                && CanUpgradeBeApplied(unitId, i, upgrades[i], ignoreResourceCost: false)
                    is OperationRequirements.Ready or OperationRequirements.MissingResources or OperationRequirements.MissingDependencies)
            {
                // The entry is about the upgrade as an ingredient, so the slot's own missing
                // resources or dependencies don't count against it.
                _reusableUpgradeRequirementsList.Add(OperationRequirements.Ready);
            }
        }
        return _reusableUpgradeRequirementsList;
    }

    public UnitStats ApplyUpgrade(string unitId, int upgradeIndex)
    {
        Breadcrumb("Apply upgrade for: {0}, index: {1}", unitId, upgradeIndex);
        // Checked again here, because the screen may show an older state.
        if (CanUpgradeBeApplied(unitId, upgradeIndex) != OperationRequirements.Ready) return default;
        IUnitProgressData unit = _unitProgressionData.GetUnit(unitId);
        // Must be read before the upgrade is applied, as GetChangeOfStats subtracts it from the
        // stats read afterwards.
        UnitStats before = GetStats(unitId);
        _upgradesProgression.ConsumeUpgradeLocally(_unitsConfig.lineup[unitId].upgrades[unit.rank][upgradeIndex]);
        unit.ApplyUpgrade(upgradeIndex);
        // Quests are told before ClaimQuestChanges runs in the next call, so that progress made
        // here can go out with the same event.
        _questEventHandler.AppliedAnUpgrade();
        _gameEventService.ApplyUpgrade(unitId, upgradeIndex, _questEvents.ClaimQuestChanges(), CreatePowerConcern());
        Save();
        _playerProgression.UpdatePowerLevelLocally();
        return GetChangeOfStats(unitId, before);
    }

    /// <summary>
    /// Expects a lineup unit and a slot that exists at its current rank; nothing is checked here.
    /// </summary>
    public int GetUpgradeStat(string unitId, int upgradeIndex) =>
        _unitsConfig.lineup[unitId].upgradesStatIncrease[GetRank(unitId)][upgradeIndex];

    public int GetAmountOfUpgradesApplied() => _unitProgressionData.GetUnits().Sum(unit => unit.upgrades.Count);

    /// <summary>
    /// Tries the fixed number of slots for each owned unit. Slots beyond a rank's list come back as
    /// Invalid and aren't counted, and missing ingredients still exclude a slot.
    /// </summary>
    public int GetAmountOfUpgradesWhichCanBeAppliedByAnyUnitIgnoringResourceCost() => OwnedIds.Sum(
        id => Enumerable.Range(0, NUM_PROGRESS_UPGRADE_SLOTS).Count(i => CanUpgradeBeApplied(id, i, ignoreResourceCost: true) == OperationRequirements.Ready));

    public List<IUnitModel> GetUnitsWithUpgradeAvailable(string upgradeId) =>
        [.. OwnedIds.Select(GetUnit).Where(unit => unit.GetUpgrades().Exists(upgrade => upgrade.UpgradeId == upgradeId && !upgrade.Applied))];

    /// <summary>The upgrades that a level of a machine's ability costs, besides resources.</summary>
    public List<string> GetUpgradesForAbilityLevel(bool isMachineOfWar, string unitId, bool primaryAbility, Level abilityLevel)
    {
        const string source = "[UnitProgression] GetUpgradesForAbilityLevel: ";
        // Heroes and locked levels are ordinary cases and return an empty list without an error in
        // the log.
        if (!isMachineOfWar || abilityLevel.IsLocked) return [];
        if (GetUnitConfig(unitId, stripLevel: true).Config is not { } config)
        {
            LogUnitsError(source + "Unit config not found", "unitId", unitId);
            return [];
        }
        string? abilityId = config.GetAbility(primaryAbility);
        // Each failed lookup is logged and ends in the empty list below. A level beyond the
        // ability's list also gives an empty list, but without a log entry.
        if (abilityId == null || !_unitsConfig.abilities.TryGetValue(abilityId, out var ability)) LogUnitsError(source + "Ability id unknown", "abilityId", abilityId);
        else if (ability == null) LogUnitsError(source + "Ability config not found", "abilityId", abilityId);
        else if (ability.upgrades is not { Count: > 0 }) LogUnitsError(source + "Ability config for MoW missing upgrades", "abilityId", abilityId);
        else return ability.upgrades.ElementAtOrDefault(abilityLevel.ToZeroBasedIndex()) ?? [];
        return [];
    }

    private UnitStats GetChangeOfStats(string unitId, UnitStats before)
    {
        // A struct copy, so Subtract changes only this result and not the unit.
        UnitStats after = GetStats(unitId);
        after.Subtract(before);
        return after;
    }
}
