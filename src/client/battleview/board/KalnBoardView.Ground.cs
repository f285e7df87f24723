/*
 * Shows the baked light of a board and replaces the many ground renderers of its tiles by a few
 * merged ones. LoadLightmap places the projector and publishes the baked texture to the shaders,
 * and Update then keeps the projection matrix in step with the camera. MergeTiles finds its
 * sources by tag in the scene, so the tiles have to be loaded before it, and so does the vignette,
 * because its absence leads to a back plane. The resulting containers stay in fields until
 * DisposeGround releases them.
 */
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// The baked light of the board, and its ground drawn as one
public sealed partial class KalnBoardView
{
    public const string GroundTag = "Board_MeshMerge", WaterTag = "Board_WaterMerge", StaticTag = "Board_Static", PreservedTag = "Board_Preserved";
    private const string GridOverlayName = "Hex_Playable";
    private const float GroundChunkHeight = 200;

    private static readonly int _projectorMatrixId = Shader.Id("_ProjectorMatrix"), _boardTextureId = Shader.Id("_BoardTex"), _shadowTextureId = Shader.Id("_ShadowTex");

    private SceneObject? _backPlaneContainer, _combinedMeshesContainer, _combinedWaterContainer, _staticMeshesContainer, _preservedMeshesContainer;
    private Projector? _lightmapProjector;
    private Camera? _lightmapProjectorCamera;
    /// <summary>
    /// The matrix last sent to the shaders. It is null at first, so the first comparison fails and
    /// the first matrix is sent.
    /// </summary>
    private Matrix4x4? _projectorMatrix;

    /// <returns>Whether there is a lightmap to show.</returns>
    public bool LoadLightmap(Projector projector, CameraPosition cameraPosition)
    {
        (_lightmapProjector, _lightmapProjectorCamera) = (projector, null);
        projector.Transform.Position = new(cameraPosition.ProjectionX, cameraPosition.ProjectionY, cameraPosition.ProjectionZ);
        projector.Size = cameraPosition.ProjectionOrthographicSize;
        // Clearing the material first means that both early returns below leave the projector
        // without the light of an earlier board.
        projector.Material = null;
        UpdateProjectionMatrix(projector);
        if (_visuals.NeedsLightmapRebaking)
        {
            KalnViewLogger.Log($"Lightmap of level {_config.Id} needs rebaking and will therefore not be shown.", LogTopic.BattleVisuals, LogLevel.Info);
            return false;
        }
        if (KalnAssets.LoadAsset<Material>(NamingConventions.Board.BoardBundleName(_config.Id), _config.Id + "_Lightmap", Group) is not { } light)
        {
            KalnViewLogger.Log("There is no lightmap bundle for board: " + _config.Id, LogTopic.BattleVisuals, LogLevel.Warning);
            return false;
        }
        projector.Material = light;
        // The texture is read from the material's _ShadowTex and published under _BoardTex. A
        // material without that property leaves the global value as it is.
        if (light.Has(_shadowTextureId)) Shader.SetGlobal(_boardTextureId, light.Get<object>(_shadowTextureId));
        return true;
    }

    /// <summary>Tells the ground's shaders where the baked light falls.</summary>
    public void UpdateProjectionMatrix(Projector? projector)
    {
        // The camera is looked up once and then reused. LoadLightmap resets it to null, so that a
        // new projector gets its own camera.
        if (projector == null || (_lightmapProjectorCamera ??= projector.Get<Camera>()) is not { } camera) return;
        camera.Size = projector.Size;
        // The matrix takes its view from the projector's camera but its lens from the board's
        // camera, which must carry the projector's size while the lens is read. The old size is
        // put back before the early return below, otherwise the visible picture would change its
        // zoom.
        var size = _place.Camera.Size;
        _place.Camera.Size = camera.Size;
        var matrix = camera.WorldToCamera * _place.Camera.Lens;
        _place.Camera.Size = size;
        if (matrix == _projectorMatrix) return;
        _projectorMatrix = matrix;
        Shader.SetGlobal(_projectorMatrixId, matrix);
    }

    /// <summary>Has to be called once a frame.</summary>
    public void Update() => UpdateProjectionMatrix(_lightmapProjector);

    /// <summary>Merges the ground of all tiles, so that it is drawn at once. Only the parts that show the state of the battle stay with their tiles.</summary>
    public void MergeTiles()
    {
        var ground = _place.Universe.VisualConfiguration.MaterialProjection;
        // The land around a board covers the whole picture. Without it a plane has to fill the background.
        if (_vignetteInstance == null) _backPlaneContainer = CreateBackPlane(ground);
        _combinedMeshesContainer = CombineMeshes(GroundTag, ground, "GroundMain", byMaterial: false);
        // This tag differs from the one the sources were found by, so a later search for GroundTag
        // does not find the merged object itself.
        _combinedMeshesContainer.Tag = "Ground";
        _combinedWaterContainer = CombineMeshes(WaterTag, null, "WaterMain", byMaterial: true);
        _combinedWaterContainer.Tag = "Water";
        // Both kinds have to leave the board before the loop below, which would otherwise switch
        // off their renderers, and before the removal of parts after it.
        _staticMeshesContainer = Gather("Static_Meshes", StaticTag, mustBeDrawn: true);
        _preservedMeshesContainer = Gather("Preserved_Meshes", PreservedTag, mustBeDrawn: false);
        foreach (var renderer in _place.Board.GetInChildren<MeshRenderer>())
        {
            if (renderer.SceneObject.Name != GridOverlayName) renderer.Enabled = false;
        }
        if (!MemoryGameConfigToggles.deleteBattleBoardMeshesAfterMerging) return;
        var colliderName = _place.Universe.VisualConfiguration.HexTileColliderPrefab!.Name;
        // The parts are the direct children of each tile, listed before the first one is
        // destroyed. The collider is spared because LoadTileVisual gave it the name of its
        // template, and the selection marks survive below it.
        foreach (var part in _place.Board.Transform.SelectMany(tile => tile).ToArray())
        {
            var name = part.SceneObject.Name;
            if (name != "TileSelection" && name != GridOverlayName && name != colliderName) EngineObject.Destroy(part.SceneObject);
        }
    }

    /// <summary>
    /// Collects the tagged objects that have a renderer and a mesh, logs the others and leaves them
    /// out, and hands the rest to MergeMeshes.
    /// </summary>
    private SceneObject CombineMeshes(string tag, Material? defaultMaterial, string layer, bool byMaterial)
    {
        List<MeshRenderer> renderers = [];
        foreach (var source in SceneObject.FindTagged(tag))
        {
            if (source.Get<MeshRenderer>() is not { } renderer) LogError("Mesh Merging: MeshRenderer is null!");
            else if (source.Get<MeshFilter>() is not { } filter) LogError("Mesh Merging: MeshFilter is null! Path: " + MergeMeshes.PathInScene(source.Transform));
            else if (filter.SharedMesh == null) LogError("Mesh Merging: meshFilter.mesh is null! Path: " + MergeMeshes.PathInScene(source.Transform));
            else renderers.Add(renderer);
        }
        var (layerNumber, delete) = (Math.Max(0, Layers.Index(layer)), MemoryGameConfigToggles.deleteBattleBoardMeshesAfterMerging);
        // Water is merged by material in any case. The ground normally gets the one projection
        // material, but while the lightmap needs rebaking it is merged by material without a
        // default, since LoadLightmap shows no light then.
        var merged = byMaterial || _visuals.NeedsLightmapRebaking
            ? MergeMeshes.CombineMeshesByMaterial(renderers, _place.Universe.VisualConfiguration.MaterialsReceivingShadows, _place.Universe.VisualConfiguration.MaterialsCastingShadows, layerNumber, _visuals.NeedsLightmapRebaking ? null : defaultMaterial, delete)
            : MergeMeshes.CombineMeshes(renderers, layerNumber, defaultMaterial, tag, delete, GroundChunkHeight);
        merged.Name = tag;
        return merged;
    }

    /// <summary>Moves the objects with a tag out of the board into a container, because they are not merged.</summary>
    private static SceneObject Gather(string name, string tag, bool mustBeDrawn)
    {
        SceneObject container = new(name);
        foreach (var part in SceneObject.FindTagged(tag))
        {
            // A static part without a renderer stays with its tile, while a preserved part is
            // moved either way.
            if (!mustBeDrawn || part.Get<MeshRenderer>() != null) part.Transform.SetParent(container.Transform);
        }
        return container;
    }

    /// <summary>Creates a plane far below the board that hides the void.</summary>
    private SceneObject CreateBackPlane(Material? material)
    {
        SceneObject plane = new("backPlaneMesh", typeof(MeshFilter), typeof(MeshRenderer)) { Layer = Math.Max(0, Layers.Index("GroundMain")) };
        var color = _place.Universe.VisualConfiguration.ThemeSpecificBattleBackgroundColor(_visuals.Theme);
        // The quad has sides of length 1 and is built upright, then laid flat by the turn of 90
        // degrees. Scaled by 450 around (15, -80, 20), it reaches from -210 to 240 along X and
        // from -205 to 245 along Z.
        plane.Get<MeshFilter>()!.SharedMesh = new()
        {
            Name = "backPlaneMesh", Vertices = [new(-0.5f, -0.5f, 0), new(-0.5f, 0.5f, 0), new(0.5f, 0.5f, 0), new(0.5f, -0.5f, 0)],
            Normals = [-Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ], Colors = [color, color, color, color], Uv = new Vector4[4], Triangles = [0, 1, 2, 0, 2, 3],
        };
        plane.Get<MeshRenderer>()!.SharedMaterial = material;
        (plane.Transform.LocalPosition, plane.Transform.LocalAngles, plane.Transform.LocalScale) = (new(15, -80, 20), new(90, 0, 0), new(450, 450, 1));
        return plane;
    }

    private void DisposeGround()
    {
        foreach (var part in new[] { _combinedMeshesContainer, _combinedWaterContainer, _staticMeshesContainer, _preservedMeshesContainer, _backPlaneContainer })
        {
            if (part == null) continue;
            // The objects are destroyed at the frame's end only. The next board may be built before that, and must not find them by their tags.
            part.SetActive(false);
            EngineObject.Destroy(part);
        }
        // With the fields empty, a second call finds nothing to destroy.
        _combinedMeshesContainer = _combinedWaterContainer = _staticMeshesContainer = _preservedMeshesContainer = _backPlaneContainer = null;
    }
}
