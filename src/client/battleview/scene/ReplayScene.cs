using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The ways to show a replay.</summary>
public enum ReplayStart
{
    /// <summary>With the controls that players have.</summary>
    Watch,

    /// <summary>With the controls for developers.</summary>
    Steps,

    /// <summary>By itself from the beginning to the end.</summary>
    End,

    /// <summary>With taps that continue the battle, and nothing that covers it.</summary>
    Trailer,
}

/// <summary>Creates scenes with replays, without the rest of the game.</summary>
public static class ReplayScene
{
    private const int MostPlayers = 100;

    private static readonly FeatureToggle[] _hiddenInTrailers =
    [
        FeatureToggle.BattleUI_HideAbilityButtons, FeatureToggle.BattleUI_HideUnitBarSegments, FeatureToggle.BattleUI_HideTurnChange, FeatureToggle.BattleUI_HideMiscButtons,
        FeatureToggle.BattleUI_HideTopBar, FeatureToggle.BattleUI_HideAdditionalDamageFlyouts, FeatureToggle.BattleUI_HideAllOtherBattleFlyouts,
    ];

    /// <summary>Shows a replay. At its end the scene leads to the list of replays.</summary>
    /// <param name="player">The player's progress, which provides units that are shown but did not fight.</param>
    public static void Open(Replay replay, ReplayStart start, GameContent content, UserProgression player)
    {
        BattleScene.Open(null, content, player);
        if (start == ReplayStart.End) new SceneObject("Main").Add<KalnReplayTestSceneMain>().Replay = ReplaySerializer.SerializeReplay(replay, optimize: false);
        else Start(replay, start, KalnScene.KalnReplays);
    }

    /// <summary>Whether the replay can be shown. It may come from anywhere, so it can be broken.</summary>
    public static bool CanBegin(Replay replay)
    {
        GiveBoard(replay);
        // Each player gets an entity with all that belongs to it, which takes far more memory than the two braces that can stand for it.
        if (replay.BattleConfiguration is not { Board: not null, Player.Players.Count: <= MostPlayers }) return false;
        try
        {
            new ReplayRunner(new NullLogger(), replay, timeSource: null).InitializeBattle();
            return replay.BattleConfiguration.Player.FindPlayerConfigByTeam(TeamId.Team1_Default) != null;
        }
        catch (Exception) { return false; }
    }

    /// <summary>Adds the board to a replay. Servers may leave it out, because the game has all boards.</summary>
    private static void GiveBoard(Replay replay)
    {
        if (replay is not { BoardId: { } boardId, BattleConfiguration: { Board: null } battle } || Globals.Get() is not { currentKalnUniverse: { } universe } globals) return;
        if (universe.GetBoard(boardId) == null) return;
        BattleConfigBuilder builder = new(globals.unitProgression!, new(globals.gameConfigData.gameConfigDto!, universe), globals.logger!, universe.GetBoard);
        builder.BuildReplayConfig(battle, replay, universe.GetTileConfigurations());
    }

    /// <summary>Hides parts of the interface for a trailer. In other replays developers choose that themselves.</summary>
    internal static void HideForTrailer(Settings settings, bool isTrailer) =>
        // Health bars stay visible, because they show which units are about to die.
        settings.Meanwhile = isTrailer ? new(_hiddenInTrailers.Select(toggle => KeyValuePair.Create(toggle, true))) { [FeatureToggle.BattleUI_HideHealthBars] = false } : null;

    /// <param name="back">The scene that follows the replay.</param>
    internal static void Start(Replay replay, ReplayStart start, KalnScene back)
    {
        var globals = Globals.Get()!;
        GiveBoard(replay);
        BattleScene.Know(globals, replay.BattleConfiguration!);
        var (units, logger, menus, settings) = (globals.unitProgression, globals.logger, globals.menuSystems, globals.settings);
        var isTrailer = start == ReplayStart.Trailer;
        if (!isTrailer || !RunningBattle.IsActive) HideForTrailer(settings, isTrailer);
        menus.BattleMenus.TryStartMatch(new()
        {
            StartingGameMode = start switch
            {
                ReplayStart.Steps => new DebugReplayGameModeSource(replay, units, logger, menus, settings, ReplayMode.StepByStep),
                ReplayStart.End => new DebugReplayGameModeSource(replay, units, logger, menus, settings, ReplayMode.UntilEnd),
                ReplayStart.Trailer => new TrailerGameModeSource(replay, units, logger, menus, settings),
                _ => new UserReplayGameModeSource(replay, AReplayGameModeStrategy.For(replay, menus) ?? new TestReplayGameModeStrategy(), units, logger, menus, settings, globals.gameViewsRoutineStarter),
            },
            OverrideMetaScene = back,
        }, checkIfAlreadyRunning: isTrailer);
    }

    [SceneRecipe(nameof(KalnScene.KalnReplays))]
    internal static void BuildReplays()
    {
        var main = new SceneObject("Main").Add<KalnReplaySceneMain>();
        main.ReplayContainer = new SceneObject("Replays", typeof(RectTransform)).Add<SandboxReplaysScreen>();
    }
}

/// <summary>Lets a developer choose a replay and shows it.</summary>
public sealed class KalnReplaySceneMain : Behaviour
{
    public SandboxReplaysScreen ReplayContainer = null!;

    public void StartDebugReplay(Replay replay) => Globals.Get().menuSystems.BattleMenus.StartReplayMatch(replay);
    public void StartTrailerReplay(Replay replay) => Globals.Get().menuSystems.BattleMenus.StartTrailerReplayMatch(replay);

    /// <returns>True, because battles of all modes can be watched here.</returns>
    public bool StartUserReplay(Replay replay)
    {
        ReplayScene.Start(replay, ReplayStart.Watch, KalnScene.KalnReplays);
        return true;
    }

    /// <summary>Replaces the service for replays, which needs the rest of the game.</summary>
    private static IReplayProgression Offline => Answers.Create<IReplayProgression>((_, arguments) =>
    {
        if (arguments is [.., IReplayProgression.OnPostReplayResult onPosted]) onPosted(PostReplayResult.Error, "");
        if (arguments is [.., IReplayProgression.OnFetchTestReplayResult onFetched]) onFetched(FetchReplayResult.Error, "");
        return null;
    });

    protected override void OnStarted()
    {
        var globals = Globals.Get();
        ReplayContainer.Init(globals.menuSystems);
        ReplayContainer.Init(globals.gameServices == null ? Offline : globals.userProgression.ReplayProgression, onBackButtonPressed: null, StartDebugReplay, StartUserReplay, StartTrailerReplay);
        ReplayContainer.Show();
    }
}

/// <summary>Plays a stored battle from the beginning to the end, again and again.</summary>
public sealed class KalnReplayTestSceneMain : Behaviour
{
    /// <summary>The replay as text.</summary>
    public string Replay = "";

    protected override void OnStarted()
    {
        var read = ReplaySerializer.DeserializeReplay(Replay);
        if (read.Replay is { } replay && ReplayScene.CanBegin(replay))
        {
            // In older replays units join one by one.
            replay.BattleConfiguration!.UseGroupForAddUnit = true;
            ReplayScene.Start(replay, ReplayStart.End, KalnScene.KalnBattle);
        }
        else Globals.Get().logger.Log("Cannot start replay test scene. Replay error: " + (read.Error ?? "the battle cannot begin"), LogTopic.Tools, LogLevel.Error);
    }
}
