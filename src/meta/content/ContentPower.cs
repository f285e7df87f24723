using KalnBattle;

namespace KalnMeta;

/// <summary>How strong the content's units and battles are.</summary>
public sealed class ContentPower(GameContent content)
{
    static readonly int[] _places = [0, 1, 2, 3, 4, 5];

    readonly UnitsConfigDto _units = content.Config.units;
    readonly BremPowerFormula _formula = new(content.Config.units);

    /// <param name="id">With ":" and a level if it is not 1.</param>
    public int OfEnemy(string id)
    {
        var unit = _units.npc[UnitNamingConventions.GetUnitIdWithoutLevel(id)];
        var row = unit.GetStatsForLevel(UnitNamingConventions.GetLevelFromUnitId(id));
        return Calculate(unit, row, row.AbilityLevel);
    }

    /// <param name="id">The hero's id.</param>
    /// <param name="upgrades">How many of the rank upgrades are applied.</param>
    public int OfHero(string id, int upgrades = 0)
    {
        var hero = _units.lineup[id];
        var stats = hero.stats;
        int Grown(int value, int kind) => (value * _units.heroProgressionSteps[stats.ProgressionIndex].UnitStatMultiplierPct / 100)
            + _places.Where(place => place % 3 == kind).Sum(place => hero.upgradesStatIncrease.Where((_, rank) => rank * 6 + place < upgrades).Sum(rank => rank[place]));
        return Calculate(hero, new()
        {
            Health = Grown(stats.Health, 0), Damage = Grown(stats.Damage, 1), FixedArmor = Grown(stats.FixedArmor, 2), ProgressionIndex = stats.ProgressionIndex,
            CritChance = stats.CritChance, CritDamage = stats.CritDamage, BlockChance = stats.BlockChance, BlockDamage = stats.BlockDamage,
        }, new(1));
    }

    /// <summary>The strongest heroes that a player has who wins the first campaign's battles in order and applies an upgrade to each hero after each battle.</summary>
    /// <param name="index">Of the battle, from 0.</param>
    public int ExpectedOfPlayer(int index)
    {
        var battles = content.Config.battles.campaigns[CampaignType.Standard][0].battles;
        var won = battles.Take(index).Select(battle => battle.loot?.star1).Where(reward => reward?.StartsWith("hero_") == true).Select(reward => reward![5..]);
        var heroes = content.Config.globalValues.initialGameState.initialHeroes.Concat(won).Select(hero => OfHero(hero, Math.Max(0, index - 1)));
        return heroes.OrderDescending().Take(battles[Math.Min(index, battles.Count - 1)].spawnpoints).Sum();
    }

    int Calculate(BaseUnitConfigDto unit, UnitStatConfigDto row, KalnCore.Level level)
    {
        var stats = new UnitStats();
        stats.Init(unit, _units.damageProfiles);
        stats.Init(row);
        return _formula.Calculate(new(Abilities(unit.activeAbilities), Abilities(unit.passiveAbilities), stats, unit.traits, _units.heroProgressionSteps[row.ProgressionIndex].abilityPowerMultiplier, unit.powerMultiplier));

        List<UnitAbility> Abilities(List<string>? names) => (names ?? []).ConvertAll(name => new UnitAbility { Id = name, Level = level });
    }
}
