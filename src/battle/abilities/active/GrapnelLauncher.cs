namespace KalnBattle;

/// <summary>Pulls the target closer, hits it, and moves the caster to the tile that the target has left.</summary>
public sealed class GrapnelLauncherAbility() : AActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.TargetIsInRange),
    AbilityAttackType.DirectTargetAttack)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var place = DSL.Get([.. entities.Target.GetTiles(State)]);
        var isDead = DSL.IsDead(DSL.Target);
        Execute(
            DSL.PullUnitOneTile(DSL.Caster, DSL.Units(place, unique: true), Config.GetNumberConstant(Const.knockbackRange))
            + DSL.If(!isDead, Strike(DSL.Target, MinMaxDamage(abilityState)))
            + DSL.If(
                isDead & DSL.AreEqual(DSL.Tiles(DSL.Target), place),
                DSL.KillDeadUnits(DSL.Owner, DSL.Target) + DSL.If(isDead, DSL.RemoveUnitFromItsTiles(DSL.Target, removeTileFromUnit: true)))
            + DSL.If(DSL.IsCanAddUnit(place), FlyTo(DSL.CanAddUnit(place)), FlyTo(DSL.RandomAdjacentFreeTile(place, DSL.One))),
            entities);
    }

    // The place of a bigger unit has more tiles than the caster needs, so only some are used.
    private AbilityBehaviour FlyTo(TargetsSelector place) =>
        DSL.MoveUnit(DSL.Caster, DSL.TilesForUnitAtTile(DSL.Caster, place), new() { OverridePathfinderType = PathfinderType.Fly });
}
