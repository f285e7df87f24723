using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<KalnChestScreen> chestScreen => field ??= Create<KalnChestScreen>();
}

/// <summary>Reveals rewards one by one, mostly out of a chest. A tap ends the present animation, and the next tap shows the next reward. At the end those of a chest are listed.</summary>
public sealed class KalnChestScreen : AnimatedScreen, IBackButtonControlled
{
    public enum Style
    {
        FlyInChestAndWaitForOpening = 0,
        ShowChestImmediatelyAndOpenAutomatically = 1,
        NoChestShowRewardsOnly = 2,
        NoChestShowRewardsOnlyAndUseHeroUnlockScreen = 3,
        NoChestNoRewardsShowSummaryOnly = 4,
    }

    private enum Step { FlyIn, WaitForOpening, Reward, Summary }

    private const int Order = 850;
    private const float CardWidth = 440, CardHeight = 560;

    private readonly HashSet<int> _alreadyPlayedSounds = [];
    private ChestStage _stage = null!;
    private RectTransform _scene = null!, _prize = null!;
    private RevealedRewards _below = null!;
    private Image _rays = null!, _glow = null!;
    private TextLabel _chestName = null!, _chestTier = null!, _hint = null!, _count = null!;

    /// <summary>The button that shows all rewards at once.</summary>
    private SceneObject _all = null!;

    private List<LootReward> _rewards = [];
    private List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)>? _resourceBarAnimationTriggers;
    private Func<List<LootReward>>? _onOpenChest;
    private Step _step;
    private Style _style;
    private bool _skipSummary;
    private int _currentRewardIndex;
    private Tween? _movement, _rattle;

    /// <summary>The screen is kept even when memory is short, as rewards can come at any moment.</summary>
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.No;

    public bool IsPopup => false;
    public bool ShouldBeAlwaysOnTop => false;
    public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => false;

    /// <summary>The back button does nothing, as the player has to see the rewards.</summary>
    public void HandleOnBackButtonPressed() { }

    /// <param name="onOpenChest">Claims the rewards, when they are first needed.</param>
    public void Show(Func<List<LootReward>> onOpenChest, bool skipSummary = false) => ShowInternal(null, "", 0, [], onOpenChest, null, Style.NoChestShowRewardsOnly, skipSummary);

    public void Show(List<LootReward> rewards, Style style = default, bool skipRewardSummary = false) => ShowInternal(null, "", 0, rewards, null, null, style, skipRewardSummary);

    /// <param name="allRewardsAnimationTriggers">The triggers of gains that the caller already leaves out of their counters.</param>
    public void Show(
        List<LootReward> rewards, List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)> allRewardsAnimationTriggers, Style style = default, bool skipRewardSummary = false) =>
        ShowInternal(null, "", 0, rewards, null, allRewardsAnimationTriggers, style, skipRewardSummary);

    /// <param name="chestTier">The tier of the chest, counted from 0.</param>
    public void Show(string? chestType, string chestNameLocalizationTerm, int chestTier, List<LootReward> rewards, Style style = default, bool skipRewardSummary = false) =>
        ShowInternal(chestType, chestNameLocalizationTerm, chestTier, rewards, null, null, style, skipRewardSummary);

    /// <inheritdoc cref="Show(Func{List{LootReward}}, bool)"/>
    public void Show(
        string? chestType, string chestNameLocalizationTerm, int chestTier, Func<List<LootReward>> onOpenChest, Style style = default, bool skipRewardSummary = false) =>
        ShowInternal(chestType, chestNameLocalizationTerm, chestTier, [], onOpenChest, null, style, skipRewardSummary);

    /// <summary>Handles a tap anywhere on the screen.</summary>
    public void HandleOnBlockerTapped()
    {
        if (_step == Step.Reward && _movement is { Running: true })
        {
            _movement.Finish();
            return;
        }
        if (_step is Step.FlyIn or Step.WaitForOpening)
        {
            var isInHurry = _step == Step.FlyIn;
            OpenChest();
            // If the chest was still falling, the first reward is shown without its animation.
            if (isInHurry && _step == Step.Reward) _movement?.Finish();
        }
        else if (_step == Step.Reward) GoToReward(_currentRewardIndex + 1);
    }

    internal override void Make()
    {
        BuildCanvas(Order);
        Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
        // The screen behind is disabled at once, as it may have a stage of its own that must not be rendered as well.
        (ScreenVisibility.OverlayType, ScreenVisibility.BecomingDisabledPart) = (OverlayType.Opaque, "screen_visibility_chestscreen_uses_becomingdisabled");
        // The tap itself is silent, as each step has its own sound.
        KalnClickablePreset.On(Shape.New<RectTransform>("Blocker", "", this).Stretch().Tap(HandleOnBlockerTapped), ButtonSoundType.None);
        Shade("up", "night/80", this, 0, 1400);
        _scene = Shape.New<RectTransform>("Scene", "", this).Stretch(0, 420);
        _stage = ChestStage.Create(_scene);
        _stage.SceneObject.SetActive(false);
        _chestName = Text("", "title.center", this, Align.UpperCenter, 0, -60, 1000, 80, Align.MiddleCenter).Rim();
        _chestTier = Text("", "body.center", this, Align.UpperCenter, 0, -134, 700, 44, Align.MiddleCenter).Rim().In("muted+30");
        _prize = At(Shape.New<RectTransform>("Prize", "", _scene), Align.MiddleCenter, 0, 90, 560, 660);
        _rays = Light("gold/80", _prize, Align.MiddleCenter, 0, 0, 1500, 1500, "rays").Spin();
        _glow = Light("gold/60", _prize, Align.MiddleCenter, 0, 0, 1000, 1000);
        Shade("down", "night/95", this, 0, 0, 0, 1300);
        _below = At(RevealedRewards.Create(this, this), Align.LowerCenter, 0, 130, 1032, 300);
        _count = Text("", "heading.center", this, Align.LowerCenter, 0, 170, 700, 60, Align.MiddleCenter);
        _hint = Text("", "body.center", this, Align.LowerCenter, 0, 56, 900, 44, Align.MiddleCenter).In("muted+30");
        foreach (var graphic in GetInChildren<Graphic>(inactive: true))
            if (graphic is not HitArea) graphic.RaycastTarget = false;
        _all = At(Act("UI/ChestScreen_ShowAll", "button", this, ShowAll, "fast"), Align.LowerRight, -24, 30, 280, 88).SceneObject;
    }

    protected override void OnRectChanged() => Arrange();

    private void Arrange()
    {
        if (_prize == null) return;
        // A wide window is lower, so that the reward is smaller.
        var isWide = PageLayout.IsWide;
        _prize.LocalScale = new(isWide ? 0.8f : 1);
        _prize.AnchoredPosition = new(0, isWide ? 30 : 90);
        _scene.Stretch(0, isWide ? 340 : 420);
        // The texts move up, so that the reward does not cover them.
        (_chestName.RectTransform.AnchoredPosition, _chestTier.RectTransform.AnchoredPosition) = (new(0, isWide ? -34 : -60), new(0, isWide ? -108 : -134));
    }

    private void ShowInternal(
        string? chestType, string chestNameLocalizationTerm, int chestTier, List<LootReward> rewards, Func<List<LootReward>>? onOpenChest,
        List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)>? triggers, Style style, bool skipSummary)
    {
        // Another chest may be opened while this one is still open, so that its gains fly now.
        TakeResources()();
        ReturnAllTrackedInstancesToPool();
        _below.Clear();
        _movement?.Destroy();
        _rattle?.Destroy();
        if (Menus.Player?.FeatureUnlocker.IsSilentModeEnabled() == true)
        {
            (style, skipSummary) = (Style.NoChestNoRewardsShowSummaryOnly, false);
            Tween.Pause(0.5f).OnDone(() => FlyoutManager?.ShowGenericNonLocaMessage("SILENT MODE", SceneObject));
            Tween.Pause(1.5f).OnDone(() => FlyoutManager?.ShowGenericNonLocaMessage("skipping reward sequence", SceneObject));
        }
        (_rewards, _onOpenChest, _resourceBarAnimationTriggers, _style, _skipSummary, _currentRewardIndex) = ([.. rewards], onOpenChest, triggers, style, skipSummary, -1);
        _alreadyPlayedSounds.Clear();
        RewardKinds.Order(_rewards.Select(it => it.Reward), Menus.Player);
        if (onOpenChest == null) HoldResourcesBack();
        SoundPlayer.Instance?.OnEnterContext(SoundContext.ChestOpening);
        var hasChest = style is Style.FlyInChestAndWaitForOpening or Style.ShowChestImmediatelyAndOpenAutomatically;
        _chestName.Say(chestNameLocalizationTerm);
        if (hasChest && chestType != null) _chestTier.Say(KalnLocalization.Ui.ChestScreen_ChestTier, chestTier);
        else _chestTier.Say("");
        Arrange();
        _stage.SceneObject.SetActive(true);
        _stage.Show(hasChest ? Theme.Color(ChestLook.ColorOf(chestType)) : null);
        _prize.SceneObject.SetActive(false);
        // The button is only shown when there is more than one reward to reveal.
        _all.SetActive(style == Style.FlyInChestAndWaitForOpening && !skipSummary && (onOpenChest != null || _rewards.Count > 1));
        _hint.Say("");
        _count.Text = "";
        BackButtonManager?.Register(this);
        ImmediatelyShow();
        if (style == Style.FlyInChestAndWaitForOpening) FlyIn();
        else if (style == Style.NoChestNoRewardsShowSummaryOnly) ShowRewardSummary();
        else OpenChest();
    }

    private void ShowAll()
    {
        if (_step == Step.Summary) return;
        if (_step == Step.Reward)
        {
            _movement?.Finish();
            ShutChest();
        }
        else OpenLid();
        ShowRewardSummary();
    }

    /// <summary>Whether the rewards come out of a chest.</summary>
    private bool HasChest => _style is Style.FlyInChestAndWaitForOpening or Style.ShowChestImmediatelyAndOpenAutomatically;

    /// <summary>Closes the empty chest before the rewards are listed.</summary>
    /// <returns>The animation of the lid; null without a chest.</returns>
    private Tween? ShutChest()
    {
        if (!HasChest) return null;
        SoundPlayer.Instance?.OnChestClose();
        return _stage.Close();
    }

    private void FlyIn()
    {
        _step = Step.FlyIn;
        SoundPlayer.Instance?.OnChestDrop();
        _movement = _stage.Drop().OnDone(() =>
        {
            _step = Step.WaitForOpening;
            _hint.Say("UI/ChestScreen_TapToOpen");
            _rattle = _stage.Rattle();
        });
    }

    private void OpenChest()
    {
        OpenLid();
        GoToReward(0);
    }

    private void OpenLid()
    {
        _movement?.Destroy();
        _rattle?.Destroy();
        TakeRewards();
        if (HasChest)
        {
            _stage.Open();
            SoundPlayer.Instance?.OnChestOpen();
        }
    }

    /// <summary>Claims the rewards, if that was not done before.</summary>
    private void TakeRewards()
    {
        if (_onOpenChest is { } claim)
        {
            _onOpenChest = null;
            _rewards = claim();
            HoldResourcesBack();
        }
        // Rewards that players don't see, such as an entitlement, are left out.
        _rewards = [.. _rewards.Where(it => it.Reward != null)];
    }

    private void GoToReward(int index)
    {
        if (index >= _rewards.Count)
        {
            var lid = ShutChest();
            // The card of a single thing has told all about it, and what came without a chest stands below the last card.
            if (!_skipSummary && _rewards.Count != 1 && (HasChest || _rewards.Count > RevealedRewards.Most)) ShowRewardSummary();
            else if (lid == null) CloseChest();
            else
            {
                _prize.SceneObject.SetActive(false);
                _hint.Say("");
                _movement = lid.OnDone(CloseChest);
            }
            return;
        }
        (_step, _currentRewardIndex) = (Step.Reward, index);
        if (_style == Style.NoChestShowRewardsOnlyAndUseHeroUnlockScreen && _rewards[index].Reward!.IsHeroReward())
        {
            // A new hero is introduced on a screen of its own, after which the next reward follows.
            ViewCommandExecutor.ShowIfNeededUnlockedUnitScreen(() => GoToReward(index + 1), ResourceCategory.PendingHeroUnlocks, checkForCampaignUnlock: false);
            return;
        }
        if (index > 0)
        {
            _stage.Jump();
            if (HasChest) SoundPlayer.Instance?.OnChestTap();
        }
        ReturnAllTrackedInstancesToPool();
        ShowBelow();
        ShowPrize(_rewards[index]);
        PlayCurrentRewardSound();
        _all.SetActive(!_skipSummary && index < _rewards.Count - 1);
        _hint.Say(index == _rewards.Count - 1 ? "UI/ChestScreen_TapToGoOn" : index == _rewards.Count - 2 ? "UI/ChestScreen_TapForLast" : "UI/ChestScreen_TapForNext");
    }

    private void ShowPrize(LootReward reward)
    {
        _prize.SceneObject.SetActive(true);
        // The frame's time does not count for animations: the reward's picture may have to be rendered first, and an empty card would rise.
        Pace.Hold();
        var card = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<KalnChestScreenRewardWidget>(CardWidth, CardHeight), _prize.Transform);
        At(card, Align.MiddleCenter, 0, 0, CardWidth, CardHeight).Show(reward);
        var color = $"{card.Rarity}".ToLowerInvariant();
        (_rays.Color, _glow.Color) = (Theme.Color($"{color}+20/80"), Theme.Color($"{color}/60"));
        // The card rises out of the chest to its place.
        var (rect, rise) = (card.RectTransform, _style <= Style.ShowChestImmediatelyAndOpenAutomatically ? -420f : 0);
        _movement = Tween.Flow(
            (0, Tween.To(card, () => 0.2f, it => rect.LocalScale = new(it, it, 1), 1f, Motion.Slow, Ease.BackOut)),
            (0, Tween.To(card, () => new Vector2(0, rise), it => rect.AnchoredPosition = it, Vector2.Zero, Motion.Slow, Ease.CubicOut)),
            (0, card.TurnOver(Motion.Slow)));
    }

    private void ShowBelow()
    {
        _count.Text = _rewards.Count > RevealedRewards.Most ? Numbers.Write(_currentRewardIndex + 1, _rewards.Count) : "";
        _below.Show(_rewards, _currentRewardIndex);
    }

    private void ShowRewardSummary()
    {
        _step = Step.Summary;
        TakeRewards();
        if (_rewards.Count == 0)
        {
            Close();
            return;
        }
        ReturnAllTrackedInstancesToPool();
        _below.Clear();
        _prize.SceneObject.SetActive(false);
        _all.SetActive(false);
        _hint.Say("");
        _count.Text = "";
        var triggers = _resourceBarAnimationTriggers;
        _resourceBarAnimationTriggers = null;
        Menus.rewardPopup.Get()!.Show(_rewards, Close, triggers, closesAnywhere: true);
    }

    private void CloseChest()
    {
        // The gains are taken first, as closing may open the next chest with its own.
        var fly = TakeResources();
        Close();
        fly();
    }

    /// <returns>Returns an action that lets the gains fly from the place of the last reward.</returns>
    private Action TakeResources()
    {
        var (from, triggers) = (_prize.OnScreen().Center, _resourceBarAnimationTriggers ?? []);
        _resourceBarAnimationTriggers = null;
        return () =>
        {
            foreach (var (trigger, _) in triggers) trigger?.Execute(new(from.X, from.Y, 0));
        };
    }

    private void Close()
    {
        BackButtonManager?.Unregister(this);
        SoundPlayer.Instance?.OnExitContext(SoundContext.ChestOpening);
        _stage.SceneObject.SetActive(false);
        ImmediatelyHide();
    }

    /// <summary>Leaves the gains out of their counters until they fly there.</summary>
    private void HoldResourcesBack() =>
        _resourceBarAnimationTriggers ??= ViewCommandExecutor.QueueManualAnimationTriggeringOfAllRewardResources(_rewards.Select(it => it.Reward).OfType<Reward>());

    private void PlayCurrentRewardSound()
    {
        if (!_alreadyPlayedSounds.Add(_currentRewardIndex) || SoundPlayer.Instance is not { } sounds) return;
        var reward = _rewards[_currentRewardIndex].Reward!;
        if (reward.Type == RewardType.Upgrade && reward.GetRarity(Menus.Player) is { } upgrade) sounds.OnUpgradeRarity((int)upgrade);
        else if (reward.Type == RewardType.Item && reward.GetRarity(Menus.Player) is { } item) sounds.OnItemRarity((int)item);
        else if (reward.IsGoldReward()) sounds.OnGoldReward();
        else if (reward.IsResourceReward(ResourceCategory.Laurel)) sounds.OnLaurelReward();
        else if (reward.Type == RewardType.Resource) sounds.OnGemReward();
        else sounds.OnGeneralReward();
    }
}
