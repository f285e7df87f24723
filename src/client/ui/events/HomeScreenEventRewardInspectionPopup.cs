/*
 * Shows what a home screen event is about, how long it lasts and which rewards its points bring.
 * The command gathers the data from the player's progressions and hands it to the popup as one
 * record. That record also holds a callback that runs the command again when the timer reaches
 * zero, so the popup moves on from teaser to active event, or closes when the event is over.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<HomeScreenEventRewardInspectionPopup> homeScreenEventRewards => field ??= Create<HomeScreenEventRewardInspectionPopup>();
}

/// <summary>Explains an event that runs beside normal play: what brings points, and the rewards for them. The player's progress is shown on the home screen, where rewards are collected.</summary>
public sealed class HomeScreenEventRewardInspectionPopup : PanelPopup
{
    public sealed record ViewData(
        HomeScreenEventConfig Config, List<ATrackerConfig>? TrackerConfigs, List<AModifierConfig>? ModifierConfigs, TimeSpan TimeLeft, TimeSpan TeaserTimeLeft, LiveEventState LiveEventState,
        List<SummoningPortalRewardInspectionWidget.ViewData> Rewards, Action OnTimerReachedZero);

    private const float TileWidth = 190, TileHeight = 250, PictureSize = 200;

    private Localize _headline = null!, _description = null!, _notForRaids = null!, _info = null!;
    private Image _icon = null!;
    private SimpleCooldownClockTimer _timer = null!;
    private WidgetList<SummoningPortalRewardInspectionWidget> _rewards = null!;
    /// <summary>
    /// Kept after Show because the timer's format and a change of language read it later. It is
    /// null until the first showing.
    /// </summary>
    private ViewData? _data;

    public void Show(ViewData data)
    {
        // Gives back the tiles of the previous showing; otherwise the new rewards would be added
        // behind them.
        ReturnAllTrackedInstancesToPool();
        // Set before FollowLanguage and the timer run, as both take their texts from it.
        _data = data;
        var theme = data.Config.Theme ?? "";
        _icon.Sprite = HomeScreenEventWidget.GetPicture(theme);
        KalnLocalization.HomeScreenEvents.Name(_headline, theme);
        FollowLanguage();
        _notForRaids.Show("UI/Sign_NotForRaids");
        // The hint appears only when there are trackers and none of them counts raid battles. With
        // no list or an empty one it stays hidden.
        _notForRaids.SceneObject.SetActive(data.TrackerConfigs is { Count: > 0 } trackers && !trackers.Exists(it => it is TrackerConfig_RaidBattles));
        KalnLocalization.HomeScreenEvents.Info(_info, theme, data.Config.TradeInResourceCurrency ?? "");
        // A teaser counts down its own time; in any other state the time left of the event is
        // shown.
        _timer.Show(data.LiveEventState == LiveEventState.Teaser ? data.TeaserTimeLeft : data.TimeLeft);
        // The popup may have shown another event before.
        _timer.RemoveAllTimerReachedZeroEventListeners();
        _timer.TimerReachedZero += data.OnTimerReachedZero;
        foreach (var reward in data.Rewards) _rewards.Add().Show(reward);
        AnimateShow();
    }

    /// <summary>Parts of the description are translated already, so that it has to be composed again.</summary>
    public override void FollowLanguage()
    {
        // Does nothing before the first showing, when there is no event to describe.
        if (_data is { } data) KalnLocalization.HomeScreenEvents.Description(data.Config.Theme ?? "", _description, data.TrackerConfigs, data.ModifierConfigs);
    }

    protected override void Build()
    {
        _icon = Parts.Picture(null, Shape.New<RectTransform>("Icon", "", Body).Size(0, PictureSize), Align.MiddleCenter, 0, 0, PictureSize, PictureSize);
        _headline = Words("title.center");
        _timer = SimpleCooldownClockTimer.InMiddle(Body);
        // Reads the data at each formatting, so one format serves both teaser and running events.
        _timer.Format = time => HudTexts.Get($"HomeScreenEvents/HomeScreenEvent_{(_data?.LiveEventState == LiveEventState.Teaser ? "Teaser" : "Timer")}", ("TIME", time));
        _description = Words("body.center");
        _notForRaids = Words("body.center");
        _info = Words("body.center");
        _info.Get<TextLabel>()!.In("muted+30");
        var rewards = Grid(Body, TileWidth, 20);
        rewards.ChildAlignment = Align.UpperCenter;
        _rewards = new(this, rewards, TileWidth, TileHeight);

        Localize Words(string style) => Text("", style, Body).SceneObject.Add<Localize>();
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        // A timer left running would call the command again and reopen a popup that the player has
        // closed.
        _timer.RemoveAllTimerReachedZeroEventListeners();
        _timer.Stop();
        ReturnAllTrackedInstancesToPool();
    }
}

/// <summary>
/// Opens the popup for an event, or brings an open one up to date. It is run again by the popup's
/// own timer.
/// </summary>
public sealed class ShowHomeScreenRewardInspectionPopupCommand(MenuSystems menus)
{
    public void Execute(LiveEventId liveEventId)
    {
        var (player, events) = (menus.Player, menus.Player.HomeScreenEventProgression);
        var state = events.GetLiveEventState(liveEventId);
        // All of these are needed to fill the popup: a teaser or active state, a configuration, a
        // reward track and progress on it. If one is missing, as after the end of the event, an
        // open popup is hidden instead.
        if (state is not (LiveEventState.Teaser or LiveEventState.Active) || events.GetConfig(liveEventId) is not { } config
            || events.GetTieredRewardEventModuleData(liveEventId) is not { } track || events.GetTieredRewardsProgress(liveEventId) == null)
        {
            // Asks first whether the popup exists, so that it is not created just to be hidden.
            if (menus.homeScreenEventRewards.IsInstantiated()) menus.homeScreenEventRewards.Get()!.AnimateHide();
            return;
        }
        var liveEvent = player.LiveEventsProgression.GetLiveEvent(liveEventId);
        // The event may be missing or lack trackers or modifiers; these are then passed on as
        // null. Each reward row gets the event's own picture beside its cost.
        menus.homeScreenEventRewards.Get()!.Show(new(
            config, liveEvent?.GetComponent<TrackerEventModuleData>()?.trackers, liveEvent?.GetComponent<ModifierEventModuleData>()?.modifiers, events.GetTimeLeft(liveEventId),
            events.GetTeaserTimeLeft(liveEventId), state, SummoningPortalRewardInspectionWidget.ToRows(player.TieredProgressRewardsProgression, track.uuid, "")
                .ConvertAll(it => it with { CostPicture = HomeScreenEventWidget.GetPicture(config.Theme ?? "") }), () => Execute(liveEventId)));
    }
}

// Events on the home screen
public sealed partial class ViewCommandExecutor
{
    public void ShowHomeScreenEventRewardInspectionPopup(LiveEventId liveEventId) => new ShowHomeScreenRewardInspectionPopupCommand(menus).Execute(liveEventId);
}
