using Engine;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Leads to the tools that have scenes of their own.</summary>
public sealed class DebugPagesPanel : DebugPanel
{
    public override string Name => "Pages";
    public override int Order => 30;
    public override bool IsThere => !IsInBattle && Loader.Started();

    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugButton("Battles put together", () => Menus.viewCommandExecutor.ToSandboxBattles(true)), new DebugButton("Battles without end", () => Menus.viewCommandExecutor.ToSandboxAutomated(true)),
        new DebugButton("Replays", () => Menus.viewCommandExecutor.ToSandboxReplays(true)), new DebugButton("Live matches", () => Menus.viewCommandExecutor.ToSyncPvpSandbox(true)),
        new DebugHeading("Boards"), new DebugButton("Change boards", () =>
        {
            Menus.debugSettingsMenu.Hide();
            BoardEditor.ShowAll(Globals.Get().currentKalnUniverse);
        }) { Note = "In a battle with cheats, control and the arrow down show its board, where it can be tried out at once; here control and arrows lead from board to board.", IsDangerous = true }, new DebugText(() => string.Join("\n",
        Globals.Get()?.currentKalnUniverse.Boards.Select(board => $"{board.Id}: {board.SpawnPointSets.Count} places to begin") ?? [])),
    ];
}

public sealed partial class ViewCommandExecutor
{
    public void ToSandboxBattles(bool isPlayerAction) => ToTools(KalnScene.KalnSandbox, Navigation.SaveSandboxAsLastOpenBattleTabScreen);
    public void ToSandboxAutomated(bool isPlayerAction) => ToTools(KalnScene.KalnEndlessBattles, Navigation.SaveSandboxAutomatedAsLastOpenBattleTabScreen);
    public void ToSandboxReplays(bool isPlayerAction) => ToTools(KalnScene.KalnReplays, Navigation.SaveSandboxReplaysAsLastOpenBattleTabScreen);
    public void ToSyncPvpSandbox(bool isPlayerAction) => ToTools(KalnScene.KalnSyncPvp, Navigation.SaveSyncPvpSandboxAsLastOpenBattleTabScreen);

    private void ToTools(KalnScene scene, Action remember)
    {
        remember();
        menus.HideAllMenus();
        WayBack.Show();
        Loader.LoadTools(scene);
    }
}

/// <summary>From the scenes of developers back into the player's game. Battles that begin there have a way out of their own.</summary>
internal sealed class WayBack : Behaviour
{
    private const int Order = 990;

    private SceneObject _button = null!;

    public static void Show()
    {
        if (SceneObject.FindAll<WayBack>().Length > 0) return;
        var layer = Layer("WayBack", Order);
        layer.KeepAcrossScenes = true;
        var it = layer.Add<WayBack>();
        // The only place that is free on all of them
        it._button = At(Act("", "button.icon", layer, it.Leave, "home"), Align.UpperCenter, 0, -12, 96, 72).SceneObject;
        it._button.Name = "WayBack";
        it._button.SetActive(false);
    }

    /// <summary>Battles can be left by themselves, but some begin anew again and again.</summary>
    protected override void OnFrame() => _button.SetActive(!Loader.IsLoading() && (!RunningBattle.IsActive || View?.IsBattleOver() == true));

    private static KalnMainView? View => SceneObject.FindAll<KalnMainView>().FirstOrDefault();

    private void Leave()
    {
        Destroy(SceneObject);
        // Otherwise the battle tab would lead nowhere else any more.
        Globals.Get().menuSystems.navigation.SaveGameModesAsLastOpenBattleTabScreen();
        ReplayScene.HideForTrailer(Globals.Get().settings, isTrailer: false);
        if (View is not { } view) Loader.LoadMeta();
        else
        {
            view.Initialization.OverrideMetaScene = null;
            view.EndBattleAndGoToMeta();
        }
    }
}
