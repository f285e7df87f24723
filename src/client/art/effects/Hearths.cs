using Engine;

namespace Art;

/// <summary>Places the fires of a burning tile or unit, and lets them sway on their feet. Each is a single picture, so that it has clean edges.</summary>
internal sealed class Hearths : Behaviour
{
    private const float Sinks = 0.9f, FirstSize = 1.4f, Middle = 0.4f;

    /// <summary>The place and the size of each fire on a tile.</summary>
    private static readonly (Vector3 At, float Size)[][] _forms =
    [
        [(new(-0.1f, 0, 0), 2.2f), (new(0.9f, 0, -0.25f), 1.05f), (new(-0.85f, 0, -0.45f), 0.85f)],
        [(new(-0.5f, 0, 0.2f), 1.4f), (new(0.45f, 0, -0.1f), 1.8f), (new(-0.7f, 0, -0.6f), 0.7f)],
        [(new(0.35f, 0, 0.05f), 1.85f), (new(-0.65f, 0, -0.1f), 1.3f), (new(0.85f, 0, -0.6f), 0.75f)],
        [(new(0, 0, 0.45f), 1.3f), (new(-0.75f, 0, -0.2f), 1.45f), (new(0.7f, 0, -0.35f), 1.2f)],
    ];

    /// <summary>The form for tiles on which a chest or a unit stands, which has to be seen.</summary>
    private static readonly (Vector3 At, float Size)[] _aside = [(new(-0.8f, 0, 1.15f), 1.1f), (new(-0.7f, 0, -1.2f), 1), (new(0.1f, 0, 1.35f), 0.7f)];

    /// <summary>The form around a unit: two fires rise from behind its shoulders, the others stand beside its feet.</summary>
    private static readonly (Vector3 At, float Size)[] _aroundUnit = [(new(-1, 0.3f, 0.2f), 1.35f), (new(1, 0.35f, 0.2f), 1.5f), (new(-1.1f, 0, -0.5f), 0.85f), (new(1.2f, 0, -0.3f), 0.7f)];

    [Setting] private ParticleSystem[] _fires = [];
    [Setting] private bool _isOnUnit;
    private (Vector3 At, float Size)[] _form = _aroundUnit;
    private float _age;

    /// <summary>Tells whether something stands on the burning tile.</summary>
    internal Func<bool>? IsCovered { get; set; }

    internal static void AddTo(SceneObject root, bool isOnUnit, float life)
    {
        var hearths = root.Add<Hearths>();
        (hearths._isOnUnit, hearths._fires) = (isOnUnit, new ParticleSystem[isOnUnit ? _aroundUnit.Length : _forms[0].Length]);
        for (var i = 0; i < hearths._fires.Length; i++)
        {
            SceneObject part = new("Fire");
            part.Transform.SetParent(root.Transform, false);
            var fire = hearths._fires[i] = part.Add<ParticleSystem>();
            (fire.SharedMaterial, fire.Burst, fire.Rate, fire.Duration, fire.Speed, fire.Max, fire.Life) = (EffectPictures.Get(i == 0 ? Spot.Fire : Spot.Tongue, false), 1, default, 0.05f, default, 1, (life, life));
            // The fires behind the shoulders never cover the face.
            fire.Ahead = isOnUnit && i < 2 ? -1.5f : 0;
        }
    }

    /// <summary>Lets the fires burn until they are removed.</summary>
    internal void Stay()
    {
        foreach (var fire in _fires) (fire.Loop, fire.Life, fire.ColorOverLife) = (false, (StateSign.Stays, StateSign.Stays), null);
    }

    protected override void OnEnabled()
    {
        _age = 0;
        if (!_isOnUnit) _form = _forms[(int)MathF.Abs(MathF.Round(Transform.Position.Z / (TileArt.Row / 2)) + 2 * MathF.Round(Transform.Position.X / TileArt.Column)) % _forms.Length];
        Place();
    }

    protected override void OnFrame()
    {
        _age += Clock.Delta;
        Place();
    }

    private void Place()
    {
        // Below the mark of a strike the fire is low and beside the sign.
        var isStruck = !_isOnUnit && StruckTile.Burns(Transform.Position);
        var form = isStruck || IsCovered?.Invoke() == true ? _aside : _form;
        var fresh = MathF.Max(0, 1 - _age / Sinks);
        for (var i = 0; i < _fires.Length; i++)
        {
            var (fire, (at, size), time) = (_fires[i], form[i], _age * 6.5f + i * 2.1f + _form[0].Size * 9);
            var (lick, lean) = (0.6f * MathF.Sin(time) + 0.4f * MathF.Sin(time * 2.3f), 0.1f * MathF.Sin(time * 0.7f));
            var high = size * (isStruck ? 0.75f : 1) * (1 + (FirstSize - 1) * fresh * fresh + 0.07f * lick);
            (fire.WidthFactor, fire.Angle) = (1 - 0.1f * lick, (float.RadiansToDegrees(lean), float.RadiansToDegrees(lean)));
            (fire.Transform.LocalPosition, fire.Transform.LocalScale) = (at + new Vector3(-lean, 1, 0) * (high * Middle), new(high));
        }
    }
}
