/*
 * Builds a damage chain with a random number of bolts between minProjectiles and maxProjectiles.
 * The target selector works anew for each bolt, and turns to other enemies once no summoned one is
 * in range.
 */
namespace KalnBattle;

/// <summary>Bolts strike random enemies in range. Summoned ones come first and take double damage.</summary>
public sealed class NaturesStrikeAbility() : ADeprecatedActiveAbility(TargetingOptions.SelfCastIfEnemyInConfigRangeOptions, AbilityAttackType.Others)
{
    public TargetsSelector GetEnemiesSelector() => DSL.SurroundingEnemies(DSL.Caster, DSL.CasterTile, Constant(Const.range), unique: true);
    public TargetsSelector GetEnemySummonsSelector() => DSL.UnitsWithTrait(GetEnemiesSelector(), UnitTrait.Summon);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var damage = MinMaxDamage(abilityState);
        // Both repeat options are needed so that a lone enemy can take all bolts in a row. A roll
        // of 10 becomes 20 on a summoned unit.
        return DSL.ChainAbilityDamage(
            DSL.None(), _ => GetEnemySummonsSelector().Otherwise(GetEnemiesSelector()),
            DSL.RandomAmount(Variable(Var.minProjectiles, abilityState), Variable(Var.maxProjectiles, abilityState)),
            DSL.ConditionalAmount(DSL.HasTrait(DSL.ActiveTarget, UnitTrait.Summon), DSL.Double(damage), damage), AbilityType, null, DamageType.Magical,
            new ChainBehaviourOptions { CanRepeatTarget = true, CanRepeatSameTargetDirectly = true });
    }
}
