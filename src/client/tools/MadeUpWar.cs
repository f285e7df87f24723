/*
 * Writes the state of a guild war straight into a player's data, as if a server had sent it.
 * BeginSeason comes first in each of the methods that start or end something: it provides the
 * guild and the schedule on which the rest builds. Prepare and Begin then create teams with
 * CreateTeam, change them to fit the moment, and store them as a live event through Add. EndWar
 * and EndSeason only add a reward. CreateLeaderboard, CreateStatus and CreateLog change nothing
 * and return answers, but need a player who is in a guild. Times are given in hours from now,
 * negative for the past.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>Puts the guild of a made-up player into a war with another one, for galleries and tests that need a certain moment of a war.</summary>
public static class MadeUpWar
{
    /// <summary>
    /// The level goes both into the event and into the making of the frontline, so the two agree.
    /// The season ties the schedule to the rewards and the leaderboard.
    /// </summary>
    private const int Level = 2, Season = 3;
    /// <summary>
    /// These name the sides when frontlines are made, and also serve as the guild ids of the teams
    /// in place of the real ones.
    /// </summary>
    private const string Friendly = "f", Enemy = "e";

    /// <summary>Opens guild wars to the player, in a season that began some days ago.</summary>
    /// <param name="isInGuild">Whether a player without a guild joins one.</param>
    /// <param name="hoursToNext">The hours until the war, or until its preparation if that has not begun; null if neither comes.</param>
    public static void BeginSeason(LocalPlayer player, GameContent content, GuildWarsStatus phase = GuildWarsStatus.None, double? hoursToNext = 20, bool isInGuild = true)
    {
        // Later steps read the current guild without a check for null, so a caller who passes
        // false for a player without a guild can use only the season itself.
        if (isInGuild && !player.Progression.guildProgression.IsInGuild()) MadeUpPlayer.JoinGuild(player);
        // Going through JSON makes a deep copy, so that the change below stays out of the content,
        // which others may use as well.
        var rules = JsonConvert.DeserializeObject<GlobalConfigDto>(JsonConvert.SerializeObject(content.Global))!;
        rules.general.enableGuildWarAt = default;
        player.Progression.FeatureUnlocker.UpdateGlobalConfig(rules);
        var now = Now(player);
        // The first war is over in each case: prepared from 96 to 72 hours ago, and fought until
        // 24 hours ago.
        List<GuildWarScheduleEntryDto> schedule = [Entry(1, GuildWarsStatus.Preparation, -96, -72), Entry(1, GuildWarsStatus.War, -72, -24)];
        // A running war has fixed times and ignores hoursToNext. In a preparation, hoursToNext is
        // its end and the start of the war, so it must stay below 58. Otherwise both are still to
        // come: with 20, the preparation lasts from hour 20 to 44 and the war from 44 to 92.
        if (phase == GuildWarsStatus.War) schedule.Add(Entry(2, phase, -12, 27));
        else if (phase == GuildWarsStatus.Preparation) schedule.AddRange([Entry(2, phase, -4, hoursToNext ?? 20), Entry(2, GuildWarsStatus.War, hoursToNext ?? 20, 58)]);
        else if (hoursToNext is { } hours) schedule.AddRange([Entry(2, GuildWarsStatus.Preparation, hours, hours + 24), Entry(2, GuildWarsStatus.War, hours + 24, hours + 72)]);
        // The third war starts its preparation at hour 60, after the second has ended at hour 27
        // or 58, so the phases do not overlap.
        if (phase != GuildWarsStatus.None) schedule.AddRange([Entry(3, GuildWarsStatus.Preparation, 60, 84), Entry(3, GuildWarsStatus.War, 84, 132)]);
        player.Data.guildWar.SyncFromPlayerState(new()
        {
            guildWarEligibility = new() { minPowerLevel = 1, minGuildLevel = 1 }, warSchedule = schedule,
            seasons =
            [
                new()
                {
                    // The season starts with its first preparation and lasts 336 hours, which is
                    // 14 days. Its result follows two hours after the end.
                    season = Season, seasonStartDate = Ms(-96), seasonEndDate = Ms(240), seasonResultExpectedOn = Ms(242),
                    endOfSeasonRewards = content.Server.guildWar.endOfSeasonRewards.ConvertAll(reward => new GuildWarSeasonEndRewardConfigDto { position = reward.position, chestId = reward.chestId }),
                },
            ],
        });

        // The time is read once above, so entries that meet at the same hour get exactly the same
        // millisecond.
        long Ms(double hours) => now.AddHours(hours).ToMillisSince1970Long();
        GuildWarScheduleEntryDto Entry(int number, GuildWarsStatus type, double from, double until) => new() { season = Season, phase = number, type = type, startDate = Ms(from), endDate = Ms(until) };
    }

    /// <summary>Begins the preparation, in which the guild's members take their places.</summary>
    /// <param name="isEnlisted">Whether the player has a place as well.</param>
    public static GuildWarsPreparationEventModuleData Prepare(LocalPlayer player, GameContent content, bool isEnlisted = false)
    {
        // This must come before the team is created, as it may be what brings the player into a
        // guild.
        BeginSeason(player, content, GuildWarsStatus.Preparation);
        GuildWarsPreparationEventModuleData module = new()
        {
            uuid = new("preparation"), config = content.Server.guildWar.config, battlefieldLevel = Level, team = CreateOwnTeam(player, content, withPlayer: isEnlisted), personalState = new() { teamIndex = 1 },
        };
        module.team.targets = null;
        // The hours also choose the member who acts, so the guild needs at least six members for
        // the entry of 5 hours ago.
        module.activityLogs = [Log<BattlefieldSelectedGuildWarActivityLogEntryDto>(player, 5, it => it.battlefieldLevel = Level),
            Log<PlayerClaimedZoneGuildWarActivityLogEntryDto>(player, 2, it => it.zone = new() { visualId = "gate" })];
        // The same hours as the second preparation in BeginSeason with its default of 20; change
        // both together.
        Add(player, "preparation", module, -4, 20);
        return module;
    }

    /// <summary>Begins a war in which both guilds have fought for half a day.</summary>
    /// <param name="isEnlisted">Whether the player defends a zone and has attacked.</param>
    public static GuildWarsEventModuleData Begin(LocalPlayer player, GameContent content, bool isEnlisted = true)
    {
        BeginSeason(player, content, GuildWarsStatus.War);
        // The enemies are up to 18 players of the content, with the ids "enemy0", "enemy1" and so
        // on, one of which the log below uses. The scores and attempts set next replace the full
        // number of attempts that CreateTeam gives.
        var (own, enemies) = (CreateOwnTeam(player, content, withPlayer: isEnlisted), CreateTeam(
            player, content, Enemy, "Dawn Company", "emblem_13",
            [.. content.Server.players.Take(18).Select((it, i) => new GuildMemberDto { userId = $"enemy{i}", displayName = it.name, avatarUnitId = it.avatar, role = "MEMBER", level = 9 })]));
        (own.currentScore, own.totalAttemptsLeft, enemies.currentScore, enemies.totalAttemptsLeft, enemies.timesWiped) = (12_400, 58, 9_750, 61, 0);
        var (front, second) = (enemies.defendingFrontline!.warZones![0], enemies.defendingFrontline.warZones[1]);
        // The first zone of the front loses up to five slots in each of its parts. The second zone
        // is only half way there: two slots beaten and the third one wounded.
        foreach (var part in front[0].GetParts()) Defeat(part, 5);
        Defeat(front[1].zonePart1!, 2);
        // Index 2 is the first slot that the call above leaves standing. Its first unit keeps a
        // third of its health, so 900 becomes 300.
        var wounded = front[1].zonePart1!.warZoneSlots![2];
        (wounded.attemptDebuff, wounded.attemptNumber, wounded.defendingUnits![0].remainingHp) = (2, 2, wounded.defendingUnits[0].remainingHp / 3);
        Defeat(own.defendingFrontline!.warZones![0][2].zonePart1!, 3);
        // Zones that no attack has reached are hidden.
        foreach (var zone in enemies.defendingFrontline.warZones.Skip(1).SelectMany(row => row).Except([second[0]]))
            (zone.revealed, zone.warZoneType, zone.zonePart1, zone.zonePart2, zone.activeZoneBuffs) = (false, null, null, null, []);
        // The arrow points at the zone with the wounded slot, where the fight goes on.
        enemies.targets = [new() { zoneId = front[1].zoneId, targetId = GuildWarTargetId.arrowId1 }];
        // The player's teamIndex of 1 refers to team1, so the own team has to stay there.
        GuildWarsEventModuleData module = new()
        {
            uuid = new("war"), config = content.Server.guildWar.config, battlefieldLevel = Level, team1 = own, team2 = enemies,
            personalState = new() { teamIndex = 1, participating = isEnlisted, participated = isEnlisted, attemptsLeft = isEnlisted ? 4 : 0 },
        };
        // The last entry overwrites the team and the member that Log has filled in, which makes it
        // a battle of the enemy.
        module.activityLogs =
        [
            Log<MarkTargetGuildWarActivityLogEntryDto>(player, 1, it => (it.zone, it.targetId) = (new() { visualId = "trenches" }, GuildWarTargetId.arrowId1)),
            Log<ZoneDestroyedGuildWarActivityLogEntryDto>(player, 2, it => (it.zone, it.totalAttempts) = (new() { visualId = "trenches" }, 11)),
            Log<BattleFinishedGuildWarActivityLogEntryDto>(player, 2, it => it.zone = new() { visualId = "trenches" }),
            Log<BattleFinishedGuildWarActivityLogEntryDto>(player, 4, it => (it.zone, it.teamIndex, it.userId) = (new() { visualId = "trenches" }, 2, "enemy1")),
        ];
        // These hours repeat those of the running war in BeginSeason, so that the event and the
        // schedule end together.
        Add(player, "war", module, -12, 27);
        return module;
    }

    /// <summary>Ends the second war of a season, whose reward waits for the player.</summary>
    public static void EndWar(LocalPlayer player, GameContent content, bool hasWon)
    {
        BeginSeason(player, content);
        var guild = player.Progression.guildProgression.GetCurrentGuildState()!;
        // The numbers add up and should be changed together. For a win, the breakdown gives 5,150
        // + 2,000 + 14,200 = 21,350; 150 percent of that is 32,025, and the bonus of 1,200 makes
        // 33,225. For a loss, 5,150 + 2,000 + 1,000 = 8,150, which becomes 12,225 without a bonus.
        // The opponent's 15,900 lies between the two scores.
        player.Data.guildWar.AddEndOfWarReward(new()
        {
            season = Season, phase = 2, numWarsInSeason = 4, win = hasWon, participated = true,
            rewardId = (hasWon ? content.Server.guildWar.config.warWinReward : content.Server.guildWar.config.warLossReward).GetStringValue(),
            guildWarCurrency = hasWon ? 420 : 180, yourGuildName = guild.Name, yourGuildIcon = guild.EmblemId, opponentGuildName = "Dawn Company", opponentGuildIcon = "emblem_13", score = hasWon ? 21_350 : 8_150,
            opponentScore = 15_900, scoreFactorPercent = 150, finalScore = hasWon ? 33_225 : 12_225, rank = hasWon ? 4 : 11, previousRank = 7, currentSeasonEndRewardId = hasWon ? "chestRankTop" : "chestRankMiddle",
            scoreBreakdown = new() { defeatingUnits = 5_150, eliminatingLineup = 2_000, eliminatingWarZones = hasWon ? 14_200 : 1_000, winnerTotalCollectionPowerBonus = hasWon ? 1_200 : 0 },
        });
    }

    /// <summary>
    /// Leaves a reward for the season before the current one, so the player is in season 3 while
    /// the result of season 2 waits.
    /// </summary>
    public static void EndSeason(LocalPlayer player, GameContent content)
    {
        BeginSeason(player, content);
        var guild = player.Progression.guildProgression.GetCurrentGuildState()!;
        player.Data.guildWar.AddEndOfSeasonReward(new() { season = Season - 1, rank = 2, participated = true, rewardId = "chestRankTop", guildName = guild.Name, guildIcon = guild.EmblemId });
    }

    // This is known only to the server

    public static GuildWarLeaderboardDto CreateLeaderboard(LocalPlayer player, GameContent content)
    {
        // Places count from 0. The top list has 0 to 14 and the local one 25 to 29, with the
        // player's guild in its middle, so no place is in both.
        const int OwnPlace = 27;
        var guild = player.Progression.guildProgression.GetCurrentGuildState()!;
        // The own guild is taken out, as it would otherwise turn up at other places too.
        var others = content.Server.guilds.Where(other => other.id != guild.Id).ToList();
        return new() { season = Season, guildPosition = OwnPlace, top = [.. Enumerable.Range(0, 15).Select(Entry)], local = [.. Enumerable.Range(OwnPlace - 2, 5).Select(Entry)] };

        // Guilds are used again when there are fewer than places, and the number of the round is
        // added to the id to keep it distinct. With 10 other guilds, place 23 is the guild at
        // index 3 with "2" after its id. At least one other guild is needed. Scores fall by 1,730
        // a place, to 49,290 for the player's guild.
        GuildWarLeaderboardEntryDto Entry(int place)
        {
            var other = others[place % others.Count];
            return new()
            {
                position = place, score = 96_000 - place * 1_730,
                guildDetails = place == OwnPlace ? new() { guildId = guild.Id, name = guild.Name, icon = guild.EmblemId } : new() { guildId = $"{other.id}{place / others.Count}", name = other.name, icon = other.emblem },
            };
        }
    }

    /// <summary>
    /// Spreads the members over many cases by their index. The used and unused units always add up
    /// to the total: at index 7 these are 5 and 17 of 22. Scores fall from 7,790 for the first
    /// member to 0 for the twentieth, and the last activity moves back with the square of the
    /// index, 63 minutes at index 3.
    /// </summary>
    public static GuildWarStatus CreateStatus(LocalPlayer player) => new()
    {
        MaxAttemptsPerPlayer = 5, FriendlyTeamPowerRatio = new() { current = 412_000, total = 500_000 }, EnemyTeamPowerRatio = new() { current = 301_000, total = 480_000 },
        Members = [.. player.Progression.guildProgression.GetCurrentGuildState()!.Members.Select((member, i) => new GuildWarMemberStatus
        {
            UserId = member.UserId, IsMe = member.IsMe, DisplayName = member.NullSafePlayerName(), AvatarData = member.avatar, Role = member.role, HasOptedIn = i % 7 != 6, HasLeftWar = i == 4,
            ClaimedPowerLevel = 12 - i % 5, LastActivity = TimeSpan.FromMinutes(i * i * 7), TotalAttemptsLeft = i % 6, TotalUnits = 24 - i % 5, ExhaustedUnits = 12 - i % 9, NonExhaustedUnits = 12 - i % 5 + i % 9,
            Score = (19 - i) * 410,
        })],
    };

    /// <summary>Returns the log of the current war, and a battle that a defender lost.</summary>
    public static GetGuildWarActivityLogsResponseDto CreateLog(LocalPlayer player)
    {
        var guild = player.Progression.guildProgression.GetCurrentGuildState()!;
        var heroes = player.Progression.UnitProgression.GetUnlockedUnits();
        // The entries of the running war come first, or none if there is no shared state. The
        // added battle has the last member of the guild as its defender, with up to five of the
        // player's own unlocked heroes.
        return new()
        {
            activityLogs =
            [
                .. player.Progression.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().State?.GetLatestActivityLogs() ?? [],
                Log<BattleFinishedGuildWarActivityLogEntryDto>(player, 1, it => (it.zone, it.score, it.defender) = (new() { visualId = "trenches" }, 650, new()
                {
                    userId = guild.Members[^1].UserId,
                    units = [.. heroes.Take(5).Select((hero, i) => new BattleFinishedGuildWarParticipantUnitActivityLogEntryDto { unitId = hero.Id, remainingHPBefore = 90, remainingHPAfter = i == 2 ? 40 : 0 })],
                })),
            ],
            playerData = guild.Members.ConvertAll(member =>
                new GuildWarActivityLogPlayerDataDto { userId = member.UserId, displayName = member.NullSafePlayerName(), avatarUnitId = member.avatar.AvatarId, avatarFrameId = member.avatar.FrameId }),
            guildData = [new() { guildId = guild.Id, teamIndex = 1, name = guild.Name, icon = guild.EmblemId }],
        };
    }

    /// <summary>
    /// The game's own server time is used and not the clock of the machine, so that the dates fit
    /// what the player's progression compares them with.
    /// </summary>
    private static DateTime Now(LocalPlayer player) => player.Progression.TimeSource.GetServerTimeUtcAsDateTime();

    /// <summary>
    /// Replaces whatever war or preparation the player had, so a test can go from Prepare to Begin
    /// with the same player. The list is changed directly, and PostSyncFromPlayerState must follow
    /// to let the data take notice of it.
    /// </summary>
    private static void Add(LocalPlayer player, string id, LiveEventProgressionDataModule module, double from, double until)
    {
        var now = Now(player);
        player.Data.liveEvents.liveEvents.RemoveAll(it => it.HasComponent<GuildWarsEventModuleData>() || it.HasComponent<GuildWarsPreparationEventModuleData>());
        player.Data.liveEvents.liveEvents.Add(new() { liveEventId = new(id), activeTimeSlot = new(now.AddHours(from), now.AddHours(until)), visibleUntil = now.AddHours(until), components = [module] });
        player.Data.PostSyncFromPlayerState();
    }

    /// <summary>
    /// A player without a place stays in the list of members and is only passed over when the parts
    /// are given out. Roles and levels are the same for all, whatever they are in the guild.
    /// </summary>
    private static GuildWarTeamDto CreateOwnTeam(LocalPlayer player, GameContent content, bool withPlayer)
    {
        var guild = player.Progression.guildProgression.GetCurrentGuildState()!;
        List<GuildMemberDto> members = guild.Members.ConvertAll(it => new GuildMemberDto
        {
            userId = it.UserId, displayName = it.NullSafePlayerName(), avatarUnitId = it.avatar.AvatarId, avatarFrameId = it.avatar.FrameId, role = "MEMBER", level = 9,
        });
        return CreateTeam(player, content, Friendly, guild.Name ?? "", guild.EmblemId ?? "", members, withPlayer ? null : guild.Me()?.UserId);
    }

    /// <param name="without">The id of a member without a place; null if all have one.</param>
    private static GuildWarTeamDto CreateTeam(LocalPlayer player, GameContent content, string side, string name, string emblem, List<GuildMemberDto> members, string? without = null)
    {
        var units = player.Progression.UnitProgression;
        var frontline = content.Server.guildWar.CreateFrontline(side, Level, units, new NullLogger());
        // Machines of war are left out, so they never stand among the heroes of a slot.
        var heroes = content.Config.units.lineup.Keys.Where(id => !units.IsMachineOfWar(id)).ToList();
        // Each member gets one part, from the front; the other parts are left to guards.
        foreach (var (i, (part, member)) in frontline.GetAllWarZones().SelectMany(zone => zone.GetParts()).Zip(members.Where(it => it.userId != without)).Index())
        {
            // Zip stops at the shorter side: surplus members get no part, and surplus parts keep
            // the units with which the frontline was created.
            part.occupiedByUserId = member.userId;
            foreach (var (number, slot) in (part.warZoneSlots ?? []).Index())
                for (var unit = 0; unit < slot.defendingUnits!.Count; unit++)
                {
                    // Gives neighbours different heroes, yet the same ones on each run. For member
                    // 2, slot 1 and unit 3 the sum is 14 + 5 + 3 = 22, which is index 2 among 20
                    // heroes. The units of one slot follow each other in the list, so none is
                    // repeated unless the list is shorter than the slot.
                    var hero = new UnitModelCappedAtProgressionIndex(units, units.GetUnit(heroes[(i * 7 + number * 5 + unit) % heroes.Count]), Rarity.Rare);
                    // Each unit starts with full health. Losses are therefore set afterwards, as
                    // Begin does.
                    slot.defendingUnits[unit] = new UnitModelWithHealth(hero, hero.GetStats().Health, isNpc: false).ToDefendingUnitDto();
                }
        }
        // Five attempts for each member, counting one without a place: 18 members have 90.
        return new() { guildWarGuildData = new() { guildId = side, guildName = name, icon = emblem, members = members }, defendingFrontline = frontline, totalMaxAttempts = members.Count * 5,
            totalAttemptsLeft = members.Count * 5 };
    }

    /// <summary>
    /// Beats the first slots of a part by taking the health of their units. A number above that of
    /// the slots beats them all, but the part must have slots.
    /// </summary>
    private static void Defeat(ZonePartDto part, int slots)
    {
        foreach (var unit in part.warZoneSlots!.Take(slots).SelectMany(slot => slot.defendingUnits!)) unit.remainingHp = 0;
    }

    private static T Log<T>(LocalPlayer player, int hoursAgo, Action<T> fill) where T : AGuildWarActivityLogEntryDto, new()
    {
        // The number of hours is also the index of the member, which gives entries of different
        // age different authors. It must be below the number of members.
        var entry = AGuildWarActivityLogEntryDtoExtensions.CreateActivityLogEntryDto<T>(player.Progression.guildProgression.GetCurrentGuildState()!.Members[hoursAgo].UserId);
        (entry.teamIndex, entry.createdOn) = (1, Now(player).AddHours(-hoursAgo).ToMillisSince1970Long());
        // This runs last, so the caller can replace the team and time set above as well as the
        // author.
        fill(entry);
        return entry;
    }
}
