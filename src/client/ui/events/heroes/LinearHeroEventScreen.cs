/*
 * Shows a hero event as a road of battles and plays the progress made in the last one. Show takes
 * that battle's result out of the event and keeps it in _lastBattleStats, then Fill draws the bar,
 * the battles and the offers from the event's present state, and may do so again while the page is
 * open. ShowMilestones and ShowBattles use the kept result as the start of their animations. Once
 * the bar rests, OnFrame claims a due chest, and the refresh after it decides whether another one
 * follows.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<LinearHeroEventScreen> linearHeroEventScreen => field ??= navigation.CreateMenu<LinearHeroEventScreen>();
}

/// <summary>The page of a linear hero event: a road of battles with one hero. The best scores of all battles add up and unlock chests one after the other.</summary>
[Route(ScreenType.LinearHeroEvent)]
public sealed class LinearHeroEventScreen : AHeroEventScreen
{
    private const string Offers = ShopPlaces.LinearHeroEvent;

    private TextLabel _slogan = null!;
    private HeroShardsProgressBar _shards = null!;
    private PvpTierProgressBar _milestones = null!;
    private StaminaTokensWidget _tokens = null!;
    private LinearHeroEventRefill _refill = null!;
    private Fact _heroes = null!;
    private WidgetList<TrackTierWidget> _tiers = null!;
    private WidgetList<HeroEventBattleWidget> _battles = null!;
    private StandaloneShopContainer _offers = null!;

    /// <summary>The result of the last battle, until it has been animated. It is kept here because offers may arrive meanwhile and fill the page again.</summary>
    private BattleStats? _lastBattleStats;

    /// <summary>The progress at which a chest was opened, from which the bar goes on.</summary>
    private CurrentProgression? _claimedAt;
    /// <summary>
    /// Stored by Fill for the latest unlocked battle and read again when the player taps the number
    /// of heroes.
    /// </summary>
    private LinearHeroEventBattlePreviewPopup.LHEDeploymentRestrictions _deploymentRestrictions;
    /// <summary>
    /// ShowMilestones sets _isChestDue and OnFrame clears it. _isOpening is true only while Show
    /// runs the base class's Show.
    /// </summary>
    private bool _isChestDue, _isOpening;

    /// <summary>The chest that the page has last tried to claim. If that fails, it is not tried again until the next visit.</summary>
    private ChestProgress _tried;

    /// <summary>
    /// IsThere tells an attempt from none: default gives (0, false), but an attempt with no chest
    /// claimed yet gives (0, true). Without it the very first chest would look as if it had been
    /// tried already.
    /// </summary>
    private readonly record struct ChestProgress(int Claimed, bool IsThere = true);

    private ILinearHeroEventProgression Event => Player.LinearHeroEventProgression;
    private ILinearHeroEventBattleTokenProgression Tokens => Event.GetBattleTokenProgression();
    protected override string Title => "UI/GameMode_Name_LinearHeroEvent";
    /// <summary>
    /// With the offer shown this is 250 + 112 + 16 = 378, otherwise 250, so it changes whenever
    /// ShowBattleTokens shows or hides the offer.
    /// </summary>
    protected override float HeightAboveList => 250 + (_refill.SceneObject.ActiveSelf ? LinearHeroEventRefill.Height + 16 : 0);

    public override void Show()
    {
        Event.StartCurrentLiveEventIfNecessary();
        // Chests that can be claimed come before the last battle's result.
        _lastBattleStats = Event.GetMilestoneProgress().HasClaimableChest ? null : Event.GetLastBattleStats();
        // Cleared even if a chest has taken precedence and the result was not kept, so a later
        // visit does not play it.
        Event.ClearLastBattleStats();
        (_tried, _claimedAt, _isOpening) = (default, null, true);
        base.Show();
        // Fills from here on no longer glide to a battle, so a refresh does not move the road
        // while the player looks at it.
        _isOpening = false;
        Teach(Event.GetTutorialId());
    }

    protected override bool HasRewardsLeft => Event.GetMilestoneProgress().HasClaimableChest;

    protected override void BuildWords()
    {
        _slogan = Text("", "body", Words).Rim().In("gold+30");
        _shards = HeroShardsProgressBar.Create(Words, Player, ViewCommandExecutor).Size(WordsWidth, 120);
        BuildInfo(() => TooltipManager?.ShowDescription(InfoButton, ArrowPosition.Down, TellAbout));
    }

    /// <summary>An anniversary has its own text about what is celebrated.</summary>
    private void TellAbout(Localize text)
    {
        // Stays null unless the event is visible, is an anniversary and has a text configured. An
        // anniversary without such a text is therefore explained like an ordinary event.
        var own = Event.GetVisibleLiveEventComponent(out var module) && module.IsAnniversary ? module.config?.LongDescriptionLocaKey : null;
        if (own != null) text.Term = own;
        KalnLocalization.LinearHeroEvent.InfoTooltip(text, isAnniversary: own != null);
    }

    protected override void BuildAboveList()
    {
        _milestones = PvpTierProgressBar.Create(Body, "UI/LinearHeroEvent_Points", "UI/LinearHeroEvent_PointsAll");
        _milestones.Init(GuiId, ViewCommandExecutor, TooltipManager, WidgetPool);
        var facts = Row(Body, 16);
        _tokens = StaminaTokensWidget.Create(facts, 640, new LinearHeroEventTokenWidgetVisuals());
        _tokens.Init(Tokens, TooltipManager);
        _heroes = Fact.Create("people", "text", facts, anchor =>
            LinearHeroEventBattlePreviewPopup.ShowRestrictions(TooltipManager, Player.UnitProgression, anchor, _deploymentRestrictions, ArrowPosition.Up));
        _refill = LinearHeroEventRefill.Create(Body, Menus, Refresh);
    }

    protected override void BuildList()
    {
        (_tiers, _battles) = (new(this, List), new(this, List));
        _offers = new(this, List, Menus);
        Scrolling.HintAtMoreAbove();
    }

    protected override void Fill()
    {
        if (!Event.GetVisibleLiveEvent(out var liveEvent, out _))
        {
            // The event has ended while the page was open.
            ViewCommandExecutor.ToBattleTab(true);
            return;
        }
        ShowEvent(liveEvent, Event.GetHeroId(), Event.GetVisualId() ?? "");
        // Without a hero the name and the shards keep what they showed before. The shards matter
        // only until the hero is unlocked.
        if (Event.GetHeroId() is { } heroId)
        {
            var hero = Player.UnitProgression.GetUnit(heroId);
            Name.Say(KalnLocalization.Units.UnitShortNameTerm(heroId));
            _shards.SceneObject.SetActive(hero.IsLocked());
            if (hero.IsLocked()) _shards.Show(hero);
        }
        // The slogan counts the battles of all tiers, locked ones too: tiers with 5, 5 and 6
        // battles give an AMOUNT of 16.
        if (IsOver) _slogan.Say(WhatIsLeft);
        else _slogan.Say(
            "UI/LinearHeroEvent_Slogan", ("AMOUNT", Event.GetTiers().Sum(tier => tier.GetEncounters().Count)), ("FACTION", KalnLocalization.Units.FactionNameTerm(Event.GetHeroFactionId() ?? "")));
        _deploymentRestrictions = LinearHeroEventBattlePreviewPopup.LHEDeploymentRestrictions.Of(Event.GetDeploymentRestrictionsOfLatestUnlockedEncounter(), Event.GetHeroId());
        _heroes.Say(false, "UI/Tracks_HeroesAllowed", ("AMOUNT", _deploymentRestrictions.EligibleUnitIds.Count));
        ShowBattleTokens();
        // Must come before ShowBattles, which may drop _lastBattleStats, from which the bar takes
        // its starting point.
        ShowMilestones();
        ShowBattles();
        _offers.Show(Offers);
    }

    private void ShowBattleTokens()
    {
        _tokens.Show();
        _tokens.SceneObject.SetActive(Event.IsCurrentEventActive());
        _refill.Show();
    }

    /// <summary>Animates the bar from the progress before the last battle, or from the opened chest, to the present one.</summary>
    private void ShowMilestones()
    {
        var now = Event.GetMilestoneProgress();
        // Without a kept result the bar starts at the present progress, so there is nothing to
        // catch up on.
        var before = _lastBattleStats?.MilestoneProgress ?? now;
        if (now.RatingDeltas.Count == 0) return;
        // The chests and steps are those from before the battle, so the bar begins as the player
        // last saw it. After a chest was opened, _claimedAt takes precedence as the starting
        // point.
        _milestones.Setup(ChestOf(before.NextChestToClaim), ChestOf(before.FinalChestId), before.RatingDeltas, _claimedAt ?? before.CurrentProgression, KalnLocalization.LinearHeroEvent.LinearHeroEvent_MilestoneTooltip, checkForFinalReward: true);
        // If AnimateProgress returns false, the starting point is dropped at once. Otherwise it
        // stays until the callback, so that a refill in between starts from the same place.
        if (!_milestones.AnimateProgress(now.CurrentProgression, () => _claimedAt = null, null, null)) _claimedAt = null;
        // With 2 chests claimed, trying the third stores 2. If the claim fails, the count is still
        // 2 and the chest is not due again; if it succeeds, the count is 3 and the next chest may
        // follow.
        _isChestDue = now.HasClaimableChest && _tried != new ChestProgress(CountClaimed());
    }

    private PvpTierProgressBar.ChestReward ChestOf(ChestId chest) => new(Player.productsProgression.GetChestType(chest), chest, Event.GetMilestoneChestTiers());
    private int CountClaimed() => Event.GetMilestones().Count(it => it.IsClaimed());

    /// <summary>
    /// Adds tiers and battles from the last to the first. A locked tier gets only its heading,
    /// since the loop goes on before its battles are added.
    /// </summary>
    private void ShowBattles()
    {
        var isActive = Event.IsCurrentEventActive();
        var next = Event.GetLatestUnlockedEncounterId();
        HeroEventBattleWidget? seen = null;
        var isCounting = false;
        foreach (var tier in Event.GetTiers().Reverse())
        {
            var (encounters, rarity) = (tier.GetEncounters(), tier.GetRarity());
            // All is true for an empty list, so an unlocked tier without battles counts as done.
            // The developers' shortcut to its first battle needs the check on Count for the same
            // reason.
            var isDone = encounters.All(it => it.GetStatus() == LinearHeroEventStatus.Completed);
            _tiers.Add().Show(new(
                TermOf(title => KalnLocalization.LinearHeroEvent.MainScreenTierName(title, rarity)), ("UI/LinearHeroEvent_Screen_Rarity", [("RARITY", KalnLocalization.Ui.ColouredRarityNameTerm(rarity))]),
                !tier.IsUnlocked() ? RoadState.Locked : isDone ? RoadState.Done : RoadState.Ready, null, []) { LockedTerm = TermOf(KalnLocalization.LinearHeroEvent.ClearPreviousTier), OnCheatToBattle = encounters.Count > 0 ? OnCheatToBattle(encounters[0]) : null });
            if (!tier.IsUnlocked()) continue;
            foreach (var battle in encounters.Reverse())
            {
                var widget = _battles.Add();
                var shown = Describe(tier.GetTierIndex(), battle, isNext: battle.GetEncounterId() == next, isActive);
                isCounting |= shown.Before != null;
                // The widget that counts up clears the result through this callback. Until then a
                // refill finds it and can start the animation again.
                widget.Show(shown, shown.Before != null ? () => _lastBattleStats = null : null);
                // Prefers the battle just fought while its result is kept, otherwise the next one
                // to fight. It may stay null if that battle's tier is locked.
                if (battle.GetEncounterId() == (_lastBattleStats?.EncounterId ?? next)) seen = widget;
            }
        }
        if (_isOpening) GlideTo(seen);
        // No widget will call back in this case, for example after a battle that brought no better
        // score, so the result is dropped here.
        if (!isCounting) _lastBattleStats = null;
    }

    private HeroEventBattle Describe(int tierIndex, ILinearHeroEventEncounterModel battle, bool isNext, bool isActive)
    {
        var (score, most, left) = (battle.GetCurrentHighScore(), battle.GetMaxPossibleHighScore(), battle.GetCurrentScoreLeft());
        // Only a better score is animated: from 40 to 60 the widget gets the old 40, but a result
        // of 30 after 40 leaves last null.
        var last = _lastBattleStats?.EncounterId == battle.GetEncounterId() && _lastBattleStats.CurrentScore < _lastBattleStats.NewScore ? _lastBattleStats : null;
        // The order of the cases matters. A completed battle keeps its text after the event, while
        // locked and unfinished ones then show nothing; the points still to be won appear only on
        // an unlocked battle of a running event.
        Action<Localize>? below = battle.GetStatus() switch
        {
            LinearHeroEventStatus.Completed => text => text.Show("UI/LinearHeroEvent_AllWon", ("MAX", most)),
            // After the event nothing can be won any more.
            _ when !isActive => null,
            LinearHeroEventStatus.Locked => KalnLocalization.LinearHeroEvent.ClearPreviousBattle,
            _ => text => text.Show("UI/LinearHeroEvent_StillWorth", ("AMOUNT", left)),
        };
        // Battle indices start at 0, so the first battle is shown as 1. Every unlocked battle
        // except the next one appears as done, even if some of its points are still to be won.
        return new(
            battle.GetBattleIndex() + 1, below, battle.GetStatus() == LinearHeroEventStatus.Locked ? RoadState.Locked : isNext ? RoadState.Ready : RoadState.Done, score, most, isActive,
            Cost.BattleToken(new LinearHeroEventTokenWidgetVisuals(), Tokens.CanSpendDefaultAmount),
            _ => ViewCommandExecutor.ShowLinearHeroEventBattlePreviewPopup(tierIndex, battle), last?.CurrentScore, battle.GetCurrentStars(), last?.CurrentStars ?? 0,
            PointsPerStar: battle.GetScoreConfig()?.ScoreForEachStar ?? 0, OnCheatToBattle: OnCheatToBattle(battle));
    }

    /// <summary>Sets the player's progress to a battle, for developers.</summary>
    private Action OnCheatToBattle(ILinearHeroEventEncounterModel battle) => () =>
    {
        ViewCommandExecutor.CheatLinearHeroEventState(battle.GetEncounterId());
        Menus.Refresh();
    };

    /// <summary>Chests open when the bar has reached them and nothing lies over the page.</summary>
    protected override void OnFrame()
    {
        // The flag is cleared and the attempt noted before the claim starts, because this runs
        // each frame and would otherwise claim again while the chest is being opened.
        if (!_isChestDue || _milestones.IsMoving || !IsOnTop) return;
        (_isChestDue, _tried) = (false, new(CountClaimed()));
        // Read before the claim, so that the bar can go on from where it stood when the chest
        // opened.
        var reached = Event.GetMilestoneProgress().CurrentProgression;
        ViewCommandExecutor.ClaimNextLinearHeroEventMilestone(() =>
        {
            // If the page was left meanwhile, nothing is refreshed; the next Show resets
            // _claimedAt and looks at the chests anew.
            if (IsHidden()) return;
            _claimedAt = reached;
            Menus.Refresh();
        });
    }
}
