
namespace KalnBattle.AI;

/// <summary>Predicts one attack with the damage of all grenades on the target. Other units around it are ignored.</summary>
public sealed class ShardgaleGrenadeLauncherPlaybook()
    : ComparablePlaybook<ShardgaleGrenadeLauncherAbility>(ActiveAbilityType.ShardgaleGrenadeLauncher, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        int amount = Ability.Config.GetVariableForLevel(AbilityVariableType.maxDmg, abilityState);
        return [new(target, Query.GetAttackPrediction(
            caster, target, casterPosition, ActiveAbilityType, amount * Ability.GetHits(), damageProfileType: Ability.GetDamageProfile()))];
    }
}
