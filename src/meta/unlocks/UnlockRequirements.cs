using KalnCore;

namespace KalnMeta;

/// <summary>The conditions for an event on the home screen.</summary>
public class UnlockRequirements
{
    public Level PowerLevel;
}
