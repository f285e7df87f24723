using KalnCore;

namespace KalnBattle.AI;

/// <summary>Doubles the custom utility of the normal attack, because the caster moves close to ranged enemies afterwards. Explosive targets are allowed.</summary>
public sealed class DevoutPushPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.DevoutPush)
{
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) => true;

    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) =>
        2 * base.CalculateCustomUtility(caster, casterPosition, target, abilityState, possibleTargets);
}
