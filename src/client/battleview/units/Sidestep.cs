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

    /// <summary>Where the figure stands while nobody passes, from the middle of its place.</summary>
    public Vector3 Stand { get; set; }

    /// <summary>Call it in each frame in which the figure has to be aside.</summary>
    public void Step(Vector3 way) => _aim = way;

    protected override void OnFrame()
    {
        var aim = _aim ?? Stand;
        _aim = null;
        if (_way == aim) return;
        _way = Vector3.Lerp(_way, aim, 1 - MathF.Exp(-Clock.Delta / Eased));
        if (Vector3.DistanceSquared(_way, aim) < 1e-4f) _way = aim;
        foreach (var figure in Figures) figure.Stepped = _way;
    }
}
