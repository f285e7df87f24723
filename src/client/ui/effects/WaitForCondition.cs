using Engine;

namespace KalnClient;

/// <summary>Waits until a condition is true.</summary>
public sealed class WaitForCondition(Func<bool> condition) : Wait
{
    public override bool KeepWaiting => !condition();
}

/// <summary>Waits until an operation calls back.</summary>
public sealed class WaitForCallback : Wait
{
    private bool _done;

    /// <param name="operation">The operation, which gets the callback to call at its end.</param>
    public WaitForCallback(Action<Action> operation) => operation(() => _done = true);

    public override bool KeepWaiting => !_done;
}
