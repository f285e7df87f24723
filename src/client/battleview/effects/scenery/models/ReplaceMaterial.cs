using Engine;

namespace KalnClient;

/// <summary>Replaces all materials of a unit by one other, for as long as it is active.</summary>
internal static class ReplaceMaterial
{
    private static readonly int _alpha = Shader.Id("_Alpha");

    /// <param name="keepsSide">Whether the values of the old material, such as the outline in the colour of the unit's side, are copied to the new one.</param>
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
