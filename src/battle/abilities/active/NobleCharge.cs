/*
 * Strikes, pushes and finally moves the caster, with the steps chained so that each works on the
 * board the previous one left.
 */
namespace KalnBattle;

/// <summary>Charges the target and, if it can be pushed away, takes its place.</summary>
public sealed class NobleChargeAbility() : ADeprecatedActiveAbility(
    TargetingOptions.CustomKalnNormalAttackOptions(TargetingRule.CasterCanMove), AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // Cached because the push moves the target: the kill and the move need the tiles it stood
        // on before. CanAddUnit leaves no destination if they are still occupied.
        var tiles = DSL.Cache(DSL.Tiles(DSL.Target));
        var units = DSL.Units(tiles, unique: true);
        return DSL.AttackWithAttackDamage(DSL.Caster, units, DmgDamage(abilityState), AbilityType) & DSL.PushUnit(DSL.Caster, units)
            & DSL.Kill(DSL.Caster, DSL.DeadUnits(tiles)) & DSL.MoveUnit(DSL.Caster, DSL.TilesForUnitAtTile(DSL.Caster, DSL.CanAddUnit(tiles)));
    }
}
