using System.Runtime.CompilerServices;
using Engine;

namespace Art;

/// <summary>Pictures of units, taken in a studio of their own. They are there in the frame that asked for them.</summary>
public static class PortraitArt
{
    internal const float Detail = 1;

    static readonly ConditionalWeakTable<World, Studio> studios = [];

    /// <summary>Square, so many pixels wide; before the colours of its faction, or before nothing.</summary>
    public static Sprite Get(UnitLook look, int pixels, bool clear = false)
    {
        var album = Album<(UnitLook, int, bool)>.Of(World.Current);
        if (album.Find((look, pixels, clear)) is { } known) return known;
        var studio = studios.GetValue(World.Current, _ => new());
        var texture = new Texture(pixels, pixels) { Name = look.UnitId };
        texture.Write(clear ? new Color[pixels * pixels] : Paint(look, pixels, null));
        // Models are made on all cores while the frame goes on.
        if (Camera.CanRender) Task.Run(() => UnitArt.Shape(Alone(look), Detail));
        studio.Waiting.Add((look, texture, clear));
        // No object does this: portraits are also asked for while templates are made, where objects stand still.
        if (!studio.IsOpen) World.Current.BeforeRender += studio.TakePictures;
        studio.IsOpen = true;
        return album.Add((look, pixels, clear), new Sprite(texture, new Rect(0, 0, pixels, pixels), default) { Name = look.UnitId });
    }

    /// <summary>Who shows one of its pictures keeps it.</summary>
    internal static void Forget(string unitId)
    {
        if (!UnitArt.IsWanted(unitId)) Album<(UnitLook, int, bool)>.Of(World.Current).Forget(key => UnitArt.IsOf(key.Item1, unitId));
    }

    /// <summary>As it sits for its picture.</summary>
    static UnitLook Alone(UnitLook look) => look with { Size = 1, Members = 1 };

    internal sealed class Studio
    {
        public readonly List<(UnitLook Look, Texture Texture, bool Clear)> Waiting = [];
        public bool IsOpen;

        const int Layer = 31;

        public void TakePictures()
        {
            // Without a window nobody sees them.
            if (!Camera.CanRender) Waiting.Clear();
            if (Waiting.Count == 0) return;
            var (mood, ambient) = (RenderSettings.Mood, RenderSettings.Ambient);
            (RenderSettings.Mood, RenderSettings.Ambient) = (Mood.Stage, Color.Rgb(0x5C6CA4));
            var camera = new SceneObject("Studio camera").Add<Camera>();
            (camera.Mask, camera.FieldOfView, camera.Near, camera.Far, camera.Background) = (1 << Layer, 14, 1, 100, Color.Clear);
            foreach (var (look, texture, clear) in Waiting)
            {
                if (texture == null) continue;
                Shoot(camera, look, texture, clear);
                texture.OnlyShown = true;
            }
            // These models are finer than those on the board, and nobody needs them again.
            foreach (var (look, _, _) in Waiting) UnitArt.Free(Alone(look), Detail);
            Waiting.Clear();
            EngineObject.DestroyNow(camera.SceneObject);
            (RenderSettings.Mood, RenderSettings.Ambient) = (mood, ambient);
        }

        static void Shoot(Camera camera, UnitLook look, Texture texture, bool clear)
        {
            var unit = UnitArt.Model(Alone(look), Detail);
            unit.Transform.LocalAngles = new(0, 202, 0);
            foreach (var part in unit.GetInChildren<Renderer>()) part.SceneObject.Layer = Layer;
            var skin = unit.GetInChildren<SkinnedMeshRenderer>()[0];
            var (middle, half) = Frame(unit, skin, look.Plan);
            // Before nothing, a shoulder that ends at the picture's edge looks cut off.
            if (clear) half *= 1.22f;
            camera.Transform.Position = middle + Vector3.Normalize(new(0, 0.10f, -1)) * (half / MathF.Tan(camera.FieldOfView * MathF.PI / 360));
            camera.Transform.LookAt(middle);
            var page = new RenderTexture(texture.Width, texture.Height, true);
            camera.Target = page;
            camera.Render();
            texture.Write(clear ? Soften(page.Read(), texture.Width) : Paint(look, texture.Width, page.Read()));
            camera.Target = null;
            EngineObject.DestroyNow(page);
            EngineObject.DestroyNow(unit);
        }

        /// <summary>Towards both sides.</summary>
        static Color[] Soften(Color[] pixels, int size)
        {
            for (var i = 0; i < pixels.Length; i++)
            {
                var edge = MathF.Min(i % size, size - 1 - i % size) / (size * 0.14f);
                if (edge < 1) pixels[i] = pixels[i].WithAlpha(pixels[i].A * edge * edge * (3 - 2 * edge));
            }
            return pixels;
        }

        /// <summary>Head and shoulders; what has none is shown whole.</summary>
        static (Vector3, float) Frame(SceneObject unit, SkinnedMeshRenderer skin, Plan plan)
        {
            if (plan is Plan.Walker or Plan.Platform or Plan.Crate or Plan.Egg or Plan.Mine or Plan.Plant or Plan.Hover or Plan.Pack)
            {
                Vector3 min = new(float.MaxValue), max = new(float.MinValue);
                var (points, bones) = (skin.Mesh!.Vertices, skin.Mesh.Bones!);
                var places = skin.Bones.Select(b => b.LocalToWorld).ToArray();
                for (var i = 0; i < points.Length; i++)
                    if (Vector3.Transform(points[i], places[bones[i]]) is var p) (min, max) = (Vector3.Min(min, p), Vector3.Max(max, p));
                return ((min + max) / 2, MathF.Max(max.X - min.X, max.Y - min.Y) * 0.53f);
            }
            var head = unit.GetInChildren<UnitRig>()[0].Bones[UnitBuilder.Skull].Position;
            var size = plan == Plan.Brute ? 1.25f : 1.05f;
            return (head + new Vector3(0, 0.12f, 0) * size, size);
        }
    }

    /// <summary>The unit over the colours of its faction, lighter behind the head.</summary>
    static Color[] Paint(UnitLook look, int size, Color[]? unit)
    {
        var (back, light) = (look.Faction.Main.Mix(Palette.Ink, 0.55f), look.Faction.Glow.Mix(look.Faction.Main, 0.45f));
        var pixels = new Color[size * size];
        for (var y = 0; y < size; y++)
            for (var x = 0; x < size; x++)
            {
                var p = new Vector2(x + 0.5f, y + 0.5f) / size;
                var shine = Math.Clamp(1 - (p - new Vector2(0.5f, 0.62f)).Length() * 1.7f, 0, 1);
                var c = back.Dark(0.45f * (1 - p.Y)).Mix(light, shine * shine * (3 - 2 * shine) * 0.62f);
                if (unit is not null && unit[y * size + x] is { A: > 0 } u) c = c.Mix(u.WithAlpha(1), u.A);
                pixels[y * size + x] = c;
            }
        return pixels;
    }
}
