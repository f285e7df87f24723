namespace KalnBattle;

/// <summary>The target can't move while it stands next to the bonded entity. Without a bonded entity it can't move at all until the effect ends.</summary>
public sealed class BlockUnitMovementBondEffect(UnitAffinity? affinity = null, bool hasAutomaticActivation = true)
    : ABondEffect(hasAutomaticActivation: hasAutomaticActivation, affinity: affinity)
{
    protected override int? Range => 1;
    protected override bool CanBeImmuneTo => true;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        BlockUnitMovementEffect.Block(target, effect, owner.GetCurrentOwnerEntityId());

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => BlockUnitMovementEffect.Unblock(target, effect);
}
