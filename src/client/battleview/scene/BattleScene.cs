using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Creates scenes with a single battle, without the rest of the game.</summary>
public static class BattleScene
{
    /// <param name="seed">The seed; null for a random battle each time.</param>
    /// <param name="speed">The speed; null lets the player choose.</param>
    /// <param name="autoPlay">Whether the computer plays the player's turns, too.</param>
    /// <param name="deployment">The choice of units; null starts with the units of the battle.</param>
    /// <param name="lightningVictory">Null if a lightning victory has no additional rewards.</param>
    /// <param name="tellsTurns">Whether turns are announced in large letters, which cover the middle of the board.</param>
    /// <param name="onFinished">Returns true if the battle stays at its end. Otherwise it starts again.</param>
    public static KalnMainView Open(BattleConfiguration battle, int? seed, float? speed, bool autoPlay, Predicate<BattleEndReason>? onFinished = null, BattleDeployment? deployment = null,
        ILightningVictory? lightningVictory = null, bool tellsTurns = true)
    {
        (RenderSettings.Mood, RenderSettings.Ambient) = (Mood.Day, new(0.40f, 0.47f, 0.68f));
        var globals = OpenGlobals(battle);
        KalnAssets.Source = (_, asset) => ContentUniverse.CreateBoardAsset(battle.Board, asset);
        BattleUnits units = new(battle) { Difficulty = deployment == null ? null : deployment.Progression.GetDifficultyIndexForPower };
        globals.unitProgression = units.Progression;
        // The battle is shown once the pictures on the heroes' cards are there. Their models are made first, or they would wait for those of the board.
        Pace.Hold();
        foreach (var hero in deployment?.Heroes ?? []) UnitArt.Portrait(hero, 256);
        return Build(new()
        {
            ProvidedBattle = deployment == null, StartingBattle = battle,
            StartingGameMode = new TestSceneBattleModeSource(battle, units, globals.menuSystems) { CustomSeed = seed, CustomSpeed = speed, OnFinished = onFinished, ShowTurnChange = tellsTurns && !autoPlay,
                Deployment = deployment, LightningVictory = lightningVictory },
            OnBattleInitialized = view => view.GameViews.SetAutoPlayEnabled(autoPlay),
        });
    }

    /// <summary>Opens a scene in which a developer can start battles of the content, and to which they return.</summary>
    /// <param name="scene">The scene; null for the present one.</param>
    /// <param name="player">The player, whose heroes can be used in the battles.</param>
    /// <param name="logger">The logger that the player's progress uses as well.</param>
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

    /// <summary>Uses the units, tiles and boards of this content for all following battles.</summary>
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

    /// <summary>Destroys all objects, including those that are switched off. They would keep the whole battle in memory.</summary>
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

    /// <summary>Uses the units, the tiles and the board of this battle, even if the content has others with the same names.</summary>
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

        // A single battle may have no player, so the default answers allow only automatic play.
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
