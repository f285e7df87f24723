/*
 * Steps a world by small amounts and notes what can be seen after each step, for a flipbook of
 * child objects and for a launcher of birds. The flipbook's pages are joined into one string,
 * while the birds' comings and goings become a list of spans whose lengths are compared with the
 * launcher's times.
 */
using Engine;

namespace KalnClient.Tests;

/// <summary>Small animations that effects and boards are decorated with.</summary>
public sealed class FxComponentsTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    [Theory, InlineData(true, "a b c a b"), InlineData(false, "a b - - -")]
    public void AFlipbookShowsEachPageForAFrame(bool loop, string seen)
    {
        SceneObject book = new("book");
        foreach (var name in (string[])["a", "b", "c"]) new SceneObject(name).Transform.SetParent(book.Transform, false);
        book.Add<MeshFlipbook>().loop = loop;
        Assert.Equal(seen, string.Join(' ', Enumerable.Range(0, 5).Select(_ =>
        {
            _world.Step(0.02f);
            // A step on which no page is active becomes a dash, as happens after the second page
            // when the book does not loop.
            return string.Concat(book.Transform.Where(page => page.SceneObject.ActiveSelf).Select(page => page.SceneObject.Name)) is { Length: > 0 } page ? page : "-";
        })));
    }

    /// <summary>Each comes five to ten seconds after the last has gone.</summary>
    [Fact]
    public void BirdsComeOneByOne()
    {
        SceneObject bird = new("bird");
        bird.SetActive(false);
        var birds = new SceneObject("birds").Add<BirdLauncher>();
        (birds.initial_bird, birds.bird_life) = (bird, 2);
        birds.bird_particle_systems.Add(new SceneObject("flock").Add<ParticleSystem>());
        List<(bool Flies, float Seconds)> times = [(false, 0)];
        for (var i = 0; i < 400; i++)
        {
            _world.Step(0.1f);
            // The launcher's own object is called birds and would match the prefix, so it is left
            // out by identity.
            var flying = SceneObject.FindAll<Transform>().Count(it => it.SceneObject.Name.StartsWith("bird", StringComparison.Ordinal) && it.SceneObject != birds.SceneObject);
            Assert.InRange(flying, 0, 1);
            if (flying == 1 != times[^1].Flies) times.Add((flying == 1, 0));
            times[^1] = times[^1] with { Seconds = times[^1].Seconds + 0.1f };
        }
        Assert.True(times.Count > 5);
        // The last span is cut off by the end of the loop, so its length says nothing. The others
        // may be off by about two steps of 0.1 seconds: a life of 2 seconds passes from 1.8 to
        // 2.2.
        Assert.All(times.SkipLast(1), time => Assert.InRange(time.Seconds, time.Flies ? 1.8f : 4.8f, time.Flies ? 2.2f : 10.3f));
    }
}
