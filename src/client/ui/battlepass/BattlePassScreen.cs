/*
 * Runs the battle pass page and the panel that replaces its contents between seasons. Show picks
 * the model, settles the disabled state and the tab, and subscribes to changes; Fill writes the
 * model to the widgets that Build created, and ShowTab fills the rewards or the quests. Gained
 * points take a path of their own: flags hold back the progress bar until the rewards are gone,
 * and OnFrame then starts the flight or updates the bar. When the time runs out, EndSeason sets
 * the disabled state, and a timer calls Show again for the next pass.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<BattlePassScreen> battlePassScreen => field ??= navigation.CreateMenu<BattlePassScreen>(it => it.Init(Player));
}

/// <summary>A battle pass: its tiers with their lanes of rewards, and the quests that bring points for it.</summary>
[Route(ScreenType.BattlePass)]
public sealed partial class BattlePassScreen : PageScreen, IQuestHost, IQuestProgressListener, IScreenWithDisabledState, IOpensAt<BattlePassPlace>
{
    /// <summary>
    /// These follow the order in which Build gives the labels to UI_Tabs.Create.
    /// </summary>
    private const int MainTabIndex = 0, QuestTabIndex = 1;
    /// <summary>
    /// BodyShare is the part of the page height that the contents take in a narrow window: of a
    /// height of 2000 they get 1040.
    /// </summary>
    private const float BodyShare = 0.52f, AvatarSize = 84, TeaserWidth = 370;

    /// <summary>How long the page shows that the season has ended.</summary>
    private static readonly TimeSpan _timeToNextPass = TimeSpan.FromSeconds(15);

    /// <summary>A booster that lasts less than this is not shown.</summary>
    private static readonly TimeSpan _leastBooster = TimeSpan.FromSeconds(0.1);

    /// <summary>
    /// Filled while the quest tab is shown and empty otherwise, so OnFrame has nothing to animate
    /// on the rewards tab.
    /// </summary>
    private readonly List<BattlePassQuestContainerWidget> _shownQuests = [];
    private UserProgression _player = null!;
    private IBattlePassModel? _model;
    /// <summary>
    /// Where the page shall open. It counts for one opening: Show reads it for the tab and the
    /// scrolling and then clears it.
    /// </summary>
    private BattlePassPlace? _place;
    /// <summary>
    /// Set while Show chooses the tab, so that HandleOnTabChosen does not refresh a page that is
    /// not filled yet.
    /// </summary>
    private bool _isOpening;

    /// <summary>The bar does not move while rewards are shown and points are still flying to it.</summary>
    private bool _areRewardsShown, _isWaitingForPoints, _isDue;
    /// <summary>
    /// Points that still have to fly; null when the bar is to be updated without a flight.
    /// </summary>
    private XpRewardAnimationData? _gained;

    /// <summary>Whether a quest of the pass has changed by something that the player did from here.</summary>
    private bool _hasNews;

    /// <summary>
    /// Fixed once by EndSeason, so that later refreshes restart the timer towards the same moment.
    /// </summary>
    private DateTime _nextPass;
    private PageStage _stage = null!;
    private Countdown _time = null!, _booster = null!;
    private TextLabel _hero = null!, _waiting = null!;
    private Localize _teaser = null!;
    private WidgetList<PlayerAvatarWidget> _nextHero = null!;
    private SceneObject _next = null!;
    private CostButton _purchase = null!;
    private Button _showProbabilities = null!, _claimAll = null!, _finish = null!, _toQuests = null!;
    private OnlineOfflineButton _finishOnline = null!;
    private CountDot _canFinish = null!;
    private TieredProgressRewardsProgressBarWithoutRewardPreviews _progress = null!;
    private UI_Tabs _tabs = null!;
    private LayoutElement _bodySize = null!;
    private BattlePassTieredRewardsContainer _rewards = null!;
    private ScrollRect _questScroll = null!;
    private WidgetList<BattlePassQuestContainerWidget> _quests = null!;
    private SceneObject _timePlace = null!, _main = null!;
    private BattlePassScreen_DisabledStateContainer _disabled = null!;

    protected override string Title => "UI/BattlePass_Title";
    protected internal override IReadOnlyList<ResourceBarContentType> Resources => WithEnergy;
    protected internal override void PlayAmbience(SoundPlayer sounds) => sounds.OnHomeScreen();

    public void Init(UserProgression player) => (_player, GuiId) = (player, GuiId.BattlePassScreen);
    public void OpenAt(BattlePassPlace place) => _place = place;

    public override void Show()
    {
        var passes = _player.BattlePassProgression;
        // A running event comes first; one that is merely visible is taken when none is active.
        if (!passes.TryGetModelOfCurrentlyActiveEvent(out _model)) passes.TryGetModelOfCurrentlyVisibleEvent(out _model);
        if (_model is not { } model || !model.IsProperlyConfigured())
        {
            KalnViewLogger.Log(_model == null ? "No active or visible Battle Pass event found." : "Battle pass model not properly configured.", KalnCore.LogTopic.BattlePass, KalnCore.LogLevel.Warning);
            ViewCommandExecutor.ToHome(false);
            return;
        }
        model.StartLiveEventIfNecessary();
        _isOpening = true;
        // Without a time limit GetTimeLeft is null and the comparison is false, so such a pass
        // counts as running.
        if (model.GetTimeLeft() <= TimeSpan.Zero) EndSeason(model);
        else SetScreenDisabledState(ScreenDisabledState.None);
        (_areRewardsShown, _isWaitingForPoints, _isDue) = (false, false, false);
        // A request for quests is ignored when the pass has no quest module or is a starter pass;
        // the rewards are then shown.
        var wantsQuests = _place is { FromMissions: true } or { Quest: not null } && model.HasQuestModule() && !model.IsStarterBattlePass();
        _tabs.SetActiveTab(wantsQuests ? QuestTabIndex : MainTabIndex);
        // HandleOnNextPass calls Show on a page that is already open. Removing first keeps the
        // handler from being attached twice.
        passes.OnPremiumUnlocked -= HandleOnPremiumUnlocked;
        passes.OnPremiumUnlocked += HandleOnPremiumUnlocked;
        _player.questProgression.RegisterQuestProgressListener(this);
        base.Show();
        // Needs the lists that are filled by now and still reads _place, which is why _place is
        // cleared after it.
        ScrollToWhatMatters();
        (_isOpening, _place) = (false, null);
        if (passes.GetMetaTutorialId() is { Length: > 0 } tutorial) Menus.TutorialStarter?.TryStartTutorial(tutorial);
    }

    public ScreenDisabledState GetScreenDisabledState() => _disabled.GetScreenDisabledState();
    public bool IsInDisabledState() => _disabled.IsInDisabledState();

    public void SetScreenDisabledState(ScreenDisabledState state)
    {
        // Goes first, because IsInDisabledState below asks _disabled.
        _disabled.SetScreenDisabledState(state);
        _rewards.SetScreenDisabledState(state);
        _main.SetActive(!IsInDisabledState());
    }

    // Quests

    public void HandleOnQuestClaimed()
    {
        // The rewards now cover the page and the points have not flown yet, so the Fill caused by
        // Refresh leaves the bar as it is.
        _areRewardsShown = _isWaitingForPoints = true;
        Menus.Refresh();
    }

    public void HandleOnQuestRewardsFinishedHiding(int questXp, int battlePassXp)
    {
        _areRewardsShown = false;
        // On a hidden page nothing is scheduled; the next Show resets the three flags.
        if (IsHidden()) return;
        Menus.Refresh();
        // AnimateBattlePassXp is called right after this method, with the gained points.
        _isDue = true;
    }

    /// <summary>Lets points fly from the reward that was shown to the bar, at once or as soon as nothing lies over the page.</summary>
    public void AnimateBattlePassXp(ManualResourceAnimationTrigger trigger, Vector3 screenSpacePositionToAnimateParticlesFrom, Action? onAnimationFinished)
    {
        _gained = XpRewardAnimationData.Of(trigger, screenSpacePositionToAnimateParticlesFrom, onAnimationFinished);
        // While rewards cover the page the points are just remembered, and
        // HandleOnQuestRewardsFinishedHiding makes them due later.
        _isDue = !_areRewardsShown;
    }

    public void HandleQuestProgressUpdated(IQuestModel questModel, QuestTask questTask, int progressChange) => HandleQuestAdded(questModel);
    /// <summary>
    /// The |= keeps earlier news: a quest from elsewhere, coming after one of the pass, must not
    /// reset the flag.
    /// </summary>
    public void HandleQuestAdded(IQuestModel questModel) => _hasNews |= _player.questProgression.IsPartOfLiveEvent<BattlePassEventModuleData>(questModel.Id);
    public void HandleQuestProgressFinished() { }

    protected override void OnFrame()
    {
        // Only when the page is on top: the player should see the change.
        if (Menus.PageOnTop == this)
        {
            if (_hasNews)
            {
                _hasNews = false;
                Menus.Refresh();
            }
            foreach (var group in _shownQuests) group.AnimateNewQuests();
        }
        if (!_isDue || IsHidden()) return;
        _isDue = false;
        if (_gained is not { } gained)
        {
            ShowPoints();
            return;
        }
        (_gained, _isWaitingForPoints) = (null, true);
        // _isWaitingForPoints stays set during the flight, so a refresh meanwhile cannot move the
        // bar early. ShowPoints is handed over to clear it and to move the bar.
        this.LetPointsFly(gained.Amount, this.PlaceOf(gained.From), _progress.Target, gained.OnFinished, FlyingPoints.ManyPoints, ShowPoints, hasSparks: false);
    }

    private void ShowPoints()
    {
        // Cleared even when there is no progress to show, otherwise Fill would leave the bar alone
        // until the next Show.
        _isWaitingForPoints = false;
        if (!IsInDisabledState() && _model?.GetNormalTieredProgressRewardsProgress() is { } progress) _progress.Show(progress);
    }

    public void HandleOnLockedPremiumQuestPressed() => HandleOnPurchasePremiumPressed();

    protected override PageStage BuildStage() => _stage = PageStage.Hall(Head);

    /// <summary>
    /// Reads no model itself: what depends on it lies in callbacks that read _model when they run,
    /// so the widgets can stay when the pass changes.
    /// </summary>
    protected override void Build()
    {
        Shade("down", "night/70", Head, -PageLayout.Edge, -PageLayout.Edge, -PageLayout.Edge, 200);
        var words = At(Stack(Head, 10), Align.LowerLeft, 0, 0, 470, 380);
        (words.ChildAlignment, words.ExpandWidth) = (Align.LowerLeft, false);
        _hero = Text("", "display", words).Rim(5);
        var time = Row(words, 10, "pill");
        (time.Padding, _timePlace) = (new(14, 18, 6, 6), time.SceneObject);
        Sign("clock", "gold", time, 34);
        _time = Countdown.On(Text("", "body", time));
        _booster = Countdown.On(Text("", "body", words).In("green+20").Rim());
        BuildInfo(() => TooltipManager?.ShowTitleDescription(InfoButton, ArrowPosition.Up, (title, text) =>
        {
            title.Show("UI/BattlePass_Tooltip_Title");
            text.Show(_model!.IsStarterBattlePass() ? "UI/BattlePass_Tooltip_Info_Starter" : "UI/BattlePass_Tooltip_Info_extraPremium");
        }));
        var next = Row(words, 12);
        _next = next.SceneObject;
        _nextHero = new(this, Shape.New<RectTransform>("Avatar", "", next).Size(AvatarSize, AvatarSize), AvatarSize, AvatarSize);
        var teaser = Text("", "body", next).In("text").Rim();
        (teaser.Wrap, _teaser) = (true, teaser.SceneObject.Add<Localize>());
        teaser.Size(TeaserWidth, 0);
        _waiting = Text("", "body", words).In("gold+30").Rim();
        _purchase = CostButton.Create("UI/BattlePass_Title", "button.primary", words, HandleOnPurchasePremiumPressed, 440, 128);
        _showProbabilities = Act("UI/BattlePass_Rewards", "button.info", words, ViewCommandExecutor.ShowBattlePassPremiumDropChancesPopup, "gift");

        // A backdrop that ignores the layout of Body, so that it takes no room from the contents,
        // and that catches taps.
        var sheet = Shape.New<Image>("Sheet", "sheet", Body).Stretch(-PageLayout.Edge, -PageLayout.Edge * 2, -PageLayout.Edge, -PageLayout.Edge);
        (sheet.RaycastTarget, sheet.SceneObject.Add<LayoutElement>().Ignore) = (true, true);
        _progress = TieredProgressRewardsProgressBarWithoutRewardPreviews.Create(Body);
        _progress.Explain(rows =>
        {
            rows.AddTitle("UI/BattlePass_Tooltip_Title_Progress").AddSeparator();
            if (IsInDisabledState()) rows.AddDescription(text => text.Show("UI/BattlePass_NotRunning_PurchaseButtonFlyout"));
            else rows.AddDescription(text => text.Show("UI/BattlePass_Tooltip_Body_Progress")).AddSpace().AddTitle(KalnLocalization.BattlePass.BattlePass_Tooltip_Title_Winpoints)
                .AddDescription(text => KalnLocalization.BattlePass.BattlePass_Tooltip_Body_Winpoints(
                    text, _model!.GetPointsByGameModeAll().ToDictionary(it => it.Key, it => _player.BattlePassProgression.GetPointsWithBonus(it.Value)),
                    _player.LegendaryEventProgression.GetFactionId(), _player.LinearHeroEventProgression.GetHeroId(), _player.CampaignEventProgression.GetEventCampaignId(), _model.IsStarterBattlePass()));
        });
        // Holds tabs, lists and buttons together, because SetScreenDisabledState switches them off
        // as one through _main. The progress bar lies outside and stays.
        var content = Stack(Body);
        _bodySize = content.SceneObject.Add<LayoutElement>();
        _tabs = UI_Tabs.Create(content, _ => HandleOnTabChosen(), "UI/BattlePass_Rewards", "UI/Home_Quests");
        _rewards = BattlePassTieredRewardsContainer.Create(this, Menus, content, _purchase.SceneObject);
        var quests = Scroll(content, PageLayout.Width, 30);
        _questScroll = quests.GetInParents<ScrollRect>(true)!;
        _quests = new(this, quests);
        _claimAll = Act("UI/Inbox_ClaimAll", "button.green", content, () => ViewCommandExecutor.ClaimAllBattlePassRewards(_claimAll.Transform), "gift");
        _claimAll.SceneObject.Add<GreenAsGold>();
        _toQuests = Act("UI/BattlePass_ToQuests", "button", content, () => ViewCommandExecutor.ToQuests(true), "quest");
        // The action is empty since the tap goes to the callback given to _finishOnline below,
        // which learns whether the button is ready.
        _finish = Act("UI/BattlePassStarter_Finish", "button.green", content, () => { })
            .TellWhyNot(() => _model?.CanFinishBattlePassManually() == false ? TermOf(KalnLocalization.BattlePass.BattlePassStarter_Button_Flyout_ClaimAllRewards) : null);
        _finishOnline = OnlineOfflineButton.On(_finish);
        _finishOnline.Init(isReady =>
        {
            if (isReady) HandleOnFinishStarterBattlePassClicked();
        }, FlyoutManager);
        _canFinish = CountDot.On(_finish);
        _main = content.SceneObject;
        _disabled = BattlePassScreen_DisabledStateContainer.Create(Body);
    }

    protected override void Fill()
    {
        if (_model is not { } model) return;
        _hasNews = false;
        Fit();
        var (now, isStarter, hasPremium, hasEnded) = (_player.TimeSource.GetServerTimeUtcAsDateTime(), model.IsStarterBattlePass(), model.HasUnlockedPremium(), IsInDisabledState());
        // The model gives a span but the countdown wants a moment, so the server's time is added.
        // At the end the countdown calls HandleOnSeasonEnded.
        if (model.GetTimeLeft() is { } left && !hasEnded) _time.Show(now + left, _player.TimeSource, KalnLocalization.BattlePass.BattlePass_SeasonTimer, HandleOnSeasonEnded);
        _timePlace.SetActive(model.GetTimeLeft() != null && !hasEnded);
        // With 0.05 seconds left the span is under _leastBooster and the countdown gets null.
        _booster.Show(model.GetStarterBoosterTimeRemaining() is { } boosted && boosted > _leastBooster ? now + boosted : null, _player.TimeSource, (label, first, second) => KalnLocalization.BattlePass.BattlePassStarter_Booster_Label(label, $"{first} {second}".TrimEnd()),
            Menus.Refresh);
        TitleLabel!.Say(isStarter ? TermOf(KalnLocalization.BattlePass.BattlePass_OfferButton_StartPass) : "UI/BattlePass_Title");
        // The hero of the next pass is only announced.
        var next = isStarter ? model.GetRegularBattlePassFeaturedUnitId() : null;
        _next.SetActive(next != null && !hasEnded);
        if (next != null)
        {
            KalnLocalization.BattlePass.BattlePassStarter_Teaser_Disclaimer(_teaser, next);
            if (_player.playerProgression.GetAvatarConfigByUnit(next)?.avatarId is { } avatar) _nextHero.Add().Show(new(avatar, AvatarData.DEFAULT_FRAME));
        }
        // For a starter pass this is the hero whose shards are in the premium lane, otherwise the
        // one the model names. If that gives none, the strongest unlocked unit steps in, and with
        // no unit at all the stage stays as it was.
        if (((isStarter ? GetHeroOf(model) : model.GetRegularBattlePassFeaturedUnitId()) ?? _player.UnitProgression.GetUnlockedUnits().MaxBy(unit => unit.GetPower())?.Id) is { } featured)
        {
            _stage.Follow($"{_player.BattlePassProgression.GetCurrentBattlePassTheme()}");
            _stage.Show(featured);
            _hero.Say(KalnLocalization.Units.UnitShortNameTerm(featured));
        }

        // Locked lanes don't react to points, so this counts the rewards that wait behind the premium lane.
        var waiting = hasPremium ? 0 : model.GetPremiumTieredProgressRewardModels().Take(model.GetLastCompletedTierLevel().GetValue()).Count(it => it != null);
        // Take looks at the completed tiers and Count skips those without a premium reward: with 5
        // completed, 2 of them empty, the number is 3.
        _waiting.Say("UI/BattlePass_BehindPremium", ("AMOUNT", waiting));
        _waiting.SceneObject.SetActive(waiting > 0 && !hasEnded);
        // The && binds tighter than the ||: a player without premium can buy, and one with premium
        // can buy when the extra premium is available and not yet owned.
        var canBuy = !hasEnded && (!hasPremium || model.IsExtraPremiumAvailable() && !model.HasUnlockedExtraPremium());
        _purchase.SceneObject.SetActive(canBuy);
        _showProbabilities.SceneObject.SetActive(!canBuy && !hasEnded);
        if (canBuy)
        {
            var name = _purchase.Words.GetOrAddComponent<Localize>();
            if (!hasPremium && model.GetTimeLeft() == null) KalnLocalization.BattlePass.BattlePass_OfferButton_StartPass(name);
            else KalnLocalization.BattlePass.BattlePass_OfferButton(name, hasPremium);
            // The price belongs to the first premium step; for the extra premium the button is
            // shown without one.
            if (!hasPremium && BattlePassUIHelpers.GetPremiumPrice(model, _player.resourceProgression) is { } price) _purchase.Show(price);
            else _purchase.Show();
        }

        // The bar moves as soon as nothing lies over the page any more.
        if (!_isWaitingForPoints) ShowPoints();
        if (GetScreenDisabledState() == ScreenDisabledState.SeasonEnding) _disabled.SetTimer(_nextPass, _player.TimeSource, HandleOnNextPass);
        if (!hasEnded) ShowTab(model);
    }

    /// <summary>The hero whose shards the premium lane brings; null when it brings none.</summary>
    private static string? GetHeroOf(IBattlePassModel model) => model.GetPremiumTieredProgressRewardModels().Select(tier => tier?.GetPossibleChestOrDroptableReward()).OfType<PossibleDropTableReward>()
        .Select(it => it.PossibleReward.Reward).FirstOrDefault(reward => reward?.IsResourceReward(ResourceCategory.Shards) == true)?.Id;

    protected override void OnRectChanged()
    {
        base.OnRectChanged();
        // The size can change before Build has run, when _bodySize is still null.
        if (_bodySize != null) Fit();
    }

    protected override void HideInternal()
    {
        // Counterpart to the registrations in Show, so that a hidden page is no longer called for
        // purchases and quest progress.
        _player.BattlePassProgression.OnPremiumUnlocked -= HandleOnPremiumUnlocked;
        _player.questProgression.UnregisterQuestProgressListener(this);
        _finishOnline.Hide();
        base.HideInternal();
    }

    /// <summary>
    /// Fills just the chosen tab. HandleOnTabChosen refreshes when the player changes it, so the
    /// other one is filled then.
    /// </summary>
    private void ShowTab(IBattlePassModel model)
    {
        var improvements = _player.ImprovementCalculator;
        _tabs.SceneObject.SetActive(model.HasQuestModule());
        _tabs.Count(MainTabIndex, improvements.GetForBattlePassRewards(model).amount);
        _tabs.Count(QuestTabIndex, improvements.GetForBattlePassQuests(model).amount);
        var showsQuests = _tabs.CurrentTab == QuestTabIndex;
        _rewards.SceneObject.SetActive(!showsQuests);
        _questScroll.SceneObject.SetActive(showsQuests);
        // A single reward needs no button for collecting all; it appears from two on.
        var hasSeveral = model.GetAmountOfClaimableRewards() > 1;
        _claimAll.SceneObject.SetActive(!showsQuests && hasSeveral);
        _toQuests.SceneObject.SetActive(showsQuests && _player.FeatureUnlocker.HasUnlockedQuests());
        _finish.SceneObject.SetActive(!showsQuests && model.IsStarterBattlePass());
        // The button looks off but still reacts, since a tap on it explains what is missing.
        _finish.Style(model.CanFinishBattlePassManually() ? "button.green" : "button.off");
        if (model.IsStarterBattlePass()) _finishOnline.Show(isOnlineOnly: true);
        _canFinish.Show(improvements.GetForManuallyFinishingBattlePass());
        // Emptied before the early return below, as the containers of the last filling no longer
        // count on the rewards tab.
        _shownQuests.Clear();
        if (!showsQuests)
        {
            _rewards.Show(model, Menus.Refresh);
            return;
        }
        // Every time unit gets a container, even without quests, since an empty one can tell when
        // new quests come.
        foreach (var timeUnit in Enum.GetValues<QuestTimeUnit>())
        {
            var groups = model.GetQuestGroups(timeUnit);
            var container = _quests.Add();
            // A quest is listed when its group belongs to this time unit and the model wants it
            // shown; quests without a group drop out.
            container.Show(new(
                timeUnit, model.GetQuestModels().FindAll(quest => quest.GetGroup() is { } group && groups.Contains(group) && model.ShouldShowInQuestList(quest)),
                model.GetNextQuestsSpawnTimeByTimeUnit(timeUnit), model.GetCurrentQuestsEndTimeByTimeUnit(timeUnit), model.GetTimeUnitAmount(timeUnit), Menus.Refresh));
            _shownQuests.Add(container);
        }
    }

    /// <summary>Scrolls to the first reward that can be collected, otherwise to the player's tier.</summary>
    private void ScrollToWhatMatters()
    {
        if (_model is not { } model || IsInDisabledState()) return;
        if (_tabs.CurrentTab == MainTabIndex)
        {
            _rewards.ScrollToFirstUnclaimedReward(model);
            return;
        }
        var quests = model.GetQuestModels();
        // Order of preference: the quest the page was opened for, then the first claimable one
        // that is not locked, then the last claimable one, which at this point can only be a
        // locked one.
        var wanted = _place?.Quest ?? quests.Find(quest => quest.IsClaimable() && !quest.IsLocked()) ?? quests.FindLast(quest => quest.IsClaimable());
        // Exists does the scrolling itself: it tries the groups one by one and stops at the one
        // that has the quest. If none has it, the list goes to a fixed position.
        if (wanted == null || !_shownQuests.Exists(it => it.TryScrollToQuest(wanted, _questScroll))) _questScroll.NormalizedPosition = Vector2.One;
    }

    private void HandleOnTabChosen()
    {
        if (_isOpening || IsHidden()) return;
        Refresh();
        ScrollToWhatMatters();
    }

    /// <summary>Buying the premium lane may make many earlier rewards ready to collect.</summary>
    private void HandleOnPremiumUnlocked()
    {
        if (IsHidden()) return;
        Refresh();
        if (_tabs.CurrentTab == MainTabIndex) ScrollToWhatMatters();
    }

    private void HandleOnSeasonEnded()
    {
        // The state is changed before the refresh, because Fill decides by it what to show.
        EndSeason(_model!);
        Refresh();
    }

    private void EndSeason(IBattlePassModel model)
    {
        _nextPass = GetNextPass(model);
        SetScreenDisabledState(ScreenDisabledState.SeasonEnding);
    }

    /// <summary>When the next pass begins. Without a next pass, when this one has disappeared.</summary>
    private DateTime GetNextPass(IBattlePassModel model)
    {
        var (now, events) = (_player.TimeSource.GetServerTimeUtcAsDateTime(), _player.LiveEventsProgression);
        // Candidates are the starts of other passes that have not ended and the moment at which
        // this pass disappears. Min passes over null values and gives null when nothing else is
        // left.
        var next = events.GetAllLiveEventsWithModuleOfType<BattlePassEventModuleData>().Where(it => it.liveEventId != model.GetLiveEventId() && !it.activeTimeSlot.HasEnded(now))
            .Select(it => it.activeTimeSlot.start).Append(events.GetLiveEvent(model.GetLiveEventId())?.visibleUntil).Min();
        // If another pass starts at 12:00 and this one disappears at 11:00, the result is
        // 11:00:15. A moment already past, or none, counts from now, so the wait is at least 15
        // seconds.
        return (next > now ? next.Value : now) + _timeToNextPass;
    }

    private void HandleOnNextPass()
    {
        // Show looks up the model again and so finds the next pass, or goes to the home page when
        // none is active or visible.
        if (!IsHidden()) Show();
    }

    private void HandleOnPurchasePremiumPressed()
    {
        // A null time left passes this check, so a pass without a time limit can be bought.
        if (_model is not { } model || model.GetTimeLeft() <= TimeSpan.Zero) FlyoutManager.ShowGenericMessage("UI/BattlePass_NotRunning_PurchaseButtonFlyout", _purchase.SceneObject);
        else
        {
            // Owning the extra premium leaves place null and goods empty, so with the first
            // premium also owned no branch below applies.
            var place = model.HasUnlockedExtraPremium() ? null : model.GetBattlePassShopDisplayLocation();
            var goods = place == null ? [] : _player.productsProgression.GetVisibleProductsInDisplayLocation(place);
            // With more than one pass to buy, the player chooses in the shop.
            if (goods.Count < 2 && !model.HasUnlockedPremium() && model.GetPremiumProduct() is { } premium) ViewCommandExecutor.ShowBattlePassPremiumPopup(premium, Menus.Refresh);
            // A single pass is offered directly, without the shop.
            else if (goods is [var only]) ViewCommandExecutor.BuyShopProductIfPossible(only, new(place!, ViewLoggerReporter.Instance), flyoutPosition: _purchase.Transform);
            else if (place != null) ViewCommandExecutor.ShowShopPopup(place, null);
        }
    }

    private void HandleOnFinishStarterBattlePassClicked()
    {
        // Checked again at the tap, because the button can be pressed while it looks off.
        if (_model?.CanFinishBattlePassManually() == true)
        {
            Finish();
            return;
        }
        FlyoutManager.ShowGenericMessage(KalnLocalization.BattlePass.BattlePassStarter_Button_Flyout_ClaimAllRewards, _finish.SceneObject);
        if (_model != null && _player.FeatureUnlocker.IsCheatModeEnabled()) FlyoutManager.ShowCheatOverrideMessage(Finish);
    }

    private void Finish()
    {
        // Without premium the player first sees which rewards would be lost, and the pass is not
        // finished here.
        if (_model?.HasUnlockedPremium() == false) ViewCommandExecutor.ShowBattlePassLastChancePopup();
        else
        {
            // Busy until the callback comes, which also clears it when the player has left the
            // page.
            _finishOnline.SetBusy(true);
            ViewCommandExecutor.FinishBattlePass(() =>
            {
                _finishOnline.SetBusy(false);
                // If the player has gone to another page meanwhile, it stays open.
                if (this != null && !this.IsHidden()) ViewCommandExecutor.ToBattlePass(true);
            });
        }
    }

    /// <summary>In a narrow window the stage takes a fixed share of the page.</summary>
    private void Fit()
    {
        // In a wide window the contents have no preferred height and take the free space; in a
        // narrow one they get their fixed share and do not grow.
        var isWide = PageLayout.IsWide;
        (_bodySize.PreferredHeight, _bodySize.FlexibleHeight) = (isWide ? null : RectTransform.Rect.Height * BodyShare, isWide ? 1 : 0);
        // In a narrow window the hero stands beside the texts.
        if (isWide) _stage.LookAboveWords();
        else _stage.Look(new(-1.5f, 3.6f, -18.2f), new(-1.5f, 2.1f, 0), 14.5f, 1.8f);
        _stage.Fit();
    }
}

/// <summary>Stands in place of the tiers between two seasons.</summary>
public sealed class BattlePassScreen_DisabledStateContainer : ScreenWithDisabledStateComponent
{
    private Countdown _timer = null!;

    public static BattlePassScreen_DisabledStateContainer Create(EngineObject parent)
    {
        var stack = Stack(parent, 14);
        stack.ChildAlignment = Align.MiddleCenter;
        var it = stack.SceneObject.Add<BattlePassScreen_DisabledStateContainer>();
        Text(KalnLocalization.BattlePass.BattlePass_ScreenDisabled_Title, "title.center", stack);
        Text(KalnLocalization.BattlePass.BattlePass_ScreenDisabled_Description, "body.center", stack).In("muted+20").Wrap = true;
        it._timer = Countdown.On(Text("", "body.center", stack).In("gold"));
        // Brings the visibility in line with the initial state at once, instead of waiting for the
        // first change.
        it.UpdateElementsForScreenDisabledState();
        return it;
    }

    /// <summary>
    /// Uses just the first part of the remaining time and drops the second. onOver runs when the
    /// moment is reached.
    /// </summary>
    public void SetTimer(DateTime nextPass, KalnCore.ITimeSource time, Action onOver) =>
        _timer.Show(nextPass, time, (label, first, _) => KalnLocalization.BattlePass.BattlePass_SeasonEnding_RefreshTime(label, first), onOver);

    public void StopTimer() => _timer.Hide();

    protected override void UpdateElementsForScreenDisabledState()
    {
        // Panel and page contents exclude each other: BattlePassScreen switches _main by the
        // opposite of this condition.
        SceneObject.SetActive(IsInDisabledState());
        // The timer is only needed while the season is ending.
        if (GetScreenDisabledState() != ScreenDisabledState.SeasonEnding) StopTimer();
    }
}
