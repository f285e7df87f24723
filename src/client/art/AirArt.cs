/*
 * Builds the moving air over a board as one object with a child for each effect: particles that
 * suit the theme, a flock of birds and, for a siege, distant guns. Make picks the effects from the
 * name, while Drift and Flock shape the particle systems. Both start from Particles, which sets
 * what they share, and then override what differs.
 */
using Engine;
using KalnClient;

namespace Art;

/// <summary>What drifts over the boards of each land: little and small, so that it hides nobody.</summary>
static class AirArt
{
    /// <summary>
    /// Ends the name of a board under siege: "arctic/Siege" is cut to "arctic" for the choice of
    /// particles and also gets the guns.
    /// </summary>
    const string Siege = "/Siege";

    public static SceneObject Make(string name)
    {
        var air = new SceneObject("Air", typeof(BattleAmbientEffects));
        // Drift reads this variable and Flock reads birds, so each holder must exist before its
        // function is called.
        var drifting = New<PlayParticlesAmbientEffectVisuals>("Drifting");
        drifting.ParticleSystems =
        [
            name.Replace(Siege, "").ToLowerInvariant() switch
            {
                "temperate" => Drift(Spot.Leaf, false, 0.05f, (0.45f, 0.75f), 6, new(1.5f, -0.55f, 0.3f), 4.5f, Color.Rgb(0xB9C24A), Color.Rgb(0xE0A040)),
                "arctic" => Drift(Spot.Flake, false, 0.09f, (0.3f, 0.55f), 5, new(0.7f, -1.5f, -0.2f), 7, Color.White.WithAlpha(0.75f), Color.White),
                "voyamere" => Drift(Spot.Spark, true, 0.05f, (0.4f, 0.8f), 4, new(0.2f, 0.5f, 0.25f), 0.6f, Palette.Cyan, Palette.Violet),
                "mars" => Drift(Spot.Orb, true, 0.07f, (0.2f, 0.42f), 4, new(0.9f, 0.9f, 0.3f), 0.3f, Palette.Of(Element.Fire), Palette.Gold),
                _ => Drift(Spot.Orb, false, 0.09f, (0.13f, 0.26f), 3, new(4.5f, 0.15f, 0.8f), 0.8f, Color.Rgb(0xE9CB98).WithAlpha(0.8f), Color.Rgb(0xB88A58).WithAlpha(0.8f)),
            },
        ];
        // The first blow of a battle scares them off.
        var birds = New<PlayParticlesAmbientEffectVisuals>("Birds");
        (birds.IsActiveInBattle, birds.ParticleSystems) = (false, [Flock()]);
        // The case of the theme does not matter, but that of this ending does.
        if (name.EndsWith(Siege, StringComparison.Ordinal))
        {
            // Guns somewhere behind the hills: first their light is seen.
            var guns = New<BombardmentAmbientEffectVisuals>("Guns");
            (guns.BomberPrefab, guns.SpawnFrequency, guns.CameraShakeDelay) = (Recipes.Get<SceneObject>("", "effect:glare/Fire/1.6/0.8"), new(7, 16), 0.9f);
        }
        return air;

        T New<T>(string part) where T : Component
        {
            var it = new SceneObject(part);
            it.Transform.SetParent(air.Transform, false);
            return it.Add<T>();
        }

        // The life is the longest one, and the shortest is 0.7 of it: 5 for flakes means 3.5 to 5.
        // The vector gives both direction and speed: theirs is about 1.67 long, so they move at
        // about 1.17 to 2.
        ParticleSystem Drift(Spot spot, bool glows, float rate, (float, float) size, float life, Vector3 way, float from, Color one, Color other)
        {
            var particles = Particles(drifting.SceneObject, spot, glows);
            particles.Transform.LocalPosition = new(0, from, 0);
            // The rate goes to this component; the particle system keeps the default one from
            // Particles.
            particles.SceneObject.Add<ParticlesOverBoard>().Rate = rate;
            (particles.Size, particles.Life, particles.Color, particles.Shape) = (size, (life * 0.7f, life), (one, other), new() { Ahead = way });
            (particles.Speed, particles.Duration) = ((way.Length() * 0.7f, way.Length() * 1.2f), 1);
            // Only leaves and flakes are turned, starting at any angle and spinning either way.
            if (spot is Spot.Leaf or Spot.Flake) (particles.Angle, particles.Spin) = ((0, 360), (-70, 70));
            return particles;
        }

        // Four birds start together at the side of the board. They live for 10 of the 11 in each
        // round, so one flock is gone before the next appears.
        ParticleSystem Flock()
        {
            var flock = Particles(birds.SceneObject, Spot.Bird, false);
            flock.Transform.LocalPosition = new(-16, 9, 0);
            flock.SceneObject.Add<ParticlesOverBoard>();
            (flock.Burst, flock.Duration, flock.StartDelay, flock.Max) = (4, 11, 1.5f, 12);
            (flock.Size, flock.Life, flock.Color, flock.Shape, flock.Speed) = ((1.0f, 1.4f), (10, 10), (Palette.Ink.WithAlpha(0.7f), Palette.Ink.WithAlpha(0.7f)), new() { Ahead = new(1, 0, 0.35f) }, (4.4f, 4.9f));
            return flock;
        }
    }

    static ParticleSystem Particles(SceneObject parent, Spot spot, bool glows)
    {
        var it = new SceneObject($"{spot}");
        // Switched off before the particle system is added, so it is set up while inactive.
        // Nothing in this class switches it on.
        it.SetActive(false);
        it.Transform.SetParent(parent.Transform, false);
        var particles = it.Add<ParticleSystem>();
        (particles.SharedMaterial, particles.Loop, particles.Rate, particles.Max) = (EffectPictures.Get(spot, glows), true, default, 90);
        // Fades in over the first 15% of a life and out over the last quarter, so nothing pops up
        // or vanishes at once. With a life of 4, that is until 0.6 and from 3.
        particles.ColorOverLife = new((0, Color.White.WithAlpha(0)), (0.15f, Color.White), (0.75f, Color.White), (1, Color.White.WithAlpha(0)));
        return particles;
    }
}
