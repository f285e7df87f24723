/*
 * Takes the health damage from the owner's damage event and deals it to the bonded unit as direct
 * damage.
 */
namespace KalnBattle;

/// <summary>The bonded unit takes the same damage as the owner.</summary>
public sealed class LifeBondEffect : ABondEffect
{
    public override KillUnitStep RemoveOnDeathStep => KillUnitStep.AfterDeathTrigger;

    /// <summary>
    /// The owner need not be alive, so a blow that kills it is still passed on.
    /// </summary>
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.DamageTaken, ownerNeedsToBeAlive: false) & DSL.OwnerIsTarget;

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.DirectDamage(DSL.Caster, BondedEntitySelector(effect), DSL.HealthDamageFromEvent(), TriggeredAbilityType.LifeBondAbility);
}
