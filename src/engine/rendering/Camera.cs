namespace Engine;

public enum CameraType
{
    Base,
    Overlay,
}

/// <summary>A base camera draws itself and then its <see cref="Stack"/> in order.</summary>
public sealed class Camera : Behaviour
{
    /// <summary>The first enabled one tagged MainCamera.</summary>
    public static Camera? Main => throw Missing.Member();

    public CameraType Type { get => throw Missing.Member(); set => throw Missing.Member(); }
    public List<Camera> Stack => throw Missing.Member();
    public int RendererIndex { get => throw Missing.Member(); set => throw Missing.Member(); }
    public int Mask { get => throw Missing.Member(); set => throw Missing.Member(); }
    public RenderTexture? Target { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Rect Viewport { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Color Background { get => throw Missing.Member(); set => throw Missing.Member(); }

    public bool Orthographic { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float Size { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float FieldOfView { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float Near { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float Far { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>Follows the target until it is set.</summary>
    public float Aspect { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Matrix4x4? Projection { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Matrix4x4 WorldToCamera => throw Missing.Member();

    public Vector3 WorldToScreen(Vector3 p) => throw Missing.Member();
    public Vector3 ScreenToWorld(Vector3 p) => throw Missing.Member();
    public Vector3 WorldToViewport(Vector3 p) => throw Missing.Member();
    public Vector3 ViewportToWorld(Vector3 p) => throw Missing.Member();
    public Ray ScreenRay(Vector2 p) => throw Missing.Member();

    public void Render(Shader? replacement = null) => throw Missing.Member();

    /// <summary>What the painter will draw, sorted.</summary>
    public IReadOnlyList<DrawItem> Collect() => throw Missing.Member();
}

public readonly record struct DrawItem(Renderer Source, Mesh Mesh, Material Material, Matrix4x4 Place);
