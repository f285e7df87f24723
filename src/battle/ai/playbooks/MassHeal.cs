
/*
 * Scores one use of the ability from two separate predictions, damage and healing. Each takes its
 * units from its own selector on the ability and its amount from the ability state, so the two
 * groups and amounts can be changed independently.
 */
namespace KalnBattle.AI;

/// <summary>Predicts the healing of friends and the damage to dark enemies.</summary>
public sealed class MassHealPlaybook() : ComparablePlaybook<MassHealAbility>(ActiveAbilityType.MassHeal, UseWhen.Worthwhile)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateAttackPredictions(caster, casterPosition, target, Ability.AttackTargets(), Ability.DmgAmount(abilityState));

    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        GenerateHealPredictions(caster, casterTile, target, Ability.HealTargets(), Ability.HealAmount(abilityState));
}
