using Engine;

namespace KalnClient;

/// <summary>
/// A ribbon along the path of an object, such as the trail of a blade. It keeps the width and the rotation that the object had at each point, while a <see cref="TrailRenderer"/> turns to the camera.
/// </summary>
public sealed class Trail : Behaviour
{
    public struct Point
    {
        /// <summary>The game's time in seconds.</summary>
        public float timeCreated;
        public Vector3 position;
        public Quaternion rotation;

        public readonly float timeAlive => Clock.Now - timeCreated;
        public void update(Transform transform) => (position, rotation, timeCreated) = (transform.Position, transform.Rotation, Clock.Now);
    }

    private const int Capacity = 100, Growth = 50;
    private static readonly int _tintColor = Shader.Id("_TintColor"), _plain = Shader.Id("_Color");

    public Material? material;

    /// <summary>Whether the trail grows at present.</summary>
    public bool emit = true;

    /// <summary>In seconds. With a duration of 0 the trail never ends.</summary>
    public float emitStartDelay, emitDuration = 3, lifeTime = 1;
    public bool showInUI;

    /// <summary>The colours from the newest point to the oldest.</summary>
    public List<Color> colors = [default];
    public List<float> widths = [0];

    /// <summary>A new point is added when the path has turned by this angle in degrees, or has become this long.</summary>
    public float maxAngle = 2, minVertexDistance = 0.1f, maxVertexDistance = 1;

    /// <summary>With more points than this, new ones are added more rarely.</summary>
    public int optimizeCount = 30;
    public float optimizeAngleInterval = 0.1f, optimizeDistanceInterval = 0.05f;

    /// <summary>The points, beginning with the newest, which follows the object.</summary>
    private Point[] _points = new Point[Capacity];
    private int _pointCnt, _tint;
    private float _timeSinceStart, _lifeTimeRatio, _fadeOutRatio;
    private bool _emittingDone;
    private Material? _instanceMaterial;
    private SceneObject? _trailObj;
    private Mesh? _mesh;
    private Vector3[] _corners = [];
    private Vector4[] _uv = [];
    private Color[] _colors = [];

    public int Points => _pointCnt;

    public void insertPoint()
    {
        if (_pointCnt == _points.Length) Array.Resize(ref _points, _points.Length + Growth);
        Array.Copy(_points, 0, _points, 1, _pointCnt++);
        _points[0].update(Transform);
    }

    protected override void OnStarted()
    {
        _trailObj = new("Trail", typeof(MeshFilter), typeof(MeshRenderer));
        if (showInUI) _trailObj.Layer = Math.Max(0, Layers.Index("UI"));
        _trailObj.Get<MeshFilter>()!.SharedMesh = _mesh = new() { Name = "Trail" };
        _instanceMaterial = material == null ? null : Clone(material);
        _trailObj.Get<MeshRenderer>()!.SharedMaterial = _instanceMaterial;
        _tint = _instanceMaterial?.Has(_tintColor) == true ? _tintColor : _plain;
        _fadeOutRatio = 1 / (_instanceMaterial?.Get<Color>(_tint).A is > 0 and var alpha ? alpha : 1);
        emit = false;
    }

    protected override void OnFrame()
    {
        if (_trailObj == null) return;
        emit = emitStartDelay <= _timeSinceStart;
        _timeSinceStart += Clock.Delta;
        if (emit && emitDuration != 0)
        {
            emitDuration -= Clock.Delta;
            // A duration of 0 would mean that the trail never ends.
            if (emitDuration == 0) emitDuration = -1;
            if (emitDuration <= 0) _emittingDone = true;
        }
        emit &= !_emittingDone;
        while (_pointCnt > 0 && _points[_pointCnt - 1].timeAlive > lifeTime) _pointCnt--;
        if (_pointCnt > optimizeCount)
        {
            optimizeCount++;
            maxAngle += optimizeAngleInterval;
            maxVertexDistance += optimizeDistanceInterval;
        }
        if (emit) Follow();
        Render();
    }

    protected override void OnDestroyed()
    {
        Destroy(_trailObj);
        Destroy(_mesh);
    }

    private void Follow()
    {
        if (_pointCnt == 0) insertPoint();
        if (_pointCnt == 1) insertPoint();
        var (way, like) = (Vector3.DistanceSquared(_points[1].position, Transform.Position), MathF.Abs(Quaternion.Dot(Transform.Rotation, _points[1].rotation)));
        var angle = like > 0.999999f ? 0 : float.RadiansToDegrees(2 * MathF.Acos(MathF.Min(like, 1)));
        if (way > maxVertexDistance * maxVertexDistance || way > minVertexDistance * minVertexDistance && angle > maxAngle) insertPoint();
        else _points[0].update(Transform);
    }

    private void Render()
    {
        var renderer = _trailObj!.Get<MeshRenderer>()!;
        renderer.Enabled = _pointCnt > 1;
        if (_pointCnt < 2) return;
        _lifeTimeRatio = 1 / lifeTime;
        if (emit) Build();
        else if (_emittingDone) Fade();
    }

    private void Fade()
    {
        if (_instanceMaterial == null) return;
        var color = _instanceMaterial.Get<Color>(_tint);
        color = color.WithAlpha(color.A - _fadeOutRatio * _lifeTimeRatio * Clock.Delta);
        if (color.A > 0) _instanceMaterial.Set(_tint, color);
        else Destroy(this);
    }

    /// <summary>Builds the mesh. The arrays have room for the greatest number of points, so that no frame allocates memory. Unused vertices lie in one point.</summary>
    private void Build()
    {
        if (_corners.Length != _points.Length * 2)
        {
            (_corners, _uv, _colors) = (new Vector3[_points.Length * 2], new Vector4[_points.Length * 2], new Color[_points.Length * 2]);
            var triangles = new int[(_points.Length - 1) * 6];
            for (var j = 1; j < _points.Length; j++)
            {
                var (at, corner) = ((j - 1) * 6, j * 2);
                (triangles[at], triangles[at + 1], triangles[at + 2]) = (corner - 2, corner - 1, corner);
                (triangles[at + 3], triangles[at + 4], triangles[at + 5]) = (corner + 1, corner, corner - 1);
            }
            (_mesh!.Triangles, _mesh.Normals) = (triangles, new Vector3[_corners.Length]);
        }
        var (newest, span) = (_points[0].timeAlive, MathF.Max(_points[_pointCnt - 1].timeAlive - _points[0].timeAlive, 1e-5f));
        for (var j = 0; j < _points.Length; j++)
        {
            ref var point = ref _points[Math.Min(j, _pointCnt - 1)];
            var age = point.timeAlive;
            var half = j < _pointCnt ? Vector3.Transform(new(0, Width(age * _lifeTimeRatio) / 2, 0), point.rotation) : default;
            (_corners[2 * j], _corners[2 * j + 1]) = (point.position + half, point.position - half);
            _colors[2 * j] = _colors[2 * j + 1] = Shade(age * _lifeTimeRatio);
            var along = (age - newest) / span;
            (_uv[2 * j], _uv[2 * j + 1]) = (new(along, 0, 0, 0), new(along, 1, 0, 0));
        }
        (_mesh!.Vertices, _mesh.Uv, _mesh.Colors) = (_corners, _uv, _colors);
    }

    private Color Shade(float age) => colors.Count switch
    {
        0 => Color.Lerp(Color.White, default, Math.Clamp(age, 0, 1)),
        1 => Color.Lerp(colors[0], default, Math.Clamp(age, 0, 1)),
        _ => Between(age, colors.Count, out var share) is var i ? Color.Lerp(colors[i], colors[i + 1], share) : default,
    };

    private float Width(float age) => widths.Count switch
    {
        0 => 1,
        1 => widths[0],
        _ => Between(age, widths.Count, out var share) is var i ? widths[i] + (widths[i + 1] - widths[i]) * share : 0,
    };

    private static int Between(float age, int count, out float share)
    {
        var step = Math.Clamp(age, 0, 1) * (count - 1);
        var first = Math.Min((int)step, count - 2);
        share = step - first;
        return first;
    }
}

/// <summary>Scales the width of a trail with the size of its object.</summary>
public sealed class ScaleTrailWidth : Behaviour
{
    public TrailRenderer? _trailRenderer;
    private float _initialWidth, _initialScaleX = 1;

    /// <summary>Makes the present size the one at which the trail has its normal width.</summary>
    public void Init()
    {
        if (_trailRenderer != null) _initialScaleX = _trailRenderer.Transform.WorldScale.X;
    }

    protected override void OnStarted()
    {
        if (_trailRenderer != null) _initialWidth = _trailRenderer.Width;
    }

    protected override void OnFrame()
    {
        if (_trailRenderer != null) _trailRenderer.Width = _initialWidth * _trailRenderer.Transform.WorldScale.X / _initialScaleX;
    }
}
