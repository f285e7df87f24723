namespace KalnClient;

/// <summary>A callback that forgets what it would do when its screen is gone.</summary>
public interface IScreenLifecycleManagedCallback
{
    void Invoke();
}
