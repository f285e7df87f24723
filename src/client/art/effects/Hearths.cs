using Engine;

namespace Art;

/// <summary>Places the fires of a burning tile or unit, and lets them sway on their feet. Each is a single picture, so that it has clean edges.</summary>
internal sealed class Hearths : Behaviour
{
    private const float Sinks = 0.9f, FirstSize = 1.2f, Middle = 0.4f;

    /// <summary>The place, the height and the width of each fire on a tile, as the player sees it: to the right and away from him. Their feet overlap, so that they are one fire. It ends below the bars of the row behind.</summary>
    private static readonly (Vector3 At, float Size, float Wide)[][] _forms =
    [
        [(new(-0.05f, 0, 0.05f), 1.85f, 1.4f), (new(0.15f, 0, -0.45f), 1.2f, 1.5f), (new(-0.75f, 0, -0.1f), 0.95f, 1.2f), (new(0.85f, 0, -0.05f), 0.9f, 1.2f)],
        [(new(0.15f, 0, 0), 1.7f, 1.5f), (new(-0.3f, 0, -0.3f), 1.35f, 1.4f), (new(0.75f, 0, -0.2f), 1, 1.1f), (new(-0.95f, 0, 0), 0.8f, 1.2f)],
        [(new(-0.25f, 0, 0.1f), 1.65f, 1.5f), (new(0.4f, 0, -0.2f), 1.5f, 1.3f), (new(-0.75f, 0, -0.2f), 0.9f, 1.2f), (new(0, 0, -0.45f), 0.75f, 1.4f)],
    ];

    /// <summary>The form for tiles on which a chest or a unit stands, which has to be seen: the fires are behind and beside it, and only low ones are before it.</summary>
    private static readonly (Vector3 At, float Size, float Wide)[] _aside =
        [(new(-1.15f, 0, 0.2f), 1.45f, 0.9f), (new(1.15f, 0, 0.25f), 1.3f, 0.9f), (new(-1.15f, 0, -0.5f), 0.75f, 1.3f), (new(1.1f, 0, -0.55f), 0.7f, 1.3f)];

    /// <summary>The form around a unit: two fires rise from behind its shoulders, and two low ones burn before its feet.</summary>
    private static readonly (Vector3 At, float Size, float Wide)[] _aroundUnit =
        [(new(1.1f, 0.2f, 0), 1.6f, 0.9f), (new(-1.1f, 0.2f, 0.1f), 1.4f, 0.9f), (new(-0.7f, 0, -0.85f), 1, 1.3f), (new(0.75f, 0, -0.9f), 0.9f, 1.4f)];

    [Setting] private ParticleSystem[] _fires = [];
    [Setting] private bool _isOnUnit;
    private (Vector3 At, float Size, float Wide)[] _form = _aroundUnit;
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
            (fire.SharedMaterial, fire.Burst, fire.Rate, fire.Duration, fire.Speed, fire.Max, fire.Life) = (EffectPictures.Get(i switch { 0 => Spot.Fire, 1 => Spot.Tongue, _ => Spot.Blaze }, false), 1, default, 0.05f, default, 1, (life, life));
            // The fires behind the shoulders never cover the face.
            fire.Ahead = isOnUnit && i < 2 ? -1.5f : 0;
        }
        if (isOnUnit) return;
        // A few sparks rise from burning ground.
        SceneObject above = new("Sparks");
        above.Transform.SetParent(root.Transform, false);
        above.Transform.LocalPosition = new(0, 0.5f, 0);
        var sparks = above.Add<ParticleSystem>();
        (sparks.SharedMaterial, sparks.Rate, sparks.Duration, sparks.Life, sparks.Speed, sparks.Size) = (EffectPictures.Get(Spot.Orb, false), (2.5f, 2.5f), life, (0.7f, 1.2f), (0.9f, 1.4f), (0.16f, 0.26f));
        (sparks.Shape, sparks.Color, sparks.SizeOverLife) = (new() { Kind = "Disc", Radius = 0.9f }, (Color.Rgb(0xFF9A30), Color.Rgb(0xFFD860)), new((0, 0.6f), (0.3f, 1), (1, 0)));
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
        (_form, _phase) = (_forms[draw % _forms.Length], draw * 1.7f);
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
            var (fire, (at, size, wide), time) = (_fires[i], form[i], _age * 3.6f + i * 2.1f + _phase);
            at = at with { X = at.X * _wide, Z = at.Z * MathF.Abs(_wide) };
            var (lick, lean) = (0.6f * MathF.Sin(time) + 0.4f * MathF.Sin(time * 2.3f), 0.1f * MathF.Sin(time * 0.7f));
            var high = size * (isStruck ? 0.75f : 1) * (1 + (FirstSize - 1) * fresh * fresh + 0.08f * lick);
            (fire.WidthFactor, fire.Angle) = (wide * (1 - 0.08f * lick), (float.RadiansToDegrees(lean), float.RadiansToDegrees(lean)));
            (fire.Transform.LocalPosition, fire.Transform.LocalScale) = (Vector3.Transform(at + new Vector3(-lean, 1, 0) * (high * Middle), turn), new(high));
        }
    }
}
