/*
 * Builds up the owner's damage from the active abilities of friendly heroes, and can bring the
 * owner back from death. The revive depends on FinalJustice, whose attack before death must be
 * what causes the kill. The init abilities at the end give the owner its effects, among them
 * FuelledByFury_CanRevive, which the revive trigger requires.
 */
namespace KalnBattle;

/// <summary>Raises the owner's damage whenever a friendly hero uses an active ability.</summary>
public sealed class FuelledByFury_ExtraDamageAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitPostAbility) & DSL.AreFriends(DSL.Owner, DSL.Caster) & DSL.IsHero(DSL.Caster)
        & !DSL.HasTrait(DSL.Caster, UnitTrait.MachineOfWar) & DSL.IsActiveAbilityCountedAsUsed();

    /// <summary>
    /// The first use adds the effect; later ones raise its level by one.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffectOrIncreaseLevel(EffectType.FuelledByFury_ExtraDamage, AbilityStateReference, DSL.Owner, DSL.Owner, DSL.One);
}

/// <summary>Revives the owner when its last attack has killed.</summary>
public sealed class FuelledByFury_ReviveAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    /// <summary>
    /// The owner is the killer in this event, not the victim, and may be dying itself, so it isn't
    /// required to be alive.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PendingDeathAdded, ownerNeedsToBeAlive: false)
        & DSL.HasEffect(DSL.Owner, EffectType.FuelledByFury_CanRevive, onlyActive: true) & DSL.OwnerIsCaster
        & DSL.TriggeringAbilityIs(TriggeredAbilityType.FinalJustice);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Revive(DSL.Owner, DSL.Owner, Variable(Var.hp, abilityState), HealType.NonMechanical, AbilityType);
}

public sealed class FuelledByFury_CanReviveInitAbility() : OwnerEffect(EffectType.FuelledByFury_CanRevive);
public sealed class FuelledByFury_BlockOverkillInitAbility() : OwnerEffect(EffectType.FuelledByFury_BlockOverkill);
