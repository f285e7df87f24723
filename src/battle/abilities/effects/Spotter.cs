namespace KalnBattle;

public sealed class Spotter_ExtraDmg_Effect() : DynamicStatModifierEffect(TriggeredAbilityType.Spotter, Var.extraDmg, TriggeredAbilityType.Spotter)
{
    /// <summary>Whether the effect helps the unit when it is in range of the owner.</summary>
    public static AbilityTrigger UnitIsAffected(DSLFactory dsl, TargetsSelector unit) =>
        dsl.AreFriends(unit, dsl.Owner) & dsl.HasTrait(unit, UnitTrait.HeavyWeapon);

    public static int GetRange(AbilityConfiguration configuration) => configuration.GetNumberConstant(Const.range);

    protected override TargetsSelector Targets =>
        DSL.UnitsWithTrait(DSL.SurroundingFriends(DSL.Owner, GetRange(Config), unique: true), UnitTrait.HeavyWeapon);
}
