/*
 * Shows home screen events as a column of cards, each with a picture or reward, a headline, a
 * countdown, and a points bar or a claim button. The container takes cards from its owner's pool,
 * returning the earlier ones before it fills a new set. A card's parts are made in Build and must
 * exist before Show, which sets them again on each call because a card can be shown repeatedly
 * with different data. Show also compares the event's total points with the amount last shown,
 * kept in a cache per event, so that the bar counts up only what is new.
 */
using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>An event on the home screen, with the next reward and the points for it, or a button to collect the reward.</summary>
public sealed class HomeScreenEventWidget : PoolableWidget
{
    /// <param name="OnClaimTapped">Called with the place from which the rewards fly.</param>
    public sealed record ViewData(
        HomeScreenEventConfig Config, IPossibleChestOrDroptableReward? NextReward, LiveEventState LiveEventState, bool IsUnlocked, TimeSpan TimeLeft, TimeSpan TeaserTimeLeft,
        TieredProgressRewardsProgress TieredProgressRewardsProgress, Action<ViewData, Transform> OnClaimTapped, Action<SceneObject, ViewData> OnTapped, Action OnTimerReachedZero);

    internal const string ClaimButton = "Claim event reward";
    /// <summary>
    /// The height leaves one Edge above and below the centred tile: 106 + 2 * 16 = 138.
    /// </summary>
    internal const float Width = 400, Height = 138;
    private const float BeforeCounting = 0.4f;
    /// <summary>
    /// Inside is the width right of the tile after three edges: 400 - 106 - 48 = 246. Texts and bar
    /// start at 106 + 32 = 138 and so end at 384, one Edge before the border.
    /// </summary>
    private const float Tile = 106, Edge = 16, Inside = Width - Tile - 3 * Edge;

    /// <summary>
    /// Null until the first Show, so taps before that do nothing. The bar's callback also uses it
    /// to notice that the card now shows something else.
    /// </summary>
    private ViewData? _viewData;
    private Image _icon = null!, _pointsIcon = null!;
    private RectTransform _place = null!;
    private TextLabel _headline = null!, _requirements = null!;
    private RectProgressBar _bar = null!;
    private Button _claim = null!;
    private Countdown _time = null!;

    /// <summary>The picture of an event's theme. Weeks with a special rule show an icon of what the rule gives.</summary>
    public static Sprite GetPicture(string theme) => theme switch
    {
        "hunt" => ThingArt.Get("antlers", "rare"),
        "siege" => ThingArt.Get("hammer", "epic"),
        "ruleBombs" => IconArt.Get("passive", "Rocket"),
        "ruleHeralds" => IconArt.Get("passive", "Ghost"),
        "ruleGuests" => IconArt.Get("passive", "Squad"),
        "ruleVeil" => IconArt.Get("passive", "Moon"),
        "ruleDovoz" => IconArt.Get("passive", "Beast"),
        _ => ThingArt.Get("scroll", "rare"),
    };

    /// <summary>
    /// Fills the card from the data and can be called again at any time. Without a reward to show
    /// it stops after the texts, picture and countdown.
    /// </summary>
    public void Show(ViewData viewData)
    {
        _viewData = viewData;
        // The reward widget of the previous call goes back first, as a new one is fetched below
        // and would otherwise lie on top of it.
        WidgetPool.ReturnAllTrackedInstances(this);
        var (theme, progress, isTeaser, isActive) = (
            viewData.Config.Theme ?? "", viewData.TieredProgressRewardsProgress, viewData.LiveEventState == LiveEventState.Teaser, viewData.LiveEventState == LiveEventState.Active);
        KalnLocalization.HomeScreenEvents.Name(_headline.Get<Localize>()!, theme);
        var isDone = viewData.IsUnlocked && isActive && progress.HasGivenAll();
        // The same label serves two cases: what a locked event requires, or that all rewards of a
        // running event were given.
        _requirements.SceneObject.SetActive(!viewData.IsUnlocked || isDone);
        // When all is done, the text has only one line, as the remaining time stands below it.
        _requirements.Wrap = !isDone;
        if (isDone) _requirements.Get<Localize>()!.Show("UI/LegendaryEvent_AllRewards");
        else if (!viewData.IsUnlocked) KalnLocalization.HomeScreenEvents.UnlockRequirements(_requirements.Get<Localize>()!, viewData.Config.UnlockRequirements);

        var hasReward = viewData is { NextReward: not null, IsUnlocked: true } && isActive && !isDone;
        var isClaimable = hasReward && progress.HasClaimableReward;
        _icon.Sprite = _pointsIcon.Sprite = GetPicture(theme);
        // Picture and reward widget share one place, so the picture gives way when there is a
        // reward.
        _icon.SceneObject.SetActive(!hasReward);
        // Stays null for a locked event and for states other than teaser and active. Adding null
        // to the server time gives null, so the countdown then gets no end.
        var left = !viewData.IsUnlocked ? (TimeSpan?)null : isTeaser ? viewData.TeaserTimeLeft : isActive ? viewData.TimeLeft : null;
        _time.Show(
            Player.TimeSource.GetServerTimeUtcAsDateTime() + left, Player.TimeSource, (label, first, second) => KalnLocalization.HomeScreenEvents.Time(label, isTeaser, first, second),
            viewData.OnTimerReachedZero);
        // Clears the gold frame and the button that an earlier Show may have left, before the
        // early return below.
        ShowClaim(false);
        _bar.SceneObject.SetActive(hasReward);
        if (!hasReward) return;

        At(WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<RewardWidget>(Tile, Tile), _place), Align.MiddleCenter, 0, 0, Tile, Tile)
            .Show(viewData.NextReward, new() { AmountVisibility = RewardWidget.Options.AmountVisibilityOptions.NeverShowAmount });
        // While a reward can be claimed the bar stays full. Points beyond it are shown after the claim.
        var at = progress.GetShownProgression();
        var (level, points, total) = (at.level, at.progressOnLevel, progress.GetTotalPoints(at));
        var shown = HomeScreenEventProgressCache.Of(Player, viewData.Config.LiveEventId);
        // Points not yet counted up on this card; zero or less when the total has not grown since.
        var gained = total - shown.GetPreviousScorePointAmount(total);
        // At least 1, so that the bar never gets an empty range.
        _bar.Init(Math.Max(1, progress.GetPointsOf(level)), updateText: true);
        // With 30 points on the level, a total of 130 and 110 shown before, 20 are gained: the bar
        // runs from 10 to 30 while the cache goes from 110 to 130. If the gain reaches back into
        // an earlier level, the bar starts at 0.
        _bar.ImmediatelySetValue(Math.Max(0, points - gained));
        if (gained <= 0)
        {
            // Also lowers the cached amount when the total has dropped, so that later gains are
            // counted from the present total.
            shown.SetPreviousScorePointAmount(total);
            ShowClaim(isClaimable);
            return;
        }
        // The reward is shown after the bar has filled. If the player leaves earlier, the rest is shown the next time.
        _bar.AnimateToValue(points, () =>
        {
            // The card may have got other data while the bar was filling. ViewData is a record, so
            // this compares its values, not the instance.
            if (_viewData != viewData || !isClaimable) return;
            SoundPlayer.Instance?.OnMeterFilledUp();
            ShowClaim(true);
        }, (_, value) => shown.SetPreviousScorePointAmount(total - points + (int)value), BeforeCounting);
    }

    /// <summary>Shows the button to collect in place of the points and the remaining time.</summary>
    private void ShowClaim(bool isThere)
    {
        this.Style(isThere ? "line.gold" : "line");
        _claim.SceneObject.SetActive(isThere);
        if (!isThere) return;
        // Only hides. Bar and countdown come back through the next Show, which sets both before it
        // decides on the claim.
        _bar.SceneObject.SetActive(false);
        _time.Hide();
    }

    public void HandleOnTapped(SceneObject tooltipAnchor) => _viewData?.OnTapped(tooltipAnchor, _viewData);
    public void HandleOnClaimTapped(SceneObject tooltipAnchor) => _viewData?.OnClaimTapped(_viewData, tooltipAnchor.Transform);

    protected override void Build()
    {
        SceneObject.Add<Image>();
        this.Tap(() => HandleOnTapped(SceneObject));
        _place = Slot("Reward", this, Align.MiddleLeft, Edge, 0, Tile, Tile);
        _icon = Picture(null, _place, Align.MiddleCenter, 0, 0, Tile, Tile);
        _headline = Line("body", -12, 40);
        _requirements = Line("caption", -56, 68).In("muted+20");
        _requirements.Wrap = true;
        _bar = RectProgressBar.Create(this, Align.UpperLeft, Tile + 2 * Edge, -56, Inside, 32, "bar.fill.gold");
        _bar.IsHeard = true;
        _bar.Text.Stretch();
        // A child of the bar, so it disappears together with it.
        _pointsIcon = Picture(null, _bar, Align.MiddleLeft, -10, 0, 44, 44);
        var time = Line("caption", -96, 32).In("muted+30");
        time.Wrap = false;
        _time = Countdown.On(time);
        // The lambda reads _claim only when tapped, after the assignment. It passes the button
        // itself as the place from which the rewards fly.
        _claim = At(Act("UI/QuestScreen_Claim", "button.green", this, () => HandleOnClaimTapped(_claim.SceneObject)), Align.UpperLeft, Tile + 2 * Edge, -54, Inside, 72).Breathe();
        _claim.SceneObject.Name = ClaimButton;

        TextLabel Line(string style, float y, float height)
        {
            // The text may shrink from the style's own size down to 20 to fit its box.
            var label = Text("", style, this, Align.UpperLeft, Tile + 2 * Edge, y, Inside, height);
            (label.MinSize, label.MaxSize) = (20, label.FontSize);
            // Show fetches this component from the labels without a null check, so each label must
            // have one.
            if (label.Get<Localize>() == null) label.SceneObject.Add<Localize>();
            return label;
        }
    }
}

/// <summary>All events of the home screen, one below the other.</summary>
public sealed class HomeScreenEventContainer : Behaviour, IWidgetOwner
{
    public sealed record ViewData(List<HomeScreenEventWidget.ViewData> WidgetsViewData);

    private IWidgetOwner _owner = null!;
    private WidgetList<HomeScreenEventWidget> _widgets = null!;

    /// <summary>
    /// Pool, id and tooltips are the owner's, but cards are tracked under this container, which
    /// returns them itself.
    /// </summary>
    public IWidgetPool WidgetPool => _owner.WidgetPool!;
    public GuiId GuiId => _owner.GuiId;
    public ITooltipManager? TooltipManager => _owner.TooltipManager;

    public static HomeScreenEventContainer Create(EngineObject parent, IWidgetOwner owner)
    {
        var column = Stack(parent, 12);
        column.RectTransform.SizeDelta = new(HomeScreenEventWidget.Width, 0);
        // The height follows the cards, hence the 0 in the size above.
        column.SceneObject.Add<FitContent>().Height = true;
        var it = column.SceneObject.Add<HomeScreenEventContainer>();
        (it._owner, it._widgets) = (owner, new(it, column, HomeScreenEventWidget.Width, HomeScreenEventWidget.Height));
        return it;
    }

    public void Show(ViewData viewData)
    {
        // Without this, each call would append its cards to the previous ones. An empty list
        // leaves the column empty.
        Hide();
        foreach (var data in viewData.WidgetsViewData) _widgets.Add().Show(data);
    }

    public void Hide() => WidgetPool.ReturnAllTrackedInstances(this);
}
