/*
 * The trigger filters deaths down to the owner's own kills, and the behaviour turns the victim's
 * place into a spawn tile.
 */
namespace KalnBattle;

/// <summary>Spawns a unit when the owner kills an enemy that is not mechanical.</summary>
public sealed class BarbedOvipositorAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitDeath) & DSL.OwnerIsActor & DSL.AreEnemies(DSL.Owner, DSL.Target) & !DSL.IsObjectOrSteppable(DSL.Target)
        & !DSL.HasTrait(DSL.Target, UnitTrait.Mechanical) & !DSL.TriggeringAbilityIs(TriggeredAbilityType.ItsGonnaBlow);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // A tile of the victim is preferred; one next to it is used only if none of them can take
        // a unit.
        var place = DSL.PickRandomly(DSL.CanAddUnit(DSL.Tiles(DSL.Target)), 1).Otherwise(DSL.RandomAdjacentFreeTile(DSL.Tiles(DSL.Target), DSL.One));
        return DSL.Spawn(DSL.Owner, place, Config.GetStringConstant(Const.unitId), SummonOptions(abilityState));
    }
}
