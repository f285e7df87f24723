using KalnCore;

namespace KalnMeta;

/// <summary>A guild in the form that lists show.</summary>
public class DisplayableGuild
{
    public string? Id;
    public bool IsMyGuild;
    public string? Tag;
    public string? Name;
    public Level Level = new(1);
    /// <summary>The experience; null for guilds from a search.</summary>
    public int? Xp;
    public string? Description;
    public string? EmblemId;
    public string CountryCode = "";
    public int MembersAmount;
    public int MaxMembersAmount;
    public int MinLevelCriteria;
    public GuildJoinType GuildJoinType;
    /// <summary>The place, counted from 0; below 0 without one, and null for guilds from a search.</summary>
    public int? GuildBossSeasonRank;
    /// <inheritdoc cref="GuildBossSeasonRank"/>
    public int? LastGuildWarRank;
    /// <summary>The members' power; below 0 for guilds from a search.</summary>
    public int TotalPlayerPower = -1;

    public DisplayableGuild() { }

    public DisplayableGuild(GuildState guild)
    {
        (Id, IsMyGuild, Tag, Name, Level, Xp) = (guild.Id, guild.IsMyGuild, guild.Tag, guild.Name, guild.Level, guild.Xp);
        (Description, EmblemId, CountryCode, MembersAmount) = (guild.Description, guild.EmblemId, guild.CountryCode ?? "", guild.Members.Count);
        (MaxMembersAmount, MinLevelCriteria, GuildJoinType) = (guild.MaxMembersAmount, guild.MinLevelCriteria, guild.GuildJoinType);
        (GuildBossSeasonRank, LastGuildWarRank, TotalPlayerPower) = (guild.Rank, guild.LastGuildWarRank, guild.TotalPlayerPower);
    }

    public DisplayableGuild(GuildSearchResultDto guild, bool isMyGuild)
    {
        (Id, IsMyGuild, Tag, Name, Level) = (guild.guildId, isMyGuild, guild.guildTag, guild.name, guild.guildLevel);
        (Description, EmblemId, CountryCode, MembersAmount) = (guild.description, guild.icon, guild.countryCode ?? "", guild.numMembers);
        if (guild.guildSettings is { } settings)
        {
            (MaxMembersAmount, MinLevelCriteria, GuildJoinType) = (settings.maxNumMembers, settings.minLevelCriteria, settings.guildJoinType);
        }
    }

    public bool IsFull() => MembersAmount >= MaxMembersAmount;
    public bool IsOpen() => true;
}
