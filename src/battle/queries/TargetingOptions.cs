#nullable disable annotations
using KalnCore;

namespace KalnBattle;

public struct TargetingOptions;
public interface IBrokenTargetingRule
{
    TargetingRule Type { get; }
}
