using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Begins battles without end between units that a developer chooses.</summary>
public sealed class KalnEndlessBattlesSceneMain : Behaviour
{
    public KalnUniverse? Universe;
    public AutoBattlesContainer AutoBattlesContainer = null!;
    public SandboxScreen SandboxScreen = null!;

    public void StartBattle(IEndlessBattleConfig configuration)
    {
        AutoBattlesContainer.Hide();
        Globals.Get().menuSystems.BattleMenus.StartEndlessMatches(configuration);
    }

    protected override void OnStarted()
    {
        var globals = Globals.Get();
        var player = globals.userProgression;
        SandboxScreen.Init(player, _ => { }, () => { });
        AutoBattlesContainer.Init(StartBattle, globals.menuSystems.WidgetPool, globals.menuSystems.viewCommandExecutor, player.TreasureBeachProgression, player.WavesProgression);
        AutoBattlesContainer.Show(
            SandboxScreen.WhitelistedUnits, [.. SandboxScreen.AvailableBoards[GameMode.PvP].Concat(SandboxScreen.AvailableBoards[GameMode.Campaign]).DistinctBy(option => option.Board.BoardId)]);
    }

    internal static void Open(IGameModeSource source)
    {
        Globals.Get()?.LoadGameConfigIfUpdated("AutoBattle");
        Loader.LoadBattle(new() { StartingGameMode = source, OverrideMetaScene = KalnScene.KalnEndlessBattles });
    }
}
