using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<LegendaryEventScreen> legendaryEventScreen => field ??= Create<LegendaryEventScreen>();
}

/// <summary>
/// A legend and the three lanes that lead to it. Points of all battles open shards of the hero and coins for its chests. The first view shows what they have brought and hands it
/// over; the others have the battles.
/// </summary>
[Route(ScreenType.LegendaryEvent)]
public sealed class LegendaryEventScreen : AHeroEventScreen, IQuestHost
{
    private const int ProgressTabIndex = 0;
    private const float StartSequenceDelayInSeconds = 0.5f, RewardWidth = 190, RewardHeight = 236, PortraitSize = 72;
    private const string Offers = "legSpecialOfferShop";

    private Fact _run = null!;
    private TextLabel _nextStep = null!, _grace = null!;
    private RectProgressBar _shards = null!, _score = null!;
    private SceneObject _scoreRow = null!;
    private TextLabel _scoreTitle = null!, _scoreText = null!;
    private DailyProgressWidget _days = null!;
    private WidgetList<RewardWidget> _nextReward = null!;
    private TabRow _tabs = null!;
    private HorizontalLayout _lane = null!;
    private StaminaTokensWidget _tokens = null!;
    private Fact _heroes = null!;
    private Button _freeToken = null!, _toBattle = null!;
    private SceneObject _progress = null!, _battleList = null!, _questSection = null!;
    private WidgetList<SummoningPortalRewardInspectionWidget> _rewards = null!;
    private SceneObject _chestRow = null!;
    private Image _chestPicture = null!, _portrait = null!;
    private CostButton _openChest = null!;
    private WidgetList<QuestWidget> _quests = null!;
    private WidgetList<HeroEventBattleWidget> _battles = null!;
    private StandaloneShopContainer _offers = null!;

    /// <summary>Until the player has seen what it has brought.</summary>
    private LastBattle? _lastBattle;
    private bool _isDue, _isMoving, _isOpening;

    /// <summary>What was tried in this visit; if it did not work, it is not tried again and again.</summary>
    private (int Step, int Tier) _tried;

    private ILegendaryEventProgression Event => Player.LegendaryEventProgression;
    private LEGProgressCache Shown => LEGProgressCache.Of(Player);
    private int Shards => Player.resourceProgression.GetResourceAmount(ResourceType.legendaryEventShards);

    protected internal override IReadOnlyList<ResourceBarContentType> Resources { get; } = [ResourceBarContentType.LegendaryEventCurrency, ResourceBarContentType.Gems];
    protected override float HeightAboveList => 104 + (_scoreRow.ActiveSelf ? 128 : 0) + (!_lane.SceneObject.ActiveSelf ? 0 : _tabs.Chosen == ProgressTabIndex ? 140 : 84);

    public override void Show()
    {
        Event.StartCurrentLiveEventIfNecessary();
        if (Event.GetAndClearLastBattle() is { } last) _lastBattle = last;
        (_tried, _isOpening) = ((-1, -1), true);
        _tabs.Choose(_lastBattle?.Lane ?? ProgressTabIndex);
        base.Show();
        _isOpening = false;
        if (Event.GetMetaTutorialId() is { Length: > 0 } tutorial && !Player.FeatureUnlocker.HasSeenTutorial(tutorial)) Menus.TutorialStarter?.TryStartTutorial(tutorial);
    }

    // Quests of the event

    public void HandleOnQuestClaimed() => Menus.Refresh();

    public void HandleOnQuestRewardsFinishedHiding(int questXp, int battlePassXp)
    {
        if (!IsHidden()) Menus.Refresh();
    }

    public void HandleOnLockedPremiumQuestPressed() { }

    // Its parts

    protected override void BuildWords()
    {
        _run = Fact.Create("crown", "gold", Facts, OnRepeatClicked);
        _nextStep = Text("", "body", Words).Rim().In("gold+30");
        var shards = Row(Words, 12);
        _portrait = Sign("person", "white", shards, PortraitSize);
        _shards = Progress(shards, "bar.fill", 44).Size(WordsWidth - PortraitSize - 12, 44);
        _shards.Tap(() => TooltipManager?.ShowDescription(_shards.SceneObject, ArrowPosition.Down, KalnLocalization.HeroReleaseScreenLoca.ShardProgressBar_Tooltip));
        _days = DailyProgressWidget.Create(Words, Player.TimeSource);
        _days.SceneObject.Add<LayoutElement>().MinWidth = WordsWidth;
    }

    protected override void BuildAboveList()
    {
        var row = Row(Body, 18, "line");
        row.Padding = new(24, 18, 10, 10);
        _scoreRow = row.SceneObject;
        var words = Stack(row, 8).Grow();
        var head = Row(words);
        _scoreTitle = Text("", "body", head).Grow();
        _scoreText = Text("", "number", head).In("gold");
        _score = Progress(words, "bar.fill.gold", 34);
        _nextReward = new(this, row, 96, 96);
        row.Tap(() => ViewCommandExecutor.ShowMilestoneRewardsPopup(Event.GetMilestoneRewards(), Event.GetScorePoints(), null));

        _tabs = TabRow.Create(Body, HandleOnTabChosen, "UI/HeroReleaseScreen_Tabs_Progress", "UI/LegendaryEvent_ES_Alpha", "UI/LegendaryEvent_ES_Beta", "UI/LegendaryEvent_ES_Gamma");
        _lane = Row(Body, 16);
        _tokens = StaminaTokensWidget.Create(_lane, 640, new LegendaryEventTokenWidgetVisuals());
        _heroes = Fact.Create("people", "text", _lane, anchor => LegendaryEventBattlePreviewPopup.ShowLaneRestrictions(TooltipManager!, Event, anchor, _tabs.Chosen, ArrowPosition.Up));
        _toBattle = Act("UI/LiveEvent_ToBattle", "button.primary", _lane, ToBattle, "sword").Main().Grow().Breathe(0.012f);
        _freeToken = Act("UI/LegendaryEvent_FreeToken", "button.green", _lane, HandleOnBattleTokenFreeRefillPressed, "ticket").Main();
        _freeToken.Get<HorizontalLayout>()!.Padding = new(32, 36, 8, 14);
    }

    protected override void BuildList()
    {
        var progress = Stack(List, 24);
        _progress = progress.SceneObject;
        _grace = Text("", "body.center", progress).In("gold+30");
        _rewards = new(this, Grid(progress, RewardWidth, 14), RewardWidth, RewardHeight);
        var chest = Row(progress, 20, "line");
        _chestRow = chest.SceneObject;
        _chestPicture = Sign("gift", "white", chest, 112);
        var about = Stack(chest, 6).Grow();
        Text("UI/LegendaryEvent_Chest", "heading", about);
        Text("UI/LegendaryEvent_Chest_Description", "caption", about);
        _openChest = CostButton.Create("UI/LegendaryEvent_Chest_Open", "button", chest, OpenChest, width: 270, height: 120);
        var quests = Section("UI/LegendaryEvent_Quests", progress);
        (_questSection, _quests) = (quests.SceneObject, new(this, quests));
        _offers = new(this, progress, Menus);
        var battles = Stack(List, 12);
        _battleList = battles.SceneObject;
        _battles = new(this, battles);
    }

    protected override void Fill()
    {
        if (!Event.GetVisibleLiveEvent(out var liveEvent, out var module)) return;
        // What was moving begins anew from where it stands.
        (_isMoving, _isDue) = (false, true);
        var (lane, isActive) = (_tabs.Chosen, liveEvent.GetState(Player.TimeSource) == LiveEventState.Active);
        ShowEvent(liveEvent, module.unlockableHero.heroId);
        Name.Say(KalnLocalization.Units.UnitShortNameTerm(module.unlockableHero.heroId));
        var (run, runs) = (Event.GetHeroEventOrdinal(), Event.GetHeroEventMaxRuns());
        if (run == runs) _run.Say(false, "UI/LegendaryEvent_Final_Event_Label");
        else _run.Say(false, "UI/LegendaryEvent_Repeated_Event_Label", ("AMOUNT", run), ("MAX_AMOUNT", runs));
        _days.Show(() => liveEvent.GetTimePassed(Player.TimeSource), Event.GetTotalDays());
        ShowHeroShardProgressBar();
        ShowScorePointProgressBar(isActive);
        ShowBattleTokens(liveEvent, isActive);
        if (lane != ProgressTabIndex) MarkAsSeen();
        for (var tab = 1; tab <= 3; tab++) _tabs.Count(tab, isActive ? Player.ImprovementCalculator.GetForLegendaryEventScreen().amount : 0);
        var news = Player.ImprovementCalculator.GetForLegendaryEventChest().Combine(Player.ImprovementCalculator.GetForLegendaryEventScreenRefillTokens());
        _tabs.Count(ProgressTabIndex, news.Level == ImprovementLevel.Green ? news.amount : 0);
        _progress.SetActive(lane == ProgressTabIndex);
        _battleList.SetActive(lane != ProgressTabIndex);
        if (lane == ProgressTabIndex) ShowProgress(module, isActive);
        else ShowBattles(lane, isActive);
        _lastBattle = null;
    }

    private void HandleOnTabChosen(int tab)
    {
        // A page that opens is filled anyway.
        if (!_isOpening) Refresh();
    }

    /// <summary>Whoever has looked at one lane knows of all.</summary>
    private void MarkAsSeen()
    {
        if (Event.GenerateUIEventId() is { Length: > 0 } id && !Player.FeatureUnlocker.Has(Seen.LegendaryEventAtLeastOnce, [id])) Player.FeatureUnlocker.TryMark(Seen.LegendaryEventAtLeastOnce, [id]);
    }

    private void ShowBattleTokens(LiveEventProgressionData liveEvent, bool isActive)
    {
        _lane.SceneObject.SetActive(isActive);
        _tokens.Init(Event.GetStaminaProgression()!, Player.FeatureUnlocker, TooltipManager!);
        _tokens.Show();
        _tokens.SceneObject.SetActive(_tabs.Chosen != ProgressTabIndex);
        _toBattle.SceneObject.SetActive(_tabs.Chosen == ProgressTabIndex);
        var isFree = Player.LiveEventsStaminaProgression.UpdateAndGetCopyOfAdRefreshDetails(liveEvent.liveEventId) is { freeAdViewRefresh: true, attempts.currentAmount: > 0 };
        _freeToken.SceneObject.SetActive(_tabs.Chosen == ProgressTabIndex && isFree);
        _heroes.SceneObject.SetActive(_tabs.Chosen != ProgressTabIndex);
        if (_tabs.Chosen != ProgressTabIndex) _heroes.Say(false, "UI/Tracks_HeroesAllowed", ("AMOUNT", Event.GetUnitIdsOfHeroesAllowedOnLane(_tabs.Chosen).Count));
    }

    /// <summary>The lane on which the player has won least.</summary>
    private void ToBattle() => _tabs.Choose(Enumerable.Range(1, 3).MinBy(lane => Event.GetEncountersForLane(lane).Sum(it => it.GetCurrentProgress())));

    private void HandleOnBattleTokenFreeRefillPressed()
    {
        if (Event.GetVisibleLiveEvent(out var liveEvent, out _)) ViewCommandExecutor.ExecuteFreeRefillLegendaryEventToken(liveEvent, _freeToken.Transform, new ScreenLifecycleManagedCallback(this, Menus.Refresh));
    }

    private void OnRepeatClicked(SceneObject anchor) => TooltipManager?.ShowTitleDescriptionText(anchor, ArrowPosition.Down, (title, description, text) => KalnLocalization.LegendaryEvent.RepeatTooltip(
        title, description, text, Event.GetHeroEventOrdinal(), Event.GetHeroEventMaxRuns(), Event.GetFinalEventShardsPerLegShard(), Event.GetFinalEventGoldPerLegCurrency()));

    // The first view

    private void ShowProgress(LegendaryHeroEventDataModule module, bool isActive)
    {
        _grace.SceneObject.SetActive(!isActive);
        _grace.Say("UI/HeroReleaseScreen_GracePeriod_Description", ("FACTION", KalnLocalization.Units.FactionNameTerm(Event.GetFactionId() ?? "")));
        if (Event.GetTieredRewardEventModuleData() is { } tiers)
            foreach (var reward in ToTotals(SummoningPortalRewardInspectionWidget.ToRows(Player.TieredProgressRewardsProgression, tiers.uuid, "star"))) _rewards.Add().Show(reward);
        ShowChest();
        var quests = Event.GetQuests();
        _questSection.SetActive(quests.Count > 0);
        foreach (var quest in quests) _quests.Add().Show(new(quest, Refresh));
        _offers.Show(Offers);
        if (_isOpening) Scrolling.ScrollToTop();
    }

    private void ShowChest()
    {
        var chest = Player.productsProgression.GetLegendaryEventChestProduct();
        _chestRow.SetActive(chest != null);
        if (chest == null) return;
        _chestPicture.Sprite = chest.Look(Player).Picture;
        if (chest is not IngameCurrencyShopProduct { costType: var coin, costAmount: var price }) return;
        var (sign, color) = RewardWidget.NamesOf(coin);
        var isThere = Player.resourceProgression.HasResourceAmount(coin, (int)price);
        _openChest.Look(isThere ? "button.green" : "button");
        _openChest.Show(new Cost(sign, color, (int)price, isThere));
    }

    private void OpenChest()
    {
        if (Player.productsProgression.GetLegendaryEventChestProduct() is { } chest)
            ViewCommandExecutor.BuyShopProductIfPossible(
                chest, new("LegendaryHeroEvent1", null), Player.productsProgression.GetLegendaryEventChestPurchaseMetaData(), flyoutPosition: _chestPicture.Transform);
    }

    private static IEnumerable<SummoningPortalRewardInspectionWidget.ViewData> ToTotals(List<SummoningPortalRewardInspectionWidget.ViewData> rewards)
    {
        var total = 0;
        return rewards.ConvertAll(reward => reward with { TotalSummonAmountRequired = total += reward.TotalSummonAmountRequired, IsTotal = true });
    }

    private void ShowHeroShardProgressBar()
    {
        var (unit, next, needed) = (Event.GetUnlockableUnit(), Event.GetUnlockableUnitNextLevel(), Event.GetNextLevelShardAmount());
        _shards.Transform.Parent!.SceneObject.SetActive(needed != null);
        if (unit != null) _portrait.Sprite = KalnVisuals.UnitRoundPortraitSprite(unit.Id);
        _nextStep.SceneObject.SetActive(unit != null && next != null && needed != null);
        if (unit == null || next == null || needed is not { } most) return;
        if (unit.IsLocked()) _nextStep.Say("UI/LegendaryEvent_JoinsWithShards", ("AMOUNT", most), ("RARITY", KalnLocalization.Units.ColouredRarityNameTerm(next.GetRarity() ?? default)));
        else if (next.GetRarity() > unit.GetRarity()) _nextStep.Say("UI/HeroReleaseScreen_ShardProgressBar_Subtitle_Ascend", ("RARITY", KalnLocalization.Units.ColouredRarityNameTerm(next.GetRarity() ?? default)));
        else _nextStep.Say("UI/HeroReleaseScreen_ShardProgressBar_Subtitle_Promote");
        _shards.Init(most, updateText: true);
        _shards.ImmediatelySetValue(Shown.GetPreviousShardAmount(Shards));
    }

    private void ShowScorePointProgressBar(bool isActive)
    {
        _scoreRow.SetActive(isActive);
        var (upper, lower, shown) = (Event.GetCurrentTierMaxScore(), Event.GetPreviousTierMaxScore(), Shown.GetPreviousScorePointAmount(Event.GetScorePoints()));
        var next = Event.GetTieredRewardEventModuleData() is { } tiers
            ? SummoningPortalRewardInspectionWidget.ToRows(Player.TieredProgressRewardsProgression, tiers.uuid, "star").Find(it => !it.Collected) : null;
        _scoreTitle.Say(next == null ? "UI/LegendaryEvent_AllRewards" : "UI/LegendaryEvent_NextReward");
        if (next != null) _nextReward.Add().Show(next.Reward, default);
        _score.Init(Math.Max(1, upper - lower), hideText: true);
        _score.ImmediatelySetValue(shown - lower);
        WriteScore(shown, upper);
    }

    private void WriteScore(int points, int upper) => _scoreText.Say("UI/HeroReleaseScreen_ScorePointProgressBar_Text", ("CURRENT", points), ("MAX", upper));

    // The lanes

    private void ShowBattles(int lane, bool isActive)
    {
        var encounters = Event.GetEncountersForLane(lane);
        var next = encounters.FindLast(it => it.GetStatus() == LegendaryEventStatus.Open) ?? encounters.FindLast(it => it.GetStatus() != LegendaryEventStatus.Locked);
        HeroEventBattleWidget? seen = null;
        foreach (var encounter in Enumerable.Reverse(encounters))
        {
            var widget = _battles.Add();
            var last = _lastBattle is { } it && it.Lane == encounter.LaneIndex && it.Tier == encounter.TierIndex && it.BattleNr == encounter.BattleNr ? it : null;
            widget.Show(Describe(encounter, encounter == next, isActive, last), last == null ? null : () => LetPointsFly(widget));
            if (last != null || seen == null && _lastBattle == null && encounter == next) seen = widget;
        }
        if (_isOpening && seen != null) Scrolling.ScrollVerticallyTo(seen.RectTransform);
    }

    private HeroEventBattle Describe(ILegendaryEventEncounterModel encounter, bool isNext, bool isActive, LastBattle? last)
    {
        var (kills, isLocked) = (encounter.GetCurrentProgress(), encounter.GetStatus() == LegendaryEventStatus.Locked);
        return new(
            encounter.BattleNr, isLocked ? ("UI/LinearHeroEvent_BattleContainer_LockedSubtitle", []) : ("UI/LegendaryEvent_BPS_RemainingPoints_WithParameter", [("SCORE", encounter.GetRemainingScorePoints())]),
            isLocked ? RoadState.Locked : isNext ? RoadState.Ready : RoadState.Done, kills, encounter.GetMaxPossibleHighScore(), isActive,
            _ => ViewCommandExecutor.ShowLegendaryEventBattlePreviewPopup(encounter), last != null && last.PreviousKillPoints < kills ? last.PreviousKillPoints : null, Objectives: encounter.GetObjectives());
    }

    private void LetPointsFly(HeroEventBattleWidget from)
    {
        var gained = Event.GetScorePoints() - Shown.GetPreviousScorePointAmount(Event.GetScorePoints());
        if (gained > 0 && _scoreRow.ActiveSelf) this.LetPointsFly(gained, from.Emitter, _score.Transform);
    }

    // What the points have brought: first the hero, then one reward after the other

    protected override void OnFrame()
    {
        if (!_isDue || _isMoving || !IsOnTop) return;
        _isDue = false;
        if (_tabs.Chosen != ProgressTabIndex || !AnimateShardProgress()) AnimateScorePointProgress();
    }

    /// <returns>Whether anything happens.</returns>
    private bool AnimateShardProgress()
    {
        if (Event.GetNextLevelShardAmount() is not { } most || most <= 0 || Event.GetUnlockableUnit() is not { } unit) return false;
        var owned = Shards;
        var (shown, target) = (Shown.GetPreviousShardAmount(owned), Math.Min(most, owned));
        if (shown < target)
        {
            Move(_shards, target, Shown.SetPreviousShardAmount, StartSequenceDelayInSeconds);
            return true;
        }
        var step = unit.IsLocked() ? 0 : unit.GetCurrentProgressionLevel() + 1;
        if (owned < most || _tried.Step == step) return false;
        _tried.Step = step;
        if (unit.IsLocked()) ViewCommandExecutor.ShowIfNeededUnlockedUnitScreen(PostEvolveUnit, ResourceCategory.Global, checkForCampaignUnlock: false);
        else ViewCommandExecutor.ShowEvolveUnitScreenIfNecessary(unit, allowUndo: false, PostEvolveUnit);
        return true;
    }

    /// <summary>The way to the next step begins at its start.</summary>
    private void PostEvolveUnit()
    {
        Shown.SetPreviousShardAmount(0);
        if (!IsHidden()) Menus.Refresh();
    }

    private void AnimateScorePointProgress()
    {
        var (upper, lower, points) = (Event.GetCurrentTierMaxScore(), Event.GetPreviousTierMaxScore(), Event.GetScorePoints());
        var target = Math.Min(upper, points);
        if (Shown.GetPreviousScorePointAmount(points) < target)
        {
            Move(_score, target - lower, value =>
            {
                Shown.SetPreviousScorePointAmount(lower + value);
                WriteScore(lower + value, upper);
            }, 0);
            return;
        }
        // Only the first view hands over.
        if (_tabs.Chosen != ProgressTabIndex || !Event.CanClaimScorePointReward() || _tried.Tier == upper) return;
        _tried.Tier = upper;
        ViewCommandExecutor.ClaimLegendaryEventTierReward(null!, _score.Transform, () =>
        {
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
