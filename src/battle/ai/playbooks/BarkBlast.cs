
namespace KalnBattle.AI;

/// <summary>Is more likely to use the ability the more health the caster has lost, but not when the normal attack might kill an enemy.</summary>
public sealed class BarkBlastPlaybook() : ComparablePlaybook<BarkBlastAbility>(ActiveAbilityType.BarkBlast, UseWhen.Worthwhile)
{
    public override bool ShouldEvaluate(IEntity unit) =>
        !EnemyMightBeKilledWithNormalAttack(unit) && Random.NextBool(100 - unit.GetStat(StatType.Health, StatPart.CurrentPct));

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateAttackPredictions(caster, casterPosition, target, DSL.Target, DSL.Direct(Ability.GetDamageAmount(caster, abilityState)));
}
