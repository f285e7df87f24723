namespace KalnMeta;

/// <summary>The guild boss.</summary>
public interface IGuildBossProgression
{
    /// <summary>The units of the current season.</summary>
    GuildBossUnitsGlobalConfig? GetGuildBossUnitsConfig();
    List<IUnitModel> GetAllGuildBossNpcsAtMaxLevel();
    bool IsParagoth(string? unitId);

    /// <summary>Asks the server for rewards that wait.</summary>
    void FetchRewards();
}
