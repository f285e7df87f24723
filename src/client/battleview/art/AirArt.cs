/*
 * Builds the scene object that holds the moving air of a battle's land. Make splits the name into
 * parts, picks particle systems by the first part, adds distant guns for a siege, and lets
 * SceneryArt add to the same object before returning it. Each system comes from Drift, which takes
 * a bare one from Particles and sets its motion, size and colours. Drift and New are local
 * functions that hang their objects below the ones Make has already created, so air and drifting
 * must exist before the switch runs.
 */
using Engine;
using KalnClient;

namespace Art;

/// <summary>What drifts through the air over the boards of each land. It is sparse, small and soft, and all but storms stay beside the board, where nobody takes it for a thing or a mark on a tile.</summary>
internal static class AirArt
{
    private const string Siege = "siege", Storm = "storm";

    /// <summary>The factors by which a storm brings more particles and makes them faster.</summary>
    private const float Gale = 1.8f, Blast = 1.7f;

    /// <param name="name">The name of a land, followed by "Storm" or "Siege" where there is one.</param>
    public static SceneObject Make(string name)
    {
        // Only whole parts between slashes count, in any case: "Mars/Storm" gives "mars" and
        // "storm". Split returns at least one part, so words[0] exists even for an empty name,
        // which then takes the last arm of the switch.
        var words = name.ToLowerInvariant().Split('/');
        var storms = words.Contains(Storm);
        var air = new SceneObject("Air", typeof(BattleAmbientEffects));
        var drifting = New<PlayParticlesAmbientEffectVisuals>("Drifting");
        // The first arm that fits wins, so temperate storms must stand before plain temperate. The
        // other lands have no storm arm; Drift strengthens their usual particles instead.
        drifting.ParticleSystems = words switch
        {
            ["temperate", ..] when storms =>
            [
                Drift(Spot.Streak, false, 2.2f, (0.16f, 0.26f), 0.55f, new(3, -16, 0.5f), 8, Color.Rgb(0xE6F0FC).WithAlpha(0.9f), Color.Rgb(0xB9CEE8).WithAlpha(0.6f)),
                Drift(Spot.Ring, false, 0.6f, (0.35f, 0.8f), 0.45f, new(0, 0.01f, 0), 0.1f, Color.White.WithAlpha(0.38f), Color.White.WithAlpha(0.22f)),
            ],
            ["temperate", ..] => [Drift(Spot.Leaf, false, 0.07f, (0.3f, 0.5f), 6, new(1.5f, -0.55f, 0.3f), 4.5f, Color.Rgb(0xB9C24A), Color.Rgb(0xE0A040))],
            ["arctic", ..] =>
            [
                Drift(Spot.Glow, false, 0.5f, (0.25f, 0.5f), 5, new(0.5f, -1.5f, -0.2f), 7, Color.White.WithAlpha(0.5f), Color.White.WithAlpha(0.8f)),
            ],
            ["voyamere", ..] => [Drift(Spot.Orb, true, 0.16f, (0.14f, 0.26f), 4, new(0.2f, 0.5f, 0.25f), 0.6f, Palette.Cyan, Palette.Violet)],
            ["mars", ..] =>
            [
                Drift(Spot.Orb, true, 0.2f, (0.14f, 0.28f), 4, new(0.9f, 0.9f, 0.3f), 0.3f, Palette.Of(Element.Fire), Palette.Gold),
                Drift(Spot.Orb, false, 0.12f, (0.14f, 0.24f), 6, new(0.8f, -0.7f, 0.2f), 5, Color.Rgb(0x2C2228).WithAlpha(0.7f), Color.Rgb(0x5B4A4A).WithAlpha(0.7f)),
            ],
            _ =>
            [
                Drift(Spot.Orb, false, 0.2f, (0.14f, 0.26f), 2, new(2.5f, 0.15f, 0.8f), 0.8f, Color.Rgb(0xE9CB98).WithAlpha(0.8f), Color.Rgb(0xB88A58).WithAlpha(0.8f)),
            ],
        };
        // A siege comes on top of the weather, so a name may hold both words.
        if (words.Contains(Siege))
        {
            // Guns behind the hills: their light is seen first.
            var guns = New<BombardmentAmbientEffectVisuals>("Guns");
            (guns.BomberPrefab, guns.SpawnFrequency, guns.CameraShakeDelay) = (Recipes.Get<SceneObject>("", "effect:glare/Fire/1.6/0.8")!, new(7, 16), 0.9f);
        }
        SceneryArt.Add(air, words[0], storms);
        return air;

        T New<T>(string part) where T : Component
        {
            var it = new SceneObject(part);
            it.Transform.SetParent(air.Transform, false);
            return it.Add<T>();
        }

        // The length of way sets the speed, from 0.7 to 1.2 times that length, so a longer vector
        // also means faster particles.
        ParticleSystem Drift(Spot spot, bool glows, float rate, (float, float) size, float life, Vector3 way, float from, Color one, Color other)
        {
            // Storms change rain by its own factors.
            if (storms && words[0] != "temperate") (rate, life, way) = (rate * Gale * Blast, life / Blast, way * new Vector3(Blast * 1.6f, Blast * 0.8f, Blast));
            // The rate grows by both factors because the shorter life would thin the air: 0.2
            // becomes 0.612 and a life of 4 about 2.35, so rate times life rises from 0.8 to 1.44,
            // just by Gale.
            var particles = Particles(drifting.SceneObject, spot, glows);
            particles.Transform.LocalPosition = new(0, from, 0);
            var over = particles.SceneObject.Add<ParticlesOverBoard>();
            (over.Rate, over.Way, over.OnlyAround) = (rate, way, !storms);
            (particles.Size, particles.Life, particles.Color) = (size, (life * 0.7f, life), (one, other));
            (particles.Speed, particles.Duration, particles.Low) = ((way.Length() * 0.7f, way.Length() * 1.2f), 1, true);
            if (spot is Spot.Leaf) (particles.Angle, particles.Spin) = ((0, 360), (-70, 70));
            if (spot is Spot.Streak) particles.Stretch = 0.12f;
            if (spot is Spot.Ring) (particles.Flat, particles.SizeOverLife) = (true, new((0, 0.2f), (1, 1)));
            return particles;
        }
    }

    /// <summary>
    /// Returns the system on an inactive object and with a default rate; Drift gives the real rate
    /// to ParticlesOverBoard.
    /// </summary>
    internal static ParticleSystem Particles(SceneObject parent, Spot spot, bool glows)
    {
        var it = new SceneObject($"{spot}");
        it.SetActive(false);
        it.Transform.SetParent(parent.Transform, false);
        var particles = it.Add<ParticleSystem>();
        (particles.SharedMaterial, particles.Loop, particles.Rate, particles.Max) = (EffectPictures.Get(spot, glows), true, default, 300);
        // Only the alpha changes, so particles neither pop up nor vanish suddenly: with a life of
        // 4 they fade in over the first 0.6 and out over the last 1.
        particles.ColorOverLife = new((0, Color.White.WithAlpha(0)), (0.15f, Color.White), (0.75f, Color.White), (1, Color.White.WithAlpha(0)));
        return particles;
    }
}
