/*
 * Checks which parts appear when an object plays the effect "hit", and how the pool hands parts
 * out and takes them back. Template makes an inactive pooled object for a name, Effect wraps it,
 * and Shown lists the parts in the scene. Time passes only through Step, so a test decides when
 * delays run out.
 */
using Engine;

namespace KalnClient.Tests;

/// <summary>Effects that objects are asked for by name, and the pool from which their parts come.</summary>
public sealed class EffectLayerTests : IDisposable
{
    readonly World _world = new(new(540, 960));
    readonly Dictionary<string, SceneObject> _templates = [];

    public void Dispose() => _world.Dispose();

    SceneObject Template(string name)
    {
        if (_templates.TryGetValue(name, out var known)) return known;
        SceneObject made = new(name);
        made.Add<PoolableEffect>();
        // Templates carry a PoolableEffect too. Being inactive keeps them out of Shown, which
        // could otherwise not become empty.
        made.SetActive(false);
        return _templates[name] = made;
    }

    Effect Effect(string part, bool overrides = false, float delay = 0, bool looping = false) =>
        new() { name = "hit", overrides = overrides, looping = looping, components = [new() { effect = Template(part), delay = delay }] };

    static string Shown => string.Join(' ', SceneObject.FindAll<PoolableEffect>().Select(it => it.SceneObject.Name).Order());

    /// <summary>
    /// The object's own effects count as the last in the row, after a, b and c. If b overrides,
    /// only a falls silent; if own does, all three packages do.
    /// </summary>
    [Theory]
    [InlineData("", "a b c own")]
    [InlineData("own", "own")]
    [InlineData("b", "b c own")]
    public void TheLastPackageThatOverridesKeepsThoseBeforeItSilent(string overriding, string shown)
    {
        var effects = new SceneObject("unit").Add<NamedEffects>();
        effects.effects = [Effect("own", overriding == "own")];
        effects.effectPackages = [.. from name in (string[])["a", "b", "c"] select new NamedEffects.EffectPackageEntry { package = new() { effects = [Effect(name, overriding == name)] } }];
        effects.PlayEffect("hit");
        Assert.Equal(shown, Shown);
    }

    /// <summary>A part that comes late to an effect that was stopped goes again, and one that returned by itself is not taken from its next user.</summary>
    [Fact]
    public void NothingStaysOfWhatWasStoppedAndNothingIsTakenFromOthers()
    {
        var effects = new SceneObject("unit").Add<NamedEffects>();
        effects.effects = [Effect("late", delay: 0.5f, looping: true)];
        effects.PlayEffect("hit");
        effects.PlayEffect("hit");
        effects.StopEffect("hit");
        Step(0.6f);
        Assert.Equal("late", Shown);
        Step(2.2f);
        Assert.Equal("", Shown);

        var first = EffectPool.Get(Template("late"));
        // This return is due in a second, but the next line gives the part back at once. When the
        // second is over, the part has a new user and must stay active.
        EffectPool.Release(first, 1);
        first.Get<PoolableEffect>()!.ReturnToPool();
        Assert.Same(first, EffectPool.Get(Template("late")));
        Step(1.5f);
        Assert.True(first.ActiveInHierarchy);
    }

    void Step(float seconds)
    {
        for (var time = 0f; time < seconds; time += 0.05f) _world.Step(0.05f);
    }
}
