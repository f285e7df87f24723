/*
 * Predicts hits on all the units that the ability's target selector finds, so the use is valued by
 * everything it strikes and not by one target.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability only when the enemies have summoned units.</summary>
public sealed class HadesAutocannonsPlaybook() : ComparablePlaybook<HadesAutocannonsAbility>(ActiveAbilityType.HadesAutocannons)
{
    public override bool CanHandleNullCasterTile => true;

    /// <summary>
    /// Looks at all enemies of the caster's current owner and not at the target, so one summon
    /// among them is enough.
    /// </summary>
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) =>
        Query.GetAllEnemiesOf(caster.GetCurrentOwnerEntityId()).Any(enemy => enemy.HasTrait(UnitTrait.Summon));

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictionsOnEach(
            caster, casterPosition, GetEntitiesFromSelector(DSL.Units(Ability.GetAllTargets(), unique: true), caster, casterPosition, target),
            Ability.GetDamage(abilityState, isPrediction: true), Ability.GetHits());
}
