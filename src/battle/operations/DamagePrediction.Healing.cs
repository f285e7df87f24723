/*
 * Computes the outcome of healing, repairs, armour restoring and stat stealing from the current
 * stats, and returns it as results without assigning anything to the units. Healing and repairs
 * first add the caster's bonuses, then pass through LimitHeal, and are last cut to what the
 * component can take. Stealing takes from one unit and hands the amount to groups of beneficiaries
 * in turn, through GetStatDistributionPrediction.
 */
using KalnCore;

namespace KalnBattle;

// Predicts healing, repairs and stolen stats. The operations apply exactly what is predicted here.
public sealed partial class DamagePrediction
{
    public HealPredictionResult PredictHeal(IEntity caster, IEntity? casterTile, IEntity target, int amount, HealScope healScope)
    {
        if (caster.IsUnit()) amount = AddHealBonuses(caster, casterTile, target, amount);
        var health = target.GetComponent<HealthComponent>();
        // The limit comes after the bonuses, so they can't lift healing above it. Limits are never
        // below 0, so a negative amount passes unchanged and reaches the damage case below.
        amount = LimitHeal(target, amount, healScope);
        if (amount >= 0) return new(health.RemainingValue, health.MaxFillUp(amount));
        // Effects can turn healing into damage, but it never kills: 1 health remains.
        return new(health.RemainingValue, -Math.Min(health.MaxReduce(-amount, ignoreMinimum: false), Math.Max(0, health.RemainingValue - 1)));
    }

    public RepairPredictionResult PredictRepair(IEntity caster, IEntity target, UnitPosition casterPosition, int amount, HealScope healScope)
    {
        if (caster.IsUnit())
        {
            var modifier = repairCalculations.CalculateRepairModifierForPrediction(caster, target, casterPosition);
            // The addition is cut to a whole number first and the product again: (10 + 3) * 1.5
            // gives 19.
            amount = (int)((amount + (int)modifier.Addition) * modifier.Multiplier);
        }
        var health = target.GetComponent<HealthComponent>();
        var armor = target.GetComponent<ArmorComponent>();
        amount = LimitHeal(target, amount, healScope);
        // Health and armour are each offered the full amount; it is not split between them.
        return new(health.RemainingValue, armor.RemainingValue, health.MaxFillUp(amount), armor.MaxFillUp(amount));
    }

    public ArmorRestorePredictionResult PredictArmorRestore(IEntity caster, IEntity target, int amount, DamageType? armorType)
    {
        var armor = target.GetComponent<ArmorComponent>();
        return new(armor.RemainingValue, armor.MaxFillUp(amount, armorType));
    }

    public StealPredictionResult PredictStealStat(
        IEntity target, List<List<IEntity>> beneficiaryGroups, StatType targetStatType, StatType benefitStatType, StatAddMode statAddMode, int amount,
        Func<int, int>? amountConversion = null)
    {
        var current = target.GetStat(targetStatType, StatPart.Current);
        // The target loses no more than it has: 5 when 8 is asked of a stat at 5. It loses this
        // even if the beneficiaries can't take it all. The conversion changes only what is given,
        // not what is taken.
        var taken = Math.Min(current, amount);
        var toGive = amountConversion?.Invoke(taken) ?? taken;
        var distribution = new StatDistributionPredictionResult([], 0);
        foreach (var beneficiaries in beneficiaryGroups)
        {
            // The amount that one group can't take goes to the next.
            var given = GetStatDistributionPrediction(beneficiaries, benefitStatType, statAddMode, toGive);
            distribution.Combine(given);
            toGive = given.LeftoverStatAmount;
        }
        return new(current, -taken, distribution);
    }

    /// <summary>
    /// Additions are summed and percentages multiplied together, and the product is applied last,
    /// so the order of the effects doesn't matter. With 12 healing, an addition of 4 and two
    /// bonuses of 50 percent, the result is 16 * 2.25 = 36.
    /// </summary>
    private int AddHealBonuses(IEntity caster, IEntity? casterTile, IEntity target, int amount)
    {
        var multiplier = Fix64.One;
        var entities = new AbilityEntities(actor: caster, caster: caster, target: target, casterTile: casterTile);
        using var effects = EffectOnTarget.FindActive(state, effectsQuery, BaseEffect.Hooks.CreateEffectHealBonus);
        foreach (var (effect, action, owner) in effects)
        {
            (entities.Owner, entities.Effect) = (owner, effect);
            if (action.HealBonus(entities) is not { } bonus) continue;
            amount += bonus.Addition ?? 0;
            if (bonus.Multiplier is { } percentage) multiplier *= 1 + percentage.Pct();
        }
        return (int)(amount * multiplier);
    }

    /// <summary>Limits healing. In a squad only living members are healed. A boss is never healed above its initial health, but keeps health that it has beyond that.</summary>
    private int LimitHeal(IEntity target, int amount, HealScope healScope)
    {
        var health = target.GetStat(StatType.Health, StatPart.Current);
        if (healScope == HealScope.UnitMember) amount = Math.Min(amount, GetGroupUnitHealLimit(target, health));
        // For a boss with 120 of 100 initial health the difference is -20, which is raised to 0:
        // it gets no healing but loses nothing.
        return target.IsBoss() ? Math.Min(amount, Math.Max(0, target.GetStat(StatType.Health, StatPart.Initial) - health)) : amount;
    }

    private int GetGroupUnitHealLimit(IEntity target, int currentHealth)
    {
        var members = target.GetStat(StatType.NumberOfMembers, StatPart.Initial);
        // A unit with fewer than two members has no squad limit.
        if (members < 2) return int.MaxValue;
        var health = target.GetStat(StatType.Health, StatPart.Initial);
        var alive = GetGroupUnitRemainingMemberCount(health, members, currentHealth);
        // If 3 of 4 members live and can have 30 health together, a squad at 25 can be healed by
        // 5. Health above that maximum gives 0, not a negative limit.
        return Math.Max(0, GetGroupUnitMaxHealthWithRemainingMembers(health, members, alive) - currentHealth);
    }

    /// <summary>Distributes the amount in equal shares, in as many rounds as it takes.</summary>
    private static StatDistributionPredictionResult GetStatDistributionPrediction(List<IEntity> beneficiaries, StatType statType, StatAddMode statAddMode, int amount)
    {
        var changes = new OrderedDictionary<IEntity, StatChangePredictionResult>();
        // The least wounded come first. The sorting is stable, so equally wounded units keep their order on every machine.
        List<IEntity> takers = [.. beneficiaries.OrderBy(unit => unit.GetStat(StatType.Health, StatPart.Missing))];
        var (index, share) = (0, 0);
        while (amount > 0 && takers.Count > 0)
        {
            // The share is set anew at the start of each round. For 10 among 3 takers it is 3,
            // then at least 1 for the remaining 1, so they get 4, 3 and 3. The minimum of 1 keeps
            // the loop from running on with shares of 0.
            if (index == 0 || index >= takers.Count) (index, share) = (0, Math.Max(1, amount / takers.Count));
            var unit = takers[index];
            if (!changes.TryGetValue(unit, out var change))
                change = new(unit.GetStat(statType, StatPart.Current), unit.GetStat(statType, StatPart.Maximum), 0, 0);
            // The units themselves don't change during the prediction, so what they were promised
            // in earlier rounds has to be subtracted.
            var missing = unit.GetStat(statType, StatPart.Missing) - change.TotalChangeRemaining;
            if (statAddMode == StatAddMode.FillUp && missing <= 0)
            {
                // The index stays, as the next taker moves into this place. When all are full the
                // loop ends and the rest is returned as leftover.
                takers.RemoveAt(index);
                continue;
            }
            var gift = PredictGivingStatToUnit(share, missing, statAddMode);
            change.Combine(gift);
            changes[unit] = change;
            amount -= gift.TotalChangeRemaining;
            index++;
        }
        return new(changes, amount);
    }

    /// <summary>
    /// FillUp stops at the missing amount. Add ignores it and gives the whole share, so no taker
    /// drops out in that mode.
    /// </summary>
    private static StatChangePredictionResult PredictGivingStatToUnit(int amount, int missing, StatAddMode statAddMode) => statAddMode switch
    {
        StatAddMode.FillUp => new(0, 0, Math.Min(amount, missing), 0),
        StatAddMode.Add => new(0, 0, amount, amount),
        _ => throw new ArgumentOutOfRangeException(nameof(statAddMode), statAddMode, null),
    };
}
