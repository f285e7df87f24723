using KalnBattle;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>The result of a season.</summary>
internal sealed record PastHunt(int Season, double Sets, long Damage);

/// <summary>The progress of the player's guild with its bosses. Times are in milliseconds since 1970.</summary>
internal sealed class HuntMemory
{
    private const string Key = "boss";

    public string guildId = "";
    public int season, tier, set, loop;
    /// <summary>The encounters, beginning with the boss.</summary>
    public List<GuildBossEncounterDto> encounters = [];
    /// <summary>The number of attacks of other members.</summary>
    public int attacks;
    public long nextAttackAt;
    /// <summary>The player's last attack in any season.</summary>
    public long lastDeedAt;
    public long totalDamage;
    /// <summary>Null if the player was in another guild.</summary>
    public PastHunt? lastSeason;
    /// <summary>The defeated sets of this season, with the members who have defeated them.</summary>
    public List<CurrentGuildBossSetDto> fallen = [];
    /// <summary>The unclaimed rewards, from any guild.</summary>
    public Dictionary<string, GuildBossRewardPlayerStateDto> rewards = [];
    public List<GuildSeasonRewardPlayerStateDto> seasonRewards = [];

    /// <summary>
    /// Moves all attacks back after the clock was set back, because they would seem to be new until that time comes again. The last one gets the present time, and the others keep their distances to it.
    /// </summary>
    /// <returns>Whether there were such attacks.</returns>
    public bool EndBy(long now)
    {
        var blows = fallen.SelectMany(it => it.encounters ?? []).Concat(encounters).SelectMany(it => it.battleContributions ?? []).ToList();
        var ahead = blows.Select(GetTime).DefaultIfEmpty().Max() - now;
        if (ahead <= 0) return false;
        foreach (var blow in blows) blow.completedOn = (GetTime(blow) - ahead).ToString(System.Globalization.CultureInfo.InvariantCulture);
        return true;
    }

    /// <summary>The last attack of each member, as far as it is stored.</summary>
    public Dictionary<string, DateTime> GetLastBlows() => fallen.SelectMany(it => it.encounters ?? []).Concat(encounters).SelectMany(it => it.battleContributions ?? []).GroupBy(it => it.userId ?? "")
        .ToDictionary(blows => blows.Key, blows => blows.Max(GetTime).ToDateTimeUtcFromUnixMs());
    private static long GetTime(GuildBossBattleContributionDto blow) => long.TryParse(blow.completedOn, out var at) ? at : 0;

    public static bool IsKnown(LocalContext context) => context.Lend<HuntMemory>(Key) != null;
    public static HuntMemory Read(LocalContext context) => context.Lend<HuntMemory>(Key) ?? new();
    public void Keep(LocalContext context) => context.Keep(Key, this);
}

/// <summary>The bosses of a guild. Other members attack all day long, and the player's attacks add to theirs.</summary>
public sealed class LocalGuildBoss : ILocalFeature
{
    /// <summary>The factors by which a boss and its guards have more health than in a single battle.</summary>
    private const int Toughness = 25, GuardToughness = 6;

    /// <summary>The health of a unit that the whole guild has to defeat.</summary>
    public static int GetHealth(GameConfigDto config, GuildBossEncounterConfigDto encounter)
    {
        var own = config.units.npc.GetValueOrDefault(UnitNamingConventions.GetUnitIdWithoutLevel(encounter.unitId))?.stats.ElementAtOrDefault((int)UnitNamingConventions.GetLevelFromUnitId(encounter.unitId
            ?? "") - 1)?.Health ?? 0;
        return Math.Max(1, own * (encounter.guildBossEncounterType == GuildBossEncounterType.Boss ? Toughness : GuardToughness));
    }

    public IReadOnlyList<string> Events =>
        ["COMPLETE_GUILD_BOSS_LOCATION", "GUILD_BOSS_BOMB_USAGE", "GET_GUILD_BOSS_CONTRIBUTIONS", "GET_GUILD_SEASON_LEADERBOARD", "CLAIM_GUILD_BOSS_REWARD", "CLAIM_GUILD_SEASON_END_REWARD"];

    public object? Answer(string type, JObject data, LocalContext context)
    {
        var memory = HuntMemory.Read(context);
        var waiting = context.Save.guildBoss.guildProgressionPlayerState;
        switch (type)
        {
            case "CLAIM_GUILD_SEASON_END_REWARD":
                // The game may have ended before the player got the reward.
                if (memory.seasonRewards.Count > 0 && !(context.IsFromEarlierStart && waiting?.guildSeasonRewards?.Exists(reward => reward.season == memory.seasonRewards[0].season) == true))
                    memory.seasonRewards.RemoveAt(0);
                memory.Keep(context);
                return null;
            case "CLAIM_GUILD_BOSS_REWARD":
                var claimed = (string?)data["setId"] ?? "";
                if (!(context.IsFromEarlierStart && waiting?.guildRewards?.ContainsKey(new(claimed)) == true)) memory.rewards.Remove(claimed);
                memory.Keep(context);
                return LocalGuild.GetOwn(context) == null ? null : LocalGuilds.GetState(context);
        }
        if (LocalGuild.GetOwn(context) is not { } guild) throw new LocalRefusal(LocalGuilds.NotMember);
        GuildHunt hunt = new(context, guild, memory);
        hunt.GoOn();
        object? answer = null;
        switch (type)
        {
            case "COMPLETE_GUILD_BOSS_LOCATION": hunt.Strike((string?)data["setId"], (int?)data["encounterId"] ?? 0, (int?)data["damageDealt"] ?? 0, GuildBossDamageType.Battle); break;
            case "GUILD_BOSS_BOMB_USAGE": hunt.Strike((string?)data["setId"], (int?)data["encounterIndex"] ?? 0, (int?)data["damageDealt"] ?? 0, GuildBossDamageType.Bomb); break;
            case "GET_GUILD_BOSS_CONTRIBUTIONS": answer = new GetGuildBossContributionsResponseDto { sets = hunt.GetFallen((int?)data["tierIndex"] ?? 0, (int?)data["setIndex"] ?? 0) }; break;
            default: answer = hunt.GetLeaderboard(); break;
        }
        memory.Keep(context);
        // The guild gets experience for a defeated boss.
        guild.Memory!.Keep(context);
        return type == "GUILD_BOSS_BOMB_USAGE" ? LocalGuilds.GetState(context, heardUntil: context.GetLastNumber(ChannelType.guild)) : answer;
    }

    /// <summary>Adds only the rewards, because the player's game knows the tokens best.</summary>
    public void AddTo(HeroPlayerStateDto state, LocalContext context)
    {
        var memory = HuntMemory.Read(context);
        state.progress ??= new();
        state.progress.guildState = new() { guildBoss = new() { guildRewards = memory.rewards.ToDictionary(reward => new GuildBossSetId(reward.Key), reward => reward.Value), guildSeasonRewards = memory.seasonRewards } };
    }

    public void Start(LocalContext context)
    {
        // Unclaimed rewards are restored from the player's progress if they aren't stored here.
        if (HuntMemory.IsKnown(context)) return;
        HuntMemory memory = new();
        foreach (var (id, reward) in context.Save.guildBoss.GetBossResults() ?? []) memory.rewards[id.GetStringValue() ?? ""] = reward;
        memory.seasonRewards.AddRange(context.Save.guildBoss.GetSeasonResults() ?? []);
        memory.Keep(context);
    }
}

/// <summary>The season of a guild.</summary>
internal sealed class GuildHunt(LocalContext context, LocalGuild guild, HuntMemory memory)
{
    /// <summary>The event about an attack.</summary>
    public const string ToldEvent = "KalnGuildBossEncounterCompleted";

    /// <summary>The share of a boss's health that a full guild takes in an hour.</summary>
    private const double ShareOfHour = 0.02;
    private const int FullGuild = 20, MostToldAlone = 3;
    private const long MinutesOfBattle = 4;

    private GuildBossConfigDto Config => context.Content.Global.guildBoss;
    private long Now => context.Now.ToMillisSince1970Long();

    // A season lasts a week, as in the arena.

    private static DateTime GetStart(int season) => LiveEventRun.FirstDay.AddDays(7 * (season - 1));
    private static DateTime GetEnd(int season) => GetStart(season + 1).AddHours(-2);

    /// <summary>The time at which the results are ready and the next season is announced.</summary>
    private static DateTime GetToggle(int season) => GetEnd(season).AddHours(1);
    private int ThisSeason => (int)Math.Floor((context.Now - GetToggle(0)).TotalDays / 7) + 1;

    /// <summary>The season of the table, which is the previous one until the next season begins.</summary>
    private int GetRanked(int season) => context.Now < GetStart(season) ? season - 1 : season;

    /// <summary>Returns the configuration of a season. They are used in turn, and a wrong clock can show a time before the first one.</summary>
    private GuildBossSeasonDataConfigDTO? GetSeason(int season) => Config.guildBossSeasonDataConfigsGDTO is { Count: > 0 } all ? all.Values.ElementAt((season % all.Count + all.Count) % all.Count) : null;
    private GuildBossSetConfigDto? SetConfig => GetSeason(memory.season)?.tiers?.ElementAtOrDefault(memory.tier)?.sets?.ElementAtOrDefault(memory.set);
    private string SetId => $"{SeasonId}{memory.tier}-{memory.set}-{memory.loop}-{guild.Id}";

    /// <summary>The beginning of the IDs for all sets of the season.</summary>
    private string SeasonId => $"{memory.season}-";

    /// <returns>Whether anything has happened.</returns>
    public bool GoOn()
    {
        if (GetSeason(ThisSeason) == null) return false;
        var hasChanged = context.IsClockBelievable && memory.EndBy(Now);
        if (memory.guildId != guild.Id || context.IsAhead(GetStart(memory.season)))
        {
            (memory.lastSeason, memory.lastDeedAt) = (null, 0);
            hasChanged |= Begin(ThisSeason, guild.Memory!.foundedAt ?? 0);
        }
        if (memory.season < ThisSeason)
        {
            LetOthersStrike(GetEnd(memory.season));
            EndSeason();
            // The results of seasons that the player hasn't seen are not stored.
            hasChanged |= Begin(ThisSeason, 0);
            context.Push(ChannelType.guild, GuildGifts.ChangedEvent);
        }
        context.Wake(GetToggle(memory.season));
        var end = GetEnd(memory.season);
        return LetOthersStrike(context.Now < end ? context.Now : end) | hasChanged;
    }

    private bool Begin(int season, long notBefore)
    {
        (memory.guildId, memory.season, memory.tier, memory.set, memory.loop, memory.attacks, memory.totalDamage) = (guild.Id, season, 0, 0, 0, 0, 0);
        memory.fallen = [];
        memory.nextAttackAt = Math.Max(GetStart(season).ToMillisSince1970Long(), notBefore) + 1;
        BeginSet();
        return true;
    }

    private void BeginSet() => memory.encounters = SetConfig?.encounters?.ConvertAll(encounter =>
    {
        var health = LocalGuildBoss.GetHealth(context.Config, encounter);
        return new GuildBossEncounterDto
        {
            type = encounter.guildBossEncounterType, encounterId = encounter.encounterIndex.GetIntValue(), levelId = encounter.unitId, enemyHp = health, enemyHpLeft = health,
            enemyLevel = (int)UnitNamingConventions.GetLevelFromUnitId(encounter.unitId ?? ""), battleContributions = [],
        };
    }) ?? [];

    // Attacks

    private bool LetOthersStrike(DateTime until)
    {
        List<(GuildBossEventDto Told, long At)> told = [];
        var (end, set) = (until.ToMillisSince1970Long(), SetId);
        while (memory.nextAttackAt <= end && memory.encounters.Count > 0)
        {
            var (at, attack) = (memory.nextAttackAt, GetNextAttack());
            memory.attacks++;
            memory.nextAttackAt = at + (long)TimeSpan.FromMinutes(60 * (0.4 + attack.Pause * 1.2) * FullGuild / Math.Max(1, guild.Members.Count)).TotalMilliseconds;
            if (attack.Who is not { } member) continue;
            var encounter = memory.encounters[attack.Encounter];
            var damage = Hit(encounter, member.Id, (int)(memory.encounters[0].enemyHp * ShareOfHour * (0.5 + attack.Strength)), GuildBossDamageType.Battle, at);
            if (SetId == set) told.Add((new() { sourceUserId = member.Id, sourceAvatarData = AvatarData.CreateOrDefault(member.Avatar, null), setId = new(set), encounterId = new(encounter.encounterId),
                currentHp = encounter.enemyHpLeft, damageDealt = damage, guildLevel = new(guild.Level) }, at));
        }
        if (told.Count == 0 && SetId == set) return false;
        // Many attacks are reported as a new total. If events may be sent again, single ones would count twice.
        if (SetId != set || told.Count > MostToldAlone || new GuildGifts(context, guild).GetLastKnownEvent() != context.GetLastNumber(ChannelType.guild)) context.Push(ChannelType.guild, GuildGifts.ChangedEvent);
        else foreach (var (news, at) in told) context.Push(ChannelType.guild, new EventDto { type = ToldEvent, timestamp = at }, news);
        return true;
    }

    /// <summary>Returns the next attack. It depends only on the previous ones, so that the attacker can be shown in advance.</summary>
    private (LocalNeighbour? Who, int Encounter, double Strength, double Pause) GetNextAttack()
    {
        var random = LocalContext.GetRandom($"{context.Seed}/{SetId}/{memory.attacks}");
        var (who, guard, strength, pause) = (random.NextDouble(), random.NextDouble(), random.NextDouble(), random.NextDouble());
        // The guards should be attacked first, but not all members do that.
        var guards = memory.encounters.FindAll(encounter => encounter.type == GuildBossEncounterType.Crystal && encounter.enemyHpLeft > 0);
        var encounter = guards.Count > 0 && guard < 0.6 ? memory.encounters.IndexOf(guards[(int)(guard / 0.6 * guards.Count)]) : 0;
        return (guild.Members.ElementAtOrDefault((int)(who * guild.Members.Count)), encounter, strength, pause);
    }

    /// <summary>
    /// Adds an attack of the player. One that comes too late for the boss counts only as an activity. After the season's results are ready, it changes neither these nor the next season.
    /// </summary>
    public void Strike(string? setId, int encounter, int damage, GuildBossDamageType type)
    {
        if (setId?.StartsWith(SeasonId, StringComparison.Ordinal) == false) return;
        memory.lastDeedAt = Now;
        if (setId == SetId && memory.encounters.ElementAtOrDefault(encounter) is { } target) Hit(target, context.UserId, damage, type, Now);
    }

    /// <returns>The damage.</returns>
    private int Hit(GuildBossEncounterDto encounter, string who, int damage, GuildBossDamageType type, long at)
    {
        var taken = Math.Clamp(damage, 0, encounter.enemyHpLeft);
        encounter.enemyHpLeft -= taken;
        memory.totalDamage += taken;
        encounter.battleContributions!.Add(new() { userId = who, damageDealt = taken, damageType = type, completedOn = ToText(at) });
        if (encounter.enemyHpLeft > 0 || taken == 0) return taken;

        // The chat reads the last hit in two different forms, so both are sent.
        JObject news = JObject.FromObject(new GuildBossEventDto { sourceUserId = who, setId = new(SetId), encounterId = new(encounter.encounterId), damageDealt = taken, damageType = type,
            guildBossEncounterType = encounter.type, guildLevel = new(guild.Level) }, ServerJson.Serializer);
        news.Merge(JObject.FromObject(new BossEncounterKilledGuildEventDto
        {
            setIndex = new(memory.set), tierIndex = new(memory.tier), seasonConfigId = GetSeason(memory.season)!.guildBossSeasonConfigId, encounterId = new(encounter.encounterId), guildBossEncounterType = encounter.type,
            unitBossId = UnitNamingConventions.GetUnitIdWithoutLevel(encounter.levelId),
        }, ServerJson.Serializer));
        var source = who == context.UserId ? LocalGuild.GetPlayer(context) : guild.Members.Find(member => member.Id == who) is { } member ? LocalGuild.ToUser(member) : null;
        context.Push(ChannelType.guildchat, new EventDto { type = "KalnGuildBossEncounterKilled", sourceUser = source, timestamp = at }, news);
        if (encounter.type == GuildBossEncounterType.Boss) EndSet(at);
        return taken;
    }

    // Ends of sets and seasons

    private bool WasActive(long at) => memory.lastDeedAt > 0 && memory.lastDeedAt + (Config.misc?.guildBossContributionThreshold ?? 0) * 1000 > at;

    private T Fill<T>(T reward, ChestId chest) where T : GuildRewardPlayerStateDto
    {
        (reward.guildBossRewardId, reward.guildId, reward.guildLevel, reward.season) = (chest, guild.Id, new(guild.Level), memory.season);
        reward.heroLevel = (int)context.Save.player.GetRealPowerLevel();
        return reward;
    }

    /// <summary>Ends a set. Members who have been active recently get a share.</summary>
    private void EndSet(long at)
    {
        var (id, config) = (SetId, SetConfig!);
        if (WasActive(at))
        {
            memory.rewards[id] = Fill(new GuildBossRewardPlayerStateDto
            {
                tierIndex = new(memory.tier), setIndex = new(memory.set), setId = new(id), setCount = GetSeason(memory.season)!.tiers![memory.tier].sets!.Count, unitBossId = config.encounters![0].unitId,
                guildXp = memory.loop == 0 ? config.guildXp : 0, bannerId = guild.Emblem,
                damageDealt = memory.encounters.Sum(encounter => encounter.battleContributions!.Where(deed => deed.userId == context.UserId).Sum(deed => deed.damageDealt)),
            }, config.chestId);
            context.Push(ChannelType.user, nameof(UserEventType.NewGuildBossRewardAvailable));
        }
        if (memory.loop == 0) guild.Grow(config.guildXp, at);
        // If a set is repeated, its earlier result isn't needed any more.
        memory.fallen.RemoveAll(it => Is(it, memory.tier, memory.set));
        memory.fallen.Add(ToSet());
        var tiers = GetSeason(memory.season)!.tiers!;
        // After the very last set, those of its tier are repeated.
        if (++memory.set >= tiers[memory.tier].sets!.Count)
        {
            memory.set = 0;
            if (memory.tier + 1 < tiers.Count) memory.tier++;
            else memory.loop++;
        }
        BeginSet();
        context.Push(ChannelType.user, nameof(UserEventType.KalnGuildBossNewSetAvailable));
    }

    private void EndSeason()
    {
        var (position, config) = (GetRanks(memory.season).FindIndex(rank => rank.Guild.Id == guild.Id), GetSeason(memory.season));
        memory.lastSeason = new(memory.season, CountSets(), memory.totalDamage);
        if (memory.lastDeedAt < GetStart(memory.season).ToMillisSince1970Long() || config?.seasonEndRewards?.FindLast(reward => reward.position <= position) is not { } reward) return;
        memory.seasonRewards.Add(Fill(new GuildSeasonRewardPlayerStateDto { finalTierIndex = new(memory.tier), finalSetIndex = new(memory.set), finalPosition = position, bannerId = guild.Emblem }, reward.chestId));
        context.Push(ChannelType.user, nameof(UserEventType.NewGuildBossSeasonRewardAvailable));
    }

    // Messages to the player's game

    private CurrentGuildBossSetDto ToSet()
    {
        var bomb = guild.GetImprovement(GuildImprovementType.bombDamage);
        return new()
        {
            tier = new(memory.tier), set = new(memory.set), setId = new(SetId), loopIndex = memory.loop, minBombDamage = bomb?.guildImprovementValue1 ?? 0,
            maxBombDamage = bomb?.guildImprovementValue2 ?? bomb?.guildImprovementValue1 ?? 0,
            encounters = memory.encounters,
        };
    }

    public GuildBossGameModeDto? ToState()
    {
        if (SetConfig == null) return null;
        var set = ToSet();
        // Shows the member who is about to attack.
        if (GetNextAttack() is { Who: { } member } next && memory.nextAttackAt - (long)TimeSpan.FromMinutes(MinutesOfBattle).TotalMilliseconds is var begun && begun <= Now && memory.nextAttackAt > Now)
        {
            set.encounters = [.. memory.encounters];
            var target = JObject.FromObject(set.encounters[next.Encounter], ServerJson.Serializer).ToObject<GuildBossEncounterDto>(ServerJson.Serializer)!;
            target.battleContributions!.Add(new() { userId = member.Id, startedOn = ToText(begun) });
            set.encounters[next.Encounter] = target;
        }
        return new() { season = GetTimes(memory.season), seasonResults = [], tiers = [], currentSet = set, lastGuildBossActivityOn = memory.lastDeedAt };
    }

    private GuildSeasonDto GetTimes(int season) => new()
    {
        season = season, seasonConfigId = GetSeason(season)!.guildBossSeasonConfigId, seasonStartedOn = GetStart(season).ToMillisecondTimestamp<Server>(), seasonEndsOn = GetEnd(season).ToMillisecondTimestamp<Server>(),
        seasonTogglesOn = GetToggle(season).ToMillisecondTimestamp<Server>(), nextSeasonStartsOn = GetStart(season + 1).ToMillisecondTimestamp<Server>(),
    };

    public List<CurrentGuildBossSetDto> GetFallen(int tier, int set) => memory.fallen.FindAll(it => Is(it, tier, set));
    private static bool Is(CurrentGuildBossSetDto fallen, int tier, int set) => fallen.tier.GetIntValue() == tier && fallen.set.GetIntValue() == set;

    // The table

    private sealed record Rank(LocalGuild Guild, double Sets, long Damage);

    /// <summary>Returns the ranking. The damage of other guilds depends on their level.</summary>
    private List<Rank> GetRanks(int season)
    {
        // The values don't change after the end of the season.
        var days = Math.Clamp((context.Now - GetStart(season)).TotalDays, 0, (GetEnd(season) - GetStart(season)).TotalDays);
        return [.. LocalGuild.GetAll(context).Select(other =>
        {
            if (other.Id == guild.Id && season == memory.season) return new Rank(other, CountSets(), memory.totalDamage);
            if (other.Id == guild.Id && memory.lastSeason is { } last && season == last.Season) return new Rank(other, last.Sets, last.Damage);
            var pace = 0.35 + other.Level * 0.07 + LocalContext.GetRandom($"{context.Seed}/{other.Id}/{season}").NextDouble() * 0.25;
            return new Rank(other, pace * days, (long)(pace * days * (1 + pace * days / 8) * 40_000));
        }).OrderByDescending(rank => rank.Sets).ThenBy(rank => rank.Guild.Id, StringComparer.Ordinal)];
    }

    /// <returns>The place in this season; below 0 without one.</returns>
    public static int GetRank(LocalContext context, LocalGuild of)
    {
        var own = LocalGuild.GetOwn(context);
        GuildHunt hunt = new(context, own ?? of, own == null ? new() : HuntMemory.Read(context));
        return hunt.GetSeason(hunt.ThisSeason) == null ? -1 : hunt.GetRanks(hunt.GetRanked(hunt.ThisSeason)).FindIndex(rank => rank.Guild.Id == of.Id);
    }

    /// <summary>The number of sets, including the share of the present one.</summary>
    private double CountSets()
    {
        var (tiers, boss) = (GetSeason(memory.season)!.tiers!, memory.encounters.FirstOrDefault());
        return tiers.Take(memory.tier).Sum(tier => tier.sets!.Count) + memory.set + memory.loop * tiers[^1].sets!.Count + (boss == null ? 0 : 1 - (double)boss.enemyHpLeft / boss.enemyHp);
    }

    public GetGuildSeasonLeaderboardResponseDto GetLeaderboard()
    {
        var season = GetRanked(memory.season);
        var times = GetTimes(season);
        var ranks = ToEntries(season);
        return new()
        {
            leaderboard = new()
            {
                season = season, seasonStart = Text(times.seasonStartedOn), seasonEnd = Text(times.seasonEndsOn), guildPosition = ranks.FindIndex(entry => entry.guildDetails!.guildId == guild.Id), top = ranks,
                local = ranks,
                previousWinners = [[.. ToEntries(season - 1).Take(3)]],
            },
            seasonRewards = GetSeason(season)!.seasonEndRewards?.ConvertAll(reward => new GuildBossSeasonRewardConfigDto { position = reward.position, chestId = reward.chestId }),
            previousSeasonConfigId = GetSeason(season - 1)!.guildBossSeasonConfigId,
            season = new()
            {
                season = season, seasonConfigId = times.seasonConfigId, seasonStartedOn = Text(times.seasonStartedOn), seasonEndsOn = Text(times.seasonEndsOn), seasonTogglesOn = Text(times.seasonTogglesOn),
                nextSeasonStartsOn = Text(times.nextSeasonStartsOn),
            },
        };

        static string Text(Timestamp<Milliseconds, Server> time) => ToText(time.ToLong());
    }

    private List<GuildLeaderboardEntryDto> ToEntries(int season) => [.. GetRanks(season).Select((rank, position) =>
    {
        var tiers = GetSeason(season)!.tiers!;
        var (tier, set) = (0, (int)rank.Sets);
        while (tier + 1 < tiers.Count && set >= tiers[tier].sets!.Count) set -= tiers[tier++].sets!.Count;
        return new GuildLeaderboardEntryDto
        {
            guildDetails = rank.Guild.ToSearchResult(), country = rank.Guild.Country, position = position, totalDamage = rank.Damage, tierReached = new(tier), setReached = new(set % tiers[tier].sets!.Count),
            loopIndex = set / tiers[tier].sets!.Count,
            bossDamageDealtOnLastSet = (int)(rank.Sets % 1 * 30_000),
        };
    })];

    private static string ToText(long time) => time.ToString(System.Globalization.CultureInfo.InvariantCulture);
}
