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

    public void StartBattle(IEndlessBattleConfig configuration)
    {
        AutoBattlesContainer.Hide();
        StartBattle(configuration, Universe);
    }

    protected override void OnStarted()
    {
        var globals = Globals.Get()!;
        SandboxScreen.Init(globals.userProgression, globals.menuSystems.viewCommandExecutor, () => { });
        AutoBattlesContainer.Init(StartBattle, globals.menuSystems.WidgetPool);
        AutoBattlesContainer.Show(SandboxScreen.WhitelistedUnits, SandboxScreen.AvailableBoards[GameMode.PvP]);
    }

    /// <summary>Goes on when the scene with the choice is gone.</summary>
    private static void StartBattle(IEndlessBattleConfig configuration, KalnUniverse universe)
    {
        var globals = Globals.Get()!;
        KalnMainView.Initialization = new()
        {
            StartingGameMode = new EndlessGameModeSource(
                configuration, next => StartBattle(next, universe), globals.unitProgression, globals.gameViewsRoutineStarter, globals.gameConfigData.gameConfigDto!, universe,
                globals.logger, new NullBattleDataReporter()),
            OverrideMetaScene = KalnScene.KalnEndlessBattles,
        };
        Scenes.Load(nameof(KalnScene.KalnBattle));
    }
}
