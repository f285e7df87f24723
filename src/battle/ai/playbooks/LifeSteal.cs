
/*
 * Scores a health transfer as two sides of one amount: damage to the target and healing for the
 * friendly skeletons. Both predictions read HpToSteal for the same ability state, so a change to
 * the amount must reach both or the loss and the gain drift apart.
 */
namespace KalnBattle.AI;

/// <summary>Predicts the health that the target loses and the friendly skeletons gain.</summary>
public sealed class LifeStealPlaybook() : ComparablePlaybook<LifeStealAbility>(ActiveAbilityType.LifeSteal, UseWhen.Worthwhile)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) => GenerateStealHealthDamagePredictions(
        caster, casterPosition.MainTile, target, DSL.Target, DSL.Direct(Ability.HpToSteal(abilityState)));

    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        GenerateStealHealthHealPredictions(
            caster, casterTile, target, DSL.Target, [Ability.FriendlySkeletons()], DSL.Direct(Ability.HpToSteal(abilityState)));
}
