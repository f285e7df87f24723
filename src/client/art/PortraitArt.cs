using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Engine;

namespace Art;

/// <summary>Takes the pictures of units, in a studio of their own.</summary>
public static class PortraitArt
{
    internal const float Detail = 1;

    /// <summary>The direction to the camera. It looks down a little, as on the board, where heads look up to the player.</summary>
    private static readonly Vector3 _sight = new(0, 0.44f, -1);

    /// <summary>The light of the board, from the viewer's side: with another one the colours would not be those of the figures there.</summary>
    private static readonly Mood _light = Mood.Day with { Key = new(-0.45f, 0.62f, -0.70f), KeyColor = new(1.08f, 0.99f, 0.86f) };

    /// <summary>Thick lines, which are still seen when the picture is as small as a thumbnail.</summary>
    private static readonly Material _drawn = Drawn();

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
        _studios.GetValue(World.Current, _ => new(31, 14, _sight, Color.Rgb(0x7080AC), _light)).Take(new(
            texture, Camera.CanRender ? Task.Run(() => UnitArt.Shape(Alone(look), Detail)) : Task.CompletedTask, () => Pose(look, clear),
            picture => { Enrich(picture); if (clear) Soften(picture, pixels); else Paint(look, pixels, picture); },
            // These models are finer than those on the board, and are not needed after the picture.
            () => UnitArt.Free(Alone(look), Detail)));
        return album.Add((look, pixels, clear), new Sprite(texture, new Rect(0, 0, pixels, pixels), default) { Name = look.UnitId });
    }

    /// <summary>Returns the look for the portrait: a single unit of the usual size.</summary>
    private static UnitLook Alone(UnitLook look) => look with { Size = 1, Members = 1 };

    private static Material Drawn()
    {
        Material drawn = new(Materials.Unit.Shader) { Name = "Portrait" };
        drawn.Set(Shader.Id("_Multiple"), 6f);
        return drawn;
    }

    private static (SceneObject, Vector3, float) Pose(UnitLook look, bool clear)
    {
        var unit = UnitArt.Model(Alone(look), Detail);
        unit.Transform.LocalAngles = new(0, look.Plan == Plan.Beast ? 215 - UnitBuilder.BeastTurn : 200, 0);
        var skin = unit.GetInChildren<SkinnedMeshRenderer>()[0];
        if (!look.IsGhost) skin.SharedMaterial = _drawn;
        var (middle, half) = Frame(skin, look);
        // Of a weapon behind the head there would only be a strip without a beginning or an end. Some heroes hold theirs before the chin.
        var hidesChin = look.Stature is Stature.Smith or Stature.Sage or Stature.Mantis;
        if ((clear || hidesChin) && !IsWhole(look)) foreach (var arm in new[] { UnitBuilder.RightArm, UnitBuilder.LeftArm }) skin.Bones[arm].LocalScale = default;
        // On a clear background, a shoulder that ends at the picture's edge looks cut off.
        return (unit, middle, clear ? half * 1.18f : half);
    }

    /// <summary>Makes the colours as strong as those of the figures on the board.</summary>
    private static void Enrich(byte[] picture)
    {
        const float more = 0.22f;
        for (var i = 0; i < picture.Length; i += 4)
        {
            var (r, g, b) = ((float)picture[i], (float)picture[i + 1], (float)picture[i + 2]);
            var grey = (r * 0.3f + g * 0.59f + b * 0.11f) * more;
            (picture[i], picture[i + 1], picture[i + 2]) = (Strong(r), Strong(g), Strong(b));

            byte Strong(float c) => (byte)Math.Clamp(c * (1 + more) - grey, 0, 255);
        }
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

    /// <summary>Whether the picture shows all of the unit, as it has no head.</summary>
    private static bool IsWhole(UnitLook look) =>
        !look.IsSkeleton && look.Plan is Plan.Walker or Plan.Platform or Plan.Crate or Plan.Egg or Plan.Mine or Plan.Plant or Plan.Hover or Plan.Pack or (>= Plan.Spore and not Plan.Beast);

    /// <summary>Returns the middle of the picture and half its height: the head with all that it wears, as this is what the unit is known by on the board, or all of a unit without a head.</summary>
    private static (Vector3, float) Frame(SkinnedMeshRenderer skin, UnitLook look)
    {
        var isWhole = IsWhole(look);
        Vector3 min = new(float.MaxValue), max = new(float.MinValue), up = Vector3.Normalize(new(0, -_sight.Z, _sight.Y)), near = Vector3.Normalize(_sight);
        var (points, bones) = (skin.Mesh!.Vertices, skin.Mesh.Bones!);
        var places = skin.Bones.Select(b => b.LocalToWorld).ToArray();
        for (var i = 0; i < points.Length; i++)
        {
            if (!isWhole && bones[i] != UnitBuilder.Skull) continue;
            var p = Vector3.Transform(points[i], places[bones[i]]);
            Vector3 seen = new(p.X, Vector3.Dot(p, up), Vector3.Dot(p, near));
            (min, max) = (Vector3.Min(min, seen), Vector3.Max(max, seen));
        }
        var (size, middle) = (max - min, (min + max) / 2);
        var half = isWhole ? MathF.Max(size.X, size.Y) * 0.53f : MathF.Max(size.X * 0.53f, size.Y * 0.57f);
        // Below the head there is room for the shoulders.
        if (!isWhole) middle.Y = max.Y - half * 0.93f;
        return (new Vector3(middle.X, 0, 0) + up * middle.Y + near * middle.Z, half);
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
