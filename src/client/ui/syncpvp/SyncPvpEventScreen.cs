#nullable disable annotations
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows one of several screens, each behind its own button.</summary>
public sealed partial class UI_Tabs : Behaviour
{
    private sealed record Tab(Button Button, Screen Menu);

    private readonly Dictionary<int, Tab> _tabs = [];
    private RectTransform _container;

    public int ActiveTab { get; private set; } = -1;

    /// <param name="menu">None for a tab without content.</param>
    public void InitTab(int index, Screen menu, Action<Localize> titleLocalize)
    {
        var button = At(Shape.New<Button>($"Tab{index}", "button.tab", this), Align.UpperLeft, index * 516, 0, 508, 100);
        titleLocalize(LabelExtensions.Term("Title", "heading.center", button, Align.MiddleCenter, 0, 3, 480, 70));
        button.Clicked.Add(() => SetActiveTab(index));
        if (menu != null)
        {
            menu.Transform.SetParent(_container, false);
            menu.Stretch();
            menu.SceneObject.SetActive(false);
        }
        _tabs[index] = new(button, menu);
    }

    public void SetActiveTab(int index)
    {
        ActiveTab = index;
        foreach (var (i, tab) in _tabs)
        {
            tab.Button.Style(i == index ? "button.info" : "button.tab");
            if (tab.Menu != null) tab.Menu.SceneObject.SetActive(i == index);
        }
    }

    public static UI_Tabs Create(EngineObject parent)
    {
        var place = Shape.New<RectTransform>("Tabs", "", parent);
        var it = place.SceneObject.Add<UI_Tabs>();
        it._container = Shape.New<RectTransform>("Content", "", place).Stretch(0, 0, 0, 116);
        return it;
    }
}

/// <summary>The live event in which players fight each other live. Who is on it can be found by opponents.</summary>
public sealed class SyncPvpEventScreen : MainNavigationMenu, IBackButtonControlled
{
    /// <summary>The event is surely over then.</summary>
    private const int MillisAfterEnd = 30;

    internal int MainTabIndex = 0, LeaderboardTabIndex = 1;
    internal UI_Tabs Tabs;
    internal SimpleCooldownClockTimer Time;
    private readonly List<CallbackId> _eventRunsOutCallbacks = [];
    private ISyncPvpProgression _syncPvpProgression;
    private ISynchronousNetwork _synchronousNetwork;
    private ITimeScheduler _timeScheduler;
    private ITimeSource _timeSource;
    private IGameServices _gameServices;
    private Action _onBackButtonPressed;

    public bool IsPopup => false;
    public bool ShouldBeAlwaysOnTop => false;
    public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => true;
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.Yes;

    /// <param name="mainTabMenu">The way through the event.</param>
    /// <param name="leaderboardTabMenu">Its ranking.</param>
    public void Init(
        ISyncPvpProgression syncPvpProgression, ISynchronousNetwork synchronousNetwork, ITimeScheduler timeScheduler, ITimeSource timeSource, Screen mainTabMenu, Screen leaderboardTabMenu,
        IGameServices gameServices, Action onBackButtonPressed)
    {
        GuiId = GuiId.SyncPvpEventScreen;
        (_syncPvpProgression, _synchronousNetwork, _timeScheduler, _timeSource) = (syncPvpProgression, synchronousNetwork, timeScheduler, timeSource);
        (_gameServices, _onBackButtonPressed) = (gameServices, onBackButtonPressed);
        Tabs.InitTab(MainTabIndex, mainTabMenu, title => title.Show("UI/HeroReleaseScreen_Tabs_Progress"));
        Tabs.InitTab(LeaderboardTabIndex, leaderboardTabMenu, title => title.Show("UI/HeroReleaseScreen_Tabs_Leaderboard"));
    }

    public override void Show()
    {
        base.Show();
        if (!_syncPvpProgression.TryGetVisibleLiveEvent(out var liveEvent, out _, out _) || liveEvent == null)
        {
            _onBackButtonPressed?.Invoke();
            return;
        }
        _syncPvpProgression.StartCurrentLiveEventIfNecessary();
        _syncPvpProgression.TryHandleLingeringGames();
        var left = liveEvent.HasActiveTimeLeft(_timeSource) ? liveEvent.GetTimeLeft(_timeSource) : liveEvent.GetVisibleTimeLeft(_timeSource);
        _timeScheduler.RemoveCallbacks(_eventRunsOutCallbacks, clearCallbackList: true);
        _timeScheduler.ScheduleCallbackRelative(new((long)left.TotalMilliseconds + MillisAfterEnd), HandleOnBackButtonPressed, _eventRunsOutCallbacks);
        ShowRemainingTime(left);
        Tabs.SetActiveTab(MainTabIndex);
        BackButtonManager?.Register(this);
        _synchronousNetwork.Connect(_gameServices.GetUserId() ?? "");
    }

    public void HandleOnBackButtonPressed() => _onBackButtonPressed?.Invoke();
    public void HandleOnScreenInfoButtonTapped(SceneObject button) => TooltipManager.ShowDescription(button, ArrowPosition.Up, text => text.Show("UI/SyncPvp_Main_tooltip_GameMode"));
    public void ShowComingSoonFlyout(Transform positionTransform) => FlyoutManager.ShowGenericMessage("UI/ComingSoon", positionTransform.Position);
    public void ShowRemainingTime(TimeSpan timeSpan) => Time.Show(timeSpan);

    protected override void HideInternal()
    {
        base.HideInternal();
        _timeScheduler?.RemoveCallbacks(_eventRunsOutCallbacks, clearCallbackList: true);
        BackButtonManager?.Unregister(this);
        ReturnAllTrackedInstancesToPool();
    }

    protected override void OnCreated()
    {
        BuildCanvas(10);
        Shape.New<Image>("Back", "panel", this).Stretch(-6, -6, -6, -6).RaycastTarget = true;
        var page = Upright(Shape.New<RectTransform>("Page", "", this));
        LabelExtensions.Term("Headline", "title", page, Align.UpperLeft, 30, -20, 560, 88, Align.MiddleLeft).Show("UI/SyncPvpScreen_Title");
        Time = SimpleCooldownClockTimer.Create(page, Align.UpperRight, -250, -40, 220);
        var info = Square("info", -132);
        info.Clicked.Add(() => HandleOnScreenInfoButtonTapped(info.SceneObject));
        Square("close", -24).Clicked.Add(HandleOnBackButtonPressed);
        Tabs = UI_Tabs.Create(page).Stretch(24, 24, 24, 130);
        SceneObject.SetActive(false);

        Button Square(string sign, float x)
        {
            var button = At(Shape.New<Button>(sign, "button", page), Align.UpperRight, x, -20, 92, 88);
            Sign(sign, "text", button, Align.MiddleCenter, 0, 3, 48);
            return button;
        }
    }
}
