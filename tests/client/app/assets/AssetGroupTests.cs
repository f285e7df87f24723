/*
 * Covers grouped loading through KalnAssets: when an unloaded asset is let go, in what order
 * queued loads arrive, and which requests are answered without queueing. Each test builds a World,
 * then registers a recipe family whose prefix, such as "grouped:", leads a key to a lambda that
 * makes a plain SceneObject. Frames pass only where a test steps the world, so the asserts between
 * steps pin down what has happened by that frame.
 */
using Engine;

namespace KalnClient.Tests;

public class AssetGroupTests
{
    [Fact]
    public void WhatNoGroupUsesIsMadeAnewAfterAMoment()
    {
        using var world = new World(new(1, 1));
        List<string> forgotten = [];
        Recipes.Family("grouped:", name => new SceneObject(name), forgotten.Add);
        SceneObject Load(string name, string group) => KalnAssets.LoadAsset<SceneObject>("", "grouped:" + name, group)!;
        void Wait() { for (var i = 0; i < 200; i++) world.Step(); }

        var (shared, own, again) = (Load("shared", "battle"), Load("own", "battle"), Load("again", "battle"));
        var copy = EngineObject.Clone(own);
        Load("shared", "menu");
        KalnAssets.UnloadAssetBundleGroup("battle");
        world.Step();
        // One frame after the unload the object still exists. Asking for it now brings it back
        // into use, so it survives the long wait that follows.
        Assert.Same(again, Load("again", "battle"));
        Wait();
        // "shared" is still held by "menu" and "again" was asked for anew, which leaves "own" as
        // the only name given to the forget callback, without its prefix.
        Assert.Equal(["own"], forgotten);
        // The variable still refers to the old object, but a released object compares equal to
        // null. A clone has a life of its own and stays.
        Assert.True(own == null && copy != null);
        Assert.Same(shared, Load("shared", "menu"));
        Assert.NotSame(own, Load("own", "battle"));
    }

    [Fact]
    public void WhatIsLoadedLaterComesInOrderUnlessItsGroupHasGone()
    {
        using var world = new World(new(1, 1));
        List<string> told = [];
        Recipes.Family("later:", name => new SceneObject(name), _ => { });
        // With one load at a time, each step delivers one asset, so the order can be read from the
        // list.
        KalnAssets.SetMaxSimultaneousAsyncLoads(1);
        foreach (var (name, group) in (ReadOnlySpan<(string, string)>)[("first", "menu"), ("gone", "battle"), ("second", "menu")])
            KalnAssets.LoadAssetAsync<SceneObject>(new AssetReference { guid = "later:" + name }, group, it => told.Add(it!.Name), () => told.Add($"{name} aborted"));
        Assert.Empty(told);
        KalnAssets.UnloadAssetBundleGroup("battle");
        world.Step();
        // The abort of "gone" is told before "first" arrives, although "first" was queued earlier.
        Assert.Equal(["gone aborted", "first"], told);
        Assert.True(KalnAssets.WaitForAllLoading().MoveNext());
        world.Step();
        Assert.Equal(["gone aborted", "first", "second"], told);
        Assert.False(KalnAssets.WaitForAllLoading().MoveNext());
    }

    [Fact]
    public void WhatNeedNotBeLoadedComesAtOnce()
    {
        using var world = new World(new(1, 1));
        Recipes.Family("direct:", name => new SceneObject(name), _ => { });
        SceneObject held = new("held");
        List<string?> told = [];
        foreach (var reference in (AssetReference?[])[null, new(), new() { asset = held }, new() { asset = new Texture(1, 1) }, new() { guid = "direct:later" }])
            KalnAssets.LoadAssetAsync<SceneObject>(reference, "page", it => told.Add(it?.Name));
        // Whoever wants a component asks its object for it.
        KalnAssets.LoadAssetAsync<Transform>(new() { asset = held }, "page", it => told.Add(it?.SceneObject.Name));
        // Four entries come from the loop, where nothing to load and an asset of the wrong type
        // both give null. The fifth is the Transform request, also null. "direct:later" is still
        // queued and has added nothing.
        Assert.Equal([null, null, "held", null, null], told);
        Assert.Same(held.Transform, KalnAssets.TryToLoadComponentFromBundle<Transform>(new() { asset = held }, "page"));
        Assert.Null(KalnAssets.TryToLoadComponentFromBundle<Transform>(new() { guid = "nobody makes it" }, "page"));
        told.Clear();
        KalnAssets.LoadAssetAsync<SceneObject>("", "direct:named", "page", it => told.Add(it?.Name));
        Assert.Empty(told);
        // A busy machine may load only one of them in a frame.
        while (KalnAssets.WaitForAllLoading().MoveNext()) world.Step();
        // "later" from the loop above may arrive in this list too, so only the presence of "named"
        // is checked.
        Assert.Contains("named", told);
    }
}
