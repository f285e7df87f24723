/*
 * Reacts to the owner's own pre-death event by adding a Fire effect to the tiles it occupies; a
 * death by overkill doesn't set it off.
 */
namespace KalnBattle;

/// <summary>Sets the owner's tiles on fire when it dies.</summary>
public sealed class FlamesOfMutationAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath2(triggerOnOverkill: false, triggerOnSteppable: false) & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Fire, AbilityStateReference, DSL.Tiles(DSL.Owner));
}
