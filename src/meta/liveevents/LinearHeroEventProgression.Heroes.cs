/*
 * Tells which enemies and heroes belong to a battle of the event, how strong they are and who may
 * be deployed. The event's hero is the player's own once he is unlocked, and otherwise the unit
 * the battle lends, named without its level. GetAllUnitsUsableInEncounter builds the list of units
 * with the limits of the tier, and the power comparison behind the difficulty index is made from
 * it.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public sealed partial class LinearHeroEventProgression
{
    // Enemies

    public string[]? GetEnemyIds(LinearHeroEventEncounterId encounterId) => FindBattle(encounterId)?.enemies;

    /// <summary>
    /// The multiplier is a percentage: enemies of 1000 power at 150 count as 1500. The sum is a
    /// long and is cut at int.MaxValue, so large values do not overflow. An unknown encounter gives
    /// 0.
    /// </summary>
    public int GetAccumulatedPowerOfEnemyUnits(LinearHeroEventEncounterId encounterId)
    {
        long power = GetEnemyIds(encounterId)?.Where(id => !string.IsNullOrEmpty(id)).Sum(id => (long)_unitProgression.GetPowerForNpcUnit(id)) ?? 0;
        return (int)Math.Min(power * GetDifficultyMultiplierForLocation(encounterId) / 100, int.MaxValue);
    }

    public int GetDifficultyIndexForEncounter(LinearHeroEventEncounterId encounterId, int maxAmountOfPlayerUnitsToBring) =>
        _unitProgression.GetDifficultyIndexForPower(
            GetAccumulatedPowerOfEnemyUnits(encounterId), GetAccumulatedPowerOfStrongestPlayerUnitsIncludingEventHero(encounterId, maxAmountOfPlayerUnitsToBring));

    /// <summary>
    /// Looks at the whole path, including battles that are still locked.
    /// </summary>
    public bool HasAnyEnemyInAnyPlayableBattleMatchingFilter(IUnitFilter enemyFilter) => _path.SelectMany(id => GetEnemyIds(id) ?? []).Distinct()
        .Any(id => !string.IsNullOrEmpty(id) && enemyFilter.IsAMatch(id, _unitProgression, _logger));

    // Heroes

    public string? GetHeroAsNpcId(LinearHeroEventEncounterId encounterId) => FindBattle(encounterId)?.deployedUnit;

    public string? GetEventHeroIdDependingOnIfUnitIsUnlocked(LinearHeroEventEncounterId encounterId) =>
        GetHeroId() is { } hero && _unitProgression.HasUnitUnlocked(hero) ? hero
        : GetEventHeroIdWithoutLevel(encounterId);

    public string? GetEventHeroIdWithoutLevel(LinearHeroEventEncounterId encounterId) =>
        GetHeroAsNpcId(encounterId) is { } lent ? UnitNamingConventions.GetUnitIdWithoutLevel(lent) : null;

    public int GetMaxUnitProgressionIndex(LinearHeroEventEncounterId encounterId, string unitId) =>
        _unitProgression.GetMaxProgressionLevelForRarity(GetTierRarity(encounterId).ToUnitRarity(), unitId);

    public List<IUnitModel> GetAllUnitsUsableInEncounter(LinearHeroEventEncounterId encounterId)
    {
        UnitRarity rarity = GetTierRarity(encounterId).ToUnitRarity();
        List<IUnitModel> units = _unitProgression.GetUnlockedUnits();
        // The event's hero is taken out before the others are capped and added again at the end
        // with the tier's rarity, so he is not listed twice.
        units.RemoveAll(unit => unit.Id == GetHeroId());
        for (int i = 0; i < units.Count; i++)
        {
            units[i] = new UnitModelCappedAtProgressionIndex(_unitProgression, units[i], GetMaxUnitProgressionIndex(encounterId, units[i].Id));
        }
        if (GetHeroAsNpcId(encounterId) is not { } lent) return units;
        // A tier whose rarity is not a defined UnitRarity falls back to the default one.
        UnitModelWithOverride hero = new(_unitProgression.GetUnitOfAnyKind(lent, stripLevel: true), Enum.IsDefined(rarity) ? rarity : default);
        hero.SetId(GetEventHeroIdDependingOnIfUnitIsUnlocked(encounterId)!);
        units.Add(hero);
        return units;
    }

    public int GetAccumulatedPowerOfStrongestPlayerUnitsIncludingEventHero(LinearHeroEventEncounterId encounterId, int amountOfUnits)
    {
        List<IUnitModel> units = GetAllUnitsUsableInEncounter(encounterId);
        string? hero = GetEventHeroIdDependingOnIfUnitIsUnlocked(encounterId);
        // The hero comes first even if he is the weakest. For 3 units, a hero of 50 and others of
        // 200, 150 and 100 give 50 + 200 + 150 = 400.
        int power = units.Select(unit => (IsHero: unit.Id == hero, Power: unit.GetPower())).OrderByDescending(unit => unit.IsHero)
            .ThenByDescending(unit => unit.Power).Take(amountOfUnits).Sum(unit => unit.Power);
        // The list goes back to the pool once the sum is done, so nothing may hold on to it.
        ListPool<IUnitModel>.Release(units);
        return power;
    }

    /// <summary>
    /// Null means no restriction, also when none of the allowed factions is unlocked.
    /// </summary>
    public List<string>? GetDeployableFactions() =>
        _config?.allowedFactions?.FindAll(_unitProgression.IsFactionUnlocked) is { Count: > 0 } factions ? factions : null;

    public DeploymentRestrictions GetDeploymentRestrictionsOfLatestUnlockedEncounter() => GetDeploymentRestrictions(GetLatestUnlockedEncounterId());

    public DeploymentRestrictions GetDeploymentRestrictions(LinearHeroEventEncounterId encounterId)
    {
        List<string>? factions = GetDeployableFactions();
        // Splits the units into allowed and forbidden; machines of war are in neither group.
        // Without factions the comparison with false holds for null, so every unit with properties
        // is allowed.
        ILookup<bool, string> units = _unitProgression.GetUnlockedUnitIds().Where(id => !_unitProgression.IsMachineOfWar(id)).ToLookup(
            id => _unitProgression.GetPropertiesForUnit(id) is { } properties && factions?.Contains(properties.FactionId ?? "") != false);
        return new(GetEventHeroIdDependingOnIfUnitIsUnlocked(encounterId), factions, [.. units[true]], [.. units[false]]);
    }
}
