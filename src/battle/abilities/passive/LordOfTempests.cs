/*
 * One ability answers the owner's normal attacks and smites with ice under the target; the other
 * gives the owner an extra damage effect.
 */
namespace KalnBattle;

/// <summary>Freezes the tiles of the owner's targets.</summary>
public sealed class LordOfTempests_AddIceAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Goes with ownerNeedsToBeAlive: false in the trigger, for an owner that is already dead.
    /// </summary>
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() => DSL.OnNormalAttackOrSmite(ownerNeedsToBeAlive: false) & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Ice, AbilityStateReference, DSL.Owner, DSL.Tiles(DSL.Target));
}

public sealed class LordOfTempests_ExtraDamageAbility() : OwnerEffect(EffectType.LordOfTempests_ExtraDamage);
