using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Begins battles without end between units that a developer chooses.</summary>
public sealed class KalnEndlessBattlesSceneMain : Behaviour
{
    public KalnUniverse Universe = null!;
    public AutoBattlesContainer AutoBattlesContainer = null!;
    public SandboxScreen SandboxScreen = null!;
    private Menu<HeadlessBattleRunnerPopup> _headlessBattles = null!;
    private Menu<MessagePopup> _message = null!;

    public void StartBattle(IEndlessBattleConfig configuration)
    {
        AutoBattlesContainer.Hide();
        StartBattle(configuration, Universe);
    }

    protected override void OnStarted()
    {
        var globals = Globals.Get()!;
        var player = globals.userProgression;
        _headlessBattles = new(popup =>
        {
            globals.menuSystems.InitScreen(popup);
            popup.Init(globals.logger, globals.unitProgression, globals.gameConfigData);
        });
        _message = new(globals.menuSystems.InitScreen);
        SandboxScreen.Init(player, globals.menuSystems.viewCommandExecutor, () => { });
        AutoBattlesContainer.Init(StartBattle, globals.menuSystems.WidgetPool, Answers.Create<IViewCommandExecutor>(Execute), player.TreasureBeachProgression, player.WavesProgression);
        AutoBattlesContainer.Show(SandboxScreen.WhitelistedUnits, SandboxScreen.AvailableBoards[GameMode.PvP]);
    }

    /// <summary>What the panel asks for.</summary>
    private object? Execute(string command, object?[] arguments)
    {
        switch (command)
        {
            case nameof(IViewCommandExecutor.ShowHeadlessBattleRunnerPopup): _headlessBattles.Get()!.Show((IEndlessBattleConfig)arguments[0]!); break;
            case nameof(IViewCommandExecutor.ShowMessagePopup): _message.Get()!.Show((string)arguments[0]!, cancel: (bool)arguments[2]!, okCallback: (Action?)arguments[1]); break;
            case nameof(IViewCommandExecutor.StartAutomaticBattles): StartAutomaticBattles((AutomaticTestingConfigDto[])arguments[0]!, (CheatListBattleRunnerConfigsData?)arguments[2]); break;
        }
        return null;
    }

    private void StartAutomaticBattles(AutomaticTestingConfigDto[] configurations, CheatListBattleRunnerConfigsData? realBattles)
    {
        AutoBattlesContainer.Hide();
        var globals = Globals.Get()!;
        AutomaticBattleServices services = new(
            globals.userProgression, globals.gameConfigData.gameConfigDto!, Universe, globals.gameViewsRoutineStarter, globals.logger, new NullBattleDataReporter(), realBattles);
        new StartAutomaticBattlesCommand(services, Open).Execute(configurations);
    }

    /// <summary>Goes on when the scene with the choice is gone.</summary>
    private static void StartBattle(IEndlessBattleConfig configuration, KalnUniverse universe)
    {
        var globals = Globals.Get()!;
        Open(new EndlessGameModeSource(
            configuration, next => StartBattle(next, universe), globals.unitProgression, globals.gameViewsRoutineStarter, globals.gameConfigData.gameConfigDto!, universe, globals.logger,
            new NullBattleDataReporter()));
    }

    private static void Open(IGameModeSource source)
    {
        KalnMainView.Initialization = new() { StartingGameMode = source, OverrideMetaScene = KalnScene.KalnEndlessBattles };
        Scenes.Load(nameof(KalnScene.KalnBattle));
    }
}
