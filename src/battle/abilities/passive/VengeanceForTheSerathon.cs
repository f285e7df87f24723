/*
 * Pairs a condition on the defeated unit, which is the event's target, with a behaviour that keeps
 * one growing effect on the owner.
 */
namespace KalnBattle;

/// <summary>Raises the owner's vengeance when an adjacent friendly machine is defeated.</summary>
public sealed class VengeanceForTheSerathonAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitDefeated) & DSL.AreFriends(DSL.Owner, DSL.Target)
        & DSL.IsAdjacent(DSL.Owner, DSL.Target, UnitSelectionType.OnlyTargetable) & DSL.IsMechanical(DSL.Target, UnitSelectionType.OnlyTargetable);

    /// <summary>
    /// The first defeat adds the effect and later ones raise it, by the configured effectLevel.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffectOrIncreaseLevel(EffectType.MachineVengeance, AbilityStateReference, DSL.Owner, DSL.Owner, Constant(Const.effectLevel));
}
