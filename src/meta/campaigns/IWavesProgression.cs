namespace KalnMeta;

/// <summary>The waves mode.</summary>
public interface IWavesProgression
{
    WavesConfigDto GetConfig();
    bool HasPendingLevelUp();
    void AddXpLocally(int amount);
}
