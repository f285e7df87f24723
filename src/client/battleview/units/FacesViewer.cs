using Art;
using Engine;

namespace KalnClient;

/// <summary>
/// Turns a unit's figure to the player, who knows units by their faces and not by their backs: an idle one always shows him its face, and one that acts shows him its side. A gun is known by its barrel, so that one never points to him while it is idle. The unit itself keeps its direction.
/// </summary>
[FrameOrder(90)]
public sealed class FacesViewer : Behaviour
{
    /// <summary>The greatest angles in degrees between the figure's direction and the way to the player, and the smallest one of an idle gun.</summary>
    private const float MostIfIdle = 35, Most = 70, LeastOfGun = 42;

    /// <summary>The greatest angle of an idle figure that looks to the side for which its weapons are not spread. Turned further, it would hide behind them.</summary>
    private const float MostIfReversed = 12;

    /// <summary>How much an idle figure turns along with its unit.</summary>
    private const float Aside = 45;
    private const float PerSecond = 7;

    /// <summary>How much of the figure's angle its head turns back to the player, who then sees the face even of one that acts.</summary>
    private const float OfHead = 0.62f;

    /// <summary>From this angle on a unit looks straight away from the player. Its figure stays on the side to which it has turned.</summary>
    private const float Away = 175;

    private static readonly HashSet<int> _idle = [.. UnitAnimationConstants.IdleAnimationStates.Select(Animator.Hash)];

    /// <summary>The angles of the unit and of its figure to the way to the player, from -180 to 180 degrees.</summary>
    private float _unit = float.NaN, _figure;

    /// <summary>Whom the figure watches, and the unit's direction when it began to.</summary>
    private (Vector3 At, Vector3 Forward)? _watched;

    /// <summary>The transform whose rotation is the unit's direction.</summary>
    public Transform Facing { get; set; } = null!;
    public Animator? Animator { get; set; }
    public bool IsGun { get; set; }

    /// <summary>The bodies whose heads turn to the player.</summary>
    public UnitRig[] Rigs { get; set; } = [];

    /// <summary>Turns the figure to a place until the unit itself turns.</summary>
    public void Watch(Vector3 place) => _watched = (place, Facing.Forward);

    protected override void OnLateFrame()
    {
        var toPlayer = Vector3.Transform(-Vector3.UnitZ, BattleShape.ToPlayer);
        var unit = toPlayer.AngleTo(Facing.Forward);
        if (_watched is { } last && last.Forward != Facing.Forward) _watched = null;
        var seen = _watched is { } watched ? toPlayer.AngleTo(watched.At - Facing.Position) : unit;
        var side = MathF.Abs(seen) < Away || _figure == 0 ? seen : _figure;
        var wanted = MathF.CopySign(MathF.Min(MathF.Abs(seen), Most), side);
        if (Animator is { InTransition: false } animator && _idle.Contains(animator.Current.Hash))
        {
            // Angles are positive to the left of the screen.
            var most = Rigs is [var body, ..] && body.BestSide * side > 0 ? MostIfReversed : MostIfIdle;
            wanted = MathF.CopySign(MathF.Max(MathF.Min(most, Aside * MathF.Sin(MathF.Abs(seen) * MathF.PI / 360)), IsGun ? LeastOfGun : 0), side);
        }
        if (unit == _unit && wanted == _figure) return;
        if (float.IsNaN(_unit)) _figure = wanted;
        else
        {
            // The figure turns together with the unit, but past the player and never past its own back.
            var turned = MathF.IEEERemainder(unit - _unit, 360);
            _figure = Math.Clamp(_figure + turned, -Most, Most);
            var way = wanted - _figure;
            _figure = MathF.Abs(way) < 0.1f ? wanted : _figure + way * MathF.Min(1, PerSecond * Clock.Delta);
        }
        _unit = unit;
        Transform.LocalRotation = Turn.About(Vector3.UnitY, _figure - unit);
        foreach (var rig in Rigs) rig.Glance = -_figure * OfHead;
    }
}
