#nullable disable annotations // made once the application has its services
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Whom a player meets in live matches without a server.</summary>
public enum LiveMatchOpponent
{
    Computer,

    /// <summary>Somebody who joins with another game on this machine.</summary>
    Guest,

    /// <summary>Somebody whose game on this machine waits for a guest.</summary>
    Host,
}

/// <summary>
/// What live matches need as long as the game runs without a server: the matches themselves, the player's way to them, and what their buttons ask for. It
/// outlives the scenes, since a match is found in one and fought in the next.
/// </summary>
public sealed class LiveMatchServices : Behaviour
{
    private LocalMatches _matches;
    private MatchHost _host;
    private UserProgression _player;

    public ISynchronousNetwork SynchronousNetwork { get; private set; }
    public IViewCommandExecutor ViewCommandExecutor { get; private set; }
    public ActiveBuildSettings BuildSettings { get; } = new();

    /// <summary>The computer plays for the person too.</summary>
    public bool IsWatching { get; set; }

    /// <summary>Of the matches that are watched. None takes any.</summary>
    public SyncPvpRuleSet? WatchedRules { get; set; }

    /// <summary>Whom a developer can choose at a rarity.</summary>
    public Func<UnitRarity, List<IUnitModel>> GetUnits { get; set; }

    /// <summary>Another one for each game.</summary>
    public string UserId { get; } = Guid.NewGuid().ToString();

    /// <param name="opponent">Counts when the services are made.</param>
    /// <exception cref="InvalidOperationException">Nobody waits for a guest, or somebody else does already.</exception>
    public static LiveMatchServices Of(Globals globals, LiveMatchOpponent opponent = LiveMatchOpponent.Computer)
    {
        if (globals.Get<LiveMatchServices>() is { } known) return known;
        var it = globals.SceneObject.Add<LiveMatchServices>();
        it.Init(globals, opponent);
        return it;
    }

    protected override void OnFixedStep()
    {
        _host?.FixedUpdate();
        _matches?.FixedUpdate();
        SynchronousNetwork?.FixedUpdate();
    }

    protected override void OnDestroyed() => _host?.Dispose();
    protected override void OnQuit() => _host?.Dispose();

    private ISynchronousNetwork CreateNetwork(Globals globals, LiveMatchOpponent opponent)
    {
        if (opponent == LiveMatchOpponent.Host)
        {
            SynchronousNetwork network = new(globals.logger, MatchGuest.AskForIntegrityConstant(MatchHost.UsualPath) ?? throw new InvalidOperationException("no game on this machine waits for a guest"));
            network.Init(new MatchGuest(MatchHost.UsualPath), new TimeSource());
            return network;
        }
        var (config, units, universe) = (globals.gameConfigData.gameConfigDto!, globals.unitProgression, globals.currentKalnUniverse);
        _matches = new(
            config, units, () => new(units, new(config, universe.GetTileConfigurations()), globals.logger, universe.GetBoard), new TimeSource(), globals.logger, Placeholder.Of<ILogUploadManager>())
        { IsComputerJoining = opponent == LiveMatchOpponent.Computer };
        if (opponent == LiveMatchOpponent.Guest) _host = new(_matches, MatchHost.UsualPath);
        return _matches.CreateNetwork();
    }

    private void Init(Globals globals, LiveMatchOpponent opponent)
    {
        _player = globals.userProgression;
        var (menus, units, progression) = (globals.menuSystems, globals.unitProgression, _player.SyncPvpProgression);
        SynchronousNetwork = CreateNetwork(globals, opponent);
        (menus.WidgetPool as WidgetPool)?.Init(_player.playerProgression, units, _player.FeatureUnlocker);
        _player.playerProgression.SetDefaultPlayerNameIfNeeded();

        menus.messagePopup = new Menu<MessagePopup>(popup => popup.Init(menus));
        menus.SyncPvpBattleHud = new Menu<SyncPvpBattleHud>(hud =>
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
        menus.SyncPvpMatchOverSequence = new Menu<SyncPvpMatchOverSequence>(screen => screen.Init(menus));
        menus.SyncPvpBattleEndScreen = new Menu<SyncPvpBattleEndScreen>(screen =>
        {
            screen.Init(menus);
            screen.Init(_player.LiveEventsProgression);
        });
        menus.SyncPvpEventBattleEndScreen = new Menu<SyncPvpEventBattleEndScreen>(screen =>
        {
            screen.Init(menus);
            screen.Init(_player.LiveEventsProgression, _player.HeroReleaseEventProgression, _player.BattlePassProgression, _player.FeatureUnlocker);
        });
        menus.SyncPvpBattlePreviewPopup = new Menu<SyncPvpBattlePreviewPopup>(popup =>
        {
            popup.Init(menus);
            popup.Init(progression);
        });
        menus.SyncPvpFindMatchPopup = new Menu<SyncPvpFindMatchPopup>(popup =>
        {
            popup.Init(menus);
            popup.Init(progression);
        });
        ViewCommandExecutor = CreateExecutor(globals);
    }

    /// <summary>Answers what the screens of live matches ask for.</summary>
    private IViewCommandExecutor CreateExecutor(Globals globals)
    {
        var menus = globals.menuSystems;
        IViewCommandExecutor executor = null;
        ShowSyncPvpOpeningSequenceCommand opening = new(menus.SyncPvpOpeningSequence, SynchronousNetwork);
        ShowFindSyncPvpEventMatchPopupCommand search = null;
        executor = Answers.Create<IViewCommandExecutor>((operation, arguments) =>
        {
            switch (operation)
            {
                case nameof(IViewCommandExecutor.ShowFakeSyncPvpBattlePreviewPopup) when arguments is [string group, bool anyVersion, SyncPvpRuleSet rules, bool factionWar, int turn, int bank, string map]:
                    new ShowFakeSyncPvpBattlePreviewPopupCommand(menus.SyncPvpBattlePreviewPopup, _player.SyncPvpProgression, executor, GetUnits).Execute(group, anyVersion, rules, turn, bank, factionWar, map);
                    break;
                case nameof(IViewCommandExecutor.ShowFindSyncPvpEventMatchPopup) when arguments is
                    [List<IUnitModel> units, var machine, string group, bool anyVersion, SyncPvpMatchType type, UnitRarity bid, bool machines, bool factionWar, var overrides]:
                    search!.Execute(units, (IUnitModel)machine, group, anyVersion, type, bid, machines, factionWar, (FindSyncPvpMatchOverrides)overrides);
                    break;
                case nameof(IViewCommandExecutor.StartSyncPvpEventMatch):
                    StartMatch(globals, (SyncPvpConfiguration)arguments[0], (LiveEventProgressionData)arguments[1]);
                    break;
                case nameof(IViewCommandExecutor.AnimateShowSyncPvpOpeningSequence) when arguments is
                    [string name, AvatarData avatar, string enemy, AvatarData enemyAvatar, bool iAmStarting, SyncPvpMatchType type, SyncPvpRuleSet rules, UnitRarity rarity, var onHidden, bool machines, bool factionWar]:
                    opening.Execute(name, avatar, enemy, enemyAvatar, iAmStarting, type, rules, rarity, (Action)onHidden, machines, factionWar);
                    break;
                case nameof(IViewCommandExecutor.SyncPvpGameStartCompleted):
                    opening.GameStartCompleted();
                    break;
                case nameof(IViewCommandExecutor.UpdatePlayerName): return _player.playerProgression.ChangeName((string)arguments[0]);
                case nameof(IViewCommandExecutor.ShowEditAvatar):
                    ShowNextFace();
                    ((Action)arguments[1])?.Invoke();
                    break;
                case nameof(IViewCommandExecutor.ShowMessagePopup):
                    menus.messagePopup.Get()!.Show((string)arguments[0], (bool)arguments[2], (Action)arguments[1]);
                    break;
            }
            return null;
        });
        search = new(
            SynchronousNetwork, _player.SyncPvpProgression, globals.unitProgression, _player.playerProgression, executor, BuildSettings, globals.currentKalnUniverse, menus.SyncPvpFindMatchPopup);
        return executor;
    }

    /// <summary>Until there is a place where players choose their picture, each tap shows the next one.</summary>
    private void ShowNextFace()
    {
        var faces = _player.playerProgression.GetAllAvatars().ConvertAll(face => face.avatarId);
        var avatar = _player.playerProgression.GetSelectedAvatar();
        _player.playerProgression.ChangeAvatar(avatar with { AvatarId = faces[(faces.IndexOf(avatar.AvatarId ?? "") + 1) % faces.Count] });
    }

    /// <summary>Outside any event nothing is at stake.</summary>
    private void StartMatch(Globals globals, SyncPvpConfiguration configuration, LiveEventProgressionData liveEvent)
    {
        KalnMainView.Initialization = new()
        {
            StartingGameMode = new SyncPvpGameModeSource(
                SynchronousNetwork, configuration, _player.SyncPvpProgression, globals.unitProgression, _player.ModifierProgression, _player.BattleReconciliationProgression,
                globals.gameConfigData.gameConfigDto, globals.currentKalnUniverse, globals.logger, ViewCommandExecutor, globals.gameViewsRoutineStarter, globals.menuSystems,
                isSandbox: liveEvent == null, liveEvent, new TimeSource(), Placeholder.Of<ILogUploadManager>(), _player.FeatureUnlocker),
            OverrideMetaScene = KalnScene.KalnSyncPvp, OnBattleInitialized = () => SceneObject.FindAll<KalnMainView>()[0].GameViews.SetAutoPlayEnabled(IsWatching),
        };
        Scenes.Load(nameof(KalnScene.KalnBattle));
    }
}
