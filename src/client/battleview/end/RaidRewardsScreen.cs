/*
 * Shows the loot of raids in a popup, one block per raid, and lets the player raid again from
 * there. RaidRewardsScreen.Show waits for the opening timeline and then appends the first block;
 * each further raid comes in through AppendRewards. A block plays its rewards one after another:
 * each reward calls PlayNextReward when it ends, and after the last one the block calls
 * EnableRaidAgain on the screen. FinishQuick runs through the same chain at once. Blocks and
 * rewards come from pools, so their lists and counters have to be cleared before reuse.
 */
#nullable disable annotations
using System.Collections;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A reward that plays itself in, and then calls for the next one.</summary>
public sealed class PowerLevelUpSequenceRewardWidget : WrappedRewardWidget
{
    private const float Seconds = 0.22f;

    /// <summary>
    /// Serves for one run only: Finish clears it, and the block sets it again for each reward it
    /// shows.
    /// </summary>
    internal Action OnTimelineFinished;
    private TimelinePlayer _show;

    public void StopAnimations()
    {
        _show.Stop();
        // A scale of zero keeps the reward invisible until its turn, while it already has its
        // place in the grid.
        RewardWidgetContainer.LocalScale = default;
    }

    public void PlayAnimations()
    {
        _show.Stop();
        _show.Play();
        SoundPlayer.Instance?.OnBattleEndReward();
    }

    /// <summary>Stands in its place at once.</summary>
    public void FinishQuick()
    {
        // Stops the timeline short of its end, where it would call Finish by itself. Finish is
        // called directly instead, so the block moves on in the same way as after a full run.
        _show.Pause();
        RewardWidgetContainer.LocalScale = Vector3.One;
        Finish();
    }

    protected override void Build()
    {
        base.Build();
        // The time is divided by the length to give a progress from 0 to 1: at 0.11 of 0.22
        // seconds Pop receives 0.5. The event at the end calls Finish by name.
        _show = Reveal.Timeline(SceneObject, Seconds, time => RewardWidgetContainer.LocalScale = Reveal.Pop(time / Seconds, 1.7f), (Seconds, nameof(Finish)));
    }

    private void Finish()
    {
        // The callback is taken out before it runs, so a second Finish for the same run does
        // nothing and cannot skip a reward.
        var onFinished = OnTimelineFinished;
        OnTimelineFinished = null;
        onFinished?.Invoke();
    }
}

/// <summary>The rewards of one raid.</summary>
public sealed class RaidRewardsWidget : PoolableWidget
{
    /// <summary>
    /// Five rewards and four gaps take 5 * 150 + 4 * 16 = 814, which fits into the 936 that the
    /// screen gives a block.
    /// </summary>
    private const float RewardWidth = 150, RewardHeight = 158, Gap = 16;
    private const int InRow = 5;

    internal PowerLevelUpSequenceRewardWidget RewardTemplate;
    internal RectTransform RewardsElementGroup;
    internal Localize RaidNumberText;
    private readonly List<PowerLevelUpSequenceRewardWidget> _rewardWidgets = [];
    private PowerLevelUpSequenceRewardWidget _currentRewardWidgetAnimating;
    /// <summary>
    /// The index of the reward to play next, not of the one playing now.
    /// </summary>
    private int _currentRewardWidgetIndex;
    private Action _onAllAnimationsFinished;
    /// <summary>
    /// Once set it holds for all rewards of the block that are still to come; Show resets it.
    /// </summary>
    private bool _isPlayingQuick;

    /// <param name="raidNumber">From 1.</param>
    public void Show(int raidNumber, LootResult rewards, Action onAllAnimationsFinished)
    {
        (_isPlayingQuick, _onAllAnimationsFinished) = (false, onAllAnimationsFinished);
        RaidNumberText.Show("UI/RaidRewardsScreen_RaidNumberText", ("RAID_NUM", raidNumber));
        foreach (var reward in rewards.Rewards)
        {
            // Widgets are added to whatever the list holds, so a reused block relies on Clear
            // having emptied it.
            var widget = WidgetPool.GetTrackedInstance(this, GuiId, RewardTemplate, RewardsElementGroup);
            widget.OnTimelineFinished = PlayNextReward;
            widget.Show(reward, new() { ShowProgressBar = true, ShowLockedUnitAnimatedShardsProgressBar = true });
            widget.StopAnimations();
            _rewardWidgets.Add(widget);
        }
        // Rounds up to full rows: 5 rewards give 9 / 5 = 1 row, 7 give 11 / 5 = 2, and none give
        // 0.
        var rows = (_rewardWidgets.Count + InRow - 1) / InRow;
        // The heading takes 56 and each row 158 + 16 = 174, so two rows make 404.
        this.Size(RectTransform.SizeDelta.X, 56 + rows * (RewardHeight + Gap));
        // Without any rewards this reports the end at once, while Show is still running.
        PlayNextReward();
    }

    public void PlayNextReward()
    {
        // Takes the next reward and moves the index on, or sets null when all have been played.
        _currentRewardWidgetAnimating = _currentRewardWidgetIndex < _rewardWidgets.Count ? _rewardWidgets[_currentRewardWidgetIndex++] : null;
        if (_currentRewardWidgetAnimating == null)
        {
            // Cleared before the call, so the end of a block is reported only once.
            var onFinished = _onAllAnimationsFinished;
            _onAllAnimationsFinished = null;
            onFinished?.Invoke();
            return;
        }
        _currentRewardWidgetAnimating.PlayAnimations();
        // In quick mode the reward finishes at once and calls this method again from within, so
        // all remaining rewards are done before the first call returns.
        if (_isPlayingQuick) _currentRewardWidgetAnimating.FinishQuick();
    }

    /// <summary>All that is still to come stands there at once.</summary>
    public void FinishQuick()
    {
        // Has to be set before the current reward is finished, because that leads straight into
        // PlayNextReward, which reads the flag. If nothing is playing, only the flag changes.
        _isPlayingQuick = true;
        _currentRewardWidgetAnimating?.FinishQuick();
    }

    public void Clear()
    {
        // The rewards go back to the pool before the list forgets them, and the index returns to 0
        // so that the next Show starts with the first reward.
        WidgetPool?.ReturnAllTrackedInstances(this);
        _rewardWidgets.Clear();
        (_currentRewardWidgetIndex, _currentRewardWidgetAnimating) = (0, null);
    }

    public override void ReturnToPool()
    {
        Clear();
        base.ReturnToPool();
    }

    protected override void Build()
    {
        RaidNumberText = LabelExtensions.Term("Number", "heading", this, Align.UpperLeft, 6, 0, 500, 50, Align.MiddleLeft);
        RaidNumberText.Label.Color = Theme.Color("muted+20");
        // The 56 kept free for the heading is the same 56 that Show adds to the height; change
        // both together.
        var grid = Shape.New<GridLayout>("Rewards", "", this).Stretch(10, 0, 0, 56);
        (grid.CellSize, grid.Spacing, grid.Columns) = (new(RewardWidth, RewardHeight), new(Gap, Gap), InRow);
        RewardsElementGroup = grid.RectTransform;
        RewardTemplate = CreateTemplate<PowerLevelUpSequenceRewardWidget>(this, RewardWidth, RewardHeight);
    }
}

/// <summary>The loot of battles that were won without playing them. Each further raid adds its own.</summary>
public sealed partial class RaidRewardsScreen : KalnBasePopup
{
    public interface IViewData
    {
        /// <summary>Of the first raid.</summary>
        LootResult Rewards { get; }
        ICampaignTokenProgression AttemptTokenProgression { get; }
        GameMode GameMode { get; }
        Action OnRaidAgain { get; }

        /// <summary>Runs when everything about the raids has been shown.</summary>
        Action OnRaidingFinished { get; }
        int StaminaTokenCost { get; }
        int RaidTokenCost { get; }
        Action OnBackButtonPressed { get; }

        /// <summary>What the player is raiding for.</summary>
        IUpgradeModel Upgrade { get; }
        CraftableUpgradeIngredientPath CraftableUpgradeIngredientPath { get; }
        bool HasUpgrade => Upgrade != null;
        /// <summary>
        /// Without an ingredient path one piece is enough, and ShowUpgradeAmount then leaves out
        /// the target.
        /// </summary>
        int UpgradesNeeded => CraftableUpgradeIngredientPath?.TargetUpgradeIngredient.Amount ?? 1;
    }

    public sealed record CampaignViewData(
        LootResult Rewards, string CampaignId, int LocationIndex, CampaignType CampaignType, ICampaignTokenProgression AttemptTokenProgression, GameMode GameMode, Action OnRaidAgain,
        int StaminaTokenCost, int RaidTokenCost, Action OnRaidingFinished = null, Action OnBackButtonPressed = null, IUpgradeModel Upgrade = null,
        CraftableUpgradeIngredientPath CraftableUpgradeIngredientPath = null) : IViewData;

    /// <summary>
    /// Holds no campaign id or location, which is why Debug_GetCampaignIdAndIndex returns null for
    /// it.
    /// </summary>
    public sealed record CampaignEventViewData(
        LootResult Rewards, ICampaignTokenProgression AttemptTokenProgression, GameMode GameMode, Action OnRaidAgain, int StaminaTokenCost, int RaidTokenCost,
        Action OnRaidingFinished = null, Action OnBackButtonPressed = null, IUpgradeModel Upgrade = null, CraftableUpgradeIngredientPath CraftableUpgradeIngredientPath = null) : IViewData;

    private const int Order = 895;
    /// <summary>
    /// The panel less a margin of 32 on both sides, 936.
    /// </summary>
    private const float PanelWidth = 1000, Inner = PanelWidth - 64;

    internal RaidRewardsWidget RaidRewardsWidgetTemplate;
    internal RectTransform RewardsElementGroup, UpgradeWidgetRoot;
    internal ScrollRect RewardsScrollRect;
    internal TextLabel RaidEnergyCostText, RaidTicketsCostText, UpgradeAmount;
    internal CampaignTokens campaignTokens;
    internal RelevantLiveEventsWidget RelevantLiveEventsWidget;
    internal TimelinePlayer ShowTimeline;
    internal SceneObject UpgradeGroup;
    internal UpgradeWidget UpgradeWidgetTemplate;
    private readonly List<RaidRewardsWidget> _raidRewardsWidgets = [];
    private UpgradeWidget _upgradeWidget;
    private IViewData _data;
    private int _raidNumber;
    /// <summary>
    /// The first is true while a block is playing, the second once the opening timeline has ended.
    /// HandleOnCloseConsideringAnimation needs both to be right.
    /// </summary>
    private bool _isPlayingAnimation, _finishedOpening;

    public override void Init(MenuSystems services)
    {
        base.Init(services);
        GuiId = GuiId.RaidRewardsScreen;
        campaignTokens.Init(TooltipManager);
        Hide();
    }

    public void Initialize(ILiveEventsProgression liveEvents, IHeroReleaseEventProgression heroReleaseEvent, IBattlePassProgression battlePass, IFeatureUnlocker featureUnlocker)
    {
        // Uses the GuiId and the pool, so Init has to run before this.
        RelevantLiveEventsWidget.Init(GuiId, WidgetPool, liveEvents, heroReleaseEvent, battlePass, featureUnlocker);
        Hide();
    }

    public void Show(IViewData data)
    {
        (_data, _isPlayingAnimation, _finishedOpening, _raidNumber) = (data, false, false, 1);
        SoundPlayer.Instance?.OnRaid();
        (RaidEnergyCostText.Text, RaidTicketsCostText.Text) = ($"{data.StaminaTokenCost}", $"{data.RaidTokenCost}");
        RelevantLiveEventsWidget.Show(data.GameMode, true, RelevantLiveEventsWidget.Context.BattleScreen);
        campaignTokens.Show(data.AttemptTokenProgression);
        AnimateShow();
        // Removes the blocks of the last visit before the first raid is added.
        ClearBlocks();
        UpgradeGroup.SetActive(data.HasUpgrade);
        if (data.HasUpgrade)
        {
            // Taken from the pool once and kept for later visits. It is not a tracked instance, so
            // ClearBlocks does not ask for it back.
            _upgradeWidget ??= WidgetPool.GetInstance(GuiId, UpgradeWidgetTemplate, UpgradeWidgetRoot);
            _upgradeWidget.Show(data.Upgrade, null, UpgradeWidget.Options.HideAmount | UpgradeWidget.Options.HideGreenDot | UpgradeWidget.Options.ShowTooltipOnTap);
        }
        ShowUpgradeAmount();
        ShowTimeline.Stop();
        ShowTimeline.Play();
        Run(AddFirst());

        // Checks the timeline again each frame and adds the first raid when it has ended. The
        // opening flag and the playing flag change in the same step, so the screen cannot be
        // closed between them.
        IEnumerator AddFirst()
        {
            while (ShowTimeline.Playing) yield return null;
            _finishedOpening = true;
            AppendRewards(data.Rewards);
        }
    }

    /// <summary>One more raid. What is still playing in stands there at once.</summary>
    public void AppendRewards(LootResult rewards)
    {
        campaignTokens.RefreshTokens(animate: false);
        // Only the last block can still be playing, since each new raid first finishes the one
        // before. This must come before DisableRaidAgain and before the new block joins the list:
        // finishing calls EnableRaidAgain, and [^1] has to mean the old block.
        if (_isPlayingAnimation) _raidRewardsWidgets[^1].FinishQuick();
        var block = WidgetPool.GetTrackedInstance(this, GuiId, RaidRewardsWidgetTemplate, RewardsElementGroup);
        // Set before block.Show, because a raid without loot calls EnableRaidAgain from inside it.
        // In the other order the flag would stay true for good.
        DisableRaidAgain();
        // The first raid already had its sound in Show.
        if (_raidRewardsWidgets.Count > 0) SoundPlayer.Instance?.OnRaidShort();
        _raidRewardsWidgets.Add(block);
        // The number is passed on before it rises, so the first block shows 1.
        block.Show(_raidNumber++, rewards, EnableRaidAgain);
        ShowUpgradeAmount();
        Run(ScrollLater());

        IEnumerator ScrollLater()
        {
            // Waits a frame, so that the layout can take in the new block before the list scrolls
            // to its end.
            yield return null;
            ScrollToBottom();
        }
    }

    public void ShowRewards(LootResult rewards) => AppendRewards(rewards);
    public void HandleOnRaidAgainTapped() => _data?.OnRaidAgain?.Invoke();

    public void HandleOnContinueTapped()
    {
        // This action runs before the popup starts to hide; OnRaidingFinished follows only in
        // OnFinishedHiding.
        _data?.OnBackButtonPressed?.Invoke();
        AnimateHide();
    }

    /// <summary>Only once everything has been shown.</summary>
    public void HandleOnCloseConsideringAnimation()
    {
        if (_finishedOpening && !_isPlayingAnimation) HandleOnContinueTapped();
    }

    /// <summary>
    /// Despite their names, this method and the next do not touch the button. They set the flag
    /// that AppendRewards reads to finish a block early and that keeps the popup from closing in
    /// the meantime.
    /// </summary>
    public void DisableRaidAgain() => _isPlayingAnimation = true;
    public void EnableRaidAgain() => _isPlayingAnimation = false;
    public void ScrollToBottom() => RewardsScrollRect.ScrollToBottom();

    /// <summary>None for events.</summary>
    public (string CampaignId, int LocationIndex, CampaignType CampaignType)? Debug_GetCampaignIdAndIndex() =>
        _data is CampaignViewData campaign ? (campaign.CampaignId, campaign.LocationIndex, campaign.CampaignType) : null;

    protected override void OnCreated()
    {
        BuildCanvas(Order);
        var scrim = Shape.New<Image>("Scrim", "scrim", this).Stretch();
        scrim.RaycastTarget = true;
        var panel = Panel("panel", this, Align.MiddleCenter, 0, 0, PanelWidth, 1560);
        Content = panel.RectTransform;
        var title = LabelExtensions.Term("Title", "title.center", panel, Align.UpperCenter, 0, -20, Inner, 80);
        title.Show("UI/RaidRewardsScreen_Title");
        title.Label.Color = Theme.Color("gold");

        // The 250 kept free below holds the buttons and the costs, which reach up to 176 + 54 =
        // 230.
        var column = Shape.New<VerticalLayout>("Column", "", panel).Stretch(32, 250, 32, 110);
        (column.Spacing, column.ChildAlignment) = (16, Align.UpperCenter);
        BuildUpgrade(column);
        BuildList(column);
        campaignTokens = CampaignTokens.Create(column, Inner);
        RelevantLiveEventsWidget = RelevantLiveEventsWidget.Create(column, Inner);
        BuildButtons(panel);
        ShowTimeline = Reveal.Timeline(SceneObject, 0.25f);
    }

    protected override void OnFinishedHiding()
    {
        _raidRewardsWidgets.Clear();
        base.OnFinishedHiding();
        RelevantLiveEventsWidget.Hide();
        // _data is kept while the popup hides, so the final action can still be read here. It is
        // handed to the unlock sequences instead of being called directly.
        ViewCommandExecutor?.ShowAdditionalUnlockSequencesIfNeeded(_data?.OnRaidingFinished, ResourceCategory.PendingHeroUnlocks, checkForCampaignUnlock: true, checkForDraftRewards: true);
    }

    private void BuildUpgrade(Component column)
    {
        var row = Shape.New<Image>("Upgrade", "row", column).Size(Inner, 132);
        UpgradeGroup = row.SceneObject;
        UpgradeWidgetRoot = Slot("Picture", row, Align.MiddleLeft, 14, 0, 108, 114);
        UpgradeWidgetTemplate = PoolableWidget.CreateTemplate<UpgradeWidget>(this, 108, 114);
        LabelExtensions.Term("Words", "body", row, Align.MiddleLeft, 144, 0, 420, 50, Align.MiddleLeft).Show("UI/RaidRewardsScreen_Upgrade");
        UpgradeAmount = Text("", "heading", row, Align.MiddleRight, -24, 0, 260, 56, Align.MiddleRight);
    }

    private void BuildList(Component column)
    {
        RewardsScrollRect = Shape.New<ScrollRect>("List", "", column);
        // The flexible height gives the list whatever the other parts of the column leave over.
        var wish = RewardsScrollRect.Get<LayoutElement>()!;
        (wish.MinWidth, wish.PreferredWidth, wish.FlexibleHeight) = (Inner, Inner, 1);
        var content = Shape.New<VerticalLayout>("Raids", "", RewardsScrollRect);
        content.Spacing = 20;
        // Anchored and pivoted at the top edge, so the content grows downwards as raids are added.
        var rect = content.RectTransform;
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot, rect.SizeDelta) = (new(0, 1), Vector2.One, new(0.5f, 1), default);
        // The height follows the blocks, each of which sets its own size in
        // RaidRewardsWidget.Show.
        content.SceneObject.Add<FitContent>().Height = true;
        (RewardsScrollRect.Content, RewardsElementGroup) = (rect, rect);
        // 230 is the height of a block with one row, 56 + 174; Show replaces it by the real one.
        RaidRewardsWidgetTemplate = PoolableWidget.CreateTemplate<RaidRewardsWidget>(this, Inner, 230);
    }

    private void BuildButtons(Component panel)
    {
        // Each button is 936 / 2 - 10 = 458 wide, which leaves a gap of 20 between the two.
        var again = At(Shape.New<Button>("RaidAgain", "button", panel), Align.LowerLeft, 32, 32, Inner / 2 - 10, 132);
        LabelExtensions.Term("Words", "heading.center", again, Align.MiddleCenter, 0, 4, 400, 70).Show("UI/RaidRewardsScreen_Again");
        again.Clicked.Add(HandleOnRaidAgainTapped);
        var next = At(Shape.New<Button>("Continue", "button.primary", panel), Align.LowerRight, -32, 32, Inner / 2 - 10, 132);
        var words = LabelExtensions.Term("Words", "heading.center", next, Align.MiddleCenter, 0, 4, 400, 70);
        words.Show("UI/BattleEndScreen_Continue");
        words.Label.Color = Theme.Color("goldText");
        next.Clicked.Add(HandleOnContinueTapped);
        (RaidEnergyCostText, RaidTicketsCostText) = (Cost("energy", "green", 0), Cost("ticket", "enemy+30", 156));

        // The offset x sets the costs side by side: the second starts at 156, the width of 144
        // plus a gap of 12.
        TextLabel Cost(string sign, string color, float x)
        {
            var cost = Panel("row", panel, Align.LowerLeft, 32 + x, 176, 144, 54);
            Sign(sign, color, cost, Align.MiddleLeft, 14, 0, 38);
            return Text("", "number", cost, Align.MiddleLeft, 62, 0, 76, 42);
        }
    }

    private void ClearBlocks()
    {
        // List and pool are cleared together, as AppendRewards would otherwise reach for a block
        // that has already been returned.
        _raidRewardsWidgets.Clear();
        ReturnAllTrackedInstancesToPool();
    }

    private void ShowUpgradeAmount()
    {
        if (!_data.HasUpgrade) return;
        var owned = _data.Upgrade.GetAmount();
        // With 3 owned and 5 needed it shows "3/5"; if only one is needed, just "3". Show and each
        // further raid call this, so the count follows the loot.
        UpgradeAmount.Text = _data.UpgradesNeeded == 1 ? $"{owned}" : $"{owned}/{_data.UpgradesNeeded}";
    }
}
