/*
 * Combines two hits of different strength with a fire on the target tile. Two public methods each
 * pair a selector with its damage, and CreateBehaviour takes both pairs apart to build the
 * behaviour.
 */
namespace KalnBattle;

/// <summary>Hits the unit on a tile, hits the units around it with less damage, and sets the tile on fire.</summary>
public sealed class FireBreathAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.True, TargetingRule.TargetIsTile | TargetingRule.TargetTileHasEnemyUnit),
    AbilityAttackType.DirectTargetAttack)
{
    public (ITargetsSelector Targets, IAmountFormula Damage) TargetAndDamage(AbilityState abilityState) =>
        (DSL.Units(DSL.Target, unique: true), DmgDamage(abilityState));

    /// <summary>
    /// The caster may stand next to the target, so its tile is taken out. Nothing else is filtered
    /// here: tiles with friends stay in the selection.
    /// </summary>
    public (ITargetsSelector Targets, IAmountFormula Damage) AdjacentTargetsAndDamage(AbilityState abilityState) =>
        (DSL.AdjacentTiles(DSL.Target) - DSL.CasterTile, Variable(Var.dmgToAdjacent, abilityState));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var (target, damage) = TargetAndDamage(abilityState);
        var (around, lesserDamage) = AdjacentTargetsAndDamage(abilityState);
        return Hit(target, damage) & Hit(around, lesserDamage) & DSL.AddEffect(EffectType.Fire, AbilityStateReference, DSL.Target);
    }
}
