namespace KalnBattle;

/// <summary>Rides the target down and takes its place, if it can be pushed away.</summary>
public sealed class NobleChargeAbility() : ADeprecatedActiveAbility(
    TargetingOptions.CustomKalnNormalAttackOptions(TargetingRule.CasterCanMove), AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var tiles = DSL.Cache(DSL.Tiles(DSL.Target));
        var units = DSL.Units(tiles, unique: true);
        return DSL.AttackWithAttackDamage(DSL.Caster, units, DmgDamage(abilityState), AbilityType) & DSL.PushUnit(DSL.Caster, units)
            & DSL.Kill(DSL.Caster, DSL.DeadUnits(tiles)) & DSL.MoveUnit(DSL.Caster, DSL.TilesForUnitAtTile(DSL.Caster, DSL.CanAddUnit(tiles)));
    }
}
