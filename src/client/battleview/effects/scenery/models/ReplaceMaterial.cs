using Engine;

namespace KalnClient;

/// <summary>Makes bodies of one other material, whatever they were made of.</summary>
public sealed class ReplaceMaterial : Behaviour
{
    public Material? NewMaterial;
    public List<MeshRenderer>? MeshRenderList;
    public List<SkinnedMeshRenderer>? SkinnedMeshRenderList;

    public void ReplaceMaterialOnMesh()
    {
        if (NewMaterial == null) return;
        foreach (var renderer in (IEnumerable<Renderer>)[.. MeshRenderList ?? [], .. SkinnedMeshRenderList ?? []])
        {
            if (renderer == null) continue;
            renderer.SharedMaterials = [NewMaterial];
            // What the former one was told, such as the colour of a side, no longer holds.
            renderer.Block.Clear();
        }
    }
}
