namespace Engine.Views;

/// <summary>The places of a view that elements go into.</summary>
public sealed class Frame
{
    public RectTransform Root => throw Missing.Member();
    public RectTransform Header => throw Missing.Member();
    public RectTransform Body => throw Missing.Member();
    public RectTransform Footer => throw Missing.Member();

    /// <summary>Builds the marked fields of each record.</summary>
    public List<R> Records<R>(int count, Action<R, int> fill) where R : new() => throw Missing.Member();
    public T Add<T>(string name, string style, Transform parent) where T : Component => throw Missing.Member();
}

/// <summary>Which frame the views of a base class stand in.</summary>
public static class Frames
{
    public static void For<T>(Func<SceneObject, Frame> make) where T : Component => throw Missing.Member();
}
