/*
 * Shows a week of login gifts with their timers and lets the player claim today's. The container's
 * Show reads the model, reuses the day cells and gives them its Claim method, which decides
 * between claiming and an explanation. It also remembers which gift was claimable, so that
 * AnimateRewardTowardsResourceBar can later find the cell the gift flies from. Cells and their
 * reward tiles come from pools, so the code sets states both ways and drops its references on
 * return.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The daily gifts of a week. Today's gift can be claimed by a tap.</summary>
public sealed class DailyLoginBonusContainerWidget : PoolableWidget
{
    private const int Days = 7;
    /// <summary>
    /// Seven cells have six gaps between them, so a seventh of the width less 60 is left for a
    /// cell.
    /// </summary>
    private const float SignSize = 64, Gap = 10, CellHeight = 208, CellWidth = (PageLayout.Width - (Days - 1) * Gap) / Days;

    /// <summary>
    /// Indexed by day, as AnimateRewardTowardsResourceBar looks up a cell by the index of its gift.
    /// </summary>
    private List<DailyLoginBonusRewardWidget> _cells = [];
    private IDailyLoginBonusModel _dailyLoginBonusModel = null!;

    /// <summary>The index of the gift that could be claimed when the week was last shown.</summary>
    private int? _indexOfClaimableBonus;
    private Image _sign = null!;
    private TextLabel _day = null!, _points = null!, _replacing = null!;
    private Countdown _next = null!, _refresh = null!;
    private ColumnLayout _week = null!;
    private WidgetList<DailyLoginBonusRewardWidget> _rewards = null!;
    private Action? _onClaimLevelUpFirst;

    /// <param name="onRefreshed">Called when the next gift or another week begins.</param>
    /// <param name="onClaimLevelUpFirst">Called when the player wants a gift but has to open a full chest first.</param>
    public void Show(IDailyLoginBonusModel dailyLoginBonusModel, Action? onRefreshed = null, Action? onClaimLevelUpFirst = null)
    {
        (_dailyLoginBonusModel, _onClaimLevelUpFirst) = (dailyLoginBonusModel, onClaimLevelUpFirst);
        var (bonuses, today, isReplacing) = (dailyLoginBonusModel.GetBonuses(), dailyLoginBonusModel.GetIndexOfClaimableBonus(), dailyLoginBonusModel.IsReplacing());
        _indexOfClaimableBonus = today;
        // An empty week counts as over too, since TrueForAll is true for an empty list.
        var isOver = bonuses.TrueForAll(bonus => bonus.State == DailyLoginBonusState.Claimed);
        // A missing or empty visual id falls back to the gift picture.
        KalnWidgets.ShowQuestIcon(dailyLoginBonusModel.GetVisualId() is { Length: > 0 } icon ? icon : "gift", _sign, "gold");
        _day.SceneObject.SetActive(today != null);
        // Points are shown only for a gift that can be claimed now and brings some.
        _points.SceneObject.SetActive(today is { } claimable && bonuses[claimable].QuestXp > 0);
        if (today is { } index)
        {
            _day.Say("UI/QuestScreen_DailyLoginBonusDay", ("DAY", index + 1), ("DAYS", bonuses.Count));
            _points.Say("UI/QuestScreen_Points", ("AMOUNT", bonuses[index].QuestXp));
        }
        _replacing.SceneObject.SetActive(isReplacing);
        // A null target leaves the clock without a time to count to. That is the case here while
        // the week is being replaced, when the text set above stands in its place.
        _refresh.Show(isReplacing ? null : dailyLoginBonusModel.GetRefreshTime(), Player.TimeSource, KalnLocalization.Ui.QuestScreen_DailyLoginBonusRefreshTimer, onRefreshed);
        // The wait for the next gift matters only when none can be claimed now, the week is not
        // being replaced and some gifts are left.
        _next.Show(
            today != null || isReplacing || isOver ? null : dailyLoginBonusModel.GetNextBonusTime(), Player.TimeSource, KalnLocalization.Ui.QuestScreen_DailyLoginBonusNextRewardTimer, onRefreshed);
        // Takes spare cells of the last call before adding new ones, and returns those left over
        // to the pool. When no gift is claimable, today is null and equals no index, so no cell is
        // marked as today's.
        var week = WidgetPoolReuseHelper.CleverlyReuse([.. bonuses.Index()], _cells, static (spare, _) => spare.FirstOrDefault(), _rewards.Add, (cell, day) =>
        {
            cell.Show(day.Item, day.Index + 1, isToday: day.Index == today, isLast: day.Index == bonuses.Count - 1, Claim);
            // Moving one cell after another to the end leaves them in the order of the days,
            // whichever cells were reused.
            cell.Transform.SiblingIndex = int.MaxValue;
        }, static cell => cell.ReturnToPool());
        _cells = week.ConvertAll(static it => it.Widget);
    }

    public override void ReturnToPool()
    {
        // The cells must not be taken for spares by the next Show after this widget has been
        // handed out again.
        _cells = [];
        base.ReturnToPool();
    }

    /// <summary>Lets the claimed gift fly from its day to its counter.</summary>
    /// <returns>False when no counter is visible. The gift then has to be shown in another way.</returns>
    public bool AnimateRewardTowardsResourceBar()
    {
        try
        {
            // Uses the index remembered by the last Show rather than asking the model, which may
            // no longer report a gift once it is claimed. It therefore has to run before another
            // Show replaces the index.
            if (_indexOfClaimableBonus is not { } index || _dailyLoginBonusModel == null) return false;
            if (_dailyLoginBonusModel.GetBonuses().ElementAtOrDefault(index).Reward.Reward is not { } reward)
            {
                QMLogger.LogError("currentBonus?.Reward?.Reward is null in AnimateRewardTowardsResourceBar, aborting");
                return false;
            }
            var cell = _cells.ElementAtOrDefault(index);
            if (cell == null)
            {
                QMLogger.LogError("Attempting to use null or destroyed widget in AnimateRewardTowardsResourceBar, aborting");
                return false;
            }
            // The trigger is only requested now, as the counter leaves the gain out until it arrives.
            if (ViewCommandExecutor.QueueManualAnimationTriggeringOfResourceToBar(reward) is not { } trigger) return false;
            trigger.Execute(new(cell.RectTransform.OnScreen().Center, 0));
            return true;
        }
        catch (Exception e)
        {
            // Any failure ends as false, so the caller can still present the gift in another way.
            // The state is logged along with the error to tell which part was missing.
            QMLogger.LogDebug($"_indexOfClaimableBonus.HasValue:{_indexOfClaimableBonus.HasValue}\n_dailyLoginBonusModel==null:{_dailyLoginBonusModel == null}_indexOfClaimableBonus:{_indexOfClaimableBonus?.ToString() ?? "-"}");
            QMLogger.LogError($"Caught mysterious exception in AnimateRewardTowardsResourceBar: {e}");
            return false;
        }
    }

    protected override void Build()
    {
        this.AsStack(10);
        var head = Row(this);
        _sign = Sign("gift", "gold", head, SignSize);
        var title = Stack(head, 0).Grow();
        Text(KalnLocalization.Ui.QuestScreen_DailyLoginBonusTitle, "heading", title).Explain(
            TermOf(KalnLocalization.Ui.QuestScreen_DailyLoginBonusTitle), TermOf(KalnLocalization.Ui.QuestScreen_DailyLoginBonusSubTitle));
        _refresh = Countdown.On(Text("", "caption", title));
        _replacing = Text("UI/QuestScreen_DailyLoginBonusReplacing", "caption", title);
        _points = Text("", "caption", head).In("gold").Explain("UI/QuestScreen_Points_Tooltip_Title", "UI/QuestScreen_Points_Tooltip_Description");
        _day = Text("", "caption", head);
        _next = Countdown.On(Text("", "caption", head));
        _week = Grid(this, CellWidth, Gap);
        _rewards = new(this, _week, CellWidth, CellHeight);
    }

    /// <summary>In a wide window the gifts stand beside the list, where four of them fit into a row.</summary>
    protected override void OnRectChanged()
    {
        // _week is null until Build has run, and the size may change before that.
        if (_week != null) _week.LeastWidth = PageLayout.IsWide ? 200 : CellWidth - 1;
    }

    /// <summary>
    /// Reached from today's and from claimed cells, as the others get no tap action. A full quest
    /// chest comes first and blocks the claim, even if the gift is ready. The cell only marks where
    /// a message appears; whether something can be claimed is up to the model.
    /// </summary>
    private void Claim(DailyLoginBonusRewardWidget cell)
    {
        if (_dailyLoginBonusModel.HasPendingQuestLevelUp())
        {
            FlyoutManager?.ShowGenericMessage("UI/QuestScreen_Flyout_ClaimLevelUpFirst", cell.SceneObject);
            _onClaimLevelUpFirst?.Invoke();
        }
        else if (_dailyLoginBonusModel.CanClaim()) ViewCommandExecutor.ClaimDailyLoginBonus();
        else FlyoutManager?.ShowGenericMessage("UI/QuestScreen_Flyout_LoginBonusAlreadyClaimed", cell.SceneObject);
    }
}

/// <summary>
/// One day of the week: its number, gift and points, and whether it is claimed, due today or still
/// to come. Because a cell is reused for other days, Show sets every mark both on and off instead
/// of relying on a fresh state.
/// </summary>
public sealed class DailyLoginBonusRewardWidget : PoolableWidget
{
    private TextLabel _day = null!, _points = null!;
    private Image _ground = null!, _light = null!, _checkmark = null!, _arrow = null!, _pointsSign = null!;
    private WidgetList<RewardWidget> _reward = null!;
    /// <summary>
    /// Kept between calls of Show, so that refreshing a day updates its tile instead of adding
    /// another. Null after a return to the pool.
    /// </summary>
    private RewardWidget? _tile;
    private ImprovementWidget _waits = null!;
    private Action? _onTapped;

    /// <summary>Whether it can be claimed now.</summary>
    public bool IsToday { get; private set; }

    /// <param name="onTapped">Called on taps on today's and earlier gifts. Later ones explain themselves.</param>
    public void Show(DailyLoginBonusItemDto bonus, int day, bool isToday, bool isLast, Action<DailyLoginBonusRewardWidget> onTapped)
    {
        var isClaimed = bonus.State == DailyLoginBonusState.Claimed;
        // Null for a gift that is still to come, and the tile below then gets no tap action
        // either. A claimed gift keeps one, so that a tap can explain that it was claimed.
        _onTapped = isToday || isClaimed ? () => onTapped(this) : null;
        IsToday = isToday;
        SceneObject.Name = isToday ? "UI/QuestScreen_DailyLoginBonusToday" : $"Day {day}";
        _ground.Style(isToday ? "line.gold" : isClaimed ? "line.off" : "line");
        // A strength of 0 ends the motion of a cell that showed today's gift before.
        this.Breathe(isToday ? 0.03f : 0);
        _light.SceneObject.SetActive(isToday);
        _day.Say(isToday ? "UI/QuestScreen_DailyLoginBonusToday" : Numbers.Write(day)).In(isToday ? "gold" : "muted");
        _waits.SetState(ImprovementState.Green(isToday));
        // 5 points give "+5". Without points the text is empty and the sign next to it is hidden.
        _points.In(isClaimed ? "muted" : "gold").Text = bonus.QuestXp > 0 ? $"+{bonus.QuestXp}" : "";
        _pointsSign.SceneObject.SetActive(bonus.QuestXp > 0);
        // Null takes the grey material off again when the cell next shows an unclaimed gift.
        _pointsSign.Material = isClaimed ? KalnVisuals.GetUIGreyScaleMaterial() : null;
        _tile ??= _reward.Add();
        _tile.Show(bonus.Reward, new() { ShowGreyedOut = isClaimed, AmountVisibility = RewardWidget.Options.AmountVisibilityOptions.AlwaysShowAmount });
        _tile.OnTap = _onTapped;
        // The mark belongs to the pooled tile, not to this cell, and so has to be switched off for
        // other days too.
        _tile.GetOrAddComponent<GivesSomething>().Enabled = isToday;
        _arrow.SceneObject.SetActive(!isLast);
        _checkmark.SceneObject.SetActive(isClaimed);
        // Puts the tick after its siblings in the order, so that it is drawn over the gift.
        _checkmark.Transform.SiblingIndex = int.MaxValue;
    }

    public override void ReturnToPool()
    {
        // Other pages use the same tile.
        if (_tile != null) _tile.GetOrAddComponent<GivesSomething>().Enabled = false;
        _tile = null;
        base.ReturnToPool();
    }

    protected override void Build()
    {
        // The parts are laid out from the widget's width at this moment, so it needs its size
        // before Build runs. 16 units remain free, 8 on either side of a centred part.
        var size = RectTransform.SizeDelta.X - 16;
        _ground = Shape.New<Image>("Ground", "line", this).Stretch();
        _light = Light("gold/50", this, Align.MiddleCenter, 0, 0, 300, 340);
        _day = Text("", "number.center", this, Align.UpperCenter, 0, -4, size, 38, Align.MiddleCenter);
        _pointsSign = Sign(RewardWidget.PictureOf(Reward.ForQuestXp(1)), this, Align.UpperCenter, -20, -42, 28);
        _points = Text("", "caption", this, Align.UpperCenter, 28, -42, 60, 28, Align.MiddleLeft)
            .NameAtRest("UI/QuestScreen_Points_Tooltip_Title", "UI/QuestScreen_Points_Tooltip_Description");
        _reward = new(this, Slot("Reward", this, Align.LowerCenter, 0, 8, size, size), size, size);
        _arrow = Sign("right", "muted+30", this, Align.MiddleRight, 20, 30, 30);
        _checkmark = Tick(this, Align.LowerCenter, 0, 52);
        _waits = ImprovementWidget.SetUp(this, null, showNumber: false, x: 10, y: -68);
        // Attached once and reads the field at the time of the tap, so Show only has to change
        // _onTapped.
        this.Tap(() => _onTapped?.Invoke());
    }
}
