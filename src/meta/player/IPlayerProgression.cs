namespace KalnMeta;

/// <summary>Name, profile and power level of the player.</summary>
public interface IPlayerProgression
{
    /// <summary>The power of all heroes together.</summary>
    int GetCurrentPowerScore();
}
