namespace Engine;

public abstract class Component : EngineObject
{
    public SceneObject SceneObject => throw Missing.Member();
    public Transform Transform => throw Missing.Member();
    public RectTransform RectTransform => throw Missing.Member();

    public T? Get<T>() where T : class => SceneObject.Get<T>();
    public T? GetInParents<T>(bool inactive = false) where T : class => SceneObject.GetInParents<T>(inactive);
    public T[] GetInChildren<T>(bool inactive = false) where T : class => SceneObject.GetInChildren<T>(inactive);
}
