using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Plays endless battles between units that a developer chooses.</summary>
public sealed class KalnEndlessBattlesSceneMain : Behaviour
{
    public KalnUniverse? Universe;
    public SandboxAutomatedScreen SandboxAutomatedScreen = null!;

    public void StartBattle(IEndlessBattleConfig configuration)
    {
        SandboxAutomatedScreen.Hide();
        Globals.Get().menuSystems.BattleMenus.StartEndlessMatches(configuration);
    }

    protected override void OnStarted()
    {
        var globals = Globals.Get();
        SandboxAutomatedScreen.Init(globals.userProgression, globals.menuSystems, StartBattle);
        SandboxAutomatedScreen.Show();
    }

    internal static void Open(IGameModeSource source)
    {
        Globals.Get()?.LoadGameConfigIfUpdated("AutoBattle");
        // Some of these battles are slow on purpose, which must not lower the developer's quality settings.
        FpsStabilizer.GetSingleton().Disable();
        Loader.LoadBattle(new() { StartingGameMode = source, OverrideMetaScene = KalnScene.KalnEndlessBattles });
    }
}
