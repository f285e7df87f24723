using KalnBattle;

namespace KalnMeta;

/// <summary>How the score of a hero release event comes about.</summary>
public class HeroReleaseEventAdditionalLootSourceData : IAdditionalLootSourceData
{
    public HeroReleaseEventModuleData? DataComponent;
    public GameMode GameMode;
    public string? FactionId;
    public int MaxScorePoints;
    public int MinScorePoints;
    public int PowerScorePoints;

    /// <summary>Common unless the points are for the guild boss.</summary>
    public Rarity CurrentGuildBossTierRarity;
}

/// <summary>The guild that gets the reward, by its emblem.</summary>
public sealed record GuildAdditionalLootSourceData(string? EmblemId) : IAdditionalLootSourceData;

/// <summary>The points of a campaign event's battle.</summary>
public sealed record CampaignEventAdditionalLootSourceData(CampaignEventsProgressPointsConfigEntryDto? PointsConfig) : IAdditionalLootSourceData;
