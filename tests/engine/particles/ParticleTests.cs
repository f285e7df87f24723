/*
 * Checks particle systems and trails by stepping a world, or by simulating directly, and then
 * reading particles or the shapes they fill. Make builds a system with a fixed seed and a known
 * rate and life, so that counts can be worked out from the steps of 1/60 s. All takes the living
 * particles as an array of their own, which later steps leave unchanged. Quads stands in for the
 * drawing target and keeps just the x positions and sheet frames that the tests compare.
 */
namespace Engine.Tests;

public class ParticleTests
{
    /// <summary>
    /// The holder stays inactive until the settings are made, because enabling it may start the
    /// system. The caller's settings come after the common ones and override them.
    /// </summary>
    private static ParticleSystem Make(Action<ParticleSystem> set)
    {
        var holder = new SceneObject("Particles");
        holder.SetActive(false);
        var system = holder.Add<ParticleSystem>();
        (system.Rate, system.Life, system.AutoSeed, system.Seed, system.Speed) = ((60, 60), (0.5f, 0.9f), false, 7, (1, 3));
        set(system);
        holder.SetActive(true);
        return system;
    }

    private static Particle[] All(ParticleSystem system)
    {
        var buffer = new Particle[1000];
        return buffer[..system.Read(buffer)];
    }

    [Fact]
    public void OneSeedGivesTheSameParticlesAgain()
    {
        using var world = new World(new(540, 960));
        ParticleSystem a = Make(s => s.Loop = true), b = Make(s => s.Loop = true), other = Make(s => (s.Loop, s.Seed) = (true, 8));
        for (var i = 0; i < 40; i++) world.Step();
        // Forty steps at 60 a second bring about 40 particles. With lives from 0.5 to 0.9 s those
        // of the last half second, about 30, are still there.
        Assert.InRange(a.Count, 25, 40);
        Assert.Equal(All(a), All(b));
        Assert.NotEqual(All(a)[0].Velocity, All(other)[0].Velocity);
        a.Simulate(0.4f, true, true);
        // The last argument restarts the system when true, so the second call continues from 0.2
        // s. Splitting the time may shift a birth across the border, hence the tolerance of one.
        b.Simulate(0.2f, true, true); b.Simulate(0.2f, true, false);
        Assert.InRange(All(b).Length - All(a).Length, -1, 1);
        Assert.False(a.Playing);
        var still = All(a);
        world.Step();
        Assert.Equal(still, All(a));
    }

    [Fact]
    public void ATimelineCanSayWhichParticlesCome()
    {
        using var world = new World(new(540, 960));
        // The system does not start by itself, so whether it plays depends on the clip from 0.2 to
        // 0.5 alone. The clip's seed must also win over the automatic one.
        var system = Make(s => (s.PlayOnEnable, s.AutoSeed) = (false, true));
        var player = system.SceneObject.Add<TimelinePlayer>();
        ControlTrack track = new() { Clips = { new() { Start = 0.2, End = 0.5, DrivesParticles = true, Seed = 7 } } };
        player.Timeline = new() { Duration = 1, Tracks = { track } };
        player.SetBinding(track, system);
        foreach (var (time, isOn) in ((double, bool)[])[(0.1, false), (0.3, true), (0.6, false)])
        {
            player.Time = time;
            player.Evaluate();
            Assert.Equal(isOn, system.Playing);
        }
        Assert.Equal(7u, system.Seed);
    }

    [Fact]
    public void WhatLivesFinishesAndThenNothingIsAlive()
    {
        using var world = new World(new(540, 960));
        var loop = Make(s => s.Loop = true);
        // The default rate is zero, so the burst is the sole source. Ten steps take about 0.17 s,
        // less than the shortest life, and all 12 are still alive.
        var once = Make(s => (s.Duration, s.Burst, s.Rate) = (0.1f, 12, default));
        once.Transform.SetParent(loop.Transform);
        for (var i = 0; i < 10; i++) world.Step();
        Assert.Equal(12, once.Count);
        loop.Emitting = false;
        Assert.True(loop.Count > 0 && loop.Alive(true));
        // Sixty steps make one second, longer than the longest life of 0.9 s. Halted emission lets
        // the living particles finish and can be resumed afterwards.
        for (var i = 0; i < 60; i++) world.Step();
        Assert.Equal((0, false, false), (loop.Count, loop.Alive(true), once.Playing));
        loop.Emitting = true;
        for (var i = 0; i < 10; i++) world.Step();
        Assert.True(loop.Count > 0);
        loop.Stop();
        for (var i = 0; i < 60; i++) world.Step();
        Assert.False(loop.Alive(true));
    }

    [Fact]
    public void ParticlesOfTheWorldStayWhereTheOthersFollow()
    {
        using var world = new World(new(540, 960));
        var (with, without) = (Make(s => s.Speed = default), Make(s => (s.Speed, s.Space) = (default, ParticleSpace.World)));
        for (var i = 0; i < 10; i++) world.Step();
        with.Transform.Position = without.Transform.Position = new(5, 0, 0);
        // Particles of the first system are read relative to their holder and those of the second
        // in the world; neither number changes when the holder jumps to 5.
        Assert.Equal((0, 0), (All(with)[0].Position.X, All(without)[0].Position.X));
        // Those of a moving emitter are spread over its way.
        for (var i = 0; i < 12; i++) { without.Transform.Position += new Vector3(2, 0, 0); world.Step(1 / 20f); }
        // Positions above 6 leave out those born before the way began. The emitter stops at 12
        // places, so more than 12 different ones prove that births are spread within a step.
        var places = All(without).Select(p => p.Position.X).Where(x => x > 6).Distinct().ToArray();
        Assert.True(places.Length > 12, $"{places.Length}");
    }

    [Fact]
    public void ATrailRemembersItsWayForAWhile()
    {
        using var world = new World(new(540, 960));
        var trail = new SceneObject("Trail").Add<TrailRenderer>();
        (trail.Time, trail.Width) = (0.25f, 0.2f);
        for (var i = 0; i < 30; i++) { trail.Transform.Position += new Vector3(0.3f, 0, 0); world.Step(); }
        var quads = new Quads();
        trail.Fill(quads, new(new(0, 0, -10), Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ, false, Vector3.UnitZ), false);
        // A memory of 0.25 s holds about 15 steps of 0.3 units; two steps either way are allowed.
        Assert.InRange(quads.Reach, 0.3f * 13, 0.3f * 17);
        trail.Clear();
        world.Step();
        quads.Clear();
        trail.Fill(quads, new(new(0, 0, -10), Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ, false, Vector3.UnitZ), false);
        Assert.InRange(quads.Reach, 0, 0.01f);
    }

    [Fact]
    public void AParticleKeepsItsFrameOfTheSheet()
    {
        using var world = new World(new(540, 960));
        // The sheet has 8 x 4 = 32 frames, numbered 0 to 31, so 3/31 picks frame 3. That is the
        // fourth column of the top row, with its lower left corner at (3/8, 3/4), and it must not
        // change as particles age.
        var sheet = Make(s => (s.Loop, s.Sheet) = (true, (8, 4, 3 / 31f)));
        var quads = new Quads();
        for (var i = 0; i < 20; i++)
        {
            world.Step();
            sheet.Fill(quads, new(new(0, 0, -10), Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ, false, Vector3.UnitZ), true);
        }
        Assert.Equal([new Vector2(3 / 8f, 3 / 4f)], quads.Frames);
    }

    private sealed class Quads : IQuads
    {
        /// <summary>
        /// The first entry is a placeholder that Reach skips and Clear keeps, so an empty target
        /// has a reach of 0.
        /// </summary>
        private readonly List<float> _at = [0];
        public HashSet<Vector2> Frames { get; } = [];
        public float Reach => _at.Count < 2 ? 0 : _at.Skip(1).Max() - _at.Skip(1).Min();
        public void Clear() => _at.RemoveRange(1, _at.Count - 1);
        public void Add(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector2 ua, Vector2 ub, Vector2 uc, Vector2 ud, Color ab, Color cd)
        {
            _at.AddRange([a.X, b.X, c.X, d.X]);
            Frames.Add(ua);
        }
    }
}
