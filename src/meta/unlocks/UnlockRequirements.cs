using KalnCore;

namespace KalnMeta;

/// <summary>When an event of the home screen opens.</summary>
public class UnlockRequirements
{
    public Level PowerLevel;
}
