/*
 * Runs a guild's weekly war against a made-up opponent without a server. GoOn is the heartbeat: it
 * closes finished wars and seasons, begins the new week, then lets other members arrive or attack,
 * and reports this to the player's game through channels. The game applies the reports to its
 * save, which War and Preparation read back, so a new batch waits until the last report has been
 * handled. What the save doesn't hold, such as scores, places and the time of the next attack, is
 * in memory. Random numbers are seeded with the week and the guild, so a repeated calculation
 * gives the same result.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>
/// A week of a guild in the guild war. The actions of others are reported to the player's game like by a server, a few at a time. The next ones depend on the state that it has stored, so none is lost or repeated whenever the game ends.
/// </summary>
internal sealed partial class GuildWar(LocalContext context, LocalGuild guild, WarMemory memory)
{
    /// <summary>
    /// A member fills up to 3 places of a line-up, and at most 6 attacks are reported in one go.
    /// </summary>
    private const int WeeksOfSeason = 4, MostAtOnce = 6, DefendersOfMember = 3;
    private const string Friendly = "f", Enemy = "e";

    /// <summary>The share of the possible attacks that are made, because not all members use all of theirs.</summary>
    private const double ShareOfAttempts = 0.7;

    /// <summary>The greatest result of an unseen attack, as a share of a good one.</summary>
    private const double MostOfAverage = 1.2;
    /// <summary>
    /// Both are measured from the start of the week, so _war is the end of the fighting and not its
    /// length: preparation lasts from day 0 to day 3, fighting from day 3 to day 6, and the seventh
    /// day is free.
    /// </summary>
    private static readonly TimeSpan _preparation = TimeSpan.FromDays(3), _war = TimeSpan.FromDays(6);

    /// <summary>The time that the player's game needs to handle the reports.</summary>
    private static readonly TimeSpan _pause = TimeSpan.FromSeconds(0.25);

    private GuildWarGroundDto Ground => context.Content.Server.guildWar;
    private GuildWarConfigDto Rules => Ground.config;
    /// <summary>
    /// The player must be loaded before anything here asks for units.
    /// </summary>
    private IUnitProgression Units => context.Player!.UnitProgression;
    private static readonly NullLogger _silence = new();

    /// <summary>The attacks that are being reported, for both sides.</summary>
    private readonly int[] _attacksNow = new int[2];

    /// <summary>
    /// Floor instead of a plain cast keeps times before the first day in negative weeks; a cast
    /// would put them into week 0. GetStart is the reverse: week 2 starts 14 days after the first
    /// day.
    /// </summary>
    private static int GetWeek(DateTime at) => (int)Math.Floor((at - LiveEventRun.FirstDay).TotalDays / 7);
    private static DateTime GetStart(int week) => LiveEventRun.FirstDay.AddDays(7 * week);
    private static long Ms(DateTime time) => time.ToMillisSince1970Long();
    /// <summary>
    /// Wars need a calendar that is still valid, a battlefield in the content and a time after the
    /// configured start. The public methods that create or change events ask this first.
    /// </summary>
    private static bool AreThereWars(LocalContext context) =>
        !LocalLiveEvents.HasLeftCalendar(context) && context.Content.Server.guildWar.frontline.Count > 0 && context.Content.Global.general.enableGuildWarAt.ToLong() <= Ms(context.Now);

    /// <summary>
    /// The times and IDs below follow from memory.week, not from the clock. They change when Begin
    /// stores another week, so code that must still use the old war has to run before.
    /// </summary>
    private DateTime Start => GetStart(memory.week);
    private DateTime WarStart => Start + _preparation;
    private DateTime WarEnd => Start + _war;
    /// <summary>
    /// Week and guild are both in the ID, so a change of the guild leads to another event within
    /// the same week. The IDs are also part of the random seeds.
    /// </summary>
    private string PreparationId => $"guildWarPrep-{memory.week}-{guild.Id}";
    private string WarId => $"guildWar-{memory.week}-{guild.Id}";
    /// <summary>
    /// The start is included and the end isn't, so at WarEnd itself no attack is accepted and GoOn
    /// closes the war.
    /// </summary>
    public bool IsFought => context.Now >= WarStart && context.Now < WarEnd;
    /// <summary>
    /// This looks at the clock alone. It is also true when the guild rests or no event has been
    /// loaded.
    /// </summary>
    private bool IsPrepared => context.Now < WarStart;

    /// <summary>Returns the event's data as the player's game has it.</summary>
    private T? Find<T>(string id) where T : GuildWarsEventSharedModuleData => context.Save.liveEvents.GetLiveEvent(new LiveEventId(id))?.GetComponent<T>();

    /// <summary>The data of the war; null during the preparation, even if it exists already because the clock was wrong.</summary>
    private GuildWarsEventModuleData? War => IsPrepared ? null : Find<GuildWarsEventModuleData>(WarId);

    /// <summary>
    /// Shows the whole line of one side, the own guild for 1 and the enemy otherwise. It changes
    /// the zones of the loaded event directly and does nothing without a war.
    /// </summary>
    public void Reveal(int teamIndex)
    {
        foreach (var zone in (teamIndex == 1 ? War?.team1 : War?.team2)?.defendingFrontline.GetAllWarZones() ?? []) zone.revealed = true;
    }
    private GuildWarsPreparationEventModuleData? Preparation => Find<GuildWarsPreparationEventModuleData>(PreparationId);

    // The calendar

    public static GuildWarPlayerStateDto? GetSchedule(LocalContext context, WarMemory memory)
    {
        // Null tells the caller that there is nothing to show.
        if (!AreThereWars(context)) return null;
        // The schedule covers the season before, the current one and the next. In week 21, which
        // is in season 5, it starts with season 4 and covers the weeks 16 to 27, with two phases
        // for each week.
        var first = GetWeek(context.Now) / WeeksOfSeason - 1;
        return new()
        {
            guildWarEligibility = new() { minGuildLevel = 1, minPowerLevel = context.Config.globalValues.guildsUnlockRequirements.GetValueOrDefault("PowerLevel", 1) }, warRewards = memory.rewards,
            seasonRewards = memory.seasonRewards,
            seasons = [.. Enumerable.Range(first, 3).Select(season => new GuildWarSeasonDto
            {
                season = season, seasonStartDate = Ms(GetStart(season * WeeksOfSeason)), seasonEndDate = Ms(GetSeasonEnd(season)), seasonResultExpectedOn = Ms(GetSeasonResultTime(season)),
                leaderboardId = $"guildWar{season}",
                endOfSeasonRewards = context.Content.Server.guildWar.endOfSeasonRewards.ConvertAll(reward => new GuildWarSeasonEndRewardConfigDto { position = reward.position, chestId = reward.chestId }),
            })],
            warSchedule = [.. Enumerable.Range(first * WeeksOfSeason, 3 * WeeksOfSeason)
                .SelectMany(week => new[] { (GuildWarsStatus.Preparation, TimeSpan.Zero, _preparation), (GuildWarsStatus.War, _preparation, _war) }.Select(phase => new GuildWarScheduleEntryDto
            {
                season = week / WeeksOfSeason, phase = week % WeeksOfSeason + 1, type = phase.Item1, startDate = Ms(GetStart(week) + phase.Item2), endDate = Ms(GetStart(week) + phase.Item3),
            }))],
        };
    }

    /// <summary>
    /// One day before the next season is day 27, which is also the end of the fourth war: its week
    /// starts on day 21 and the fighting ends 6 days later.
    /// </summary>
    private static DateTime GetSeasonEnd(int season) => GetStart((season + 1) * WeeksOfSeason).AddDays(-1);
    /// <summary>
    /// The results come half a day after the last war, still within the last week of the season.
    /// GoOn can therefore close a season before the next one begins.
    /// </summary>
    private static DateTime GetSeasonResultTime(int season) => GetSeasonEnd(season).AddHours(12);

    /// <returns>Whether anything has happened.</returns>
    public bool GoOn(bool doOthersPrepare = true)
    {
        // The steps below have a fixed order: a new guild, a return, the end of the old war,
        // missed weeks, the season, the new week, and finally the actions of others. Each step
        // relies on the memory that the one before has left.
        if (!AreThereWars(context)) return false;
        // EndBy is skipped when the clock can't be believed, because it works with the present
        // time.
        var (week, hasChanged) = (GetWeek(context.Now), context.IsClockBelievable && memory.EndBy(Ms(context.Now), (War ?? (GuildWarsEventSharedModuleData?)Preparation)?.activityLogs));
        // A new guild makes the stored war useless, and so does a stored week that the context
        // reports as being ahead of the clock. Both start from scratch.
        if (memory.guildId != guild.Id || context.IsAhead(GetStart(memory.week)))
        {
            // The log belongs to the previous guild.
            if (memory.guildId != guild.Id) memory.log = [];
            // If the player changes his guild, the old war continues without him. Wars of earlier weeks are over.
            (memory.guildId, memory.isOver, memory.isEnlistedAgain, memory.picksHardest, memory.hasLeft, memory.lastSeason) = (guild.Id, true, false, true, false, null);
            // BeginSeason has to come first, because it sets the season's score, and Begin may add
            // to it if this week's war is already over.
            BeginSeason(week);
            Begin(week);
            hasChanged = true;
        }
        else if (memory.hasLeft)
        {
            // Leaving and returning to the same guild keeps the week, so the war isn't begun anew
            // as a whole.
            ComeBack();
            hasChanged = true;
        }
        // This has to run before Begin, which clears the scores and changes the week that End uses
        // for its IDs, its seed and its rank.
        if (!memory.isOver && context.Now >= WarEnd)
        {
            End();
            hasChanged = true;
        }
        // Wars that the player hasn't seen get the usual score.
        if (memory.week < week) memory.seasonScore += (Math.Min(week, (memory.season + 1) * WeeksOfSeason) - memory.week - 1) * GetUsualScore(guild, memory.season);
        // If the stored week is 9 and now it is week 14, the line above has added the weeks 10 and
        // 11 to season 2. That season is closed here, and BeginSeason counts the weeks 12 and 13
        // for season 3.
        if (memory.season < week / WeeksOfSeason)
        {
            EndSeason();
            BeginSeason(week);
            hasChanged = true;
        }
        // The season is settled by now, so the score that Begin may add goes to the right one.
        if (memory.week < week)
        {
            Begin(week);
            hasChanged = true;
        }
        // Reached during the last day of a season. EndSeason remembers that it has run, so the
        // call above does nothing later.
        if (!memory.isSeasonOver && context.Now >= GetSeasonResultTime(memory.season))
        {
            EndSeason();
            hasChanged = true;
        }
        // The caller can hold back the preparation of the others, but not their attacks.
        if (!memory.isOver) hasChanged |= IsPrepared ? doOthersPrepare && LetOthersPrepare() : LetOthersAttack();
        // The single bar is needed: TellOfPhase must run even if something has changed already, or
        // the game wouldn't hear of the new event in this call.
        return hasChanged | TellOfPhase();
    }

    /// <summary>
    /// The usual score stands in for the wars of this season before the given week: beginning in
    /// week 14 counts two of them, in week 12 none.
    /// </summary>
    private void BeginSeason(int week)
    {
        (memory.season, memory.isSeasonOver) = (week / WeeksOfSeason, false);
        // A new dictionary is set instead of clearing the old one, because EndSeason has passed
        // that one on to lastSeason.
        memory.unusual = [];
        (memory.seasonScore, memory.hasParticipatedInSeason) = (week % WeeksOfSeason * GetUsualScore(guild, memory.season), false);
    }

    private void Begin(int week)
    {
        // This must be read before the week is stored in the next line. It is false when the
        // player has changed his guild within the week.
        var isNewWeek = memory.week != week;
        (memory.week, memory.hasParticipated, memory.isOver, memory.previousLog, memory.places) = (week, false, false, memory.log, []);
        // The log was put aside as the previous one just before, and BeginFight sets a new list,
        // so the old entries survive.
        BeginFight();
        // The place is kept if the player has asked to be enlisted again; the wish holds for one
        // week and is cleared right after.
        if (!memory.isEnlistedAgain) memory.zone = null;
        (memory.isEnlistedAgain, memory.isResting) = (false, false);
        // The chosen level is kept if it still exists and the guild still meets its conditions.
        // Resting is cleared before, because Level would be 0 otherwise.
        if (memory.picksHardest || Rules.battlefieldConfig.GetBattlefieldLevelConfig(Level) is not { } chosen || !IsOpen(chosen)) memory.battlefieldLevel = HardestLevel;
        // A player without a place gets one, except in a second war of the same week after a change of the guild.
        if (isNewWeek && IsFought && memory.zone == null)
        {
            // The level has to be settled before this, since the battlefield is created from it.
            // The player gets the first part of the first zone.
            var left = Ground.CreateFrontline(Friendly, Level, Units, _silence).GetAllWarZones().First();
            (memory.zone, memory.part) = (left.zoneId, 0);
            Log(new PlayerClaimedZoneGuildWarActivityLogEntryDto { zone = Describe(left) });
        }
        // The getter returns a stored opponent as long as that guild exists. Without this line the
        // guild would meet the same enemy every week.
        memory.opponent = null;
        // The draw is stored, so the enemy stays the same even if the levels of the guilds change
        // during the war.
        memory.opponent = Opponent.Id;
        // Reports from the last preparation would refer to an event that is over.
        context.BeginAnew(ChannelType.guildWarPrep);
        // A war that the player hasn't seen gets the usual score.
        if (context.Now >= WarEnd) (memory.isOver, memory.seasonScore) = (true, memory.seasonScore + GetUsualScore(guild, memory.season));
    }

    /// <summary>
    /// Sets the war itself back to its beginning, while the week, the place and the opponent
    /// remain. The counter of attacks restarts at 0, and with it the seeds.
    /// </summary>
    private void BeginFight()
    {
        (memory.score, memory.enemyScore, memory.wipes, memory.attacks, memory.hasFirstLineup) = (0, 0, 0, 0, false);
        (memory.log, memory.gained, memory.target, memory.nextAttackAt) = ([], new(), null, Ms(WarStart) + 1);
        // The reports of earlier fighting are dropped together with the scores that they belong
        // to.
        context.BeginAnew(ChannelType.guildWar);
    }

    /// <summary>
    /// Handles the player's return to the guild. He can take a new place before the war, but has none in a running one. His game has deleted the war's data, so all attacks are reported again.
    /// </summary>
    private void ComeBack()
    {
        (memory.hasLeft, memory.isEnlistedAgain, memory.toldEvent, memory.sentEvent) = (false, false, "", "");
        // The marks of what the game was told are reset before this, so TellOfPhase names the
        // event again. A finished war needs nothing more.
        if (memory.isOver || context.Now >= WarEnd) return;
        memory.zone = null;
        // Before the war there are no scores or attacks to repeat.
        if (IsFought) BeginFight();
    }

    /// <summary>Tells the player's game to load the event that has begun.</summary>
    private bool TellOfPhase()
    {
        // Each phase has its own event, so the game is told twice a week: for the preparation and
        // for the war.
        var id = IsPrepared ? PreparationId : WarId;
        // toldEvent keeps the message from being sent again at each call.
        if (memory.isOver || memory.toldEvent == id) return false;
        memory.toldEvent = id;
        // The reports about places are no longer needed, and each of them contains a whole line-up.
        if (!IsPrepared) context.BeginAnew(ChannelType.guildWarPrep);
        // A game that has the event already needs no hint, but the phase still counts as told.
        if (context.Save.liveEvents.GetLiveEvent(new LiveEventId(id)) == null) context.Push(ChannelType.user, nameof(UserEventType.LiveEventsUpdated));
        return true;
    }

    /// <summary>
    /// Creates the event that the player's game loads. It has to contain the result of the reports
    /// so far, because the game starts from there and applies later reports on top.
    /// </summary>
    public LiveEventPlayerStateDto? GetEvent()
    {
        // A resting guild still gets the preparation, but no war.
        if (!AreThereWars(context) || memory.isOver || memory.isResting && !IsPrepared) return null;
        var (id, start, end) = IsPrepared ? (PreparationId, Start, WarStart) : (WarId, WarStart, WarEnd);
        // The game keeps its own state of a loaded event, so it isn't sent a second time.
        if (context.Save.liveEvents.GetLiveEvent(new LiveEventId(id)) != null) return null;
        // During the preparation the player can still take a place, so he counts as participating.
        // In the war this requires a place.
        GuildWarPersonalStateDto player = new()
        {
            teamIndex = 1, attemptsLeft = Rules.maxAttempts, participating = IsPrepared || memory.zone != null, participated = memory.hasParticipated, autoOptIn = memory.isEnlistedAgain, previousLineups = memory.lineups,
            previousMachineOfWarLineups = memory.machines,
        };
        GuildWarsEventSharedModuleData module;
        // The number of the last report marks what the team already includes. LetOthersPrepare
        // compares it with the channel to see whether the game has caught up.
        if (IsPrepared) module = new GuildWarsPreparationEventModuleData { type = LiveEventModuleType.GuildWarPrep, team = CreateOwnTeam(), lastGuildWarEventId = context.GetLastNumber(ChannelType.guildWarPrep) };
        else
        {
            // The enemy's line is created again from the same opponent instead of being stored.
            var enemies = CreateTeam(Opponent, Enemy, GetMembers(Opponent));
            // CreateTeam has prepared the line as a friendly one, so it is set up for the enemy's
            // side before the score and the wipes are filled in.
            DefendingFrontlineResetter.ResetDefendingFrontline(enemies.defendingFrontline, FrontLineAffiliation.Enemy, Rules, _silence);
            (enemies.currentScore, enemies.timesWiped) = (memory.enemyScore, memory.wipes);
            module = new GuildWarsEventModuleData { type = LiveEventModuleType.GuildWarEvent, team1 = CreateOwnTeam(), team2 = enemies, lastGuildWarEventId = context.GetLastNumber(ChannelType.guildWar) };
            ((GuildWarsEventModuleData)module).team1!.currentScore = memory.score;
        }
        // GetLog needs the team that was just created. OwnTeam reads the save, which doesn't
        // contain this event yet.
        var own = (module as GuildWarsEventModuleData)?.team1 ?? (module as GuildWarsPreparationEventModuleData)?.team;
        (module.uuid, module.config, module.battlefieldLevel, module.personalState, module.activityLogs) = (new(id), Rules, Level, player, [.. GetLog(own).Take(LatestLogged)]);
        // The preparation stays visible for an hour after its end. CreateOwnTeam takes the places
        // from it when the war is loaded.
        return new()
        {
            liveEventId = new(id), startsOn = $"{Ms(start)}", endsOn = $"{Ms(end)}", visibleUntil = $"{Ms(IsPrepared ? end.AddHours(1) : end)}",
            modules = [new() { type = module.type.ToString(), module = new(ServerJson.ToText(module)) }],
        };
    }

    // The battlefield

    private int Level => memory.isResting ? 0 : memory.battlefieldLevel ?? HardestLevel;
    /// <summary>
    /// Takes the last open level, so the levels must be listed from easy to hard. It is 1 if none
    /// is open.
    /// </summary>
    private int HardestLevel => Rules.battlefieldConfig?.battlefieldLevels?.FindLast(IsOpen)?.battlefieldLevel ?? 1;
    /// <summary>
    /// A level without conditions is open to everyone. Otherwise the guild's level, its number of
    /// members and its power must all be sufficient.
    /// </summary>
    private bool IsOpen(BattlefieldLevelConfigDto level) =>
        level.battlefieldEligibility is not { } needed || needed.minGuildLevel <= guild.Level && needed.minOptedInPlayers <= guild.Count && needed.minGuildPower <= guild.Power;

    /// <summary>The enemy, which is a guild with a similar progress.</summary>
    private LocalGuild Opponent
    {
        // Drawn once for each war and then found by the stored ID. A new one is drawn if that
        // guild no longer exists.
        get
        {
            var others = LocalGuild.GetAll(context).FindAll(other => other.Id != guild.Id);
            if (others.Find(other => other.Id == memory.opponent) is { } known) return known;
            // One of the three guilds with the nearest level is drawn. The IDs break ties before
            // the draw, so the same seed meets the same three candidates.
            return others.OrderBy(other => Math.Abs(other.Level - guild.Level)).ThenBy(other => other.Id, StringComparer.Ordinal).Take(3).Draw($"{context.Seed}/{WarId}", other => other.Id)!;
        }
    }

    private List<GuildMemberDto> GetMembers(LocalGuild of) => of.ToState().members!;

    /// <summary>
    /// Creates the own team for either phase. In the war it prefers the places that the game has
    /// stored in the preparation, and otherwise it builds the team from memory.
    /// </summary>
    private GuildWarTeamDto CreateOwnTeam()
    {
        // Members who already have a place stay there.
        var members = GetMembers(guild);
        if (!IsPrepared && Preparation?.team is { defendingFrontline: not null } prepared)
        {
            // The detour through JSON makes a separate copy. The changes below would otherwise
            // alter the preparation in the player's save.
            var team = JObject.FromObject(prepared, ServerJson.Serializer).ToObject<GuildWarTeamDto>(ServerJson.Serializer)!;
            (team.guildWarGuildData!.members, team.totalMaxAttempts, team.totalAttemptsLeft) = (members, members.Count * Rules.maxAttempts, members.Count * Rules.maxAttempts);
            // Other members may have come since the player looked.
            var frontline = team.defendingFrontline!;
            // The free parts in the order of the line. Late members take them one after another
            // until none is left.
            Queue<ZonePartDto> free = new(frontline.GetAllWarZones().SelectMany(zone => zone.GetParts()).Where(part => !part.IsOccupied()));
            foreach (var member in guild.Members)
                if (frontline.GetWarZonePartByUserId(member.Id) == null && free.TryDequeue(out var part)) Defend(part, member, GetZoneOf(frontline, part));
            // The buffs depend on the finished line, so this comes after the last defender.
            DefendingFrontlineResetter.ReapplyAllBuffsAndSetFullHp(frontline, FrontLineAffiliation.Friendly, Rules, _silence);
            return team;
        }
        return CreateTeam(guild, Friendly, members);
    }

    /// <summary>
    /// Builds a team from nothing: first the empty line, then the player, then members with a known
    /// place, and then the rest in free parts. The members parameter fills the list and the number
    /// of attempts; the defenders come from the guild itself.
    /// </summary>
    private GuildWarTeamDto CreateTeam(LocalGuild of, string side, List<GuildMemberDto> members)
    {
        var frontline = Ground.CreateFrontline(side, Level, Units, _silence);
        var isOwn = of.Id == guild.Id;
        // The order has to be applied before the free parts are collected, because they are handed
        // out in the order of the line.
        if (isOwn) Arrange(frontline);
        // Null for the enemy, and also if the player has no place or his zone doesn't exist on
        // this battlefield.
        var own = isOwn ? frontline.GetWarZone(memory.zone)?.GetWarZonePart(memory.part) : null;
        // The player's heroes come from his last line-ups, limited to the rarity of the slot.
        // Where he has chosen none, the guard stays.
        if (own != null) Occupy(
            own, context.UserId, GetZoneOf(frontline, own),
            (slot, place, cap) => memory.lineups.ElementAtOrDefault(slot)?.ElementAtOrDefault(place) is { Length: > 0 } id ? new UnitModelCappedAtProgressionIndex(Units, Units.GetUnit(id), cap) : null);
        // Looked up before the queue is filled, so no one else is given a part that a member
        // holds.
        var held = isOwn ? GetHeldParts(frontline, of) : [];
        // The player's part and the held ones are left out, so the queue can be emptied without
        // checking again.
        Queue<ZonePartDto> free = new(frontline.GetAllWarZones().SelectMany(zone => zone.GetParts()).Where(part => part != own && !held.ContainsValue(part)));
        // A member with a held place skips both tests below. Others of the own guild must have
        // arrived during the preparation, and everyone else needs a free part. Those who get none
        // simply don't defend.
        foreach (var (i, member) in of.Members.Index())
        {
            // Before the war the members arrive one by one.
            if (!held.TryGetValue(member.Id, out var part) && (isOwn && IsPrepared && GetArrival(i) > context.Now || !free.TryDequeue(out part))) continue;
            Defend(part, member, GetZoneOf(frontline, part));
        }
        DefendingFrontlineResetter.ReapplyAllBuffsAndSetFullHp(frontline, FrontLineAffiliation.Friendly, Rules, _silence);
        return new()
        {
            guildWarGuildData = new() { guildId = of.Id, guildName = of.Name, icon = of.ToSearchResult().icon, members = members }, defendingFrontline = frontline, totalMaxAttempts = members.Count * Rules.maxAttempts,
            totalAttemptsLeft = members.Count * Rules.maxAttempts, targets = [], autoPickBattlefieldLevel = isOwn && memory.picksHardest,
        };
    }

    /// <summary>Applies the order of zones that the leaders have chosen.</summary>
    private void Arrange(DefendingFrontlineDto frontline)
    {
        // Zones are looked up by ID from this copy, so overwriting the rows below loses none of
        // them.
        var zones = frontline.GetAllWarZones().ToDictionary(zone => zone.zoneId!);
        // Stored places may come from another battlefield. If the number or one of the IDs doesn't
        // fit, the usual order stays.
        if (memory.places.Count != zones.Count || !memory.places.TrueForAll(place => zones.ContainsKey(place.zone))) return;
        // One enumerator runs through all rows, because the places are stored as a flat list. With
        // rows of 2 and 3 zones, the places 0 and 1 go to the first row and 2 to 4 to the second.
        using var places = memory.places.GetEnumerator();
        foreach (var row in frontline.warZones!)
            for (var x = 0; x < row.Count && places.MoveNext(); x++) row[x] = zones[places.Current.zone];
    }

    /// <returns>The places by member.</returns>
    private Dictionary<string, ZonePartDto> GetHeldParts(DefendingFrontlineDto frontline, LocalGuild of)
    {
        // A stored place counts if its owner is still in the guild, the player hasn't taken it and
        // the part exists on this battlefield. Members who are left out get a free part in
        // CreateTeam.
        Dictionary<string, ZonePartDto> held = [];
        foreach (var place in memory.places)
            foreach (var (index, who) in new[] { place.first, place.second }.Index())
                if (who != null && of.Members.Exists(member => member.Id == who) && !(place.zone == memory.zone && index == memory.part) && frontline.GetWarZone(place.zone)?.GetWarZonePart(index) is { } part)
                    held[who] = part;
        return held;
    }

    private void Defend(ZonePartDto part, LocalNeighbour member, WarZoneDto zone)
    {
        // The member needs at least one hero, because the index below is a remainder of their
        // number.
        List<UnitProgressData> heroes = [.. member.GetUnits(context, 15).units!.Select(unit => PvpServerResponseTranslator.GetUnitInfo(unit.Key, unit.Value))];
        // The heroes are dealt out in order: the first slot gets 0 to 2, the second 3 to 5. With
        // 15 heroes the sixth slot starts again at 0. Places beyond the third keep their guard.
        Occupy(part, member.Id, zone, (slot, place, cap) => place < DefendersOfMember ? GetDefender(heroes[(slot * DefendersOfMember + place) % heroes.Count], cap) : null);
    }

    /// <summary>The limit is applied here, because the usual code would use the progress of the player's own heroes.</summary>
    private PvpUnitModel GetDefender(UnitProgressData hero, Rarity cap)
    {
        // The progress is cut to the rarity of the slot first, because the limits for rank,
        // abilities and level all follow from this index.
        var index = Math.Min(hero.progressionIndex, Units.GetMaxProgressionLevelForRarity(cap.ToUnitRarity(), hero.unitId));
        // These are upper limits. Below, the hero keeps his own values where they are lower.
        var (rank, ability) = (Units.GetMaxRankForProgressionIndex(index, hero.unitId), Units.GetMaxAbilityLevelForProgressionIndex(index, hero.unitId));
        // The upgrades belong to the hero's rank, so they are kept if he is below the highest
        // allowed rank and dropped if he reaches or exceeds it.
        return new(
            new UnitProgressData
            {
                unitId = hero.unitId, progressionIndex = index, xpLevel = Least(hero.xpLevel, Units.GetMaxXpLevelForProgressionIndex(index, hero.unitId)), rank = Math.Min(hero.rank, rank),
                primaryAbility = Least(hero.primaryAbility, ability), secondaryAbility = Least(hero.secondaryAbility, ability), upgrades = hero.rank < rank ? hero.upgrades : [],
            }, [], Units, context.Player!.itemProgression, _silence);

        static Level Least(Level a, Level b) => a < b ? a : b;
    }

    /// <summary>
    /// The part must belong to this line; First throws if no zone contains it.
    /// </summary>
    private static WarZoneDto GetZoneOf(DefendingFrontlineDto frontline, ZonePartDto part) => frontline.GetAllWarZones().First(zone => zone.GetParts().Contains(part));

    /// <summary>
    /// Puts someone into a part. The choose function gets the slot, the place and the highest
    /// allowed rarity, and returns null to leave the guard where he is.
    /// </summary>
    private void Occupy(ZonePartDto part, string who, WarZoneDto zone, Func<int, int, Rarity, IUnitModel?> choose)
    {
        part.occupiedByUserId = who;
        // The limit depends on the kind of the zone and the level of the battlefield. A slot
        // without a configured limit falls back to the lowest choice, Common.
        var tier = Rules.battlefieldConfig.GetZoneConfig(zone.warZoneType ?? default, Level);
        foreach (var (number, slot) in (part.warZoneSlots ?? []).Index())
        {
            // The list is changed while it is read, so it is walked by index.
            for (var place = 0; place < slot.defendingUnits!.Count; place++)
            {
                // A new defender starts with his full health and counts as a hero of a player, not
                // as a guard.
                if (choose(number, place, tier?.GetRarityCap(number) ?? Rarity.Common) is { } hero) slot.defendingUnits[place] = new UnitModelWithHealth(hero, hero.GetStats().Health, isNpc: false).ToDefendingUnitDto();
            }
        }
    }

    // The preparation

    /// <summary>The arrival of a member. Most come on the first day.</summary>
    private DateTime GetArrival(int member)
    {
        // The seed contains the preparation and the member's index, so the time is the same at
        // each call and needn't be stored.
        var dice = LocalContext.GetRandom($"{context.Seed}/{PreparationId}/{member}").NextDouble();
        // Squaring the dice moves the times forward: 0.5 gives about 16 hours after the start. The
        // latest possible arrival is after 2.7 days, and about 61% come on the first day.
        return Start + _preparation * (0.9 * dice * dice);
    }

    /// <summary>
    /// Reports one step at a time: either the changes of the members or a single arrival. The free
    /// places are read from the save, so the next step has to wait until the game has applied this
    /// one.
    /// </summary>
    private bool LetOthersPrepare()
    {
        // Reports new arrivals. They matter only while the player is looking, because otherwise all places are in the next answer.
        if (Preparation is not { team.defendingFrontline: { } frontline } known || known.lastGuildWarEventId < context.GetLastNumber(ChannelType.guildWarPrep)) return false;
        // Changes of the members come before arrivals, since someone unknown to the game can't
        // take a place there.
        var hasChanged = TellWhoCameAndWent(known.team);
        // The places of members who have left become free when the player's game knows of it.
        if (hasChanged) context.Wake(context.Now + _pause);
        else foreach (var (i, member) in guild.Members.Index())
        {
            // Members are skipped if they are still to come or already have a place in the save.
            if (GetArrival(i) > context.Now || frontline.GetWarZonePartByUserId(member.Id) != null) continue;
            // Looks for the first part that is neither occupied nor promised to the player. If
            // there is none, the remaining members can't get one either, so the loop ends.
            if (frontline.GetAllWarZones().SelectMany(zone => new[] { (Zone: zone, Part: 0), (Zone: zone, Part: 1) })
                .FirstOrDefault(place => place.Zone.GetWarZonePart(place.Part)?.IsOccupied() == false && !IsPromised(place.Zone, place.Part)) is not { Zone: { } free } place) break;
            // The slots and their lists are copied, because Defend replaces units in them. The
            // save must change through the report alone.
            ZonePartDto taken = new() { warZoneSlots = place.Zone.GetWarZonePart(place.Part)!.warZoneSlots!.ConvertAll(slot => new WarZoneSlotDto { defendingUnits = [.. slot.defendingUnits!] }) };
            Defend(taken, member, free);
            var number = context.Push(ChannelType.guildWarPrep, By(member, GetArrival(i), nameof(GuildWarsPreparationEventType.GuildWarPreparationWarZoneOccupied)), new GuildWarPreparationWarZoneOccupiedChannelEventDto
            {
                guildWarPrepId = PreparationId, warZoneId = free.zoneId, partIndex = place.Part, lineups = taken.warZoneSlots!.ConvertAll(slot => slot.defendingUnits!), machineOfWarlineups = [],
            });
            // Until the game has handled this report, its save shows the place as free. IsOccupied
            // uses this note to refuse it to the player.
            memory.lastArrival = new(free.zoneId, place.Part, number);
            hasChanged = true;
            // The next member chooses from the places that are free then.
            context.Wake(context.Now + _pause);
            // Ends the loop after one arrival; a second one would be offered the same part.
            break;
        }
        return hasChanged;
    }

    /// <summary>Whether the player has requested this place and will get it with the answer.</summary>
    private bool IsPromised(WarZoneDto zone, int part) => memory.zone == zone.zoneId && memory.part == part;

    /// <summary>
    /// Compares the members that the game knows with the present ones and reports the difference.
    /// It returns false if both are the same or the game has no member list.
    /// </summary>
    private bool TellWhoCameAndWent(GuildWarTeamDto team)
    {
        if (team.guildWarGuildData is not { } shown) return false;
        var known = shown.members ?? [];
        // The player himself is left out, because he isn't one of the made-up members.
        var went = known.Where(it => !guild.Members.Exists(member => member.Id == it.userId)).Select(it => LocalNeighbour.Find(context, it.userId)).OfType<LocalNeighbour>().ToList();
        // Someone who has just joined is in the guild but not yet in the game's list.
        var came = guild.Members.FindAll(member => !known.Exists(it => it.userId == member.Id));
        foreach (var member in went)
            context.Push(ChannelType.guildWarPrep, By(member, context.Now, nameof(GuildWarsPreparationEventType.GuildWarMemberLeft)), new GuildWarMemberLeftChannelEventDto { guildWarPrepId = PreparationId });
        // The full data is needed for newcomers alone, so it isn't built without them.
        var members = came.Count > 0 ? GetMembers(guild) : [];
        foreach (var member in came)
        {
            context.Push(ChannelType.guildWarPrep, By(member, context.Now, nameof(GuildWarsPreparationEventType.GuildWarMemberJoined)),
                new GuildWarMemberJoinedChannelEventDto { guildWarPrepId = PreparationId, member = members.Find(it => it.userId == member.Id) });
        }
        return went.Count + came.Count > 0;
    }

    /// <summary>Stores all places as the player's game has them.</summary>
    public void RememberPlaces()
    {
        // Without a loaded preparation the stored places stay as they are.
        if (Preparation is not { team.defendingFrontline: { } frontline } known) return;
        // The order of the list is part of the information: Arrange puts the zones back in this
        // order.
        memory.places = [.. frontline.GetAllWarZones().Select(zone => new WarPlace(zone.zoneId ?? "", zone.zonePart1?.occupiedByUserId, zone.zonePart2?.occupiedByUserId))];
        // The player is recognised as the one occupant who isn't a made-up neighbour. If he is
        // nowhere, the result is the default, so his zone becomes null.
        var own = frontline.GetAllWarZones().SelectMany(zone => new[] { (zone.zoneId, Part: 0, zone.zonePart1), (zone.zoneId, Part: 1, zone.zonePart2) })
            .FirstOrDefault(place => place.Item3?.occupiedByUserId is { } who && LocalNeighbour.Find(context, who) == null);
        (memory.zone, memory.part) = (own.zoneId, own.Part);
        // An empty list doesn't overwrite the heroes that he used before.
        if (known.personalState.previousLineups is { Count: > 0 } lineups) memory.lineups = lineups;
    }

    /// <summary>
    /// The ID follows from the member, the type and the time, so a report that is repeated for the
    /// same event has the same one. Reports by the player get a random ID instead.
    /// </summary>
    private static EventDto By(LocalNeighbour member, DateTime at, string type) =>
        new() { type = type, sourceUser = LocalGuild.ToUser(member), timestamp = Ms(at), requestId = LocalContext.GetId($"{member.Id}/{type}/{at.Ticks}") };
    private EventDto ByPlayer(string type) => new() { type = type, sourceUser = LocalGuild.GetPlayer(context), timestamp = Ms(context.Now), requestId = Guid.NewGuid().ToString() };

    /// <summary>
    /// Stores the player's wish and logs it. Whether the place is free isn't examined here;
    /// IsOccupied answers that.
    /// </summary>
    public void Enlist(string? zone, int part)
    {
        if (!IsPrepared) throw new LocalRefusal("no_preparation");
        (memory.zone, memory.part) = (zone, part);
        Log(new PlayerClaimedZoneGuildWarActivityLogEntryDto { zone = Describe(Preparation?.team?.defendingFrontline.GetWarZone(zone)) });
    }

    public void Leave()
    {
        if (!IsPrepared) throw new LocalRefusal("no_preparation");
        // The entry has to be made before the place is forgotten, because it names the zone.
        Log(new PlayerLeftZoneGuildWarActivityLogEntryDto { zone = Describe(Preparation?.team?.defendingFrontline.GetWarZone(memory.zone)) });
        memory.zone = null;
    }

    /// <summary>Refuses actions that only leaders can do.</summary>
    public void CheckIsLeading()
    {
        // The roles are compared by rank, so an officer and everyone above him may pass.
        if (guild.Memory!.role < GuildMemberRole.Officer) throw new LocalRefusal("not_allowed");
    }

    /// <summary>
    /// A place is taken if the save shows another member there, or if the last arrival went there
    /// and the game hasn't handled that report yet. The player's own place doesn't count as
    /// occupied.
    /// </summary>
    public bool IsOccupied(string? zone, int part) =>
        Preparation is { } known && (known.team?.defendingFrontline.GetWarZone(zone)?.GetWarZonePart(part) is { occupiedByUserId: { } other } && other != context.UserId
            || memory.lastArrival is { } last && last.zone == zone && last.part == part && last.number > known.lastGuildWarEventId);

    /// <summary>Exchanges two places, or moves a member to a free one.</summary>
    public void Move(string? zone1, int part1, string? zone2, int part2)
    {
        var frontline = Preparation?.team?.defendingFrontline;
        // Checked before anything is stored or reported, like the existence of both places in the
        // next line.
        CheckIsLeading();
        if (frontline.GetWarZone(zone1)?.GetWarZonePart(part1) is not { } first || frontline.GetWarZone(zone2)?.GetWarZonePart(part2) is not { } second) throw new LocalRefusal("no_such_zone");
        // If the player is one of the two, his stored place moves along. Otherwise the next
        // created team would put him back into the old one.
        if (first.occupiedByUserId == context.UserId) (memory.zone, memory.part) = (zone2, part2);
        else if (second.occupiedByUserId == context.UserId) (memory.zone, memory.part) = (zone1, part1);
        // An exchange is logged once for each person who moves. A free place has nobody, so moving
        // there gives one entry.
        foreach (var (who, from, to) in new[] { (first.occupiedByUserId, zone1, zone2), (second.occupiedByUserId, zone2, zone1) })
            if (who != null) Log(new PlayerMovedGuildWarActivityLogEntryDto { movedUserId = who, previousZone = Describe(frontline.GetWarZone(from)), targetZone = Describe(frontline.GetWarZone(to)) });
        // The parts are crossed on purpose: part1 is what stands in the first place after the
        // move, which is the former content of the second.
        context.Push(ChannelType.guildWarPrep, ByPlayer(nameof(GuildWarsPreparationEventType.GuildWarPreparationMemberMoved)), new GuildWarPreparationMemberMovedChannelEventDto
        {
            guildWarPrepId = PreparationId, warZoneId1 = zone1, partIndex1 = part1, part1 = second, warZoneId2 = zone2, partIndex2 = part2, part2 = first,
        });
    }

    public void PickLevel(int level)
    {
        CheckIsLeading();
        // The level must exist and be open, and this includes 0. It can't be changed once the war
        // has begun.
        if (!IsPrepared || Rules.battlefieldConfig.GetBattlefieldLevelConfig(level) is not { } chosen || !IsOpen(chosen)) throw new LocalRefusal("not_allowed");
        // Level 0 means that the guild rests. The earlier choice stays stored in that case.
        memory.isResting = level == 0;
        if (!memory.isResting) memory.battlefieldLevel = level;
        Log(new BattlefieldSelectedGuildWarActivityLogEntryDto { battlefieldLevel = level });
        context.Push(ChannelType.guildWarPrep, ByPlayer(nameof(GuildWarsPreparationEventType.GuildWarBattlefieldUpdated)), new GuildWarBattlefieldUpdatedEventDto { guildWarPrepId = PreparationId });
    }

    /// <summary>Returns the preparation's data. Another battlefield has other guards, but all members keep their places.</summary>
    public FetchGuildWarPreparationDataResponseDto GetPreparation()
    {
        // The places have to be stored first, because CreateTeam builds the line from memory and
        // the save may hold newer moves.
        RememberPlaces();
        return new() { team = CreateTeam(guild, Friendly, GetMembers(guild)), battlefieldLevel = Level, lastGuildWarEventId = context.GetLastNumber(ChannelType.guildWarPrep) };
    }

    // The war

    private bool LetOthersAttack()
    {
        // Attacks need the war as the game has it, with the health of the defenders. As long as it
        // isn't loaded, due attacks wait and are made up for later.
        if (War is not { team1: { } own, team2: { } enemies } war) return false;
        // Asked for before the next check, so that the game comes back even if it is still busy
        // with the last reports.
        if (memory.nextAttackAt <= Ms(context.Now)) context.Wake(context.Now + _pause);
        // The save lags behind the reports. Attacking before it has caught up would hit defenders
        // who have already fallen.
        if (war.lastGuildWarEventId < context.GetLastNumber(ChannelType.guildWar)) return false;
        // An attack in one zone doesn't affect the others, so several can be reported together.
        HashSet<string?> touched = [];
        var opponent = Opponent;
        // Up to six due attacks are handled, and the rest follow after the pause. An attack that
        // finds no target uses up its turn too.
        for (var i = 0; i < MostAtOnce && memory.nextAttackAt <= Ms(context.Now); i++)
        {
            // Each attack has its own seed from a running number, so its outcome doesn't depend on
            // how many are handled together.
            var random = LocalContext.GetRandom($"{context.Seed}/{WarId}/{memory.attacks++}");
            var at = memory.nextAttackAt.ToDateTimeUtcFromUnixMs();
            // The next time is drawn before the attack from the same generator. Changing the order
            // of the draws would change the results of running wars.
            memory.nextAttackAt = GetNextAttack(at, random, opponent);
            // The side is drawn by the number of members: 30 against 20 gives the own guild 60% of
            // the attacks.
            var isOurs = random.Next(guild.Members.Count + opponent.Members.Count) < guild.Members.Count;
            Attack(isOurs ? guild : opponent, isOurs, war, isOurs ? enemies : own, at, random, touched);
        }
        // An attack that was reported has left its zone in the set, so an empty set means that
        // there is nothing to tell.
        return touched.Count > 0;
    }

    /// <summary>
    /// Returns the time of the following attack in milliseconds.
    /// </summary>
    private long GetNextAttack(DateTime after, Random random, LocalGuild opponent)
    {
        // The expected number of attacks of both guilds, at least 1 to avoid a division by zero.
        // With 60 members and 5 attempts it is 210, so over three days there is one about every
        // 20.6 minutes. The factor from 0.3 to 1.7 spreads this between 6 and 35 minutes and is 1
        // on average.
        var attacks = Math.Max(1, (guild.Members.Count + opponent.Members.Count) * Rules.maxAttempts * ShareOfAttempts);
        return Ms(after + (_war - _preparation) / attacks * (0.3 + random.NextDouble() * 1.4));
    }

    /// <summary>
    /// Plays one unseen attack and reports it. The zones in the save aren't changed here; the game
    /// does that when it handles the reports, so the results below are worked out from the old
    /// state plus this attack.
    /// </summary>
    private void Attack(LocalGuild attackers, bool isOurs, GuildWarsEventModuleData war, GuildWarTeamDto defenders, DateTime at, Random random, HashSet<string?> touched)
    {
        // A zone is open if it is revealed, still defended, not attacked in this batch, and the
        // zone before it in the same column has fallen. The first row has nothing before it, and a
        // missing zone in a shorter row doesn't block.
        var rows = defenders.defendingFrontline!.warZones!;
        // The zones at the front have to be taken first.
        var open = rows.SelectMany((row, y) => row.Where((zone, x) => zone.revealed && !zone.IsDefeated() && !touched.Contains(zone.zoneId) && (y == 0 || rows[y - 1].ElementAtOrDefault(x)?.IsDefeated() != false)))
            .ToList();
        // Players who have joined since the beginning don't take part in this war.
        var known = (isOurs ? war.team1 : war.team2)?.guildWarGuildData?.members;
        // Without a member list in the war's data everyone may attack.
        var members = attackers.Members.FindAll(member => known?.Exists(it => it.userId == member.Id) != false);
        if (open.Count == 0 || members.Count == 0) return;
        // The mark of the leaders guides the own guild alone, and just while the zone is open.
        var marked = isOurs ? defenders.targets?.Select(target => open.Find(zone => zone.zoneId == target.zoneId)).FirstOrDefault(zone => zone != null) : null;
        // Two of three attacks go to the marked zone, and the third is drawn from all open ones,
        // which may hit it as well.
        var zone = marked != null && random.Next(3) > 0 ? marked : open[random.Next(open.Count)];
        // The second part is attacked when the first has fallen.
        var part = zone.zonePart1!.IsDefeated() ? 1 : 0;
        var slots = zone.GetWarZonePart(part)!.warZoneSlots!;
        // Finds the first line-up that is still alive and not being fought. A battle blocks its
        // slot for the configured minutes, counted up to the time of this attack, and after that
        // it is treated as given up.
        var number = slots.FindIndex(slot => slot.IsAlive() && (slot.activeEncounter == null || slot.activeEncounter.createdOn + Rules.activeEncounterLockedMinutes * 60_000L < Ms(at)));
        var attacker = members[random.Next(members.Count)];
        if (number < 0) return;
        // Marked after the last exit without an attack, because LetOthersAttack reads the set as
        // proof that something was reported.
        touched.Add(zone.zoneId);

        // The guards at the front are easier, and stronger attackers win more often.
        var (slot, luck) = (slots[number], random.NextDouble() + attacker.Strength * 0.15);
        // Above 0.45 the attacker beats everyone: without strength in 55% of the cases, with
        // strength 1 in 70%. Otherwise each defender is drawn for himself. Of 1000 health, a draw
        // of 0.4 leaves 600, two thirds or more leaves him unharmed, and 0.08 would leave 120,
        // which is below 15% and counts as fallen.
        var left = slot.defendingUnits!.ConvertAll(unit => luck > 0.45 ? 0 : unit.remainingHp * Math.Min(1, random.NextDouble() * 1.5) is var rest && rest < unit.maxHp * 0.15 ? 0 : (int)rest);
        // Defenders who had already fallen are listed too, with a start of 0, so that GetScore
        // doesn't count them again.
        List<BattleEndHealthDto> health = [.. slot.defendingUnits.Zip(left, (unit, rest) => new BattleEndHealthDto { unitId = unit.unitInfo.id, startHP = unit.remainingHp, remainingHP = rest })];
        // This slot still looks alive in the save, so it is left out of the check of the others
        // and judged by the new health.
        var isZoneDefeated = left.TrueForAll(rest => rest == 0) && zone.GetParts().SelectMany(it => it.warZoneSlots!).All(other => other == slot || other.IsDefeated());
        // The stored number of attempts doesn't include this attack, hence the 1.
        var gained = GetScore(slot, health, isZoneDefeated ? zone.warZoneType : null, slot.attemptNumber + 1);
        // The score is stored at once, so the next attack of this batch reports a total that
        // includes it.
        var total = AddScore(gained, isOurs);

        GuildWarSlotIdentifierDto place = new() { warZoneId = zone.zoneId, partIndex = part, slotIndex = number };
        // The counter was raised before the attack, so the first battle of the war has the number
        // 1.
        var battle = memory.attacks;
        // The attackers' team here, in contrast to the defenders that were passed in.
        var own = isOurs ? war.team1! : war.team2!;
        // The game gets the steps of a battle in their natural order: loaded, started, completed.
        // The save doesn't know the earlier attacks of this batch, so they are subtracted: with
        // 100 attempts left, the second own attack reports 98.
        Tell(GuildWarsEventType.GuildWarLocationLoaded,
            new GuildWarLocationLoadedChannelEventDto { guildWarId = WarId, slotIdentifier = place, battleId = battle, activeEncounterCreatedOn = Ms(at),
                totalTeamAttemptsLeft = Math.Max(0, own.totalAttemptsLeft - ++_attacksNow[isOurs ? 0 : 1]) });
        Tell(GuildWarsEventType.GuildWarLocationStarted, new GuildWarLocationStartedChannelEventDto { guildWarId = WarId, slotIdentifier = place, attemptsForLocation = slot.attemptNumber + 1 });
        // Zones are revealed for the own guild's attacks alone, as it is the enemy's line that is
        // hidden.
        Tell(GuildWarsEventType.GuildWarLocationCompleted, new GuildWarLocationCompletedChannelEventDto
        {
            guildWarId = WarId, slotIdentifier = place, battleId = battle, enemyHealth = health, currentScore = total, participatedBattle = true, revealedZones = isOurs && isZoneDefeated ? GetBehind(zone) : null,
        });
        Log(new BattleFinishedGuildWarActivityLogEntryDto { zone = Describe(zone), attacker = new() { userId = attacker.Id }, defender = new(health) { userId = zone.GetWarZonePart(part)!.occupiedByUserId },
            score = gained.score }, attacker.Id, isOurs, at);
        if (!isZoneDefeated) return;
        // The attempts on both parts of the zone, plus this one, which the save doesn't contain
        // yet.
        LogFallenZone(zone, zone.GetParts().SelectMany(it => it.warZoneSlots!).Sum(it => it.attemptNumber) + 1, attacker, isOurs, at);
        if (!rows.SelectMany(row => row).All(other => other == zone || other.IsDefeated())) return;
        // Stores the number of wipes as it will be after this report. Complete compares with it
        // and so doesn't credit this wipe to the player.
        if (isOurs) memory.wipes = defenders.timesWiped + 1;
        Tell(GuildWarsEventType.GuildWarWipeout, new GuildWarWipeoutChannelEventDto { guildWarId = WarId });
        // The attackers' used attempts, again plus the present one.
        Log(new WipeoutGuildWarActivityLogEntryDto { totalAttempts = CountAttempts(own) + 1 }, attacker.Id, isOurs, at);

        void Tell(GuildWarsEventType type, GuildWarChannelEventDto news) => context.Push(ChannelType.guildWar, By(attacker, at, type.ToString()), news);
    }

    /// <summary>Returns the zones that become visible when this one has fallen.</summary>
    private List<WarZoneDto> GetBehind(WarZoneDto zone)
    {
        // The IDs of enemy zones end with the row and the column.
        var all = CreateTeam(Opponent, Enemy, []).defendingFrontline!.warZones!;
        // The line was created anew, so the zones in it have their kinds and defenders even where
        // the player's game still hides them.
        var row = all.FindIndex(it => it.Exists(other => other.zoneId == zone.zoneId));
        // The zone in the same column of the next row, or the last one if that row is shorter:
        // behind column 2 of a row of three lies column 1 in a row of two. The last row has
        // nothing behind it.
        return row < 0 || row + 1 >= all.Count ? [] : [all[row + 1][Math.Min(all[row].FindIndex(other => other.zoneId == zone.zoneId), all[row + 1].Count - 1)]];
    }

    // The score

    /// <param name="fallen">The kind of the zone, if it has no defenders left; null otherwise.</param>
    private GuildWarBattleScoreBreakdownDto GetScore(WarZoneSlotDto slot, List<BattleEndHealthDto> health, WarZoneType? fallen, int attempt)
    {
        // Units that were already at 0 when the battle began brought their points in an earlier
        // attack.
        var killed = health.Count(unit => unit.startHP > 0 && unit.remainingHP <= 0);
        GuildWarBattleScoreBreakdownDto score = new();
        if (killed > 0) score.enemyElimination = new() { enemiesKilled = killed, score = killed * Rules.scoreFromUnitKilled };
        // The points for the line-up need everyone at 0, no matter in which attack they fell.
        if (health.TrueForAll(unit => unit.remainingHP <= 0))
        {
            // Takes the first entry that allows this many attempts and lost units, so the best
            // must come first. If the entries allow 1 and 3 attempts, the second attempt gets the
            // points of the latter; beyond them there are none.
            var worth = Rules.scoreForLineupEliminated?.Find(entry => entry.maxAttempts >= attempt && entry.maxUnitsLost >= slot.unitsLost)?.score ?? 0;
            score.lineupElimination = new() { score = worth, attempt = attempt, unitsLost = slot.unitsLost };
        }
        if (fallen is { } type) score.warZoneElimination = new() { score = Rules.scorePerZoneType?.GetValueOrDefault(type) ?? 0 };
        return score;
    }

    /// <summary>
    /// Adds the parts up, stores the result for the side and returns its new total. It also writes
    /// into the passed score, which the callers then log or send.
    /// </summary>
    private int AddScore(GuildWarBattleScoreBreakdownDto score, bool isOurs)
    {
        // The first line-up that the own guild beats in a war brings extra points once, whoever
        // beats it.
        if (isOurs && score.lineupElimination != null && !memory.hasFirstLineup)
        {
            memory.hasFirstLineup = true;
            score.firstLineupElimination = new() { score = Rules.scoreForFirstLineupEliminated };
        }
        score.score = (score.enemyElimination?.score ?? 0) + (score.lineupElimination?.score ?? 0) + (score.warZoneElimination?.score ?? 0) + (score.firstLineupElimination?.score ?? 0);
        // For the enemy the sum is enough; the shares are collected for the own guild, because its
        // reward shows them.
        if (!isOurs) return memory.enemyScore += score.score;
        memory.gained.defeatingUnits += score.enemyElimination?.score ?? 0;
        memory.gained.eliminatingLineup += score.lineupElimination?.score ?? 0;
        memory.gained.eliminatingWarZones += score.warZoneElimination?.score ?? 0;
        memory.gained.eliminatingFirstLineup += score.firstLineupElimination?.score ?? 0;
        // The new total goes into the score and to the caller in one step.
        return score.totalTeamScore = memory.score += score.score;
    }

    /// <summary>Starts an attack of the player. If the enemy's whole line has been beaten before, another member has done that.</summary>
    public void Load()
    {
        if (!IsFought) throw new LocalRefusal("no_war");
        // The greater number wins, since memory may already count a wipe that the save doesn't
        // show yet.
        memory.wipes = Math.Max(memory.wipes, War?.team2?.timesWiped ?? 0);
    }

    /// <summary>Completes an attack of the player. His game has already applied the result.</summary>
    public CompleteGuildWarLocationResponseDto Complete(JObject data)
    {
        // A battle that ends after WarEnd is refused and brings no points.
        if (!IsFought || War is not { } war) throw new LocalRefusal("no_war");
        var (id, part, number) = ((string?)data["zoneId"], (int?)data["partIndex"] ?? 0, (int?)data["slotIndex"] ?? 0);
        if (war.team2?.defendingFrontline.GetWarZone(id) is not { } zone) throw new LocalRefusal("no_such_zone");
        var health = data["opponentDetails"]?.ToObject<List<BattleEndHealthDto>>(ServerJson.Serializer) ?? [];
        // After the last zone has fallen, the whole line is set up again.
        var isWiped = war.team2.timesWiped > memory.wipes;
        // Stored at once, so the player's next attack isn't taken for another wipe.
        memory.wipes = war.team2.timesWiped;
        var slot = zone.GetWarZoneSlot(part, number) ?? new();
        // After a wipe the zone is full of defenders again, so IsDefeated alone would miss its
        // fall.
        var isZoneDefeated = isWiped || zone.IsDefeated();
        // The save already contains this attempt, so nothing is added here. After a wipe the
        // number may be back at 0, and 1 is the least that makes sense.
        var score = GetScore(slot, health, isZoneDefeated ? GetKind(zone) : null, Math.Max(1, slot.attemptNumber));
        AddScore(score, isOurs: true);
        memory.hasParticipated = memory.hasParticipatedInSeason = true;
        // Tells the game which zone lies behind the fallen one. After a wipe the line starts again
        // from the front, so nothing behind it is revealed.
        if (isZoneDefeated && !isWiped)
            context.Push(ChannelType.guildWar, ByPlayer(nameof(GuildWarsEventType.GuildWarLocationCompleted)),
                new GuildWarLocationCompletedChannelEventDto { guildWarId = WarId, currentScore = memory.score, revealedZones = GetBehind(zone) });
        Log(new BattleFinishedGuildWarActivityLogEntryDto { zone = Describe(zone), attacker = new() { userId = context.UserId }, defender = new(health) { userId = zone.GetWarZonePart(part)?.occupiedByUserId },
            score = score.score });
        // The attempts are counted over both parts, at least 1 for the attack that was just
        // completed.
        if (isZoneDefeated) LogFallenZone(zone, Math.Max(1, zone.GetParts().SelectMany(it => it.warZoneSlots ?? []).Sum(it => it.attemptNumber)), null, isOurs: true, context.Now);
        if (isWiped) Log(new WipeoutGuildWarActivityLogEntryDto { totalAttempts = CountAttempts(war.team1) });
        // The currency depends on the defenders that fell in this attack; the other points bring
        // none.
        var killed = score.enemyElimination?.enemiesKilled ?? 0;
        return new()
        {
            scores = score, participated = true, participatedBattle = true,
            currencyReward = new() { amount = killed * Rules.guildWarCurrencyPerUnitDefeat, enemyElimination = new() { amount = killed * Rules.guildWarCurrencyPerUnitDefeat, enemiesKilled = killed } },
        };
    }

    // Ends of wars and seasons

    private void End()
    {
        // Set before anything else, so a resting guild also counts as finished and isn't handled
        // again.
        memory.isOver = true;
        if (memory.isResting) return;
        // The unseen part of the war gets the usual result.
        var (random, opponent) = (LocalContext.GetRandom($"{context.Seed}/{WarId}/end"), Opponent);
        // Continues from the last reported attack to the end of the war. These attacks change the
        // scores but give no reports or log entries.
        while (memory.nextAttackAt < Ms(WarEnd))
        {
            memory.nextAttackAt = GetNextAttack(memory.nextAttackAt.ToDateTimeUtcFromUnixMs(), random, opponent);
            // The draw is even between 0 and 1.2 times the average, so an attack brings 0.6 of it
            // in the mean. GetUsualScore counts with the same half.
            var score = (int)(GuildWarsScoreCalculator.CalculateAverageScorePerBattle(Rules) * random.NextDouble() * MostOfAverage);
            // The score is divided into killed enemies first, then beaten line-ups, and finally a fallen zone.
            var (killed, lineup) = (Math.Min(score, DefendersOfMember * Rules.scoreFromUnitKilled), Rules.scoreForLineupEliminated?.FirstOrDefault()?.score ?? 0);
            // With 500 points, 100 for each unit and 150 for a line-up, 300 go to the units, 150
            // to the line-up, and the remaining 50 to the zone.
            lineup = Math.Min(score - killed, lineup);
            AddScore(
                new() { enemyElimination = new() { score = killed }, lineupElimination = lineup > 0 ? new() { score = lineup } : null, warZoneElimination = new() { score = score - killed - lineup } },
                isOurs: random.Next(guild.Members.Count + opponent.Members.Count) < guild.Members.Count);
        }
        // Harder battlefields weigh more in the season. A level without configuration counts 100%.
        var level = Rules.battlefieldConfig.GetBattlefieldLevelConfig(Level);
        // Equal scores aren't a win.
        var (factor, isWon, season) = (level?.scoreFactorPercent ?? 100, memory.score > memory.enemyScore, memory.week / WeeksOfSeason);
        var wars = memory.week % WeeksOfSeason;
        // There is no rank before the first war.
        int? before = wars > 0 ? GetRank(season, wars) : null;
        // This must come after the old rank was determined, because GetRank reads this score. The
        // long prevents an overflow in the multiplication.
        memory.seasonScore += (long)memory.score * factor / 100;
        // The ranking uses the enemy's real score of this war.
        memory.unusual[opponent.Id] = memory.unusual.GetValueOrDefault(opponent.Id) + (long)memory.enemyScore * factor / 100 - GetUsualScore(opponent, season);
        // The new rank is asked for with one more war than before, now that both scores of this
        // war are stored.
        GuildWarEndOfWarRewardDto reward = new()
        {
            receivedOn = Ms(WarEnd), season = season, phase = memory.week % WeeksOfSeason + 1, numWarsInSeason = WeeksOfSeason, win = isWon, participated = memory.hasParticipated, score = memory.score,
            opponentScore = memory.enemyScore,
            scoreFactorPercent = factor, finalScore = memory.score * factor / 100, previousRank = before, rank = GetRank(season, wars + 1), yourGuildName = guild.Name, yourGuildIcon = guild.ToSearchResult().icon,
            opponentGuildName = opponent.Name,
            opponentGuildIcon = opponent.ToSearchResult().icon, scoreBreakdown = memory.gained,
        };
        // Without an attack of his own the player still sees the result, but gets neither chest
        // nor currency.
        if (memory.hasParticipated)
        {
            reward.rewardId = (isWon ? Rules.warWinReward : Rules.warLossReward).GetStringValue();
            // A lost war brings half of the currency, rounded down.
            reward.guildWarCurrency = (level?.warWinGuildWarCurrency ?? 0) / (isWon ? 1 : 2);
        }
        // A single war is enough for the season's reward.
        if (memory.hasParticipatedInSeason) reward.currentSeasonEndRewardId = Ground.endOfSeasonRewards.FindLast(it => it.position <= reward.rank)?.chestId.GetStringValue();
        // Stored as well as pushed, because GetSchedule lists the rewards again later.
        memory.rewards.Add(reward);
        context.Push(ChannelType.user, nameof(UserEventType.GuildWarEndOfWarReward), new GuildWarEndOfWarRewardEventDto { warReward = reward });
    }

    /// <summary>Ends the season. If the player has already seen the results, he has got his reward.</summary>
    private void EndSeason()
    {
        // GoOn can come here twice for a season, at the time of the results and when the next
        // season begins.
        if (memory.isSeasonOver) return;
        memory.isSeasonOver = true;
        // Kept so that GetRanks can still answer for this season after BeginSeason has reset the
        // scores.
        memory.lastSeason = new(memory.season, memory.seasonScore, memory.unusual);
        var rank = GetRank(memory.season, WeeksOfSeason);
        // The tiers are listed by rising position and the last one reached counts: with tiers at
        // 0, 10 and 50, rank 12 gets the second. Without participation there is no reward.
        if (!memory.hasParticipatedInSeason || Ground.endOfSeasonRewards.FindLast(it => it.position <= rank) is not { } tier) return;
        GuildWarEndOfSeasonRewardDto reward = new() { season = memory.season, rank = rank, participated = true, rewardId = tier.chestId.GetStringValue(), guildName = guild.Name, guildIcon = guild.ToSearchResult().icon };
        memory.seasonRewards.Add(reward);
        context.Push(ChannelType.user, nameof(UserEventType.GuildWarEndOfSeasonReward), new GuildWarEndOfSeasonRewardEventDto { seasonReward = reward });
    }

    /// <summary>
    /// Counts from 0 for the best guild and is below 0 if the guild isn't in the list.
    /// </summary>
    private int GetRank(int season, int wars) => GetRanks(season, wars).FindIndex(rank => rank.Guild.Id == guild.Id);

    /// <param name="wars">The number of wars that are over.</param>
    private List<(LocalGuild Guild, long Score)> GetRanks(int season, int wars)
    {
        // Real scores exist for the current season and the one before. For other seasons the
        // ranking is made of usual scores alone, for the own guild too.
        var fought = season == memory.season ? new(season, memory.seasonScore, memory.unusual) : season == memory.lastSeason?.season ? memory.lastSeason : null;
        // The own guild has its stored score, the others their usual one for each war plus the
        // differences from wars against the player's guild. The ID decides between equal scores,
        // so the order is stable.
        return [.. LocalGuild.GetAll(context)
            .Select(other => (other, Score: fought != null && other.Id == guild.Id ? fought.score : wars * GetUsualScore(other, season) + (fought?.unusual.GetValueOrDefault(other.Id) ?? 0)))
            .OrderByDescending(rank => rank.Score).ThenBy(rank => rank.other.Id, StringComparer.Ordinal)];
    }

    /// <summary>The usual score of a guild in a war of this season.</summary>
    private long GetUsualScore(LocalGuild of, int season)
    {
        // Other guilds are assumed to play at the last level that their own guild level allows,
        // with its share in percent.
        var factor = Rules.battlefieldConfig?.battlefieldLevels?.FindLast(level => (level.battlefieldEligibility?.minGuildLevel ?? 0) <= of.Level)?.scoreFactorPercent ?? 100;
        // For 30 members with 5 attempts this expects 105 attacks. At an average of 400 points and
        // a mean result of 0.6 they make 25200.
        var score = of.Count * Rules.maxAttempts * ShareOfAttempts * GuildWarsScoreCalculator.CalculateAverageScorePerBattle(Rules) * MostOfAverage / 2;
        // A factor from 0.8 to 1.2 makes guilds differ. It is seeded by guild and season, so it
        // stays the same for the whole season and can be multiplied by the number of wars.
        return (long)(score * factor / 100 * (0.8 + 0.4 * LocalContext.GetRandom($"{context.Seed}/{of.Id}/wars/{season}").NextDouble()));
    }
}
