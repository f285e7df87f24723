/*
 * Combines a turn condition with a damage prediction in which each struck unit carries its own
 * weight.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers to hit Thessiks. The ability is not used before the caster's third turn.</summary>
public sealed class ReapingScythePlaybook() : ComparablePlaybook<ReapingScytheAbility>(ActiveAbilityType.ReapingScythe, UseWhen.Positive)
{
    /// <summary>
    /// StartedTurns must be at least 3, on top of the base condition. The caster must have a base
    /// unit component, or this throws.
    /// </summary>
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) =>
        base.ShouldExecute(caster, casterPosition, target, attackHealUtility) && caster.GetBaseUnitComponent()!.StartedTurns > 2;

    /// <summary>
    /// GetDamageWeight is passed as a function, so the weight is looked up per struck unit and not
    /// once for the target.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetDamageTargetsSelector(), Ability.GetDamage(abilityState, isPrediction: true), Ability.GetHits(),
            Ability.GetDamageProfile(), Fix64.One, GetDamageWeight);

    /// <summary>
    /// Damage to a Thessik counts three times as much as the same damage to another unit.
    /// </summary>
    private static Fix64 GetDamageWeight(IEntity unit) => unit.HasTrait(UnitTrait.Thessik) ? 3 : 1;
}
