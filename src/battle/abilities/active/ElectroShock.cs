/*
 * Adds to a melee normal attack a second attack on one random damageable enemy adjacent to the
 * target; other normal attacks get nothing extra.
 */
namespace KalnBattle;

/// <summary>In melee a shock also jumps to one enemy next to the target.</summary>
public sealed class ElectroShock_NormalAttackAbility : Brem_NormalAttackAbility
{
    public TargetsSelector PossibleTargets() => DSL.Damageable(DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(DSL.Target, unique: true)));

    /// <summary>
    /// Based on the owner's attack stat, not on the damage dealt: an attack of 200 and a dmgPct of
    /// 40 give 80.
    /// </summary>
    public IAmountFormula GetAttackDamage() =>
        DSL.PercentageOf(DSL.StatAmount(DSL.Owner, StatType.Attack, selectionType: UnitSelectionType.Any), Constant(Const.dmgPct));

    protected override AbilityBehaviour GetCustomNormalAttackBehaviour(AbilityState abilityState) => DSL.If(
        DSL.IsMeleeAttack(),
        DSL.AttackWithAttackDamage(
            DSL.Caster, DSL.PickRandomly(PossibleTargets(), 1), GetAttackDamage(), GetDamageProfile(), GetHits(), TriggeredAbilityType.ElectroShock));
}
