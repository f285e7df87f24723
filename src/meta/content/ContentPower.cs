using KalnBattle;

namespace KalnMeta;

/// <summary>Computes the power of the content's units and battles.</summary>
public sealed class ContentPower(GameContent content)
{
    private readonly UnitsConfigDto _units = content.Config.units;
    private readonly BremPowerFormula _formula = new(content.Config.units);

    /// <summary>The power of all enemies in a campaign battle.</summary>
    public int OfEnemies(CampaignConfigDto battle) => battle.units.SelectMany(units => units).Where(unit => unit != "").Sum(OfEnemy);

    /// <param name="id">The enemy's id, with ":" and a level if it is not 1.</param>
    public int OfEnemy(string id)
    {
        var unit = _units.npc[UnitNamingConventions.GetUnitIdWithoutLevel(id)];
        var row = unit.GetStatsForLevel(UnitNamingConventions.GetLevelFromUnitId(id));
        return Calculate(unit, row, row.AbilityLevel);
    }

    /// <summary>The power of a hero whom the player has just got.</summary>
    public int OfHero(string id)
    {
        var hero = _units.lineup[id];
        var stats = hero.stats;
        var growth = _units.heroProgressionSteps[stats.ProgressionIndex].UnitStatMultiplierPct;
        return Calculate(hero, new()
        {
            Health = stats.Health * growth / 100, Damage = stats.Damage * growth / 100, FixedArmor = stats.FixedArmor * growth / 100, ProgressionIndex = stats.ProgressionIndex,
            CritChance = stats.CritChance, CritDamage = stats.CritDamage, BlockChance = stats.BlockChance, BlockDamage = stats.BlockDamage,
        }, new(1));
    }

    private int Calculate(BaseUnitConfigDto unit, UnitStatConfigDto row, KalnCore.Level level)
    {
        var stats = new UnitStats();
        stats.Init(unit, _units.damageProfiles);
        stats.Init(row);
        return _formula.Calculate(new(Abilities(unit.activeAbilities), Abilities(unit.passiveAbilities), stats, unit.traits, _units.heroProgressionSteps[row.ProgressionIndex].abilityPowerMultiplier,
            unit.powerMultiplier));

        List<UnitAbility> Abilities(List<string>? names) => (names ?? []).ConvertAll(name => new UnitAbility { Id = name, Level = level });
    }
}
