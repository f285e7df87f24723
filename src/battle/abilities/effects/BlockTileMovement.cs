/*
 * Registers a movement blocker on the target tile when applied and removes it on revert, with
 * exceptions by affinity and trait looked up from the battle rules for the effect's type.
 */
namespace KalnBattle;

/// <summary>Base of effects whose tiles stop units. If the owner is a unit, only its enemies are stopped.</summary>
public abstract class BlockTileMovementEffect(
    TileBlockingType tileBlockingType = TileBlockingType.Enter, AbilityOrEffect? sourceAbility = null, UnitAffinity? affinity = null)
    : BonusEffect(sourceAbility, affinity: affinity)
{
    protected override bool CanBeImmuneTo => true;

    /// <summary>
    /// A unit owner supplies its player's id; any other owner gives NO_ENTITY, which ties the
    /// blocker to no player. The effect's id is the key that revert needs to find this entry.
    /// </summary>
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
