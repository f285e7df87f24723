namespace KalnClient;

/// <summary>Runs an action until it is cancelled.</summary>
public sealed class CancelableCallback<T>(Action<T> action)
{
    private Action<T>? _action = action;

    public void Invoke(T value) => _action?.Invoke(value);
    public void Cancel() => _action = null;
}

/// <summary>Runs an action once, unless it was cancelled before.</summary>
public sealed class CancelableOneShotCallback(Action action)
{
    private Action? _action = action;

    public void Invoke()
    {
        var action = _action;
        _action = null;
        action?.Invoke();
    }

    public void Cancel() => _action = null;
}
