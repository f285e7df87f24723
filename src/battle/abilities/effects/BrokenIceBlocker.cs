namespace KalnBattle;

/// <summary>The ice on the tile is broken. The tile can't be entered, and loses its other tile effects.</summary>
public sealed class BrokenIceBlockerEffect : BaseEffect
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        target.GetComponent<TileMovementComponent>().WalkableType = WalkableType.Blocking;
        ExecuteBehaviour(DSL.RemoveEffect(DSL.Entity(target), replaceableEffectType: ReplaceableEffectType.TileEffect), default);
    }

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        target.GetComponent<TileMovementComponent>().WalkableType = WalkableType.Walkable;
}
