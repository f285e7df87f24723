/*
 * Adds damage to a tile effect that blocks movement, as a Vines_Damage sub-effect lasting the same
 * number of turns.
 */
namespace KalnBattle;

public sealed class VineEffect() : BlockTileMovementEffect(sourceAbility: TriggeredAbilityType.VinesTileDamage, affinity: UnitAffinity.Green)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        base.ApplyInternal(owner, target, effect);
        AddSubEffectWithSameTurns(effect, target, EffectType.Vines_Damage);
    }
}
