/*
 * Keeps a blocker on the target's movement component from apply to revert, through static helpers
 * that other effects can share.
 */
namespace KalnBattle;

/// <summary>The targets can't move.</summary>
public class BlockUnitMovementEffect(AbilityOrEffect? sourceAbility = null) : BaseEffect(sourceAbility)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => Block(target, effect, EntityId.NO_ENTITY);
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => Unblock(target, effect);

    /// <summary>
    /// Keying by effect id lets Unblock remove just this effect's entry and leave blockers from
    /// other effects in place.
    /// </summary>
    internal static void Block(IEntity target, IEntity effect, EntityId playerId) =>
        target.GetComponent<MovementComponent>().Blockers.Add(effect.Id, new(playerId, effect.Id));

    internal static void Unblock(IEntity target, IEntity effect) => target.GetComponent<MovementComponent>().Blockers.Remove(effect.Id);
}
