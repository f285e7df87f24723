/*
 * Shows a popup for a live event that raises battle rewards, with the bonus, its description and a
 * countdown. MenuSystems creates the popup on first use and passes the time source to Init, which
 * has to happen before Show reads the time left. Show takes its content from the event's extra
 * reward module and fills the widgets made in Build. The popup hides itself when the timer reaches
 * zero, and after hiding it stops the timer and gives its pooled widgets back.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<LiveEventPopup> liveEventPopup => field ??= Create<LiveEventPopup>(it => it.Init(Player.TimeSource));
}

/// <summary>Describes an event in which battles bring more rewards than usual.</summary>
public sealed class LiveEventPopup : PanelPopup
{
    private const float Tile = 220;

    private ITimeSource _timeSource = null!;
    private TextLabel _title = null!, _description = null!, _bonus = null!;
    private SimpleCooldownClockTimer _timer = null!;
    private WidgetList<RewardWidget> _preview = null!;
    private SceneObject _toBattle = null!;
    private bool _isBeforeBattle;

    /// <summary>The picture for additional experience.</summary>
    private Image _book = null!;

    public void Init(ITimeSource timeSource) => _timeSource = timeSource;

    /// <param name="isBeforeBattle">Whether the popup lies over the preview of a battle.</param>
    public void Show(LiveEventProgressionData liveEvent, bool isBeforeBattle)
    {
        // An event without this module changes nothing: the popup is neither filled nor shown.
        if (!liveEvent.TryGetComponent<GameModeExtraRewardEventModuleData>(out var module)) return;
        // Without this, a second Show before the popup has finished hiding would add another
        // resource tile beside the first.
        ReturnAllTrackedInstancesToPool();
        ShowText(_title, module.config?.SubtitleLocaKey);
        ShowText(_description, module.config?.LongDescriptionLocaKey, ("time_left", TimeStringUtil.GetPrimaryTimeLeft(liveEvent.GetVisibleTimeLeft(_timeSource))));
        _timer.Show(() => liveEvent.GetTimeLeft(_timeSource));
        _timer.SceneObject.SetActive(liveEvent.HasEndTime());
        // The tile receives the bonus percentage but never shows it as an amount, because _bonus
        // writes the figure beside it.
        if (module.rewards.resource is { id: { } id } resource)
            _preview.Add().Show(Reward.ForResource(resource.category, id, resource.bonusPercentage), new() { AmountVisibility = RewardWidget.Options.AmountVisibilityOptions.NeverShowAmount });
        _book.SceneObject.SetActive(module.rewards.IsXp());
        // A resource bonus takes precedence over an experience bonus; with neither, the text stays
        // empty.
        _bonus.Text = (module.rewards.resource ?? module.rewards.xpBonus) is { } bonus ? RelevantLiveEventsWidget.WriteBonus(bonus) : "";
        // During a battle the button to the battle tab is hidden.
        _toBattle.SetActive(!RunningBattle.IsActive);
        _isBeforeBattle = isBeforeBattle;
        AnimateShow();
    }

    protected override void Build()
    {
        _title = Text("", "title.center", Body);
        var place = Row(Body);
        place.ChildAlignment = Align.MiddleCenter;
        _preview = new(this, place, Tile, Tile);
        _book = Parts.Picture(Art.ThingArt.Get("book", "rare", 512), place, Align.MiddleCenter, 0, 0, Tile, Tile).Size(Tile, Tile);
        _bonus = Text("", "display", place).Rim(4).In("gold");
        _description = Text("", "body.center", Body);
        _timer = SimpleCooldownClockTimer.InMiddle(Body);
        _timer.TimerReachedZero += AnimateHide;
        _timer.Format = time => HudTexts.Get(KalnLocalization.HomeScreenEvents.Timer, time);
        _toBattle = Act("UI/LiveEvent_ToBattle", "button.primary", Body, ToBattle, "sword").Main().SceneObject;
    }

    /// <summary>
    /// Over a battle preview it is enough to hide the popup, since the player is then back at that
    /// preview.
    /// </summary>
    private void ToBattle()
    {
        if (_isBeforeBattle)
        {
            AnimateHide();
            return;
        }
        // All popups are closed, as this one may lie over the announcement of the event.
        Menus.BackButtonManager.TryToCloseAllPopupsByPressingBackButtonForAll();
        ViewCommandExecutor.ToBattleTab(true);
    }

    /// <summary>
    /// The cleanup waits until hiding has finished, so the tile and the countdown remain in place
    /// while the popup is still leaving.
    /// </summary>
    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        _timer.Stop();
        ReturnAllTrackedInstancesToPool();
    }

    /// <summary>
    /// Hides the label when Terms.Has rejects its term. Say runs only for a label that is active
    /// after this check, so a missing module config leaves no stale text on view.
    /// </summary>
    private static void ShowText(TextLabel label, string? term, params ReadOnlySpan<(string, object?)> parameters)
    {
        label.SceneObject.SetActive(Terms.Has(term ?? ""));
        if (label.SceneObject.ActiveSelf) label.Say(term!, parameters);
    }
}

// Events with additional rewards for battles
public sealed partial class ViewCommandExecutor
{
    public void ShowLiveEventPopup(LiveEventProgressionData liveEvent, bool isBeforeBattle) => menus.liveEventPopup.Get()!.Show(liveEvent, isBeforeBattle);
}
