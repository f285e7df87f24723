/*
 * A psychic attack by the owner bonds the target unit, unless it has the effect already, so
 * repeated attacks don't add a second bond.
 */
namespace KalnBattle;

/// <summary>The owner's psychic attacks bond the target to the owner.</summary>
public sealed class NeuroparasiteAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The last condition leaves out an acting owner that hits itself.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & DSL.OwnerIsCaster & !DSL.HasEffect(DSL.Target, EffectType.Neuroparasite) & DSL.IsUnit(DSL.Target)
        & DSL.CurrentAttackDamageProfilesContain(DamageProfileType.Psychic) & !(DSL.OwnerIsActor & DSL.OwnerIsTarget);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddBondEffect(EffectType.Neuroparasite, AbilityStateReference, DSL.Owner, DSL.Target, DSL.Owner);
}
