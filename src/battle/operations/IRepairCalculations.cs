using KalnCore;

namespace KalnBattle;

public interface IRepairCalculations
{
    RepairModifier CalculateRepairModifierForPrediction(IEntity caster, IEntity target, UnitPosition casterPosition);
}

/// <summary>All bonuses of a repair, added up. Copies share the two collections.</summary>
public struct RepairModifier
{
    /// <summary>The product of all multipliers.</summary>
    public Fix64 Multiplier { get; private set; }

    public Fix64 Addition { get; private set; }

    /// <summary>The bonuses that were applied, for display.</summary>
    public List<RepairBonus> BonusesForInfo;

    /// <summary>For each ability or effect that gave a bonus, the entities it comes from.</summary>
    public OrderedDictionary<AbilityOrEffect, List<IEntity>> BonusEntities;

    public static RepairModifier Empty() => new() { Multiplier = Fix64.One, BonusesForInfo = [], BonusEntities = [] };

    public void Add(Fix64 multiplier) => Multiplier *= multiplier;

    /// <param name="multiplier">The bonus's multiplier as a factor.</param>
    public void Add(in RepairBonus bonus, Fix64? multiplier = null)
    {
        if (multiplier is { } factor) Add(factor);
        if (bonus.Addition is { } addition) Addition += addition;
        if (bonus.AbilityOrEffect is { } source) BonusEntities.AddSources(source, bonus.Sources);
        if (multiplier != null || bonus.Addition != null) BonusesForInfo.Add(bonus);
    }
}
