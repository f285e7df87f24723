
/*
 * Builds the forecasts for an ability that strikes one target with two separately configured
 * attacks and brings the caster's health to a result value.
 */
namespace KalnBattle.AI;

/// <summary>Predicts the damage of both attacks, and the fixed health that the caster has afterwards.</summary>
public sealed class UlcrathPlaybook() : ComparablePlaybook<UlcrathAbility>(ActiveAbilityType.Ulcrath, UseWhen.NormalAttackWouldNotKill)
{
    /// <summary>
    /// Both attacks go into one list, the first attack's events first. The second call gets nothing
    /// from the first, only its own damage, hits and profile.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
    [
        .. GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetAttack1Damage(abilityState), Ability.GetAttack1Hits(), Ability.GetAttack1DamageProfile()),
        .. GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetAttack2Damage(abilityState), Ability.GetAttack2Hits(), Ability.GetAttack2DamageProfile()),
    ];

    /// <summary>
    /// The caster is also passed as the one to be healed, not the attacked target. With a result of
    /// 30 and a health of 12, the heal is 18.
    /// </summary>
    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        GenerateHealPredictions(
            caster, casterTile, caster, DSL.Caster, DSL.Difference(Ability.GetResultHP(abilityState), DSL.StatAmount(DSL.Owner, StatType.Health)));
}
