
namespace KalnBattle;

/// <summary>After taking damage, the owner moves to the adjacent free tile farthest from the attacker.</summary>
public sealed class FearOfDeathEffect : BaseEffect
{
    public override int Priority => -1000;

    protected override AbilityTrigger ReactsWhen =>
        DSL.On(EventTriggerType.PostDamageTaken) & DSL.OwnerIsAlive() & DSL.OwnerIsTarget & DSL.CanMove(DSL.Owner);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.MoveUnit(DSL.Owner, DSL.Last(DSL.SortByDistance(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Owner)), DSL.CasterTile), 1));
}
