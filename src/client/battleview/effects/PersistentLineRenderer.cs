using Engine;

namespace KalnClient;

/// <summary>A line between two objects that follows both of them.</summary>
public sealed class PersistentLineRenderer : Behaviour
{
    public LineRenderer? Line;

    /// <summary>The shadow line, which is wider and lies below the other one.</summary>
    public LineRenderer? Edge;
    private Transform? _transform1, _transform2;

    public void Initialize(Transform? from, Transform? to) => (_transform1, _transform2) = (from, to);

    protected override void OnFrame()
    {
        if (_transform1 == null || _transform2 == null || Line == null) return;
        if (Line.Points.Length != 2) Line.Points = new Vector3[2];
        if (Edge != null) Edge.Points = Line.Points;
        (Line.Points[0], Line.Points[1]) = (_transform1.Position, _transform2.Position);
    }
}
