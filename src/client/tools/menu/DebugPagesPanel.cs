using Engine;
using KalnBattle;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Leads to the tools that have scenes of their own.</summary>
public sealed class DebugPagesPanel : DebugPanel
{
    private static int _board;

    /// <summary>Opens the gallery in a window of its own, as its pages have players of their own. Null if no further window can be opened.</summary>
    public static Action? OpenGallery { get; set; }

    public override string Name => "Pages";
    public override int Order => 30;
    public override bool IsThere => !IsInBattle && Loader.Started();

    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugButton("Battles put together", () => Menus.viewCommandExecutor.ToSandboxBattles(true)), new DebugButton("Battles without end", () => Menus.viewCommandExecutor.ToSandboxAutomated(true)),
        new DebugButton("Replays", () => Menus.viewCommandExecutor.ToSandboxReplays(true)), new DebugButton("Live matches", () => Menus.viewCommandExecutor.ToSyncPvpSandbox(true)),
        .. OpenGallery is { } open ? [new DebugButton("The gallery", open) { Note = "In another window: all that the game can show, with made-up players." }] : Array.Empty<DebugElement>(),
        new DebugButton("Refresh shops", static () => GlobalEvents.onDebugRefreshStores?.Invoke()),
        new DebugHeading("Boards"), .. Boards is { Count: > 0 } boards ? (DebugElement[])
        [
            new DebugChoice("Board", [.. boards.Select(board => $"{board.Id}: {board.SpawnPointSets.Count} places to begin")], () => _board, to => _board = to),
            new DebugButton("Look at it", () => ShowBoard(isPreview: true)) { IsDangerous = true }, new DebugButton("Change it", () => ShowBoard(isPreview: false))
            { Note = "Control and arrows lead from board to board. In a battle with cheats, control and the arrow down show its own, where it can be tried out at once.", IsDangerous = true },
        ] : [],
    ];

    private static List<BoardConfiguration> Boards => Globals.Get() is { } game ? BoardEditor.GetBoards(game.currentKalnUniverse) : [];

    private void ShowBoard(bool isPreview)
    {
        Menus.debugSettingsMenu.Hide();
        BoardEditor.ShowAlone(_board, isPreview, Globals.Get().currentKalnUniverse);
    }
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

/// <summary>A button that leads from the developers' scenes back into the game. Battles that begin there have a way out of their own.</summary>
internal sealed class WayBack : Behaviour, IBackButtonControlled
{
    private const int Order = 990;

    private SceneObject _button = null!;

    public static void Show()
    {
        if (SceneObject.FindAll<WayBack>().Length > 0) return;
        var layer = Layer("WayBack", Order);
        layer.KeepAcrossScenes = true;
        var it = layer.Add<WayBack>();
        // This is the only place that is free on all of these scenes
        it._button = At(Act("", "button.icon", layer, it.Leave, "home"), Align.UpperCenter, 0, -12, 96, 72).SceneObject;
        it._button.Name = "WayBack";
        it._button.SetActive(false);
    }

    /// <summary>The button is hidden in battles, which can be left by themselves. It is shown at their end, as some begin again and again.</summary>
    protected override void OnFrame()
    {
        var isFree = !Loader.IsLoading() && (!RunningBattle.IsActive || View?.IsBattleOver() == true);
        if (isFree == _button.ActiveSelf) return;
        _button.SetActive(isFree);
        var keys = Globals.Get().menuSystems.BackButtonManager;
        if (isFree) keys.Register(this);
        else keys.Unregister(this);
    }

    public bool IsPopup => false;
    public bool ShouldBeAlwaysOnTop => false;
    public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => true;
    public void HandleOnBackButtonPressed() => Leave();

    private static KalnMainView? View => SceneObject.FindAll<KalnMainView>().FirstOrDefault();

    private void Leave()
    {
        Destroy(SceneObject);
        // Otherwise the battle tab would always lead to this scene.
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
