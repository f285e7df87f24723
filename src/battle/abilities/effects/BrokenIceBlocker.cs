namespace KalnBattle;

/// <summary>The ice is gone, and with it whatever else lay on the tile.</summary>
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
