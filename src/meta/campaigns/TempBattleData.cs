using System.Diagnostics.CodeAnalysis;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>What a battle mode remembers from the start of a battle to its end.</summary>
public class TempBattleData
{
    /// <summary>When the battle began, on the client's clock.</summary>
    public DateTime BattleStartTime;
    public int BattleId;
    public int LineupIndex;
    public List<HeroDetailDto>? Units;
    public HeroDetailDto? MachineOfWar;

    private bool _isOver;

    /// <returns>Ends the battle. Returns false when it was over before, because a battle pays only once.</returns>
    public bool End() => !_isOver && (_isOver = true);

    public void GenerateNewBattleId() => BattleId = Seeds.Next();
    public void SetBattleStartTime() => BattleStartTime = TimeManager.CurrentClientTimeUtc();

    /// <summary>The duration in milliseconds; negative when the clock was set back.</summary>
    public long GetBattleDuration() => (long)(TimeManager.CurrentClientTimeUtc() - BattleStartTime).TotalMilliseconds;

    // A null argument leaves the present value.

    public void SetHeroes(List<string>? heroIds, IUnitProgression unitProgression) => SetHeroes(heroIds?.ConvertAll(unitProgression.GetUnit));
    public void SetMachineOfWar(string? machineOfWarUnitId, IUnitProgression unitProgression) =>
        SetMachineOfWar(machineOfWarUnitId == null ? null : unitProgression.GetUnit(machineOfWarUnitId));

    public void SetHeroes(List<IUnitModel>? units)
    {
        if (units != null) Units = units.ConvertAll(unit => new HeroDetailDto(unit.Id, unit.GetPower()) { borrowed = unit.UnitId.IsBorrowed });
    }

    public void SetMachineOfWar(IUnitModel? machineOfWar)
    {
        if (machineOfWar != null) MachineOfWar = new HeroDetailDto(machineOfWar.Id, machineOfWar.GetPower());
    }

    // Values by the ids that units have in the battle. The first id that fits a hero counts.

    public void SetHeroesBattleStats(
        IReadOnlyDictionary<string, List<int>> abilitiesUsed, IReadOnlyDictionary<string, int> remainingHp, IReadOnlyDictionary<string, int> remainingHpPct,
        IReadOnlyDictionary<string, int> damageDealt)
    {
        SetHeroesAbilitiesUsed(abilitiesUsed);
        SetHeroesRemainingHp(remainingHp, remainingHpPct);
        SetHeroesDamageDealt(damageDealt);
    }

    /// <param name="abilitiesUsed">How often each ability was used. Machines of war may have a second one.</param>
    public void SetHeroesAbilitiesUsed(IReadOnlyDictionary<string, List<int>> abilitiesUsed)
    {
        Units = Units?.ConvertAll(hero => hero with { abilityUsageCount = TryFind(abilitiesUsed, hero, out List<int>? uses) ? uses[0] : 0 });
        if (MachineOfWar is not { } machine) return;
        (machine.abilityUsageCount, machine.secondaryAbilityUsageCount) =
            TryFind(abilitiesUsed, machine, out List<int>? machineUses) ? (machineUses[0], machineUses.ElementAtOrDefault(1)) : (0, 0);
        MachineOfWar = machine;
    }

    public void SetHeroesRemainingHp(IReadOnlyDictionary<string, int> remainingHp, IReadOnlyDictionary<string, int> remainingHpPct) => Units = Units?.ConvertAll(
        hero => TryGetUnitIdFromHeroId(remainingHp.Keys, hero.heroId, out string id) ? hero with { remainingHp = remainingHp[id], remainingHpPct = remainingHpPct[id] } : hero);

    public void SetHeroesDamageDealt(IReadOnlyDictionary<string, int> damageDealt)
    {
        Units = Units?.ConvertAll(hero => TryFind(damageDealt, hero, out int damage) ? hero with { damageDealt = damage } : hero);
        if (MachineOfWar is { } machine) MachineOfWar = machine with { damageDealt = TryFind(damageDealt, machine, out int damage) ? damage : 0 };
    }

    public static bool TryGetUnitIdFromHeroId(IEnumerable<string> unitIds, string? heroId, out string unitId)
    {
        unitId = unitIds.FirstOrDefault(id => UnitConfigId.CreateFromString(id).PureId == heroId) ?? "";
        return unitId != "";
    }

    private static bool TryFind<T>(IReadOnlyDictionary<string, T> values, HeroDetailDto hero, [MaybeNullWhen(false)] out T value)
    {
        value = default;
        return TryGetUnitIdFromHeroId(values.Keys, hero.heroId, out string id) && values.TryGetValue(id, out value);
    }
}
