namespace KalnBattle;

/// <summary>An attack makes the owner fly to another tile. An illusion on its old tile protects it.</summary>
public sealed class PhantasmCreateAbility : BaseTriggeredAbility
{
    private const int MaxDistance = 9;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitAbility) & DSL.OwnerIsTarget & DSL.AbilityHasAttackType(DSL.CurrentAbility, AbilityAttackType.DirectTargetAttack)
        & !DSL.IsMoving(DSL.Owner) & DSL.CanMove(DSL.Owner)
        & DSL.AmountIsZero(DSL.EntitiesWithEffects(DSL.AllTiles(), [EffectType.Phantasm]));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var oldTile = DSL.Cache(DSL.MainTileOfUnits(DSL.Owner));
        return DSL.SetCache(oldTile) & DSL.MoveUnit(DSL.Owner, DSL.PickRandomly(GetFreeTiles(), 1), new() { OverridePathfinderType = PathfinderType.Fly })
            & DSL.If(DSL.OwnerIsAlive(), DSL.AddBondEffect(EffectType.Phantasm, AbilityStateReference, DSL.Owner, oldTile, DSL.Owner));
    }

    /// <summary>The free tiles at the configured distance or, if there are none, nearer or farther ones.</summary>
    private TargetsSelector GetFreeTiles()
    {
        var range = Config.GetNumberConstant(Const.range);
        var tiles = At(range);
        for (var distance = range - 1; distance >= 1; distance--) tiles = tiles.Otherwise(At(distance));
        for (var distance = range + 1; distance <= MaxDistance; distance++) tiles = tiles.Otherwise(At(distance));
        return tiles;

        TargetsSelector At(int distance) => DSL.CanAddUnit(DSL.TilesAtDistance(DSL.Owner, DSL.Direct(distance)));
    }
}

/// <summary>Damages the owner when the illusion ends.</summary>
public sealed class PhantasmDestroyAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.EffectRemoved) & DSL.CurrentAbilityIs(EffectType.Phantasm);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.DirectDamage(DSL.Owner, DSL.Owner, Variable(Var.hp, abilityState), AbilityType);
}
