using KalnBattle;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>The wars of the player's guild. The places and the health of all units are in the player's own progress, so only other data is stored here. Times are in milliseconds since 1970.</summary>
internal sealed class WarMemory
{
    private const string Key = "war";

    public string guildId = "";
    /// <summary>The week, counted since <see cref="LiveEventRun.FirstDay"/>. Each week has one war.</summary>
    public int week = -1;
    /// <summary>The enemy, which stays the same until the end of the war, however the guilds grow.</summary>
    public string? opponent;
    /// <summary>Null for the hardest battlefield that the guild can choose.</summary>
    public int? battlefieldLevel;
    /// <summary>Whether the guild uses the hardest battlefield. If not, the leaders' last choice is kept.</summary>
    public bool picksHardest = true;
    /// <summary>Whether the guild skips this war. The next one has the battlefield that was chosen before.</summary>
    public bool isResting;
    /// <summary>The event that the player's game was told to load, and the one that was sent.</summary>
    public string toldEvent = "", sentEvent = "";
    public long sentAt;
    public int score, enemyScore, wipes, attacks;
    public long nextAttackAt;
    public bool hasFirstLineup, hasParticipated, isOver;
    public GuildWarEndOfWarRewardScoreBreakdownDto gained = new();
    public List<AGuildWarActivityLogEntryDto> log = [], previousLog = [];
    /// <summary>The player's place in the defence, which is used in the war.</summary>
    public string? zone;
    public int part;
    /// <summary>Whether the player keeps his zone in the next war.</summary>
    public bool isEnlistedAgain;
    /// <summary>The guild's front line in the leaders' order.</summary>
    public List<WarPlace> places = [];
    /// <summary>The last member who has taken a place, which the player's game may not know yet.</summary>
    public WarArrival? lastArrival;
    /// <summary>The zone that the leaders have marked as a target.</summary>
    public string? target;
    public List<List<string?>> lineups = [];
    public List<string?> machines = [];

    public int season;
    public long seasonScore;
    /// <summary>The differences between the real and the usual scores of this season's enemies.</summary>
    public Dictionary<string, long> unusual = [];
    public bool hasParticipatedInSeason;
    /// <summary>Whether the season's results are ready.</summary>
    public bool isSeasonOver;
    /// <summary>The last season, whose ranking doesn't change any more.</summary>
    public WarSeason? lastSeason;
    /// <summary>Whether the player has left the guild and hasn't returned to a war yet.</summary>
    public bool hasLeft;
    /// <summary>The unclaimed rewards.</summary>
    public List<GuildWarEndOfWarRewardDto> rewards = [];
    public List<GuildWarEndOfSeasonRewardDto> seasonRewards = [];

    /// <summary>Corrects the log after the clock was set back, because its entries would seem to be new until that time comes again. They get the present time.</summary>
    /// <param name="shown">The log that the player's game has.</param>
    /// <returns>Whether there were such entries.</returns>
    public bool EndBy(long now, List<AGuildWarActivityLogEntryDto>? shown)
    {
        var early = log.Concat(previousLog).Concat(shown ?? []).Where(entry => entry.createdOn > now).ToList();
        foreach (var entry in early) entry.createdOn = now;
        return early.Count > 0;
    }

    public static WarMemory Read(LocalContext context) => context.Lend<WarMemory>(Key) ?? new();
    public void Keep(LocalContext context) => context.Keep(Key, this);
}

/// <param name="unusual">The same as in <see cref="WarMemory"/>.</param>
internal sealed record WarSeason(int season, long score, Dictionary<string, long> unusual);

/// <summary>A zone with the members who hold its parts.</summary>
internal sealed record WarPlace(string zone, string? first, string? second);

/// <param name="number">The number of the event about the arrival.</param>
internal sealed record WarArrival(string? zone, int part, long number);

/// <summary>Guild wars between made-up guilds and the player's: three days to take places, and three days for battles.</summary>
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
        // Rewards belong to the player even after a change of the guild. They are kept, because the game may have ended before he got them.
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
        // The player's request has priority over members who would arrive at the same moment.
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
            // All other requests of developers are already handled in the player's progress.
            case "CHEAT_REVEAL_GUILD_WAR_ZONES": war.Reveal((int?)data["teamIndex"] ?? 1); break;
            case "COMPLETE_GUILD_WAR_LOCATION": answer = war.Complete(data); break;
        }
        memory.Keep(context);
        return answer;
    }

    public void Start(LocalContext context)
    {
        var memory = WarMemory.Read(context);
        // Unclaimed rewards are restored from the player's progress if they aren't stored here.
        if (memory.week < 0) (memory.rewards, memory.seasonRewards) = ([.. context.Save.guildWar.warRewards], [.. context.Save.guildWar.seasonRewards]);
        // The places are stored now, because the event of the preparation is removed at its end.
        else if (LocalGuild.GetOwn(context) is { } guild) new GuildWar(context, guild, memory).RememberPlaces();
        // Older versions haven't stored this.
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

    /// <summary>Returns the event that the player's game doesn't have yet. It is sent alone, because two armies would be too much for a stored answer.</summary>
    internal static LiveEventPlayerStateDto? GetEvent(LocalContext context)
    {
        if (context.Player == null || LocalGuild.GetOwn(context) is not { } guild) return null;
        var memory = WarMemory.Read(context);
        GuildWar war = new(context, guild, memory);
        war.GoOn();
        memory.Keep(context);
        // The attempts are limited, because a game that can't read the event would request it forever.
        if (war.GetEvent() is not { } phase || context.Now - memory.sentAt.ToDateTimeUtcFromUnixMs() is var passed && memory.sentEvent == phase.liveEventId.GetStringValue() && passed.Duration() < TimeSpan.FromMinutes(1))
            return null;
        (memory.sentEvent, memory.sentAt) = (phase.liveEventId.GetStringValue()!, context.Now.ToMillisSince1970Long());
        // The other events are requested next.
        context.Push(ChannelType.user, nameof(UserEventType.LiveEventsUpdated));
        context.CanAnswerAgain = true;
        return phase;
    }
}
