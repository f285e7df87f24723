using Engine;

namespace KalnClient;

/// <summary>Turns an idle unit a little towards the player when it is seen from the side, because units are recognised by their faces, and a gun when its barrel points to him, because it is recognised by its barrel.</summary>
[FrameOrder(90)]
public sealed class FacesViewer : Behaviour
{
    private const float Most = 48, Aside = 42, PerSecond = 7;

    private static readonly HashSet<int> _idle = [.. UnitAnimationConstants.IdleAnimationStates.Select(Animator.Hash)];
    private float _turned;

    /// <summary>The transform whose rotation is the unit's direction.</summary>
    public Transform Facing { get; set; } = null!;
    public Animator? Animator { get; set; }
    public bool IsGun { get; set; }

    protected override void OnLateFrame()
    {
        var wanted = 0f;
        if ((BattleShape.IsWide || IsGun) && Animator is { InTransition: false } animator && _idle.Contains(animator.Current.Hash))
        {
            var ahead = Facing.Forward;
            wanted = BattleShape.IsWide ? Most * ahead.Z * BattleShape.Side : Aside * ahead.Z;
        }
        if (wanted == _turned) return;
        var way = wanted - _turned;
        _turned = MathF.Abs(way) < 0.1f ? wanted : _turned + way * MathF.Min(1, PerSecond * Clock.Delta);
        Transform.LocalRotation = Turn.About(Vector3.UnitY, _turned);
    }
}
