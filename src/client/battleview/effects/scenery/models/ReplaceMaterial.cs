using Engine;

namespace KalnClient;

/// <summary>Makes bodies of one other material, whatever they were made of.</summary>
public sealed class ReplaceMaterial : Behaviour
{
    public Material? NewMaterial;
    public List<MeshRenderer>? MeshRenderList;
    public List<SkinnedMeshRenderer>? SkinnedMeshRenderList;

    /// <summary>All of a unit.</summary>
    /// <param name="keepsSide">What the old material was told holds for the new one as well, such as the line in the colour of a side.</param>
    internal static void On(KalnPooledUnitView unit, Material material, bool keepsSide)
    {
        var it = unit.unitObject.Get<ReplaceMaterial>() ?? unit.unitObject.Add<ReplaceMaterial>();
        (it.NewMaterial, it.SkinnedMeshRenderList) = (material, unit.SkinnedMeshRenderers);
        it.ReplaceMaterialOnMesh();
        if (unit.GetFadeEffect() is { } fade) fade.InitAlpha = material.Get<float>(Shader.Id("_Alpha"));
        if (keepsSide) return;
        foreach (var renderer in unit.SkinnedMeshRenderers) renderer.Block.Clear();
    }

    public void ReplaceMaterialOnMesh()
    {
        if (NewMaterial == null) return;
        foreach (var renderer in (IEnumerable<Renderer>)[.. MeshRenderList ?? [], .. SkinnedMeshRenderList ?? []])
        {
            if (renderer != null) renderer.SharedMaterials = [NewMaterial];
        }
    }
}
