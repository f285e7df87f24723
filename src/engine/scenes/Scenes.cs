namespace Engine;

public sealed class Scene
{
    internal Scene(string name, string path, object? request = null)
    {
        Name = name;
        Path = path;
        Request = request;
    }

    public string Name { get; }
    public string Path { get; }

    /// <summary>What the caller of Load wants to tell the scene, such as the battle to begin.</summary>
    public object? Request { get; }
    public IReadOnlyList<SceneObject> Roots => Objects;

    internal readonly List<SceneObject> Objects = [];

    /// <summary>Whether this is no scene of the game but a place for objects that belong to none.</summary>
    internal bool Hidden;

    /// <summary>Whether the objects of the scene can only be read and copied: their components are told nothing.</summary>
    internal bool Inert
    {
        get;
        set
        {
            field = value;
            SceneObject.RefreshActive(Objects.ToArray());
        }
    }
}

/// <summary>A scene on its way. It is built in the frame after the request and takes over at the end of a frame.</summary>
public sealed class SceneLoad : Wait
{
    internal readonly string Path;
    internal readonly bool Additive;
    internal readonly int Priority;
    internal readonly object? Request;
    internal Scene? Scene;
    internal bool Allowed;

    internal SceneLoad(string path, bool additive, bool activate, int priority, object? request) => (Path, Additive, Allowed, Priority, Request) = (path, additive, activate, priority, request);

    /// <summary>From 0 to 1; waits at 0.9 until the scene is activated.</summary>
    public float Progress => Done ? 1 : Scene is null ? 0 : 0.9f;
    public bool Done { get; internal set; }
    public void Activate() => Allowed = true;
    public override bool KeepWaiting => !Done;
}

/// <summary>Scenes are named by their path, or by its last part without the ending; letter case does not count.</summary>
public static class Scenes
{
    /// <summary>The scene in which new objects appear.</summary>
    public static Scene Active => World.Current.ActiveScene;
    public static IReadOnlyList<Scene> Loaded => [.. World.Current.Scenes.Where(s => !s.Inert)];

    /// <summary>The paths of every scene that exists.</summary>
    public static IReadOnlyList<string> All => Recipes.ScenePaths;

    /// <summary>Loads a scene in place of all others: at the end of the current frame or, between frames, at once.</summary>
    /// <param name="request">The scene's recipe finds it in <see cref="Scene.Request"/>.</param>
    public static void Load(string name, object? request = null)
    {
        var load = new SceneLoad(PathOf(name), false, true, int.MaxValue, request);
        World.Current.Part<SceneLoads>().Add(load, true);
    }

    /// <summary>Removes a scene, at the same moment at which <see cref="Load"/> would. The last scene stays.</summary>
    public static void Unload(string name) => World.Current.Part<SceneLoads>().Unload(name);

    /// <summary>Loads a scene over several frames. Scenes with higher priorities are built first.</summary>
    /// <param name="request">The scene's recipe finds it in <see cref="Scene.Request"/>.</param>
    public static SceneLoad LoadAsync(string name, bool additive = false, bool activate = true, int priority = 0, object? request = null)
    {
        var load = new SceneLoad(PathOf(name), additive, activate, priority, request);
        World.Current.Part<SceneLoads>().Add(load, false);
        return load;
    }

    private static string PathOf(string name) => Recipes.SceneOf(name)?.Path ?? throw new ArgumentException($"There is no scene named \"{name}\".");
}

/// <summary>Loads and removes scenes. Both happen in the destroy step of the frame, when no code runs whose object would vanish.</summary>
internal sealed class SceneLoads
{
    private readonly List<SceneLoad> _waiting = [];
    private readonly List<string> _leaving = [];

    public void Add(SceneLoad load, bool now)
    {
        int at = _waiting.FindIndex(l => l.Priority < load.Priority);
        _waiting.Insert(at < 0 ? _waiting.Count : at, load);
        if (!now)
            return;
        Build(load);
        if (!World.Current.Stepping)
            Step();
    }

    public void Unload(string name)
    {
        _leaving.Add(name);
        if (!World.Current.Stepping)
            Step();
    }

    public void Step()
    {
        var world = World.Current;
        for (int i = 0; i < _waiting.Count; i++)
        {
            var load = _waiting[i];
            if (load.Scene is null)
                Build(load);
            else if (load.Allowed)
            {
                _waiting.RemoveAt(i--);
                Activate(world, load);
            }
        }
        foreach (var name in _leaving)
            Remove(world, name);
        _leaving.Clear();
    }

    private static void Build(SceneLoad load)
    {
        var (world, recipe) = (World.Current, Recipes.SceneOf(load.Path)!.Value);
        load.Scene = new Scene(Path.GetFileNameWithoutExtension(recipe.Path), recipe.Path, load.Request) { Inert = true };
        var before = world.BuildInto;
        world.BuildInto = load.Scene;
        try
        {
            Recipes.Call(recipe.Build, recipe.Build.GetParameters().Length == 0 ? [] : [load.Scene]);
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
        finally
        {
            world.BuildInto = before;
        }
    }

    private static void Activate(World world, SceneLoad load)
    {
        var scene = load.Scene!;
        var old = load.Additive ? [] : world.Scenes.ToArray();
        world.Scenes.Add(scene);
        if (!load.Additive)
            world.ActiveScene = scene;
        foreach (var s in old)
            Clear(world, s);
        scene.Inert = false;
        load.Done = true;
    }

    private static void Remove(World world, string name)
    {
        var scene = world.Scenes.Find(s => string.Equals(s.Name, name, StringComparison.OrdinalIgnoreCase) || string.Equals(s.Path, name, StringComparison.OrdinalIgnoreCase));
        if (scene is null || world.Scenes.Count == 1)
        {
            Log.Write(LogKind.Warning, scene is null ? $"The scene \"{name}\" is not loaded." : $"\"{name}\" is the only scene, so it stays.");
            return;
        }
        if (world.ActiveScene == scene)
            world.ActiveScene = world.Scenes.First(s => s != scene);
        Clear(world, scene);
    }

    private static void Clear(World world, Scene scene)
    {
        world.Scenes.Remove(scene);
        foreach (var root in scene.Objects.ToArray())
            EngineObject.DestroyNow(root);
        // Objects that were made while the scene was being removed have to go as well.
        foreach (var root in scene.Objects.ToArray())
            EngineObject.DestroyNow(root);
    }
}
