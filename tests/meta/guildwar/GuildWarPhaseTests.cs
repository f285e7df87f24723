/*
 * Checks the preparation and war phases of a guild war by running the real progression classes
 * against faked services. GuildWarScene builds both phases on one shared state and a clock that
 * tests move by setting Now. A request is caught by the fake server, and the test plays the server
 * by calling the callback it was given, while news from other players goes in through Tell, as
 * JSON on a channel. Effects are then read from the phases, from the recorded calls and from the
 * short texts of Show and Logged. Order matters in a test: a question can be answered only after
 * it was asked, and Now must lie within the phase that is under test.
 */
using KalnBattle;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta.Tests;

/// <summary>
/// The player's guild and another one, a day of preparation and two of war. Zones are called by side, row and column: "f12" is a friendly one.
/// </summary>
internal sealed class GuildWarScene
{
    public const string Me = "me", Friend = "friend", Enemy = "enemy";
    /// <summary>
    /// Hours in the tests count from here: preparation runs from 0 to 24, war from 24 to 72.
    /// </summary>
    public static readonly DateTime Start = new(2030, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    public readonly TestLog Log = new();
    public readonly UserProgressionData Data = new();
    public readonly Fake<IGameEventService> Server = Fake<IGameEventService>.New();
    public readonly Fake<IGameServices> Account = Fake<IGameServices>.New();
    public readonly Fake<IUnitProgression> Units = Fake<IUnitProgression>.New();
    public readonly Fake<ILootProgression> Loot = Fake<ILootProgression>.New();
    public readonly Fake<IGuildProgression> Guild = Fake<IGuildProgression>.New();
    public readonly Fake<IResourceProgression> Resources = Fake<IResourceProgression>.New();
    public readonly Fake<IBattlePassProgression> Pass = Fake<IBattlePassProgression>.New();
    public readonly Fake<IQuestEventHandler> Quests = Fake<IQuestEventHandler>.New();
    private readonly Fake<IBattleReconciliationProgression> _reconciliation = Fake<IBattleReconciliationProgression>.New();
    public readonly GuildWarsPreparationEventModuleData PreparationData;
    public readonly GuildWarsEventModuleData WarData;
    public readonly GuildWarPreparationPhaseProgression Preparation;
    public readonly GuildWarPhaseProgression War;
    public readonly GuildWarProgression Seasons;
    public readonly LiveEventsProgression LiveEvents;
    public readonly TimeScheduler Scheduler;
    /// <summary>
    /// Filled while the constructor builds the channel progressions; Tell looks up its receiver
    /// here.
    /// </summary>
    private readonly Dictionary<ChannelType, IChannelEventHandler> _channels = [];
    /// <summary>
    /// The last number given out on each channel. It belongs to the scene and not to the phases, so
    /// it keeps rising even when a phase passes over a message.
    /// </summary>
    private readonly Dictionary<ChannelType, long> _sequences = [];
    /// <summary>
    /// The fake time source reads this at each call, so setting it moves the time for phases and
    /// scheduler alike. Nothing scheduled runs by that alone; a test calls Scheduler.Update for it.
    /// </summary>
    public DateTime Now = Start.AddHours(1);

    /// <summary>
    /// Both phases share this object, and many expected numbers come from it. A survivor loses 20
    /// percent, so 1000 becomes 800; the tower's buff adds 10 percent, the first hpPct value, so
    /// 1000 becomes 1100; an attack holds its slot for 10 minutes and must begin at least 15 before
    /// the end. Changing a value here changes the expectations of tests far below.
    /// </summary>
    private readonly GuildWarConfigDto _config = new()
    {
        activeEncounterLockedMinutes = 10, encounterStartDeadlineMinutes = 15, maxAttempts = 5, guildWarCurrencyPerUnitDefeat = 5, maxAttemptsLeftForAutoOptIn = 2,
        zoneTypeConfigs = new() { [new("field")] = new() { visualId = "Field" }, [new("tower")] = new() { visualId = "Tower", buffId = "near" } },
        buffs = new() { ["near"] = new() { abilityId = "EnvDefenderHealthBuff", scope = WarZoneBuffScope.Regional } },
        abilities = new() { ["EnvDefenderHealthBuff"] = new() { variables = new() { ["hpPct"] = ["10", "20"] } } },
        battlefieldConfig = new()
        {
            zoneTiers = [new() { npcUnitId = "npc", rarityCaps = [Rarity.Epic] }],
            battlefieldLevels = [new() { battlefieldLevel = 1, attemptDebuffPercent = 20, zoneTiers = [new() { warZoneType = new("field") }, new() { warZoneType = new("tower") }] }],
        },
    };

    public GuildWarScene()
    {
        // Units are known by id alone and have 1000 health until a test replaces GetStats. The
        // player owns the heroes a and b and one machine, so two attacks are enough to tire
        // everybody who can fight.
        Units.On(nameof(IUnitProgression.GetUnit), arguments => Unit((string)arguments[0]!)).On(nameof(IUnitProgression.GetUnitOfAnyKind), arguments => Unit((string)arguments[0]!))
            .On(nameof(IUnitProgression.GetStats), _ => new UnitStats { Health = 1000 }).On(nameof(IUnitProgression.InitStaticStats), arguments => arguments[1])
            .On(nameof(IUnitProgression.GetUnlockedUnits), _ => new List<IUnitModel> { Unit("a"), Unit("b") })
            .On(nameof(IUnitProgression.GetUnlockedUnitsAndMachines), _ => new List<IUnitModel> { Unit("a"), Unit("b"), Unit("machine") });
        // Team runs once for each phase, so the friendly front lines of preparation and war are
        // separate objects, and a claim in one does not show in the other unless a test hands the
        // team over.
        PreparationData = new() { uuid = new("prep"), config = _config, battlefieldLevel = 1, team = Team('f', Me, Friend) };
        WarData = new()
        {
            uuid = new("war"), config = _config, battlefieldLevel = 1, team1 = Team('e', Enemy), team2 = Team('f', Me, Friend),
            personalState = new() { teamIndex = 2, participating = true, attemptsLeft = 5 },
        };
        // The enemy's back row, e10 and e11, starts hidden and without parts, as a player sees it
        // who has not got that far. Tests can therefore attack e00 and e01 only, unless they
        // reveal more.
        foreach (WarZoneDto hidden in WarData.team1.defendingFrontline!.warZones![1]) (hidden.revealed, hidden.zonePart1, hidden.zonePart2) = (false, null, null);
        Add("l1", PreparationData, 0, 24);
        Add("l2", WarData, 24, 72);

        // Both forms of server time come from Now through lambdas, so they cannot drift apart and
        // follow later changes.
        var time = Fake<ITimeSource>.New().On(nameof(ITimeSource.GetServerTimeUtcAsDateTime), _ => Now).On(nameof(ITimeSource.GetServerTime), _ => Now.ToMillisecondTimestamp<Server>());
        // The scheduler is created inside this expression and kept in a field, because tests must
        // drive the very instance that the phases were given.
        MetaServices services = MetaServices.Quiet with
        {
            Server = Server.Object, Account = Account.Object, Quests = Quests.Object, Logger = Log, Time = time.Object, State = Data, Scheduler = Scheduler = new(time.Object),
            PlayerServer = Fake<IPlayerEventService>.New().On(nameof(IPlayerEventService.GetLoginUserId), _ => Me).Object,
        };
        // Must exist before the two phases and the channel progressions, which all take it to find
        // the event they belong to.
        LiveEvents = new(Data.liveEvents, services.Save, time.Object, Server.Object, Log, new());
        IFeatureUnlocker unlocker = Fake<IFeatureUnlocker>.New().On(nameof(IFeatureUnlocker.HasUnlockedGuildWar), _ => true).Object;
        War = new(LiveEvents, services, BattleServices.Quiet with { Units = Units.Object, Loot = Loot.Object, Resources = Resources.Object, BattlePass = Pass.Object, Reconciliation = _reconciliation.Object }, unlocker, Guild.Object);
        Preparation = new(LiveEvents, services, unlocker, Guild.Object, Units.Object, Placeholder.Of<IProductProgression>());
        // This fake has to be ready before the next three objects are built. They are thrown away
        // at once, and what remains of them is the handler that each registers here.
        var channels = Fake<IChannelManager>.New().On(nameof(IChannelManager.AddChannelEventListener), arguments => _channels[(ChannelType)arguments[0]!] = (IChannelEventHandler)arguments[1]!);
        _ = new GuildWarPhaseChannelProgression(channels.Object, services, War, LiveEvents);
        _ = new GuildWarsPreparationChannelProgression(channels.Object, services, Preparation, LiveEvents);
        _ = new UserChannelProgression(channels.Object, services, TestFeatures.With(War), Data.guildWar);
        // Shares Data.guildWar with the user channel progression above, which is how a reward told
        // on that channel becomes claimable here.
        Seasons = new(
            Data.guildWar, services, Placeholder.Of<IProductProgression>(), Resources.Object, Placeholder.Of<IGuildWarDelegate>(), Guild.Object);
        // Comes last, when everything built on Data exists. Tests call it again to act out a new
        // sync from the server.
        Data.PostSyncFromPlayerState();
    }

    /// <summary>
    /// Takes hours after Start. An event stays visible no longer than it is active, so nothing of a
    /// phase lingers after its slot.
    /// </summary>
    private void Add(string id, LiveEventProgressionDataModule module, int from, int to) => Data.liveEvents.liveEvents.Add(new()
    {
        liveEventId = new(id), activeTimeSlot = new(Start.AddHours(from), Start.AddHours(to)), visibleUntil = Start.AddHours(to), components = [module],
    });

    /// <summary>
    /// Property getters are recorded under their accessor name, hence "get_" before Id; events work
    /// the same way with "add_".
    /// </summary>
    public static IUnitModel Unit(string id) => Fake<IUnitModel>.New().On("get_" + nameof(IUnitModel.Id), _ => id).On(nameof(IUnitModel.GetStats), _ => new UnitStats { Health = 1000 }).Object;

    private static DefendingUnitDto Defender() => new() { unitInfo = new() { id = "npc", stats = new() { health = 1000 } }, maxHp = 1000, remainingHp = 1000, isNpc = true };
    /// <summary>
    /// One slot with two guards, which is why attacks and completion messages in the tests carry
    /// two healths.
    /// </summary>
    private static ZonePartDto Part() => new() { warZoneSlots = [new() { defendingUnits = [Defender(), Defender()] }] };

    /// <summary>Two rows of two zones. The tower makes its neighbours stronger.</summary>
    private static GuildWarTeamDto Team(char side, params string[] members) => new()
    {
        guildWarGuildData = new() { members = [.. members.Select(member => new GuildMemberDto { userId = member })] }, totalMaxAttempts = 10, totalAttemptsLeft = 10,
        defendingFrontline = new()
        {
            warZones = [.. Enumerable.Range(0, 2).Select(y => Enumerable.Range(0, 2).Select(x => new WarZoneDto
            {
                zoneId = $"{side}{y}{x}", revealed = true, warZoneType = new(x + y == 0 ? "tower" : "field"), zonePart1 = Part(), zonePart2 = Part(),
            }).ToList())],
        },
    };

    /// <summary>
    /// Six hours into the war, far from both of its ends, so that no deadline interferes.
    /// </summary>
    public void GoToWar() => Now = Start.AddHours(30);

    /// <summary>
    /// Content passes through JSON, so anonymous objects with the right field names will do and
    /// missing fields take their defaults. The number goes up by one per message and channel, which
    /// makes two equal messages still two different events. The type is turned into text, so a
    /// plain string can stand for a type outside the enums.
    /// </summary>
    public void Tell(ChannelType channel, object type, string? user, object content) => _channels[channel].HandleOnChannelEventReceived(new()
    {
        type = $"{type}", seq = _sequences[channel] = _sequences.GetValueOrDefault(channel) + 1, sourceUser = new() { userId = user }, requestId = "r",
        _content = JsonConvert.SerializeObject(content),
    });

    /// <summary>What the player did, as the server hears it.</summary>
    public List<object?[]> Sent(string operation) => Server.Calls.FindAll(call => call.Operation == operation).ConvertAll(call => call.Arguments);
    /// <summary>
    /// The callback is the last argument of the latest such call. Calling it with null means that
    /// the server agreed, and with an error object that it refused. Fails if nothing was sent.
    /// </summary>
    public EventCallback Question(string operation) => (EventCallback)Sent(operation)[^1][^1]!;

    /// <summary>
    /// Gives "user: id remaining/max id remaining/max" for the first slot. A part that nobody holds
    /// has an empty user, so its text begins with the colon.
    /// </summary>
    public static string Show(ZonePartDto? part) => $"{part!.occupiedByUserId}: " + string.Join(" ", part.warZoneSlots![0].defendingUnits!.Select(unit => $"{unit.unitInfo.id} {unit.remainingHp}/{unit.maxHp}"));
    /// <summary>
    /// The preparation is asked first. Enemy zones are unknown to it, and during the war it no
    /// longer answers for friendly ones, so those are read from the war.
    /// </summary>
    public string Show(string zone, int part = 0) => Show((Preparation.GetWarZone(zone) ?? War.GetWarZone(zone))!.GetWarZonePart(part));
    /// <summary>
    /// The newest entry comes first, so expected lists read backwards in time. A phase without a
    /// log gives an empty list.
    /// </summary>
    public List<string> Logged(IGuildWarsSharedState phase) => phase.GetLatestActivityLogs()?.ConvertAll(entry => $"{entry.type} {entry.userId}") ?? [];

    /// <summary>The hero who fights next.</summary>
    public string Attacker = "a";

    /// <summary>The player attacks; it leaves so much health to the defenders.</summary>
    public (TempBattleData Battle, EventCallback<CompleteGuildWarLocationResponseDto> Answer, Task<CompleteGuildWarsBattleGameEventResult> Result) Attack(
        string zone, int part, params int[] healths)
    {
        TempBattleData? battle = null;
        // Loading only asks the server. The callback that fills battle runs when the question on
        // the next line is answered, so these lines cannot change places.
        War.LoadBattle(zone, part, 0, "war", [], (result, _) => battle = ((StartBattleSuccessResult)result).Data);
        Question(nameof(IGameEventService.LoadGuildWarsLocation))(null);
        War.StartBattle(zone, part, 0, "war", [Attacker], battle!, "machine");
        Assert.Equal((Attacker, "machine"), (battle!.Units!.Single().heroId, battle.MachineOfWar?.heroId));
        // The started battle must be the last thing noted for reconciliation, so that one broken
        // off can be recognised later.
        Assert.Equal(nameof(IBattleReconciliationProgression.StartBattle), _reconciliation.Calls[^1].Operation);
        // The numbers come back in the tests: 2 ammo used, one of two own units at 0 health and so
        // one lost, and 7 experience for the attacker. The healths of the defenders follow the
        // order of the slot, one for each.
        BattleEnd end = new(
            battle!, Fake<IBattleStatisticQuery>.New().On(nameof(IBattleStatisticQuery.GetHumanPlayerAmmoUsed), _ => 2).Object, [new() { remainingHP = 0 }, new() { remainingHP = 5 }], [.. healths.Select(health => new BattleEndHealthDto { remainingHP = health })],
            new() { [Attacker] = 7 });
        // The local effects happen in this call, but the task stays open until the caller of
        // Attack invokes the returned Answer. Awaiting Result before that would never end.
        var result = War.CompleteBattle(zone, part, 0, "war", end, Rarity.Epic).Answer;
        // Otherwise the next start would report it as left.
        Assert.Equal(nameof(IBattleReconciliationProgression.ClearReconciliationData), _reconciliation.Calls[^1].Operation);
        // It counts once, however often somebody says that it is over.
        War.CompleteBattle(zone, part, 0, "war", end, Rarity.Epic);
        return (battle!, (EventCallback<CompleteGuildWarLocationResponseDto>)Sent(nameof(IGameEventService.CompleteGuildWarsLocation))[^1][^1]!, result);
    }
}

public class GuildWarPreparationTests
{
    /// <summary>
    /// xUnit creates the class anew for each test, so no test sees what another did to its scene.
    /// </summary>
    private readonly GuildWarScene _scene = new();

    private GuildWarPreparationPhaseProgression Phase => _scene.Preparation;

    /// <summary>
    /// Claims part 0 of a zone and plays the server's answer. Without an error code the server
    /// agrees.
    /// </summary>
    private ClaimWarZoneResult? Claim(string zone, string? error = null)
    {
        ClaimWarZoneResult? result = null;
        Phase.ClaimWarZone(zone, 0, answer => result = answer);
        // A result that is already there means that the phase decided by itself and sent nothing,
        // so there is no question to answer.
        if (result == null) _scene.Question(nameof(IGameEventService.OccupyGuildWarZonePart))(error == null ? null : new() { errorCode = error });
        return result;
    }

    /// <summary>
    /// Follows one part through its whole life: refused, taken, armed, left, and taken again with
    /// the old line-up.
    /// </summary>
    [Fact]
    public void MembersTakeAPartFillItAndLeaveItToTheGuards()
    {
        // One code has a result of its own, and an unknown one falls back to Other. Neither may
        // leave the player with a part, which the check for null below confirms.
        Assert.Equal(ClaimWarZoneResult.Occupied, Claim("f01", "GUILD_WAR_PREP_PART_OCCUPIED"));
        Assert.Equal(ClaimWarZoneResult.Other, Claim("f01", "anything"));
        Assert.Null(Phase.FindMyZonePart());
        Assert.Equal(ClaimWarZoneResult.Success, Claim("f01"));
        // Taking a part changes its owner but not its guards. They are at a flat 1000 although the
        // tower f00 stands beside them, because nothing has applied the buffs in this scene yet.
        Assert.Equal("me: npc 1000/1000 npc 1000/1000", _scene.Show("f01"));

        Phase.SetDefensiveLineUps([[Phase.GetGuildWarUnit(GuildWarScene.Unit("a"), isNpc: false, "f01"), Phase.GetDefaultNpc("f01")!]], [Phase.GetGuildWarUnit(GuildWarScene.Unit("machine"), isNpc: false, "f01")]);
        // The server gets ids, one list for each slot, and null where a guard stands.
        Assert.Equal(["a", null], Assert.Single((List<List<string?>>)_scene.Sent(nameof(IGameEventService.SetDefensiveLineups))[0][1]!));
        Phase.LeaveWarZone();
        Assert.Single(_scene.Sent(nameof(IGameEventService.LeaveGuildWarZonePart)));
        // Leaving clears the owner and puts guards back in both places, so no hero defends a part
        // that nobody holds.
        Assert.Equal(": npc 1000/1000 npc 1000/1000", _scene.Show("f01"));

        // They come back with whoever takes a part next, and are as strong as that zone makes them.
        Phase.SwapWarZones("f00", "f11");
        // The swap works out the buffs anew. The tower now stands where f11 was, still next to
        // f01, and 1000 plus 10 percent is 1100.
        Assert.Equal(": npc 1100/1100 npc 1100/1100", _scene.Show("f01"));
        Assert.Equal(ClaimWarZoneResult.Success, Claim("f01"));
        // The claim named no heroes: a, the guard and the machine come from the line-up set before
        // leaving, and a gets the zone's bonus too.
        Assert.Equal(("me: a 1100/1100 npc 1100/1100", "machine"), (_scene.Show("f01"), Phase.FindMyZonePart()!.warZoneSlots![0].defendingMachineOfWar?.unitInfo.id));
        Phase.LeaveWarZone();
        Assert.Equal((": npc 1100/1100 npc 1100/1100", null), (_scene.Show("f01"), Phase.GetWarZone("f01")!.zonePart1!.warZoneSlots![0].defendingMachineOfWar));
        Assert.Equal(ClaimWarZoneResult.Success, Claim("f01"));
        // Three claims and two departures. Refused claims, line-ups and swaps of zones write
        // nothing here.
        Assert.Equal(["playerClaimedZone me", "playerLeftZone me", "playerClaimedZone me", "playerLeftZone me", "playerClaimedZone me"], _scene.Logged(Phase));
        _scene.GoToWar();
        // The preparation is over, so the phase refuses without asking. Had it asked, Claim would
        // have answered with consent and the result would be Success.
        Assert.Equal(ClaimWarZoneResult.Other, Claim("f01"));
    }

    /// <summary>Whom the zone holds back is no stronger there; the machine stands with them, and leaves when another line-up comes without one.</summary>
    [Fact]
    public void DefendersAreAsStrongAsTheirZoneAllows()
    {
        Claim("f01");
        // Line-ups are remembered as ids, with null for a guard, in the same form in which they
        // are sent.
        _scene.PreparationData.personalState.previousLineups = [["a", null]];
        // Lower than the 1000 that the unit itself reports, so the test can tell which of the two
        // counts.
        _scene.Units.On(nameof(IUnitProgression.GetStats), _ => new UnitStats { Health = 300 });
        Phase.LeaveWarZone();
        Claim("f01");
        // The hero takes the 300 that GetStats gives for this zone, while the guard beside him
        // keeps his own 1000.
        Assert.Equal("me: a 300/300 npc 1000/1000", _scene.Show("f01"));
        // The tier of the zone caps rarity at Epic, so a level limit must be looked up for Epic
        // and not for the hero's own rarity.
        Assert.All(_scene.Units.Calls.Where(call => call.Operation == nameof(IUnitProgression.GetMaxProgressionLevelForRarity)), call => Assert.Equal(UnitRarity.Epic, call.Arguments[0]));
        UnitModelWithHealth Unit(string id) => Phase.GetGuildWarUnit(GuildWarScene.Unit(id), isNpc: false, "f01");
        // One hero replaces both earlier defenders: a new line-up is taken whole and not merged
        // with the old one.
        Phase.SetDefensiveLineUps([[Unit("b")]], [Unit("machine")]);
        // Held on purpose across the next line-up: the check on it after that shows that the slot
        // is changed in place.
        WarZoneSlotDto slot = Phase.FindMyZonePart()!.warZoneSlots![0];
        Assert.Equal(("b", "machine"), (slot.defendingUnits!.Single().unitInfo.id, slot.defendingMachineOfWar?.unitInfo.id));
        Assert.Equal(["machine"], (List<string?>)_scene.Sent(nameof(IGameEventService.SetDefensiveLineups))[0][2]!);
        Phase.SetDefensiveLineUps([[Unit("b")]], [null]);
        Assert.Null(slot.defendingMachineOfWar);
        // Who grows meanwhile defends as he is then.
        _scene.Units.On(nameof(IUnitProgression.GetStats), _ => new UnitStats { Health = 400 });
        // No line-up was set after the stats changed, so the new 400 is worked out when the zone
        // is read. Index 1 is f01, the second zone of the first row.
        Assert.StartsWith("me: b 400/400", GuildWarScene.Show(Phase.GetWarZone(FrontLineAffiliation.Friendly, 1)!.zonePart1));
    }

    /// <summary>Zones and members change places; the server tells everybody what came of it.</summary>
    [Fact]
    public void LeadersMoveZonesAndMembers()
    {
        Phase.SwapWarZones("f00", "f11");
        // The last argument is the member in the target part, null here because the part is free.
        Phase.SwapPlayers("f00", 0, "me", "f11", 1, null);
        Assert.Equal(["prep", "f00", "f11"], Assert.Single(_scene.Sent(nameof(IGameEventService.SwapGuildWarZones))));
        Assert.Equal(["prep", "f00", 0, "me", "f11", 1, null], Assert.Single(_scene.Sent(nameof(IGameEventService.MoveGuildWarMember))));
        object joined = new { guildWarPrepId = "prep", member = new { userId = "new" } };
        // The two messages have different sequence numbers, so it is the user id that must keep
        // the member from being listed twice.
        for (int i = 0; i < 2; i++) _scene.Tell(ChannelType.guildWarPrep, GuildWarsPreparationEventType.GuildWarMemberJoined, "new", joined);
        Assert.Single(_scene.PreparationData.team!.guildWarGuildData!.members!, member => member.userId == "new");
    }

    /// <summary>
    /// Line-ups arrive with their plain health, and the receiver adds what the zone gives. If it
    /// did not, others' defenders would look weaker than they are.
    /// </summary>
    [Fact]
    public void LineUpsOfOthersAreAsStrongAsTheirZoneMakesThem()
    {
        // Needed to have the buffs applied at all; f10 is then a neighbour of the tower.
        Phase.SwapWarZones("f00", "f11");
        // Slots hold lists of units, hence the nested arrays. One unit is sent for a slot of two,
        // which shows how the two messages below differ.
        object Units(string id) => new[] { new[] { new { unitInfo = new { id, stats = new { health = 1000 } }, maxHp = 1000, remainingHp = 1000 } } };
        void Tell(GuildWarsPreparationEventType type, object content) => _scene.Tell(ChannelType.guildWarPrep, type, GuildWarScene.Friend, content);
        Tell(GuildWarsPreparationEventType.GuildWarPreparationWarZoneOccupied, new { guildWarPrepId = "prep", warZoneId = "f10", partIndex = 0, lineups = Units("c") });
        // A claim fills places from the front and leaves the guard in the second one. The 1000
        // from the message has become 1100.
        Assert.Equal("friend: c 1100/1100 npc 1100/1100", _scene.Show("f10"));
        Tell(GuildWarsPreparationEventType.GuildWarPreparationDefensiveLineupsSet, new { guildWarPrepId = "prep", lineups = Units("d") });
        // A line-up that is set replaces the slot, so d stands alone and the guard is gone.
        Assert.Equal("friend: d 1100/1100", _scene.Show("f10"));
    }

    /// <summary>
    /// Goes through the messages in order and counts their numbers along the way, so a Tell added
    /// in the middle shifts the expected sequences.
    /// </summary>
    [Fact]
    public void WhatOthersDoIsHeardOnce()
    {
        void Tell(GuildWarsPreparationEventType type, string user, object content) => _scene.Tell(ChannelType.guildWarPrep, type, user, content);
        object occupied = new { guildWarPrepId = "prep", warZoneId = "f10", partIndex = 1 };
        Tell(GuildWarsPreparationEventType.GuildWarPreparationWarZoneOccupied, GuildWarScene.Me, occupied);
        // The player's own message is passed over, because his claim was already applied when the
        // server answered it. Here he never claimed, so the part stays free.
        Assert.StartsWith(":", _scene.Show("f10", 1));
        Tell(GuildWarsPreparationEventType.GuildWarPreparationWarZoneOccupied, GuildWarScene.Friend, occupied);
        Assert.StartsWith("friend:", _scene.Show("f10", 1));
        Assert.Equal(2, Phase.GetLastGuildWarPrepChannelSequence());

        // A move carries both parts as they are afterwards, and they are taken as they come.
        // partIndex2 is left out below and so is 0.
        ZonePartDto mine = new() { occupiedByUserId = GuildWarScene.Me, warZoneSlots = [] }, free = new() { warZoneSlots = [] };
        Tell(GuildWarsPreparationEventType.GuildWarPreparationMemberMoved, GuildWarScene.Friend, new { guildWarPrepId = "prep", warZoneId1 = "f10", partIndex1 = 1, part1 = free, warZoneId2 = "f11", part2 = mine });
        Assert.Equal("f11", Phase.GetMyWarZone()!.Value.WarZone.zoneId);
        Tell(GuildWarsPreparationEventType.GuildWarPreparationWarZoneOccupied, GuildWarScene.Friend, new { guildWarPrepId = "prep", warZoneId = "f01", partIndex = 1 });
        Assert.StartsWith("friend:", _scene.Show("f01", 1));
        Tell(GuildWarsPreparationEventType.GuildWarMemberLeft, GuildWarScene.Friend, new { guildWarPrepId = "prep" });
        Assert.Null(Phase.GetGuildMember(GuildWarScene.Friend));
        // Whoever leaves the guild also gives up his part, or it would belong to somebody who is
        // no longer a member.
        Assert.StartsWith(":", _scene.Show("f01", 1));
        // The departure adds no entry, and neither did the player's own message at the start.
        Assert.Equal(["playerClaimedZone friend", "playerMoved friend", "playerClaimedZone friend"], _scene.Logged(Phase));

        Tell(GuildWarsPreparationEventType.GuildWarPreparationWarZoneOccupied, GuildWarScene.Friend, new { guildWarPrepId = "last week" });
        Assert.Equal("Warning Got channel event for a guild war prep phase that is not currently active: last week!=prep", _scene.Log.Lines[^1]);
        // The message about last week was the sixth, yet the number stays at 5: what belongs to
        // another phase is not counted as heard.
        Assert.Equal(5, Phase.GetLastGuildWarPrepChannelSequence());

        // What only moves the channel's number on is about no phase.
        _scene.Tell(ChannelType.guildWarPrep, "Dummy", null, new { });
        // Still the old warning, so the seventh message raised none, although it names no phase.
        // Its number is taken over, from 5 straight to 7.
        Assert.EndsWith("last week!=prep", _scene.Log.Lines[^1]);
        Assert.Equal(7, Phase.GetLastGuildWarPrepChannelSequence());
    }

    /// <summary>
    /// Picking a level only asks. The level changes after the channel has reported it and the new
    /// data has been fetched.
    /// </summary>
    [Fact]
    public void AnotherBattlefieldBringsEverythingAnew()
    {
        Phase.PickBattlefieldLevel(2);
        Assert.Equal(2, Assert.Single(_scene.Sent(nameof(IGameEventService.PickBattlefieldLevel)))[1]);
        Assert.Equal(1, Phase.GetBattlefieldLevel());
        // Sent by the player himself and still acted upon, unlike a claim, because he too needs
        // the new front line.
        _scene.Tell(ChannelType.guildWarPrep, GuildWarsPreparationEventType.GuildWarBattlefieldUpdated, GuildWarScene.Me, new { guildWarPrepId = "prep" });
        var answer = (EventCallback<FetchGuildWarPreparationDataResponseDto>)_scene.Sent(nameof(IGameEventService.FetchGuildWarPreparationData))[0][^1]!;
        answer(new() { battlefieldLevel = 2, team = new(), lastGuildWarEventId = 9 }, null);
        // The fetched data brings its own last event id, so the sequence jumps to 9 although the
        // channel has sent one message. Older messages are already contained in the data.
        Assert.Equal((2, 9L), (Phase.GetBattlefieldLevel(), Phase.GetLastGuildWarPrepChannelSequence()));
        Assert.Equal(["battlefieldSelected me"], _scene.Logged(Phase));
    }
}

public class GuildWarPhaseTests
{
    private readonly GuildWarScene _scene = new();

    private GuildWarPhaseProgression War => _scene.War;

    /// <summary>
    /// Runs before each test. Those that need the preparation set the clock back themselves.
    /// </summary>
    public GuildWarPhaseTests() => _scene.GoToWar();

    private sealed class Listener : IGuildWarsStateChangedListener
    {
        public int Calls;
        public void HandleOnGuildWarsStateChanged() => Calls++;
    }

    /// <summary>No server says it, and what can be done on an open page ends with the phase.</summary>
    [Fact]
    public void WhoeverLooksOnHearsThatAPhaseIsOver()
    {
        _scene.Now = GuildWarScene.Start.AddHours(23);
        // Syncs at an hour when the preparation is still active, so that its end lies ahead and
        // can be scheduled.
        _scene.Data.PostSyncFromPlayerState();
        _scene.Scheduler.Update();
        Listener listener = new();
        _scene.Preparation.RegisterStateChangeListener(listener);
        // The phase ends at hour 24. Nothing is heard just before, one call comes just after, and
        // a later update must not repeat it.
        foreach (var (hours, calls) in ((double, int)[])[(23.9, 0), (24.1, 1), (24.2, 1)])
        {
            _scene.Now = GuildWarScene.Start.AddHours(hours);
            _scene.Scheduler.Update();
            Assert.Equal(calls, listener.Calls);
        }
    }

    /// <summary>
    /// Walks through both phases with one fetcher, which picks the phase that is active at the time
    /// and gives None when neither is.
    /// </summary>
    [Fact]
    public async Task AWarGoesFromItsPreparationToItsReward()
    {
        _scene.Now = GuildWarScene.Start.AddHours(1);
        SharedGuildWarsStateFetcher phases = new(War, _scene.Preparation);
        Assert.Equal(GuildWarsStatus.Preparation, phases.GetSharedGuildWarsState().Status);
        _scene.Preparation.ClaimWarZone("f01", 0, _ => { });
        _scene.Question(nameof(IGameEventService.OccupyGuildWarZonePart))(null);
        // The server arms the front line with what was prepared.
        _scene.WarData.team2 = _scene.PreparationData.team;
        _scene.GoToWar();
        Assert.Equal(GuildWarsStatus.War, phases.GetSharedGuildWarsState().Status);
        // The zone claimed in the preparation is the player's in the war, since both phases now
        // hold the same team object.
        Assert.Equal("f01", War.GetMyWarZone()!.Value.WarZone.zoneId);
        (_, var answer, var result) = _scene.Attack("e01", 0, 0, 0);
        // Completes the task that Attack left open, so it has to come before the await.
        answer(new() { scores = new() { score = 50, totalTeamScore = 50 }, participated = true }, null);
        Assert.Equal(50, (await result).ScoreBreakdown.scoreGained);
        Assert.Single(_scene.Sent(nameof(IGameEventService.StartGuildWarsLocation)));

        _scene.Now = GuildWarScene.Start.AddHours(73);
        Assert.Equal(GuildWarsStatus.None, phases.GetSharedGuildWarsState().Status);
        _scene.Tell(ChannelType.user, UserEventType.GuildWarEndOfWarReward, null, new { warReward = new { season = 1, phase = 2, guildWarCurrency = 40, win = true } });
        // The reward is named by season and phase when it is claimed, and after that it is no
        // longer offered.
        GuildWarEndOfWarRewardDto reward = _scene.Seasons.GetNextClaimableEndOfWarReward()!;
        Assert.Equal(40, Assert.Single(_scene.Seasons.ClaimEndOfWarReward(reward.season, reward.phase)!.Rewards).Reward!.Amount);
        Assert.Null(_scene.Seasons.GetNextClaimableEndOfWarReward());
    }

    /// <summary>
    /// Separates what happens at once from what waits for the answer: attempts and healths change
    /// when the battle ends, while the debuff and the rewards are checked after the server has
    /// spoken.
    /// </summary>
    [Fact]
    public async Task AnAttackWeakensWhoeverSurvivesIt()
    {
        (_, var answer, var result) = _scene.Attack("e01", 0, 570, 0);
        Assert.Equal((4, 9), (War.GetAttemptsLeft(), War.GetTeamData(FrontLineAffiliation.Friendly)!.totalAttemptsLeft));
        Assert.Equal(": npc 570/1000 npc 0/1000", _scene.Show("e01"));
        // One defender still stands, and each is worth 5.
        Assert.Equal(5, War.GetPossibleRewardForBattle("e01", 0, 0)!.Value.MaxAmount);
        answer(new() { scores = new() { score = 30, totalTeamScore = 80 }, participated = true, participatedBattle = true, currencyReward = new() { amount = 5 } }, null);
        // The survivor loses 20 percent of both numbers: 570 becomes 456 and 1000 becomes 800. The
        // fallen one keeps his maximum of 1000.
        Assert.Equal(": npc 456/800 npc 0/1000", _scene.Show("e01"));
        Assert.Equal((true, 30, 1), ((await result).Success, (await result).ScoreBreakdown.scoreGained, (await result).AttemptDebuffInfo!.AttemptDebuffCounter));
        Assert.Equal((80, true), (War.GetTeamData(FrontLineAffiliation.Friendly)!.currentScore, War.HasParticipated()));
        Assert.Single(_scene.Loot.Calls);
        // The 2 that the battle statistic reported is taken from the machine's ammo.
        Assert.Equal([ResourceType.machinesOfWarAmmo, 2], Assert.Single(_scene.Resources.Calls).Arguments);
        Assert.Equal(["a", 7], _scene.Units.Calls.Single(call => call.Operation == nameof(IUnitProgression.GrantXpLocally)).Arguments[..2]);
        Assert.Single(_scene.Pass.Calls);
        Assert.Equal([GameMode.GuildWars, BattleOutcome.Win], Assert.Single(_scene.Quests.Calls).Arguments[..2]);
        WarZoneSlotDto slot = War.GetWarZoneSlot("e01", 0, 0)!;
        // One own unit ended at 0 health and counts as lost. The encounter is cleared, or the zone
        // would stay closed to the next attack.
        Assert.Equal((1, 1, null), (slot.attemptNumber, slot.unitsLost, slot.activeEncounter));

        // Who has fought is tired, and a late answer lowers no score.
        Assert.Equal("b", Assert.Single(War.GetUsableAndExhaustedUnits(includeMachinesOfWar: true).Usable).Id);
        // The hero a is tired by now, so the second attack needs another one.
        _scene.Attacker = "b";
        (_, answer, result) = _scene.Attack("e01", 0, 0, 0);
        // 70 is below the 80 already known, as when answers overtake each other. The team's score
        // keeps the higher value.
        answer(new() { scores = new() { totalTeamScore = 70 }, participatedBattle = true }, null);
        // Nobody survived, so there is no one to weaken.
        Assert.Null((await result).AttemptDebuffInfo);
        Assert.Equal(80, War.GetTeamData(FrontLineAffiliation.Friendly)!.currentScore);
        Assert.Equal("me", slot.defeatedByUserId);
        Assert.Empty(War.GetUsableAndExhaustedUnits(includeMachinesOfWar: true).Usable);
        Assert.Equal(["battleFinished me", "battleFinished me"], _scene.Logged(War));
    }

    /// <summary>
    /// Attack's answers are never called here, so all that is checked follows from the end of the
    /// battle alone, without waiting for the server.
    /// </summary>
    [Fact]
    public void AFallenTowerNoLongerHelpsAndAFallenFrontLineStandsAgain()
    {
        // The scene's guards start without the tower's bonus. This gives it to them, so that its
        // loss can be seen later.
        DefendingFrontlineResetter.ReapplyAllBuffsAndSetFullHp(War.GetTeamData(FrontLineAffiliation.Enemy)!.defendingFrontline, FrontLineAffiliation.Enemy, War.GetConfig()!, _scene.Log);
        Assert.Equal(": npc 1100/1100 npc 1100/1100", _scene.Show("e01"));
        War.MarkTarget("e00", GuildWarTargetId.arrowId1);
        // The same mark on the same zone changes nothing and must not be sent again.
        War.MarkTarget("e00", GuildWarTargetId.arrowId1);
        Assert.Single(_scene.Sent(nameof(IGameEventService.MarkGuildWarTarget)));
        _scene.Attack("e00", 0, 0, 0);
        // Half of the tower is beaten. The zone stands until both parts have fallen, so its bonus
        // and the mark on it remain.
        Assert.Equal((": npc 1100/1100 npc 1100/1100", 1), (_scene.Show("e01"), War.GetTargets().Count));
        _scene.Attack("e00", 1, 0, 0);
        // With the tower gone its neighbour falls back from 1100 to 1000, and the mark goes with
        // the zone.
        Assert.Equal(": npc 1000/1000 npc 1000/1000", _scene.Show("e01"));
        Assert.Empty(War.GetTargets());

        // Builds the enemy's back row from the friendly one by exchanging the side letter, f10 to
        // e10. The parts have no slots, so no defender stands in them and the front row decides.
        Assert.True(War.RevealZones(_scene.PreparationData.team!.defendingFrontline!.warZones![1].ConvertAll(zone => new WarZoneDto
        {
            zoneId = zone.zoneId!.Replace('f', 'e'), warZoneType = zone.warZoneType, zonePart1 = new() { warZoneSlots = [] }, zonePart2 = new() { warZoneSlots = [] },
        })));
        _scene.Attack("e01", 0, 0, 0);
        Assert.False(War.HasUnseenTeamWipeout(FrontLineAffiliation.Enemy));
        _scene.Attack("e01", 1, 0, 0);
        // The last part fell, and the front line is set up again at full strength with the tower's
        // bonus. The back row is hidden once more.
        Assert.Equal(": npc 1100/1100 npc 1100/1100", _scene.Show("e01"));
        Assert.False(War.GetWarZone("e10")!.revealed);
        Assert.True(War.HasUnseenTeamWipeout(FrontLineAffiliation.Enemy));
        War.SetTeamWipeoutSeen(FrontLineAffiliation.Enemy);
        Assert.False(War.HasUnseenTeamWipeout(FrontLineAffiliation.Enemy));
        // Newest first: the battle ends, that destroys the zone, and that in turn wipes out the
        // front line.
        Assert.Equal(["wipeout me", "zoneDestroyed me", "battleFinished me"], _scene.Logged(War).Take(3));
        Assert.Null(War.GetWarZoneSlot("e01", 1, 0)!.defeatedByUserId);
    }

    /// <summary>
    /// Each row sets up one situation by its text, on a scene in which an attack is otherwise
    /// allowed.
    /// </summary>
    [Theory]
    [InlineData("", typeof(YesCanStartGuildWarsBattle))]
    [InlineData("over", typeof(OutOfTimeCannotStartGuildWarsBattle))]
    [InlineData("late", typeof(OutOfTimeCannotStartGuildWarsBattle))]
    [InlineData("in the last minute", typeof(YesCanStartGuildWarsBattle))]
    [InlineData("not enlisted", typeof(NotEnlistedCannotStartGuildWarsBattle))]
    [InlineData("no token", typeof(NotEnoughTokensCannotStartGuildWarsBattle))]
    [InlineData("last token", typeof(YesCanStartGuildWarsBattle))]
    [InlineData("all tired", typeof(AllUnitsExhaustedCannotStartGuildWarsBattle))]
    [InlineData("attacked", typeof(ActiveEncounterCannotStartGuildWarsBattle))]
    [InlineData("attacked long ago", typeof(YesCanStartGuildWarsBattle))]
    public void NotEverybodyMayAttack(string what, Type expected)
    {
        GuildWarPersonalStateDto me = _scene.WarData.personalState;
        // "late" leaves 10 minutes, fewer than the 15 an attack must have before the end, so it
        // counts as out of time just like "over".
        if (what is "over" or "late") _scene.Now = GuildWarScene.Start.AddHours(72).AddMinutes(what == "late" ? -10 : 10);
        // Exactly 15 minutes are left, and the limit itself still allows a start.
        if (what == "in the last minute") _scene.Now = GuildWarScene.Start.AddHours(72).AddMinutes(-15);
        if (what == "not enlisted") me.participating = false;
        if (what.EndsWith("token", StringComparison.Ordinal)) me.attemptsLeft = what == "no token" ? 0 : 1;
        // Both heroes are listed, in another order than they are owned. The machine is still
        // fresh, but it cannot attack alone.
        if (what == "all tired") me.exhaustedUnits = ["b", "a"];
        if (what.StartsWith("attacked", StringComparison.Ordinal))
        {
            // An encounter holds the slot for 10 minutes. One that is 2 minutes old blocks it, and
            // one of exactly 10 no longer does.
            War.CreateActiveEncounter("e01", 0, 0, 7, GuildWarScene.Friend, _scene.Now.AddMinutes(what == "attacked" ? -2 : -10).ToMillisSince1970Long());
        }
        ICanStartGuildWarsBattle answer = War.CanStartGuildWarsBattle("e01", 0, 0);
        Assert.IsType(expected, answer);
        if (answer is ActiveEncounterCannotStartGuildWarsBattle busy) Assert.Equal(GuildWarScene.Friend, busy.AttackingGuildMember!.userId);
    }

    /// <summary>
    /// Messages count even when they change nothing: an unfit one and the player's own both move
    /// the sequence on.
    /// </summary>
    [Fact]
    public void AttacksOfOthersAreAppliedOnce()
    {
        void Tell(GuildWarsEventType type, string user, object content) => _scene.Tell(ChannelType.guildWar, type, user, content);
        object slot = new { warZoneId = "f01", partIndex = 0, slotIndex = 0 };
        // One health for each defender, in the order of the slot. All these messages name battle
        // 7, the one loaded below.
        object Completed(params int[] healths) =>
            new { guildWarId = "war", slotIdentifier = slot, battleId = 7, currentScore = 90, participatedBattle = true, enemyHealth = healths.Select(health => new { remainingHP = health }) };
        Tell(GuildWarsEventType.GuildWarLocationLoaded, GuildWarScene.Enemy,
            new { guildWarId = "war", slotIdentifier = slot, battleId = 7, activeEncounterCreatedOn = _scene.Now.ToMillisSince1970Long(), totalTeamAttemptsLeft = 3 });
        Assert.True(War.SlotIsBeingAttacked("f01", 0, 0));
        Assert.Equal(3, War.GetTeamData(FrontLineAffiliation.Enemy)!.totalAttemptsLeft);

        // The health that came is what is left; a list that lacks somebody is about nobody.
        Tell(GuildWarsEventType.GuildWarLocationCompleted, GuildWarScene.Enemy, Completed(570));
        Assert.Equal(": npc 1000/1000 npc 1000/1000", _scene.Show("f01"));
        Tell(GuildWarsEventType.GuildWarLocationCompleted, GuildWarScene.Enemy, Completed(570, 0));
        // Unlike after an own attack, the 570 stays, because the message already holds what is
        // left. Only the maximum is lowered, to 800.
        Assert.Equal(": npc 570/800 npc 0/1000", _scene.Show("f01"));
        Assert.False(War.SlotIsBeingAttacked("f01", 0, 0));
        Tell(GuildWarsEventType.GuildWarLocationCompleted, GuildWarScene.Me, Completed(0, 0));
        // Under the player's own name the message is passed over, as his result was applied when
        // his battle ended. Otherwise both defenders would now be at 0.
        Assert.Equal(": npc 570/800 npc 0/1000", _scene.Show("f01"));
        Assert.Equal(90, War.GetTeamData(FrontLineAffiliation.Enemy)!.currentScore);

        // The channel begins anew where it was left.
        _scene.Data.PostSyncFromPlayerState();
        // Four messages were told, and the number survives the sync, so the channel can go on from
        // there.
        Assert.Equal(4, War.GetLastGuildWarChannelSequence());
        Tell(GuildWarsEventType.GuildWarLocationCompleted, GuildWarScene.Enemy, Completed(0, 0));
        // Applied although no encounter is open any more. The entry names team 1, the side that
        // attacked and not the one that was hit.
        Assert.Equal((GuildWarScene.Enemy, 1), (War.GetWarZoneSlot("f01", 0, 0)!.defeatedByUserId, War.GetLatestActivityLogs()![0].teamIndex));
    }

    /// <summary>
    /// A refusal leaves open whether the token was spent, so the whole state is synced from the
    /// server. Consent needs no sync.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheServerSaysWhetherARefusedAttackCostItsToken(bool isRefused)
    {
        IStartBattleResult? result = null;
        War.LoadBattle("e01", 0, 0, "war", [], (answer, _) => result = answer);
        // Nothing is synced before the server has answered.
        Assert.Empty(_scene.Account.Calls);
        _scene.Question(nameof(IGameEventService.LoadGuildWarsLocation))(isRefused ? new() : null);
        Assert.Equal(isRefused, result is StartBattleErrorResult);
        Assert.Equal(isRefused ? [nameof(IGameServices.SyncGameState)] : [], _scene.Account.Calls.Select(call => call.Operation));
    }

    [Fact]
    public void ABattleThatWasLeftIsGivenUpAtTheNextStart()
    {
        // An unknown zone fails, and the attempts stay at 5.
        War.LoadBattle("nowhere", 0, 0, "war", [], (result, _) => Assert.IsType<StartBattleErrorResult>(result));
        Assert.Equal(5, War.GetAttemptsLeft());
        // Two open encounters: the friend's battle 7 on part 1 and the player's own battle 8 on
        // part 0. Init may give up the second one only.
        War.CreateActiveEncounter("e01", 1, 0, 7, GuildWarScene.Friend, 0);
        War.CreateActiveEncounter("e01", 0, 0, 8, GuildWarScene.Me, 0);
        War.Init();
        Assert.Equal(["war", "e01", 0, 0], Assert.Single(_scene.Sent(nameof(IGameEventService.AbandonGuildWarsLocation))));
        Assert.Null(War.GetWarZoneSlot("e01", 0, 0)!.activeEncounter);
        // The user fits but the battle is 8 and not 7, so the encounter stays. A late message
        // about one battle must not free a slot held by another.
        War.ClearActiveEncounter("e01", 1, 0, 8, GuildWarScene.Friend);
        Assert.NotNull(War.GetWarZoneSlot("e01", 1, 0)!.activeEncounter);
    }

    [Fact]
    public void WhoeverLeavesTheGuildLeavesItsWars()
    {
        Assert.True(War.IsGuildWarActive());
        // The fake records a subscription as a call to the event's add accessor, so its first
        // argument is the handler. The test calls it as the guild would.
        var left = (Action<JoinOrLeave>)_scene.Guild.Calls.Find(call => call.Operation == "add_" + nameof(IGuildProgression.OnGuildJoinedOrLeaved)).Arguments[0]!;
        left(JoinOrLeave.Leave);
        Assert.Null(War.GetGuildWarIdEvenIfItHasntStartedYet());
        // Starts as an empty list, so that null proves that the callback was called and had
        // nothing to give.
        List<GuildDistributionDto>? levels = [];
        War.FetchGuildWarBattlefieldLevelGuildDistribution(answer => levels = answer);
        Assert.Null(levels);
    }

    /// <summary>Nobody fights on after the war.</summary>
    [Theory, InlineData(60, 10), InlineData(5, 5)]
    public void AnAttackLastsAtMostAsLongAsTheWar(int minutesOfWar, int minutes)
    {
        _scene.Now = GuildWarScene.Start.AddHours(72).AddMinutes(-minutesOfWar);
        // The encounter begins now and lasts 10 minutes, or less if the war ends first: with 5
        // minutes left it gets 5.
        Assert.Equal(minutes, War.GetRemainingEncounterTime(War.CreateActiveEncounter("e01", 0, 0, 7, GuildWarScene.Me, _scene.Now.ToMillisSince1970Long())!).TotalMinutes, 0.01);
    }

    /// <summary>
    /// The limit is 2 attempts left out of 5, so at least 3 must be used. With 3 left it is too
    /// early, and whoever is not enlisted does not qualify at any count.
    /// </summary>
    [Theory]
    [InlineData(true, 3, false)]
    [InlineData(true, 2, true)]
    [InlineData(false, 2, false)]
    public void WhoeverFoughtEnoughMayBeEnlistedFromNowOn(bool isEnlisted, int attemptsLeft, bool may)
    {
        (_scene.WarData.personalState.participating, _scene.WarData.personalState.attemptsLeft) = (isEnlisted, attemptsLeft);
        Assert.Equal((may, 3), (War.FulfilsAutoOptInRequirements(), War.GetAttemptsUsedToAutoOptIn()));
        War.SetAutoOptedIn(true);
        Assert.True(War.IsAutoOptedIn());
        Assert.Equal(["war", true], Assert.Single(_scene.Sent(nameof(IGameEventService.SetGuildWarAutoOptIn))));
    }

    /// <summary>
    /// A mark is known by its id, so setting it on a second zone moves it there instead of adding
    /// another.
    /// </summary>
    [Fact]
    public void AMarkStandsOnOneZoneUntilItIsTakenAway()
    {
        War.MarkTarget("e00", GuildWarTargetId.arrowId1);
        War.MarkTarget("e01", GuildWarTargetId.arrowId1);
        Assert.Equal("e01", Assert.Single(War.GetTargets()).zoneId);
        // The second removal finds no mark and sends nothing.
        for (int i = 0; i < 2; i++) War.RemoveTarget(GuildWarTargetId.arrowId1);
        Assert.Empty(War.GetTargets());
        Assert.Single(_scene.Sent(nameof(IGameEventService.RemoveGuildWarTarget)));
    }

    /// <summary>
    /// Plays a friend's attack through its messages: loaded, started, then abandoned.
    /// </summary>
    [Fact]
    public void AnAttackThatSomebodyLeftFreesTheZone()
    {
        void Tell(GuildWarsEventType type, object content) => _scene.Tell(ChannelType.guildWar, type, GuildWarScene.Friend, content);
        object slot = new { warZoneId = "e01", partIndex = 0, slotIndex = 0 };
        Tell(GuildWarsEventType.GuildWarLocationLoaded, new { guildWarId = "war", slotIdentifier = slot, battleId = 7, activeEncounterCreatedOn = _scene.Now.ToMillisSince1970Long(), totalTeamAttemptsLeft = 9 });
        Tell(GuildWarsEventType.GuildWarLocationStarted, new { guildWarId = "war", slotIdentifier = slot, attemptsForLocation = 4 });
        // The attempt number is taken from the started message and not counted up here, so it goes
        // straight to 4.
        Assert.Equal((true, 4), (War.SlotIsBeingAttacked("e01", 0, 0), War.GetWarZoneSlot("e01", 0, 0)!.attemptNumber));
        Tell(GuildWarsEventType.GuildWarLocationAbandoned, new { guildWarId = "war", slotIdentifier = slot, battleId = 7 });
        Assert.False(War.SlotIsBeingAttacked("e01", 0, 0));
        // An abandoned attack does no harm to the defenders, although it is logged as a finished
        // battle with a flag.
        Assert.Equal(": npc 1000/1000 npc 1000/1000", _scene.Show("e01"));
        Assert.True(((BattleFinishedGuildWarActivityLogEntryDto)Assert.Single(War.GetLatestActivityLogs()!)).abandoned);
    }

    /// <summary>
    /// What was seen is remembered for each side as a matter of its own, measured against how often
    /// that side has fallen.
    /// </summary>
    [Fact]
    public void AFrontLineThatFellIsShownOnceOnEachSide()
    {
        (_scene.WarData.team1!.timesWiped, _scene.WarData.team2!.timesWiped) = (1, 2);
        foreach (var side in new[] { FrontLineAffiliation.Friendly, FrontLineAffiliation.Enemy })
        {
            Assert.True(War.HasUnseenTeamWipeout(side));
            War.SetTeamWipeoutSeen(side);
            Assert.False(War.HasUnseenTeamWipeout(side));
        }
        _scene.WarData.team1.timesWiped++;
        // One more fall of the enemy makes that side unseen again and leaves the friendly side as
        // it was.
        Assert.Equal((false, true), (War.HasUnseenTeamWipeout(FrontLineAffiliation.Friendly), War.HasUnseenTeamWipeout(FrontLineAffiliation.Enemy)));
        _scene.WarData.personalState.participating = false;
        // There is still an unseen fall, but it is not shown to somebody who does not take part.
        Assert.False(War.HasUnseenTeamWipeout(FrontLineAffiliation.Enemy));
    }

    /// <summary>
    /// The reward reaches the seasons through the state they share with the user channel, with no
    /// sync in between.
    /// </summary>
    [Fact]
    public void TheRewardOfASeasonComesWhileThePlayerIsThere()
    {
        _scene.Tell(ChannelType.user, UserEventType.GuildWarEndOfSeasonReward, null, new { seasonReward = new { season = 3, rewardId = "chest" } });
        Assert.Equal("chest", _scene.Seasons.GetNextClaimableEndOfSeasonReward()?.rewardId);
    }
}
