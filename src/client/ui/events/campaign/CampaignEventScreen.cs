/*
 * Runs the page of a campaign event, whose contents (choice, two roads, offers) are switched
 * through _content. Show picks the content, Open changes it, and Fill draws everything from the
 * event progression. After a battle _before holds the earlier state, so the track keeps its old
 * points until ShowWhatHasChanged has animated the difference; StopSequence drops both at once.
 * OnFrame claims due rewards one by one when no animation runs, and each claim refreshes the page,
 * which makes the next one due. Show subscribes to the event's updates and HideInternal ends that.
 */
using System.Collections;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;
using BeforeBattleData = KalnClient.ShowCampaignEventCampaignViewCommand.BeforeBattleData;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<CampaignEventScreen> campaignEventScreen => field ??= navigation.CreateMenu<CampaignEventScreen>();
}

/// <summary>
/// The page of a campaign event. The player chooses one campaign for the whole event, and can look at each before that. The map shows its two roads, whose points unlock the same row of rewards.
/// </summary>
[Route(ScreenType.CampaignEvent)]
public sealed class CampaignEventScreen : PageScreen, IOpensAt<CampaignEventPlace>
{
    /// <summary>The contents of the page. All but the last have tabs.</summary>
    public enum Content { Campaign = 0, CampaignExtremis = 1, Offer = 2, CampaignSelection = 3 }

    /// <summary>
    /// The first two are waiting times in seconds for the animation after a battle; the others are
    /// sizes in the layout.
    /// </summary>
    private const float BeforeImprovement = 0.4f, PointsFlight = 0.75f, TrackWidth = 650, OffersHeight = 560, ShadeHeight = 460, WordsHeight = 190;
    private const string Offers = ShopPlaces.CampaignEvent;

    private PageStage _stage = null!;
    private RectTransform _land = null!;
    /// <summary>
    /// The size of the landscape for which the stage was last fitted.
    /// </summary>
    private Vector2 _seen;
    private CampaignEventCampaignMap _map = null!;
    private TextLabel _name = null!, _progressName = null!, _neededNames = null!;
    private Countdown _time = null!;
    private DailyProgressWidget _days = null!;
    private CampaignRestrictionsButton _heroes = null!;
    private UI_Tabs _tabs = null!;
    private ImprovementWidget _extremisNews = null!;
    private SceneObject _track = null!, _offerList = null!, _noOffers = null!, _neededRow = null!;
    private TieredProgressRewardsProgressBar _progress = null!;
    private Fact _bonus = null!;
    private CostButton _battle = null!;
    private ScrollRect _offerScroll = null!;
    private Button _start = null!, _needed = null!;
    private StandaloneShopContainer _offers = null!;
    private CampaignEventCampaignSelectionView _selection = null!;

    /// <summary>
    /// The values below CampaignSelection are also the indices of the tabs, so both are cast into
    /// each other.
    /// </summary>
    private Content _content;

    /// <summary>The battle to which the gold button leads.</summary>
    private CampaignEventBattleData? _next;

    /// <summary>A campaign that the player looks at without having chosen it.</summary>
    private string? _previewed;

    /// <summary>The state before the last battle, until the map has shown the changes.</summary>
    private BeforeBattleData? _before;
    /// <summary>
    /// Set while the changes after a battle are shown. Updates of the event and the claiming of
    /// rewards wait until it is null.
    /// </summary>
    private Routine? _sequence;
    /// <summary>
    /// The road asked for by OpenAt, or null if the place names no battle. Show uses it only when
    /// there is no saved battle, so OpenAt has to be called first.
    /// </summary>
    private CampaignEventDifficultyMode? _asked;
    /// <summary>
    /// _isOpening holds back the tab handler during Show, _isDue tells OnFrame that the page was
    /// filled since its last check, _wasActive lets Fill notice the end of the event, and
    /// _allowsTaps mirrors whether the resource bar is enabled.
    /// </summary>
    private bool _isOpening, _isDue, _wasActive, _allowsTaps = true;

    /// <summary>The reward that the page has last tried to claim. If that fails, it is not tried again until the next visit.</summary>
    private (int Reward, int Level) _tried;

    private UserProgression Player => Menus.Player;
    private ICampaignEventProgression Event => Player.CampaignEventProgression;
    /// <summary>
    /// The offers and the choice of a campaign have no road of their own and count as the standard
    /// one. The battle button on the offers tab therefore leads to a standard battle.
    /// </summary>
    private CampaignEventDifficultyMode Mode => _content.ToDifficultyMode();

    /// <summary>Whether the page has nothing to show any more. After the event it stays open for players who have chosen a campaign.</summary>
    private bool IsOver => !Event.IsLiveEventActive() && (!Event.IsLiveEventVisible() || !Event.HasSelectedCampaign());

    protected override string? Title => "";
    protected override bool IsOpen => true;
    protected internal override IReadOnlyList<ResourceBarContentType> Resources =>
        PageLayout.IsWide ? WithEnergy : [ResourceBarContentType.RaidTicket, ResourceBarContentType.Stamina, ResourceBarContentType.Gems];

    public void OpenAt(CampaignEventPlace place) => _asked = place.Location?.DifficultyMode;

    public override void Show()
    {
        // Leaves before anything is subscribed or filled.
        if (IsOver)
        {
            ViewCommandExecutor.ToBattleTab(true);
            return;
        }
        (_before, _previewed, _tried, _isOpening) = (Menus.CampaignEventMap.GetBeforeBattleData(), null, (-1, -1), true);
        // The saved state now lives in _before alone. If it stayed saved, the same changes would
        // be animated again at the next visit.
        Menus.CampaignEventMap.ResetBeforeBattleData();
        if (Event.GetCurrentLiveEventId() is { } id) Player.FeatureUnlocker.TryMark(Seen.CampaignEvent, [id.GetStringValue()!]);
        // Without a chosen campaign only the choice can be shown. Otherwise the road of the battle
        // just fought wins over the road asked for, and the standard road is the default.
        _content = !Event.HasSelectedCampaign() ? Content.CampaignSelection : (_before?.Config.Location.DifficultyMode ?? _asked ?? CampaignEventDifficultyMode.Standard).ToContent();
        if (_content != Content.CampaignSelection) _tabs.SetActiveTab((int)_content);
        // Removing the handler first keeps it registered once, even if Show runs again without the
        // page being hidden in between.
        Event.OnStateUpdated -= HandleOnStateUpdated;
        Event.OnStateUpdated += HandleOnStateUpdated;
        base.Show();
        _isOpening = false;
        // Starts after base.Show, so the page is already there with its old points when the
        // animation begins. The choice of a campaign has no battles to animate.
        if (_content != Content.CampaignSelection) _sequence = Run(ShowWhatHasChanged());
    }

    protected internal override Func<bool> GetWayBack()
    {
        // The campaign is noted now, because Show sets _previewed to null when the page is opened
        // again.
        var (comeBack, previewed) = (base.GetWayBack(), _previewed);
        return () =>
        {
            if (!comeBack()) return false;
            // If a campaign was chosen in the meantime, the page stays as Show has opened it.
            if (previewed != null && !Event.HasSelectedCampaign()) PreviewCampaign(previewed);
            return true;
        };
    }

    /// <summary>From a campaign that is only looked at, the button leads back to the choice.</summary>
    public override void HandleOnBackButtonPressed()
    {
        if (_previewed != null && !Event.HasSelectedCampaign()) Open(Content.CampaignSelection, null);
        else base.HandleOnBackButtonPressed();
    }

    /// <summary>A running animation fills the page again at its end.</summary>
    private void HandleOnStateUpdated()
    {
        if (_sequence == null) Menus.Refresh();
    }

    protected override void HideInternal()
    {
        Event.OnStateUpdated -= HandleOnStateUpdated;
        // This also enables the resource bar again, which a running animation may have blocked.
        StopSequence();
        // If the player leaves during a raid, heroes that it has unlocked are shown elsewhere.
        if (Menus.CampaignEventMap.GetBeforeBattleData()?.WasRaiding == true) Menus.CampaignEventMap.ResetBeforeBattleData();
        _progress.Hide();
        base.HideInternal();
    }

    /// <summary>Shows the map of a campaign without choosing it.</summary>
    public void PreviewCampaign(string eventCampaignId) => Open(Content.Campaign, eventCampaignId);

    /// <summary>
    /// _content is set before the tab, so HandleOnTabChosen finds no difference and does not call
    /// Open a second time. A null campaign stands for the player's own one: it is passed on like
    /// this in the page's questions to the event.
    /// </summary>
    private void Open(Content content, string? previewed)
    {
        StopSequence();
        (_content, _previewed) = (content, previewed);
        if (content != Content.CampaignSelection) _tabs.SetActiveTab((int)content);
        Refresh();
    }

    // Building the page

    /// <summary>The landscape lies below the texts.</summary>
    protected override PageStage BuildStage()
    {
        var place = Shape.New<RectTransform>("Land", "", Head).Stretch(0, 0, 0, WordsHeight);
        // Keeps the landscape out of the layout of the head, so that it can lie behind the texts
        // and does not push them away.
        place.SceneObject.Add<LayoutElement>().Ignore = true;
        _land = place;
        return _stage = PageStage.Open(place, CampaignLand.Mood, CampaignLand.Ambient);
    }

    protected override void OnLateFrame()
    {
        // The list of offers is no higher than its content.
        var offers = MathF.Min(OffersHeight, _offerScroll.Content!.Rect.Height);
        // Content 300 high gives a list of 300, while content 900 high stays at 560 and scrolls.
        // The size is set only when it differs, so the layout is not rebuilt in every frame.
        if (_offerList.ActiveSelf && _offerScroll.Get<LayoutElement>()!.PreferredHeight != offers) _offerScroll.Size(0, offers);
        base.OnLateFrame();
        // The visible part of the landscape changes with the content of the page.
        if (_land.Rect.Size == _seen) return;
        // Remembered so that the stage is fitted again only after the next change of size.
        _seen = _land.Rect.Size;
        _stage.Fit();
    }

    protected override void Build()
    {
        // The map is placed on the stage, so BuildStage must have run before.
        _map = CampaignEventCampaignMap.Create(this, _stage, Player, HandleOnBattleTapped);
        var shade = Shade("up", "night/92", this).RectTransform;
        (shade.AnchorMin, shade.OffsetMin, shade.Transform.SiblingIndex) = (new(0, 1), new(0, -ShadeHeight), 0);
        BuildHead();
        // In a wide window everything stands at the right.
        var row = Row(Body);
        // The column gets a fixed width below. In a wide window the row has space left, and this
        // alignment moves the column to the right edge.
        row.ChildAlignment = Align.LowerRight;
        var column = Stack(row);
        var width = column.SceneObject.Add<LayoutElement>();
        (width.MinWidth, width.PreferredWidth, width.FlexibleWidth) = (PageLayout.Width, PageLayout.Width, 0);
        _selection = CampaignEventCampaignSelectionView.Create(this, column, Menus, PreviewCampaign);
        BuildOffers(column);
        // Stands in for a plain text: it names the heroes that are needed for the extremis road,
        // and a tap explains the condition. Fill decides whether it is visible.
        _needed = Act("CampaignEvents/Ce_Banner_UnlockCondition_Label", "button", column, HandleOnNeededTapped, "lock").TellAtRest(HandleOnNeededTapped, opensByTap: true);
        (_neededRow, _neededNames) = (_needed.SceneObject, _needed.GetInChildren<TextLabel>(inactive: true)[0]);
        (_neededNames.MinSize, _neededNames.MaxSize) = (24, _neededNames.FontSize);
        // Fill shows this button only on a map while no campaign is chosen. Such a map is reached
        // through PreviewCampaign, so _previewed is set here.
        _start = Act("CampaignEvents/Ce_Screen_Start", "button.primary", column, () => Menus.campaignEventConfirmSelection.Get()!.Show(_previewed!, HandleOnCampaignChosen), "flag").Main().Breathe(0.012f);
        BuildTrack(column);
        // The order of the names must match the values of Content, because HandleOnTabChosen casts
        // the index to it.
        _tabs = UI_Tabs.Create(column, HandleOnTabChosen, "CampaignEvents/Ce_Difficulty_Mode_Standard", "CampaignEvents/Ce_Difficulty_Mode_Extremis", "CampaignEvents/Ce_Screen_Offers");
        // Before a campaign is chosen there is nothing to count, so the badge gets an empty value.
        _extremisNews = _tabs.Follow((int)Content.CampaignExtremis, () => Event.HasSelectedCampaign() ? Player.ImprovementCalculator.GetForCampaignEventExtremisCampaign() : default, showNumber: false);
    }

    private void BuildHead()
    {
        var words = At(Stack(Head, 10), Align.UpperLeft, 0, 0, 760, 0);
        words.SceneObject.Add<FitContent>().Height = true;
        words.ExpandWidth = false;
        _name = Text("", "display", words).Rim(5);
        BuildInfo(() => TooltipManager?.ShowTitleDescription(_name.SceneObject, ArrowPosition.Up, (title, text) =>
        {
            title.Show("CampaignEvents/Ce_Screen_Tooltip_GameMode_Title");
            // The texts also hold for a campaign that is only looked at.
            CampaignEventLocalizationParameterManager.SetParametersManually(text, _previewed ?? Event.GetEventCampaignId() ?? _selection.Chosen, Event.TieredRewardTheme());
            // The parameters are set above before the text is shown. They belong to the campaign
            // looked at, else the chosen one, else the one selected among the portraits.
            text.Show(Event.IsLiveEventActive() ? "CampaignEvents/Ce_Screen_Tooltip_GameMode_Description" : "UI/LiveEvent_IsOver_Info");
        }));
        var facts = Row(words, 12);
        var time = Row(facts, 10, "pill");
        time.Padding = new(14, 18, 6, 6);
        Sign("clock", "gold", time, 34);
        _time = Countdown.On(Text("", "body", time));
        _heroes = CampaignRestrictionsButton.Create(facts, anchor => TooltipManager?.ShowCharacterRestrictionForCampaignEvent(anchor, Event, Player.UnitProgression, _previewed!, Mode));
        _days = DailyProgressWidget.Create(words, Player.TimeSource);
        _days.SceneObject.Add<LayoutElement>().MinWidth = 480;
        _days.Tell(() => TooltipManager?.ShowTitleDescription(_days.SceneObject, ArrowPosition.Up, (title, text) =>
        {
            title.Show("CampaignEvents/Ce_Tooltip_CalendarElement_Title");
            text.Show("CampaignEvents/Ce_Tooltip_CalendarElement_Description", ("TOTAL_DAYS", Event.GetSeasonDurationInDays()));
        }));
    }

    private void BuildOffers(EngineObject parent)
    {
        var offers = Stack(parent, 12, "sheet");
        (offers.Padding, _offerList) = (new(24, 24, 24, 24), offers.SceneObject);
        var list = Scroll(offers);
        // Scroll returns the list of the contents; the scrolling component sits on its parent,
        // whose height OnLateFrame adjusts.
        _offerScroll = ((RectTransform)list.RectTransform.Parent!).Size(0, OffersHeight).Get<ScrollRect>()!;
        var stack = Stack(list);
        _noOffers = Text("CampaignEvents/Ce_Screen_Offers_None", "body.center", stack).SceneObject;
        _offers = new(this, stack, Menus);
    }

    private void BuildTrack(EngineObject parent)
    {
        var track = Stack(parent, 8, "sheet");
        (track.Padding, _track) = (new(36, 36, 20, 20), track.SceneObject);
        _bonus = Fact.Create("trophy", "gold", track, anchor => TooltipManager?.ShowTitleDescription(anchor, ArrowPosition.Down, (title, text) =>
        {
            KalnLocalization.CampaignEvent.PayoutBonusLabelTooltip(title, text, Event.GetPointsBonusAmount());
        }));
        var row = Row(track, 24);
        _progress = TieredProgressRewardsProgressBar.Create(row, TrackWidth);
        _progressName = Text("", "caption", _progress, Align.MiddleLeft, 106, 46, 400, 34, Align.MiddleLeft);
        // _next may be read without a check, since ShowNextBattle hides the button while there is
        // no next battle.
        _battle = CostButton.Create("UI/LinearHeroEvent_BattleContainer_Title", "button.primary", row, () => HandleOnBattleTapped(_next!)).Grow().Breathe(0.012f);
        _progress.Init(WidgetPool);
        track.Tap(() => ViewCommandExecutor.ShowCampaignEventRewards(Player));
    }

    // Filling the page

    protected override void Fill()
    {
        // True only in the first fill after the end of the event, because the next line stores the
        // present state for the following comparison.
        var hasEnded = _wasActive && !Event.IsLiveEventActive();
        _wasActive = Event.IsLiveEventActive();
        // When the event has ended, the popups before a battle and before the choice of a campaign are closed.
        foreach (var question in hasEnded ? (IMenu<KalnBasePopup>[])[Menus.campaignEventPreview, Menus.campaignEventConfirmSelection] : [])
            question.Try(static it =>
            {
                if (!it.IsHidden()) it.AnimateHide();
            });
        if (IsOver || !Event.GetVisibleLiveEvent(out var liveEvent, out _))
        {
            // The event has ended while the page was open.
            ViewCommandExecutor.ToBattleTab(true);
            return;
        }
        // Gives OnFrame one chance to claim a reward after each fill.
        _isDue = true;
        var (isSelected, isMap) = (Event.HasSelectedCampaign(), _content is Content.Campaign or Content.CampaignExtremis);
        UpdateHeader(liveEvent);

        // When the player looks at the extremis road, its badge is removed.
        if (_content == Content.CampaignExtremis && Player.ImprovementCalculator.GetForCampaignEventExtremisCampaign().amount > 0 && Event.GetEventCampaignId() is { } own)
        {
            // The mark is stored under the campaign's id, so another campaign gets its own badge.
            // The calculator is then invalidated, or UpdateState below would still read the old
            // count.
            Player.FeatureUnlocker.TryMark(Seen.CampaignEvent, [$"{own}_extremisUnlocked"]);
            Player.ImprovementCalculator.Invalidate();
        }
        _extremisNews.UpdateState();

        _selection.SceneObject.SetActive(_content == Content.CampaignSelection);
        _offerList.SetActive(_content == Content.Offer);
        _tabs.SceneObject.SetActive(_content != Content.CampaignSelection);
        _tabs.SetLocked((int)Content.Offer, !isSelected, tab => FlyoutManager?.ShowGenericMessage("CampaignEvents/Ce_Screen_CampaignNotStarted_Flyout", tab.SceneObject));
        _start.SceneObject.SetActive(!isSelected && isMap);
        // Applies to a campaign that is only looked at as well, so the player learns before
        // choosing which heroes the extremis road needs.
        _neededRow.SetActive(_content == Content.CampaignExtremis && !ShowCampaignEventBattlePreviewPopupCommand.HasRequiredUnits(Event, Player.UnitProgression, _previewed));
        if (Event.GetCampaignRestrictions(CampaignEventDifficultyMode.Extremis, _previewed)?.RequiredUnits is { } required) _neededNames.Say(text => KalnLocalization.CampaignEvent.WhoIsNeeded(text, required));
        // After a battle this still draws the old points, and ShowWhatHasChanged switches to the
        // new ones once they have flown to the bar.
        ShowTrack(_before);
        // This has to run before ShowMap, because it settles which campaign is Chosen and the map
        // shows that one.
        if (_content == Content.CampaignSelection) _selection.Show();
        else if (_content == Content.Offer) ShowOffers();
        ShowMap(_content == Content.CampaignSelection ? _selection.Chosen : _previewed, isNear: !isMap);
    }

    private void UpdateHeader(LiveEventProgressionData liveEvent)
    {
        // Without a campaign looked at or chosen, the title invites the player to choose.
        _name.Say((_previewed ?? Event.GetEventCampaignId()) is { } campaign ? KalnLocalization.CampaignEvent.GetCampaignEventTitleTerm(campaign) : "CampaignEvents/Ce_GameModeButton_CTA_select");
        _time.Show(liveEvent, Player.TimeSource, Refresh, hasRewards: Event.GetTieredRewardsProgress()?.HasClaimableReward == true);
        _days.Show(liveEvent);
        _heroes.SceneObject.SetActive(_content != Content.CampaignSelection);
        _heroes.Show(new(Event.GetCampaignEligibleUnitAmount(Mode, _previewed), null));
    }

    /// <summary>
    /// Passes the saved state on only if its battle lies on the road in view; after an extremis
    /// battle the standard map gets null. The unlocked hero with the most power is shown, so the
    /// player must have at least one.
    /// </summary>
    private void ShowMap(string? campaign, bool isNear) => _map.Show(
        Event, Mode, campaign, Player.UnitProgression.GetUnlockedUnits().MaxBy(it => it.GetPower())!.Id, _before?.Config.Location.DifficultyMode == Mode ? _before : null, isNear);

    /// <summary>
    /// With a saved state the track shows the points from before the battle, with null the present
    /// ones.
    /// </summary>
    private void ShowTrack(BeforeBattleData? before)
    {
        var progress = before?.TieredProgressRewardsProgress ?? Event.GetTieredRewardsProgress();
        _track.SetActive(_content != Content.CampaignSelection && progress != null);
        _bonus.SceneObject.SetActive(Event.IsBonusPayoutsActive());
        _bonus.Say(false, text => KalnLocalization.CampaignEvent.ECBonusLabel(text, Event.GetPointsBonusAmount()));
        // The caption says that all rewards are given, or that the event is over with nothing left
        // to claim. In the remaining cases, also after the end with a reward still waiting, it
        // announces the next reward.
        _progressName.Say(progress?.HasGivenAll() == true ? "UI/LegendaryEvent_AllRewards"
            : !Event.IsLiveEventActive() && progress?.HasClaimableReward != true ? TermOf(KalnLocalization.LegendaryEvent.EventIsOver) : "UI/LegendaryEvent_NextReward");
        if (progress != null) _progress.Show(progress, Player.TieredProgressRewardsProgression.GetNextRewardToClaim(progress.NextRewardToClaim), GuiId);
        ShowNextBattle();
    }

    /// <summary>When all battles are won, the next one is a battle with missing stars that has attempts left today.</summary>
    private void ShowNextBattle()
    {
        List<CampaignEventBattleData> open = [.. Event.GetBattles(Mode, _previewed).Values.Where(it => it.State.IsUnlocked)];
        // A battle without a token progression gives null here and counts as playable; only a
        // clear false excludes it.
        var today = open.FindAll(it => Event.GetCampaignTokenProgression(it.Config.Location)?.CanSpendDefaultAmount() != false);
        // If FindNext has no battle and the unlocked ones have 3, 2 and 3 stars, the second is
        // taken. If that has no attempts left today, it is the last one that has, and if none has,
        // the last unlocked one. The result is null only when no battle is unlocked.
        _next = CampaignEventCampaignMap.FindNext(open) ?? today.Find(it => it.State.Stars < CampaignProgression.MAX_STARS) ?? today.LastOrDefault() ?? open.LastOrDefault();
        _battle.SceneObject.SetActive(_next != null && Event.HasSelectedCampaign());
        if (_next is not { Config: var battle }) return;
        _battle.ShowReady(Event.IsLiveEventActive());
        _battle.Words.Say("UI/LinearHeroEvent_BattleContainer_Title", ("INDEX", battle.Number));
        // The energy is passed as a function, so it can be compared with the cost again later
        // without filling the page.
        _battle.Show(Cost.Energy(battle.StaminaCost, () => Player.staminaProgression.CanSpend(battle.StaminaCost)));
    }

    private void ShowOffers()
    {
        KalnViewLogger.AddBreadcrumb(KalnCore.LogTopic.CampaignEvent, "Showing ShopView");
        _offers.Show(Offers);
        // Read after the shop was shown, because only then is it known whether it has content.
        _noOffers.SetActive(!_offers.HasContent);
    }

    // Taps

    private void HandleOnTabChosen(int tab)
    {
        // Reacts to the player's taps only. Code that switches the tab sets _content first, so the
        // two are equal then.
        if (!_isOpening && tab != (int)_content) Open((Content)tab, _previewed);
    }

    private void HandleOnBattleTapped(CampaignEventBattleData battle)
    {
        if (!_allowsTaps) return;
        if (_sequence != null)
        {
            // A tap during the animation ends it. StopSequence drops the earlier state, so the
            // refresh shows the final one before the popup opens.
            StopSequence();
            Refresh();
        }
        ViewCommandExecutor.ShowCampaignEventPreviewPopup(battle, Menus.CampaignEventMap.SaveBeforeBattleData, HandleOnRaidingFinished, eventCampaignId: _previewed);
    }

    /// <summary>Points of several raids are animated together.</summary>
    private void HandleOnRaidingFinished()
    {
        if (IsHidden()) return;
        // Takes over the saved state before the refresh, so the track first shows the points from
        // before the raids and the sequence then animates the whole gain.
        _before = Menus.CampaignEventMap.GetBeforeBattleData();
        Menus.CampaignEventMap.ResetBeforeBattleData();
        Refresh();
        _sequence = Run(ShowWhatHasChanged());
    }

    private void HandleOnCampaignChosen()
    {
        // The page shows the choice when it is opened again.
        if (this == null || IsHidden()) return;
        Open(Content.Campaign, null);
        // No battle has been fought, so _before is null and the sequence goes on to unlocked
        // heroes and the tutorial or offer.
        _sequence = Run(ShowWhatHasChanged());
    }

    private void HandleOnNeededTapped()
    {
        if (Event.GetCampaignRestrictions(CampaignEventDifficultyMode.Extremis, _previewed)?.RequiredUnits is { } required)
            TooltipManager?.ShowTitleDescription(_neededRow, ArrowPosition.Down, (title, text) => KalnLocalization.CampaignEvent.UnlockCondition(title, text, required));
    }

    // The changes after a battle: first the battle itself, then the points, then the unlocked battles

    private IEnumerator ShowWhatHasChanged()
    {
        // Waiting a frame lets the caller store the routine in _sequence before a path below sets
        // it to null. Otherwise a short run could leave the field set for good, and updates and
        // rewards would wait forever.
        yield return null;
        if (!Event.IsLiveEventVisible())
        {
            // The event is over, and the player has to be told.
            KalnViewLogger.Log(
                "CampaignEventCampaignViewStarSequence(1) data or map is null", KalnCore.LogTopic.CampaignEvent, KalnCore.LogLevel.Info, KalnCore.StackDict.New("_data", Event.GetEventCampaignId(), "_map", _map));
            (_sequence, _before) = (null, null);
            Refresh();
            yield break;
        }
        // The road was locked before the battle and is open now. The note is kept in the menus
        // rather than in the page, and ShowTutorialOrOffer uses it up.
        if (_before is { IsExtremisUnlocked: false } && Event.IsExtremisUnlocked(null)) Menus.CampaignEventMap.IsExtremisOfferDue = true;
        if (Event.GetTieredRewardsProgress()?.HasClaimableReward == true)
        {
            LogStep("CampaignEventCampaignViewStarSequence(2) DisableInteraction");
            // Stays blocked until the end of the sequence, unless StopSequence lifts it earlier.
            AllowTaps(false);
        }
        if (_before?.WasRaiding != true) LogStep("CampaignEventCampaignViewStarSequence(3) GoToSequenceState_ScrollToBattle");
        // The local copy is needed because the field is set to null below while the unlocking
        // still reads the earlier state.
        if (_before is { } before)
        {
            var button = _map.GetButton(before.Config.BattleId);
            yield return new WaitSeconds(BeforeImprovement);
            // Raids skip the improvement of the battle and the unlocking; only their points are
            // animated.
            if (!before.WasRaiding)
            {
                LogStep("CampaignEventCampaignViewStarSequence(4) GoToSequenceState_BattleImproved");
                if (button != null)
                {
                    // The animation returns its own length, so the button is marked as done when
                    // it has ended.
                    yield return new WaitSeconds(button.ShowBattleImprovedAnimation(before));
                    button.ShowAsDone();
                }
            }
            LogStep("CampaignEventCampaignViewStarSequence(5) GoToSequenceState_AnimatePointProgress");
            // With 120 points before and 150 now, 30 fly to the bar. Without a button as a
            // starting point or without a gain, the flight and its wait are left out.
            if (button != null && GetGainedPoints(before) is > 0 and var gained)
            {
                this.LetPointsFly(gained, button.Transform, _progress.Transform, "trophy");
                yield return new WaitSeconds(PointsFlight);
            }
            // Has to be null before ShowMap below, which would otherwise draw the earlier state
            // once more. ShowTrack now moves the bar to the present points.
            _before = null;
            ShowTrack(null);
            if (!before.WasRaiding)
            {
                LogStep("CampaignEventCampaignViewStarSequence(6) GoToSequenceState_UnlockNextLevels");
                // Compares the saved state with the present battles of the same road and animates
                // those that have become available.
                _map.ShowUnlockAnimation(ShowCampaignEventCampaignViewCommand.GetBattlesUnlocked(before, Event.GetBattles(before.Config.Location.DifficultyMode, null)));
                yield return new WaitSeconds(Motion.Slow);
            }
            ShowMap(_previewed, isNear: false);
        }
        if (!_allowsTaps) LogStep("CampaignEventCampaignViewStarSequence(7) EnableInteraction");
        AllowTaps(true);
        // From here on OnFrame may claim rewards and updates of the event refresh the page again.
        _sequence = null;
        if (Event.HasSelectedCampaign()) ViewCommandExecutor.ShowAdditionalUnlockSequencesIfNeeded(ShowTutorialOrOffer, ResourceCategory.PendingHeroUnlocks, true, true);
    }

    private static void LogStep(string step) => KalnViewLogger.Log(step, KalnCore.LogTopic.CampaignEvent, KalnCore.LogLevel.Info);

    /// <summary>
    /// Gives 0 if either state has no progress, so nothing is animated then.
    /// </summary>
    private int GetGainedPoints(BeforeBattleData before) =>
        before.TieredProgressRewardsProgress is { } old && Event.GetTieredRewardsProgress() is { } now ? now.GetTotalPoints() - old.GetTotalPoints() : 0;

    /// <summary>Stops the animation when the player goes on to something else.</summary>
    private void StopSequence()
    {
        // Drops the earlier state together with the routine. If _before stayed, the next fill
        // would show the old points with nothing left to move them on.
        if (_sequence != null) Stop(_sequence);
        (_sequence, _before) = (null, null);
        AllowTaps(true);
    }

    /// <summary>Blocks the resource bar while a reward is about to be claimed.</summary>
    private void AllowTaps(bool allow)
    {
        // Only a real change is passed on, so repeated calls do not disable or enable the bar
        // twice in a row.
        if (allow == _allowsTaps) return;
        _allowsTaps = allow;
        if (allow) ViewCommandExecutor.EnableResourceBarInteraction();
        else ViewCommandExecutor.DisableResourceBarInteraction();
    }

    /// <summary>Offers help for the extremis road when a campaign is chosen, and again when that road is unlocked.</summary>
    private void ShowTutorialOrOffer()
    {
        if (IsHidden()) return;
        // A tutorial takes precedence. This method is registered to run once more at its end, so
        // the offer can still follow.
        if (Event.GetTutorialToTriggerForScreen() is { Length: > 0 } tutorial && Menus.TutorialStarter?.TryStartTutorial(tutorial) == true)
        {
            if (Globals.Get()?.tutorialManager is { } tutorials) tutorials.OnTutorialFinishedOneShot += ShowTutorialOrOffer;
            return;
        }
        string[] campaign = [Event.GetEventCampaignId() ?? ""];
        // The campaign's id marks that the offer had its turn. A newly unlocked extremis road
        // overrides the mark once.
        if (!Menus.CampaignEventMap.IsExtremisOfferDue && Player.FeatureUnlocker.Has(Seen.CampaignEvent, campaign)) return;
        Menus.CampaignEventMap.IsExtremisOfferDue = false;
        // Marked before an offer is looked up, so a campaign without one is not checked at each
        // visit.
        Player.FeatureUnlocker.TryMark(Seen.CampaignEvent, campaign);
        if (ShowCampaignEventBattlePreviewPopupCommand.GetVisibleUnlockOffer(Menus) is { } offer) ViewCommandExecutor.ShowSingleOfferInterstitialPopup(offer, () => { });
    }

    /// <summary>Claims the rewards for the points one after the other, when the bar has reached them and nothing lies over the page.</summary>
    protected override void OnFrame()
    {
        // Waits for the animation after a battle, for anything lying over the page and for the bar
        // itself. _isDue stays set meanwhile, so the claim is made up for later.
        if (!_isDue || _sequence != null || !IsOnTop || _content == Content.CampaignSelection || _progress.ProgressBar.HasPendingAnimation()) return;
        // Cleared before the checks below, so they run once after a fill and not in every frame.
        _isDue = false;
        if (Event.GetTieredRewardsProgress() is not { HasClaimableReward: true } progress || Event.GetTieredRewardEventModuleDataComponent() is not { } track
            || Player.TieredProgressRewardsProgression.GetClaimableRewards(track.uuid) is not [var next, ..]) return;
        // The last reward has the same level as the one before it, while a repeated reward has a new level each time. So both values identify a reward.
        var due = (next, progress.CurrentProgression.level);
        // After a failed claim the next fill finds the same pair and stops here. After a
        // successful one the reward or the level differs, so the next claim goes ahead.
        if (_tried == due) return;
        _tried = due;
        // The refresh in the callback fills the page, which sets _isDue again. That is how several
        // waiting rewards are claimed in turn.
        ViewCommandExecutor.ClaimNextTieredProgressReward(
            track.uuid, _progress.NextReward.Transform, null, _ =>
            {
                if (!IsHidden()) Menus.Refresh();
            }, "UI/BattlePass_Claim_InProgress", "UI/RovarUzaRudido_ConnectingToServer_TooLong", "UI/RovarUzaRudido_ConnectingToServer_Error");
    }
}

/// <summary>The tab of each of the campaign's roads.</summary>
internal static class CampaignEventContentExtensions
{
    /// <summary>
    /// Not the reverse of ToContent for each value: Offer and CampaignSelection both become
    /// Standard, and Standard leads back to Campaign.
    /// </summary>
    public static CampaignEventDifficultyMode ToDifficultyMode(this CampaignEventScreen.Content content) =>
        content == CampaignEventScreen.Content.CampaignExtremis ? CampaignEventDifficultyMode.Extremis : CampaignEventDifficultyMode.Standard;

    public static CampaignEventScreen.Content ToContent(this CampaignEventDifficultyMode mode) =>
        mode == CampaignEventDifficultyMode.Extremis ? CampaignEventScreen.Content.CampaignExtremis : CampaignEventScreen.Content.Campaign;
}
