namespace KalnBattle;

/// <summary>Tiles under it stop others. One that a unit spreads stops only its enemies.</summary>
public abstract class BlockTileMovementEffect(
    TileBlockingType tileBlockingType = TileBlockingType.Enter, AbilityOrEffect? sourceAbility = null, UnitAffinity? affinity = null)
    : BonusEffect(sourceAbility, affinity: affinity)
{
    protected override bool CanBeImmuneTo => true;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<TileMovementComponent>().Blockers.Add(effect.Id, new()
        {
            PlayerId = owner.IsUnit() ? owner.GetCurrentOwnerEntityId() : EntityId.NO_ENTITY,
            EffectId = effect.Id,
            Type = tileBlockingType,
            ExceptAffinity = StaticBattleRules.Effect.ExceptAffinity(EffectType),
            ExceptTraits = StaticBattleRules.Effect.NotBlockingMovementOfTraits(EffectType),
        });

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<TileMovementComponent>().Blockers.Remove(effect.Id);
}
