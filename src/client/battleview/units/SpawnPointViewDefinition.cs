using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The mark of a place where a unit can be deployed, in the colour of the player who can do so.</summary>
public sealed class SpawnPointViewDefinition : Behaviour
{
    /// <summary>The look for marks that belong to no player, and for the platforms of machines.</summary>
    public SpawnPointPlayerViewConfig DefaultSinglePlayer = new();
    public List<SpawnPointPlayerViewConfig> Players = [];
    public MeshRenderer? PlayerFXMesh, InnerGlow, InnerFill;
    public Material? InnerGlowMaterial;
    public string OuterMaterialColorProperty = "_Color";
    public float SubdueFactor = 0.15f;

    public void ShowDefaultSinglePlayer() => Show(DefaultSinglePlayer, SpawnpointVisibility.Normal);

    /// <summary>Shows the mark for the player. It doesn't change if there is no look for him.</summary>
    public void Show(TeamWithPlayerIndex player, SpawnpointVisibility visibility)
    {
        foreach (var config in Players) config.ParticleSystem?.SceneObject.SetActive(false);
        if (Players.FindLast(config => config.TeamWithPlayerIndex == player) is { } chosen) Show(chosen, visibility);
    }

    public void Show(SpawnPointPlayerViewConfig config, SpawnpointVisibility visibility)
    {
        var isSubdued = visibility == SpawnpointVisibility.Subdued;
        var glow = EngineObject.Clone(InnerGlowMaterial!);
        glow.Set(Shader.Id("_Color"), config.InnerGlowColor with { A = isSubdued ? SubdueFactor : 1 });
        InnerGlow!.SharedMaterial = InnerFill!.SharedMaterial = glow;
        InnerFill.SceneObject.SetActive(visibility == SpawnpointVisibility.Highlighted);
        PlayerFXMesh!.SharedMaterial = isSubdued ? Subdue(config.Material!) : config.Material;
        config.ParticleSystem?.SceneObject.SetActive(true);
    }

    private Material Subdue(Material material)
    {
        var (copy, property) = (EngineObject.Clone(material), Shader.Id(OuterMaterialColorProperty));
        var color = material.Get<Color>(property);
        copy.Set(property, new Color(color.R * SubdueFactor, color.G * SubdueFactor, color.B * SubdueFactor, color.A * SubdueFactor));
        return copy;
    }
}

public sealed class SpawnPointPlayerViewConfig
{
    [Setting] public TeamWithPlayerIndex TeamWithPlayerIndex;
    [Setting] public Material? Material;
    [Setting] public Color InnerGlowColor = Color.White;
    [Setting] public ParticleSystem? ParticleSystem;
}
