namespace Engine;

public sealed class SceneObject : EngineObject
{
    /// <summary>Any UI component brings a <see cref="RectTransform"/>.</summary>
    public SceneObject(string name, params Type[] components) => throw Missing.Member();

    public string Name { get => throw Missing.Member(); set => throw Missing.Member(); }
    public string Tag { get => throw Missing.Member(); set => throw Missing.Member(); }
    public int Layer { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Transform Transform => throw Missing.Member();
    public Scene? Scene => throw Missing.Member();

    /// <summary>Kept objects belong to no scene.</summary>
    public bool KeepAcrossScenes { get => throw Missing.Member(); set => throw Missing.Member(); }

    public bool ActiveSelf => throw Missing.Member();
    public bool ActiveInHierarchy => throw Missing.Member();
    public void SetActive(bool on) => throw Missing.Member();

    public T Add<T>() where T : Component => throw Missing.Member();
    public T? Get<T>() where T : class => throw Missing.Member();

    /// <summary>Starts at the object itself.</summary>
    public T? GetInParents<T>(bool inactive = false) where T : class => throw Missing.Member();

    /// <summary>The object itself first, parents before children.</summary>
    public T[] GetInChildren<T>(bool inactive = false) where T : class => throw Missing.Member();

    /// <summary>Active objects only, as are those of <see cref="FindTagged"/>.</summary>
    public static SceneObject? Find(string nameOrPath) => throw Missing.Member();
    public static SceneObject[] FindTagged(string tag) => throw Missing.Member();
    public static T[] FindAll<T>(bool inactive = false) where T : class => throw Missing.Member();
}
