
namespace KalnBattle.AI;

/// <summary>Challenges the enemy with the highest attack, unless the normal attack might kill an enemy.</summary>
public sealed class HolyDuelPlaybook() : Playbook<HolyDuelAbility>(ActiveAbilityType.HolyDuel)
{
    public override bool ShouldEvaluate(IEntity unit) => !EnemyMightBeKilledWithNormalAttack(unit);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static context => context.Target.GetStat(StatType.Attack, StatPart.Current));
}
