namespace Engine;

public sealed class TrailRenderer : Renderer
{
    public float Time { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float Width { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Gradient Color { get => throw Missing.Member(); set => throw Missing.Member(); }
    public void Clear() => throw Missing.Member();
}

public sealed class LineRenderer : Renderer
{
    public Vector3[] Points { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float Width { get => throw Missing.Member(); set => throw Missing.Member(); }
}
