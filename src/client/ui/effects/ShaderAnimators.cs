using Engine;

namespace KalnClient;

/// <summary>Lets animations change how strongly an image glows.</summary>
public class AnimateUIAdditiveShader : Behaviour
{
    private static readonly int _addMul = Shader.Id("_AddMul");

    public float AdditiveMultiplier = 1;
    public Image? Image;

    /// <summary>Whether the image gets a material of its own, so that others with the same material don't change.</summary>
    public bool InstantiateMaterial;

    public void Execute() => Image?.Material?.Set(_addMul, AdditiveMultiplier);

    public void ResetShader()
    {
        AdditiveMultiplier = 1;
        Execute();
    }

    protected override void OnCreated()
    {
        if (InstantiateMaterial && Image?.Material is { } shared) Image.Material = EngineObject.Clone(shared);
    }

    protected override void OnFrame() => Execute();
}

/// <inheritdoc/>
/// <remarks>Changes the image on this object.</remarks>
public sealed class ImageAnimateUIAdditiveShader : AnimateUIAdditiveShader
{
    protected override void OnCreated()
    {
        Image = Get<Image>();
        base.OnCreated();
    }
}

/// <summary>Lets animations colour everything that shares the material of an object.</summary>
public sealed class AnimateUIAdditiveColorShader : Behaviour
{
    private static readonly int _color = Shader.Id("_Color");

    public Color color = Color.White;
    public SceneObject? ObjectWithMaterial;

    protected override void OnCreated()
    {
        if (ObjectWithMaterial == null) Log.Write(LogKind.Warning, "ObjectWithMaterial is not assigned. Please do!");
    }

    protected override void OnFrame()
    {
        if (ObjectWithMaterial != null) ObjectWithMaterial.Get<Renderer>()?.SharedMaterial?.Set(_color, color);
    }
}
