using KalnBattle;

namespace KalnClient;

/// <summary>A target of an ability's animation.</summary>
public abstract class AHitTarget
{
    /// <summary>The position in the world; null without a view.</summary>
    public abstract Vector3? GetPosition();
}

public sealed class TileHitTarget(TileView? tileView) : AHitTarget
{
    public TileView? TileView { get; } = tileView;
    public override Vector3? GetPosition() => TileView?.Position;
}

/// <param name="damageMessage">The message that is played with the hit.</param>
public sealed class UnitHitTarget(GroupMessage damageMessage, UnitView? unitView) : AHitTarget
{
    private readonly UnitView? _unitView = unitView;

    public GroupMessage DamageMessage { get; } = damageMessage;
    public override Vector3? GetPosition() => _unitView?.Position;
}
