/*
 * Adds a second, single-hit attack to a ranged psychic normal attack, unless the suppression
 * effect is on the caster. Its strength is a share of the owner's attack value, not of the damage
 * the first attack did.
 */
namespace KalnBattle;

/// <summary>The owner's ranged psychic attacks also hit an enemy next to the target.</summary>
public sealed class ThessikExtraAttackAbility : BaseTriggeredAbility
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Ranged;

    /// <summary>
    /// Neighbours are sought around the target, not around the caster. If there are none, the extra
    /// attack has nobody to hit.
    /// </summary>
    public TargetsSelector PossibleTargets() => DSL.Damageable(DSL.AdjacentEnemies(DSL.Caster, DSL.Target, unique: true));

    public IAmountFormula GetAttackDamage() =>
        DSL.PercentageOf(DSL.StatAmount(DSL.Owner, StatType.Attack, selectionType: UnitSelectionType.Any), Constant(Const.extraDmgPct));

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsActor & DSL.IsRangedAttack() & DSL.DamageProfileIs(DamageProfileType.Psychic)
        & !DSL.IsEffectTarget(DSL.Caster, EffectType.HuntersBeyondDeathThessikSuppression);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAttackDamage(
        DSL.Caster, DSL.PickRandomly(PossibleTargets(), 1, includeTaunt: true), GetAttackDamage(), DamageProfileType.Psychic, DSL.One, AbilityType);
}
