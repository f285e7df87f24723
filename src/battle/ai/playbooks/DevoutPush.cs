using KalnCore;

namespace KalnBattle.AI;

/// <summary>The push makes the attack worth more. Explosives are pushed as well.</summary>
public sealed class DevoutPushPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.DevoutPush)
{
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) => true;

    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) =>
        2 * base.CalculateCustomUtility(caster, casterPosition, target, abilityState, possibleTargets);
}
