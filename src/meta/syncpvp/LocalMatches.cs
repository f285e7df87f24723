using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Live matches without a server. A player who finds no opponent plays against the computer.</summary>
/// <param name="createBuilder">Creates the builder that configures the battle of the computer, and that of the service when two players disagree.</param>
/// <param name="liveEvents">The live events, whose rules apply to their matches.</param>
public sealed class LocalMatches(
    GameConfigDto gameConfig, IUnitProgression unitProgression, Func<BattleConfigBuilder> createBuilder, ITimeSource timeSource, IKalnLogger logger, ILogUploadManager logUploadManager,
    ILiveEventsProgression? liveEvents = null) : IMatchMaker
{
    /// <summary>Whether the computer joins players who find no opponent.</summary>
    public bool IsComputerJoining { get; init; } = true;

    /// <summary>The made-up players for whom the computer plays.</summary>
    public IReadOnlyList<MadeUpPlayerDto> Opponents { get; init; } = [];

    /// <summary>
    /// The constant with which players sign their messages. Players in another process need it for their own <see cref="SynchronousNetwork"/>. It is drawn at random unless it is set.
    /// </summary>
    public string IntegrityConstant { get; init; } = Guid.NewGuid().ToString("N")[..14];

    /// <summary>The player who chooses the rules and the board; null for the one who searched first.</summary>
    public string? HostUserId { get; set; }

    public const string ComputerUserId = "computer";

    /// <summary>The index of the spawn points where the first player stands at the far end. It is used when the computer begins, so that the player always stands at the near end.</summary>
    private const int TurnedSpawnPoints = 1;

    /// <summary>The shortest time after which the computer joins, so that the player sees the search.</summary>
    private const int MinSearchMillis = 2000;

    /// <summary>The number of fixed steps after each of the computer's moves. Showing a move takes about as long.</summary>
    private const int ComputerPause = 150;

    /// <summary>The most ammunition that a player can bring, enough for all turns of a match.</summary>
    private const int MostAmmo = 20;

    /// <summary>The longest time for a turn: a day.</summary>
    private const int MostSeconds = 24 * 60 * 60;
    private static readonly TimeSpan _thinkingTime = TimeSpan.FromMilliseconds(4);

    private readonly Random _random = new(Seeds.Next());
    private MemoryMatchService? _service;
    private SyncPvpComputerPlayer? _computer;
    private SynchronousNetwork? _computerNetwork;

    /// <summary>Where the ends of matches are kept; null to forget them with this process.</summary>
    public MatchBook? Book { private get; init; }

    private MemoryMatchService Service => _service ??= new(this, logger, IntegrityConstant, book: Book) { IsWithinGame = IsComputerJoining };

    /// <summary>Creates a player's connection to the matches. The caller also has to call its <see cref="ISynchronousNetwork.FixedUpdate"/>.</summary>
    public SynchronousNetwork CreateNetwork()
    {
        SynchronousNetwork network = new(logger, IntegrityConstant) { IsServiceWithinGame = true };
        network.Init(CreateConnection(), timeSource);
        return network;
    }

    public MemoryConnection CreateConnection() => Service.CreateConnection();

    /// <summary>Returns how a match has ended for a player.</summary>
    public GameEndedPayloadDto GetEnd(string matchId, string userId) => Service.GetEnd(matchId, userId);

    /// <summary>Proposes the match that the host would like to play.</summary>
    public void Offer(PlayGamePayloadDto offer) => Service.Offer(offer);

    /// <summary>Has to be called once per fixed step.</summary>
    public void FixedUpdate()
    {
        Service.Update();
        _computer?.Update(_thinkingTime);
        if (!IsComputerJoining || _computer is { SynchronousRunner: not null, Result: null } || Service.FindLonelySearch(MinSearchMillis) is not { } search) return;
        Join(search);
    }

    private void Join(PlayGamePayloadDto search)
    {
        _computer?.Dispose();
        _computer = new(_computerNetwork ??= CreateNetwork(), CreateProgression(search.category), unitProgression, createBuilder(), logger, logUploadManager)
        { Pause = ComputerPause };
        var own = search.player!.units ?? [];
        // Heroes whom the player does not use come first.
        var heroes = gameConfig.units.lineup.Keys.Where(id => !unitProgression.IsMachineOfWar(id) && unitProgression.IsUnitReleasable(id)).ToArray();
        _random.Shuffle(heroes);
        // In a faction war the computer leads one of the other factions.
        if (GetEvent(search.category).Config is { factionWar: true, factionWarData.factions: var factions } && factions.FindAll(it => !it.units.Exists(own.Contains)) is { Count: > 0 } others)
            heroes = [.. Draw(others).units];
        var who = Opponents.Count == 0 ? new() { name = ComputerUserId } : Draw(Opponents);
        _computer.Search(
            // The name tells that the computer is playing. It comes first, because a long name may be cut off at its end.
            ComputerUserId, Opponents.Count == 0 ? who.name : $"Computer ({who.name})", AvatarData.CreateOrDefault(who.avatar, null), [.. heroes.OrderBy(own.Contains).Take(own.Count)], search.player.machineOfWar,
            new()
            {
                matchToken = search.matchToken, category = search.category, battleVersion = search.battleVersion, configVersion = search.configVersion,
                multiConfigVersion = search.multiConfigVersion, rarityBid = Enum.TryParse(search.rarityBid, out UnitRarity rarity) ? rarity : UnitRarity.Common, ammo = MostAmmo,
            });
    }

    /// <summary>Sets up a match. Heroes are limited to the lower rarity bid. Outside of events the host, or else the player who searched first, may choose rules, board and times.</summary>
    public CreateGamePayloadDto CreateGame(PlayGamePayloadDto player1, PlayGamePayloadDto player2)
    {
        if (HostUserId != null && player2.player!.userId == HostUserId) (player1, player2) = (player2, player1);
        var rarity = (UnitRarity)Math.Min((int)GetBid(player1), (int)GetBid(player2));
        var (running, config) = GetEvent(player1.category);
        var wish = player1.category == GameCategory.Sandbox ? player1 : new();
        var rules = wish.overrideRuleset ?? running?.ruleset ?? SyncPvpRuleSet.Territories;
        var boards = config?.boards?.ConvertAll(board => board.BoardId!) is { Count: > 0 } own ? own
            : gameConfig.battles.syncPvpBoards?.ConvertAll(board => board.BoardId!) is { Count: > 0 } known ? known : MockedSyncPvPConfigurations.SYNC_PVP_BOARDS[SyncPvpRuleSet.Territories];
        var isDrawn = string.IsNullOrEmpty(wish.overrideMapId);
        var board = isDrawn ? Draw(boards) : wish.overrideMapId;
        // Whether the players have the board is checked on both devices.
        if (!SyncPvpBattle.CanBePlayed(rules)) throw new NotSupportedException($"There are no matches by the rules {rules}");
        List<PlayerDefinitionDto> players = [player1.player!, player2.player!];
        var amount = rules == SyncPvpRuleSet.Draft ? SyncPvpProgression.AMOUNT_OF_UNITS_TO_BRING_DRAFT : SyncPvpProgression.AMOUNT_OF_UNITS_TO_BRING;
        Complete(players, amount, rarity, isFactionWar: config?.factionWar == true);
        if (_random.Next(2) == 1) players.Reverse();
        return new()
        {
            players = players, seed = _random.Next(), mapId = board, spawnPointIndex = isDrawn && players[0].userId == ComputerUserId ? TurnedSpawnPoints : 0,
            rarityCap = rarity.ToString(), ruleset = rules, turnSeconds = wish.overrideTurnTime is > 0 and <= MostSeconds and var turn ? turn : gameConfig.globalValues.syncPvpTurnSeconds,
            timeBankSeconds = wish.overrideTimeBank is >= 0 and <= MostSeconds and var bank ? bank : gameConfig.globalValues.syncPvpTimeBankSeconds,
            supportsMachinesOfWar = players.Exists(player => player.machineOfWar != null), factionWar = config?.factionWar == true,
        };
    }

    public MatchBoard CreateBoard(CreateGamePayloadDto match, GameCategory category) => new(match, CreateProgression(category), unitProgression, createBuilder(), logger);

    private SyncPvpProgression CreateProgression(GameCategory category) =>
        SyncPvpProgression.CreateForOneMatch(unitProgression, gameConfig, logger, category == GameCategory.Tournament ? liveEvents : null);

    /// <summary>Finds the visible event and its configuration; both are null for matches outside an event.</summary>
    private (SyncPvpEventModuleData? Module, SyncPvpEventConfigDataDto? Config) GetEvent(GameCategory category) =>
        category != GameCategory.Tournament || liveEvents?.GetAllCurrentlyVisibleModulesOfType<SyncPvpEventModuleData>().FirstOrDefault() is not { } module ? default
        : (module, liveEvents.TryGetLiveEventConfig<SyncPvpEventConfigDataDto>(module, out var config) ? config : null);

    /// <summary>
    /// Sets the values of the heroes. In a match against the computer, the player's heroes have their own values, and the computer's are like them. Between people, whose progress is not known here, all heroes are as good as the rarity allows.
    /// </summary>
    private void Complete(List<PlayerDefinitionDto> players, int amount, UnitRarity rarity, bool isFactionWar)
    {
        foreach (var player in players)
        {
            // Whoever brought fewer would have no units left long before the match can end.
            if (player.units is not { Count: >= SyncPvpProgression.AMOUNT_OF_UNITS_TO_BRING and <= SyncPvpProgression.AMOUNT_OF_UNITS_TO_BRING_DRAFT } lineup || lineup.Distinct().Count() < lineup.Count || !lineup.TrueForAll(id => IsKnown(id, isMachineOfWar: false))
                || player.machineOfWar != null && !IsKnown(player.machineOfWar, isMachineOfWar: true)) throw new NotSupportedException("There are no such heroes");
            // The host may have chosen other rules after his guest had chosen heroes.
            if (lineup.Count > amount) player.units = lineup[..amount];
            player.ammo = Math.Clamp(player.ammo, 0, MostAmmo);
        }
        var computer = players.Find(player => player.userId == ComputerUserId);
        foreach (var player in players.Where(player => player != computer)) player.unitDetails = Describe(player, (id, _) => new(computer == null ? GetBest(id) : GetOwn(id)));
        if (computer == null) return;
        var like = players.Find(player => player != computer)!.unitDetails!;
        computer.unitDetails = Describe(computer, (id, place) => CreateLike(id, place is { } index ? like.units[index % like.units.Count] : like.machineOfWar ?? like.units[0]));

        bool IsKnown(string? unitId, bool isMachineOfWar) => unitId != null && gameConfig.units.lineup.ContainsKey(unitId) && unitProgression.IsMachineOfWar(unitId) == isMachineOfWar;
        HotseatUnitModel GetBest(string unitId) => new(unitId, unitProgression, rarity);
        IUnitModel GetOwn(string unitId) => unitProgression.HasUnitUnlocked(unitId) ? new UnitModelCappedAtProgressionIndex(unitProgression, unitProgression.GetUnit(unitId), rarity.ToRarity())
            : isFactionWar ? new HotseatUnitModel(unitId, unitProgression, (UnitRarity)SyncPvpProgression.FACTION_WAR_LOCKED_UNIT_RARITY) : GetBest(unitId);
    }

    /// <param name="create">Creates a unit from its id and its place in the line-up; the place is null for a machine of war.</param>
    private static UnitDetailsDto Describe(PlayerDefinitionDto player, Func<string, int?, UnitDto> create) =>
        new() { units = [.. player.units!.Select((id, place) => create(id, place))], machineOfWar = player.machineOfWar == null ? null : create(player.machineOfWar, null) };

    private UnitDto CreateLike(string unitId, UnitDto other) => new(new PvpUnitModel(
        new UnitProgressData { unitId = unitId, progressionIndex = other.progressionIndex, rank = other.rank, primaryAbility = other.activeAbilityLevel, secondaryAbility = other.passiveAbilityLevel }, [],
        unitProgression, null, logger));

    private T Draw<T>(IReadOnlyList<T> from) => from[_random.Next(from.Count)];
    private static UnitRarity GetBid(PlayGamePayloadDto search) => Enum.TryParse(search.rarityBid, out UnitRarity rarity) && Enum.IsDefined(rarity) ? rarity : UnitRarity.Common;
}
