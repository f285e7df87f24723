using Engine;

namespace KalnClient;

public enum ShaderPropertyType { Color = 0, Float = 1, Vector = 2 }

/// <summary>A value of materials, which a clip can change.</summary>
public sealed class ShaderProperty
{
    public string name = "_Color";
    public ShaderPropertyType type;
    public Color colorValue = Color.White;
    public float floatValue;
    public Vector4 vectorValue;

    /// <summary>Whether the value is set for all materials, and not only for the driven ones.</summary>
    public bool isGlobal;

    internal object Value => type switch
    {
        ShaderPropertyType.Color => colorValue, ShaderPropertyType.Float => floatValue, ShaderPropertyType.Vector => vectorValue,
        _ => throw new InvalidOperationException("Unrecognized type!"),
    };
}

/// <summary>Gives one value to the <see cref="DriveShaderProperty"/> above it.</summary>
public sealed class DrivenShaderProperty : Behaviour
{
    public ShaderProperty Property = new();
    public int DrivenShaderPropertyHash { get; private set; }

    public void UpdatePropertyHash() => DrivenShaderPropertyHash = Shader.Id(Property.name);

    protected override void OnCreated() => UpdatePropertyHash();
}

/// <summary>Sets the values that are given below it on the materials of several objects, in each frame. Other objects with the same materials stay as they are.</summary>
public sealed class DriveShaderProperty : Behaviour
{
    /// <summary>The objects whose materials are driven, with all objects below them.</summary>
    public List<SceneObject> GameObjects = [];
    public List<Renderer> Renderers = [];

    /// <summary>Set this after a change of the objects or of the values.</summary>
    public bool ReInitNow;
    private List<Material> _materials = [];
    private DrivenShaderProperty[] _drivenShaderProperties = [];

    public void Init()
    {
        ReInitNow = false;
        _drivenShaderProperties = [.. GetInChildren<DrivenShaderProperty>()];
        foreach (var driven in _drivenShaderProperties) driven.UpdatePropertyHash();
        var before = _materials;
        Dictionary<Material, Material> copies = [];
        foreach (var renderer in GetRenderers()) renderer.SharedMaterials = [.. renderer.SharedMaterials.Select(it => it == null ? null : copies.TryGetValue(it, out var copy) ? copy : copies[it] = Clone(it))];
        _materials = [.. copies.Values];
        foreach (var old in before) Destroy(old);
    }

    public List<Renderer> GetRenderers() => [.. GameObjects.SelectMany(it => it.GetInChildren<Renderer>()), .. Renderers];

    public void DriveProperties()
    {
        foreach (var driven in _drivenShaderProperties)
        {
            if (driven == null) continue;
            if (driven.Property.isGlobal) SetGlobalProperty(driven.Property, driven.DrivenShaderPropertyHash);
            else foreach (var material in _materials) SetProperty(material, driven.Property, driven.DrivenShaderPropertyHash);
        }
    }

    public static void SetProperty(Material material, ShaderProperty property, int id)
    {
        if (material.Has(id)) material.Set(id, property.Value);
    }

    public static void SetGlobalProperty(ShaderProperty property, int id) => Shader.SetGlobal(id, property.Value);

    protected override void OnEnabled() => Init();

    protected override void OnFrame()
    {
        if (ReInitNow) Init();
        DriveProperties();
    }

    protected override void OnDestroyed()
    {
        foreach (var material in _materials) Destroy(material);
    }
}
