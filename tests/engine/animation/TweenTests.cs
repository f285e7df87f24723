/*
 * Checks tweens, the eases and curves that shape them, and the paths built from nodes. The tween
 * tests move an object's x position and read it after each step of a quarter second, so an
 * expected text such as "1 2 3 4" is the whole course of the movement. A tween moves only when
 * World.Step runs, except that Finish takes effect at once. Paths, eases and curves are plain
 * functions and are tested without a world.
 */
namespace Engine.Tests;

public class TweenTests
{
    private const float Step = 0.25f;

    private static (World World, Transform Thing) Start()
    {
        var world = new World(new(540, 960));
        return (world, new SceneObject("Thing").Transform);
    }

    /// <summary>
    /// A relative goal is an offset from the position at which the tween begins, not a place.
    /// </summary>
    private static Tween ToX(Transform t, float x, float seconds, bool relative = false) =>
        Tween.To(t, () => t.LocalPosition, v => t.LocalPosition = v, new Vector3(x, 0, 0), seconds, relative: relative);

    /// <summary>The x position after each quarter of a second.</summary>
    private static string Positions(World world, Transform t, int steps)
    {
        // Reading moves the world on, so a second call continues where the first one ended.
        List<string> result = [];
        for (var i = 0; i < steps; i++)
        {
            world.Step(Step);
            result.Add(MathF.Round(t.LocalPosition.X, 2).ToString());
        }
        return string.Join(' ', result);
    }

    [Fact]
    public void RunsThereAndBackInChainsAndSideBySide()
    {
        var (world, t) = Start();
        using var _ = world;
        var done = 0;
        ToX(t, 4, 1).OnDone(() => done++);
        Assert.Equal("1 2 3 4 4", Positions(world, t, 5));
        Assert.Equal(1, done);

        // Runs from 4 to 0 twice. At the end of the first round the value is already the start of
        // the second, hence 4 and not 0 after two steps.
        ToX(t, -4, 0.5f, relative: true).OnDone(() => done++).Loops = 2;
        Assert.Equal("2 4 2 0", Positions(world, t, 4));
        // There and back count as two loops, so the object ends where it began.
        var blink = ToX(t, 2, 0.5f);
        (blink.Loops, blink.PingPong) = (2, true);
        Assert.Equal("1 2 1 0 0", Positions(world, t, 5));

        // The chain takes 0.5 + 0.25 + 0.75 seconds, which is six steps. The relative tween reads
        // its start only when its turn comes: 2 + 1 gives 3.
        var chain = Tween.Chain(ToX(t, 2, 0.5f), Tween.Pause(0.25f), Tween.Flow((0, ToX(t, 1, 0.25f, true)), (0.25f, ToX(t, 0, 0.5f))));
        Assert.Equal("1 2 2 3 1.5 0", Positions(world, t, 6));
        Assert.False(chain.Running);
        chain.Restart();
        Assert.Equal("1 2 2 3 1.5 0", Positions(world, t, 6));
    }

    [Fact]
    public void PunchEndsWhereItBeganAndACurveReplacesTheEase()
    {
        var (world, t) = Start();
        using var _ = world;
        var tween = Tween.To(t, () => t.LocalScale, v => t.LocalScale = v, new Vector3(1.5f), 1, Ease.Punch);
        world.Step(0.1f);
        Assert.InRange(t.LocalScale.X, 1.2f, 1.5f);
        // Finish jumps to the end of the ease, and Punch ends at 0 of the way, so the scale is
        // back at 1.
        tween.Finish();
        Assert.Equal(Vector3.One, t.LocalScale);

        // The curve gives the share of the way, and 2 overshoots the goal. Between keys it is
        // smooth: a straight line would give 1 after the first quarter, not 1.25.
        ToX(t, 1, 1).Curve = new((0, 0), (0.5f, 2), (1, 0));
        Assert.Equal("1.25 2 1.25 0", Positions(world, t, 4));
    }

    [Fact]
    public void StopsWithItsTargetItsClockOrByOrderButCallsDoneOnlyAtItsEnd()
    {
        var (world, t) = Start();
        using var _ = world;
        var (done, delta, frames) = (0, 0f, 0);
        Tween.WhileRunning = () => frames++;
        var other = new SceneObject("Other").Transform;
        var dead = ToX(other, 4, 1).OnDone(() => done++);
        var still = ToX(t, 4, 1).OnDone(() => done++);
        // This tween runs on its own clock, which stands still while delta is 0 although the world
        // moves on.
        still.Delta = () => delta;
        world.Step(Step);
        EngineObject.DestroyNow(other.SceneObject);
        Assert.Equal("0 0", Positions(world, t, 2));
        Assert.False(dead.Running);
        delta = 0.5f;
        Assert.Equal("2 4", Positions(world, t, 2));
        // Only the tween that reached its goal called done; the one whose target was destroyed did
        // not. WhileRunning came once in each of the five steps, not once for each tween.
        Assert.Equal((1, 5), (done, frames));

        ToX(t, 0, 1).OnDone(() => done++).Destroy();
        ToX(t, 9, 1).OnDone(() => done++).Finish();
        ToX(t, 0, 1).OnDone(() => done++);
        Tween.DestroyAll();
        Assert.Equal("9", Positions(world, t, 1));
        // Finish called done, Destroy and DestroyAll did not. No tween was left in the last step,
        // so frames stays at 5.
        Assert.Equal((2, 5), (done, frames));
    }

    [Fact]
    public void WhatIsHeldOrFailsStopsNoOther()
    {
        var (world, t) = Start();
        using var _ = world;
        var held = new SceneObject("Held").Transform;
        var waits = ToX(held, 4, 1);
        waits.Paused = true;
        // Its exception must neither leave World.Step nor keep the tween created after it from
        // moving.
        ToX(new SceneObject("Bad").Transform, 4, 1).OnUpdate(_ => throw new InvalidOperationException("broken"));
        ToX(t, 4, 1);
        Assert.Equal("1 2", Positions(world, t, 2));
        Assert.Equal(0, held.LocalPosition.X);
        waits.Paused = false;
        Assert.Equal("1 2", Positions(world, held, 2));
    }

    [Fact]
    public void APathLeadsEvenlyThroughItsNodes()
    {
        Vector3 a = new(0, 0, 0), b = new(4, 0, 0), c = new(4, 0, 12);
        Assert.Equal(new Vector3(1, 0, 0), new SplinePath([a, b]).At(0.25f));
        var bow = new SplinePath([a, b, c]);
        Assert.Equal((a, c), (bow.At(0), bow.At(1)));
        // With three nodes the middle one only pulls the path toward itself: halfway along the
        // curve lies a / 4 + b / 2 + c / 4 = (3, 0, 3).
        Assert.InRange(Nearest(bow, new(3, 0, 3)), 0, 0.1f);
        // With the end nodes doubled, the path does pass through the middle node.
        var path = new SplinePath([a, a, b, c, c]);
        Assert.Equal((a, c), (path.At(0), path.At(1)));
        Assert.InRange(Nearest(path, b), 0, 0.1f);
        // Equal steps of the parameter must cover nearly equal distances, although one leg is
        // three times as long as the other.
        var ways = Enumerable.Range(0, 20).Select(i => Vector3.Distance(path.At(i / 20f), path.At((i + 1) / 20f))).ToArray();
        Assert.InRange(ways.Max() / ways.Min(), 1, 1.1f);
    }

    /// <summary>
    /// Measures to 200 sampled points, not to the curve itself, so the result can be slightly too
    /// large; the callers allow 0.1.
    /// </summary>
    private static float Nearest(SplinePath path, Vector3 point) => Enumerable.Range(0, 200).Min(i => Vector3.Distance(path.At(i / 199f), point));

    [Fact]
    public void EveryEaseBeginsAtTheStartAndEndsAtTheGoal()
    {
        foreach (var ease in Enum.GetValues<Ease>())
        {
            // Punch returns to its start, so it is the one ease that ends at 0.
            Assert.Equal((0, ease == Ease.Punch ? 0 : 1), (ease.At(0), ease.At(1)));
            for (var t = 0f; t < 1; t += 0.01f)
                if (ease != Ease.Punch) Assert.True(Math.Abs(ease.At(t + 0.01f) - ease.At(t)) < 0.2f, $"{ease} jumps at {t}");
        }
        // What comes to rest does so as something else sets off.
        foreach (var name in Enum.GetNames<Ease>().Where(name => name.EndsWith("Out") && !name.EndsWith("InOut")))
            Assert.Equal(1 - Enum.Parse<Ease>(name[..^3] + "In").At(0.3f), Enum.Parse<Ease>(name).At(0.7f), 4);
        Assert.Equal(0.25f, Ease.QuadIn.At(0.5f));
        Assert.Equal(0.75f, Ease.QuadOut.At(0.5f));
        // These eases leave the range from 0 to 1 on purpose, so a setter can receive values
        // beyond its start or goal.
        Assert.True(Ease.BackIn.At(0.3f) < 0 && Ease.BackOut.At(0.7f) > 1 && Ease.ElasticOut.At(0.15f) > 1);
    }

    [Fact]
    public void CurvesStayBetweenTheirKeys()
    {
        var curve = new Curve((0, 0), (1, 1), (2, 1), (3, 0));
        // Outside the keys the curve keeps the value of the nearest one, and between two equal
        // keys it stays level.
        Assert.Equal((4, 3f, 0f, 0f, 1f), (curve.Count, curve.End, curve.At(-1), curve.At(9), curve.At(1.5f)));
        for (var t = 0f; t < 3; t += 0.05f) Assert.InRange(curve.At(t), 0, 1);
        Assert.Equal(0.75f, Curve.Linear(1, 0).At(0.25f));
        // A curve without keys gives 0 and does not throw.
        Assert.Equal((0f, 0f), (new Curve().At(1), new Curve().End));
    }
}
