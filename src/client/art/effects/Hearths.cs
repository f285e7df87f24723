using Engine;

namespace Art;

/// <summary>Places the fires of a burning tile or unit, and lets them sway on their feet. Each is a single picture, so that it has clean edges.</summary>
internal sealed class Hearths : Behaviour
{
    private const float Sinks = 0.9f, FirstSize = 1.3f, Middle = 0.4f;

    /// <summary>One of the pictures of which a fire consists.</summary>
    /// <param name="At">Its place, as the player sees it: to the right and away from him.</param>
    private readonly record struct Fire(Spot Spot, Vector3 At, float Size, bool IsMirrored = false);

    /// <summary>The fires of tiles, whose outlines differ, as neighbours would look like copies otherwise. They end below the bars of the row behind.</summary>
    private static readonly Fire[][] _forms =
    [
        [new(Spot.Fire, new(-0.1f, 0, 0), 2.2f), new(Spot.Tongue, new(0.9f, 0, -0.25f), 1.05f), new(Spot.Tongue, new(-0.85f, 0, -0.45f), 0.85f)],
        [new(Spot.Fire, new(-0.5f, 0, 0.2f), 1.5f, true), new(Spot.Tongue, new(0.45f, 0, -0.1f), 1.8f), new(Spot.Tongue, new(-0.7f, 0, -0.6f), 0.7f)],
        [new(Spot.Fire, new(0.35f, 0, 0.05f), 1.95f), new(Spot.Tongue, new(-0.65f, 0, -0.1f), 1.3f, true), new(Spot.Tongue, new(0.85f, 0, -0.6f), 0.75f)],
        [new(Spot.Fire, new(0.1f, 0, 0.35f), 1.6f, true), new(Spot.Tongue, new(-0.7f, 0, -0.2f), 1.55f), new(Spot.Tongue, new(0.65f, 0, -0.4f), 1.2f, true)],
    ];

    /// <summary>The form for tiles on which a chest, a unit or the mark of a strike has to be seen: the fires rise beside it, and none burns in front.</summary>
    private static readonly Fire[] _aside = [new(Spot.Fire, new(-1.1f, 0, 0.35f), 1.45f), new(Spot.Tongue, new(1.15f, 0, 0.25f), 1.4f, true), new(Spot.Tongue, new(-0.65f, 0, 0.6f), 0.9f)];

    /// <summary>The form around a unit: a wall of flames that begins beside its feet and ends behind its back. None burns in front, where it would hide the figure.</summary>
    private static readonly Fire[] _aroundUnit = [new(Spot.Wall, new(-0.95f, 0, 0), 2.4f), new(Spot.Wall, new(0.95f, 0, 0), 2.4f, true)];

    [Setting] private ParticleSystem[] _fires = [];
    [Setting] private bool _isOnUnit;
    private Fire[] _form = _aroundUnit;
    private Fire[]? _shown;
    private float _age, _phase, _wide = 1;

    /// <summary>Tells whether something stands on the burning tile.</summary>
    internal Func<bool>? IsCovered { get; set; }

    internal static void AddTo(SceneObject root, bool isOnUnit, float life)
    {
        var hearths = root.Add<Hearths>();
        (hearths._isOnUnit, hearths._fires) = (isOnUnit, new ParticleSystem[(isOnUnit ? _aroundUnit : _aside).Length]);
        for (var i = 0; i < hearths._fires.Length; i++)
        {
            SceneObject part = new("Fire");
            part.Transform.SetParent(root.Transform, false);
            var fire = hearths._fires[i] = part.Add<ParticleSystem>();
            (fire.Burst, fire.Rate, fire.Duration, fire.Speed, fire.Max, fire.Life) = (1, default, 0.05f, default, 1, (life, life));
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
        // Every tile gets another form than the six around it.
        var (column, half) = ((int)MathF.Round(Transform.Position.X / TileArt.Column), (int)MathF.Round(Transform.Position.Z / (TileArt.Row / 2)));
        var draw = (((half - column) >> 1) + 2 * column) & 3;
        Transform.Find("Ground/Body")?.SceneObject.Get<MeshFilter>()?.SharedMesh = ScorchArt.Of(theme, tileId, style, variation, draw);
        (_form, _phase) = (_forms[draw], draw * 1.7f + column);
        // A trench burns between its walls.
        _wide = tileId == "Trench" ? 0.68f : 1;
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
        if (_shown != form)
        {
            _shown = form;
            for (var i = 0; i < _fires.Length; i++)
            {
                _fires[i].SharedMaterial = EffectPictures.Get(form[i].Spot, false);
                // The fires of a unit never cover it.
                _fires[i].Ahead = _isOnUnit ? -1.5f : 0;
            }
        }
        var fresh = MathF.Max(0, 1 - _age / Sinks);
        var turn = _isOnUnit || Camera.Main is not { } camera ? Quaternion.Identity : Quaternion.Inverse(Transform.Rotation) * Turn.About(Vector3.UnitY, MathF.Round(camera.Transform.Angles.Y / 90) * 90);
        // The wind blows to the right, as in the flags, and comes in slow gusts.
        var wind = -0.07f - 0.07f * MathF.Sin(_age * 0.9f + _phase);
        for (var i = 0; i < _fires.Length; i++)
        {
            var (fire, (_, at, size, isMirrored), time) = (_fires[i], form[i], _age * 5 + i * 2.1f + _phase);
            at *= new Vector3(_wide, 1, _wide);
            var (lick, lean) = (0.6f * MathF.Sin(time) + 0.4f * MathF.Sin(time * 2.3f), wind + 0.06f * MathF.Sin(time * 0.7f));
            var high = size * (isStruck ? 0.75f : 1) * (1 + (FirstSize - 1) * fresh * fresh + 0.08f * lick);
            (fire.WidthFactor, fire.Angle) = ((isMirrored ? -1 : 1) * (1 - 0.1f * lick), (float.RadiansToDegrees(lean), float.RadiansToDegrees(lean)));
            (fire.Transform.LocalPosition, fire.Transform.LocalScale) = (Vector3.Transform(at + new Vector3(-lean, 1, 0) * (high * Middle), turn), new(high));
        }
    }
}
