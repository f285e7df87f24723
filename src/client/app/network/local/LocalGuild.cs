using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The stored data of the player's guild. All other data follows from its ID and the time. Times are in milliseconds since 1970.</summary>
internal sealed class GuildMemory
{
    private const string Key = "guild", LeftKey = "guildsLeft";

    /// <summary>Empty without a guild.</summary>
    public string id = "";
    public string name = "", tag = "", description = "", emblem = "", country = "";
    public GuildJoinType joinType;
    public int minLevel = 1, nameChanges;
    /// <summary>Null for a guild that the player has not founded.</summary>
    public long? foundedAt;
    public long joinedAt;
    /// <summary>Whether the player has founded the guild and never left it.</summary>
    public bool HasBegunWithPlayer() => foundedAt == joinedAt;
    public GuildMemberRole role;
    public int level = 1, xp;
    public List<GuildLevelUpDto> levelUps = [];
    /// <summary>The roles that were changed.</summary>
    public Dictionary<string, GuildMemberRole> roles = [];
    /// <summary>The later members, in the order of their arrival.</summary>
    public List<string> newcomers = [];
    public List<string> gone = [];
    /// <summary>The time since which a place has been free, after a member has left or an applicant was refused.</summary>
    public long vacantSince;
    public List<GuildJoinRequestDto> applicants = [];
    public List<GuildWish> wishes = [];
    public List<GuildLine> lines = [];
    public List<GuildEffort> quests = [];
    /// <summary>The times at which the next quests can begin, by slot.</summary>
    public Dictionary<int, long> questsFrom = [];
    /// <summary>The time up to which the members' actions have been carried out.</summary>
    public long livedUntil;

    /// <summary>Null if it is not known yet whether the player has a guild.</summary>
    public static GuildMemory? Read(LocalContext context)
    {
        var memory = context.Lend<GuildMemory>(Key);
        if (memory == null || !context.IsAhead(memory.Latest.ToDateTimeUtcFromUnixMs())) return memory;
        memory.ReturnTo(context.Now.ToMillisSince1970Long());
        memory.Keep(context);
        context.Push(ChannelType.guild, GuildGifts.ChangedEvent);
        return memory;
    }

    public void Keep(LocalContext context) => context.Keep(Key, this);

    /// <summary>The guilds that the player has left, by ID. They stay as they were, but those that he has founded still get new members.</summary>
    public static Dictionary<string, GuildMemory> ReadLeft(LocalContext context) => context.Lend<Dictionary<string, GuildMemory>>(LeftKey) ?? [];
    public static void KeepLeft(LocalContext context, Dictionary<string, GuildMemory> left) => context.Keep(LeftKey, left);

    /// <summary>Removes the player from the guild. An empty guild ceases to exist.</summary>
    public void Leave(LocalContext context, bool isEmpty)
    {
        var left = ReadLeft(context);
        left.Remove(id);
        if (!isEmpty) left[id] = new()
        {
            id = id, name = name, tag = tag, description = description, emblem = emblem, country = country, joinType = joinType, minLevel = minLevel, nameChanges = nameChanges, level = level, xp = xp,
            levelUps = levelUps, roles = roles, newcomers = newcomers, gone = gone, foundedAt = foundedAt, vacantSince = vacantSince,
        };
        KeepLeft(context, left);
        new GuildMemory().Keep(context);
    }

    /// <summary>The latest time at which something has happened. Quests can be planned up to a week ahead.</summary>
    private long Latest => Math.Max(livedUntil, questsFrom.Values.DefaultIfEmpty().Max() - (long)TimeSpan.FromDays(7).TotalMilliseconds);

    /// <summary>Moves all times in the future to the present, after the clock was set back, and removes plans for later.</summary>
    private void ReturnTo(long now)
    {
        (livedUntil, joinedAt, vacantSince) = (now, Math.Min(joinedAt, now), Math.Min(vacantSince, now));
        if (foundedAt > now) foundedAt = now;
        lines.Clear();
        quests.RemoveAll(quest => quest.finishedAt == null && quest.startedAt > now);
        foreach (var quest in quests.Where(quest => quest.finishedAt > now)) quest.finishedAt = now;
        foreach (var slot in questsFrom.Keys.ToList()) questsFrom[slot] = Math.Min(questsFrom[slot], now);
        foreach (var wish in wishes) wish.createdAt = Math.Min(wish.createdAt, now);
    }
}

/// <summary>A member's request for upgrades.</summary>
internal sealed class GuildWish
{
    public string id = "", recipient = "", upgrade = "";
    public int amount;
    public long createdAt;
    /// <summary>The gifts to the player, or those from him.</summary>
    public List<GuildGift> gifts = [];
}

/// <param name="number">The number of the event about the gift.</param>
internal sealed record GuildGift(string from, long at, long number);

/// <summary>A text that a member will say.</summary>
/// <param name="about">A name that the text contains.</param>
internal sealed record GuildLine(long at, string who, string term, string? about);

/// <summary>A guild with its present members. They are made up, but always the same.</summary>
internal sealed class LocalGuild
{
    /// <summary>The greatest number of members in any guild.</summary>
    public const int MostMembers = 30;
    private const int CoLeaders = 2, Officers = 3;

    private readonly LocalContext _context;
    private readonly MadeUpGuildDto? _config;

    /// <summary>The stored data; null if the player has never been a member.</summary>
    public GuildMemory? Known { get; }

    /// <summary>The stored data if it is the player's own guild, otherwise null.</summary>
    public GuildMemory? Memory { get; }
    public string Id { get; }
    /// <summary>The members without the player, beginning with the strongest.</summary>
    public List<LocalNeighbour> Members { get; }

    private LocalGuild(LocalContext context, string id, GuildMemory? known, bool isOwn = false)
    {
        (_context, Id, _config, Known, Memory) = (context, id, context.Content.Server.guilds.Find(guild => guild.id == id), known, isOwn ? known : null);
        Members = LocalNeighbour.GetGuild(context, id).Take(_config?.members ?? 0).ToList();
        if (known == null) return;
        Members.AddRange(known.newcomers.Select(newcomer => LocalNeighbour.Find(context, newcomer)).OfType<LocalNeighbour>());
        Members.RemoveAll(member => known.gone.Contains(member.Id));
    }

    /// <summary>The player's own guild; null without one.</summary>
    public static LocalGuild? GetOwn(LocalContext context) =>
        GuildMemory.Read(context) is { id.Length: > 0 } memory ? new(context, memory.id, memory, isOwn: true) : null;

    /// <summary>All guilds that can be found, including the player's own.</summary>
    public static List<LocalGuild> GetAll(LocalContext context)
    {
        var (own, left) = (GetOwn(context), GuildMemory.ReadLeft(context));
        var ids = context.Content.Server.guilds.Select(guild => guild.id).Concat(left.Keys.Order(StringComparer.Ordinal));
        if (own != null) ids = ids.Append(own.Id);
        return [.. ids.Distinct().Select(id => id == own?.Id ? own : new LocalGuild(context, id, left.GetValueOrDefault(id)))];
    }

    public static LocalGuild? Find(LocalContext context, string? id, string? tag = null) =>
        GetAll(context).Find(guild => string.IsNullOrEmpty(id) ? string.Equals(guild.Tag, tag, StringComparison.OrdinalIgnoreCase) : guild.Id == id);

    /// <summary>The guild of a player; null without one.</summary>
    public static LocalGuild? FindOf(LocalContext context, string? userId) => userId == context.UserId ? GetOwn(context) : GetAll(context).Find(guild => guild.Members.Exists(member => member.Id == userId));

    public string Name => Known?.name ?? _config!.name;
    public string Tag => Known?.tag ?? _config!.tag;
    public int Level => Known?.level ?? _config!.level;
    public int MinLevel => Known?.minLevel ?? _config!.minLevel;
    public GuildJoinType JoinType => Known?.joinType ?? _config!.joinType;
    public string Country => Known?.country ?? _config!.country;
    private string Description => Known?.description ?? _config!.description;
    public string Emblem => Known?.emblem ?? _config!.emblem;
    private int Xp => Known?.xp ?? _context.Content.Global.guild.guildLevelsConfig?.ElementAtOrDefault(Level - 1)?.xp ?? 0;
    public int Count => Members.Count + (Memory == null ? 0 : 1);
    public int MaxMembers => GetImprovement(GuildImprovementType.maxMembers)?.guildImprovementValue1 ?? MostMembers;
    public bool IsFull => Count >= MaxMembers;

    public GuildImprovementDto? GetImprovement(GuildImprovementType type) =>
        _context.Content.Global.guild.guildLevelsConfig?.Take(Level).Reverse().Select(level => level.improvements?.Find(improvement => improvement.type == type)).FirstOrDefault(it => it != null);

    /// <summary>Adds the player to the guild. If he was a member before, he finds it as it was.</summary>
    public GuildMemory Remember(GuildMemberRole role)
    {
        var memory = Known ?? new() { id = Id, name = Name, tag = Tag, description = Description, emblem = Emblem, country = Country, joinType = JoinType, minLevel = MinLevel, level = Level, xp = Xp };
        (memory.role, memory.joinedAt) = (role, _context.Now.ToMillisSince1970Long());
        return memory;
    }

    /// <summary>Adds experience to the guild. Each member gets something for a new level.</summary>
    public void Grow(int xp, long at)
    {
        var levels = _context.Content.Global.guild.guildLevelsConfig ?? [];
        Memory!.xp += xp;
        while (Memory.level < levels.Count && Memory.xp >= levels[Memory.level].xp)
        {
            Memory.level++;
            LootCalculator loot = new(_context.Config, new NullLogger());
            Memory.levelUps.Add(new() { level = new(Memory.level), rewards = new() { rewards = _context.Content.Server.guildLevelRewards.ConvertAll(reward => loot.GetRewardDto(reward.GetStringValue()!)) } });
            _context.Push(ChannelType.guildchat, new EventDto { type = "GuildLevelUp", timestamp = at }, new GuildLevelUpGuildEventDto { level = new(Memory.level) });
        }
    }

    public GuildMemberRole GetRole(string userId)
    {
        if (userId == _context.UserId) return Memory?.role ?? GuildMemberRole.None;
        if (Known?.roles.TryGetValue(userId, out var role) == true) return role;
        // New members start with the lowest role.
        var place = Members.FindIndex(member => member.Id == userId);
        if (place < 0 || Known?.newcomers.Contains(userId) == true) return GuildMemberRole.Member;
        return place == 0 ? GuildMemberRole.Leader : place <= CoLeaders ? GuildMemberRole.CoLeader : place <= CoLeaders + Officers ? GuildMemberRole.Officer : GuildMemberRole.Member;
    }

    private int PlayerLevel => (int)_context.Save.player.GetRealPowerLevel();
    public int GetLevel(LocalNeighbour member) => member.GetLevel(_context, MinLevel);

    /// <summary>The last activity of a member, which is some hours or up to a day ago. An attack on a boss counts, too.</summary>
    private DateTime GetLastActivity(LocalNeighbour member, DateTime lastBlow)
    {
        var random = LocalContext.GetRandom($"{_context.Seed}/{member.Id}/habits");
        var hoursBetween = 3 + (1 - member.Strength) * 14 * random.NextDouble();
        var visit = _context.Now.AddHours(-((_context.Now - DateTime.UnixEpoch).TotalHours + random.NextDouble() * hoursBetween) % hoursBetween);
        return lastBlow > visit && lastBlow <= _context.Now ? lastBlow : visit;
    }

    public static EventUserDto ToUser(LocalNeighbour member) => new() { userId = member.Id, displayName = member.Name, avatar = member.Avatar };

    public static EventUserDto GetPlayer(LocalContext context)
    {
        var avatar = context.Save.player.profile.Avatar;
        return new() { userId = context.UserId, displayName = context.Save.player.name, avatar = avatar.AvatarId, avatarFrameId = avatar.FrameId };
    }

    public GuildSearchResultDto ToSearchResult() => new()
    {
        guildId = Id, guildTag = Tag, name = Name, description = Description, icon = Emblem, countryCode = Country, guildLevel = new(Level),
        numMembers = Count, guildSettings = ToSettings(),
    };

    private GuildSettingsDto ToSettings() => new() { guildJoinType = JoinType, minLevelCriteria = MinLevel, maxNumMembers = MaxMembers };

    public GuildStateDto ToState()
    {
        var blows = HuntMemory.Read(_context).GetLastBlows();
        var members = Members.ConvertAll(member => new GuildMemberDto
        {
            userId = member.Id, displayName = member.Name, avatarUnitId = member.Avatar, role = GetRole(member.Id).GetDtoString(), level = GetLevel(member),
            lastActivityOn = ToText(GetLastActivity(member, blows.GetValueOrDefault(member.Id))),
        });
        if (Memory != null)
        {
            var player = GetPlayer(_context);
            members.Add(new()
            {
                userId = player.userId, displayName = player.displayName, avatarUnitId = player.avatar, avatarFrameId = player.avatarFrameId, role = Memory.role.GetDtoString(), level = PlayerLevel,
                lastActivityOn = ToText(_context.Now),
            });
        }
        return new()
        {
            guildId = Id, name = Name, guildTag = Tag, description = Description, icon = Emblem, countryCode = Country, numNameChanges = Known?.nameChanges ?? 0, level = new(Level), xp = Xp,
            members = [.. members.OrderByDescending(member => GuildMemberRoleExtensions.Parse(member.role)).ThenByDescending(member => member.level)], guildSettings = ToSettings(),
            guildLevelUps = Memory?.levelUps, joinRequests = Memory?.applicants ?? [], guildStatus = GuildStatus.ACTIVE,
            extension = new() { giftingRequests = Memory == null ? [] : new GuildGifts(_context, this).ToRequests() },
        };

        static string ToText(DateTime time) => time.ToMillisSince1970Long().ToString(System.Globalization.CultureInfo.InvariantCulture);
    }

    /// <summary>The total power of all members.</summary>
    public int Power => Members.ConvertAll(GetLevel).Concat(Memory == null ? [] : [PlayerLevel]).Sum(level => _context.Config.player.powerLevelsConfig.ElementAtOrDefault(level - 1)?.power ?? 0);

    /// <summary>The additional data for the guild's features.</summary>
    public GuildExtensionsDto ToExtension() => new()
    {
        totalPlayerPower = Power, guildBossGameMode = Memory == null ? null : new GuildHunt(_context, this, HuntMemory.Read(_context)).ToState(),
        currentRank = GuildHunt.GetRank(_context, this), lastGuildWarRank = GetOwn(_context) is { } own ? new GuildWar(_context, own, WarMemory.Read(_context)).GetLatestRank(this) : -1,
        quests = Memory == null ? [] : new GuildQuests(_context, this).ToQuests(),
    };
}
