using Engine;

namespace Art;

/// <summary>Places the fires of a burning tile or unit, and lets them sway on their feet. Each is a single picture, so that it has clean edges.</summary>
internal sealed class Hearths : Behaviour
{
    private const float Sinks = 0.9f, FirstSize = 1.4f, Middle = 0.4f;

    /// <summary>The place and the size of each fire on a tile, as the player sees it: to the right and away from him. They cover all of it evenly, and are lower in front.</summary>
    private static readonly (Vector3 At, float Size)[][] _forms =
    [
        [(new(0.1f, 0, 0.85f), 1.5f), (new(-0.95f, 0, 0.2f), 1.35f), (new(0.95f, 0, 0.1f), 1.3f), (new(-0.05f, 0, -0.1f), 1.5f), (new(-0.55f, 0, -0.8f), 1.1f), (new(0.5f, 0, -0.85f), 1.15f)],
        [(new(-0.5f, 0, 0.8f), 1.35f), (new(0.5f, 0, 0.75f), 1.5f), (new(-0.95f, 0, -0.1f), 1.25f), (new(0.1f, 0, 0), 1.4f), (new(1, 0, -0.2f), 1.2f), (new(0, 0, -0.9f), 1.25f)],
    ];

    /// <summary>The form for tiles on which a chest or a unit stands, which has to be seen: high fires behind it, others at its sides, and low ones before it.</summary>
    private static readonly (Vector3 At, float Size)[] _aside =
        [(new(-0.95f, 0, 0.85f), 1.3f), (new(0.95f, 0, 0.85f), 1.3f), (new(-1.3f, 0, 0.05f), 0.9f), (new(1.3f, 0, 0.05f), 0.9f), (new(-1.05f, 0, -0.7f), 0.65f), (new(1.05f, 0, -0.7f), 0.65f)];

    /// <summary>The form around a unit: two fires rise from behind its shoulders, the others stand beside its feet.</summary>
    private static readonly (Vector3 At, float Size)[] _aroundUnit = [(new(-1, 0.3f, 0.2f), 1.35f), (new(1, 0.35f, 0.2f), 1.5f), (new(-1.1f, 0, -0.5f), 0.85f), (new(1.2f, 0, -0.3f), 0.7f)];

    [Setting] private ParticleSystem[] _fires = [];
    [Setting] private bool _isOnUnit;
    private (Vector3 At, float Size)[] _form = _aroundUnit;
    private float _age, _phase, _wide = 1;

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
            (fire.SharedMaterial, fire.Burst, fire.Rate, fire.Duration, fire.Speed, fire.Max, fire.Life) = (EffectPictures.Get(!isOnUnit ? Spot.Blaze : i == 0 ? Spot.Fire : Spot.Tongue, false), 1, default, 0.05f, default, 1, (life, life));
            // The fires behind the shoulders never cover the face.
            fire.Ahead = isOnUnit && i < 2 ? -1.5f : 0;
        }
    }

    /// <summary>Lets the fires burn until they are removed.</summary>
    internal void Stay()
    {
        foreach (var fire in _fires) (fire.Loop, fire.Life, fire.ColorOverLife) = (false, (StateSign.Stays, StateSign.Stays), null);
    }

    /// <summary>Shows what burns: the ground of this tile. Neighbours burn differently.</summary>
    internal void LieOn(string theme, string tileId, int style, int variation)
    {
        Transform.Find("Ground/Body")?.SceneObject.Get<MeshFilter>()?.SharedMesh = ScorchArt.Of(theme, tileId, style, variation);
        var draw = (int)MathF.Abs(MathF.Round(Transform.Position.X / TileArt.Column) * 5 + MathF.Round(Transform.Position.Z / (TileArt.Row / 2)) * 3) % 7;
        (_form, _phase) = (_forms[draw % 2], draw * 1.7f);
        // A trench burns between its walls. A negative width mirrors the fires.
        _wide = (tileId == "Trench" ? 0.68f : 1) * (draw > 3 ? -1 : 1);
    }

    protected override void OnEnabled()
    {
        _age = 0;
        if (!_isOnUnit && _form == _aroundUnit) _form = _forms[0];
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
        var turn = _isOnUnit || Camera.Main is not { } camera ? Quaternion.Identity : Quaternion.Inverse(Transform.Rotation) * Turn.About(Vector3.UnitY, MathF.Round(camera.Transform.Angles.Y / 90) * 90);
        for (var i = 0; i < _fires.Length; i++)
        {
            var (fire, (at, size), time) = (_fires[i], form[i], _age * 6.5f + i * 2.1f + _phase);
            at = at with { X = at.X * _wide, Z = at.Z * MathF.Abs(_wide) };
            var (lick, lean) = (0.6f * MathF.Sin(time) + 0.4f * MathF.Sin(time * 2.3f), 0.1f * MathF.Sin(time * 0.7f));
            var high = size * (isStruck ? 0.75f : 1) * (1 + (FirstSize - 1) * fresh * fresh + (_isOnUnit ? 0.07f : 0.13f) * lick);
            (fire.WidthFactor, fire.Angle) = ((_isOnUnit ? 1 : 1.15f) - 0.1f * lick, (float.RadiansToDegrees(lean), float.RadiansToDegrees(lean)));
            (fire.Transform.LocalPosition, fire.Transform.LocalScale) = (Vector3.Transform(at + new Vector3(-lean, 1, 0) * (high * Middle), turn), new(high));
        }
    }
}
