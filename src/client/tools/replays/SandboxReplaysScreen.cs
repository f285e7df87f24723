/*
 * Shows one of two contents under a pair of tabs: the recordings of this device or those of the
 * service. OnCreated builds the panel, the tabs and both contents, Init then hands the contents
 * their delegates, and Show registers the screen for the back button and opens the device tab.
 * Both tab methods hide one content before they show the other. Hiding or destroying the screen
 * takes it off the back button again.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows recorded battles to developers: those on this device, and those of the service.</summary>
public sealed class SandboxReplaysScreen : MainNavigationMenu, IBackButtonControlled
{
    internal Button TabReplay = null!, TabList = null!;
    internal ReplayContainer ReplayContainer = null!;
    internal ReplayListsContainer ListContainer = null!;
    private Action? _onBackButtonPressed;

    public bool IsPopup => false;
    public bool ShouldBeAlwaysOnTop => false;

    /// <summary>
    /// Passes the delegates on to both containers, so OnCreated must have made them by then. The
    /// service's list gets only startReplayBattle.
    /// </summary>
    public void Init(
        IReplayProgression replayProgression, Action? onBackButtonPressed, Action<Replay> startReplayBattle, Func<Replay, bool> startUserReplayBattle,
        Action<Replay> startTrailerReplay)
    {
        GuiId = GuiId.SandboxReplays;
        _onBackButtonPressed = onBackButtonPressed;
        ReplayContainer.Init(startReplayBattle, startUserReplayBattle, startTrailerReplay);
        ReplayContainer.Init(replayProgression);
        ListContainer.Init(startReplayBattle);
    }

    public override void Show()
    {
        base.Show();
        BackButtonManager.Register(this);
        ShowReplayTab();
    }

    public void ShowReplayTab()
    {
        ListContainer.Hide();
        ReplayContainer.Show();
        Mark(TabReplay);
    }

    public void ShowListTab()
    {
        ReplayContainer.Hide();
        // This also gives ReplaysTool its sender and key, so the list is ready for requests once
        // its tab has been opened.
        ListContainer.Show();
        Mark(TabList);
    }

    public void HandleOnReplayTabPressed() => ShowReplayTab();
    public void HandleOnListTabPressed() => ShowListTab();
    public void HandleOnBackButtonPressed() => _onBackButtonPressed?.Invoke();
    public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => true;

    protected override void HideInternal()
    {
        BackButtonManager.Unregister(this);
        base.HideInternal();
    }

    /// <summary>
    /// Covers a screen that is destroyed without having been hidden. The manager may be gone by
    /// then, hence the null check.
    /// </summary>
    protected override void OnDestroyed() => BackButtonManager?.Unregister(this);

    protected override void OnCreated()
    {
        BuildCanvas();
        var panel = Shape.New<Image>("Panel", "panel", this).Stretch();
        panel.RaycastTarget = true;
        Text("Recorded battles", "title", panel, Align.UpperLeft, 30, -24, 900, 80);
        TabReplay = Tab("THIS DEVICE", 24, HandleOnReplayTabPressed);
        TabList = Tab("SERVICE", 548, HandleOnListTabPressed);
        ReplayContainer = Content("Recording").Add<ReplayContainer>();
        ListContainer = Content("Service").Add<ReplayListsContainer>();

        Button Tab(string text, float x, Action onTap)
        {
            // Tabs are 508 wide: the first ends at 24 + 508 = 532, and the second starts 16
            // further on, at 548.
            var tab = At(Shape.New<Button>(text, "button.tab", panel).Text(text), Align.UpperLeft, x, -120, 508, 92);
            tab.Clicked.Add(onTap);
            return tab;
        }

        // The top inset of 236 is the tabs' lower edge, 120 + 92 = 212, plus the margin of 24.
        SceneObject Content(string name) => Shape.New<RectTransform>(name, "", panel).Stretch(24, 24, 24, 236).SceneObject;
    }

    private void Mark(Button chosen)
    {
        // Both tabs are styled each time, so that the one chosen before loses its mark.
        foreach (var tab in (Button[])[TabReplay, TabList]) tab.Style(tab == chosen ? "button.info" : "button.tab");
    }
}
