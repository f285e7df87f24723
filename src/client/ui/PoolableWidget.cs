using Engine;

namespace KalnClient;

/// <summary>A widget that the pool lends.</summary>
public abstract partial class PoolableWidget : Behaviour
{
    /// <summary>None while nobody has the widget.</summary>
    internal Action? OnReturned;

    /// <summary>A second call does nothing.</summary>
    public virtual void ReturnToPool()
    {
        var onReturned = OnReturned;
        OnReturned = null;
        onReturned?.Invoke();
    }

    /// <summary>Puts back what use has changed.</summary>
    /// <param name="template">What the widget was copied from.</param>
    public virtual void ResetWidget(SceneObject template) { }
}
