namespace Engine;

public readonly record struct Box(Vector3 Center, Vector3 Size);

public abstract class Renderer : Behaviour
{
    /// <summary>The renderer's own copy, made on first use and named "… (Instance)".</summary>
    public Material? Material { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>Never copies.</summary>
    public Material? SharedMaterial { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Material?[] Materials { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Material?[] SharedMaterials { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>Overrides single values of the material for this renderer.</summary>
    public Dictionary<int, object> Block { get => throw Missing.Member(); set => throw Missing.Member(); }
    public string SortingLayer { get => throw Missing.Member(); set => throw Missing.Member(); }
    public int SortingOrder { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Box Bounds => throw Missing.Member();
}

public sealed class MeshRenderer : Renderer;

public sealed class SkinnedMeshRenderer : Renderer
{
    public Mesh? Mesh { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Transform[] Bones { get => throw Missing.Member(); set => throw Missing.Member(); }
    public void SetBlend(int shape, float weight) => throw Missing.Member();
}

public sealed class SpriteRenderer : Renderer
{
    public Sprite? Sprite { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Color Color { get => throw Missing.Member(); set => throw Missing.Member(); }
}

public sealed class TextMesh : Renderer
{
    public string Text { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Color Color { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float Size { get => throw Missing.Member(); set => throw Missing.Member(); }
}
