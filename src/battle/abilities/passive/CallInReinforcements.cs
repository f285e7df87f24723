namespace KalnBattle;

/// <summary>Spawns a unit at the edge of the board after each of the owner's turns. It attacks at once.</summary>
public sealed class CallInReinforcementsAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.UnitFinishedTurn) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var utility = new UtilityDefinition([new([new(UtilityType.PowerUp), new(UtilityType.TileDistance)])]);
        var tiles = DSL.SortTilesByUtilityForSummon(DSL.EdgeTiles(DSL.CanAddUnit(DSL.AllTiles())), utility, DSL.Owner);
        return DSL.Spawn(
            DSL.Caster, DSL.First(tiles, 1), Config.GetStringConstant(Const.unitId),
            SummonOptions(abilityState) with { Behaviour = DSL.PerformAIAttack(DSL.ActiveTarget) });
    }
}
