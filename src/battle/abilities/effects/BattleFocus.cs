/*
 * Reacts to direct-target attacks that involve the owner by moving it one tile, provided it is
 * able to move and not already moving.
 */
namespace KalnBattle;

/// <summary>After each attack by or on the owner, moves it to a safer adjacent tile.</summary>
public sealed class BattleFocusEffect() : BaseEffect(TriggeredAbilityType.BattleFocus)
{
    protected override AbilityTrigger ReactsWhen =>
        DSL.On(EventTriggerType.UnitAbility) & DSL.AbilityHasAttackType(DSL.CurrentAbility, AbilityAttackType.DirectTargetAttack) &
        (DSL.OwnerIsTarget | DSL.OwnerIsCaster) & !DSL.IsMoving(DSL.Owner) & DSL.CanMove(DSL.Owner);

    /// <summary>
    /// The owner must still be alive when the behaviour runs. Equally safe free tiles are settled
    /// by a random pick, and SetMoved is false so the step isn't recorded as its move.
    /// </summary>
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) => DSL.If(
        DSL.IsAlive(DSL.Owner),
        DSL.MoveUnit(
            DSL.Owner, DSL.PickRandomly(DSL.SafestTiles(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Owner)), DSL.Owner), 1), new() { SetMoved = DSL.False }));
}
