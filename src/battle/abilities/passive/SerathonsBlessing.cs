/*
 * When the owner repairs a unit, its vengeance level passes to that unit.
 */
namespace KalnBattle;

/// <summary>Moves the owner's vengeance to the unit that it repairs.</summary>
public sealed class SerathonsBlessingAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Self-repair is left out: the level would go to the owner itself, and the removal would then
    /// wipe it out.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitRepaired) & DSL.OwnerIsCaster & DSL.HasEffect(DSL.Owner, EffectType.MachineVengeance) & !DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var level = DSL.EffectLevel(DSL.EffectFromOwner(DSL.Owner, EffectType.MachineVengeance));
        return DSL.AddEffectOrIncreaseLevel(EffectType.MachineVengeance, AbilityStateReference, DSL.Owner, DSL.Target, level)
            & DSL.RemoveEffect(DSL.Owner, EffectType.MachineVengeance);
    }
}
