/*
 * Checks how scenes are loaded, activated, added and unloaded, and how recipes make templates and
 * assets. The constructor gives the running test a fresh _heard, and Part writes its callbacks
 * there, so the order of events can be compared as a list of strings. The recipes in Built are
 * found through their attributes and are reached only by path or name. Loads take effect during
 * World.Step, so the tests step before they look at the result.
 */
namespace Engine.Tests.Scenes;

using Scenes = Engine.Scenes;

public sealed class SceneTests : IDisposable
{
    private readonly World _world = new(new(200, 200));
    /// <summary>
    /// The engine makes Parts from their type alone, so they can reach the list only through a
    /// static field. One list per thread keeps tests that run beside this one out of it.
    /// </summary>
    [ThreadStatic] private static List<string>? _heard;

    public SceneTests() => _heard = [];

    public void Dispose() => _world.Dispose();

    private sealed class Part : Behaviour
    {
        private void Hear(string what) => _heard!.Add($"{SceneObject.Name} {what}");
        /// <summary>
        /// Recipe One makes "last" after "one", so plain "created" proves that OnCreated ran only
        /// after the whole recipe had finished.
        /// </summary>
        protected override void OnCreated() => Hear(SceneObject.Find("last") != null ? "created" : "created alone");
        protected override void OnEnabled() => Hear("enabled");
        protected override void OnStarted() => Hear("started");
        protected override void OnDestroyed() => Hear("destroyed");
    }

    private static class Built
    {
        [SceneRecipe("Assets/Tests/SceneTest_One.scene")]
        public static void One(Scene s)
        {
            _ = new SceneObject("one", typeof(Part));
            _ = new SceneObject("last");
            Assert.Equal(2, s.Roots.Count);
        }

        [SceneRecipe("Assets/Tests/SceneTest_Two.scene")]
        public static void Two() => _ = new SceneObject("two");

        [Recipe("SceneTest", "Impact")]
        public static SceneObject Impact() => new("impact", typeof(Part));

        [Recipe("", "SceneTest BuiltIn")]
        public static Asset BuiltIn() => new Material(Shader.Define("Test/BuiltIn", 2000));
    }

    [Fact]
    public void AHeldSceneRestsUntilItIsActivated()
    {
        _ = new SceneObject("old", typeof(Part));
        new SceneObject("kept", typeof(Part)).KeepAcrossScenes = true;
        _world.Step();
        _heard!.Clear();
        var load = Scenes.LoadAsync("scenetest_one", activate: false);
        Assert.Equal((0f, false), (load.Progress, load.Done));
        // However many steps pass, a held load stays at 0.9 and none of its objects can be found.
        for (int i = 0; i < 3; i++)
            _world.Step();
        Assert.Equal((0.9f, false, true), (load.Progress, load.Done, load.KeepWaiting));
        Assert.Empty(_heard);
        Assert.Null(SceneObject.Find("one"));
        load.Activate();
        _world.Step();
        _world.Step();
        Assert.Equal((1f, true, "SceneTest_One"), (load.Progress, load.Done, Scenes.Active.Name));
        // The old scene goes before the new one is created, and "kept" adds no line because it is
        // not destroyed.
        Assert.Equal(["old destroyed", "one created", "one enabled", "one started"], _heard);
        Assert.NotNull(SceneObject.Find("kept"));
        Assert.Single(Scenes.Loaded);
    }

    [Fact]
    public void ScenesAreAddedReplacedAndUnloaded()
    {
        Scenes.Load("SceneTest_One");
        var added = Scenes.LoadAsync("Assets/Tests/SceneTest_Two.scene", additive: true);
        _world.Step();
        _world.Step();
        Assert.True(added.Done);
        Assert.Equal(("SceneTest_One", 2), (Scenes.Active.Name, Scenes.Loaded.Count));
        Scenes.Unload("SceneTest_One");
        Assert.Equal("SceneTest_Two", Scenes.Active.Name);
        Assert.Null(SceneObject.Find("one"));
        // The last loaded scene cannot be unloaded, so "two" is still there.
        Scenes.Unload("SceneTest_Two");
        Assert.NotNull(SceneObject.Find("two"));
        Assert.Contains("Assets/Tests/SceneTest_One.scene", Scenes.All);
        Assert.Throws<ArgumentException>(() => Scenes.Load("SceneTest_Three"));
    }

    private sealed class Leaver : Behaviour
    {
        protected override void OnFrame()
        {
            Scenes.Load("SceneTest_Two");
            // Load only asks for the change: the caller is still active right after it and is gone
            // by the end of the step.
            _heard!.Add(SceneObject.ActiveInHierarchy ? "still there" : "gone");
        }
    }

    [Fact]
    public void AnObjectMayLeaveTheSceneThatItStandsIn()
    {
        _ = new SceneObject("leaver", typeof(Leaver));
        _world.Step();
        Assert.Equal(["still there"], _heard);
        Assert.Equal("SceneTest_Two", Scenes.Active.Name);
        Assert.Null(SceneObject.Find("leaver"));
    }

    private sealed class Note(string text) : Asset
    {
        public string Text => text;
    }

    [Fact]
    public void ARecipeRunsOnceAndItsObjectIsCloned()
    {
        var template = Recipes.Get<SceneObject>("scenetest", "IMPACT")!;
        Assert.Same(template, Recipes.Get<Part>("SceneTest", "Impact")!.SceneObject);
        // A template takes no part in the world: stepping calls nothing on it and Find does not
        // see it.
        _world.Step();
        Assert.Empty(_heard!);
        Assert.Null(SceneObject.Find("impact"));
        EngineObject.Clone(template);
        // No step follows the cloning, so "started" is missing, and without "last" the clone is
        // "created alone".
        Assert.Equal(["impact created alone", "impact enabled"], _heard!);
        Recipes.Forget("scenetest", "impact");
        // The variable still holds its reference; the engine's own comparison calls a destroyed
        // object null. The clone lives on.
        Assert.True(template == null);
        Assert.NotNull(SceneObject.Find("impact"));

        // The function gets what follows the prefix, here "seven" or "none", and its null becomes
        // the result of Load.
        Recipes.Family("scenetest:", rest => rest == "none" ? null : new Note(rest));
        Assert.Equal("seven", BuiltIn.Load<Note>("scenetest:seven")?.Text);
        Assert.Null(BuiltIn.Load<Note>("scenetest:none"));
        Assert.NotNull(BuiltIn.Load<Material>("SceneTest BuiltIn"));
        Assert.Null(BuiltIn.Load<Sprite>("SceneTest BuiltIn"));
        Assert.Null(BuiltIn.Load<Material>("SceneTest Missing"));
    }
}
