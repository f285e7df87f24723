/*
 * Supplies the heroes that may fight for a machine and carries their wounds from battle to battle.
 * Outside a run they are built from the player's unlocked units, in a run from the unit states
 * that StartRun stored in the live event. Damage and healing are written to those states, so the
 * next call of GetAvailableUnits shows them. In both cases a hero's faction must be among the
 * allowedFactions of the machine's track.
 */
using KalnBattle;

namespace KalnMeta;

public sealed partial class MachinesOfWarEventProgression
{
    /// <summary>
    /// During a run both parameters are ignored and the heroes of the run are returned. Otherwise
    /// they have full health, capped at the tier's rarity if a tier is given.
    /// </summary>
    public List<UnitModelWithHealth> GetAvailableUnits(int? tierIndex, string? machineOfWarUnitId)
    {
        if (GetCurrentTier() != null) return GetHeroesOfRun();
        Rarity? cap = tierIndex is { } tier ? GetTierRarity(tier) : null;
        return GetAvailableUnits(machineOfWarUnitId ?? GetChosenUnit() ?? "", cap).ConvertAll(unit => new UnitModelWithHealth(unit, unit.GetStats().Health, isNpc: false));
    }

    /// <summary>
    /// Fallen heroes stay in the list with no health left, so callers have to filter them, as
    /// IsRunOver does.
    /// </summary>
    private List<UnitModelWithHealth> GetHeroesOfRun()
    {
        if (GetEventConfigForSelectedUnit()?.allowedFactions is not { } factions) return [];
        List<UnitModelWithHealth> heroes = [];
        foreach (UnitStateDto state in GetUnitStateComponent()?.units ?? [])
        {
            CalculatedStatsUnitModel unit = new(state.unitInfo, _unitProgression.GetXpForUnit(state.unitInfo.id), _unitProgression, isNpc: false);
            if (factions.Contains(unit.GetProperties().FactionId!)) heroes.Add(new(unit, state.maxHp, state.remainingHp, state.power, isNpc: true));
        }
        return heroes;
    }

    public List<IUnitModel> GetAvailableUnits(string machineOfWarUnitId, Rarity? capByRarity)
    {
        if (GetEventConfig(machineOfWarUnitId)?.allowedFactions is not { } factions) return [];
        List<IUnitModel> units = [];
        foreach (string id in _unitProgression.GetUnlockedUnitIds())
        {
            // Machines of war are left out even if their faction is allowed.
            if (_unitProgression.GetPropertiesForUnit(id) is not { } properties || !factions.Contains(properties.FactionId!) || _unitProgression.IsMachineOfWar(id)) continue;
            IUnitModel unit = _unitProgression.GetUnitOfAnyKind(id);
            units.Add(capByRarity is { } rarity ? new UnitModelCappedAtProgressionIndex(_unitProgression, unit, rarity) : unit);
        }
        return units;
    }

    public IReadOnlyCollection<string> GetAllowedFactions(string machineOfWarUnitId) =>
        GetEventConfig(machineOfWarUnitId)?.allowedFactions?.FindAll(_unitProgression.IsFactionUnlocked) ?? [];

    /// <summary>
    /// Once a battle has started in this run, the survivors of the last one are proposed, before
    /// that the lineup of the last run's start. The result is a new list, so changing it leaves the
    /// module alone.
    /// </summary>
    public List<string> GetLineup() => Module is { } module ? [.. (module.startedBattlesInCurrentRun != 0 ? module.lastUsedLineup : module.lastRunStartLineup) ?? []] : [];

    /// <summary>Keeps the surviving heroes as the proposal for the next battle.</summary>
    private void UpdateLastUsedLineup(List<HeroDetailDto>? battleDataUnits)
    {
        if (battleDataUnits != null && Module is { } module) module.lastUsedLineup = [.. battleDataUnits.Where(hero => hero.remainingHp >= 1).Select(hero => hero.heroId!)];
    }

    private UnitsStateEventModuleData? GetUnitStateComponent() => GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out _) ? liveEvent.GetComponent<UnitsStateEventModuleData>() : null;

    private void UpdatePlayerUnitsHp(List<BattleEndHealthDto> heroHealth)
    {
        foreach (BattleEndHealthDto health in heroHealth) UpdateUnitHp(health.unitId, health.remainingHP);
    }

    public void KeepWounds(List<HeroDetailDto> heroes)
    {
        // The unit states are keyed by ids without a level, so the level has to be removed or no
        // state would be found.
        foreach (HeroDetailDto hero in heroes) UpdateUnitHp(UnitNamingConventions.GetUnitIdWithoutLevel(hero.heroId), hero.remainingHp);
    }

    /// <summary>
    /// A unit without a state in this event is skipped quietly.
    /// </summary>
    private void UpdateUnitHp(string? unitId, int remainingHp)
    {
        if (FindUnitState(unitId) is { } unit) unit.remainingHp = remainingHp;
    }

    private void SetUnitHpToFull(string unitId)
    {
        if (FindUnitState(unitId) is { } unit) unit.remainingHp = unit.maxHp;
    }

    private UnitStateDto? FindUnitState(string? unitId) => GetUnitStateComponent()?.units?.Find(unit => unit.unitInfo.id == unitId);
}
