/*
 * Answers which units and factions exist, which the player owns and which are open to unlock, and
 * keeps the chosen line-ups. Ids come from three sources that need not agree: the keys of
 * `_unitsConfig.lineup`, the `supportedUnits` list and the player's own progression data, read
 * through `OwnedIds`. Most queries filter such ids and turn the rest into models with `GetUnit`.
 * Release checks meet in `IsReleased`, which compares the configuration with `ServerTime`. The
 * line-up setters change the progression data and save at once.
 */
using System.Globalization;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public partial class UnitProgression
{
    /// <summary>
    /// The id is not checked, so a model can be built for a unit that is locked or unknown.
    /// </summary>
    public IUnitModel GetUnit(string unitId) => new UnitModel(unitId, this);

    public DisposableList<IUnitModel> GetAllUnitsAndMachines() => ListPool<IUnitModel>.GetDisposable(_unitsConfig.lineup.Keys.Select(GetUnit));
    public DisposableList<IUnitModel> GetAllUnits() =>
        ListPool<IUnitModel>.GetDisposable(_unitsConfig.lineup.Keys.Where(id => !IsMachineOfWar(id)).Select(GetUnit));
    public List<IUnitModel> GetAllUnitsForCollectionScreen() =>
        [.. _unitsConfig.lineup.Keys.Where(id => !_globalValuesDto.unitsToHideInCollectionScreen.Contains(id)).Select(GetUnit)];
    public List<IUnitModel> GetUnlockedUnitsAndMachines() => ListPool<IUnitModel>.Get(OwnedIds.Select(GetUnit));
    public List<IUnitModel> GetUnlockedUnits() => ListPool<IUnitModel>.Get(OwnedIds.Where(id => !IsMachineOfWar(id)).Select(GetUnit));
    public List<string> GetUnlockedUnitIds() => ListPool<string>.Get(OwnedIds);

    public DisposableQMHashSet<string> GetIdsOfUnlockedUnits()
    {
        DisposableQMHashSet<string> ids = QMHashSetPool<string>.GetDisposable();
        foreach (string id in OwnedIds) ids.Add(id);
        return ids;
    }

    public bool HasUnitUnlocked(string unitId) => _unitProgressionData.HasUnit(unitId);
    public int AmountOfUnlockedUnits() => _unitProgressionData.AmountOfUnits();
    public bool HasUnlockedAnyMachineOfWar() => OwnedIds.Any(IsMachineOfWar);

    public List<IUnitModel> GetUnlockedUnitsWithFaction(string factionId) => string.IsNullOrEmpty(factionId)
        ? []
        : [.. OwnedIds.Select(GetUnit).Where(unit => unit.GetProperties().FactionId == factionId)];

    public Dictionary<string, UnitEligibilityRequirements?> GetLineupUnitsEligibility() =>
        _unitsConfig.lineup.ToDictionary(unit => unit.Key, unit => unit.Value.eligibilityRequirements);

    /// <summary>
    /// Starts from the supported ids, not from the line-up configuration. An owned unit passes
    /// `onlyReleased` even if its configured status is still "coming soon", because `GetLockedType`
    /// looks at ownership first.
    /// </summary>
    public List<string> GetIdsOfAllLockedAndUnlockedUnits(bool onlyReleased, bool excludeMachinesOfWar) => _globalValuesDto.supportedUnits.FindAll(
        id => !(onlyReleased && GetLockedType(id) == UnitLockedType.ComingSoon) && !(excludeMachinesOfWar && IsMachineOfWar(id)));

    public UnitLockedType GetLockedType(string unitId)
    {
        if (_unitProgressionData.HasUnit(unitId)) return UnitLockedType.Unlocked;
        return IsReleased(unitId) ? UnitLockedType.Locked : UnitLockedType.ComingSoon;
    }

    /// <summary>
    /// `&amp;&amp;` binds before `||`: owning the unit is enough, while a unit not owned must be
    /// both supported and released.
    /// </summary>
    public bool IsUnitReleasable(string unitId) =>
        _unitProgressionData.HasUnit(unitId) || _globalValuesDto.supportedUnits.Contains(unitId) && IsReleased(unitId);

    public List<IUnitModel> GetReleasableUnits() => [.. _unitsConfig.lineup.Keys.Where(IsUnitReleasable).Select(GetUnit)];
    public List<IUnitModel> GetUnlockableUnits(ResourceCategory? filterByResourceCategory = null) =>
        [.. _unitsConfig.lineup.Keys.Where(id => IsPendingUnlock(id, filterByResourceCategory)).Select(GetUnit)];

    // Factions

    public int GetConfigOrderOfFaction(string factionId) => _configOrderedFactions.IndexOf(factionId);
    public IEnumerable<string> GetIdsOfFactionsByAlliance(string alliance) => GetIdsOfFactionsByFactionTrait(GrandAlliance.GetTrait(alliance));

    public IEnumerable<string> GetIdsOfFactionsByFactionTrait(UnitTrait factionTrait)
    {
        foreach (var (id, faction) in _unitsConfig.factions)
        {
            if (faction.traits?.Contains(factionTrait) == true) yield return id;
        }
    }

    /// <summary>
    /// The comparison is strict, so a faction is still locked when `ServerTime` equals its
    /// timestamp, whereas `IsReleased` already accepts equality.
    /// </summary>
    public bool IsFactionUnlocked(string factionId) => _unitsConfig.factions.TryGetValue(factionId, out var faction) && ServerTime > faction.unlockTimestamp;
    public List<string> GetIdsOfUnlockableFactions() => [.. _unitsConfig.factions.Keys.Where(IsFactionUnlocked)];
    /// <summary>
    /// `MaxBy` gives null when no faction is unlocked, which becomes an empty string here.
    /// </summary>
    public string GetLatestFaction() => _unitsConfig.factions.Keys.Where(IsFactionUnlocked).MaxBy(id => _unitsConfig.factions[id].unlockTimestamp) ?? "";

    // Line-ups

    public string[] GetBattleLineup(string lineupKey) => _unitProgressionData.GetLineup(lineupKey);
    public string? GetBattleMachineOfWarLineup(string lineupKey) => _unitProgressionData.GetMachineOfWarLineup(lineupKey);

    public void SetBattleLineupLocally(string lineupKey, string[] unitIds)
    {
        _unitProgressionData.SetLineup(lineupKey, unitIds);
        Save();
    }

    public void SetBattleMachineOfWarLineupLocally(string lineupKey, string? unitId)
    {
        _unitProgressionData.SetMachineOfWarLineup(lineupKey, unitId);
        Save();
    }

    /// <summary>
    /// Evaluated anew at each enumeration, so materialise it before adding units inside a loop over
    /// it.
    /// </summary>
    private IEnumerable<string> OwnedIds => _unitProgressionData.GetUnits().Select(unit => unit.unitId);

    private bool IsReleased(string unitId)
    {
        // A unit without a line-up entry has no status that could hold it back, so it counts as
        // released.
        if (!_unitsConfig.lineup.TryGetValue(unitId, out var config)) return true;
        if (config.releaseStatus == UNIT_STATUS_COMING_SOON) return false;
        // A status that is not a number counts as released. A number is a point in time: with
        // "1000" the unit is released from `ServerTime` 1000 on.
        return !long.TryParse(config.releaseStatus, NumberStyles.Integer, CultureInfo.InvariantCulture, out long time) || ServerTime >= time;
    }
}
