using Art;
using Engine;

namespace KalnClient;

/// <summary>Throws a struck unit's figure back, presses it together and lets it come back. The unit keeps its place; one that falls stays where it was thrown.</summary>
internal sealed class Recoil : Behaviour
{
    private const float Thrown = 0.05f, Returns = 0.15f, Lasts = 0.45f, Far = 0.75f, Pressed = 0.2f;

    /// <summary>The part of the way that is left up the screen, where the number over the unit would cover its face.</summary>
    private const float Up = 0.45f;
    private static readonly int _death = Animator.Hash("Death");

    private Vector3 _way;
    private float _age = Lasts;

    /// <summary>How far the figure is off its place now, in the world.</summary>
    public Vector3 Away { get; private set; }

    public Animator? Animator { get; set; }
    public UnitRig[] Figures { get; set; } = [];

    /// <param name="force">1 for an ordinary hit.</param>
    public void Throw(Vector3 way, float force)
    {
        var blow = Vector3.Normalize(way with { Y = 0 });
        (_way, _age) = (blow * Far * force, 0);
        var up = Vector3.Transform(Vector3.UnitZ, BattleShape.ToPlayer);
        _way -= up * (MathF.Max(0, Vector3.Dot(_way, up)) * (1 - Up));
        foreach (var figure in Figures) figure.Blow = blow;
    }

    protected override void OnFrame()
    {
        if (_age >= Lasts || _age >= Returns && Animator?.Current.Hash == _death) return;
        _age += Clock.Delta;
        var back = Math.Clamp((_age - Returns) / (Lasts - Returns), 0, 1);
        var share = MathF.Min(1, _age / Thrown) * (1 - back * back * (3 - 2 * back));
        Away = _way * share;
        foreach (var figure in Figures) figure.Thrown = (Away, Pressed * share);
    }
}
