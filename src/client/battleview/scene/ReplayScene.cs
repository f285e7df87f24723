using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>How a recorded battle is shown.</summary>
public enum ReplayStart
{
    /// <summary>As a player watches it.</summary>
    Watch,

    /// <summary>With a developer's controls.</summary>
    Steps,

    /// <summary>On its own, from its beginning to its end.</summary>
    End,

    /// <summary>A tap goes on; nothing lies over the battle.</summary>
    Trailer,
}

/// <summary>Recorded battles, without the rest of the game.</summary>
public static class ReplayScene
{
    private static readonly FeatureToggle[] _hiddenInTrailers =
    [
        FeatureToggle.BattleUI_HideAbilityButtons, FeatureToggle.BattleUI_HideUnitBarSegments, FeatureToggle.BattleUI_HideTurnChange, FeatureToggle.BattleUI_HideMiscButtons,
        FeatureToggle.BattleUI_HideTopBar, FeatureToggle.BattleUI_HideAdditionalDamageFlyouts, FeatureToggle.BattleUI_HideAllOtherBattleFlyouts,
    ];

    /// <summary>Shows one. Its end leads to the others.</summary>
    /// <param name="player">Knows heroes who are shown but did not fight.</param>
    public static void Open(Replay replay, ReplayStart start, GameContent content, UserProgression player)
    {
        BattleScene.Open(null, content, player);
        if (start == ReplayStart.End) new SceneObject("Main").Add<KalnReplayTestSceneMain>().Replay = ReplaySerializer.SerializeReplay(replay, optimize: false);
        else Start(replay, start, KalnScene.KalnReplays);
    }

    /// <summary>Anybody may have written the recording.</summary>
    public static bool CanBegin(Replay replay)
    {
        GiveBoard(replay);
        if (replay.BattleConfiguration?.Board is null) return false;
        try
        {
            new ReplayRunner(new NullLogger(), replay, timeSource: null).InitializeBattle();
            return replay.BattleConfiguration.Player.FindPlayerConfigByTeam(TeamId.Team1_Default) != null;
        }
        catch (Exception) { return false; }
    }

    /// <summary>Servers may keep recordings without it, since the game has all boards.</summary>
    private static void GiveBoard(Replay replay)
    {
        if (replay is not { BoardId: { } boardId, BattleConfiguration: { Board: null } battle } || Globals.Get() is not { currentKalnUniverse: { } universe } globals) return;
        if (universe.GetBoard(boardId) == null) return;
        BattleConfigBuilder builder = new(globals.unitProgression!, new(globals.gameConfigData.gameConfigDto!, universe), globals.logger!, universe.GetBoard);
        builder.BuildReplayConfig(battle, replay, universe.GetTileConfigurations());
    }

    /// <summary>Outside trailers, developers choose by themselves what is hidden.</summary>
    internal static void HideForTrailer(Settings settings, bool isTrailer) =>
        // Whoever films wants to see who is about to fall.
        settings.Meanwhile = isTrailer ? new(_hiddenInTrailers.Select(toggle => KeyValuePair.Create(toggle, true))) { [FeatureToggle.BattleUI_HideHealthBars] = false } : null;

    /// <param name="back">Where the end of the battle leads.</param>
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

/// <summary>Lets a developer look for a recorded battle and shows it.</summary>
public sealed class KalnReplaySceneMain : Behaviour
{
    public SandboxReplaysScreen ReplayContainer = null!;

    public void StartDebugReplay(Replay replay) => Globals.Get().menuSystems.BattleMenus.StartReplayMatch(replay);
    public void StartTrailerReplay(Replay replay) => Globals.Get().menuSystems.BattleMenus.StartTrailerReplayMatch(replay);

    /// <returns>True: here battles of every mode can be watched.</returns>
    public bool StartUserReplay(Replay replay)
    {
        ReplayScene.Start(replay, ReplayStart.Watch, KalnScene.KalnReplays);
        return true;
    }

    /// <summary>Without the rest of the game nobody takes or gives a recording.</summary>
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

/// <summary>Plays one stored battle from its beginning to its end, again and again.</summary>
public sealed class KalnReplayTestSceneMain : Behaviour
{
    /// <summary>As text.</summary>
    public string Replay = "";

    protected override void OnStarted()
    {
        var read = ReplaySerializer.DeserializeReplay(Replay);
        if (read.Replay is { } replay && ReplayScene.CanBegin(replay))
        {
            // Older recordings tell of those who join one by one.
            replay.BattleConfiguration!.UseGroupForAddUnit = true;
            ReplayScene.Start(replay, ReplayStart.End, KalnScene.KalnBattle);
        }
        else Globals.Get().logger.Log("Cannot start replay test scene. Replay error: " + (read.Error ?? "the battle cannot begin"), LogTopic.Tools, LogLevel.Error);
    }
}
