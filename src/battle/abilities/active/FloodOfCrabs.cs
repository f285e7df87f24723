
/*
 * Splits the enemies in range into those next to water and the rest, and hits the two groups with
 * separate damage formulas.
 */
namespace KalnBattle;

/// <summary>Deals more damage to units next to water.</summary>
public sealed class FloodOfCrabsAbility() : ADeprecatedActiveAbility(TargetingOptions.SelfCastIfEnemyInConfigRangeOptions, AbilityAttackType.Others)
{
    public TargetsSelector TilesInRange() => DSL.SurroundingTiles(DSL.CasterTile, includeCenter: false, Constant(Const.range));
    public TargetsSelector EnemiesInRange() => DSL.Enemies(DSL.Caster, DSL.Units(TilesInRange(), unique: true));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // Subtracting this group from the first hit keeps its members from being hit twice. With a
        // base damage of 10 and an extraDmg of 5, dry units take 10 and wet ones 15.
        var wet = DSL.UnitsAdjacentToWater(EnemiesInRange());
        return HitWithAbility(EnemiesInRange() - wet, MinMaxDamage(abilityState), DamageType.Physical)
            & HitWithAbility(wet, DSL.Sum(Variable(Var.extraDmg, abilityState), MinMaxDamage(abilityState)), DamageType.Physical);
    }
}
