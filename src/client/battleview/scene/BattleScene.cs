using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>A scene with one battle that is played without the rest of the game.</summary>
public static class BattleScene
{
    /// <param name="seed">None draws another battle each time.</param>
    /// <param name="speed">None lets the player choose.</param>
    /// <param name="autoPlay">The computer plays for the person too.</param>
    /// <param name="deployment">None starts with the units that the battle has.</param>
    /// <param name="lightningVictory">None where a quick victory gives nothing more.</param>
    /// <param name="tellsTurns">In large words, which cover the middle of the board.</param>
    /// <param name="onFinished">Answers whether the battle stays at its end; otherwise it begins anew.</param>
    public static KalnMainView Open(BattleConfiguration battle, int? seed, float? speed, bool autoPlay, Predicate<BattleEndReason>? onFinished = null, BattleDeployment? deployment = null,
        ILightningVictory? lightningVictory = null, bool tellsTurns = true)
    {
        (RenderSettings.Mood, RenderSettings.Ambient) = (Mood.Day, new(0.40f, 0.47f, 0.68f));
        var globals = OpenGlobals(battle);
        KalnAssets.Source = (_, asset) => ContentUniverse.CreateBoardAsset(battle.Board, asset);
        BattleUnits units = new(battle) { Difficulty = deployment == null ? null : deployment.Progression.GetDifficultyIndexForPower };
        globals.unitProgression = units.Progression;
        return Build(new()
        {
            ProvidedBattle = deployment == null, StartingBattle = battle,
            StartingGameMode = new TestSceneBattleModeSource(battle, units, globals.menuSystems) { CustomSeed = seed, CustomSpeed = speed, OnFinished = onFinished, ShowTurnChange = tellsTurns && !autoPlay,
                Deployment = deployment, LightningVictory = lightningVictory },
            OnBattleInitialized = view => view.GameViews.SetAutoPlayEnabled(autoPlay),
        });
    }

    /// <summary>Opens a scene from which a developer begins battles of the content, and to which these lead back.</summary>
    /// <param name="scene">None stays where it is.</param>
    /// <param name="player">May bring heroes into the battles.</param>
    /// <param name="logger">The one that the player's progress has as well.</param>
    public static void Open(KalnScene? scene, GameContent content, UserProgression player, KalnLogger? logger = null)
    {
        (RenderSettings.Mood, RenderSettings.Ambient) = (Mood.Day, new(0.40f, 0.47f, 0.68f));
        var globals = OpenGlobals(GetUnits(content, player), content.Tiles, content.Boards, logger);
        (globals.userProgression, globals.unitProgression, globals.menuSystems.Player) = (player, player.UnitProgression, player);
        (globals.gameConfigData, globals.globalConfigData) = (new(globals.logger, content.Config), new(globals.logger, content.Global));
        KalnLocalization.Init(player, globals.gameConfigData);
        globals.LeaveBattle = Loader.LoadBackToMeta;
        SetBoards(content);
        if (scene is { } name) SceneLoader.LoadScene(name.ToString());
    }

    /// <summary>Battles show from now on what this content has.</summary>
    internal static void Know(Globals globals, GameContent content, UserProgression player)
    {
        SetUniverse(globals, GetUnits(content, player), content.Tiles, content.Boards);
        SetBoards(content);
    }

    private static void SetBoards(GameContent content) => KalnAssets.Source = (_, asset) => content.Boards.Find(board => ContentUniverse.IsBoardAsset(board.Id, asset)) is { } board
        ? ContentUniverse.CreateBoardAsset(board.GetBattleConfigVersion(), asset) : null;

    private static List<UnitConfiguration> GetUnits(GameContent content, UserProgression player)
    {
        var units = player.UnitProgression;
        List<IUnitModel> all = [.. content.Config.units.lineup.Keys.Select(units.GetUnit), .. units.GetAllNpcsAtMaxLevel(), .. units.GetSummonUnits()];
        return all.ConvertAll(unit => BattleConfigBuilder.GetUnitConfiguration(unit));
    }

    /// <summary>Ends everything, also what is switched off: it would hold on to the whole battle.</summary>
    public static void Clear()
    {
        foreach (var root in SceneObject.FindAll<Transform>(inactive: true).Where(t => t.Parent == null).Select(t => t.SceneObject).ToArray()) EngineObject.DestroyNow(root);
        TimeScaler.SetTimeScale(1);
    }

    [SceneRecipe(nameof(KalnScene.KalnBattle))]
    internal static void BuildBattle(Scene scene) => Build(scene.Request as KalnMainInitialization);

    [SceneRecipe(nameof(KalnScene.KalnEndlessBattles))]
    internal static void BuildEndlessBattles()
    {
        var canvas = Pieces.Layer("UI_Canvas_Background");
        var main = new SceneObject("Main").Add<KalnEndlessBattlesSceneMain>();
        main.Universe = Globals.Get().currentKalnUniverse;
        main.SandboxAutomatedScreen = Shape.New<RectTransform>("Automated", "", canvas).Stretch().SceneObject.Add<SandboxAutomatedScreen>();
    }

    [SceneRecipe(nameof(KalnScene.KalnSandbox))]
    internal static void BuildSandbox()
    {
        var main = new SceneObject("Main").Add<KalnSandboxSceneMain>();
        main.Universe = Globals.Get().currentKalnUniverse;
        main.SandboxScreen = Shape.New<RectTransform>("Sandbox", "", Pieces.Layer("UI_Canvas_Background")).Stretch().SceneObject.Add<SandboxScreen>();
    }

    private static Globals OpenGlobals(BattleConfiguration battle) => OpenGlobals(battle.Units, GetTiles(battle), []);
    private static List<TileConfiguration> GetTiles(BattleConfiguration battle) =>
        battle.Tiles.ConvertAll(tile => new TileConfiguration { Id = tile.Id, TriggeredAbilities = tile.TriggeredAbilities, WalkableType = tile.WalkableType, Edges = tile.Edges });

    /// <summary>Shows the units, the tiles and the board of one battle from now on, whatever the content has by that name.</summary>
    internal static void Know(Globals globals, BattleConfiguration battle)
    {
        SetUniverse(globals, battle.Units, GetTiles(battle), []);
        globals.unitProgression = new BattleUnits(battle, globals.userProgression?.UnitProgression).Progression;
        KalnAssets.Source = (_, asset) => ContentUniverse.CreateBoardAsset(battle.Board, asset);
    }

    private static void SetUniverse(Globals globals, IEnumerable<UnitConfiguration> units, List<TileConfiguration> tiles, List<BoardConfiguration> boards)
    {
        globals.currentGameViewSetup = new();
        globals.currentKalnUniverse = ContentUniverse.Create(units, tiles, boards);
        BoardSetup.Fill(globals.currentKalnUniverse.VisualConfiguration, globals.currentGameViewSetup);
        globals.currentKalnUniverse.InitializeVisualization();
    }

    private static Globals OpenGlobals(IEnumerable<UnitConfiguration> units, List<TileConfiguration> tiles, List<BoardConfiguration> boards, KalnLogger? logger = null)
    {
        Layers.Define("Default", EffectsPlayer.Layer, "GroundMain", "WaterMain");
        var root = new SceneObject("Globals") { KeepAcrossScenes = true };
        var globals = root.Add<Globals>();
        var camera = new SceneObject("BaseCamera") { Tag = "MainCamera", KeepAcrossScenes = true };
        camera.Add<Camera>();
        globals.baseCamera = camera.Add<BaseCamera>();
        globals.logger = logger ?? new();
        KalnViewLogger.SetLogger(globals.logger);
        globals.settings = new() { AllowCheatMode = true };
        globals.settings.ApplyGraphics();
        globals.soundPlayer = SoundPlayer.GetOrCreate();
        globals.soundPlayer.InitSettings(globals.settings);
        globals.tutorialManager = new WrappedTutorialManager();
        globals.gameViewsRoutineStarter = root.Add<CallbackGameObject>();
        SetUniverse(globals, units, tiles, boards);
        BackButtonManager backButtons = new(globals.tutorialManager);
        globals.gameViewsRoutineStarter.Get<CallbackGameObject>()!.OnUpdate += backButtons.Update;
        globals.menuSystems = new() { BackButtonManager = backButtons };
        globals.menuSystems.Battles = new BattleMenus(globals.menuSystems)
        {
            kalnGameHud = new Menu<KalnGameHud>(hud => hud.Init(globals.menuSystems, globals.menuSystems.FlyoutManager, globals.settings, Features())),
            kalnBattleEnd = globals.menuSystems.CreateMenuExternally<BattleEndScreen>(screen =>
            {
                var player = globals.userProgression;
                screen.Initialize(
                    player?.campaignProgressions, player?.LiveEventsProgression, player?.HeroReleaseEventProgression, player?.BattlePassProgression,
                    player?.FriendlyMatchProgression, player?.DefeatTipsUtilUtil, Features());
            }),
            kalnUnitHudsContainer = new Menu<KalnUnitHudsContainer>(container => container.Init(globals.menuSystems.WidgetPool)),
            unitDeploymentHud = new Menu<UnitDeploymentHud>(deployment =>
            {
                deployment.Init(globals.menuSystems);
                deployment.Init(globals.menuSystems.WidgetPool, globals.menuSystems.TooltipManager, globals.logger, globals.unitProgression);
            }),
            unitDraftingHud = new Menu<UnitDraftingHud>(drafting =>
            {
                drafting.Init(globals.menuSystems);
                drafting.Init(globals.menuSystems.TooltipManager);
            }),
            replayHud = new Menu<ReplayHud>(hud => hud.Init(globals.menuSystems)),
            userReplayHud = new Menu<UserReplayHud>(hud => hud.Init(globals.menuSystems)),
            invisibleTapReplayHud = new Menu<InvisibleTapReplayHud>(hud => hud.Init(globals.menuSystems)),
            guildBossHud = new Menu<GuildBossHud>(hud =>
            {
                hud.Init(globals.menuSystems);
                hud.Init();
            }),
        };
        return globals;

        // A battle by itself belongs to no player.
        IFeatureUnlocker Features() => globals.userProgression?.FeatureUnlocker
            ?? Answers.Create<IFeatureUnlocker>((name, arguments) => name == nameof(IFeatureUnlocker.IsFeatureToggleEnabled) && arguments[0] is FeatureToggle.AutoPlay ? true : null);
    }

    private static KalnMainView Build(KalnMainInitialization? request)
    {
        var scene = new SceneObject("Battle");
        scene.SetActive(false);
        var view = scene.Add<KalnMainView>();
        view.Initialization = request ?? new();
        view.Board = Child("Board");
        view.VignetteContainer = Child("Vignette");
        view.GlobalFxContainer = Child("GlobalFx");
        view.TreasureBeachWaveContainer = Child("Waves");
        view.CameraMovement = CameraMovement.Create(scene.Transform);
        view.LightmapProjector = Child("Lightmap projector").Add<Projector>();
        var camera = view.CameraMovement.CameraProxy.SceneObject;
        view.GameCamera = camera.Add<GameCamera>();
        view.GameCamera.CameraProxy = view.CameraMovement.CameraProxy;
        view.CameraTimelines = camera.Add<CameraTimelines>();
        scene.SetActive(true);
        return view;

        SceneObject Child(string name)
        {
            var child = new SceneObject(name);
            child.Transform.SetParent(scene.Transform, false);
            return child;
        }
    }
}
