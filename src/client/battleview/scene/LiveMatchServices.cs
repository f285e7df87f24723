using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The kind of opponent in live matches without a server.</summary>
public enum LiveMatchOpponent
{
    Computer,

    /// <summary>A player who joins from another game on this machine.</summary>
    Guest,

    /// <summary>A player whose game on this machine waits for a guest.</summary>
    Host,
}

/// <summary>
/// The services for live matches: the connection, the matches themselves if there is no server, and the actions of their buttons. They outlive the scenes, because an opponent is found in one scene and the match is played in the next.
/// </summary>
public sealed class LiveMatchServices : Behaviour, ILiveMatches
{
    private readonly string _ownId = Guid.NewGuid().ToString();
    private string _connectedId = null!;
    private LocalMatches? _matches;
    private bool _isGuest;
    private MatchHost? _host;
    private UserProgression _player = null!;
    private Globals _globals = null!;
    private TimeScheduler? _scheduler;

    public ISynchronousNetwork SynchronousNetwork { get; private set; } = null!;
    public IViewCommandExecutor ViewCommandExecutor => _globals.menuSystems.viewCommandExecutor;
    public ActiveBuildSettings BuildSettings { get; } = new();

    /// <summary>Whether the computer plays for the player, too.</summary>
    public bool IsWatching { get; set; }

    /// <summary>The rules of the watched matches; null for any rules.</summary>
    public SyncPvpRuleSet? WatchedRules { get; set; }

    /// <summary>The scene that follows a match.</summary>
    public KalnScene MetaScene { get; set; } = KalnScene.KalnSyncPvp;

    /// <summary>Returns the units that can be chosen at a rarity.</summary>
    public Func<UnitRarity, List<IUnitModel>> GetUnits { get; set; } = null!;
    public Func<UnitRarity, List<IUnitModel>> GetMachineOfWarUnits { get; set; } = null!;

    /// <summary>The player's ID for the match service. Without a server each game has its own.</summary>
    public string UserId => _globals.gameServices is { HasAccounts: true } server ? server.GetUserId() : _ownId;

    /// <summary>The choice of match that the host has made; null if the player is no guest.</summary>
    public PlayGamePayloadDto? ChoiceOfHost => _isGuest ? SynchronousNetwork.Offer : null;

    /// <summary>The player's own last choice of match, which holds for the next one as well.</summary>
    public PlayGamePayloadDto? OwnChoice { get; private set; }

    /// <summary>Sends the choice to the guest, who reads it before the match.</summary>
    public void TellChoice(PlayGamePayloadDto choice)
    {
        OwnChoice = choice;
        if (_host != null) _matches!.Offer(choice);
    }

    /// <param name="opponent">The opponent. It matters only when the services are created.</param>
    /// <exception cref="InvalidOperationException">Nobody waits for a guest, or somebody else does already.</exception>
    public static LiveMatchServices Of(Globals globals, LiveMatchOpponent opponent = LiveMatchOpponent.Computer)
    {
        if (globals.Get<LiveMatchServices>() is { } known) return known;
        var it = globals.SceneObject.Add<LiveMatchServices>();
        it.Init(globals, opponent);
        return it;
    }

    /// <summary>Connects to the match service, unless there is a connection. The player has to be signed in, because others could not find him otherwise.</summary>
    public void Connect()
    {
        if (UserId.Length == 0 || UserId == _connectedId && SynchronousNetwork.IsConnected()) return;
        _connectedId = UserId;
        SynchronousNetwork.Connect(UserId);
    }

    /// <summary>Asks how a match has ended that the player has left. There is no answer while there is no connection.</summary>
    public void AskForEnd(string matchId)
    {
        // A lost connection opens by itself.
        if (UserId != _connectedId) Connect();
        if (SynchronousNetwork.IsConnected()) SynchronousNetwork.AskForEnd(matchId);
    }

    protected override void OnFixedStep()
    {
        _scheduler?.Update();
        _host?.FixedUpdate();
        _matches?.FixedUpdate();
        SynchronousNetwork?.FixedUpdate();
    }

    protected override void OnDestroyed() => _host?.Dispose();
    protected override void OnQuit() => _host?.Dispose();

    /// <summary>The destination for logs of matches that had different results on the two devices.</summary>
    private static ILogUploadManager GetLogUploads(Globals globals) => globals.gameServices?.logUploadManager ?? new NoLogUploads();

    private ISynchronousNetwork CreateNetwork(Globals globals, LiveMatchOpponent opponent)
    {
        if (opponent == LiveMatchOpponent.Host)
        {
            _isGuest = true;
            SynchronousNetwork network = new(globals.logger!, MatchGuest.AskForIntegrityConstant(MatchHost.UsualPath) ?? throw new InvalidOperationException("no game on this machine waits for a guest"));
            network.Init(new MatchGuest(MatchHost.UsualPath) { Greeted = network.SignWith }, new TimeSource());
            return network;
        }
        if (opponent == LiveMatchOpponent.Computer && globals.gameServices?.CreateMatchNetwork(globals.logger, new TimeSource()) is { } server) return server;
        var (config, units, universe) = (globals.gameConfigData.gameConfigDto!, globals.unitProgression, globals.currentKalnUniverse);
        _matches = new(
            config, units!, () => new(units!, new(config, universe.GetTileConfigurations()), globals.logger!, universe.GetBoard), new TimeSource(), globals.logger!, GetLogUploads(globals),
            _player.LiveEventsProgression)
        { IsComputerJoining = opponent == LiveMatchOpponent.Computer, Opponents = globals.MadeUpPlayers, HostUserId = _ownId };
        if (opponent == LiveMatchOpponent.Guest) _host = new(_matches, MatchHost.UsualPath);
        return _matches.CreateNetwork();
    }

    private void Init(Globals globals, LiveMatchOpponent opponent)
    {
        (_globals, _player) = (globals, globals.userProgression);
        var (menus, units, progression) = (globals.menuSystems, globals.unitProgression, _player.SyncPvpProgression);
        SynchronousNetwork = CreateNetwork(globals, opponent);
        _player.playerProgression.SetDefaultPlayerNameIfNeeded();

        menus.BattleMenus.SyncPvpBattleHud = new Menu<SyncPvpBattleHud>(hud =>
        {
            hud.Init(menus);
            hud.Init(globals.soundPlayer);
        });
        menus.SyncPvpOpeningSequence = new Menu<SyncPvpOpeningSequence>(screen =>
        {
            screen.Init(menus);
            screen.Init(globals.soundPlayer);
            screen.MatchTitle.Init(menus.TooltipManager, progression);
        });
        menus.BattleMenus.SyncPvpMatchOverSequence = menus.CreateMenuExternally<SyncPvpMatchOverSequence>();
        menus.BattleMenus.SyncPvpBattleEndScreen = menus.CreateMenuExternally<SyncPvpBattleEndScreen>(screen => screen.Init(_player.LiveEventsProgression));
        menus.BattleMenus.SyncPvpEventBattleEndScreen = menus.CreateMenuExternally<SyncPvpEventBattleEndScreen>(screen =>
            screen.Init(_player.LiveEventsProgression, _player.HeroReleaseEventProgression, _player.BattlePassProgression, _player.FeatureUnlocker));
        menus.SyncPvpBattlePreviewPopup = menus.CreateMenuExternally<SyncPvpBattlePreviewPopup>(popup =>
        {
            popup.GuiId = GuiId.SyncPvpEventBattlePreviewPopup;
            popup.Init(progression);
            TimeSource time = new();
            popup.InitRedemption(time, _scheduler = new(time), globals.gameServices?.connectionService, _player.adsProgression, _player.resourceProgression, ViewCommandExecutor);
        });
        menus.SyncPvpFindMatchPopup = menus.CreateMenuExternally<SyncPvpFindMatchPopup>(popup => popup.Init(progression));
        menus.LiveMatches = this;
    }

    public ShowFindSyncPvpEventMatchPopupCommand CreateSearch(IViewCommandExecutor executor) => new(
        SynchronousNetwork, _player.SyncPvpProgression, _globals.unitProgression, _player.playerProgression, executor, BuildSettings, _globals.currentKalnUniverse, _globals.menuSystems.SyncPvpFindMatchPopup!);

    /// <summary>Starts a match. Outside of events it has no rewards.</summary>
    public void StartMatch(SyncPvpConfiguration configuration, LiveEventProgressionData? liveEvent)
    {
        var globals = _globals;
        var isStarted = globals.menuSystems.BattleMenus.TryStartMatch(new()
        {
            StartingGameMode = new SyncPvpGameModeSource(
                SynchronousNetwork, configuration, _player.SyncPvpProgression, globals.unitProgression, _player.ModifierProgression, _player.BattleReconciliationProgression,
                globals.gameConfigData.gameConfigDto!, globals.currentKalnUniverse, globals.logger, ViewCommandExecutor, globals.gameViewsRoutineStarter, globals.menuSystems,
                isSandbox: liveEvent == null, liveEvent, new TimeSource(), GetLogUploads(globals), _player.FeatureUnlocker),
            OverrideMetaScene = MetaScene, OnBattleInitialized = battle => battle.GameViews.SetAutoPlayEnabled(IsWatching),
        });
        // The other player is told at once, so that he need not wait.
        if (!isStarted) SynchronousNetwork.Surrender(SurrenderType.Disconnect);
        else if (MetaScene == KalnScene.KalnMeta)
        {
            globals.menuSystems.WayFromBattle = null;
            globals.menuSystems.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.Battle, KalnNavigation.KALN_BATTLE_SCREEN_SYNC_PVP_EVENT, false);
        }
    }
}
