/*
 * Builds moving pieces of scenery, lets frames pass and compares positions, active objects and
 * material values with sums worked out by hand. Make puts a component on an object of its own and
 * Run steps the shared world, so a piece acts just as far as its test has let time go on. Where
 * pieces share a material, the tests also look at the material itself, which must keep its values.
 */
using Art;
using Engine;

namespace KalnClient.Tests;

/// <summary>What moves around boards, piece by piece.</summary>
public sealed class SceneryTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    private void Run(float seconds, float step = 1 / 30f)
    {
        // Half a step is taken off the limit so that rounding in the sum adds no frame. With steps
        // of 1/30, Run(0.1f) stops below 0.083 after the times 0, 0.033 and 0.067, which is three
        // steps, and Run(1 / 30f) is exactly one.
        for (var time = 0f; time < seconds - step / 2; time += step) _world.Step(step);
    }

    private static T Make<T>(Vector3 at = default) where T : Component
    {
        // The object is named after its type, and the test of the ribbon finds its trail by that
        // name.
        var it = new SceneObject(typeof(T).Name).Add<T>();
        it.Transform.Position = at;
        return it;
    }

    [Fact]
    public void BattlesThatFollowEachOtherAreFoughtInOtherPlaces()
    {
        var battles = Enumerable.Range(1, 30).Select(i => BoardSetup.ArrangementOf($"Campaign2_{i}")).ToArray();
        // Zip with the same list moved on by one gives 29 pairs of neighbours, so a repeat is
        // caught at whichever pair it happens.
        Assert.All(battles.Zip(battles.Skip(1)), pair =>
        {
            Assert.NotEqual(SurroundingsArt.PlaceOf(pair.First), SurroundingsArt.PlaceOf(pair.Second));
            Assert.NotSame(LandmarkArt.Of(pair.First), LandmarkArt.Of(pair.Second));
        });
        Assert.Equal(5, battles.Select(SurroundingsArt.PlaceOf).Distinct().Count());
    }

    [Fact]
    public void AFlockFollowsItsTargetAndKeepsSomeRoomBetweenItsBirds()
    {
        var template = new SceneObject("Bird").Add<BoidBehaviour>();
        // The template is inactive, so the search at the end of this test, which passes over
        // inactive objects, does not take it for a bird that was left behind.
        template.SceneObject.SetActive(false);
        var flock = Make<BoidController>();
        flock.boidPrefab = template.SceneObject;
        flock.Targets.Add(Make<Orbit>(new(60, 5, 0)).Transform);
        Run(12);
        Assert.Equal(10, flock.Boids.Count);
        Assert.All(flock.Boids, bird => Assert.True(bird.Velocity is 3 or 6));
        Assert.All(flock.Boids, bird => Assert.InRange(Vector3.Distance(bird.Transform.Position, new(60, 5, 0)), 0, 30));
        var (one, other) = (flock.Boids[0], flock.Boids[1].Transform);
        // At exactly NeighborDist the push has faded to nothing. Half a unit away on the positive
        // side it must point to the negative side, away from the other bird.
        other.Position = one.Transform.Position + new Vector3(flock.NeighborDist, 0, 0);
        Assert.Equal(0, one.GetSeparationVector(other).Length(), 4);
        other.Position = one.Transform.Position + new Vector3(0.5f, 0, 0);
        Assert.True(one.GetSeparationVector(other).X < -0.5f);
        EngineObject.Destroy(flock.SceneObject);
        Run(0.1f);
        Assert.Empty(SceneObject.FindAll<BoidBehaviour>());
    }

    [Fact]
    public void ACrowTellsOnceThatItHasComeThroughItsTargetToTheEnd()
    {
        var crow = Make<MurderOfCrowsBird>();
        // With 1 as the last argument, a way of 10 gives 11 points, one at each end of ten pieces,
        // while a way of 2.5 still gets 5.
        Assert.Equal([5, 11], new[] { 2.5f, 10 }.Select(length => crow.CreateWayPoints(default, new(length, 0, 0), 1).Count));
        var (hits, at) = (0, Vector3.Zero);
        for (var flight = 0; flight < 2; flight++)
        {
            crow.SetTarget(new(5, 1, 5), default, new(12, 4, 0));
            // Both flights hand over a callback that raises the same counter, yet the count after
            // the two must be one.
            crow.StartFlying(() => (hits, at) = (hits + 1, crow.Transform.Position));
            Run(2.2f);
        }
        Assert.Equal(1, hits);
        Assert.InRange(Vector3.Distance(at, new(5, 1, 5)), 0, 8);
        Assert.InRange(Vector3.Distance(crow.Transform.Position, new(12, 4, 0)), 0, 1.6f);
    }

    [Theory]
    [InlineData(1, -1)]
    [InlineData(-1, 1)]
    public void WhoCirclesKeepsTheDistanceAndLooksOneWay(float speed, int ahead)
    {
        var orbit = Make<Orbit>();
        (orbit.Origin, orbit.Magnitude, orbit.Radius, orbit.Speed) = (new SceneObject("Origin").Transform, 0, 3, speed);
        orbit.Origin.Position = new(4, 2, 0);
        Run(1);
        var before = orbit.Transform.Position;
        Run(0.1f);
        // With Magnitude at 0 nothing is added to the circle, so the distance equals Radius to
        // three decimals.
        Assert.Equal(3, Vector3.Distance(orbit.Transform.Position, orbit.Origin.Position), 3);
        // The way covered in 0.1 seconds is compared with Forward. Multiplying by ahead turns the
        // sign, so a speed of 1 must look against its movement and a speed of -1 along it; the
        // short chord differs a little from the tangent, hence 0.95 instead of 1.
        Assert.True(Vector3.Dot(Vector3.Normalize(orbit.Transform.Position - before), orbit.Transform.Forward) * ahead > 0.95f);
    }

    [Theory]
    [InlineData(1 / 60f)]
    [InlineData(1 / 20f)]
    public void TurningTakesAsLongWithStepsOfAnyLength(float step)
    {
        Clock.FixedStep = step;
        var turning = Make<RotateObject>();
        turning.localRotationSpeedY = 90;
        Run(0.5f, step);
        // Half a second at 90 degrees a second makes 45. At steps of 1/20 one step is worth 4.5
        // degrees, so the range bears a missing step but not a speed that depends on the number of
        // frames.
        Assert.InRange(turning.Transform.LocalAngles.Y, 38, 48);
    }

    [Fact]
    public void OneVariationIsShownForGoodAndTogglingHidesOneAfterTheOther()
    {
        var variations = Make<ShowVariation>();
        for (var i = 0; i < 3; i++) new SceneObject($"{i}").Transform.SetParent(variations.Transform, false);
        Run(0.1f);
        var shown = Assert.Single(variations.Transform, it => it.SceneObject.ActiveSelf);
        Assert.Same(shown.SceneObject, variations.GetSelection());
        // Emptying the list that was handed out must not empty the variations, as the next call
        // still has to give three.
        variations.GetAll().Clear();
        Assert.Equal(3, variations.GetAll().Count);
        variations.MakeSelection();
        Assert.Same(shown, Assert.Single(variations.Transform, it => it.SceneObject.ActiveSelf));

        var toggle = Make<ToggleObject>();
        toggle.ObjectsToToggle = [new("a"), new("b"), new("c")];
        Run(0.1f);
        string Seen() => string.Concat(toggle.ObjectsToToggle.Where(it => it.ActiveSelf).Select(it => it.Name));
        // One object is hidden at a time, and after the last has been hidden everything is shown
        // once before it begins again. Three objects therefore make a round of four, and the fifth
        // toggle gives the same as the first.
        Assert.Equal(["bc", "ac", "ab", "abc", "bc"], Enumerable.Range(0, 5).Select(_ => { toggle.Toggle(); return Seen(); }));
    }

    [Fact]
    public void ARibbonGrowsWithItsObjectAndGoesWhenItHasFaded()
    {
        var trail = Make<Trail>();
        (trail.material, trail.emitDuration, trail.lifeTime) = (Art.Materials.Glow, 1, 0.5f);
        Run(0.3f);
        // While the object stands still the ribbon keeps just two points, however many frames go
        // by.
        Assert.Equal(2, trail.Points);
        for (var i = 0; i < 15; i++)
        {
            trail.Transform.Position += new Vector3(1.2f, 0, 0);
            Run(1 / 30f);
        }
        // The mesh is looked for below the trail's object first and then in the whole scene, so
        // the test does not depend on where the trail hangs it.
        var corners = SceneObject.Find("Trail")!.GetInChildren<MeshFilter>().Concat(SceneObject.FindAll<MeshFilter>()).Select(it => it.SharedMesh!).First(it => it.Name == "Trail").Vertices;
        Assert.InRange(trail.Points, 12, 17);
        // The object has moved 15 times by 1.2, which is 18 in half a second. That is also the
        // lifeTime, so the oldest points may be fading already and the ribbon may be somewhat
        // shorter than the way.
        Assert.InRange(corners.Max(it => it.X) - corners.Min(it => it.X), 12, 19);
        // About 0.8 of the 1 second of emitting has passed. Another 3 seconds cover the rest of it
        // and the half second that the last points live.
        Run(3);
        Assert.Equal(0, trail.Points);
    }

    [Fact]
    public void TheTipOfAChainReachesFurtherThanItsRoot()
    {
        var chain = Make<StretchBoneChain>();
        for (var i = 0; i < 5; i++)
        {
            var bone = new SceneObject($"{i}").Transform;
            // Each bone hangs on the one before it, so moving one carries along those behind it.
            // The expected values below are therefore positions in the world, not local ones.
            bone.SetParent(i == 0 ? chain.Transform : chain.Bones[^1], false);
            bone.LocalPosition = new(i == 0 ? 0 : 1, 0, 0);
            chain.Bones.Add(bone);
        }
        (chain.TargetControl, chain.NoiseScale) = (new SceneObject("Target").Transform, 0);
        chain.TargetControl.Position = new(0, 0, 10);
        Run(1 / 30f);
        // The last bone lies a fifth of the way before the target, and each one before it follows less.
        float[] expected = [0, 2 * 0.16f, 4 * 0.36f, 6 * 0.64f, 8];
        // On the straight line to the target the bones would lie at 0, 2, 4, 6 and 8. The weights
        // are the squares of 2/5, 3/5, 4/5 and 1, which gives 0.32, 1.44, 3.84 and 8 for the last
        // four.
        Assert.All(chain.Bones.Zip(expected), pair => Assert.Equal(pair.Second, pair.First.Position.Z, 3));
        chain.RestLength = 4;
        chain.OrientChain();
        // The target is 10 away and the chain now counts as 4 long at rest, so it is stretched by
        // 10 / 4.
        Assert.Equal(2.5f, chain.Bones[0].LocalScale.X, 3);
    }

    [Fact]
    public void TheVanishingPointMovesWithoutChangingWhatTheWindowShows()
    {
        var camera = Make<Camera>();
        var point = new Vector3(1, 2, 20);
        var middle = camera.WorldToViewport(point);
        var offset = camera.SceneObject.Add<OffsetVanishingPoint>();
        Run(0.2f);
        Assert.Equal(0, Vector3.Distance(middle, camera.WorldToViewport(point)), 3);
        offset.offsetX = 0.05f;
        Run(0.2f);
        // The camera stands at the origin, so the tripled point lies on the same line of sight and
        // must keep the same X as the near one.
        var (near, far) = (camera.WorldToViewport(point), camera.WorldToViewport(point * 3));
        Run(0.2f);
        // More frames with an unchanged offset must give exactly the same picture, which fails if
        // the offset is added again in each frame.
        Assert.Equal(near, camera.WorldToViewport(point));
        Assert.True(near.X > middle.X + 0.05f);
        Assert.Equal(near.X, far.X, 3);
    }

    /// <summary>What a clip moves is seen on all that it drives, and on nothing else.</summary>
    [Fact]
    public void DrivenBodiesShareACopyOfTheirMaterial()
    {
        var (color, bodies) = (Shader.Id("_Color"), Enumerable.Range(0, 3).Select(_ => Make<MeshRenderer>()).ToArray());
        foreach (var body in bodies) body.SharedMaterial = Art.Materials.Mark;
        var driver = Make<DriveShaderProperty>();
        driver.Renderers.AddRange(bodies[..2]);
        driver.SceneObject.Add<DrivenShaderProperty>().Property.colorValue = new(1, 0, 0);
        // A property that is not driven successfully by name must not keep the one before it from
        // reaching the bodies.
        driver.SceneObject.Add<DrivenShaderProperty>().Property = new() { name = "_Unknown", type = ShaderPropertyType.Float };
        driver.ReInitNow = true;
        Run(0.1f);
        // The two driven bodies use one copy between them, while the third, which was not given to
        // the driver, keeps the common material.
        Assert.Same(bodies[0].SharedMaterial, bodies[1].SharedMaterial);
        Assert.Equal(new(1, 0, 0), bodies[0].SharedMaterial!.Get<Color>(color));
        Assert.Same(Art.Materials.Mark, bodies[2].SharedMaterial);
        Assert.Equal(Color.White, Art.Materials.Mark.Get<Color>(color));
    }

    [Fact]
    public void ParticlesComeAgainAfterEachPause()
    {
        var control = Make<ControlParticleLoop>();
        var sparks = control.ParticleSystem = control.SceneObject.Add<ParticleSystem>();
        (sparks.Loop, sparks.Duration, sparks.Life, sparks.Rate) = (true, 0.2f, (0.1f, 0.1f), (60, 60));
        (control.SecondsToRunLoop, control.SecondsToPauseLoop) = (new(1, 1), new(1, 1));
        // The samples fall at 0.8, 1.8, 2.9 and 4 seconds, against one second of sparks followed
        // by one of pause. Sparks live 0.1 seconds, so those of a run are gone well before the
        // pause is sampled.
        Assert.Equal([true, false, true, false], new[] { 0.8f, 1, 1.1f, 1.1f }.Select(seconds =>
        {
            Run(seconds);
            return sparks.Count > 0;
        }));
    }

    /// <summary>Routines run after frames: what they switch on is drawn before it has had a frame of its own.</summary>
    [Fact]
    public void WhatFadesInIsNotSeenBefore()
    {
        var body = Make<MeshRenderer>();
        body.SharedMaterial = Art.Materials.Mark;
        body.SceneObject.Add<FadeOverTime>().fadeInDelay = 0.2f;
        Run(0.1f);
        Assert.False(body.Enabled);
        while (!body.Enabled) Run(1 / 30f);
        // The loop ends at the first frame with the body enabled, so this alpha is what is drawn
        // first. A body switched on at full strength would flash for one frame.
        Assert.InRange(body.SharedMaterial.Get<Color>(Shader.Id("_Color")).A, 0, 0.1f);
    }

    [Theory]
    [InlineData(0, 0.1f), InlineData(0.5f, 0.7f)]
    public void WhatFadesOutIsGoneInTime(float time, float seconds)
    {
        var body = Make<MeshRenderer>();
        body.SharedMaterial = Art.Materials.Mark;
        var fade = body.SceneObject.Add<FadeOverTime>();
        (fade.fadeInOnStart, fade.fadeOutTime) = (false, time);
        // A time of 0 has to end within the three frames of 0.1 seconds, without a division by the
        // time spoiling the result.
        fade.FadeOut();
        Run(seconds);
        Assert.False(body.Enabled);
    }

    [Theory]
    [InlineData(0, 0.1f), InlineData(0.5f, 0.7f)]
    public void ABoneIsHeldAndLetGoAgain(float time, float seconds)
    {
        var held = Make<LockLocalRotation>();
        (held.LocalRotations, held.LerpTime) = (new(0, 90, 0), time);
        held.SmoothLock();
        Run(seconds);
        Assert.Equal(90, held.Transform.LocalAngles.Y, 2);
        held.SmoothUnlock();
        Run(seconds);
        // No clip has turned it since.
        Assert.Equal(90, held.Transform.LocalAngles.Y, 2);
        // Turning the bone from outside tells a lock that was let go from one that still holds:
        // the latter would bring it back to 90.
        held.Transform.LocalAngles = new(0, 20, 0);
        Run(0.1f);
        Assert.Equal(20, held.Transform.LocalAngles.Y, 2);
    }

    [Fact]
    public void AFadedFigureLeavesOthersOfItsMaterialAsTheyAre()
    {
        var (faded, other) = (Make<MeshRenderer>(), Make<MeshRenderer>());
        faded.SharedMaterial = other.SharedMaterial = Art.Materials.Unit;
        faded.SceneObject.Add<UnitMid>().SetOpacity(0.5f);
        var alpha = Shader.Id("_Alpha");
        // The opacity is written to the block of the one renderer. The other has no entry there
        // and falls back to 1, as does the material both share.
        Assert.Equal((0.5f, 1f, 1f), (faded.Block[alpha], other.Block.GetValueOrDefault(alpha, 1f), Art.Materials.Unit.Get<float>(alpha)));
    }

    [Theory]
    [InlineData(-1, 0), InlineData(1, 1), InlineData(7, 2)]
    public void OneGroupOfSeveralIsSeen(int chosen, int shown)
    {
        var all = Enumerable.Range(0, 3).Select(_ => new SceneObject("Part")).ToArray();
        var switcher = Make<ActivateDeactivateWithConfig>();
        switcher.ShowHideConfigList.AddRange(all.Select(it => new ShowHideGroup { GameObjectsToActivate = [it], GameObjectsToDeactivate = [.. all.Where(other => other != it)] }));
        // A number outside the list is brought to the nearest end: -1 shows the first group and 7
        // the last of three.
        switcher.ShowHideGameObjects(chosen);
        Assert.Equal(all[shown], Assert.Single(all, it => it.ActiveSelf));
    }

    [Fact]
    public void ALandHasItsOwnLightUntilItsBoardGoes()
    {
        var before = RenderSettings.Mood;
        var light = new SceneObject("Light");
        // The object sleeps while its control is set up, so the colour is in place before
        // SetActive wakes it and the land's light is applied.
        light.SetActive(false);
        var control = light.Add<GlobalMaterialControl>();
        control.fogColor = Color.Rgb(0xFF0000);
        light.SetActive(true);
        Assert.Equal(new Vector3(1, 0, 0), RenderSettings.Mood.Haze);
        control.fogStartColor = Color.Black;
        control.UpdateFog(0.5f);
        control.SetRealtimeLight(Color.White, 3);
        // Halfway between black and red is 0.5 red, and white at strength 3 gives 3 in each
        // channel.
        Assert.Equal((new Vector3(0.5f, 0, 0), new Vector3(3)), (RenderSettings.Mood.Haze, RenderSettings.Mood.KeyColor));
        // In a window of any shape the sun stands left of whoever looks, and nearer to him than the board.
        foreach (var (size, key) in new (Vector2, Vector2)[] { (new(960, 540), new(0.42f, -0.52f)), (new(540, 960), new(-0.52f, -0.42f)) })
        {
            // Turning the window from wide to tall turns the sun by a quarter: (0.42, -0.52)
            // becomes (-0.52, -0.42), with the same length.
            Display.Size = size;
            Run(0.1f);
            Assert.True(Vector2.Distance(key, new(RenderSettings.Mood.Key.X, RenderSettings.Mood.Key.Z)) < 0.001f);
        }
        EngineObject.Destroy(light);
        Run(0.1f);
        Assert.Equal(before, RenderSettings.Mood);
    }

    [Fact]
    public void TracksRunAsFastAsTheirTankAndKeepTheSizeOfTheirPicture()
    {
        var (tank, texture) = (Make<Animator>(), Shader.Id("_MainTex"));
        var renderer = tank.SceneObject.Add<SkinnedMeshRenderer>();
        // The renderer gets a new material from the shader, so setting the window does not touch
        // the common grey one.
        renderer.SharedMaterial = new(Materials.Grey.Shader);
        renderer.SharedMaterial.SetWindow(texture, new(2, 3), new(0.5f, 0.25f));
        AnimateTankTracksOnMove tracks = new();
        tracks.OnEnter(tank, default);
        tank.Transform.Position = new(0.5f, 0, 0);
        tracks.OnStep(tank, default);
        // The tank has moved 0.5 since OnEnter, which raises the last number of the window from
        // 0.25 to 0.5. The size of 2 by 3 and the other offset stay.
        Assert.Equal(new(2, 3, 0.5f, 0.5f), renderer.Material!.Window(texture));
    }
}
