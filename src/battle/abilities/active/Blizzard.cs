
/*
 * Damages the enemies around the caster with magic and covers ground with ice. The caster's own
 * tile is left out of TilesInRange and handled apart: it freezes for certain, the others only by
 * chance.
 */
namespace KalnBattle;

/// <summary>Gets stronger with each turn that the caster has fought, and may freeze the ground.</summary>
public sealed class BlizzardAbility() : ADeprecatedActiveAbility(TargetingOptions.SelfCastIfEnemyInConfigRangeOptions, AbilityAttackType.Others)
{
    public TargetsSelector TilesInRange() => DSL.SurroundingTiles(DSL.CasterTile, includeCenter: false, Constant(Const.range));
    public TargetsSelector EnemiesInRange() => DSL.Enemies(DSL.Caster, DSL.Units(TilesInRange(), unique: true));

    /// <summary>
    /// The damage is multiplied by the rounds the caster has started, so 20 becomes 60 in the
    /// third.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        HitWithAbility(EnemiesInRange(), DSL.Multiply(DSL.RoundsStarted(DSL.Caster), MinMaxDamage(abilityState)), DamageType.Magical)
        & DSL.Maybe(AddIce, TilesInRange(), Variable(Var.chanceOfIce, abilityState))
        & AddIce(DSL.CasterTile);

    private AbilityBehaviour AddIce(TargetsSelector tile) => DSL.AddEffect(EffectType.Ice, AbilityStateReference, tile);
}
