using Art;
using Engine;

namespace KalnClient;

/// <summary>Lets a unit's figure step aside while two units pass each other, and back to where it stands. The unit keeps its place.</summary>
internal sealed class Sidestep : Behaviour
{
    /// <summary>The seconds after which a figure has done most of its step.</summary>
    private const float Eased = 0.06f;

    private Vector3 _way;
    private Vector3? _aim;

    public UnitRig[] Figures { get; set; } = [];

    /// <summary>The bars below the figure. They go with it to where it stands, but don't make way for others.</summary>
    public KalnUnitHud? Bars { get; set; }

    /// <summary>Where the figure stands while nobody passes, from the middle of its place.</summary>
    public Vector3 Stand { get; set; }

    /// <summary>Call it in each frame in which the figure has to be aside.</summary>
    public void Step(Vector3 way) => _aim = way;

    protected override void OnFrame()
    {
        var aim = _aim ?? Stand;
        _aim = null;
        if (Bars != null) Bars.Aside = Approach(Bars.Aside, Stand);
        if (_way == aim) return;
        _way = Approach(_way, aim);
        foreach (var figure in Figures) figure.Stepped = _way;
    }

    private static Vector3 Approach(Vector3 way, Vector3 aim) =>
        Vector3.DistanceSquared(way, aim) < 1e-4f ? aim : Vector3.Lerp(way, aim, 1 - MathF.Exp(-Clock.Delta / Eased));
}
