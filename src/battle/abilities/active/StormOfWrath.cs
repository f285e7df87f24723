/*
 * Builds one damage chain that starts at the target and runs it atomically, with
 * Var.maxAdjacentTargets as its limit.
 */
namespace KalnBattle;

/// <summary>Jumps on to more enemies, each next to one that was struck before.</summary>
public sealed class StormOfWrathAbility() : AActiveAbility(
    new(false, TargetingRange.NormalAttack, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// The next enemy is selected before the strike on the last one is carried out, so a death from
    /// that strike cannot change the choice.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => ExecuteAtomic(
        DSL.ChainAbilityDamage(
            DSL.Target, struck => DSL.AdjacentEnemies(DSL.Caster, struck, unique: true), Variable(Var.maxAdjacentTargets, abilityState),
            MinMaxDamage(abilityState), AbilityType, null, new AbilityDamageBehaviourOptions { DamageProfile = DSL.Direct(GetDamageProfile()) },
            new() { SelectNextTargetBeforeExecutingTheLast = true }),
        entities, GroupType.StormOfWrath_Attack);
}
