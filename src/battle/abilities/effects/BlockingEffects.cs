/*
 * Restricts units by writing a block or flag to the target when an effect is applied and undoing
 * it on revert. Ability blocks go through the operation processor, while movement blocks and unit
 * flags live in the target's components. The bonded movement effect reuses the static helpers of
 * the plain one and leaves its ending to the bond base class. The shield effect works the other
 * way round: it does nothing of its own on apply and acts on revert.
 */
namespace KalnBattle;

// Effects that take options away from units.

/// <summary>Keeps units from using their abilities.</summary>
public sealed class BlockActiveAbilityEffect(bool includeNormalAttack, bool includeMachinePrimaryAbility = true, bool hasAutomaticActivation = true)
    : BaseEffect(hasAutomaticActivation: hasAutomaticActivation)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => Update(owner, target, effect, isBlocking: true);
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => Update(owner, target, effect, isBlocking: false);

    /// <summary>
    /// Both directions share this call so that the include flags given at construction stay the
    /// same for blocking and unblocking.
    /// </summary>
    private void Update(IEntity owner, IEntity target, IEntity effect, bool isBlocking) =>
        OperationProcessor.UpdateActiveAbilityBlocker(owner, target, effect, isBlocking, includeNormalAttack, includeMachinePrimaryAbility);
}

/// <summary>Keeps units where they are.</summary>
public class BlockUnitMovementEffect(AbilityOrEffect? sourceAbility = null) : BaseEffect(sourceAbility)
{
    /// <summary>
    /// NO_ENTITY means the blocker names no player, unlike the bonded variant, which passes the id
    /// of its owner's player.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => Block(target, effect, EntityId.NO_ENTITY);
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => Unblock(target, effect);

    /// <summary>
    /// The target needs a MovementComponent. The effect id is the key, so Unblock must receive the
    /// same effect that was used here.
    /// </summary>
    internal static void Block(IEntity target, IEntity effect, EntityId playerId) =>
        target.GetComponent<MovementComponent>().Blockers.Add(effect.Id, new(playerId, effect.Id));

    internal static void Unblock(IEntity target, IEntity effect) => target.GetComponent<MovementComponent>().Blockers.Remove(effect.Id);
}

/// <summary>Keeps units where they are while they stand next to the bonded one; without one, as long as it lasts.</summary>
public sealed class BlockUnitMovementBondEffect(UnitAffinity? affinity = null, bool hasAutomaticActivation = true)
    : ABondEffect(hasAutomaticActivation: hasAutomaticActivation, affinity: affinity)
{
    /// <summary>
    /// The base class checks this range when a unit's position changes and removes the effect
    /// beyond it: distance 1 keeps the block, distance 2 ends it. Without a bond component that
    /// check is skipped.
    /// </summary>
    protected override int? Range => 1;
    protected override bool CanBeImmuneTo => true;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        BlockUnitMovementEffect.Block(target, effect, owner.GetCurrentOwnerEntityId());

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => BlockUnitMovementEffect.Unblock(target, effect);
}

/// <summary>Nobody can aim at the units under it.</summary>
public class UntargetableEffect(AbilityOrEffect? sourceAbility, bool hasAutomaticActivation = true)
    : BaseEffect(sourceAbility, hasAutomaticActivation: hasAutomaticActivation)
{
    /// <summary>
    /// Passes no source ability and keeps automatic activation on.
    /// </summary>
    public UntargetableEffect() : this(null) { }

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Untargetable);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<UnitFlagsComponent>().Remove(UnitFlag.Untargetable);
}

/// <summary>Triggered abilities of the units under it rest.</summary>
public sealed class DisableTriggersEffect : BaseEffect
{
    /// <summary>
    /// Sets a flag on the target and leaves its triggered abilities in place, so clearing the flag
    /// on revert is enough to restore them.
    /// </summary>
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<UnitFlagsComponent>().Add(UnitFlag.DisableTriggers);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<UnitFlagsComponent>().Remove(UnitFlag.DisableTriggers);
}

/// <summary>Takes a shield away when its time is over, and goes with it when it breaks before.</summary>
public sealed class RemoveShieldEffect : BaseEffect
{
    /// <summary>
    /// The work happens on revert because the shield has to last as long as the effect does.
    /// </summary>
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => OperationProcessor.DestroyShield(target, null);

    /// <summary>
    /// Ends the effect only when the owner's own shield reaches zero: a drop from 30 to 20 keeps
    /// it, a drop to 0 ends it. The owner needn't be alive, so a shield change on a dead unit can
    /// still end it.
    /// </summary>
    protected override AbilityTrigger EndsWhen =>
        DSL.On(EventTriggerType.ShieldChanged, ownerNeedsToBeAlive: false) & DSL.OwnerIsActor
        & DSL.IsUnitWithStatAmount(DSL.Owner, StatType.Shield, StatPart.Current, DSL.Zero);
}
