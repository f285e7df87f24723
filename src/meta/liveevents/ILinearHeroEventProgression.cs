namespace KalnMeta;

/// <summary>The event with a line of battles for one hero.</summary>
public interface ILinearHeroEventProgression
{
    bool IsCurrentEventActive();

    /// <returns>None without an event.</returns>
    ILinearHeroEventBattleTokenProgression? GetBattleTokenProgression();
}
