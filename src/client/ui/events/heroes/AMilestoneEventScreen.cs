using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The player's progress on an event's track of rewards.</summary>
/// <param name="Lower">The points at which the previous reward was reached.</param>
/// <param name="Next">The next reward; null when all are won.</param>
/// <param name="NextChest">The next chest, for steps that bring one instead of a known reward.</param>
/// <param name="Most">The greatest number of points that can be won; 0 when it is not known.</param>
public readonly record struct EventPoints(int Now, int Lower, int Upper, Reward? Next, bool CanClaim, ChestId? NextChest = null, int Most = 0)
{
    /// <summary>Whether all rewards are won, and further points unlock nothing.</summary>
    public bool IsAllWon => Next == null && NextChest == null;

    /// <param name="track">The rewards of the track.</param>
    public static EventPoints On(int now, int lower, int upper, List<SummoningPortalRewardInspectionWidget.ViewData>? track, bool canClaim, int most) =>
        track?.Find(it => !it.Collected) is var next ? new(now, lower, upper, next?.Reward, canClaim, next?.Chest, most) : default;
}

/// <summary>The hero of an event, and the way to the next step.</summary>
/// <param name="Next">The hero after the next step; null at the last one.</param>
/// <param name="Needed">How many of the event's shards the next step needs; null when it needs others or none.</param>
public sealed record EventHero(UnlockableHeroDto Config, IUnitModel Unit, IUnitModel? Next, int? Needed, int Shards);

/// <summary>The chest that is sold for the event's currency.</summary>
/// <param name="Place">The place of the chest, for tracking.</param>
public sealed record EventChest(ChestShopProduct Product, IPurchaseMetaData Purchase, string Place);

/// <summary>
/// Base class for pages of events whose points unlock rewards one after the other. New points are animated, then the unlocked rewards are claimed. The event's currency buys a chest.
/// </summary>
public abstract class AMilestoneEventScreen : AHeroEventScreen, IQuestHost
{
    protected const int ProgressTabIndex = 0;
    protected const float StartSequenceDelayInSeconds = 0.5f;
    private const float RewardWidth = 190, RewardHeight = 236, PortraitSize = 72, ShardSize = 44, CardWidth = 190, InChestSize = 84, ScoreHeight = 128, TabsHeight = 104;

    private const int MostInChest = 4;
    private const double LongestFlight = 4;

    private TextLabel _nextStep = null!, _grace = null!, _scoreTitle = null!, _scoreText = null!, _most = null!, _from = null!, _to = null!, _chestName = null!, _total = null!, _totalMost = null!;
    private RectProgressBar _shards = null!, _score = null!;
    private SceneObject _scoreRow = null!, _progress = null!, _questSection = null!, _chestRow = null!, _raritySection = null!;
    private WidgetList<RewardWidget> _nextReward = null!, _inChest = null!;
    private WidgetList<SummoningPortalRewardInspectionWidget> _rewards = null!;
    private Image _chestPicture = null!, _portrait = null!, _factionSign = null!;
    private Image _allWon = null!;
    private TextLabel _faction = null!, _rarity = null!;
    private Fact _bonus = null!;
    private CostButton _openChest = null!;
    private ImprovementWidget _chestDot = null!;
    private SimpleQuestListContainer _quests = null!;
    private WidgetList<WrappedHeroWidget> _rarities = null!;
    private StandaloneShopContainer _offers = null!;
    private SeasonBanner _shopBanner = null!;
    private LeaderboardPositionWidget? _position;
    private SceneObject _place = null!;
    private EventChest? _chest;
    private bool _isDue, _isMoving, _isOver;

    /// <summary>The last shown progress of the event that the page displays. A bar may still be moving when that event is over.</summary>
    private LiveEventProgressCache _shown = null!;

    /// <summary>Until when the bar waits for points that are flying to it. The bar moves when the first point arrives, or at this time if none does.</summary>
    private double _heldUntil;

    /// <summary>The reward that the page has last tried to claim. If that fails, it is not tried again until the next visit.</summary>
    private (int Step, int Tier) _tried;

    private bool _isAwaiting;

    /// <summary>Whether a reward is being claimed. Flying coins don't cover the page, so that the next reward has to wait for them.</summary>
    private bool _isClaiming;

    /// <summary>Whether the player has asked for a reward in a view that does not claim rewards by itself.</summary>
    private bool _isAsked;

    private readonly IntervalScheduler _everySecond = new(1);

    /// <summary>The bonus for the event's currency that the page shows. It may begin while the page is open.</summary>
    private int _coinBonus;

    protected UI_Tabs Tabs { get; private set; } = null!;
    protected LiveEventLeaderboardScreen? Leaderboard { get; private set; }
    protected bool IsOpening { get; private set; }

    /// <summary>The tab with which the page opens.</summary>
    protected int FirstTab { get; set; }

    /// <summary>The visible event of this kind; null when there is none.</summary>
    protected abstract LiveEventProgressionData? LiveEvent { get; }

    /// <summary>The names of the tabs. The last one is the ranking, if there is one.</summary>
    protected abstract string[] TabNames { get; }
    protected abstract string Offers { get; }

    /// <summary>The season whose banner hangs over the offers; null when the event belongs to none.</summary>
    protected virtual Art.SeasonLook? Season => null;
    protected abstract string QuestsTitle { get; }

    /// <summary>The height of what derived pages put between the tabs and the list.</summary>
    protected virtual float LaneHeight => 0;
    protected virtual (IExplicitLeaderboardProgression Places, LiveEventLeaderboardScreen.Words Words)? Ranking => null;

    /// <summary>Whether the present event has a ranking.</summary>
    protected virtual bool HasRanking => true;

    protected virtual ResourceType Shard => ResourceType.hreShards;

    /// <summary>The currency that places in the ranking bring every day.</summary>
    protected virtual ResourceType Coin => ResourceType.hreCurrency;

    /// <summary>Whether the open view claims rewards by itself.</summary>
    protected virtual bool HandsOver => Tabs.CurrentTab == ProgressTabIndex;

    /// <summary>The seconds before the bar of points moves.</summary>
    protected virtual float ScoreDelay => 0;

    /// <summary>The seconds before the bar of shards moves.</summary>
    protected virtual float ShardDelay => 0;

    /// <summary>The progress that the player saw last.</summary>
    protected abstract LiveEventProgressCache GetShown(LiveEventId liveEvent);
    protected abstract EventPoints GetPoints();

    /// <summary>The icon of the event's points.</summary>
    /// <returns>Null for the usual icon.</returns>
    protected virtual Sprite? GetEventPointSprite() => null;

    protected abstract EventHero? GetHero();
    protected abstract EventChest? GetChest();

    /// <summary>How much more of the currency each reward brings, even when there is no chest left to buy; 0 without a bonus.</summary>
    protected abstract int GetCoinBonus();
    protected abstract List<IQuestModel> GetQuests();
    protected abstract List<PossibleReward> GetMilestones();
    protected abstract void ClaimReward(Transform from, Action onFinished);

    /// <summary>Shows the hero and the title of the page.</summary>
    protected abstract void ShowName(LiveEventProgressionData liveEvent);
    protected abstract void SayGrace(TextLabel text);

    protected virtual void NamePoints(Localize text) => KalnLocalization.LegendaryEvent.CurrentScoreHeader(text);

    /// <summary>Explains where points come from.</summary>
    protected virtual void AboutPoints(Localize text) => KalnLocalization.HeroReleaseScreenLoca.ScorePointProgressBar_Tooltip(text);

    /// <param name="amount">How much more of the currency each reward brings.</param>
    protected virtual void AboutBonus(Localize text, int amount) => KalnLocalization.HeroReleaseScreenLoca.EventCurrencyBonus_Tooltip(text, amount);

    protected virtual void BuildLane() { }

    /// <summary>Adds parts at the top of the first view.</summary>
    protected virtual void BuildProgress(VerticalLayout place) { }

    /// <summary>Builds the views between the first one and the ranking.</summary>
    protected virtual void BuildViews() { }
    protected abstract void FillViews(LiveEventProgressionData liveEvent, bool isActive);

    protected virtual bool HasFinishedQuest => ALiveEventGameModeButton.HasFinished(GetQuests());
    private bool CanOpenChest => GetChest() is { Product: var chest } && Player.productsProgression.CanPurchaseProduct(chest.productId);
    protected sealed override bool HasRewardsLeft => CanOpenChest || GetPoints().CanClaim || HasFinishedQuest || IsPlaceOwed;

    private bool IsPlaceOwed
    {
        get
        {
            var owed = OwedRewards;
            var isOwed = owed.Count > 0;
            owed.ReturnToPool();
            return isOwed;
        }
    }

    /// <summary>The unclaimed rewards for places in the ranking. The caller returns the list to its pool.</summary>
    protected virtual List<LeaderboardRewardScheduleData> OwedRewards => [];
    protected virtual void ShowOwedRewards(LiveEventProgressionData liveEvent, string leaderboardId, List<LeaderboardRewardScheduleData> rewards, Action onFinished) { }

    private int RankingTabIndex => Leaderboard == null ? -1 : TabNames.Length - 1;

    protected sealed override float HeightAboveList => TabsHeight + (_scoreRow.ActiveSelf ? ScoreHeight : 0) + LaneHeight;

    public override void Show()
    {
        if (LiveEvent is not { } liveEvent)
        {
            ViewCommandExecutor.ToBattleTab(true);
            return;
        }
        // The event has to be started for the player before its quests appear.
        if (!liveEvent.started && liveEvent.GetState(Player.TimeSource) == LiveEventState.Active) Player.LiveEventsProgression.MarkLiveEventAsSeen(liveEvent.liveEventId);
        (_tried, _isAsked, _isClaiming, IsOpening) = ((-1, -1), false, false, true);
        Tabs.SetActiveTab(FirstTab);
        FirstTab = ProgressTabIndex;
        base.Show();
        IsOpening = false;
        if (HasRanking)
        {
            Leaderboard?.LoadLeaderboard(HandleOnRankingLoaded);
            _position?.Show(LeaderboardPositionWidget.UpdateMode.KeepOldValueUntilNewFetched);
        }
        var rewards = OwedRewards;
        Await(rewards.Count > 0 && liveEvent.GetLeaderboardId() != null);
        if (_isAwaiting) ShowOwedRewards(liveEvent, liveEvent.GetLeaderboardId()!, rewards, () =>
        {
            Await(false);
            Menus.Refresh();
        });
        rewards.ReturnToPool();
    }

    /// <summary>Hides the page while rewards of the ranking are shown.</summary>
    private void Await(bool isOn)
    {
        _isAwaiting = isOn;
        Body.SceneObject.SetActive(!isOn);
        Words.SceneObject.SetActive(!isOn);
    }

    protected override void HideInternal()
    {
        base.HideInternal();
        Leaderboard?.CancelLeaderboardLoading();
        _position?.Unload();
    }

    // Quests of the event

    public void HandleOnQuestClaimed() => Menus.Refresh();

    public void HandleOnQuestRewardsFinishedHiding(int questXp, int battlePassXp)
    {
        if (IsHidden() || LiveEvent == null) return;
        Menus.Refresh();
        ScrollToNextQuest();
        LetQuestPointsFly();
    }

    protected virtual void LetQuestPointsFly() => LetPointsFly(Scrolling.Transform);

    public virtual void HandleOnLockedPremiumQuestPressed() { }

    // Building the page

    protected override void BuildWords()
    {
        var faction = Row(Words, 10);
        (faction.ChildAlignment, faction.Transform.SiblingIndex) = (Align.MiddleLeft, Name.Transform.SiblingIndex + 1);
        (_factionSign, _faction) = (Sign("flag", "white", faction, 40), Text("", "body", faction).Rim());
        faction.ExplainPeople(() => FactionId!);
        _rarity = Text("", "body", faction).Rim();
        _place = Row(Words, 10).SceneObject;
        if (Ranking is var (places, words)) _position = LeaderboardPositionWidget.Create(_place, places, Coin, points: words.Points);
        _nextStep = Text("", "body", Words).Rim().In("gold+30");
        var shards = Row(Words, 12);
        _portrait = Sign("person", "white", shards, PortraitSize).Tap(() =>
        {
            if (GetHero() is { } hero) ViewCommandExecutor.ToHeroCollectionTab(hero.Unit.Id);
        });
        var sign = Sign(RewardWidget.SignOf(Shard), shards, ShardSize);
        _shards = Progress(shards, "bar.fill", 44).Size(WordsWidth - PortraitSize - ShardSize - 24, 44);
        foreach (var part in (ReadOnlySpan<Component>)[sign, _shards])
            part.Tell(() => TooltipManager?.ShowDescription(_shards.SceneObject, ArrowPosition.Down, KalnLocalization.HeroReleaseScreenLoca.ShardProgressBar_Tooltip));
    }

    protected sealed override void BuildAboveList()
    {
        // The tabs stand above everything that changes with them, so that they don't move under the finger.
        Tabs = UI_Tabs.Create(Body, HandleOnTabChosen, TabNames);
        var row = Row(Body, 18, "line");
        row.Padding = new(24, 18, 10, 10);
        _scoreRow = row.SceneObject;
        var words = Stack(row, 8).Grow();
        var head = Row(words);
        _scoreTitle = Text("", "body", head).Grow();
        _scoreText = Text("", "number", head).In("gold");
        _most = Text("", "caption", head).NameAtRest("UI/LiveEvent_MostPoints", "UI/LiveEvent_MostPoints_Text");
        _score = Progress(words, "bar.fill.gold", 34);
        _from = Text("", "caption", _score, Align.MiddleLeft, 12, 0, 160, 34, Align.MiddleLeft).In("text").Rim();
        _to = Text("", "caption", _score, Align.MiddleRight, -12, 0, 160, 34, Align.MiddleRight).In("text").Rim();
        _nextReward = new(this, row, 96, 96);
        _allWon = Sign("check", "green", row, 64).NameAtRest("UI/LegendaryEvent_AllRewards");
        row.Tap(HandleOnScoreTapped).TellAtRest(() => TooltipManager?.ShowDescription(_scoreRow, ArrowPosition.Up, AboutPoints));
        BuildLane();
    }

    protected sealed override void BuildList()
    {
        _grace = Text("", "body.center", List).In("gold+30");
        _grace.Wrap = true;
        var progress = Stack(List, 24);
        _progress = progress.SceneObject;
        var total = Row(progress, 12);
        total.ChildAlignment = Align.MiddleCenter;
        Text(NamePoints, "body", total);
        (_total, _totalMost) = (Text("", "number", total).In("gold"), Text("", "caption", total).NameAtRest("UI/LiveEvent_MostPoints", "UI/LiveEvent_MostPoints_Text"));
        BuildProgress(progress);
        BuildChest(progress);
        var quests = Section(QuestsTitle, progress);
        (_questSection, _quests) = (quests.SceneObject, SimpleQuestListContainer.Create(this, quests, ViewCommandExecutor));
        _rewards = new(this, Grid(Section("UI/LiveEvent_Rewards", progress), RewardWidth, 14), RewardWidth, RewardHeight);
        var rarities = Section("UI/LiveEvent_Rarities", progress);
        _raritySection = rarities.SceneObject;
        rarities.Explain("UI/LiveEvent_Rarities", AboutRarities);
        _rarities = new(this, Row(rarities, 14), CardWidth, CardWidth * WrappedHeroWidget.Shape);
        _shopBanner = SeasonBanner.Create(progress);
        _offers = new(this, progress, Menus);
        BuildViews();
        if (Ranking is var (places, words2)) Leaderboard = LiveEventLeaderboardScreen.Create(List, this, Menus, places, words2);
    }

    protected virtual string AboutRarities => "UI/HeroReleaseScreen_MultiRarity_InfoTooltip";

    private void BuildChest(VerticalLayout progress)
    {
        var chest = Row(progress, 20, "line");
        _chestRow = chest.SceneObject;
        _chestPicture = Sign("gift", "white", chest, 112).Tap(() =>
        {
            if (_chest != null && Player.productsProgression.GetChestIdForProduct(_chest.Product.productId) is { } id) ViewCommandExecutor.ShowGenericChestContentPopup(id);
        });
        var about = Stack(chest, 6).Grow();
        _chestName = Text("", "heading", about);
        _inChest = new(this, Row(about, 10), InChestSize, InChestSize);
        _openChest = CostButton.Create("UI/LegendaryEvent_Chest_Open", "button", chest, OpenChest, width: 270, height: 120);
        _chestDot = ImprovementWidget.SetUp(_openChest, () => ImprovementState.Green(CanOpenChest), showNumber: false);
        _bonus = Fact.Create("gift", "green", progress, anchor => TooltipManager?.ShowDescription(anchor, ArrowPosition.Down, text => AboutBonus(text, GetCoinBonus())));
    }

    // Filling the page

    protected sealed override void Fill()
    {
        _isOver = LiveEvent == null;
        if (LiveEvent is not { } liveEvent) return;
        (_shown, _coinBonus) = (GetShown(liveEvent.liveEventId), GetCoinBonus());
        // A bar that was moving starts again from its present value.
        (_isMoving, _isDue) = (false, true);
        var isActive = liveEvent.GetState(Player.TimeSource) == LiveEventState.Active;
        ShowName(liveEvent);
        // After the event only the time for collecting rewards is shown, whose text needs the whole row.
        foreach (RectTransform fact in Facts.RectTransform)
            if (fact.SiblingIndex > 0) fact.SceneObject.SetActive(isActive);
        _place.SetActive(isActive && HasRanking && _position != null);
        ShowFaction();
        ShowHeroShardProgressBar();
        ShowScorePointProgressBar(isActive);
        _grace.SceneObject.SetActive(!isActive && Tabs.CurrentTab != RankingTabIndex);
        SayGrace(_grace);
        _progress.SetActive(Tabs.CurrentTab == ProgressTabIndex);
        Leaderboard?.SceneObject.SetActive(Tabs.CurrentTab == RankingTabIndex);
        FillViews(liveEvent, isActive);
        if (Tabs.CurrentTab == RankingTabIndex) Leaderboard!.Fill();
        if (Tabs.CurrentTab == ProgressTabIndex) ShowProgress(isActive);
    }

    /// <summary>Whether a reward waits until the player asks for it or opens the view that claims it.</summary>
    private bool IsRewardWaiting => !HandsOver && !_isAsked && GetPoints().CanClaim;

    private void HandleOnScoreTapped()
    {
        if (IsRewardWaiting)
        {
            (_isAsked, _tried.Tier) = (true, -1);
            Refresh();
        }
        else ViewCommandExecutor.ShowMilestoneRewardsPopup(GetMilestones(), GetPoints().Now, GetEventPointSprite, AboutPoints);
    }

    private void HandleOnTabChosen(int tab)
    {
        // While the page is opening it is filled anyway.
        if (IsOpening) return;
        _isAsked = false;
        // Other players go on fighting while the page is open, so that the ranking is loaded again.
        if (tab == RankingTabIndex)
        {
            _position?.Clear();
            Leaderboard!.LoadLeaderboard(HandleOnRankingLoaded);
        }
        Refresh();
        OnTabOpened();
        if (tab == RankingTabIndex) Leaderboard!.NavigateToPosition();
    }

    /// <summary>The place above the tabs is taken from the loaded list, so that both are the same.</summary>
    private void HandleOnRankingLoaded()
    {
        if (Leaderboard!.Loaded is { } places) _position?.ShowLoaded(places);
        Refresh();
    }

    protected virtual void OnTabOpened() => Scrolling.ScrollToTop();

    /// <summary>Called after a quest's reward was collected, as the next quest may be out of sight.</summary>
    protected virtual void ScrollToNextQuest() { }

    private void ShowProgress(bool isActive)
    {
        var points = GetPoints();
        // After the event there is no progress bar, so that the total is shown.
        _total.Transform.Parent!.SceneObject.SetActive(!isActive && points.Upper > 0);
        _total.Text = Numbers.Write(points.Now);
        _totalMost.SceneObject.SetActive(points.Most > 0);
        _totalMost.Say(KalnLocalization.LegendaryEvent.GetMaximumScore, points.Most);
        var (won, isNext) = (points.Lower, true);
        foreach (var milestone in GetMilestones())
        {
            if (milestone is not { Reward: { } reward, Cost: { } cost }) continue;
            var isWon = cost.Amount <= won;
            _rewards.Add().Show(new(reward, cost.Amount, isActive && !isWon && isNext, false, isWon, "star", IsTotal: true));
            isNext &= isWon;
        }
        ShowChest();
        var quests = GetQuests();
        Menus.Player.questProgression.SortQuests(quests);
        _questSection.SetActive(quests.Count > 0);
        _quests.ShowQuests(quests, Refresh);
        ShowRarities();
        _offers.Show(Offers);
        _shopBanner.Show(_offers.HasContent ? Season : null);
        if (IsOpening) Scrolling.NormalizedPosition = Vector2.One;
    }

    private void ShowChest()
    {
        var bonus = GetCoinBonus();
        _bonus.SceneObject.SetActive(bonus > 0);
        _bonus.Say(false, "UI/LiveEvent_CoinBonus", ("AMOUNT", bonus));
        _chest = GetChest();
        _chestRow.SetActive(_chest != null);
        if (_chest == null) return;
        _chestPicture.Sprite = _chest.Product.Look(Player).Picture;
        if (Player.productsProgression.GetChestIdForProduct(_chest.Product.productId) is { } id)
        {
            _chestName.Say(Player.productsProgression.GetChestNameLocalizationTerm(id));
            foreach (var possible in Player.productsProgression.GetPossibleChestRewards(id).Where(it => it.Reward != null).Take(MostInChest)) _inChest.Add().Show(possible.Reward!, default);
        }
        var (coin, price) = (_chest.Product.costType, (int)_chest.Product.costAmount);
        var isThere = Player.resourceProgression.HasResourceAmount(coin, price);
        _openChest.Look(isThere ? "button.green" : "button");
        _openChest.Show(Cost.Of(coin, price, () => isThere));
        _chestDot.UpdateState();
    }

    private void OpenChest()
    {
        if (GetChest() is { } chest) ViewCommandExecutor.BuyShopProductIfPossible(chest.Product, new(chest.Place, ViewLoggerReporter.Instance), chest.Purchase, flyoutPosition: _chestPicture.Transform);
    }

    /// <summary>Shows the hero's rarities from the highest one down to the next one.</summary>
    private void ShowRarities()
    {
        var hero = GetHero();
        _raritySection.SetActive(hero != null);
        if (hero == null) return;
        var shown = hero.Next ?? hero.Unit;
        for (var rarity = hero.Config.maxRarity; rarity >= (shown.GetRarity() ?? hero.Config.baseRarity); rarity--)
            _rarities.Add().Load(new() { unitModel = new UnitModelWithOverride(shown, rarity, UnitLockedType.Unlocked), onHeroTapped = HandleOnUnitWidgetTapped });
    }

    private void HandleOnUnitWidgetTapped(HeroWidgetData card, IUnitModel unit) => TooltipManager?.ShowTitleDescriptionText(
        card.Widget!.TooltipAnchor, ArrowPosition.Down, (title, description, info) => KalnLocalization.Tooltips.HeroReward(title, description, info, unit.Id, unit.GetRarity()));

    /// <summary>The faction of the event's hero.</summary>
    protected virtual string? FactionId => GetHero() is { } hero ? Player.UnitProgression.GetPropertiesForUnit(hero.Unit.Id)?.FactionId : null;

    private void ShowFaction()
    {
        var faction = FactionId;
        _faction.Transform.Parent!.SceneObject.SetActive(faction != null);
        if (faction == null) return;
        _factionSign.Sprite = KalnVisuals.FactionSprite(faction);
        _faction.Say(KalnLocalization.Units.FactionNameTerm(faction));
        var rarity = GetHero() is { } hero ? (hero.Next ?? hero.Unit).GetRarity() : null;
        _rarity.SceneObject.SetActive(rarity != null);
        if (rarity is { } next) _rarity.Say(KalnLocalization.Units.ColouredRarityNameTerm(next));
    }

    private void ShowHeroShardProgressBar()
    {
        var hero = GetHero();
        _shards.Transform.Parent!.SceneObject.SetActive(hero != null);
        _nextStep.SceneObject.SetActive(hero is { Next: not null, Needed: not null });
        if (hero is not { Unit: { } unit }) return;
        _portrait.Sprite = KalnVisuals.UnitRoundPortraitSprite(unit.Id);
        // After the last step no shards are needed, and the remaining ones are shown without an animation.
        var shown = hero.Needed == null ? hero.Shards : _shown.GetPreviousShardAmount(hero.Shards);
        _shards.Init(hero.Needed ?? 1);
        _shards.ImmediatelySetValue(hero.Needed == null ? 1 : shown);
        WriteShards(shown, hero.Needed);
        if (hero is not { Next: { } next, Needed: not null }) return;
        if (unit.IsLocked()) _nextStep.Say(KalnLocalization.HeroReleaseScreenLoca.ShardProgressBar_Subtitle_Unlock, next.GetRarity() ?? default);
        else if (next.GetRarity() > unit.GetRarity()) _nextStep.Say(KalnLocalization.HeroReleaseScreenLoca.ShardProgressBar_Subtitle_Ascend, next.GetRarity() ?? default);
        else _nextStep.Say(KalnLocalization.HeroReleaseScreenLoca.ShardProgressBar_Subtitle_Promote);
    }

    private void WriteShards(int shards, int? needed) => _shards.Text.Say(KalnLocalization.HeroReleaseScreenLoca.ShardProgressBar_Text, shards, needed);

    private void ShowScorePointProgressBar(bool isActive)
    {
        // The ranking needs the room of the progress bar.
        _scoreRow.SetActive(isActive && Tabs.CurrentTab != RankingTabIndex);
        var points = GetPoints();
        var shown = _shown.GetPreviousScorePointAmount(points.Now);
        var isWaiting = IsRewardWaiting;
        (isWaiting ? _scoreTitle.Say("UI/LegendaryEvent_RewardWaits") : _scoreTitle.Say(NamePoints)).In(isWaiting ? "green+25" : "text");
        _allWon.SceneObject.SetActive(points.IsAllWon);
        if (!points.IsAllWon)
        {
            var reward = _nextReward.Add();
            if (points.Next != null) reward.Show(points.Next, default);
            else reward.Show(points.NextChest!.Value, default);
            if (isWaiting) reward.OnTap = HandleOnScoreTapped;
        }
        _most.SceneObject.SetActive(points.Most > 0);
        _most.Say(KalnLocalization.LegendaryEvent.GetMaximumScore, points.Most);
        _score.Init(Math.Max(1, points.Upper - points.Lower), hideText: true);
        _score.ImmediatelySetValue(shown - points.Lower);
        // The bar begins at the previous reward instead of at 0.
        (_from.Text, _to.Text) = points.Lower > 0 && points.Lower < points.Upper ? (Numbers.Write(points.Lower), Numbers.Write(points.Upper)) : ("", "");
        WriteScore(shown, points);
    }

    /// <summary>Writes the points on the bar. Points beyond the last reward are shown as a single number.</summary>
    private void WriteScore(int shown, EventPoints points)
    {
        if (points.IsAllWon && shown > points.Upper) _scoreText.Say(text => KalnLocalization.LegendaryEvent.Tooltip_ScorePoints(text, shown, addition: false));
        else _scoreText.Say(KalnLocalization.HeroReleaseScreenLoca.ScorePointProgressBar_Text, (long)Math.Min(shown, points.Upper), (long)points.Upper);
    }

    /// <summary>Lets the points fly that the bar has not shown yet.</summary>
    protected void LetPointsFly(Transform from)
    {
        var points = GetPoints().Now;
        var gained = points - _shown.GetPreviousScorePointAmount(points);
        LetPointsFly(gained, from.Position);
    }

    protected void LetPointsFly(int gained, Vector3 from, Action? onFinished = null, int most = FlyingPoints.FewPoints)
    {
        if (gained > 0 && _scoreRow.ActiveSelf)
        {
            AwaitPoints();
            this.LetPointsFly(gained, from, _score.Transform, onFinished, most, onFirst: () => _heldUntil = 0, picture: GetEventPointSprite());
            return;
        }
        _heldUntil = 0;
        onFinished?.Invoke();
    }

    /// <summary>Lets the bar wait for points that are flying to it.</summary>
    protected void AwaitPoints() => _heldUntil = Clock.RealNow + LongestFlight;

    // Claiming the rewards: first the hero, then one reward after the other

    protected override void OnFrame()
    {
        if (_isOver)
        {
            _isOver = false;
            ViewCommandExecutor.ToBattleTab(true);
            return;
        }
        if (_everySecond.IsScheduled() && LiveEvent != null && GetCoinBonus() != _coinBonus) Refresh();
        if (!_isDue || _isMoving || _isAwaiting || _isClaiming || LiveEvent == null || !IsOnTop || Clock.RealNow < _heldUntil) return;
        _isDue = false;
        if (Tabs.CurrentTab != ProgressTabIndex && !_isAsked || !AnimateShardProgress()) AnimateScorePointProgress();
    }

    /// <returns>Whether a bar moves or a screen opens.</returns>
    private bool AnimateShardProgress()
    {
        if (GetHero() is not { Needed: > 0 and var most, Unit: { } unit, Shards: var owned }) return false;
        var (shown, target) = (_shown.GetPreviousShardAmount(owned), Math.Min(most, owned));
        if (shown < target)
        {
            Move(_shards, target, shards =>
            {
                _shown.SetPreviousShardAmount(shards);
                WriteShards(shards, most);
            }, ShardDelay);
            return true;
        }
        var step = unit.IsLocked() ? 0 : unit.GetCurrentProgressionLevel() + 1;
        if (owned < most || _tried.Step == step) return false;
        _tried.Step = step;
        if (unit.IsLocked()) ViewCommandExecutor.ShowIfNeededUnlockedUnitScreen(PostEvolveUnit, ResourceCategory.Global, checkForCampaignUnlock: false);
        else ViewCommandExecutor.ShowEvolveUnitScreenIfNecessary(unit, allowUndo: false, PostEvolveUnit);
        return true;
    }

    /// <summary>The bar for the next step begins at 0.</summary>
    private void PostEvolveUnit()
    {
        _shown.SetPreviousShardAmount(0);
        if (!IsHidden()) Menus.Refresh();
    }

    private void AnimateScorePointProgress()
    {
        var points = GetPoints();
        var target = points.IsAllWon ? points.Now : Math.Min(points.Upper, points.Now);
        if (_shown.GetPreviousScorePointAmount(points.Now) < target)
        {
            Move(_score, target - points.Lower, value =>
            {
                _shown.SetPreviousScorePointAmount(points.Lower + value);
                WriteScore(points.Lower + value, points);
            }, ScoreDelay);
            return;
        }
        if (!HandsOver && !_isAsked || !points.CanClaim || _tried.Tier == points.Upper)
        {
            // After a failed claim the player can ask for the reward again.
            var isLeft = _isAsked && points.CanClaim;
            _isAsked = false;
            if (isLeft) Refresh();
            return;
        }
        _tried.Tier = points.Upper;
        _isClaiming = true;
        ClaimReward(_score.Transform, () =>
        {
            _isClaiming = false;
            if (!IsHidden()) Menus.Refresh();
        });
    }

    private void Move(RectProgressBar bar, int target, Action<int> keep, float delay)
    {
        _isMoving = true;
        bar.AnimateToValue(target, () =>
        {
            keep(target);
            (_isMoving, _isDue) = (false, true);
        }, (_, value) => keep((int)value), delay);
    }
}
