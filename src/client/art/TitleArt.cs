/*
 * Sets up the title picture in two stages that share a pair of background tasks. Prepare starts
 * the meshes of the ground and the name, and also the shapes of the heroes. Build calls Prepare
 * itself if no tasks are waiting, blocks until both meshes are done, places them with the heroes,
 * sparks and camera, and then clears the tasks. From there on, two small behaviours move the
 * sparks and fit the camera's angle to the window in each frame.
 */
using Engine;
using KalnClient;

namespace Art;

/// <summary>Builds the scene of the game's title: its name in the evening sky above three heroes of three alliances.</summary>
public static class TitleArt
{
    private static readonly Color _night = Color.Rgb(0x141A45);
    /// <summary>
    /// Ground raises a column at each of these points up to its Y, and Build sets a hero on the
    /// same point, so feet and column tops move together.
    /// </summary>
    private static readonly Vector3[] _sides = [new(-3.45f, 1.1f, 2.9f), new(2.95f, 1.1f, 2.9f)];

    /// <summary>The letters with their widths, at a height of 1. Their outlines run counter-clockwise.</summary>
    private static readonly (float Width, Vector2[] Outline)[] _letters =
    [
        (0.76f, [new(0, 0), new(0.24f, 0), new(0.24f, 0.31f), new(0.31f, 0.43f), new(0.50f, 0), new(0.76f, 0), new(0.47f, 0.62f), new(0.74f, 1), new(0.47f, 1), new(0.24f, 0.64f), new(0.24f, 1), new(0, 1)]),
        (0.84f, [new(0, 0), new(0.25f, 0), new(0.42f, 0.66f), new(0.59f, 0), new(0.84f, 0), new(0.56f, 1), new(0.28f, 1)]),
        (0.60f, [new(0, 0), new(0.60f, 0), new(0.60f, 0.22f), new(0.24f, 0.22f), new(0.24f, 1), new(0, 1)]),
        (0.74f, [new(0, 0), new(0.23f, 0), new(0.23f, 0.56f), new(0.50f, 0), new(0.74f, 0), new(0.74f, 1), new(0.51f, 1), new(0.51f, 0.44f), new(0.24f, 1), new(0, 1)]),
    ];

    private static readonly UnitLook[] _heroes =
    [
        new("Title 1", Faction.Get("Sarmanites"), Plan.Fighter, Weapon.Blade, Element.Steel, 7, IsShieldBearer: true) { Stature = Stature.Knight },
        new("Title 2", Faction.Get("Azvarene"), Plan.Fighter, Weapon.Rifle, Element.Steel, 1) { Stature = Stature.Stork },
        new("Title 3", Faction.Get("Vethrune"), Plan.Fighter, Weapon.GreatScythe, Element.Steel, 22) { Stature = Stature.Pear },
    ];

    /// <summary>
    /// Both are null until Prepare and again after Build. They are set together, so a test of
    /// _ground answers for both.
    /// </summary>
    private static Task<Mesh>? _ground, _name;

    /// <summary>Starts the slow parts of the work on other cores.</summary>
    public static void Prepare()
    {
        foreach (var look in _heroes) Task.Run(() => UnitArt.Shape(look, UnitArt.Large));
        (_ground, _name) = (Task.Run(Ground), Task.Run(Name));
    }

    /// <summary>Fills the active scene, with its camera and its light.</summary>
    public static void Build()
    {
        if (_ground == null) Prepare();
        RenderSettings.Mood = Mood.Stage;
        RenderSettings.Ambient = new(0.30f, 0.38f, 0.66f);
        StageArt.Evening();
        Hero(_heroes[0], 1.08f, 193, new(0.10f, 0, -1.2f));
        Hero(_heroes[1], 0.95f, 154, _sides[0]);
        Hero(_heroes[2], 0.95f, 209, _sides[1]);
        // GetResult blocks until the task is done, and throws the task's own exception if it
        // failed.
        Place(_ground!.GetAwaiter().GetResult(), Materials.Ground);
        var letter = EngineObject.Clone(Materials.Scenery);
        letter.Set(Shader.Id("_Multiple"), 1f);
        Place(_name!.GetAwaiter().GetResult(), letter);
        (_ground, _name) = (null, null);
        for (var i = 0; i < 3; i++) Place(Sparks(i), Materials.Glow).SceneObject.Add<Drift>().Height = 12 + i * 1.7f;
        var camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        camera.SceneObject.Add<ParallaxingCamera>().Look(new(0, 3.1f, -18), new(0, 2.85f, 0));
        (camera.Near, camera.Far, camera.Background) = (2, 200, _night);
        camera.SceneObject.Add<WideEnough>();
    }

    private static void Hero(UnitLook look, float size, float turn, Vector3 at)
    {
        var hero = UnitArt.LargeModel(look).Transform;
        (hero.LocalScale, hero.LocalAngles, hero.LocalPosition) = (new(size), new(0, turn, 0), at);
        hero.SceneObject.Add<ParallaxingRotation>();
    }

    private static MeshRenderer Place(Mesh mesh, Material material)
    {
        var it = new SceneObject(mesh.Name, typeof(MeshFilter), typeof(MeshRenderer));
        it.Get<MeshFilter>()!.SharedMesh = mesh;
        it.Get<MeshRenderer>()!.SharedMaterial = material;
        return it.Get<MeshRenderer>()!;
    }

    private static Mesh Ground()
    {
        Solid floor = new();
        for (var c = -12; c <= 12; c++)
            for (var r = -3; r <= 5; r++)
            {
                // The seed comes from the tile's place, so the floor looks the same each time. A
                // tone above zero lightens the top; one below mixes in the side colour, by about
                // 0.22 at most.
                var tone = new Random(c * 7 + r * 13 + 400).NextSingle() * 0.18f - 0.09f;
                Color top = Color.Rgb(0x3A4676), side = Color.Rgb(0x141B36);
                using (floor.At(TileArt.At(c, r) * 0.62f, yaw: 30, scale: 0.62f))
                    floor.Loft(new(tone > 0 ? top.Light(tone) : top.Mix(side, -tone * 2.4f), 0), 6, new(-1.2f, 1.955f, 1.955f), new(-0.09f, 1.955f, 1.955f), new(0, 1.845f, 1.845f));
            }
        foreach (var at in _sides)
            using (floor.At(at with { Y = 0 }, yaw: 30))
                floor.Loft(new(Color.Rgb(0x4A5890), 0), 6, new(-0.1f, 1.5f, 1.5f), new(at.Y - 0.10f, 1.42f, 1.42f), new(at.Y, 1.34f, 1.34f));
        // Shade falls with depth: 1 at height 0, 0.5 at -0.25, and 0.2 from -0.4 down.
        return floor.Bake("Ground", ownShade: p => Math.Clamp(1 + p.Y * 2, 0.2f, 1));
    }

    /// <summary>Builds the name in golden letters; the crystal core of the game's armour is the bar of the A.</summary>
    private static Mesh Name()
    {
        const float size = 1.38f, gap = 0.13f, thick = 0.26f;
        Paint face = new(Color.Rgb(0xEFD79A), 0, 0.75f), rim = new(Color.Rgb(0xE39A2C), 0.9f), core = new(Color.Rgb(0x58DCFF), 0, 1);
        var word = new Solid();
        // Centres the word on x = 0. Widths of 2.94 and three gaps of 0.13 make 3.33, so the
        // letters start at -1.665, -0.775, 0.195 and 0.925, before scaling.
        var x = -(_letters.Sum(l => l.Width) + gap * (_letters.Length - 1)) / 2;
        // The letters are read from the side where depth is smaller, so they are turned.
        using (word.At(new(0, 5.35f, -0.4f), pitch: 6, scale: size))
        using (word.In(Matrix4x4.CreateScale(1, 1, -1)))
            foreach (var (wide, outline) in _letters)
            {
                using (word.At(new(x, 0, 0))) word.Slab(face, rim, thick, 0.045f, outline);
                // The letter is known by its width alone. The test is exact because the number is
                // only copied, but another letter of width 0.84 would get a crystal too.
                if (wide == _letters[1].Width)
                    using (word.At(new(x + wide / 2, 0.17f, thick / 2))) { word.Plate(rim, 0.22f, 0.2f, 0, Hexagon(0.155f)); word.Plate(core, 0.30f, 0.3f, 0.03f, Hexagon(0.115f)); }
                x += wide + gap;
            }
        return word.Bake("Name");
    }

    private static Vector2[] Hexagon(float radius) => [.. Enumerable.Range(0, 6).Select(i => new Vector2(MathF.Cos(i * MathF.Tau / 6), MathF.Sin(i * MathF.Tau / 6)) * radius)];

    private static Mesh Sparks(int group)
    {
        var (light, dice) = (new LightShape(), new Random(7 + group));
        for (var i = 0; i < 26; i++)
        {
            // The cube favours small sparks: a draw of 0.5 gives a radius of about 0.029, in a
            // range from 0.02 to 0.09. One more draw here would change the sparks that follow.
            var (r, at) = (0.02f + 0.07f * MathF.Pow(dice.NextSingle(), 3), new Vector3(dice.NextSingle() * 14 - 7, dice.NextSingle() * 24 - 12, dice.NextSingle() * 8 - 6));
            light.Glow(at, new(r, 0, 0), new(0, r, 0), (i % 3 == 0 ? Color.Rgb(0x58DCFF) : Color.Rgb(0xFFC648)).Light(0.3f));
        }
        return light.Build("Sparks");
    }

    /// <summary>Lets its object rise slowly, again and again.</summary>
    private sealed class Drift : Behaviour
    {
        internal float Height;
        /// <summary>
        /// The group climbs from a third of Height below the origin to two thirds above it, then
        /// jumps back: from -4 to 8 for a Height of 12. A Height of 0 would make the remainder NaN.
        /// </summary>
        protected override void OnFrame() => Transform.LocalPosition = new(MathF.Sin(Clock.Now * 0.4f + Height) * 0.3f, Clock.Now * 0.35f % Height - Height / 3, 0);
    }

    /// <summary>Widens the camera's angle, so that narrow windows see as much from side to side as tall ones do.</summary>
    private sealed class WideEnough : Behaviour
    {
        protected override void OnStarted() => OnFrame();
        protected override void OnFrame()
        {
            var camera = Get<Camera>()!;
            // The angle is about 30.5 degrees down to an aspect of 0.5625. Below that, the height
            // seen grows by 0.5625 / aspect, so the width stays the same: at 0.45 the factor is
            // 1.25 and the angle about 37.6 degrees.
            camera.FieldOfView = MathF.Atan(0.2726f * MathF.Max(1, 0.5625f / camera.Aspect)) * 360 / MathF.PI;
        }
    }
}
