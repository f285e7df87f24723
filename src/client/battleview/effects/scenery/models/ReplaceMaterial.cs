using Engine;

namespace KalnClient;

/// <summary>Makes all of a unit of one other material, for as long as it is there.</summary>
internal static class ReplaceMaterial
{
    private static readonly int _alpha = Shader.Id("_Alpha");

    /// <param name="keepsSide">What the old material was told holds for the new one as well, such as the line in the colour of a side.</param>
    public static void ReplaceMaterialOnMesh(this KalnPooledUnitView unit, Material newMaterial, bool keepsSide)
    {
        foreach (var renderer in unit.SkinnedMeshRenderers)
        {
            if (renderer == null) continue;
            renderer.SharedMaterials = [newMaterial];
            if (!keepsSide) renderer.Block.Clear();
        }
        if (unit.GetFadeEffect() is { } fade) fade.InitAlpha = newMaterial.Get<float>(_alpha);
    }
}
