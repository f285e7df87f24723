using Engine;

namespace Art;

/// <summary>Places the two fires of a burning tile in one of three ways, and lets them sink after their first moment, so that many burning tiles neither look the same nor outshine the units.</summary>
internal sealed class Hearths : Behaviour
{
    private const float Sinks = 0.9f, FirstSize = 1.55f;

    /// <summary>The place and the size of each fire.</summary>
    private static readonly (Vector3 At, float Size)[][] _forms =
    [
        [(new(-0.15f, 0, 0.1f), 1), (new(0.75f, 0, -0.25f), 0.5f)],
        [(new(-0.6f, 0, 0), 0.72f), (new(0.5f, 0, 0.2f), 0.8f)],
        [(new(0.35f, 0, 0.15f), 0.95f), (new(-0.65f, 0, -0.3f), 0.6f)],
    ];

    /// <summary>The form for tiles on which a chest stands, which has to be seen.</summary>
    private static readonly (Vector3 At, float Size)[] _besideChest = [(new(1.15f, 0, -0.35f), 0.55f), (new(0.95f, 0, 0.75f), 0.45f)];

    [Setting] internal Transform[] Fires = [];
    private (Vector3 At, float Size)[] _form = _forms[0];
    private float _age;

    protected override void OnEnabled()
    {
        _age = 0;
        // Neighbouring tiles are always half a row or a whole one apart, so that their forms differ.
        _form = _forms[(int)MathF.Abs(MathF.Round(Transform.Position.Z / (TileArt.Row / 2))) % _forms.Length];
        Place();
    }

    protected override void OnFrame()
    {
        if (_age >= Sinks) return;
        _age += Clock.Delta;
        Place();
    }

    internal void LeaveRoomForChest()
    {
        _form = _besideChest;
        Place();
    }

    private void Place()
    {
        var left = MathF.Max(0, 1 - _age / Sinks);
        for (var i = 0; i < Fires.Length; i++) (Fires[i].LocalPosition, Fires[i].LocalScale) = (_form[i].At, new(_form[i].Size * (1 + (FirstSize - 1) * left * left)));
    }
}
