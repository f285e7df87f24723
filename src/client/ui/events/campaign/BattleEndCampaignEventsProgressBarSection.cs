/*
 * Shows how a battle's score moves the player along a track of tiered rewards. The section has
 * chips for the points won and a TieredProgressRewardsProgressBar, which pairs a bar with a widget
 * for the next reward. Create builds the objects, Init hands over the pool and the tooltips, Show
 * draws the progress from before the battle, and Animate moves the bar to the progress after it.
 * Show keeps both sets of data in fields which Animate and the tap handlers read, so it has to
 * come first.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A track of rewards with a bar for the player's tier.</summary>
public sealed class TieredProgressRewardsProgressBar : Behaviour
{
    internal TieredProgressRewardsProgressBarWithoutRewardPreviews ProgressBar = null!;
    internal RectTransform NextReward = null!;
    /// <summary>Marks a last reward that can be won again and again.</summary>
    internal SceneObject EndlessMilestone = null!;
    private RewardWidget _rewardTemplate = null!;
    /// <summary>
    /// While this is null the bar still works, but the reward slot stays empty.
    /// </summary>
    private IWidgetPool? _widgetPool;

    public void Init(IWidgetPool? widgetPool) => _widgetPool = widgetPool;

    /// <summary>Shows the progress. When it has grown since the last call the bar is animated, up to a reward that can be claimed.</summary>
    public void Show(TieredProgressRewardsProgress progress, IPossibleChestOrDroptableReward? nextReward, GuiId guiId, bool stopsAtReward = true)
    {
        ShowNextReward(progress, nextReward, guiId);
        ProgressBar.Show(progress, stopsAtReward);
    }

    /// <summary>Shows all points at once, including those beyond a reward that can be claimed.</summary>
    public void ShowStatic(TieredProgressRewardsProgress progress, IPossibleChestOrDroptableReward? nextReward, GuiId guiId)
    {
        ShowNextReward(progress, nextReward, guiId);
        ProgressBar.ShowStatic(progress);
    }

    private void ShowNextReward(TieredProgressRewardsProgress progress, IPossibleChestOrDroptableReward? nextReward, GuiId guiId)
    {
        EndlessMilestone.SetActive(progress.UncappedProgressionIsEndless);
        // The widget of the last call goes back first, or a second call would put another reward
        // into the same slot.
        _widgetPool?.ReturnAllTrackedInstances(this);
        // The null check in braces belongs to the drop table alone: a chest reward passes as it
        // is, a drop table only with a reward in it, and a null nextReward matches neither. The
        // slot also stays empty once everything has been given.
        if (!progress.HasGivenAll() && _widgetPool != null && nextReward is PossibleChestReward or PossibleDropTableReward { PossibleReward.Reward: not null })
            _widgetPool.GetTrackedInstance(this, guiId, _rewardTemplate, NextReward).Show(nextReward, new() { AmountVisibility = RewardWidget.Options.AmountVisibilityOptions.NeverShowAmount });
    }

    public void Hide()
    {
        ProgressBar.Forget();
        _widgetPool?.ReturnAllTrackedInstances(this);
    }

    public static TieredProgressRewardsProgressBar Create(EngineObject parent, float width)
    {
        var place = Shape.New<RectTransform>("Track", "", parent).Size(width, 130);
        var it = place.SceneObject.Add<TieredProgressRewardsProgressBar>();
        // With a width of 900 the bar is 690 wide and starts at 60, so it ends at 750 and leaves
        // 150 on the right, of which the slot for the next reward takes 122. The plate with the
        // number is 92 wide and so overlaps the first 32 of the bar.
        var bar = RectProgressBar.Create(place, Align.MiddleLeft, 60, 0, width - 210, 46, "bar.fill.gold");
        // The icon of the points that fly to the bar after a battle.
        Sign("trophy", "gold", bar, Align.MiddleLeft, 42, 0, 40);
        it.ProgressBar = TieredProgressRewardsProgressBarWithoutRewardPreviews.On(
            place, bar, Text("", "number.center", Panel("plate.gold", place, Align.MiddleLeft, 0, 0, 92, 82), Align.MiddleCenter, 0, 0, 80, 50, Align.MiddleCenter));
        it.NextReward = Slot("Next", place, Align.MiddleRight, 0, 0, 122, 130);
        it.EndlessMilestone = Sign("turn", "gold", place, Align.MiddleRight, -96, 44, 40).SceneObject;
        // The template has the size of the NextReward slot, so both have to change together.
        it._rewardTemplate = PoolableWidget.CreateTemplate<RewardWidget>(it, 122, 130);
        return it;
    }
}

/// <summary>The change that a battle has made to the progress of its campaign event.</summary>
public sealed class BattleEndCampaignEventsProgressBarSection : Behaviour
{
    /// <param name="tieredProgressRewardsProgress">The progress before the battle.</param>
    /// <param name="HandleOnProgressInfoButtonPressed">Called with the progress after the battle.</param>
    public sealed record ShowViewData(
        TieredProgressRewardsProgress tieredProgressRewardsProgress, IPossibleChestOrDroptableReward? possibleChestOrDroptableReward, string tieredRewardTheme,
        string? bonusOfferTitleTerm, CampaignEventBattleScoreBreakdown scoreBreakdown, Action<TieredProgressRewardsProgress>? HandleOnProgressInfoButtonPressed);

    /// <summary>The progress after the battle.</summary>
    public sealed record AnimateProgressBarViewData(
        TieredProgressRewardsProgress tieredProgressRewardsProgress, IPossibleChestOrDroptableReward? possibleChestOrDroptableReward, string tieredRewardTheme);

    internal TieredProgressRewardsProgressBar ProgressBar = null!;
    internal TextLabel ProgressGainedText = null!, BonusProgressGainedText = null!;
    internal SceneObject BonusProgressContainer = null!;
    private ITooltipManager _tooltipManager = null!;
    private GuiId _guiId;
    private ShowViewData _viewData = null!;
    /// <summary>
    /// Null when Show got no progress from after the battle. Animate needs it and may only be
    /// called when it was given.
    /// </summary>
    private AnimateProgressBarViewData _animateViewData = null!;

    public void Init(ITooltipManager? tooltipManager, IWidgetPool? widgetPool, GuiId guiId)
    {
        (_tooltipManager, _guiId) = (tooltipManager!, guiId);
        ProgressBar.Init(widgetPool);
    }

    public void Show(ShowViewData viewData, AnimateProgressBarViewData? animateViewData)
    {
        (_viewData, _animateViewData) = (viewData, animateViewData!);
        // Drawn without motion, as the starting point from which Animate lets the bar grow.
        ProgressBar.ShowStatic(viewData.tieredProgressRewardsProgress, viewData.possibleChestOrDroptableReward, _guiId);
        // The bonus is left out because it has its own chip: 120 points and a bonus of 30 read
        // +120 and +30.
        ProgressGainedText.Text = $"+{viewData.scoreBreakdown.Sum(excludeBonus: true)}";
        BonusProgressGainedText.Text = $"+{viewData.scoreBreakdown.bonus}";
        BonusProgressContainer.SetActive(viewData.scoreBreakdown.bonus > 0);
        SceneObject.SetActive(true);
    }

    /// <summary>Until the bar has passed the reward, the one from before the battle is shown.</summary>
    public void Animate()
    {
        // Going from level 3 to level 4 shows the reward from after the battle, while staying at
        // level 3 keeps the earlier one. If there is no later reward, the earlier one is kept as
        // well, so the slot does not become empty just because the new data has none.
        var passed = _animateViewData.tieredProgressRewardsProgress.CurrentProgression.level > _viewData.tieredProgressRewardsProgress.CurrentProgression.level;
        ProgressBar.Show(
            _animateViewData.tieredProgressRewardsProgress, (passed ? _animateViewData.possibleChestOrDroptableReward : null) ?? _viewData.possibleChestOrDroptableReward,
            _guiId, stopsAtReward: false);
    }

    public void Hide()
    {
        SceneObject.SetActive(false);
        ProgressBar.Hide();
    }

    public void HandleOnInfoButtonTapped(SceneObject source) =>
        _tooltipManager.ShowDynamicTooltip(source, ArrowPosition.Down, KalnLocalization.Tooltips.CampaignEventScoreBreakdown(_viewData.scoreBreakdown), true);

    /// <summary>
    /// The callback gets the progress after the battle even if the bar has not been animated yet.
    /// Without a callback the argument is not evaluated, so a tap does nothing and _animateViewData
    /// may be null.
    /// </summary>
    public void HandleOnChestTapped() => _viewData.HandleOnProgressInfoButtonPressed?.Invoke(_animateViewData.tieredProgressRewardsProgress);

    /// <summary>
    /// Unlike the chip for the points, this tooltip gets the total with the bonus included.
    /// </summary>
    public void HandleOnBonusPayoutTapped(SceneObject source) => _tooltipManager.ShowDynamicTooltip(source, ArrowPosition.Down, KalnLocalization.Tooltips.CampaignEventBattleEndBonusOffer(
        _viewData.bonusOfferTitleTerm, _viewData.scoreBreakdown.bonus, _viewData.scoreBreakdown.Sum(excludeBonus: false)), true);

    /// <summary>
    /// The component is added to the passed section itself, so Show and Hide switch that whole
    /// object, with anything else that lies in it.
    /// </summary>
    internal static BattleEndCampaignEventsProgressBarSection Create(VerticalLayout section, float width)
    {
        var it = section.SceneObject.Add<BattleEndCampaignEventsProgressBarSection>();
        it.ProgressBar = TieredProgressRewardsProgressBar.Create(section, width);
        it.ProgressBar.NextReward.SceneObject.Add<HitArea>();
        // The slot takes the taps, not the reward widget in it, so the handler stays while pooled
        // widgets come and go.
        it.ProgressBar.NextReward.SceneObject.Add<Button>().Clicked.Add(it.HandleOnChestTapped);
        var row = Shape.New<HorizontalLayout>("Gained", "", section).Size(width, 60);
        (row.Spacing, row.ChildAlignment) = (16, Align.MiddleCenter);
        (it.ProgressGainedText, _) = Chip("trophy", "gold", it.HandleOnInfoButtonTapped);
        (it.BonusProgressGainedText, it.BonusProgressContainer) = Chip("gift", "green", it.HandleOnBonusPayoutTapped);
        return it;

        (TextLabel, SceneObject) Chip(string sign, string color, Action<SceneObject> onTap)
        {
            // The chip hands its own object to the handler as the source of the tooltip. The same
            // object is returned, so that switching it off hides the sign and the text together.
            var chip = Shape.New<Image>(sign, "row", row).Size(190, 60);
            chip.RaycastTarget = true;
            chip.Tell(() => onTap(chip.SceneObject));
            Sign(sign, color, chip, Align.MiddleLeft, 14, 0, 40);
            return (Text("", "number", chip, Align.MiddleLeft, 66, 0, 116, 44), chip.SceneObject);
        }
    }
}
