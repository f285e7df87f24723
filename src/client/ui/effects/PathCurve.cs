/*
 * Builds a curved ribbon as a mesh. BuildCurve turns two world positions into start, end and
 * control point in local space; BuildNodes samples the curve between them, and BuildMesh lays a
 * pair of vertices at each sample and gives the mesh to the filter that Create attached. After a
 * change of width BuildMesh is enough, but a new resolution needs BuildNodes first, since both
 * loops rely on it.
 */
using Engine;

namespace KalnClient;

/// <summary>Builds a mesh vertex by vertex.</summary>
public sealed class MeshBuilder
{
    private readonly List<int> _indices = [];

    public List<Vector3> Vertices { get; } = [];
    public List<Vector3> Normals { get; } = [];
    public List<Vector2> UVs { get; } = [];

    public void AddTriangle(int index0, int index1, int index2) => _indices.AddRange([index0, index1, index2]);

    /// <summary>Normals and colours are only used when every vertex has them.</summary>
    public Mesh CreateMesh() => new()
    {
        Vertices = [.. Vertices], Normals = Normals.Count == Vertices.Count ? [.. Normals] : [],
        Uv = UVs.Count == Vertices.Count ? [.. UVs.Select(uv => new Vector4(uv.X, uv.Y, 0, 0))] : [], Triangles = [.. _indices],
    };
}

/// <summary>A flat ribbon from one point to another, curved sideways and upwards.</summary>
public sealed class PathCurve : Behaviour
{
    private const float UpToDown = 1e-5f, Repeats = 5;

    public float width = 5;
    /// <summary>
    /// The number of segments: 10 gives 11 samples, 22 vertices and 20 triangles.
    /// </summary>
    public int resolution = 10;
    private MeshFilter _meshFilter = null!;
    private Vector3 _source, _target, _center;
    private Vector3[] _curvePoints = [], _tangents = [];

    public static PathCurve Create(EngineObject parent, Material material)
    {
        SceneObject place = new("Path");
        // The parent must be a component or a scene object; anything else fails at the cast.
        place.Transform.SetParent(parent is Component it ? it.Transform : ((SceneObject)parent).Transform, false);
        var path = place.Add<PathCurve>();
        path._meshFilter = place.Add<MeshFilter>();
        place.Add<MeshRenderer>().SharedMaterial = material;
        return path;
    }

    /// <param name="offset">How far the middle of the ribbon lies beside the straight line.</param>
    /// <param name="from">The start in world coordinates, like <paramref name="to"/>.</param>
    public void BuildCurve(float offset, float offsetHeight, Vector3 from, Vector3 to)
    {
        var along = to - from;
        var side = Vector3.Cross(Vector3.UnitY, along);
        // A vertical or empty line has no sideways direction, so the x axis stands in.
        side = side.Length() > UpToDown ? Vector3.Normalize(side) : Vector3.UnitX;
        var up = along.Length() > UpToDown ? Vector3.Normalize(Vector3.Cross(along, side)) : Vector3.UnitY;
        (_source, _target, _center) = (Transform.ToLocal(from), Transform.ToLocal(to), Transform.ToLocal((from + to) / 2 + side * offset + up * offsetHeight));
        BuildNodes();
        BuildMesh();
    }

    public void BuildNodes()
    {
        (_curvePoints, _tangents) = (new Vector3[resolution + 1], new Vector3[resolution + 1]);
        for (var i = 0; i <= resolution; i++)
        {
            var t = i == 0 ? 0 : i / (float)resolution;
            // A quadratic Bézier curve, which passes its control point at half the distance. From
            // (0, 0, 0) to (0, 0, 10) with offset 2 and height 3 the control point is (2, 3, 5),
            // but the middle lies at (1, 1.5, 5).
            _curvePoints[i] = (1 - t) * (1 - t) * _source + 2 * t * (1 - t) * _center + t * t * _target;
            _tangents[i] = 2 * (1 - t) * (_center - _source) + 2 * t * (_target - _center);
        }
    }

    public void BuildMesh()
    {
        MeshBuilder mesh = new();
        for (var i = 0; i <= resolution; i++)
        {
            var side = Vector3.Cross(Vector3.UnitY, _tangents[i]);
            // Where the curve runs straight up or down, both vertices coincide and the ribbon
            // narrows to a point.
            side = side.Length() > UpToDown ? Vector3.Normalize(side) : default;
            mesh.Vertices.AddRange([_curvePoints[i] + side * width * 0.5f, _curvePoints[i] - side * width * 0.5f]);
            mesh.UVs.AddRange([new(1, i / (float)resolution * Repeats), new(0, i / (float)resolution * Repeats)]);
        }
        for (var a = 0; a < resolution * 2; a += 2)
        {
            // Even vertices lie on one edge, odd ones on the other. Both triangles of a segment,
            // first 0 1 2 and 1 3 2, run the same way round and so face the same side.
            mesh.AddTriangle(a, a + 1, a + 2);
            mesh.AddTriangle(a + 1, a + 3, a + 2);
        }
        var made = mesh.CreateMesh();
        made.Name = "Path";
        _meshFilter.SharedMesh = made;
    }
}
