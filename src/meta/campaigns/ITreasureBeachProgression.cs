namespace KalnMeta;

/// <summary>The treasure beach.</summary>
public interface ITreasureBeachProgression
{
    TreasureBeachConfigDto GetConfig();
    ITreasureBeachBattleTokenProgression GetBattleTokenProgression();
}
