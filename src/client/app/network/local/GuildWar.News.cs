/*
 * Keeps the log of a guild's war and turns it, the ranking and the members' results into answers
 * for the player's game. Log signs an entry and puts it at the front of memory.log, which the code
 * for the fighting fills too; readers go through Told and GetLog, which hide battles before the
 * war and mix in arrivals worked out from the places. Ranks come from GetRanks, once CountWars has
 * told how many wars of the season are over. Attack counts and the status combine the saved state
 * of the war with this log.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

// The information about a war: its log, the ranking, and the members' results
internal sealed partial class GuildWar
{
    /// <summary>
    /// The log keeps 40 entries, the event sent to the game carries the latest 5, and the
    /// leaderboard lists the best 20 guilds.
    /// </summary>
    private const int MostLogged = 40, LatestLogged = 5, MostRanked = 20;

    /// <summary>The log, beginning with the latest entry. Arrivals of other members aren't stored, so these entries are created from their places.</summary>
    private IEnumerable<AGuildWarActivityLogEntryDto> GetLog(GuildWarTeamDto? own)
    {
        // An arrival is shown when its time has passed and the member holds a part in the given
        // team. Without a team or a part the result is null, and OfType drops it below. GetArrival
        // repeats its answer, so the entry has the same time at each request.
        var arrivals = guild.Members.Index().Where(member => GetArrival(member.Index) <= context.Now).Select(member =>
            own?.defendingFrontline.GetAllWarZones().FirstOrDefault(zone => zone.GetParts().Any(part => part.occupiedByUserId == member.Item.Id)) is { } zone
                ? Sign(new PlayerClaimedZoneGuildWarActivityLogEntryDto { zone = Describe(zone) }, member.Item.Id, isOurs: true, GetArrival(member.Index)) : null);
        // The arrivals are appended in the order of the members, so the joined list has to be
        // sorted by time.
        return Told.Concat(arrivals.OfType<AGuildWarActivityLogEntryDto>()).OrderByDescending(entry => entry.createdOn);
    }

    /// <summary>The stored entries. Before the war there are no battles in them.</summary>
    private IEnumerable<AGuildWarActivityLogEntryDto> Told => IsPrepared
        ? memory.log.Where(static entry => entry is not (BattleFinishedGuildWarActivityLogEntryDto or ZoneDestroyedGuildWarActivityLogEntryDto or WipeoutGuildWarActivityLogEntryDto)) : memory.log;

    /// <summary>Adds an entry for the player at the present time.</summary>
    private void Log(AGuildWarActivityLogEntryDto entry) => Log(entry, context.UserId, isOurs: true, context.Now);

    /// <summary>
    /// Use this overload for the deeds of others or for a time other than now; the shorter one
    /// fills in the player.
    /// </summary>
    private void Log(AGuildWarActivityLogEntryDto entry, string who, bool isOurs, DateTime at)
    {
        // The newest entry goes to the front, so the oldest is at the end and can be dropped by
        // its index. One entry comes in per call, so removing the 41st, at index 40, keeps the
        // limit.
        memory.log.Insert(0, Sign(entry, who, isOurs, at));
        if (memory.log.Count > MostLogged) memory.log.RemoveAt(MostLogged);
    }

    /// <summary>
    /// Fills in the fields that the kinds of entries share and returns the same object. The ID is
    /// made from the war, the person, the type and the time, so an arrival that is created anew for
    /// each answer keeps its ID.
    /// </summary>
    private AGuildWarActivityLogEntryDto Sign(AGuildWarActivityLogEntryDto entry, string who, bool isOurs, DateTime at)
    {
        // The type is found from the runtime class of the entry, so a new kind of entry must be
        // known to this converter as well.
        var type = GuildWarActivityLogEntryJsonConverter.GetEnumByType(entry.GetType());
        (entry.id, entry.type, entry.userId, entry.teamIndex, entry.createdOn) = (LocalContext.GetId($"{WarId}/{who}/{type}/{at.Ticks}"), $"{type}", who, isOurs ? 1 : 2, Ms(at));
        return entry;
    }

    /// <param name="who">The attacker; null for the player.</param>
    private void LogFallenZone(WarZoneDto zone, int attempts, LocalNeighbour? who, bool isOurs, DateTime at)
    {
        // The fall of a zone is logged for both sides, under the attacker's name.
        Log(new ZoneDestroyedGuildWarActivityLogEntryDto { zone = Describe(zone), totalAttempts = attempts }, who?.Id ?? context.UserId, isOurs, at);
        // The mark belongs to the own guild's attacks. It is removed, with a message in the chat,
        // if the own side has beaten exactly the marked zone.
        if (!isOurs || memory.target != zone.zoneId) return;
        memory.target = null;
        const string Type = nameof(GuildEventType.GuildWarTargetZoneDestroyed);
        context.Push(ChannelType.guildchat, who == null ? ByPlayer(Type) : By(who, at, Type), new GuildWarTargetZoneDestroyedDto { visualId = Describe(zone)!.visualId });
    }

    /// <summary>
    /// Logs a battle that the player has given up. Without a running war or a zone with this ID
    /// nothing is logged, and no score changes here.
    /// </summary>
    public void Abandon(string? zoneId)
    {
        if (Describe(War?.team2?.defendingFrontline.GetWarZone(zoneId)) is { } zone) Log(new BattleFinishedGuildWarActivityLogEntryDto { zone = zone, attacker = new() { userId = context.UserId }, abandoned = true });
    }

    /// <summary>Sets the zone that all members should attack, which only leaders can do.</summary>
    /// <param name="zoneId">The zone; null to remove the mark.</param>
    public void Mark(string? zoneId)
    {
        // The check comes first, so a refused request leaves the mark and the log untouched.
        CheckIsLeading();
        memory.target = zoneId;
        // This is null if the mark is removed, but also if there is no war or no such zone. The
        // log gets an entry in these cases too, while the chat message needs a zone.
        var zone = Describe(War?.team2?.defendingFrontline.GetWarZone(zoneId));
        if (zoneId == null) Log(new RemoveTargetGuildWarActivityLogEntryDto { targetId = GuildWarTargetId.arrowId1 });
        else Log(new MarkTargetGuildWarActivityLogEntryDto { targetId = GuildWarTargetId.arrowId1, zone = zone });
        if (zone != null) context.Push(ChannelType.guildchat, ByPlayer(nameof(GuildEventType.GuildWarTargetZoneSet)), new GuildWarTargetZoneSetEventDto { visualId = zone.visualId });
    }

    /// <summary>
    /// The war's team takes precedence. War is null during the preparation, so the places of the
    /// preparation are used then.
    /// </summary>
    private GuildWarTeamDto? OwnTeam => War?.team1 ?? Preparation?.team;
    /// <summary>
    /// Attempts used so far by a whole team, as the player's game has stored them: with 150
    /// possible and 110 left the result is 40.
    /// </summary>
    private static int CountAttempts(GuildWarTeamDto? attackers) => attackers == null ? 0 : attackers.totalMaxAttempts - attackers.totalAttemptsLeft;

    /// <summary>Returns the kind of a zone. If it is hidden, the kind follows from the row and the column at the end of its ID.</summary>
    private WarZoneType? GetKind(WarZoneDto zone) =>
        zone.warZoneType ?? (zone.zoneId is { Length: > 2 } id ? Ground.frontline.ElementAtOrDefault(id[^2] - '0')?.ElementAtOrDefault(id[^1] - '0') : null);

    /// <summary>
    /// Makes the short form of a zone for the log. A zone whose kind can't be found gets the
    /// default kind, and the picture is looked up by the same kind, so both fields agree.
    /// </summary>
    private GuildWarActivityLogZoneDto? Describe(WarZoneDto? zone) =>
        zone == null ? null : new() { id = zone.zoneId, type = GetKind(zone) ?? default, visualId = Rules.zoneTypeConfigs?.GetValueOrDefault(GetKind(zone) ?? default)?.visualId };

    // Answers to requests

    private int CountWars(int season) => (int)Math.Clamp((context.Now - GetStart(season * WeeksOfSeason) - _war) / TimeSpan.FromDays(7) + 1, 0, WeeksOfSeason);

    /// <returns>The rank in the last season with a war; below 0 without one.</returns>
    public int GetLatestRank(LocalGuild of)
    {
        // The result counts from 0 for the best guild, so -1 is free to mean that there is no
        // rank.
        if (!AreThereWars(context)) return -1;
        // CountWars adds one for each week whose sixth day is over: on day 5 of a season it gives
        // 0, from day 6 on 1, from day 13 on 2, and it stops at 4.
        var season = GetWeek(context.Now) / WeeksOfSeason;
        // During the first six days of a season no war of it is over. The season before has all
        // four behind it by then, so its final ranking is used.
        if (CountWars(season) == 0) season--;
        return GetRanks(season, CountWars(season)).FindIndex(rank => rank.Guild.Id == of.Id);
    }

    public GuildWarLeaderboardDto GetLeaderboard(int season)
    {
        // A season without a finished war, such as a future one, has no ranking, so the lists are
        // empty and the position is -1.
        if (CountWars(season) == 0) return new() { season = season, guildPosition = -1, top = [], local = [] };
        // GetRanks has sorted the guilds already, so the index is the position, counted from 0.
        List<GuildWarLeaderboardEntryDto> entries =
            [.. GetRanks(season, CountWars(season)).Select((rank, position) => new GuildWarLeaderboardEntryDto { guildDetails = rank.Guild.ToSearchResult(), position = position, score = rank.Score })];
        // The neighbourhood is the own guild with two on either side: position 20 gives the
        // positions 18 to 22. It is built from position 20 on, so own - 2 can't be negative.
        var own = entries.FindIndex(entry => entry.guildDetails!.guildId == guild.Id);
        // A guild among the best is already in that list, so it needs none for its neighbourhood.
        return new() { season = season, guildPosition = own, top = [.. entries.Take(MostRanked)], local = own < MostRanked ? [] : [.. entries.Skip(own - 2).Take(5)] };
    }

    /// <summary>
    /// Counts how many guilds play at each level. The own guild counts with the level that its
    /// leaders have chosen, the others with the last level whose minimum guild level they reach.
    /// The levels must therefore be listed from easy to hard.
    /// </summary>
    public FetchGuildWarBattlefieldLevelGuildDistributionResponseDto GetDistribution() => new()
    {
        levels = Rules.battlefieldConfig?.battlefieldLevels?.ConvertAll(level => new GuildDistributionDto
        {
            battlefieldLevel = level.battlefieldLevel,
            numGuilds = LocalGuild.GetAll(context).Count(other => level.battlefieldLevel == (other.Id == guild.Id
                ? Level : Rules.battlefieldConfig.battlefieldLevels.FindLast(it => (it.battlefieldEligibility?.minGuildLevel ?? 0) <= other.Level)?.battlefieldLevel)),
        }),
    };

    public GuildWarStatusDto GetStatus()
    {
        // Both can be null: there is no personal state before the war, and no own team until the
        // player's game has loaded an event.
        var (player, own) = (War?.personalState, OwnTeam?.defendingFrontline);
        // Without a personal state the player counts as having all attempts left, so none are
        // shown as used.
        var attempts = GetAttemptsUsed(player?.attemptsLeft ?? Rules.maxAttempts);
        return new()
        {
            friendlyPowerRatio = own.GetFrontlinePower(Units, countDeadUnits: false), enemyPowerRatio = War?.team2?.defendingFrontline.GetFrontlinePower(Units, countDeadUnits: false),
            members = GetMembers(guild).ConvertAll(member =>
            {
                var isPlayer = member.userId == context.UserId;
                // Members without a place aren't in the dictionary and count as 0 attacks.
                var used = attempts.GetValueOrDefault(member.userId!);
                var battles = GetBattles(member.userId!).ToList();
                // The player's units are really counted. The others get a number from their level:
                // at level 30 they have 50 units, and three attacks exhaust 15 of them, 5 for
                // each.
                var units = isPlayer ? context.Save.units.GetUnits().Count() : 20 + member.level;
                return new GuildWarMemberStatusDto
                {
                    userId = member.userId, displayName = member.displayName, avatarUnitId = member.avatarUnitId, avatarFrameId = member.avatarFrameId, role = member.role, claimedPowerLevel = member.level,
                    optedIn = own.GetWarZonePartByUserId(member.userId) != null,
                    lastActivityOn = long.Parse(member.lastActivityOn!, System.Globalization.CultureInfo.InvariantCulture), totalAttemptsLeft = Rules.maxAttempts - used, totalUnits = units,
                    numExhaustedUnits = isPlayer ? player?.exhaustedUnits.Count ?? 0 : Math.Min(units, used * 5), score = battles.Sum(entry => entry.score),
                };
            }),
        };
    }

    /// <summary>
    /// Reads through Told, so the list is empty during the preparation.
    /// </summary>
    private IEnumerable<BattleFinishedGuildWarActivityLogEntryDto> GetBattles(string who) => Told.OfType<BattleFinishedGuildWarActivityLogEntryDto>().Where(entry => entry.userId == who);

    /// <summary>Returns the number of attacks of each member. The sum is correct, but the log forgets old attacks, so the missing ones are distributed.</summary>
    private Dictionary<string, int> GetAttemptsUsed(int leftToPlayer)
    {
        // The player's number is known exactly from his own state, so it is set first and isn't
        // changed by the distribution below.
        Dictionary<string, int> used = new() { [context.UserId] = Rules.maxAttempts - leftToPlayer };
        // Before the war nobody else has attacked, and the callers read missing members as 0.
        if (War?.team1 is not { } team) return used;
        // Members with a place are counted. They are shuffled with a seed for this war, so the
        // order differs between wars but is the same at each request. MinBy takes the first of
        // equals, so this order decides who gets the extra attacks.
        List<string> others = [.. guild.Members.Select(member => member.Id).Where(id => team.defendingFrontline.GetWarZonePartByUserId(id) != null)
            .OrderBy(id => LocalContext.GetRandom($"{context.Seed}/{WarId}/{id}").Next()).ThenBy(id => id, StringComparer.Ordinal)];
        // The logged battles are the lower limit for each member, cut off at the allowed number.
        foreach (var id in others) used[id] = Math.Min(GetBattles(id).Count(), Rules.maxAttempts);
        var isIn = team.defendingFrontline.GetWarZonePartByUserId(context.UserId) != null;
        // All possible attempts minus those left, minus those already assigned. With 9 others and
        // the player, 5 attempts each and 30 left, 20 were used; if the log shows 12 of the others
        // and the player made 3, then 5 are missing. The loop also ends when every member is at
        // the limit or there are no others, so a surplus is dropped.
        var missing = (others.Count + (isIn ? 1 : 0)) * Rules.maxAttempts - team.totalAttemptsLeft - others.Sum(id => used[id]) - (isIn ? used[context.UserId] : 0);
        // The missing attacks are counted for the members with the fewest attacks.
        for (; missing > 0 && others.MinBy(id => used[id]) is { } next && used[next] < Rules.maxAttempts; missing--) used[next]++;
        return used;
    }

    /// <remarks>Players are named in the log, because members come and go and the last war was against another guild.</remarks>
    public GetGuildWarActivityLogsResponseDto GetLogs(bool previousWar)
    {
        // Begin has put the log of the last war aside as it was stored, without arrivals. The
        // current one is built with them.
        List<AGuildWarActivityLogEntryDto> log = previousWar ? memory.previousLog : [.. GetLog(OwnTeam)];
        return new()
        {
            activityLogs = log,
            playerData = [.. log.SelectMany(entry => entry.GetPeople()).Distinct().Select(FindUser).OfType<EventUserDto>()
                .Select(user => new GuildWarActivityLogPlayerDataDto { userId = user.userId, displayName = user.displayName, avatarUnitId = user.avatar, avatarFrameId = user.avatarFrameId })],
            guildData = [Describe(guild, 1), .. previousWar ? [] : new[] { Describe(Opponent, 2) }],
        };

        // The player isn't among the made-up neighbours, so he is looked up separately. People who
        // can't be found give null and are left out of the list.
        EventUserDto? FindUser(string? id) => id == context.UserId ? LocalGuild.GetPlayer(context) : LocalNeighbour.Find(context, id) is { } who ? LocalGuild.ToUser(who) : null;
        static GuildWarActivityLogGuildDataDto Describe(LocalGuild of, int team) => new() { guildId = of.Id, teamIndex = team, name = of.Name, icon = of.ToSearchResult().icon };
    }
}
