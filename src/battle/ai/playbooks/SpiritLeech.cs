
/*
 * Describes one cast through three separate lists: damage to the target, healing for the caster
 * and the pinning of the target.
 */
namespace KalnBattle.AI;

/// <summary>Predicts the damage, the healing that the caster gets from it, and the pinned target.</summary>
public sealed class SpiritLeechPlaybook() : ComparablePlaybook<SpiritLeechAbility>(ActiveAbilityType.SpiritLeech, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetAttackDamage(abilityState, isPrediction: true), Ability.GetAttackHits(),
            Ability.GetAttackDamageProfile());

    /// <summary>
    /// The caster stands in the target's place here, and the attacked unit enters only through the
    /// amount of healing.
    /// </summary>
    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        GenerateHealPredictions(caster, casterTile, caster, Ability.GetHealTargets(), Ability.GetHealAmountForPrediction(DSL.Entity(target), abilityState));

    /// <summary>
    /// A target that already has the effect, even an inactive one, yields no event, so pinning it
    /// again adds nothing to the score.
    /// </summary>
    protected override List<ProbableEffectEvent> MakeEffectPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        target.HasEffect(State, EffectType.Pinned, onlyActive: false) ? [] : [new(target, EffectType.Pinned)];
}
