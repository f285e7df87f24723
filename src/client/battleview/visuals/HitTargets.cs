using KalnBattle;

namespace KalnClient;

/// <summary>What the animation of an ability hits.</summary>
public abstract class AHitTarget
{
    /// <summary>In the world; none without a view.</summary>
    public abstract Vector3? GetPosition();
}

public sealed class TileHitTarget(TileView? tileView) : AHitTarget
{
    public TileView? TileView { get; } = tileView;
    public override Vector3? GetPosition() => TileView?.Position;
}

/// <param name="damageMessage">What is played when the visual hits.</param>
public sealed class UnitHitTarget(GroupMessage damageMessage, UnitView? unitView) : AHitTarget
{
    private readonly UnitView? _unitView = unitView;

    public GroupMessage DamageMessage { get; } = damageMessage;
    public override Vector3? GetPosition() => _unitView?.Position;
}
