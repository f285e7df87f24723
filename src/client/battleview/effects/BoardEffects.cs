using Engine;

namespace KalnClient;

// Settings and small effects of boards

/// <summary>Finds the object that lies over a tile by the name of the tile.</summary>
public sealed class TileEffectOverlayConfig : Behaviour
{
    public List<IdToSceneObject> tileOverlayPrefabs = [];
    public SceneObject? DefaultOverlayPrefab;

    /// <summary>Returns the template of the first entry whose key is part of the name.</summary>
    public SceneObject? GetPrefab(string idWithVariation) => tileOverlayPrefabs.Find(entry => idWithVariation.Contains(entry.Id, StringComparison.Ordinal)) is { } first
        ? tileOverlayPrefabs.FindLast(entry => entry.Id == first.Id)!.SceneObject : DefaultOverlayPrefab;
}

/// <summary>Burns the plants of a tile until the fire to which it belongs is gone.</summary>
internal sealed class CharredPlants : Behaviour
{
    internal TileView? Tile;

    protected override void OnStarted() => Tile?.BurnPlants(1);
    protected override void OnDestroyed() => Tile?.BurnPlants(-1);
}

/// <summary>Ice on a tile that breaks and closes again. It is closed at first.</summary>
public sealed class IceTileEffect : Behaviour
{
    public ParticleSystem? FreezeParticles, MeltParticles;

    /// <summary>The sheet of ice, which is shown only while it is whole.</summary>
    public SceneObject? Ice;
    private bool _isFrozen;

    public void Freeze() => Change(true, "Freeze", FreezeParticles);
    public void Melt() => Change(false, "Melt", MeltParticles);

    public void ToggleFrozen()
    {
        if (_isFrozen) Melt();
        else Freeze();
    }

    protected override void OnStarted() => ToggleFrozen();

    private void Change(bool isFrozen, string trigger, ParticleSystem? particles)
    {
        _isFrozen = isFrozen;
        Ice?.SetActive(isFrozen);
        Get<Animator>()?.Trigger(trigger);
        particles?.Play();
    }
}

/// <summary>The colours of a portal, which are applied to all parts that share its materials.</summary>
public sealed class PortalConfig : Behaviour
{
    public Renderer? Halo, Portal, BackgroundImage;
    public Color HaloColor = Color.White, PortalLightColor = Color.White, BackgroundImageTint = Color.White;

    public void SetSettings()
    {
        Halo?.SharedMaterial?.Set(Shader.Id("_Slope"), HaloColor);
        Portal?.SharedMaterial?.Set(Shader.Id("_Color"), PortalLightColor);
        BackgroundImage?.SharedMaterial?.Set(Shader.Id("_Color"), BackgroundImageTint);
    }

    protected override void OnStarted() => SetSettings();
}

/// <summary>The way of a unit that flies away: through one of the places, then to the last one.</summary>
public sealed class DragonFlyAwayVisualsWaypointConfig : ASceneryVisual
{
    private const float Height = 6, Beyond = 12;

    public List<Transform> RandomWayPoints = [];
    public Transform? FinalWayPoint;

    public override void SetupFromParameters(List<KalnBoardType.KeyValue> parameters)
    {
        base.SetupFromParameters(parameters);
        for (var i = 0; i < RandomWayPoints.Count; i++) RandomWayPoints[i].LocalPosition = new(Far.X * i / Math.Max(1, RandomWayPoints.Count - 1), Height, Far.Z * 0.6f);
        if (FinalWayPoint != null) FinalWayPoint.LocalPosition = new(Far.X / 2, Height * 2, Far.Z + Beyond);
    }
}
