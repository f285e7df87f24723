
namespace KalnBattle.AI;

/// <summary>Stuns the target with the most health, unless the normal attack would kill an enemy.</summary>
public sealed class PellenorSplendoraPlaybook() : Playbook<PellenorSplendoraAbility>(ActiveAbilityType.PellenorSplendora)
{
    public override bool ShouldEvaluate(IEntity unit) => !EnemyWillBeKilledWithNormalAttack(unit);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => context.Target.HasEffect(State, EffectType.Stunned, onlyActive: false) ? null : context.Target.GetStat(StatType.Health, StatPart.Current),
        minUtility: 1, fromWholePosition: true);
}
