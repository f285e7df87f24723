using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Merges many small meshes that never move into a few that are drawn at once.</summary>
public static class MergeMeshes
{
    /// <summary>The most vertices that 16 bits can number, without the last value.</summary>
    private const int MaxVertices = 65_534;
    private const float ChunkHeightByMaterial = 200;

    /// <summary>The parts of each merged mesh that still exists. Merged meshes lie on the graphics card only, so each window needs its own.</summary>
    private static readonly ConditionalWeakTable<World, ConditionalWeakTable<Mesh, (Mesh Part, Matrix4x4 Place)[]>> _merged = [];

    /// <summary>Merges all meshes with one material, which replaces their own. The result is named after the group.</summary>
    /// <param name="chunkHeight">How far one merged mesh may reach along the depth of the board.</param>
    public static SceneObject CombineMeshes(IReadOnlyList<MeshRenderer> renderers, int layer, Material? material, string? name, bool deleteSources, float chunkHeight)
    {
        SceneObject container = new(string.IsNullOrEmpty(name) ? "mergedMesh" : name + "_mergedMesh");
        var chunks = ChunkMeshFilters([.. renderers.Select(renderer => renderer.Get<MeshFilter>())!], chunkHeight);
        for (var i = 0; i < chunks.Count; i++) CreateMeshGO($"{container.Name}_{i}", Merge(chunks[i]), material, container, layer);
        if (deleteSources)
        {
            foreach (var renderer in renderers) EngineObject.Destroy(renderer);
        }
        return container;
    }

    /// <summary>Merges the meshes of each material separately.</summary>
    /// <param name="defaultMaterial">Replaces the meshes' own materials, unless it is null.</param>
    [SuppressMessage("Style", "IDE0060", Justification = "What is merged stands still, and its shade lies in the light of the whole board.")]
    public static SceneObject CombineMeshesByMaterial(
        IReadOnlyList<MeshRenderer> renderers, IReadOnlyList<Material> receivingShadows, IReadOnlyList<Material> castingShadows, int layer, Material? defaultMaterial, bool deleteSources)
    {
        SceneObject container = new("mergedMesh");
        var groups = GetMaterialMeshMap(renderers);
        foreach (var (material, filters) in groups)
        {
            var chunks = ChunkMeshFilters(filters, ChunkHeightByMaterial);
            for (var i = 0; i < chunks.Count; i++) CreateMeshGO($"Combined_{material.Name}_{i}", Merge(chunks[i]), defaultMaterial ?? material, container, layer);
        }
        if (deleteSources) DestroySourceObjects(groups);
        return container;
    }

    /// <summary>Sorts the meshes from near to far and groups them into chunks, each as large as one mesh can be.</summary>
    public static List<List<MeshFilter>> ChunkMeshFilters(IReadOnlyList<MeshFilter> filters, float chunkHeight)
    {
        List<List<MeshFilter>> chunks = [];
        List<MeshFilter> chunk = [];
        var (count, start) = (0, 0f);
        var index = 0;
        foreach (var (filter, z) in filters.Select(filter => (filter, Z: filter?.Transform.Position.Z ?? 0)).OrderBy(pair => pair.Z))
        {
            if (index++ == 0) start = z;
            if (filter?.SharedMesh is not { } mesh)
            {
                KalnViewLogger.Log(
                    $"MergeMeshes.ChunkMeshFilters: For some reason the mesh filter or shared mesh at index {index - 1} is null. That's not good.",
                    LogTopic.BattleVisuals, LogLevel.Error);
                continue;
            }
            if (count + mesh.Vertices.Length > MaxVertices || z - start > chunkHeight)
            {
                if (chunk.Count > 0) chunks.Add(chunk);
                (chunk, count, start) = ([], 0, z);
            }
            chunk.Add(filter);
            count += mesh.Vertices.Length;
        }
        if (chunk.Count > 0) chunks.Add(chunk);
        return chunks;
    }

    /// <summary>Merges the meshes in world space. The same parts in the same places give the same mesh again, so a restarted battle need not build its board again.</summary>
    public static Mesh Merge(IReadOnlyList<MeshFilter> filters)
    {
        (Mesh Part, Matrix4x4 Place)[] parts = [.. filters.Select(filter => (filter.SharedMesh!, filter.Transform.LocalToWorld))];
        var known = _merged.GetOrCreateValue(World.Current);
        foreach (var (mesh, of) in known)
        {
            if (mesh != null && of.AsSpan().SequenceEqual(parts)) return mesh;
        }
        var merged = Mesh.Combine(parts);
        merged.Name = $"merged:[{string.Join(", ", filters.Select(filter => filter.SceneObject.Name))}]";
        merged.OnlyShown = true;
        known.Add(merged, parts);
        return merged;
    }

    public static SceneObject CreateMeshGO(string name, Mesh mesh, Material? material, SceneObject parent, int layer)
    {
        SceneObject merged = new(name, typeof(MeshFilter), typeof(MeshRenderer)) { Layer = layer };
        merged.Get<MeshFilter>()!.SharedMesh = mesh;
        if (material != null) merged.Get<MeshRenderer>()!.SharedMaterial = material;
        merged.Transform.SetParent(parent.Transform);
        return merged;
    }

    /// <summary>Groups the meshes by material, in the order in which the materials appear. Meshes with several materials or none are left out and stay as they are.</summary>
    public static OrderedDictionary<Material, List<MeshFilter>> GetMaterialMeshMap(IReadOnlyList<MeshRenderer> renderers)
    {
        OrderedDictionary<Material, List<MeshFilter>> groups = [];
        foreach (var renderer in renderers)
        {
            if (renderer.SharedMaterials.Length > 1) Warn("has multiple materials and won't be merged");
            else if (renderer.SharedMaterial is not { } material) Warn("has has no material and won't be merged");
            else
            {
                if (!groups.TryGetValue(material, out var filters)) groups.Add(material, filters = []);
                filters.Add(renderer.Get<MeshFilter>()!);
            }

            void Warn(string fault) => KalnViewLogger.Log($"{PathInScene(renderer.Transform)} {fault}", LogTopic.BattleVisuals, LogLevel.Warning);
        }
        return groups;
    }

    public static void DestroySourceObjects(OrderedDictionary<Material, List<MeshFilter>> groups)
    {
        foreach (var filter in groups.Values.SelectMany(filters => filters))
        {
            if (filter != null) EngineObject.Destroy(filter.SceneObject);
        }
    }

    internal static string PathInScene(Transform place) => place.Parent is { } parent ? $"{PathInScene(parent)}/{place.SceneObject.Name}" : place.SceneObject.Name;
}
