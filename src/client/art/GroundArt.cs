using System.Runtime.CompilerServices;
using Engine;

namespace Art;

/// <summary>Takes pictures of tiles as they look on the board, so that players see which tile a text is about.</summary>
public static class GroundArt
{
    private const int Pixels = 192;

    private static readonly ConditionalWeakTable<World, Studio> _studios = [];

    /// <summary>The tile whose sheet of ice is still whole, and the same tile without the sheet, where the water below can be seen.</summary>
    private const string Ice = "BrokenIce", OpenWater = "BrokenIceBlocker";

    /// <summary>Returns a square picture with a clear background.</summary>
    public static Sprite Get(string theme, string tileId)
    {
        var album = Album<(string, string)>.Of(World.Current);
        if (album.Find((theme, tileId)) is { } known) return known;
        var texture = new Texture(Pixels, Pixels) { Name = tileId };
        texture.Clear();
        var shape = new Lazy<(Mesh Ground, Mesh? Standing, Mesh? Water)>(() => TileArt.Shape(theme, tileId == OpenWater ? Ice : tileId));
        _studios.GetValue(World.Current, _ => new(30, 16, new(0, 0.85f, -1), Color.Rgb(0x8C9AC8))).Take(new(
            texture, Camera.CanRender ? Task.Run(() => shape.Value) : Task.CompletedTask, () => Pose(tileId, shape.Value), null, () => Clear(shape)));
        return album.Add((theme, tileId), new Sprite(texture, new Rect(0, 0, Pixels, Pixels), default) { Name = tileId });
    }

    /// <summary>Prepares a tile for its picture: high ground is known by its tall sides, and a hole by its low ones.</summary>
    private static (SceneObject, Vector3, float) Pose(string tileId, (Mesh, Mesh?, Mesh?) shape)
    {
        var tile = TileArt.Assemble(shape, tileId);
        if (tileId == Ice && Recipes.Get<SceneObject>("", "board:Ice") is { } sheet) EngineObject.Clone(sheet, tile.Transform);
        tile.Transform.LocalScale = new(1, tileId switch { "Hill" => 2.6f, "Chasm" => 0.4f, _ => 1 }, 1);
        return tileId == "Hill" ? (tile, new(0, -1.3f, 0), 2.7f) : (tile, new(0, -0.35f, 0), 2.2f);
    }

    private static void Clear(Lazy<(Mesh Ground, Mesh? Standing, Mesh? Water)> shape)
    {
        if (!shape.IsValueCreated) return;
        foreach (var mesh in (Mesh?[])[shape.Value.Ground, shape.Value.Standing, shape.Value.Water])
            if (mesh != null) EngineObject.DestroyNow(mesh);
    }
}
