/*
 * Shows the loot of raids in a popup, one numbered row per raid, with the wanted upgrade, the
 * remaining energy and tickets, and the buttons to stop or raid again. Show must come first: it
 * stores the view data that the handlers read and starts the opening, after which the first loot
 * appears. Later loot enters through AppendRewards, which adds a row and refreshes amounts and
 * costs. Each row plays its tiles one after another and reports the end through a callback, which
 * clears the flag that holds back the close button. Once the popup is hidden, the unlock sequences
 * receive the caller's final action.
 */
using System.Collections;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<RaidRewardsScreen> raidRewardsScreen => field ??= Create<RaidRewardsScreen>();
}

/// <summary>The loot of raids: battles that are won without being fought. Each further raid adds its own loot. The upgrade for which the player is raiding stands at the top.</summary>
public sealed class RaidRewardsScreen : PanelPopup
{
    public interface IViewData
    {
        /// <summary>The rewards of the first raid.</summary>
        LootResult Rewards { get; }
        ICampaignTokenProgression? AttemptTokenProgression { get; }
        GameMode GameMode { get; }
        Action OnRaidAgain { get; }

        /// <summary>Called when everything about the raids has been shown.</summary>
        Action? OnRaidingFinished { get; }
        int StaminaTokenCost { get; }
        int RaidTokenCost { get; }
        Action? OnBackButtonPressed { get; }

        /// <summary>The upgrade for which the player is raiding.</summary>
        IUpgradeModel? Upgrade { get; }
        CraftableUpgradeIngredientPath? CraftableUpgradeIngredientPath { get; }
        /// <summary>
        /// This and UpgradesNeeded are default interface members: the records do not expose them
        /// themselves, so they are read through an IViewData reference such as _data.
        /// </summary>
        bool HasUpgrade => Upgrade != null;
        /// <summary>
        /// Without an ingredient path a single upgrade is enough. With a path whose target
        /// ingredient has the amount 5, the player needs 5.
        /// </summary>
        int UpgradesNeeded => CraftableUpgradeIngredientPath?.TargetUpgradeIngredient.Amount ?? 1;
    }

    /// <summary>
    /// Also carries which battle was raided. The screen itself reads that only in
    /// Debug_GetCampaignIdAndIndex; everything else goes through IViewData.
    /// </summary>
    public sealed record CampaignViewData(
        LootResult Rewards, string CampaignId, int LocationIndex, CampaignType CampaignType, ICampaignTokenProgression? AttemptTokenProgression, GameMode GameMode, Action OnRaidAgain,
        int StaminaTokenCost, int RaidTokenCost, Action? OnRaidingFinished = null, Action? OnBackButtonPressed = null, IUpgradeModel? Upgrade = null,
        CraftableUpgradeIngredientPath? CraftableUpgradeIngredientPath = null) : IViewData;

    public sealed record CampaignEventViewData(
        LootResult Rewards, ICampaignTokenProgression? AttemptTokenProgression, GameMode GameMode, Action OnRaidAgain, int StaminaTokenCost, int RaidTokenCost,
        Action? OnRaidingFinished = null, Action? OnBackButtonPressed = null, IUpgradeModel? Upgrade = null, CraftableUpgradeIngredientPath? CraftableUpgradeIngredientPath = null) : IViewData;

    private const float Inner = 952, ListHeight = 510, Wanted = 170;

    private readonly IntervalScheduler _everySecond = new(1);
    /// <summary>
    /// The rows in raid order. The last one is the row that AppendRewards hurries along when the
    /// next loot arrives.
    /// </summary>
    private readonly List<RaidRewardsWidget> _raidRewardsWidgets = [];
    private IViewData _data = null!;
    private UpgradeWidget _upgradeWidget = null!;
    private TextLabel _name = null!, _upgradeAmount = null!, _energyLeft = null!, _ticketsLeft = null!;
    private RectProgressBar _bar = null!;
    private SceneObject _upgradeGroup = null!, _left = null!;
    private WidgetList<RaidRewardsWidget> _raids = null!;
    private ScrollRect _scroll = null!;
    private CampaignTokens _tokens = null!;
    private RelevantLiveEventsWidget _liveEvents = null!;
    private CostButton _again = null!, _done = null!;
    /// <summary>
    /// The number that the next row will get: 1 after Show, raised by each AppendRewards.
    /// </summary>
    private int _raidNumber;
    /// <summary>
    /// _isPlayingAnimation is true from the adding of a row until its last tile has finished; this
    /// class reads it to finish the previous row quickly and to hold back closing. _finishedOpening
    /// is set as soon as the first loot is requested, even if that happens before the opening has
    /// ended.
    /// </summary>
    private bool _isPlayingAnimation, _finishedOpening;

    protected override string Title => "UI/RaidRewardsScreen_TitleText";
    /// <summary>
    /// The bar gets this as a method, not as a value, so the upgrade is looked up in the current
    /// _data when it is called. Null means that no upgrade is wanted.
    /// </summary>
    private Reward? GetWanted() => _data.Upgrade is { } upgrade ? Reward.ForUpgrade(upgrade.Id, 1) : null;
    protected override float Width => 1032;

    /// <summary>
    /// Resets the state for a new series of raids and fills everything except the loot, which waits
    /// for OnFinishedShowing or an earlier AppendRewards.
    /// </summary>
    public void Show(IViewData data)
    {
        (_data, _isPlayingAnimation, _finishedOpening, _raidNumber) = (data, false, false, 1);
        SoundPlayer.Instance?.OnRaid();
        // Has to precede ShowCosts, which asks _tokens whether an attempt is left.
        _tokens.Show(data.AttemptTokenProgression);
        ShowCosts();
        _liveEvents.Show(data.GameMode, true, RelevantLiveEventsWidget.Context.BattleScreen);
        ReturnAllTrackedInstancesToPool();
        // Goes together with returning the rows to the pool: otherwise the list would still hold
        // rows that no longer belong to this popup.
        _raidRewardsWidgets.Clear();
        _upgradeGroup.SetActive(data.HasUpgrade);
        if (data.Upgrade is { } upgrade)
        {
            _upgradeWidget.Show(upgrade, null, UpgradeWidget.Options.HideAmount | UpgradeWidget.Options.HideGreenDot | UpgradeWidget.Options.ShowTooltipOnTap);
            _name.Say(KalnLocalization.Upgrades.UpgradeNameTerm(upgrade.Id));
            ShowUpgradeAmount(upgrade);
        }
        Fit();
        AnimateShow();
    }

    /// <summary>Adds the loot of one more raid. Loot of the previous one that is still appearing is shown at once.</summary>
    public void AppendRewards(LootResult rewards)
    {
        // If loot arrives while the popup is still opening, the first raid is shown before it, so
        // the first keeps number 1 and this one gets 2. Otherwise the call does nothing.
        ShowFirstRaid();
        _tokens.RefreshTokens();
        if (_isPlayingAnimation) _raidRewardsWidgets[^1].FinishQuick();
        // Must stand between the two rows. Finishing the previous row can call EnableRaidAgain,
        // which would undo an earlier call; and a new row without loot calls it at once inside
        // raid.Show, so a later call would leave the flag set.
        DisableRaidAgain();
        // The first raid is left out because Show has already played its sound.
        if (_raidNumber > 1) SoundPlayer.Instance?.OnRaidShort();
        var raid = _raids.Add();
        _raidRewardsWidgets.Add(raid);
        raid.Show(_raidNumber++, rewards, EnableRaidAgain);
        if (_data.Upgrade is { } upgrade)
        {
            // Reads the amount from the upgrade model, not from the rewards passed in, so the loot
            // must already be credited for the new number to appear.
            ShowUpgradeAmount(upgrade);
            _upgradeAmount.Pop(0.2f);
        }
        ShowCosts();
        Run(ScrollLater());

        IEnumerator ScrollLater()
        {
            // Lets a frame pass, so that the scrolling does not happen in the same call that adds
            // the row.
            yield return null;
            ScrollToBottom();
        }
    }

    public void ShowRewards(LootResult rewards) => AppendRewards(rewards);
    public void HandleOnRaidAgainTapped() => _data.OnRaidAgain();

    public void HandleOnContinueTapped()
    {
        // Runs before the popup starts to hide, whereas OnRaidingFinished is handed on only after
        // it is hidden.
        _data.OnBackButtonPressed?.Invoke();
        AnimateHide();
    }

    /// <summary>Closes the popup, but only after all loot has been seen.</summary>
    public void HandleOnCloseConsideringAnimation()
    {
        // Both flags are needed: during the opening nothing is playing yet, but the first loot has
        // not been seen either. A tap that comes too early is ignored, not remembered.
        if (_finishedOpening && !_isPlayingAnimation) HandleOnContinueTapped();
    }

    /// <summary>Raiding again has to wait while the loot of a raid is appearing.</summary>
    public void DisableRaidAgain() => _isPlayingAnimation = true;
    public void EnableRaidAgain() => _isPlayingAnimation = false;
    public void ScrollToBottom() => _scroll.ScrollToBottom();

    /// <summary>The raided battle; null for battles of events.</summary>
    public (string CampaignId, int LocationIndex, CampaignType CampaignType)? Debug_GetCampaignIdAndIndex() =>
        _data is CampaignViewData campaign ? (campaign.CampaignId, campaign.LocationIndex, campaign.CampaignType) : null;

    public override void HandleOnCloseTapped() => HandleOnCloseConsideringAnimation();

    /// <summary>The back button closes the popup without waiting for the loot: it is also pressed for all open popups when the player goes to another page.</summary>
    public override void HandleOnBackButtonPressed() => HandleOnContinueTapped();

    /// <summary>
    /// Does nothing if AppendRewards has already brought in the first raid.
    /// </summary>
    protected override void OnFinishedShowing() => ShowFirstRaid();

    /// <summary>Energy grows back, or is bought, while the popup is open.</summary>
    protected override void OnFrame()
    {
        base.OnFrame();
        // Rewrites only the two remaining amounts. The look of the buttons changes in ShowCosts,
        // which runs on Show and after each raid.
        if (!IsHidden() && _everySecond.IsScheduled()) ShowLeft();
    }

    /// <summary>
    /// UpdateResourceBarSlots returns early while the popup is hidden, so it is called again here,
    /// when rendering is enabled.
    /// </summary>
    protected override void OnEnabledRenderingInternal() => UpdateResourceBarSlots();

    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        // Releases the shared resource bar, which UpdateResourceBarSlots may have placed over this
        // popup.
        Menus.resourcesBar.Try(static bar => bar.StandOver(null));
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        _raidRewardsWidgets.Clear();
        _liveEvents.Hide();
        Menus.Refresh();
        // The closing action is passed along instead of being invoked here, so that pending
        // unlocks can be dealt with as well.
        ViewCommandExecutor.ShowAdditionalUnlockSequencesIfNeeded(_data.OnRaidingFinished, ResourceCategory.PendingHeroUnlocks, checkForCampaignUnlock: true, checkForDraftRewards: true);
    }

    /// <summary>
    /// Energy and tickets have one display per layout: the popup's own row in a wide window, the
    /// resource bar otherwise.
    /// </summary>
    protected override void Fit()
    {
        _left.SetActive(PageLayout.IsWide);
        UpdateResourceBarSlots();
    }

    protected override void Build()
    {
        BuildWanted();
        _scroll = Shape.New<ScrollRect>("Raids", "", Body).Size(Inner, ListHeight);
        _raids = new(this, Column(_scroll, 12));
        _tokens = CampaignTokens.Create(Body, Inner);
        _tokens.Init(TooltipManager);
        _liveEvents = RelevantLiveEventsWidget.Create(Body, Inner);
        _liveEvents.Counted = RelevantLiveEventsWidget.Deed.Raid;
        var player = Menus.Player;
        _liveEvents.Init(player.LiveEventsProgression, player.HeroReleaseEventProgression, player.BattlePassProgression, player.FeatureUnlocker);
        var left = Row(Body, 12);
        (left.ChildAlignment, _left) = (Align.MiddleCenter, left.SceneObject);
        (_energyLeft, _ticketsLeft) = (Left(Cost.Energy(0)), Left(Cost.Of(ResourceType.raidTicket, 0)));
        var buttons = Row(Body, 16);
        _done = CostButton.Create("UI/RaidRewardsScreen_Done", "button", buttons, HandleOnContinueTapped, width: 300);
        // Needs to be shown only once, as this button has no costs; ShowCosts later changes just
        // its look.
        _done.Show();
        _again = CostButton.Create("UI/RaidRewardsScreen_Again", "button.primary", buttons, OnceRead(HandleOnRaidAgainTapped)).Grow();

        // Shows how much the player has left for further raids.
        TextLabel Left(Cost kind)
        {
            // Only the sign and the name of the cost are used, so the amount 0 given by the
            // callers has no meaning.
            Sign(kind.Sign, left, 44).NameAtRest(kind.Name);
            return Text("", "number", left).NameAtRest(kind.Name);
        }
    }

    private void BuildWanted()
    {
        var wanted = Row(Body, 28, "line.gold");
        wanted.Padding = new(24, 36, 20, 20);
        // Show switches this whole row off when no upgrade is wanted.
        _upgradeGroup = wanted.SceneObject;
        Light("rare/70", wanted, Align.MiddleLeft, -80, 0, 420, 420, "rays").Spin();
        _upgradeWidget = WidgetPool.GetInstance(GuiId, WidgetPool.GetTemplate<UpgradeWidget>(Wanted, Wanted), wanted.Transform).Size(Wanted, Wanted);
        var middle = Stack(wanted, 10).Grow();
        _name = Text("", "title", middle);
        _bar = Progress(middle, "bar.fill.green", 42).Explain(Menus.Player, GetWanted);
        _upgradeAmount = Text("", "display", wanted);
    }

    /// <summary>The first loot appears when the popup has opened.</summary>
    private void ShowFirstRaid()
    {
        if (_finishedOpening) return;
        // Set before the loot is shown, because AppendRewards calls this method again; the other
        // order would recurse without end.
        _finishedOpening = true;
        ShowRewards(_data.Rewards);
    }

    /// <summary>
    /// With 7 owned and 5 needed the text is "7/5" in green and the bar stops at 5. With 1 needed,
    /// only the owned amount is written.
    /// </summary>
    private void ShowUpgradeAmount(IUpgradeModel upgrade)
    {
        var (owned, needed) = (upgrade.GetAmount(), _data.UpgradesNeeded);
        _upgradeAmount.Text = needed == 1 ? Numbers.Write(owned) : $"{Numbers.Write(owned)}/{Numbers.Write(needed)}";
        _upgradeAmount.In(owned >= needed ? "green+15" : "text");
        _bar.Init(needed);
        _bar.ImmediatelySetValue(Math.Min(owned, needed));
    }

    /// <summary>
    /// Without an upgrade, the comparison with null gives false, so isEnough is false. With 5 of 5
    /// owned, Done gets the primary look and Again the plain one; with 3 of 5 and an attempt left,
    /// it is the other way round.
    /// </summary>
    private void ShowCosts()
    {
        // When the player has enough of the upgrade, the main button leads on instead of raiding again.
        var isEnough = _data.Upgrade?.GetAmount() >= _data.UpgradesNeeded;
        _done.Look(isEnough || !_tokens.HasAttempt ? "button.primary" : "button");
        _tokens.Guard(_again, isEnough ? "button" : "button.primary");
        var player = Menus.Player;
        // The prices are fixed here, but the two conditions look up the player's stock whenever
        // they are called.
        _again.Show(
            Cost.Energy(_data.StaminaTokenCost, () => player.staminaProgression.CanSpend(_data.StaminaTokenCost)),
            Cost.Of(ResourceType.raidTicket, _data.RaidTokenCost, () => player.resourceProgression.HasResourceAmount(ResourceType.raidTicket, _data.RaidTokenCost)));
        ShowLeft();
    }

    private void ShowLeft() => (_energyLeft.Text, _ticketsLeft.Text) =
        (Numbers.Write(Menus.Player.staminaProgression.GetCurrentAmount()), Numbers.Write(Menus.Player.resourceProgression.GetResourceAmount(ResourceType.raidTicket)));

    /// <summary>In a wide window the popup covers the resource bar, so that it shows the energy itself.</summary>
    private void UpdateResourceBarSlots()
    {
        // Keeps a hidden popup from taking over the slots of the shared resource bar.
        if (IsHidden()) return;
        if (PageLayout.IsWide)
        {
            // Needed when the window becomes wide while the popup is open: the bar may still be
            // standing over it.
            Menus.resourcesBar.Try(static bar => bar.StandOver(null));
            return;
        }
        ViewCommandExecutor.ShowResourceBarSlotsExclusively(ResourceBarSlot2.RaidTicket, ResourceBarSlot3.Stamina);
        Menus.resourcesBar.Get()!.StandOver(this);
    }
}

/// <summary>The loot of one raid, which appears piece by piece.</summary>
public sealed class RaidRewardsWidget : PoolableWidget
{
    private const float TileWidth = 144, TileHeight = 148;
    private readonly List<PowerLevelUpSequenceRewardWidget> _rewardWidgets = [];
    private Localize _raidNumber = null!;
    private WidgetList<PowerLevelUpSequenceRewardWidget> _rewards = null!;
    /// <summary>
    /// Null before the first tile starts and after the last one has finished.
    /// </summary>
    private PowerLevelUpSequenceRewardWidget? _currentRewardWidgetAnimating;
    private Action? _onAllAnimationsFinished;
    /// <summary>
    /// Points to the tile that plays next, not to the one that is playing.
    /// </summary>
    private int _currentRewardWidgetIndex;
    /// <summary>
    /// Stays set until the next Show, so that tiles whose turn comes later are finished quickly
    /// too.
    /// </summary>
    private bool _isPlayingQuick;

    /// <param name="raidNumber">The raid's number, from 1.</param>
    public void Show(int raidNumber, LootResult rewards, Action onAllAnimationsFinished)
    {
        // Rows are pooled, so tiles and the position of an earlier raid must go first.
        Clear();
        (_isPlayingQuick, _onAllAnimationsFinished) = (false, onAllAnimationsFinished);
        KalnLocalization.Ui.RaidRewardsScreen_RaidNumberText(_raidNumber, raidNumber);
        foreach (var reward in rewards.Rewards.Sum())
        {
            var widget = _rewards.Add();
            widget.Show(reward, new() { ShowLockedUnitAnimatedShardsProgressBar = true });
            widget.OnTimelineFinished = PlayNextReward;
            // Holds each tile back until PlayNextReward reaches it.
            widget.StopAnimations();
            _rewardWidgets.Add(widget);
        }
        // Starts only when the list is complete, since the end of the list counts as the end of
        // the loot. Without loot, the callback runs right here.
        PlayNextReward();
    }

    /// <summary>
    /// Starts the next tile, or reports the end. Each tile calls this when its timeline finishes:
    /// with 3 tiles, the first three calls play tiles 0, 1 and 2, and the fourth invokes the
    /// callback.
    /// </summary>
    public void PlayNextReward()
    {
        _currentRewardWidgetAnimating = _currentRewardWidgetIndex < _rewardWidgets.Count ? _rewardWidgets[_currentRewardWidgetIndex++] : null;
        if (_currentRewardWidgetAnimating is { } next)
        {
            next.PlayAnimations();
            if (_isPlayingQuick) next.FinishQuick();
            return;
        }
        var onFinished = _onAllAnimationsFinished;
        // Cleared before the call, so that the end is reported once per Show and a callback set
        // during the call is not lost.
        _onAllAnimationsFinished = null;
        onFinished?.Invoke();
    }

    /// <summary>Shows at once all loot that has not appeared yet.</summary>
    public void FinishQuick()
    {
        // Set before the current tile is finished, because finishing it leads to PlayNextReward,
        // which reads the flag to hurry the remaining tiles.
        _isPlayingQuick = true;
        _currentRewardWidgetAnimating?.FinishQuick();
    }

    /// <summary>
    /// Tiles, list and position are reset together; a leftover position would skip tiles of the
    /// next raid.
    /// </summary>
    public void Clear()
    {
        WidgetPool.ReturnAllTrackedInstances(this);
        _rewardWidgets.Clear();
        (_currentRewardWidgetIndex, _currentRewardWidgetAnimating) = (0, null);
    }

    public override void ReturnToPool()
    {
        // Gives the tiles back before the row itself, so that they do not stay attached to an
        // unused row.
        Clear();
        base.ReturnToPool();
    }

    protected override void Build()
    {
        this.AsStack(10, "line");
        // The heading is kept as its Localize component, because Show fills it with a localized
        // text that takes the raid number.
        _raidNumber = Text("", "heading", this).SceneObject.Add<Localize>();
        _rewards = new(this, Grid(this, TileWidth, 14), TileWidth, TileHeight);
    }
}
