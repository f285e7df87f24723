/*
 * Rates an ability that strikes in two ways, depending on whether the caster will be charging when
 * it reaches the target. ShouldExecute decides whether a target is worth it, and
 * MakeDamagePredictions supplies the expected blows. Both ask Query.WillBeCharging with the same
 * arguments and must keep doing so, or a target would be admitted for one form and rated by the
 * other.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Predicts the damage to the target after a charge, and otherwise to all adjacent enemies, which must be at least two.</summary>
public sealed class TacticalPrecisionPlaybook() : ComparablePlaybook<TacticalPrecisionAbility>(ActiveAbilityType.TacticalPrecision)
{
    /// <summary>
    /// A charge is accepted with a single target. The expected utility in attackHealUtility plays
    /// no part in the decision.
    /// </summary>
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) =>
        Query.WillBeCharging(caster, casterPosition.MainTile, target) || Ability.GetNonChargingAttackTargets().SelectUniqueUnits(
            new AbilityEntities(caster: caster, actor: caster, owner: caster, target: target, casterTiles: casterPosition.Tiles)).Count >= 2;

    /// <summary>
    /// The charging form has its own damage, hits and profile and is aimed at the target alone; the
    /// other form also passes a selector for all whom it strikes.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        Query.WillBeCharging(caster, casterPosition.MainTile, target)
            ? GenerateMultiHitAttackPredictions(
                caster, casterPosition, target, Ability.GetChargingAttackDamage(abilityState), Ability.GetChargingAttackHits(),
                Ability.GetChargingAttackDamageProfile())
            : GenerateMultiHitAttackPredictions(
                caster, casterPosition, target, Ability.GetNonChargingAttackTargets(), Ability.GetNonChargingAttackDamage(abilityState),
                Ability.GetNonChargingAttackHits(), Ability.GetNonChargingAttackDamageProfile());
}
