using KalnCore;

namespace KalnMeta;

/// <summary>What all versions of the game configuration share.</summary>
public class GlobalConfigDto
{
    public GuildBossConfigDto guildBoss = null!;
    public GuildWarsGlobalConfigDto? guildWar;
    public GlobalGuildConfigDto guild = null!;
    public GlobalConfigValuesDto general = null!;
}

public class GlobalConfigValuesDto
{
    public int highestRequiredTermsOfService = 1;
    public int highestRequiredKoreanTermsOfService = 1;
    public int highestRequiredKoreanPrivacyPolicy = 1;
    /// <summary>Also guild credits and the shop of the guild.</summary>
    public Timestamp<Milliseconds, Server> enableGuildLevelXpCreditsAndShopAt;
    public Timestamp<Milliseconds, Server> enableGuildMissionsAt;
    public Timestamp<Milliseconds, Server> enableGuildJoinRequestsAt;
    public Timestamp<Milliseconds, Server> enableGuildWarAt;
}

public class GuildWarsGlobalConfigDto
{
    public List<string>? boardsToInclude;
    public List<string>? warZoneBuffs;
}

public class GlobalGuildConfigDto
{
    public List<GuildLevelConfigDto>? guildLevelsConfig;
    public QuestsDto? quests;
}

public class GuildLevelConfigDto
{
    public int xp;
    public List<GuildImprovementDto>? improvements;
}

public class GuildImprovementDto
{
    public GuildImprovementType type;
    public int guildImprovementValue1;
    public int? guildImprovementValue2;
}
