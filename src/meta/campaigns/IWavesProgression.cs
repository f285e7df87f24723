namespace KalnMeta;

/// <summary>The waves mode.</summary>
public interface IWavesProgression
{
    WavesConfigDto GetConfig();
    IWavesBattleTokenProgression GetBattleTokenProgression();
    bool HasPendingLevelUp();
    void AddXpLocally(int amount);
}
