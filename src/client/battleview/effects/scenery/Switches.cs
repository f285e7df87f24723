using Engine;

namespace KalnClient;

// Components that show and hide objects or change their materials

/// <summary>Gives a body another material while this component is switched on.</summary>
public sealed class SwitchMaterial : Behaviour
{
    public Material? MaterialToSwitchTo;
    private Renderer? _renderer;
    private Material? _initialMaterial;

    protected override void OnEnabled()
    {
        if (GetInChildren<SkinnedMeshRenderer>().FirstOrDefault() is not { } renderer) return;
        (_renderer, _initialMaterial) = (renderer, renderer.SharedMaterial);
        renderer.SharedMaterial = MaterialToSwitchTo;
    }

    protected override void OnDisabled()
    {
        if (_renderer != null) _renderer.SharedMaterial = _initialMaterial;
        _renderer = null;
    }
}

/// <summary>Gives its body another material when a clip says so.</summary>
public sealed class SwapMaterial : Behaviour
{
    public Material? newMaterial;
    public bool swapMaterial;
    private Renderer? _skinnedRenderer;

    protected override void OnStarted() => _skinnedRenderer = Get<SkinnedMeshRenderer>();

    protected override void OnFixedStep()
    {
        if (swapMaterial && _skinnedRenderer != null) _skinnedRenderer.Material = newMaterial;
    }
}

/// <summary>Gives its bodies a material of their own, so that changes don't affect other bodies.</summary>
public sealed class MakeMaterialInstance : Behaviour
{
    public List<Renderer> objectRenderers = [];

    protected override void OnStarted()
    {
        foreach (var renderer in objectRenderers) renderer.SharedMaterials = [.. renderer.SharedMaterials.Select(it => it == null ? null : Clone(it))];
    }
}

/// <summary>Writes the same numbers into all vertices of a mesh, where its material reads them.</summary>
public sealed class WriteMeshValues : Behaviour
{
    public bool write_uv1_x, write_uv1_y, write_uv1_z, write_uv1_w;
    public float uv1_x, uv1_y, uv1_z, uv1_w;

    /// <summary>The mesh; null for that of this object.</summary>
    public Mesh? mesh;

    public void WriteValues()
    {
        if (mesh == null) mesh = Get<MeshFilter>()?.SharedMesh;
        if (mesh == null) return;
        var all = new Vector4[mesh.Vertices.Length];
        mesh.Uv.AsSpan(0, Math.Min(all.Length, mesh.Uv.Length)).CopyTo(all);
        foreach (ref var uv in all.AsSpan()) uv = new(write_uv1_x ? uv1_x : uv.X, write_uv1_y ? uv1_y : uv.Y, write_uv1_z ? uv1_z : uv.Z, write_uv1_w ? uv1_w : uv.W);
        mesh.Uv = all;
    }

    protected override void OnStarted() => WriteValues();
}

/// <summary>Lets the sun shine in the direction of this object while it exists.</summary>
public sealed class LightControl : Behaviour
{
    private Vector3 _before;

    public void UpdateShader() => RenderSettings.Mood = RenderSettings.Mood with { Key = -Transform.Forward };

    protected override void OnEnabled()
    {
        _before = RenderSettings.Mood.Key;
        UpdateShader();
    }

    protected override void OnDisabled() => RenderSettings.Mood = RenderSettings.Mood with { Key = _before };
}

/// <summary>Objects that are shown together, and objects that are hidden with them.</summary>
public sealed class ShowHideGroup
{
    public string GroupName = "";
    public List<SceneObject> GameObjectsToActivate = [], GameObjectsToDeactivate = [];

    internal void Apply()
    {
        foreach (var shown in GameObjectsToActivate) if (shown != null) shown.SetActive(true);
        foreach (var hidden in GameObjectsToDeactivate) if (hidden != null) hidden.SetActive(false);
    }
}

/// <summary>Shows one of several groups.</summary>
public sealed class ActivateDeactivateWithConfig : Behaviour
{
    public List<ShowHideGroup> ShowHideConfigList = [];

    /// <summary>The group that is shown at first; none if the number is not in the list.</summary>
    public int ShowHideConfig;

    /// <param name="configIndex">The number of the group. The nearest one is used for numbers outside the list.</param>
    public void ShowHideGameObjects(int configIndex)
    {
        if (ShowHideConfigList.Count > 0) ShowHideConfigList[Math.Clamp(configIndex, 0, ShowHideConfigList.Count - 1)].Apply();
    }

    protected override void OnStarted() => ShowHideConfigList.ElementAtOrDefault(ShowHideConfig)?.Apply();
}

/// <summary>Hides an object that is only needed while the scene is edited.</summary>
public sealed class DeactivateOnStart : Behaviour
{
    public List<SceneObject> GameObjectsToDeactivate = [];

    protected override void OnStarted()
    {
        foreach (var hidden in GameObjectsToDeactivate) if (hidden != null) hidden.SetActive(false);
    }
}

/// <summary>Lets an event hide the object by passing true, or show it by passing false.</summary>
public sealed class SetGameObjectInactive : Behaviour
{
    public void SetInactive(bool isInactive) => SceneObject.SetActive(!isInactive);
}

/// <summary>Gives the particles of timelines a different seed each time.</summary>
public sealed class RandomizeTimelineParticleSeed : Behaviour
{
    public List<TimelinePlayer> Timelines = [];

    protected override void OnCreated()
    {
        foreach (var track in Timelines.SelectMany(player => player.Timeline?.Tracks ?? []))
        {
            if (track is not ControlTrack control || track.Name == UnitTimelines.ParticleTrack) continue;
            foreach (var clip in control.Clips) (clip.DrivesParticles, clip.Seed) = (true, (uint)Rng.Range(0, int.MaxValue));
        }
    }
}
