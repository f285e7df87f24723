using KalnBattle;

namespace KalnMeta;

/// <summary>Explains how the score in the event of a new hero is made up.</summary>
public class HeroReleaseEventAdditionalLootSourceData : IAdditionalLootSourceData
{
    public HeroReleaseEventModuleData? DataComponent;
    public GameMode GameMode;
    public string? FactionId;
    public int MaxScorePoints;
    public int MinScorePoints;
    public int PowerScorePoints;

    /// <summary>The rarity of the guild boss's tier; common for points from elsewhere.</summary>
    public Rarity CurrentGuildBossTierRarity;
}

/// <summary>The emblem of the guild to which a reward belongs.</summary>
public sealed record GuildAdditionalLootSourceData(string? EmblemId) : IAdditionalLootSourceData;

/// <summary>How many points battles of a campaign event give.</summary>
public sealed record CampaignEventAdditionalLootSourceData(CampaignEventsProgressPointsConfigEntryDto? PointsConfig) : IAdditionalLootSourceData;
