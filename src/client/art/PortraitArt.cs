using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Engine;

namespace Art;

/// <summary>Takes the pictures of units, in a studio of their own.</summary>
public static class PortraitArt
{
    internal const float Detail = 1;

    private static readonly ConditionalWeakTable<World, Studio> _studios = [];

    /// <summary>The pictures that are shown until a portrait is taken; all units of a faction have the same one.</summary>
    private static readonly ConcurrentDictionary<(Faction, int), byte[]> _grounds = [];

    /// <summary>Returns a square portrait, so many pixels wide, on the colours of the unit's faction or on a clear background.</summary>
    public static Sprite Get(UnitLook look, int pixels, bool clear = false)
    {
        var album = Album<(UnitLook, int, bool)>.Of(World.Current);
        if (album.Find((look, pixels, clear)) is { } known) return known;
        var texture = new Texture(pixels, pixels) { Name = look.UnitId };
        if (clear) texture.Clear();
        else
        {
            texture.Write(_grounds.GetOrAdd((look.Faction, pixels), _ =>
            {
                var ground = new byte[pixels * pixels * 4];
                Paint(look, pixels, ground);
                return ground;
            }));
        }
        _studios.GetValue(World.Current, _ => new(31, 14, new(0, 0.10f, -1), Color.Rgb(0x5C6CA4))).Take(new(
            texture, Camera.CanRender ? Task.Run(() => UnitArt.Shape(Alone(look), Detail)) : Task.CompletedTask, () => Pose(look, clear),
            picture => { if (clear) Soften(picture, pixels); else Paint(look, pixels, picture); },
            // These models are finer than those on the board, and are not needed after the picture.
            () => UnitArt.Free(Alone(look), Detail)));
        return album.Add((look, pixels, clear), new Sprite(texture, new Rect(0, 0, pixels, pixels), default) { Name = look.UnitId });
    }

    /// <summary>Returns the look for the portrait: a single unit of the usual size.</summary>
    private static UnitLook Alone(UnitLook look) => look with { Size = 1, Members = 1 };

    private static (SceneObject, Vector3, float) Pose(UnitLook look, bool clear)
    {
        var unit = UnitArt.Model(Alone(look), Detail);
        unit.Transform.LocalAngles = new(0, look.Plan == Plan.Beast ? 215 - UnitBuilder.BeastTurn : 202, 0);
        var (middle, half) = Frame(unit, unit.GetInChildren<SkinnedMeshRenderer>()[0], look);
        // On a clear background, a shoulder or a halo that ends at the picture's edge looks cut off.
        return !clear ? (unit, middle, half) : look.HasHalo || look.HasPlume ? (unit, middle + new Vector3(0, 0.16f, 0), half * 1.36f) : (unit, middle, half * 1.22f);
    }

    /// <summary>Fades the picture towards both sides and the top, where rays and feathers are cut off.</summary>
    private static void Soften(byte[] picture, int size)
    {
        for (var i = 0; i < size * size; i++)
        {
            var edge = MathF.Min(Math.Min(i % size, size - 1 - i % size) / 0.14f, (size - 1 - i / size) / 0.07f) / size;
            if (edge < 1) picture[i * 4 + 3] = (byte)(picture[i * 4 + 3] * edge * edge * (3 - 2 * edge));
        }
    }

    /// <summary>Returns the middle and the size of the picture: head and shoulders, or all of a unit without a head.</summary>
    private static (Vector3, float) Frame(SceneObject unit, SkinnedMeshRenderer skin, UnitLook look)
    {
        if (!look.IsSkeleton && look.Plan is Plan.Walker or Plan.Platform or Plan.Crate or Plan.Egg or Plan.Mine or Plan.Plant or Plan.Hover or Plan.Pack or (>= Plan.Spore and not Plan.Beast))
        {
            Vector3 min = new(float.MaxValue), max = new(float.MinValue);
            var (points, bones) = (skin.Mesh!.Vertices, skin.Mesh.Bones!);
            var places = skin.Bones.Select(b => b.LocalToWorld).ToArray();
            for (var i = 0; i < points.Length; i++)
                if (Vector3.Transform(points[i], places[bones[i]]) is var p) (min, max) = (Vector3.Min(min, p), Vector3.Max(max, p));
            return ((min + max) / 2, MathF.Max(max.X - min.X, max.Y - min.Y) * 0.53f);
        }
        var head = unit.GetInChildren<UnitRig>()[0].Bones[UnitBuilder.Skull].Position;
        var size = look.Plan == Plan.Brute || look.Oddity is Oddity.Shell or Oddity.Belly or Oddity.SpiderLegs ? 1.25f : 1.05f;
        return (head + new Vector3(0, 0.12f, 0) * size, size);
    }

    /// <summary>Paints the colours of the unit's faction behind its figure, lighter behind the head.</summary>
    private static void Paint(UnitLook look, int size, byte[] picture)
    {
        var (back, light) = (look.Faction.Main.Mix(Palette.Ink, 0.55f), (Vector4)look.Faction.Glow.Mix(look.Faction.Main, 0.45f));
        for (int y = 0, i = 0; y < size; y++)
        {
            var up = (y + 0.5f) / size;
            var row = (Vector4)back.Dark(0.45f * (1 - up));
            for (var x = 0; x < size; x++, i += 4)
            {
                var part = picture[i + 3] / 255f;
                if (part < 1)
                {
                    var shine = Math.Clamp(1 - (new Vector2((x + 0.5f) / size, up) - new Vector2(0.5f, 0.62f)).Length() * 1.7f, 0, 1);
                    var color = Vector4.Lerp(row, light, shine * shine * (3 - 2 * shine) * 0.62f) * (255 * (1 - part)) + new Vector4(0.5f);
                    (picture[i], picture[i + 1], picture[i + 2]) = ((byte)(picture[i] * part + color.X), (byte)(picture[i + 1] * part + color.Y), (byte)(picture[i + 2] * part + color.Z));
                }
                picture[i + 3] = 255;
            }
        }
    }
}
