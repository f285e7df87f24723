/*
 * Changes units directly for testing, by unlocking them or by setting step, level, rank and
 * abilities. The public methods pass a change to Cheat, which applies it to each owned unit in the
 * list, updates the power level, sends the event and saves. Values outside the limits are clamped,
 * so int.MaxValue means as high as the unit's step allows. Because the limits of level, rank and
 * abilities depend on the step, the step has to be set before them.
 */
using KalnCore;

namespace KalnMeta;

// For developers. Nothing is paid, but the limits of each unit's rarity apply. A server that does not agree says so with its next state.
public partial class UnitProgression
{
    public void Cheat_UnlockAll()
    {
        foreach (string unitId in _globalValuesDto.supportedUnits) Join(unitId);
    }

    public void Cheat_EvolveAll() => Cheat([.. OwnedIds], unit => SetStep(unit, unit.progressionIndex + 1), isEvolving: true);

    public void Cheat_MaxOutAll()
    {
        string[] unitIds = [.. OwnedIds];
        // Evolving comes first, since the new step raises the limits that the following calls run
        // into.
        Cheat_EvolveUnits(unitIds, int.MaxValue, allowDowngrading: false);
        Cheat_XpLevelOnUnits(unitIds, int.MaxValue);
        Cheat_ApplyRankToUnits(unitIds, int.MaxValue);
        Cheat_ActiveAbilityOnUnits(unitIds, int.MaxValue);
        Cheat_PassiveAbilityOnUnits(unitIds, int.MaxValue);
    }

    public void Cheat_EvolveUnits(string[] unitIds, int progressionIndex, bool allowDowngrading)
    {
        foreach (string unitId in unitIds) Join(unitId);
        // Without downgrading, a unit at step 7 that is asked to go to step 5 stays at 7.
        Cheat(unitIds, unit => SetStep(unit, allowDowngrading ? progressionIndex : Math.Max(unit.progressionIndex, progressionIndex)), isEvolving: true);
    }

    public void Cheat_XpLevelOnUnits(string[] unitIds, int level) => Cheat(unitIds, unit => SetLevel(unit, level));
    public void Cheat_ApplyRankToUnits(string[] unitIds, int rank) => Cheat(unitIds, unit => SetRank(unit, rank));
    public void Cheat_ActiveAbilityOnUnits(string[] unitIds, int level) => Cheat(unitIds, unit => Set(unit, active: GetAllowedAbilityLevel(unit, isPrimary: true, level)));
    public void Cheat_PassiveAbilityOnUnits(string[] unitIds, int level) => Cheat(unitIds, unit => Set(unit, passive: GetAllowedAbilityLevel(unit, isPrimary: false, level)));

    public void Cheat_UnitStatProgressionIndex(string unitId, int progressionIndex) => Cheat_EvolveUnits([unitId], progressionIndex, allowDowngrading: true);
    public void Cheat_UnitStatXpLevel(string unitId, int level) => Cheat_XpLevelOnUnits([unitId], level);
    public void Cheat_UnitStatRank(string unitId, int rank) => Cheat_ApplyRankToUnits([unitId], rank);
    public void Cheat_UnitStatActiveAbility(string unitId, int level) => Cheat_ActiveAbilityOnUnits([unitId], level);
    public void Cheat_UnitStatPassiveAbility(string unitId, int level) => Cheat_PassiveAbilityOnUnits([unitId], level);
    /// <summary>
    /// A slot number outside the range is moved to the nearest slot.
    /// </summary>
    public void Cheat_ApplyUpgrade(string unitId, int upgradeIndex) => Cheat([unitId], unit => unit.ApplyUpgrade(Math.Clamp(upgradeIndex, 0, NUM_PROGRESS_UPGRADE_SLOTS - 1)));

    /// <summary>
    /// Owned units and units outside the lineup are skipped. For the others a pending unlock is
    /// added first, and then the ordinary unlock method is called.
    /// </summary>
    private void Join(string unitId)
    {
        if (_unitProgressionData.HasUnit(unitId) || !_unitsConfig.lineup.ContainsKey(unitId)) return;
        _resourceProgression.AddResourceLocally(ResourceCategory.PendingHeroUnlocks, unitId, 1);
        AscentOrEvolveOrUnlockUnit(unitId);
    }

    private void Cheat(string[] unitIds, Action<IUnitProgressData> change, bool isEvolving = false)
    {
        // The supported units are walked through, not the given ids, so unsupported ids, ids not
        // owned and repeated ids cause no extra change.
        foreach (string unitId in _globalValuesDto.supportedUnits.Where(id => unitIds.Contains(id) && _unitProgressionData.HasUnit(id)))
        {
            IUnitProgressData unit = _unitProgressionData.GetUnit(unitId);
            int before = unit.progressionIndex;
            change(unit);
            // Listeners hear only of a step that has risen, not of one that stayed or fell.
            if (unit.progressionIndex > before) OnUnitEvolved?.Invoke(unitId);
        }
        if (isEvolving) _questEventHandler.HeroProgressionIndexChanged();
        _playerProgression.UpdatePowerLevelLocally();
        _gameEventService.Cheat_UnitStats([], _questEvents.ClaimQuestChanges());
        Save();
        while (isEvolving && _playerProgression.HasUnclaimedPowerLevelUp()) _playerProgression.ClaimPowerLevelUp();
    }

    /// <summary>Sets the progression index. Levels and ranks that the new step does not allow are reduced.</summary>
    private void SetStep(IUnitProgressData unit, int progressionIndex)
    {
        // The step is written first, because the limits below are read from the unit.
        Set(unit, index: Math.Clamp(progressionIndex, 0, GetMaxProgressionLevel(unit.unitId)));
        // A unit of level 30 whose new step allows 25 is set to 25. A unit within the limit keeps
        // its level and its experience points.
        if (unit.xpLevel > GetMaxXpLevelForProgressionIndex(unit.progressionIndex, unit.unitId)) SetLevel(unit, int.MaxValue);
        if (unit.rank > GetMaxRankForProgressionIndex(unit.progressionIndex, unit.unitId)) SetRank(unit, int.MaxValue);
        // Abilities are always worked out again: the new step may lock them, lower them, or open a
        // locked one at level 1 or above.
        Set(unit, active: GetAllowedAbilityLevel(unit, isPrimary: true, unit.primaryAbility.GetValue()), passive: GetAllowedAbilityLevel(unit, isPrimary: false, unit.secondaryAbility.GetValue()));
    }

    private void SetLevel(IUnitProgressData unit, int level)
    {
        // The table holds the steps between levels, so 49 entries allow level 50. The lower of
        // this and the step's limit applies.
        Level allowed = new(Math.Clamp(level, 1, Math.Min(_unitsConfig.xpLevels.Count + 1, GetMaxXpLevelForProgressionIndex(unit.progressionIndex, unit.unitId).GetValue())));
        // Experience is set to the total of the level, which drops any progress towards the next
        // one.
        Set(unit, xp: GetTotalXpOfLevel(allowed), level: allowed);
    }

    private void SetRank(IUnitProgressData unit, int rank)
    {
        Set(unit, rank: Math.Clamp(rank, 0, GetMaxRankForProgressionIndex(unit.progressionIndex, unit.unitId)));
        // The applied upgrades are removed even if the rank stays the same.
        unit.upgrades.Clear();
    }

    private Level GetAllowedAbilityLevel(IUnitProgressData unit, bool isPrimary, int level)
    {
        bool isMachineOfWar = IsMachineOfWar(unit.unitId);
        int needed = isPrimary ? ProgressionLevelNeededToUnlockPrimaryAbility(isMachineOfWar) : ProgressionLevelNeededToUnlockSecondaryAbility(isMachineOfWar);
        // If the slot opens at step 3, a unit at step 2 gets a locked ability whatever level is
        // asked for.
        if (unit.progressionIndex < needed) return Level.CreateLocked();
        return new(Math.Clamp(level, 1, GetMaxAbilityLevelForProgressionIndex(unit.progressionIndex, unit.unitId).GetValue()));
    }

    /// <summary>
    /// Rewrites the whole unit, and an argument left null keeps its present value. Values that
    /// depend on a new step need a second call after the step is written.
    /// </summary>
    private static void Set(IUnitProgressData unit, int? index = null, int? xp = null, Level? level = null, int? rank = null, Level? active = null, Level? passive = null) => unit.Initialize(
        unit.unitId, index ?? unit.progressionIndex, unit.progressionIndexDirectionAscension, xp ?? unit.xp, level ?? unit.xpLevel, rank ?? unit.rank,
        active ?? unit.primaryAbility, passive ?? unit.secondaryAbility, null, null);
}
