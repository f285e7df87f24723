/*
 * Selects the owner's living friends with the Emplacement trait and raises their attack damage by
 * a percentage when the target is far enough away.
 */
namespace KalnBattle;

/// <summary>Friendly emplacements deal more damage to distant targets.</summary>
public sealed class FieldsOfFire_FriendlyBuffEffect() : BonusEffect(TriggeredAbilityType.FieldsOfFire)
{
    protected override TargetsSelector Targets => GetTargetsSelector(DSL);

    /// <summary>
    /// Static, with the factory as a parameter, so that the same selection can be used without an
    /// instance of this effect.
    /// </summary>
    public static TargetsSelector GetTargetsSelector(DSLFactory dsl) =>
        dsl.UnitsWithTrait(dsl.Friends(dsl.Owner, dsl.AllAliveUnits()), UnitTrait.Emplacement);

    /// <summary>
    /// The limit is inclusive: with range 3, a target at distance 3 gives the bonus and one at
    /// distance 2 does not.
    /// </summary>
    protected override EffectBonus? AttackDamage => PercentMore(
        Variable(Var.extraDmgPct), DSL.OwnerIsActor & DSL.AmountIsEqualOrGreater(DSL.MinDistance(DSL.Caster, DSL.Target), Constant(Const.range)),
        by: DSL.Owner);
}
