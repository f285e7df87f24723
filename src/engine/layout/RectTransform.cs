namespace Engine;

public sealed class RectTransform : Transform
{
    public Vector2 AnchorMin { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Vector2 AnchorMax { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Vector2 Pivot { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Vector2 AnchoredPosition { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Vector2 SizeDelta { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Vector2 OffsetMin { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Vector2 OffsetMax { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>In its own space, with the pivot at (0, 0).</summary>
    public Rect Rect => throw Missing.Member();

    /// <summary>Keeps the anchors.</summary>
    public void SetSize(Axis axis, float size) => throw Missing.Member();

    /// <summary>Bottom left, top left, top right, bottom right.</summary>
    public void WorldCorners(Vector3[] four) => throw Missing.Member();
    public bool Contains(Vector2 screen, Camera? camera = null) => throw Missing.Member();
    public bool ScreenToLocal(Vector2 screen, Camera? camera, out Vector2 local) => throw Missing.Member();
}
