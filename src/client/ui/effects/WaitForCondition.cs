using Engine;

namespace KalnClient;

/// <summary>Until something is so.</summary>
public sealed class WaitForCondition(Func<bool> condition) : Wait
{
    public override bool KeepWaiting => !condition();
}

/// <summary>Until what it begins has called back.</summary>
public sealed class WaitForCallback : Wait
{
    private bool _done;

    /// <param name="operation">Gets what it has to call at its end.</param>
    public WaitForCallback(Action<Action> operation) => operation(() => _done = true);

    public override bool KeepWaiting => !_done;
}
