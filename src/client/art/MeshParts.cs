using Engine;

namespace Art;

/// <summary>Puts objects together from meshes.</summary>
internal static class MeshParts
{
    /// <summary>Adds a part with a mesh of its own to an object.</summary>
    /// <param name="name">The part's name; without one it has the mesh's.</param>
    public static MeshRenderer AddPart(this SceneObject whole, Mesh mesh, Material material, string? name = null)
    {
        var part = new SceneObject(name ?? mesh.Name, typeof(MeshFilter), typeof(MeshRenderer));
        part.Transform.SetParent(whole.Transform, false);
        part.Get<MeshFilter>()!.SharedMesh = mesh;
        var renderer = part.Get<MeshRenderer>()!;
        renderer.SharedMaterial = material;
        return renderer;
    }
}
