using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>A line that follows its two ends.</summary>
public sealed class PersistentLineRenderer : Behaviour
{
    [FromView] public LineRenderer? Line;

    /// <summary>Wider and below it.</summary>
    [FromView(Optional = true)] public LineRenderer? Edge;
    private Transform? transform1, transform2;

    public void Initialize(Transform? from, Transform? to) => (transform1, transform2) = (from, to);

    protected override void OnFrame()
    {
        if (transform1 == null || transform2 == null || Line == null) return;
        if (Line!.Points.Length != 2) Line.Points = new Vector3[2];
        if (Edge != null) Edge!.Points = Line.Points;
        (Line.Points[0], Line.Points[1]) = (transform1!.Position, transform2!.Position);
    }
}
