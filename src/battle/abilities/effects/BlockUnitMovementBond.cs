namespace KalnBattle;

/// <summary>Keeps units where they are while they stand next to the bonded one; without one, as long as it lasts.</summary>
public sealed class BlockUnitMovementBondEffect(UnitAffinity? affinity = null, bool hasAutomaticActivation = true)
    : ABondEffect(hasAutomaticActivation: hasAutomaticActivation, affinity: affinity)
{
    protected override int? Range => 1;
    protected override bool CanBeImmuneTo => true;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        BlockUnitMovementEffect.Block(target, effect, owner.GetCurrentOwnerEntityId());

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => BlockUnitMovementEffect.Unblock(target, effect);
}
