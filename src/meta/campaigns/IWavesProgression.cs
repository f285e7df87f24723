namespace KalnMeta;

/// <summary>The waves mode.</summary>
public interface IWavesProgression
{
    bool HasPendingLevelUp();
    void AddXpLocally(int amount);
}
