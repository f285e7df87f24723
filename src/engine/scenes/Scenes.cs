namespace Engine;

public sealed class Scene
{
    internal Scene(string name, string path)
    {
        Name = name;
        Path = path;
    }

    public string Name { get; }
    public string Path { get; }
    public IReadOnlyList<SceneObject> Roots => Objects;

    internal readonly List<SceneObject> Objects = [];

    /// <summary>No scene of the game, but a place for what belongs to none.</summary>
    internal bool Hidden;

    /// <summary>Its objects can be read and copied, and hear nothing.</summary>
    internal bool Inert
    {
        get;
        set
        {
            field = value;
            foreach (var o in Objects.ToArray())
                o.RefreshActive();
        }
    }
}

public sealed class SceneLoad : Wait
{
    internal SceneLoad() { }

    /// <summary>Rests at 0.9 until activated.</summary>
    public float Progress => throw Missing.Member();
    public bool Done => throw Missing.Member();
    public void Activate() => throw Missing.Member();
    public override bool KeepWaiting => throw Missing.Member();
}

public static class Scenes
{
    public static Scene Active => throw Missing.Member();
    public static IReadOnlyList<Scene> Loaded => throw Missing.Member();

    /// <summary>The paths of every scene that exists.</summary>
    public static IReadOnlyList<string> All => throw Missing.Member();
    public static void Load(string name) => throw Missing.Member();
    public static void Unload(string name) => throw Missing.Member();
    public static SceneLoad LoadAsync(string name, bool additive = false, bool activate = true, int priority = 0) => throw Missing.Member();
}
