namespace KalnMeta;

/// <summary>The arena.</summary>
public interface IPvpProgression
{
    /// <returns>None while it is closed.</returns>
    IAbstractStaminaProgression? GetBattleTokenProgression();
}
