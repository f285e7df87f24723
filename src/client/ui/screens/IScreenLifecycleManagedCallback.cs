namespace KalnClient;

/// <summary>A callback that does nothing any more when its screen was destroyed.</summary>
public interface IScreenLifecycleManagedCallback
{
    void Invoke();
}
