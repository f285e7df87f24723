using KalnBattle;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>The wars of the player's guild. Where everybody stands and how they are is in the player's own progress; here is only what nobody else remembers. Times are milliseconds since 1970.</summary>
internal sealed class WarMemory
{
    private const string Key = "war";

    public string guildId = "";
    /// <summary>Counted since <see cref="LiveEventRun.FirstDay"/>. Each has one war.</summary>
    public int week = -1;
    /// <summary>The guild that is fought in that week, however both grow until its end.</summary>
    public string? opponent;
    /// <summary>None for the hardest that the guild may choose.</summary>
    public int? battlefieldLevel;
    /// <summary>Leaders choose for one war only. Otherwise their choice holds until they make another.</summary>
    public bool picksHardest = true;
    /// <summary>The guild sits this war out. The next one finds the battlefield that was chosen before.</summary>
    public bool isResting;
    /// <summary>The event that the player's game was told to ask for.</summary>
    public string toldEvent = "", sentEvent = "";
    public long sentAt;
    public int score, enemyScore, wipes, attacks;
    public long nextAttackAt;
    public bool hasFirstLineup, hasParticipated, isOver;
    public GuildWarEndOfWarRewardScoreBreakdownDto gained = new();
    public List<AGuildWarActivityLogEntryDto> log = [], previousLog = [];
    /// <summary>What the player has chosen for the defence, so that the war finds it there.</summary>
    public string? zone;
    public int part;
    /// <summary>The player keeps the zone in the next war.</summary>
    public bool isEnlistedAgain;
    /// <summary>The own front line as leaders have arranged it.</summary>
    public List<WarPlace> places = [];
    /// <summary>The last who took a place. The player's game may not have heard of it yet.</summary>
    public WarArrival? lastArrival;
    /// <summary>The zone that leaders want to fall.</summary>
    public string? target;
    public List<List<string?>> lineups = [];
    public List<string?> machines = [];

    public int season;
    public long seasonScore;
    /// <summary>How much more or less than usual those have scored whom the guild fought in this season.</summary>
    public Dictionary<string, long> unusual = [];
    public bool hasParticipatedInSeason;
    /// <summary>Its results are out.</summary>
    public bool isSeasonOver;
    /// <summary>The one that has ended, whose ranking stays as it was.</summary>
    public WarSeason? lastSeason;
    /// <summary>The player has left the guild, and its war has not seen a return yet.</summary>
    public bool hasLeft;
    /// <summary>Not claimed by the player.</summary>
    public List<GuildWarEndOfWarRewardDto> rewards = [];
    public List<GuildWarEndOfSeasonRewardDto> seasonRewards = [];

    /// <summary>After the clock was set back, what was told would seem to have just happened until it comes there again. It keeps the time at which that is first seen.</summary>
    /// <param name="shown">What the player's game has of it.</param>
    /// <returns>Whether there was any.</returns>
    public bool EndBy(long now, List<AGuildWarActivityLogEntryDto>? shown)
    {
        var early = log.Concat(previousLog).Concat(shown ?? []).Where(entry => entry.createdOn > now).ToList();
        foreach (var entry in early) entry.createdOn = now;
        return early.Count > 0;
    }

    public static WarMemory Read(LocalContext context) => context.Lend<WarMemory>(Key) ?? new();
    public void Keep(LocalContext context) => context.Keep(Key, this);
}

/// <param name="unusual">As in <see cref="WarMemory"/>.</param>
internal sealed record WarSeason(int season, long score, Dictionary<string, long> unusual);

/// <summary>A zone, and who holds its parts.</summary>
internal sealed record WarPlace(string zone, string? first, string? second);

/// <param name="number">That of the event that tells it.</param>
internal sealed record WarArrival(string? zone, int part, long number);

/// <summary>Guild wars without a server: three days to take one's places, three days to fight, against another guild that does the same.</summary>
public sealed class LocalGuildWar : ILocalFeature
{
    private const string Occupied = "GUILD_WAR_PREP_PART_OCCUPIED";

    public IReadOnlyList<string> Events =>
    [
        "GET_GUILD_WAR_STATUS", "GET_GUILD_WAR_ACTIVITY_LOGS", "FETCH_GUILD_WAR_PREPARATION_DATA", "FETCH_GUILD_WAR_BATTLEFIELD_LEVEL_GUILD_DISTRIBUTION", "GET_GUILD_WAR_LEADERBOARD", "PICK_GUILD_WAR_BATTLEFIELD_LEVEL",
        "SET_GUILD_WAR_AUTO_PICK_BATTLEFIELD_LEVEL", "SET_GUILD_WAR_AUTO_OPT_IN", "SET_GUILD_WAR_DEFENSIVE_LINEUPS", "MOVE_GUILD_WAR_MEMBER", "OCCUPY_GUILD_WAR_ZONE_PART", "LEAVE_GUILD_WAR_ZONE_PART",
        "MARK_GUILD_WAR_TARGET", "REMOVE_GUILD_WAR_TARGET", "LOAD_GUILD_WAR_LOCATION", "ABANDON_GUILD_WAR_LOCATION", "COMPLETE_GUILD_WAR_LOCATION",
        "CLAIM_GUILD_WAR_END_OF_WAR_REWARD", "CLAIM_GUILD_WAR_END_OF_SEASON_REWARD",
        "CHEAT_UNEXHAUST_GUILD_WAR_UNITS", "CHEAT_SET_GUILD_WAR_ATTEMPTS", "CHEAT_DEFEAT_GUILD_WAR_LINEUPS", "CHEAT_REVEAL_GUILD_WAR_ZONES",
    ];

    public object? Answer(string type, JObject data, LocalContext context)
    {
        var memory = WarMemory.Read(context);
        var (season, phase) = ((int?)data["season"], (int?)data["phase"]);
        // What was won stays the player's, whatever guild it was. The game may have ended before the player had it.
        if (type == "CLAIM_GUILD_WAR_END_OF_WAR_REWARD")
        {
            if (!(context.IsFromEarlierStart && context.Save.guildWar.GetClaimableEndOfWarReward(season ?? 0, phase ?? 0) != null)) memory.rewards.RemoveAll(reward => reward.season == season && reward.phase == phase);
            memory.Keep(context);
            return null;
        }
        if (type == "CLAIM_GUILD_WAR_END_OF_SEASON_REWARD")
        {
            if (!(context.IsFromEarlierStart && context.Save.guildWar.GetClaimableEndOfSeasonReward(season ?? 0) != null)) memory.seasonRewards.RemoveAll(reward => reward.season == season);
            memory.Keep(context);
            return null;
        }
        if (LocalGuild.GetOwn(context) is not { } guild) throw new LocalRefusal(LocalGuilds.NotMember);
        if (context.Player == null) throw new LocalRefusal("not_available");
        GuildWar war = new(context, guild, memory);
        // Whoever asks for a place goes before those who would come in the same moment.
        war.GoOn(doOthersPrepare: type != "OCCUPY_GUILD_WAR_ZONE_PART");
        object? answer = null;
        switch (type)
        {
            case "GET_GUILD_WAR_STATUS": answer = new GetGuildWarStatusResponseDto { guildWarStatus = war.GetStatus() }; break;
            case "GET_GUILD_WAR_ACTIVITY_LOGS": answer = war.GetLogs((bool?)data["previousWar"] == true); break;
            case "FETCH_GUILD_WAR_PREPARATION_DATA": answer = war.GetPreparation(); break;
            case "FETCH_GUILD_WAR_BATTLEFIELD_LEVEL_GUILD_DISTRIBUTION": answer = war.GetDistribution(); break;
            case "GET_GUILD_WAR_LEADERBOARD": answer = new GetGuildWarLeaderboardResponseDataDto { leaderboard = war.GetLeaderboard(season ?? memory.season) }; break;
            case "PICK_GUILD_WAR_BATTLEFIELD_LEVEL": war.PickLevel((int?)data["battlefieldLevel"] ?? 1); break;
            case "SET_GUILD_WAR_AUTO_PICK_BATTLEFIELD_LEVEL":
                war.CheckIsLeading();
                memory.picksHardest = (bool?)data["autoPickBattlefieldLevel"] == true;
                break;
            case "SET_GUILD_WAR_AUTO_OPT_IN": memory.isEnlistedAgain = (bool?)data["autoOptIn"] == true; break;
            case "SET_GUILD_WAR_DEFENSIVE_LINEUPS":
                memory.lineups = data["lineups"]?.ToObject<List<List<string?>>>() ?? [];
                memory.machines = data["machineOfWarLineups"]?.ToObject<List<string?>>() ?? [];
                break;
            case "MOVE_GUILD_WAR_MEMBER": war.Move((string?)data["zoneId1"], (int?)data["partIndex1"] ?? 0, (string?)data["zoneId2"], (int?)data["partIndex2"] ?? 0); break;
            case "OCCUPY_GUILD_WAR_ZONE_PART":
                if (war.IsOccupied((string?)data["zoneId"], (int?)data["partIndex"] ?? 0)) throw new LocalRefusal(Occupied);
                war.Enlist((string?)data["zoneId"], (int?)data["partIndex"] ?? 0);
                break;
            case "LEAVE_GUILD_WAR_ZONE_PART": war.Leave(); break;
            case "MARK_GUILD_WAR_TARGET": war.Mark((string?)data["zoneId"]); break;
            case "REMOVE_GUILD_WAR_TARGET": war.Mark(null); break;
            case "LOAD_GUILD_WAR_LOCATION":
                war.Load();
                break;
            case "ABANDON_GUILD_WAR_LOCATION": war.Abandon((string?)data["zoneId"]); break;
            // All else that developers ask for is in the player's progress already.
            case "CHEAT_REVEAL_GUILD_WAR_ZONES": war.Reveal((int?)data["teamIndex"] ?? 1); break;
            case "COMPLETE_GUILD_WAR_LOCATION": answer = war.Complete(data); break;
        }
        memory.Keep(context);
        return answer;
    }

    public void Start(LocalContext context)
    {
        var memory = WarMemory.Read(context);
        // What the player had not claimed yet is still there, even if it is not known here any more.
        if (memory.week < 0) (memory.rewards, memory.seasonRewards) = ([.. context.Save.guildWar.warRewards], [.. context.Save.guildWar.seasonRewards]);
        // The event of the preparation goes as soon as it is over.
        else if (LocalGuild.GetOwn(context) is { } guild) new GuildWar(context, guild, memory).RememberPlaces();
        // Games did not always note it.
        else if (GuildMemory.Read(context) != null) memory.hasLeft = true;
        memory.Keep(context);
    }

    public void AddTo(HeroPlayerStateDto state, LocalContext context)
    {
        var memory = WarMemory.Read(context);
        state.progress ??= new();
        state.progress.guildWarState = GuildWar.GetSchedule(context, memory);
    }

    public void CatchUp(LocalContext context)
    {
        if (context.Player == null || LocalGuild.GetOwn(context) is not { } guild) return;
        var memory = WarMemory.Read(context);
        if (new GuildWar(context, guild, memory).GoOn()) memory.Keep(context);
    }

    /// <summary>The one that the player's game does not have yet. It comes alone, since two armies are too much to remember what was answered.</summary>
    internal static LiveEventPlayerStateDto? GetEvent(LocalContext context)
    {
        if (context.Player == null || LocalGuild.GetOwn(context) is not { } guild) return null;
        var memory = WarMemory.Read(context);
        GuildWar war = new(context, guild, memory);
        war.GoOn();
        memory.Keep(context);
        // Whoever cannot take it must not ask for ever.
        if (war.GetEvent() is not { } phase || context.Now - memory.sentAt.ToDateTimeUtcFromUnixMs() is var passed && memory.sentEvent == phase.liveEventId.GetStringValue() && passed.Duration() < TimeSpan.FromMinutes(1))
            return null;
        (memory.sentEvent, memory.sentAt) = (phase.liveEventId.GetStringValue()!, context.Now.ToMillisSince1970Long());
        // The others are asked for next.
        context.Push(ChannelType.user, nameof(UserEventType.LiveEventsUpdated));
        context.CanAnswerAgain = true;
        return phase;
    }
}
