
namespace KalnBattle.AI;

/// <summary>The more wounded it is, the likelier.</summary>
public sealed class BarkBlastPlaybook() : ComparablePlaybook<BarkBlastAbility>(ActiveAbilityType.BarkBlast, UseWhen.Worthwhile)
{
    public override bool ShouldEvaluate(IEntity unit) =>
        !EnemyMightBeKilledWithNormalAttack(unit) && Random.NextBool(100 - unit.GetStat(StatType.Health, StatPart.CurrentPct));

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateAttackPredictions(caster, casterPosition, target, DSL.Target, DSL.Direct(Ability.GetDamageAmount(caster, abilityState)));
}
