/*
 * Turns a kill by the owner into a spawn on a free tile of the victim or, failing that, next to
 * it.
 */
namespace KalnBattle;

/// <summary>Spawns a unit where the owner has killed an enemy.</summary>
public sealed class PossessionAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PostUnitKill) & DSL.OwnerIsActor & DSL.AreEnemies(DSL.Target, DSL.Owner) & !DSL.IsObjectOrSteppable(DSL.Target)
        & !DSL.TriggeringAbilityIs(TriggeredAbilityType.ItsGonnaBlow);

    /// <summary>
    /// A victim that covers several tiles still yields one unit, as PickRandomly takes a single
    /// tile.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        DSL.Owner, DSL.PickRandomly(DSL.FreeTilesOrAdjacentFreeTiles(DSL.Tiles(DSL.Target)), 1), Config.GetStringConstant(Const.unitId),
        SummonOptions(abilityState));
}
