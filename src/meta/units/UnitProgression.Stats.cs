/*
 * Calculates the stats and power of the player's units and compares that power with an enemy's.
 * The GetStats overloads fill in what the caller left out, such as step, rank, items and applied
 * upgrades, and end in the one that calls the stats formula. Power builds on those stats, the
 * traits and the two abilities. The difficulty index sets enemy power against the player's
 * strongest units and looks up the ratio in the factors that LoadConfig prepared.
 */
using KalnBattle;

namespace KalnMeta;

public partial class UnitProgression
{
    public UnitStats GetStats(string unitId) =>
        GetStats(unitId, _unitProgressionData.HasUnit(unitId) ? _unitProgressionData.GetUnit(unitId).progressionIndex : 0);

    /// <summary>
    /// For a unit the player doesn't own, the given step is ignored and the stats are those of step
    /// 0 and rank 0.
    /// </summary>
    public UnitStats GetStats(string unitId, int unitProgressionLevel) =>
        _unitProgressionData.HasUnit(unitId) ? GetStats(unitId, unitProgressionLevel, _unitProgressionData.GetUnit(unitId).rank) : GetStats(unitId, 0, 0);

    /// <summary>
    /// Items are capped by the rarity of the given step, not the saved one, so another step can be
    /// previewed. The cast needs ItemRarity and UnitRarity to use the same numbers.
    /// </summary>
    public UnitStats GetStats(string unitId, int unitProgressionLevel, int rank) => !_unitsConfig.lineup.ContainsKey(unitId)
        ? default
        : GetStats(unitId, unitProgressionLevel, rank, GetCappedItemModelsOfUnit(unitId, (ItemRarity)GetRarityForProgressionIndex(unitProgressionLevel, unitId)));

    /// <summary>
    /// The overload called here takes the rank before the progression level. Both are ints, so the
    /// compiler would not notice a swap.
    /// </summary>
    public UnitStats GetStats(string unitId, int unitProgressionLevel, int rank, List<IItemModel> items) =>
        GetStats(unitId, rank, unitProgressionLevel, GetIndicesOfAppliedUpgrades(unitId, rank), items);

    public UnitStats GetStats(
        string unitId, int unitRank, int unitProgressionLevel, List<int> indicesOfAppliedUpgradesOfCurrentRank, List<IItemModel> items)
    {
        UnitStats stats = default;
        if (!_unitsConfig.lineup.TryGetValue(unitId, out var config)) return stats;
        stats.Init(_statsFormula.StatsUsingProgressionIndexFor(
            unitId, IsMachineOfWar(unitId), unitRank, unitProgressionLevel, indicesOfAppliedUpgradesOfCurrentRank, items));
        // This second Init adds what comes from the unit's config and the damage profiles, the
        // same call that InitStaticStats makes for other kinds of unit.
        stats.Init(config, _damageProfilesDtoConfig);
        return stats;
    }

    /// <summary>
    /// UnitStats is a struct, so the caller's copy stays unchanged and only the returned value has
    /// the additions. An unknown id returns the input as it was.
    /// </summary>
    public UnitStats InitStaticStats(string unitId, UnitStats unitStats)
    {
        if (GetConfigFromAnyKind(unitId) is { } config) unitStats.Init(config, _damageProfilesDtoConfig);
        return unitStats;
    }

    public int UnitStatMultiplierForProgressionIndex(int progressionIndex, string unitId) =>
        _statsFormula.UnitStatMultiplierForProgressionIndex(progressionIndex, IsMachineOfWar(unitId));

    public int GetMaxFixedArmorInPlayerCollection() =>
        _unitProgressionData.GetUnits().Select(unit => GetStats(unit.unitId).FixedArmor).DefaultIfEmpty().Max();

    // Power

    public int GetPowerForUnit(string unitId) =>
        GetPowerForUnit(unitId, _unitProgressionData.HasUnit(unitId) ? _unitProgressionData.GetUnit(unitId).progressionIndex : 0);

    public int GetPowerForUnit(string unitId, int unitProgressionLevel)
    {
        // A locked ability with a requirement of 3 counts as level 1 when step 3 or higher is
        // given; at step 2, null is passed and GetAbility settles the level itself.
        if (!_unitProgressionData.HasUnit(unitId) || GetPropertiesForUnit(unitId) is not { } properties) return 0;
        bool isMachineOfWar = IsMachineOfWar(unitId);
        return GetPowerForPvpUnit(
            unitId, unitProgressionLevel, GetStats(unitId, unitProgressionLevel), properties,
            GetAbilityAt(true, ProgressionLevelNeededToUnlockPrimaryAbility(isMachineOfWar)),
            GetAbilityAt(false, ProgressionLevelNeededToUnlockSecondaryAbility(isMachineOfWar)));

        // If the given step would unlock the ability, it counts as unlocked at level 1.
        UnitAbility GetAbilityAt(bool isPrimary, int requirement) => GetAbility(
            unitId, isPrimary, GetAbilityLevel(unitId, isPrimary, true).IsLocked && unitProgressionLevel >= requirement ? new(1) : null);
    }

    public int GetPowerForPvpUnit(
        string unitId, int progressionIndex, UnitStats stats, UnitProperties unitProperties, UnitAbility activeAbility, UnitAbility passiveAbility) =>
        _powerFormula.Calculate(new(
            [activeAbility], [passiveAbility], stats, unitProperties.Traits, GetAbilityPowerMultiplierForProgressionIndex(progressionIndex, unitId),
            GetUnitConfig(unitId, stripLevel: true).Config?.powerMultiplier ?? 1));

    public int GetAccumulatedPowerOfAllPlayerUnits() => _unitProgressionData.GetUnits().Sum(unit => GetPowerForUnit(unit.unitId));

    /// <summary>
    /// The filter runs before the cut, so units that aren't allowed take no place among the
    /// strongest. With fewer units than asked for, those present are summed.
    /// </summary>
    public int GetAccumulatedPowerOfStrongestPlayerUnits(int amountOfUnits, Func<IUnitModel, bool>? isUnitAllowed) => _unitProgressionData.GetUnits()
        .Where(unit => isUnitAllowed == null || isUnitAllowed(GetUnit(unit.unitId)))
        .Select(unit => GetPowerForUnit(unit.unitId)).OrderDescending().Take(amountOfUnits).Sum();

    /// <summary>
    /// Comparing b with a puts the strongest unit first, which GetStrongestPlayerUnits needs for
    /// its Take.
    /// </summary>
    public int SortUnitsByPower(IUnitModel a, IUnitModel b) => b.GetPower().CompareTo(a.GetPower());

    public List<string> GetStrongestPlayerUnits(int amountOfUnits) =>
        [.. GetUnlockedUnits().Order(Comparer<IUnitModel>.Create(SortUnitsByPower)).Take(amountOfUnits).Select(unit => unit.Id)];

    public string? GetStrongestMachine() =>
        GetUnlockedUnitsAndMachines().Where(unit => unit.IsMachineOfWar()).MaxBy(unit => unit.GetPower())?.Id;

    /// <summary>
    /// Counts the thresholds reached: with 100, 200 and 300, a power of 250 gives bracket 2. A
    /// missing table gives 0.
    /// </summary>
    public int GetPowerBracket(int power, List<int>? powerTable) => powerTable?.Count(entry => entry <= power) ?? 0;

    // Difficulty

    public int GetDifficultyIndex(int enemyUnitsAccumulatedPower, int maxAmountOfUnitsToBring) =>
        GetDifficultyIndex(enemyUnitsAccumulatedPower, maxAmountOfUnitsToBring, null);

    public int GetDifficultyIndex(int enemyUnitsAccumulatedPower, int maxAmountOfUnitsToBring, Func<IUnitModel, bool>? isUnitAllowed) =>
        GetDifficultyIndexForPower(enemyUnitsAccumulatedPower, GetAccumulatedPowerOfStrongestPlayerUnits(maxAmountOfUnitsToBring, isUnitAllowed));

    public int GetDifficultyIndexForPower(int enemyUnitsAccumulatedPower, int playerUnitsAccumulatedPower)
    {
        // Dividing as float avoids an exception when the player's power is 0: the ratio is then
        // infinity, or NaN if both are 0, and no factor is greater, so the highest index results.
        float ratio = enemyUnitsAccumulatedPower / (float)playerUnitsAccumulatedPower;
        // The first greater factor wins, so they need ascending order. With 0.8, 1 and 1.2, a
        // ratio of 0.9 gives 1, exactly 1 gives 2, and 1.5 gives 3, the array's length.
        int index = Array.FindIndex(_difficulties, factor => factor > ratio);
        return index < 0 ? _difficulties.Length : index;
    }

    public int GetMaxDifficultyIndex() => _globalValuesDto.battleDifficultyFactors.Count;
}
