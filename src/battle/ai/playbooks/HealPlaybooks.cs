#nullable disable annotations
using KalnCore;

namespace KalnBattle.AI;

public sealed class HealPlaybook() : ComparablePlaybook<HealAbility>(ActiveAbilityType.Heal, UseWhen.Positive)
{
    /// <summary>A boss heals others, not itself.</summary>
    protected override bool ShouldExecute(IEntity caster, IEntity casterTile, IEntity target, Fix64 attackHealUtility) =>
        base.ShouldExecute(caster, casterTile, target, attackHealUtility) && !(caster.IsBoss() && target.Equals(caster));

    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity casterTile, IEntity target, AbilityState abilityState) =>
        GenerateHealPredictions(caster, casterTile, target, DSL.Target, HealAbility.HealAmount(DSL));
}

public sealed class RepairPlaybook() : ComparablePlaybook<RepairAbility>(ActiveAbilityType.Repair, UseWhen.Positive)
{
    protected override OrderedDictionary<IEntity, RepairPredictionResult> MakeRepairPredictions(
        IEntity caster, IEntity casterTile, IEntity target, AbilityState abilityState)
    {
        int amount = Ability.RepairAmount().Calculate(new AbilityEntities(caster: caster));
        return new() { { target, Query.GetRepairPrediction(caster, new UnitPosition(casterTile), target, amount, HealScope.Unit) } };
    }
}
