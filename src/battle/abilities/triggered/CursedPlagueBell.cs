/*
 * Adds an extra-move effect for one turn to the units that GetTargetsSelector finds, when a turn
 * starts and it is the owner's.
 */
namespace KalnBattle;

/// <summary>At the start of its turn, friends of Chaos in the reach of its contagion move further.</summary>
public sealed class CursedPlagueBellMovementAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Works from the inside out: living friends in range, then those with Chaos, then without the
    /// Stationary ones. The flag isDangerZone affects only the range.
    /// </summary>
    public static TargetsSelector GetTargetsSelector(DSLFactory dsl, bool isDangerZone) => dsl.UnitsWithoutTrait(
        dsl.UnitsWithTrait(
            dsl.SurroundingFriends(
                dsl.Owner, dsl.ContagionsOfOshpelRange(dsl.Owner, UnitSelectionType.Any, isDangerZone), unique: true, UnitSelectionType.OnlyAlive),
            UnitTrait.Chaos, UnitSelectionType.OnlyAlive),
        UnitTrait.Stationary, UnitSelectionType.OnlyAlive);

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Other) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.CursedPlagueBell_ExtraMove, AbilityStateReference, GetTargetsSelector(DSL, isDangerZone: false), turns: 1);
}
