/*
 * Builds the scenery around a board as children of one air object. Add is the way in: it picks the
 * look and light of the land, takes the shared meshes from ShapesOf and passes each part to a
 * helper. What the wind bends is a single skinned mesh, so the helpers that create its bones
 * return them, and Add joins them in the order in which Shape and Bend numbered them. The helpers
 * only create objects and set their values; the motion comes from the components they attach, such
 * as Cloth, Orbit, RotateObject and BoidController.
 */
using Engine;
using KalnClient;

namespace Art;

/// <summary>The moving scenery around a board, different for each land: plants, flags, birds and small motions on single tiles.</summary>
internal static partial class SceneryArt
{
    /// <summary>
    /// These counts fix the numbering of bones in the wind mesh: plants have 0 to 2, the flag has 3
    /// to 7 once Bend has split it, shards follow where a land has them, and the sails come last.
    /// The meshes and the transforms are both made from these constants, so a count written out by
    /// hand on one side would tie vertices to the wrong bones.
    /// </summary>
    private const int Plants = 3, Flags = 1, Birds = 5, Shards = 3, WaysOut = 3;

    /// <summary>The number of bones in a flag, and its length and height.</summary>
    private const int Cloth = 5;
    /// <summary>
    /// Bend cuts the flag into steps of Long / Cloth = 0.52, and Hoist gives the same step to the
    /// waving cloth. Pole is both the height of the mast's mesh and the measure from which the flag
    /// hangs.
    /// </summary>
    private const float Long = 2.6f, High = 1.15f, Pole = 3.9f;

    /// <summary>How the scenery of a land looks. No flag has the colour of a side. Birds are either large and slow or small and quick.</summary>
    private sealed record Look(Color Flag, Color Sign, Color Bird, float Span, float Speed, float Taper = 0.2f, float Notch = 0);

    /// <summary>
    /// A land without an arm of its own gets the last look. Taper changes the flag's height towards
    /// its tip: 0.9 leaves a tenth of it, so the flag is pointed, while -0.1 widens it to 1.1
    /// times. Notch pulls back the middle of the end: 0.8 moves it from 2.6 to 1.8, which leaves
    /// two tails.
    /// </summary>
    private static Look Of(string land) => land switch
    {
        "temperate" => new(Color.Rgb(0xE8C14A), Color.Rgb(0x2F6B3C), Color.Rgb(0x2A3350), 0.38f, 8),
        "arctic" => new(Color.Rgb(0xEEF2FA), Color.Rgb(0x55708C), Color.Rgb(0xF2F5FA), 0.46f, 6),
        "voyamere" => new(Color.Rgb(0x8F5BD8), Color.Rgb(0x8CF0E0), Color.Rgb(0x1E1838), 0.38f, 7, Taper: 0.9f),
        "mars" => new(Color.Rgb(0xF0D8B0), Color.Rgb(0xD87838), Color.Rgb(0x1B1720), 0.46f, 6, Taper: -0.1f, Notch: 0.8f),
        _ => new(Color.Rgb(0xF3E4C0), Color.Rgb(0x1F8F86), Color.Rgb(0xF6F4EE), 0.5f, 5),
    };

    /// <summary>The light of a land: sun, sky, edges and haze. Lands differ only a little, so that figures and marks look the same everywhere.</summary>
    private static (Vector3 Sun, Vector3 Sky, Vector3 Rim, Vector3 Haze) Light(string land, bool storms) => land switch
    {
        "temperate" when storms => (new(0.98f, 1.00f, 1.02f), new(0.43f, 0.52f, 0.70f), new(0.70f, 0.90f, 1.20f), new(0.16f, 0.20f, 0.25f)),
        "temperate" => (new(1.20f, 1.09f, 0.88f), new(0.40f, 0.48f, 0.64f), new(0.80f, 0.95f, 1.05f), new(0.16f, 0.25f, 0.20f)),
        "arctic" => (new(1.12f, 1.09f, 1.02f), new(0.43f, 0.53f, 0.78f), new(0.80f, 1.00f, 1.30f), new(0.28f, 0.38f, 0.52f)),
        "voyamere" => (new(1.08f, 1.00f, 1.06f), new(0.42f, 0.43f, 0.76f), new(0.80f, 0.85f, 1.35f), new(0.03f, 0.07f, 0.18f)),
        "mars" => (new(1.24f, 1.04f, 0.84f), new(0.42f, 0.43f, 0.60f), new(1.00f, 0.85f, 0.90f), new(0.32f, 0.17f, 0.13f)),
        _ => (new(1.24f, 1.09f, 0.86f), new(0.41f, 0.47f, 0.64f), new(0.85f, 0.90f, 1.05f), new(0.38f, 0.29f, 0.20f)),
    };

    /// <summary>Adds the scenery of a land below the object that holds the air of a board.</summary>
    public static void Add(SceneObject air, string land, bool storms)
    {
        // Storms change the light of the temperate land only; the other arms of Light ignore them.
        var (look, light) = (Of(land), Light(land, storms));
        var shine = New<GlobalMaterialControl>("Light");
        (shine.realtimeLightColor, shine.globalUnitAmbientColor, shine.globalRimColor) = (Tone(light.Sun), Tone(light.Sky), Tone(light.Rim));
        shine.fogColor = Tone(light.Haze);
        // ShapesOf waits here if the meshes are still being made on another core, and makes them
        // itself if nobody has called Prepare. Later boards of the same land get the same meshes,
        // so nothing here may change them for one board.
        var (shapes, plants, landmarks) = (ShapesOf(land), New<PlantAmbientEffectVisuals>("Plants"), New<LandmarkAmbientEffectVisuals>("Landmarks"));
        // The plants' transforms must be in the list before the next statement copies them into
        // the bones.
        for (var i = 0; i < Plants; i++) plants.Plants.Add(Below(plants.SceneObject, "Plant").Transform);
        // A vertex finds its bone by its place in this list, so the order has to be that of Shape:
        // plants, flag, shards, sails. Voyamere gets 3 + 5 + 3 + 1 = 12 bones, and the other lands
        // 3 + 5 + 0 + 1 = 9. A helper that returned one bone more or less would shift all that
        // come after it.
        Skin(plants.SceneObject, shapes.Wind).Bones = [.. plants.Plants, .. Hoist(landmarks, shapes.Mast), .. Build(landmarks, shapes.Landmark, land), Spin(landmarks)];
        Fly(New<BirdAmbientEffectVisuals>("Birds"), shapes.Birds, look);
        Stir(New<TileAmbientEffectVisuals>("Tiles"), Land.Get(land).Leaf);
        Roll(New<WaterAmbientEffectVisuals>("Water"), land);
        var wayOut = New<DragonFlyAwayVisualsWaypointConfig>("Way out");
        // The points for leaving are only created here, at the origin of their parent.
        for (var i = 0; i < WaysOut; i++) wayOut.RandomWayPoints.Add(Below(wayOut.SceneObject, "Way").Transform);
        wayOut.FinalWayPoint = Below(wayOut.SceneObject, "End").Transform;

        T New<T>(string part) where T : Component => Below(air, part).Add<T>();
        static Color Tone(Vector3 light) => new(light.X, light.Y, light.Z);
    }

    /// <summary>
    /// The parent is set without keeping the place in the world, so the position that follows
    /// counts from the parent.
    /// </summary>
    private static SceneObject Below(SceneObject parent, string name, Vector3 at = default)
    {
        var it = new SceneObject(name);
        it.Transform.SetParent(parent.Transform, false);
        it.Transform.LocalPosition = at;
        return it;
    }

    /// <summary>Adds the effects on tiles: leaves that fall from bushes, and light on water.</summary>
    private static void Stir(TileAmbientEffectVisuals tiles, Color leaf)
    {
        var leaves = AirArt.Particles(tiles.SceneObject, Spot.Leaf, false);
        (leaves.Burst, leaves.Size, leaves.Life, leaves.Speed, leaves.Gravity, leaves.Drag) = (3, (0.4f, 0.65f), (1.4f, 2.2f), (0.8f, 1.8f), 1.1f, 0.8f);
        (leaves.Shape, leaves.Color, leaves.Angle, leaves.Spin) = (new() { Kind = "Dome", Radius = 1.1f }, (leaf, leaf.Mix(Color.Rgb(0xE0D060), 0.5f)), (0, 360), (-120, 120));
        var glitter = AirArt.Particles(tiles.SceneObject, Spot.Glow, true);
        (glitter.Burst, glitter.Size, glitter.Life, glitter.Speed, glitter.SizeOverLife) = (2, (0.3f, 0.6f), (0.5f, 0.9f), default, new((0, 0), (0.4f, 1), (1, 0)));
        glitter.Shape = new() { Kind = "Disc", Radius = 1.2f };
        var ripple = AirArt.Particles(tiles.SceneObject, Spot.Ring, false);
        (ripple.Burst, ripple.Size, ripple.Life, ripple.Speed, ripple.Flat, ripple.SizeOverLife) = (1, (1.1f, 1.8f), (1.4f, 2), default, true, new((0, 0.1f), (1, 1)));
        (ripple.Shape, ripple.Color) = (new() { Kind = "Disc", Radius = 0.9f }, (Color.White.WithAlpha(0.5f), Color.White.WithAlpha(0.3f)));
        // Each row pairs the kinds of tiles, separated by spaces, with the particles for them.
        // Swamp stands in two rows, since it has both glitter and ripples.
        foreach (var (kinds, sign) in new[] { ("Shrub DryBush", leaves), ("Swamp BrokenIce", glitter), ("Swamp", ripple) })
        {
            (sign.Space, sign.PlayOnEnable, sign.Low) = (ParticleSpace.World, false, true);
            // Kinds and Signs belong together by index, so an entry must be added to both or to
            // neither.
            tiles.Kinds.Add(kinds);
            tiles.Signs.Add(sign);
        }
    }

    private static void Roll(WaterAmbientEffectVisuals water, string land)
    {
        // The crests are four times as wide as long and lie flat. Their fixed angle of 90 degrees
        // goes with the direction Ahead along X, so change the two together.
        var crests = water.Crests = AirArt.Particles(water.SceneObject, Spot.Crest, false);
        (crests.Size, crests.WidthFactor, crests.Life, crests.Speed, crests.Flat, crests.Space) = ((0.55f, 0.85f), 4, (2.6f, 3.6f), (0.2f, 0.35f), true, ParticleSpace.World);
        (crests.Shape, crests.Color, crests.SizeOverLife) = (new() { Kind = "Disc", Radius = 0.5f, Ahead = Vector3.UnitX }, (Color.White.WithAlpha(0.5f), Color.White.WithAlpha(0.8f)), new((0, 0.5f), (0.5f, 1), (1, 0.7f)));
        (crests.Angle, crests.PlayOnEnable, water.Land) = ((90, 90), false, land);
    }

    /// <summary>
    /// Adds one mesh whose parts move with their bones. The mesh itself lies out of the picture: there is a dark spot below the place of each thing, and its shadow is drawn as on ground of that height.
    /// </summary>
    private static SkinnedMeshRenderer Skin(SceneObject parent, Mesh body)
    {
        var skin = Below(parent, "Mesh", new(-60, 0, -60)).Add<SkinnedMeshRenderer>();
        (skin.Mesh, skin.SharedMaterial) = (body, Materials.Scenery);
        return skin;
    }

    /// <summary>
    /// Creates the mast and the chain of bones for each flag, and returns the bones from the pole
    /// to the tip, as Bend numbers them.
    /// </summary>
    private static List<Transform> Hoist(LandmarkAmbientEffectVisuals landmarks, Mesh mast)
    {
        List<Transform> bones = [];
        for (var i = 0; i < Flags; i++)
        {
            var pole = Stand(landmarks, "Flag", 3.2f, mast);
            // The flag hangs by its middle, so its top edge lies 0.1 below the top of the pole:
            // 3.9 - 0.575 - 0.1 = 3.225.
            var top = Below(pole, "Top", new(0, Pole - High / 2 - 0.1f, 0));
            // The wind blows to the right and a little away from the viewer. The flag's bones look back to the pole.
            top.Transform.LocalAngles = new(0, 180 - 14, 0);
            var (waving, chain) = (top.Add<Cloth>(), top.Add<StretchBoneChain>());
            // Each bone is a child of the one before it, so a turn near the pole carries the rest
            // of the flag along.
            for (var k = 0; k < Cloth; k++) waving.Bones.Add(Below(k == 0 ? top : waving.Bones[^1].SceneObject, "Bone").Transform);
            (waving.Step, waving.Phase) = (Long / Cloth, i * 2);
            // The chain's target is a child of the gust, which marks its place at nine tenths of
            // the flag's length; the wave is added to the child alone.
            var wind = Below(Below(pole, "Gust", new(Long * 0.9f, Pole - High / 2 - 0.2f, -0.6f)), "Wind");
            wind.Add<WaveDisplacement>().WaveHeight = 0.35f;
            (chain.TargetControl, chain.RestLength, chain.OverallEffectWeight, chain.NoiseScale, chain.NoiseSpeed) = (wind.Transform, Long, 0.45f, 0.5f, 0.8f);
            // Both components work on the same five bones, so this has to come after the loop that
            // fills waving.Bones.
            chain.Bones.AddRange(waving.Bones);
            bones.AddRange(waving.Bones);
        }
        return bones;
    }

    /// <summary>Places a landmark, which never moves.</summary>
    /// <param name="aside">The distance from the path, towards the water.</param>
    private static SceneObject Stand(LandmarkAmbientEffectVisuals landmarks, string name, float aside, Mesh mesh)
    {
        // Landmarks and Aside are matched by index and must grow together. The mesh sits on a
        // child, so that flames, orbits and flags can be attached to the returned object beside
        // it.
        var it = Below(landmarks.SceneObject, name);
        landmarks.Landmarks.Add(it.Transform);
        landmarks.Aside.Add(aside);
        var body = Below(it, "Body");
        (body.Add<MeshFilter>().SharedMesh, body.Add<MeshRenderer>().SharedMaterial) = (mesh, Materials.Scenery);
        return it;
    }

    /// <summary>Builds what stands beside the path: fires in cold or dark lands, and floating stones over haunted ground.</summary>
    private static List<Transform> Build(LandmarkAmbientEffectVisuals landmarks, Mesh foot, string land)
    {
        // Negative, so these things stand on the other side of the path than the flag, which has
        // 3.2.
        const float Aside = -3.3f;
        // The cases must agree with those in Landmark, which shapes the foot and the shards: a
        // land with shards in its mesh has to return as many transforms here.
        switch (land)
        {
            case "arctic" or "mars":
                Burn(Stand(landmarks, "Fire", Aside, foot));
                return [];
            case "voyamere":
                var altar = Stand(landmarks, "Altar", Aside, foot);
                Shine(altar, Palette.Violet, 1.4f, 3);
                return [.. Enumerable.Range(0, Shards).Select(i =>
                {
                    // Every shard circles a centre of its own. For i = 0, 1, 2 the heights are
                    // 1.7, 1.85 and 2, the radii 0.55, 0.77 and 0.99, and the speeds 0.9, 0.35 and
                    // -0.2, so the last one circles the other way.
                    var path = Below(altar, "Path", new(0, 1.7f + i * 0.15f, 0));
                    var orbit = Below(path, "Shard").Add<Orbit>();
                    (orbit.Origin, orbit.Radius, orbit.Speed, orbit.Magnitude, orbit.Frequency, orbit.BankingScale) = (path.Transform, 0.55f + i * 0.22f, 0.9f - i * 0.55f, 0.22f, 2, 0);
                    return orbit.Transform;
                })];
            // Without shards in the mesh, the bone of the sails comes directly after those of the
            // flag.
            default: return [];
        }
    }

    /// <summary>Adds the sails of a windmill, which are shown where one stands.</summary>
    private static Transform Spin(LandmarkAmbientEffectVisuals landmarks)
    {
        landmarks.Sails = Below(landmarks.SceneObject, "Sails").Transform;
        // A rate of 0.4 a second and a life of 2.5 seconds keep about one glow alight at a time,
        // so the lamp swells and fades without a gap.
        var lamp = landmarks.Lamp = AirArt.Particles(landmarks.SceneObject, Spot.Glow, true);
        (lamp.Rate, lamp.Life, lamp.Size, lamp.Speed, lamp.Ahead) = ((0.4f, 0.4f), (2.5f, 2.5f), (5, 5), default, 3);
        (lamp.Color, lamp.SizeOverLife) = ((Color.Rgb(0xFFE0A0).WithAlpha(0.5f), Color.Rgb(0xFFE0A0).WithAlpha(0.5f)), new((0, 0.4f), (0.5f, 1), (1, 0.4f)));
        landmarks.Smoke = Rise(landmarks.SceneObject);
        // The wheel turns below Sails, so the sails can be placed and turned as a whole without
        // disturbing the spin. The bone is therefore the wheel.
        var wheel = Below(landmarks.Sails.SceneObject, "Wheel");
        wheel.Add<RotateObject>().localRotationSpeedZ = -25;
        return wheel.Transform;
    }

    /// <summary>Adds soft smoke that spreads as it rises.</summary>
    private static ParticleSystem Rise(SceneObject source)
    {
        var smoke = AirArt.Particles(source, Spot.Glow, false);
        (smoke.Rate, smoke.Life, smoke.Size, smoke.Speed, smoke.SizeOverLife) = ((1.6f, 1.6f), (3.5f, 4.5f), (2.6f, 3.4f), (0.8f, 1), new((0, 0.3f), (1, 1)));
        (smoke.Shape, smoke.Color) = (new() { Kind = "Cone", Radius = 0.1f, Angle = 10 }, (Color.Rgb(0xF4ECE8).WithAlpha(0.4f), Color.Rgb(0xE0D8D8).WithAlpha(0.5f)));
        return smoke;
    }

    /// <summary>
    /// The default height lies just above the embers of the foot, whose top is at 1.44. Flames,
    /// smoke and light are switched on here, whereas Spin leaves its lamp and smoke as they were
    /// made.
    /// </summary>
    private static void Burn(SceneObject bowl, float height = 1.5f)
    {
        var flames = AirArt.Particles(bowl, Spot.Flame, false);
        flames.Transform.LocalPosition = new(0, height, 0);
        (flames.Rate, flames.Life, flames.Size, flames.Speed, flames.SizeOverLife) = ((9, 9), (0.5f, 0.8f), (0.7f, 1.15f), (1.2f, 2f), new((0, 0.6f), (0.3f, 1), (1, 0.1f)));
        (flames.Shape, flames.Color) = (new() { Kind = "Cone", Radius = 0.3f, Angle = 8 }, (Palette.Of(Element.Fire), Palette.Gold));
        flames.SceneObject.SetActive(true);
        var smoke = Rise(bowl);
        smoke.Transform.LocalPosition = new(0, height + 1, 0);
        smoke.SceneObject.SetActive(true);
        Shine(bowl, Palette.Of(Element.Fire), 9, 0.3f);
    }

    /// <summary>Adds light on the ground that flickers or breathes, with the given flashes a second and the duration of each.</summary>
    private static void Shine(SceneObject source, Color color, float rate, float seconds)
    {
        // Rate times seconds tells how many glows overlap. The fire has 9 × 0.3 = 2.7 short ones,
        // which flicker; the altar has 1.4 × 3 = 4.2 long ones, which breathe.
        var light = AirArt.Particles(source, Spot.Glow, true);
        light.Transform.LocalPosition = new(0, 0.2f, 0);
        (light.Rate, light.Life, light.Size, light.Speed, light.Flat) = ((rate, rate), (seconds, seconds), (6.5f, 9), default, true);
        light.Color = (color.WithAlpha(0.16f), color.WithAlpha(0.24f));
        light.SceneObject.SetActive(true);
    }

    private static void Fly(BirdAmbientEffectVisuals birds, Mesh body, Look look)
    {
        birds.Body = Skin(birds.SceneObject, body);
        // The mesh starts hidden and gets no bones here. It numbers three for each bird: the body,
        // the wing towards -X and the wing towards +X.
        birds.Body.Enabled = false;
        var bird = Below(birds.SceneObject, "Bird");
        // This bird is only the template that the flock spawns from, so it stays inactive itself.
        bird.SetActive(false);
        bird.Transform.LocalScale = new(look.Span);
        // Flapping finds the wings by index, so Left has to be child 0 and Right child 1.
        Below(bird, "Left");
        Below(bird, "Right");
        bird.Add<BoidBehaviour>();
        var wings = bird.Add<Animator>();
        wings.Graph = Flapping();
        bird.Add<BirdAnimationCtrl>().bird_animator = wings;
        // The flock spawns as many birds as the mesh contains, since both use Birds.
        var flock = birds.Flock = Below(birds.SceneObject, "Flock").Add<BoidController>();
        (flock.boidPrefab, flock.SpawnCount, flock.SpawnRadius, flock.Velocity, flock.VelocityVariation) = (bird, Birds, 3, look.Speed, 0.12f);
        (flock.RotationCoeff, flock.NeighborDist, flock.TargetSwitchDelay, flock.SeparationWeight, flock.CohesionWeight) = (2.2f, 3.2f, 4, 1.5f, 0.3f);
        // BattleAmbientEffects therefore starts the birds only before the match and stops them
        // when it begins.
        birds.IsActiveInBattle = false;
    }

    private static AnimGraph Flapping()
    {
        // Makes a looping clip from a function that gets the share of the loop, from 0 to 1, and
        // returns the lift in degrees. The wings get opposite signs, so they rise and fall
        // together.
        static Clip Clip(string name, float seconds, Func<float, float> lift) => new(name, seconds)
        {
            Wrap = WrapMode.Loop, Pose = (bird, time) =>
            {
                var angle = lift(time / seconds);
                (bird.Child(0).LocalAngles, bird.Child(1).LocalAngles) = (new(0, 0, -angle), new(0, 0, angle));
            },
        };
        var graph = new AnimGraph { Name = "Bird" };
        graph.Parameters.AddRange([new("flap", ParameterKind.Trigger), new("no_flap", ParameterKind.Trigger)]);
        // The beat swings around 8 degrees: it reaches 50 after a quarter of the 0.7 seconds and
        // -34 after three quarters. Gliding holds the wings at a steady 12.
        graph.States.AddRange([new("Flap", Clip("Flap", 0.7f, t => 8 + 42 * MathF.Sin(t * MathF.Tau))), new("Glide", Clip("Glide", 1, _ => 12))]);
        graph.Transitions.AddRange([new(null, "Flap", 0.15f, false, ("flap", 1)), new(null, "Glide", 0.15f, false, ("no_flap", 1))]);
        return graph;
    }
}
