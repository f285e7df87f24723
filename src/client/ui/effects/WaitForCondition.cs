using Engine;

namespace KalnClient;

/// <summary>Until something is so.</summary>
public sealed class WaitForCondition(Func<bool> condition) : Wait
{
    public override bool KeepWaiting => !condition();
}
