using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>What a battle mode remembers from the start of a battle to its end.</summary>
public class TempBattleData
{
    /// <summary>On the client's clock.</summary>
    public DateTime BattleStartTime;
    public int BattleId;
    public int LineupIndex;
    public List<HeroDetailDto>? Units;
    public HeroDetailDto? MachineOfWar;

    private bool _isOver;

    /// <returns>False when the battle was over before: it pays once, however often somebody says so.</returns>
    public bool End() => !_isOver && (_isOver = true);

    public void GenerateNewBattleId() => BattleId = Seeds.Next();
    public void SetBattleStartTime() => BattleStartTime = TimeManager.CurrentClientTimeUtc();

    /// <summary>Milliseconds; negative when the clock went back.</summary>
    public long GetBattleDuration() => (long)(TimeManager.CurrentClientTimeUtc() - BattleStartTime).TotalMilliseconds;

    // None leaves what there is.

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

    /// <summary>All by the ids that units have in the battle; the first that fits a hero counts.</summary>
    public void SetHeroesBattleStats(
        IReadOnlyDictionary<string, List<int>> abilitiesUsed, IReadOnlyDictionary<string, int> remainingHp, IReadOnlyDictionary<string, int> remainingHpPct,
        IReadOnlyDictionary<string, int> damageDealt)
    {
        for (int i = 0; i < Units?.Count; i++)
        {
            HeroDetailDto hero = Units[i];
            hero.abilityUsageCount = TryFind(abilitiesUsed, hero, out _, out var uses) ? uses[0] : 0;
            if (TryFind(remainingHp, hero, out string? id, out int health)) (hero.remainingHp, hero.remainingHpPct) = (health, remainingHpPct[id]);
            if (TryFind(damageDealt, hero, out _, out int damage)) hero.damageDealt = damage;
            Units[i] = hero;
        }
        if (MachineOfWar is not { } machine) return;
        (machine.abilityUsageCount, machine.secondaryAbilityUsageCount) =
            TryFind(abilitiesUsed, machine, out _, out var machineUses) ? (machineUses[0], machineUses.ElementAtOrDefault(1)) : (0, 0);
        machine.damageDealt = TryFind(damageDealt, machine, out _, out int machineDamage) ? machineDamage : 0;
        MachineOfWar = machine;
    }

    private static bool TryFind<T>(IReadOnlyDictionary<string, T> values, HeroDetailDto hero, out string id, out T value)
    {
        foreach (var (key, found) in values)
        {
            if (UnitConfigId.CreateFromString(key).PureId != hero.heroId) continue;
            (id, value) = (key, found);
            return true;
        }
        (id, value) = ("", default!);
        return false;
    }
}
