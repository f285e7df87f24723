using KalnCore;

namespace KalnMeta;

/// <summary>The part of the configuration that is the same for all versions of the game.</summary>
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
    /// <summary>When guild levels begin, and with them guild credits and the guild's shop.</summary>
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
