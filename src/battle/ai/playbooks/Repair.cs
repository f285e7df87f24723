/*
 * Predicts the repair of a single target for two abilities. The Galvanic Field variant also adds a
 * custom utility, and its GetAmount feeds both that utility and the prediction, so the two agree
 * on the amount.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>
/// Has no custom utility, so the repair prediction is all that it contributes.
/// </summary>
public sealed class RepairPlaybook() : ComparablePlaybook<RepairAbility>(ActiveAbilityType.Repair, UseWhen.Positive)
{
    protected override OrderedDictionary<IEntity, RepairPredictionResult> MakeRepairPredictions(
        IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState)
    {
        int amount = Ability.RepairAmount().Calculate(new AbilityEntities(caster: caster));
        return new() { { target, Query.GetRepairPrediction(caster, new UnitPosition(casterTile), target, amount, HealScope.Unit) } };
    }
}

/// <summary>Prefers to repair machines that have a target for their normal attack.</summary>
public sealed class Repair_GalvanicFieldPlaybook()
    : ComparablePlaybook<Repair_GalvanicFieldAbility>(ActiveAbilityType.Repair_GalvanicField, UseWhen.Positive)
{
    protected override OrderedDictionary<IEntity, RepairPredictionResult> MakeRepairPredictions(
        IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        new() { { target, Query.GetRepairPrediction(caster, new UnitPosition(casterTile), target, GetAmount(caster), HealScope.Unit) } };

    /// <summary>
    /// Half of the repaired share of maximum health, in percent: 4 points on a maximum of 19 give 4
    /// / 20 * 100 / 2 = 10. The cast comes before the division, which would otherwise cut off the
    /// fraction, and the added 1 prevents a division by zero.
    /// </summary>
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) =>
        Query.HasValidTargets(target, target.GetUnitPosition(State), target.GetNormalAttackType())
            ? (Fix64)GetAmount(caster) / (target.GetStat(StatType.Health, StatPart.Maximum) + 1) * 100 / 2
            : Fix64.Zero;

    private int GetAmount(IEntity caster) => Ability.RepairAmount().CalculateAverage(new AbilityEntities(caster: caster));
}
