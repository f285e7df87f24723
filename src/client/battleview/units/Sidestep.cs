using Art;
using Engine;

namespace KalnClient;

/// <summary>Lets a unit's figure step aside while two units pass each other, and back. The unit keeps its place.</summary>
internal sealed class Sidestep : Behaviour
{
    /// <summary>The seconds after which a figure has done most of its step.</summary>
    private const float Eased = 0.06f;

    private Vector3 _way, _aim;

    public UnitRig[] Figures { get; set; } = [];

    /// <summary>Call it in each frame in which the figure has to be aside.</summary>
    public void Step(Vector3 way) => _aim = way;

    protected override void OnFrame()
    {
        if (_way == default && _aim == default) return;
        _way = Vector3.Lerp(_way, _aim, 1 - MathF.Exp(-Clock.Delta / Eased));
        if (_aim == default && _way.LengthSquared() < 1e-4f) _way = default;
        _aim = default;
        foreach (var figure in Figures) figure.Stepped = _way;
    }
}
