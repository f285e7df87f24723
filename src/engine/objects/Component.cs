/*
 * Ties a component to the scene object that carries it: Attach sets the owner, the lookups forward
 * to it, and destruction calls the owner's Remove before Destroyed is set.
 */
namespace Engine;

public abstract class Component : EngineObject
{
    public SceneObject SceneObject { get; private set; } = null!;
    public Transform Transform => SceneObject.Transform;

    /// <summary>The object's rectangle. Objects with a component of the interface have one; for others this fails.</summary>
    public RectTransform RectTransform => (SceneObject.Transform as RectTransform)!;

    public T? Get<T>() where T : class => SceneObject.Get<T>();
    public T GetOrAddComponent<T>() where T : Component => SceneObject.GetOrAddComponent<T>();
    public T? GetInParents<T>(bool inactive = false) where T : class => SceneObject.GetInParents<T>(inactive);
    public T[] GetInChildren<T>(bool inactive = false) where T : class => SceneObject.GetInChildren<T>(inactive);

    /// <summary>
    /// The pattern test bypasses the overloaded ==, so the name of a destroyed owner still shows;
    /// only an unattached component prints its type alone.
    /// </summary>
    public override string ToString() => SceneObject is null ? GetType().Name : $"{SceneObject.Name} ({GetType().Name})";

    internal void Attach(SceneObject to) => SceneObject = to;
    internal void MarkDestroyed() => Destroyed = true;

    private protected override void DestroyCore()
    {
        SceneObject.Remove(this);
        Destroyed = true;
    }
}
