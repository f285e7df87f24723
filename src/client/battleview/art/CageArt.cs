using Art;
using Engine;

namespace KalnClient;

/// <summary>The golden birdcage around a captive. It is the captive's shield: it shakes when it is hit, and bursts when it breaks.</summary>
internal static class CageArt
{
    private const string Name = "cage around a captive";
    private const float Width = 1.36f, Height = 1.12f, Depth = 1.05f, Foot = 1.6f, Line = 0.8f;

    private static readonly Paint _gold = new(Color.Rgb(0xB07F2E), 0.3f), _pale = new(Color.Rgb(0xBA8C3A), 0.3f);

    static CageArt() => Recipes.Family(Name, static _ => Create());

    /// <summary>The template that all captives share. It stands on the ground and opens towards its front.</summary>
    public static ShieldView Get() => BuiltIn.Load<SceneObject>(Name)!.Get<ShieldView>()!;

    private static SceneObject Create()
    {
        Solid solid = new();
        using (solid.In(Matrix4x4.CreateTranslation(0, Foot, 0) * Matrix4x4.CreateScale(Width, Height, -Depth))) PropArt.BuildBars(solid, _gold, _pale);
        SceneObject root = new("Cage", typeof(MeshFilter), typeof(MeshRenderer));
        root.Get<MeshFilter>()!.SharedMesh = solid.Bake(Name, ownShade: static _ => 1);
        var renderer = root.Get<MeshRenderer>()!;
        renderer.SharedMaterial = Materials.Scenery;
        // With a value of its own the cage is drawn among the figures. Among the things that stand on the ground it would lie below the marks of tiles behind a hill.
        renderer.Block[Shader.Id("_Multiple")] = Line;
        root.Add<ShieldView>();
        return root;
    }
}
