/*
 * Draws the arena's page and turns taps into requests, while PvpScreenStateMachine chooses the
 * view. Show and HideInternal report to the state machine, whose states call back into the public
 * Show methods. The fields _cover and _tabToShow together decide what is visible, and Arrange
 * applies them to the cover and both tabs. RefreshOpponents and RefreshLeaderboards hold the token
 * of the visit in which they began and check it when an answer comes, because the page may have
 * been left and opened again meanwhile.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<PvpScreen> pvpScreen => field ??= navigation.CreateMenu<PvpScreen>();
}

/// <summary>
/// The arena's page: the player's league and place, the progress to the season's chests, and either the opponents or the ranking. <see cref="PvpScreenStateMachine"/> decides what it shows when.
/// </summary>
[Route(ScreenType.Pvp)]
public sealed class PvpScreen : PageScreen, IOpensAt<RankingPlace>
{
    private const int DuelTabIndex = 0, LeaderboardTabIndex = 1, StepsBetweenRefreshes = 30, ShortestSpin = 500;
    private const string NoConnection = "UI/PvP_Screen_NoConnection";
    private const float Trophy = 236, LoadingSize = 520;

    /// <summary>What covers both tabs.</summary>
    private enum Cover { None, Loading, Error }

    private Cover _cover;
    /// <summary>
    /// Tells HandleRetryTapped which request failed: true repeats the ranking through ShowPanel,
    /// false hands the retry to the state machine.
    /// </summary>
    private bool _hasRankingFailed;
    private int _tabToShow, _counter;
    /// <summary>
    /// _isChoosing is true while ShowPanel sets the tab itself, so that the callback of the tabs
    /// does not call ShowPanel a second time. _isRefreshingOpponents blocks a second paid request
    /// during the first.
    /// </summary>
    private bool _isChoosing, _isRefreshingOpponents;

    /// <summary>Whether the ranking was loaded during an earlier visit.</summary>
    private bool _isRankingOld;
    /// <summary>
    /// Replaced by Renew at each Show and each hide. Methods that wait must take the token before
    /// their first await, or they would get that of a later visit.
    /// </summary>
    private CancellationTokenSource _cancelAsyncTasksOnHide = new();

    private SceneObject _seasonGroup = null!;
    private Image _emblem = null!;
    private TextLabel _league = null!, _place = null!, _rating = null!, _seasonInfo = null!;
    private PvpLeagueChangeStyle _leagueChange = null!;
    private Countdown _seasonClock = null!;
    private SceneObject _clockGroup = null!;
    private Button _info = null!;
    private StaminaTokensWidget _tokens = null!;
    private UI_Tabs _tabs = null!;
    private LoadingViewManager _loading = null!;
    private PvpDuelScreen _duels = null!;
    private PvpLeaderboardScreen _leaderboard = null!;

    private IPvpProgression Arena => Menus.Player.pvpProgression;
    private PvpScreenStateMachine StateMachine => Menus.pvpScreenStateMachine;

    protected override string Title => "UI/GameMode_Screen_Pvp_Title";
    protected internal override IReadOnlyList<ResourceBarContentType> Resources => WithAmmoForDuels;

    /// <summary>Opens the ranking. Otherwise the last tab is kept.</summary>
    public void OpenAt(RankingPlace place)
    {
        // This just notes the tab; it becomes visible when ShowPanel next runs, normally through
        // the state machine during Show.
        if (place.ShowLeaderboard) _tabToShow = LeaderboardTabIndex;
    }

    public override void Show()
    {
        // The order matters: the state machine may call ShowPanel at once, and that reads
        // _isRankingOld and starts requests with the current token. Both must therefore be renewed
        // before OnShowPvpScreen, and base.Show must come first too, as the states ask whether the
        // page is hidden.
        Renew();
        _isRankingOld = true;
        base.Show();
        StateMachine.OnShowPvpScreen();
        if (Menus.Player.FeatureUnlocker is var known && known.GetGlobalTutorials()?.AfterOpeningArena is { Length: > 0 } tutorial && !known.HasSeenTutorial(tutorial)) Menus.TutorialStarter?.TryStartTutorial(tutorial);
    }

    protected override void HideInternal()
    {
        base.HideInternal();
        Renew();
        _duels.Hide();
        StateMachine.OnHidePvpScreen();
    }

    protected override void OnFixedStep()
    {
        // The counter stands still while the page is hidden, because the first condition returns
        // before the increment. While visible, steps 30, 60, 90 and so on ask the state for a
        // refresh.
        if (IsHidden() || ++_counter % StepsBetweenRefreshes != 0) return;
        StateMachine.OnTimedRefresh();
    }

    // Calls of the state machine

    public void ShowFullScreenLoading() => ShowCover(Cover.Loading);
    public void ShowError() => ShowError(hasRankingFailed: false);
    /// <summary>
    /// The cover is not simply removed. With the duels tab open, ShowPanel asks the present state,
    /// which may choose a cover of its own; with the ranking open, the cover depends on whether its
    /// data are there.
    /// </summary>
    public void HideFullscreenLoadingOrErrorState() => ShowPanel();
    /// <summary>
    /// Passing the stored tab makes the old and new index equal, so a loaded ranking is requested
    /// again just when _isRankingOld is set.
    /// </summary>
    public void ShowPanel() => ShowPanel(_tabToShow);
    public void ShowDuelsScreen() => ShowCover(Cover.None);
    public void ShowSeasonRunning() => ShowSeason(isRunning: true);
    public void ShowSeasonEnding() => ShowSeason(isRunning: false);
    public void ShowSeasonEndReward() => ShowSeason(isRunning: false);
    public void ShowSeasonDidEnd() => ShowSeason(isRunning: false);
    public void ShowOpponentRefreshSpinner() => _duels.ShowOpponentRefreshSpinner();
    public void ShowTierProgress() => _duels.ShowRatingIncrease();
    public void ShowTierReward() => ViewCommandExecutor.ShowPvpTierRewardCommand(_duels);
    public void UpdatePvpEncounters(List<PvpEncounterProgressionData>? encounters) => _duels.UpdatePvpEncounters(encounters);

    public bool IsDuelTabOpen() => _tabToShow == DuelTabIndex;
    public bool IsLeaderboardTabOpen() => _tabToShow == LeaderboardTabIndex;

    public void RefreshLeaderboardsIfOpen()
    {
        if (!IsLeaderboardTabOpen()) return;
        // The cover is shown first, as the answer may come during the call.
        ShowCover(Cover.Loading);
        // Forced, because an earlier ranking may belong to the season whose reward has just been
        // shown.
        RefreshLeaderboards(showLoadingView: true, forceRefresh: true);
    }

    public void ShowPanel(int index)
    {
        var before = _tabToShow;
        // Stored before the callbacks below, since IsDuelTabOpen, IsLeaderboardTabOpen and Arrange
        // read it.
        _tabToShow = index;
        _isChoosing = true;
        _tabs.SetActiveTab(index);
        _isChoosing = false;
        if (index == DuelTabIndex)
        {
            // The state decides what covers the duels: a running season shows them, while the
            // error state puts its error back.
            StateMachine.OnShowDuelsTab();
            return;
        }
        // The full cover is needed just when there is no ranking to show. While a season is ending
        // or has ended none is requested, so a cover would wait for nothing.
        var isLoading = !_leaderboard.HasData && !IsSeasonEndingOrDidEnd;
        // Three cases lead to a request: no data, a change of tab, or the first look in this
        // visit. For example, going from tab 0 to 1 with data present reloads without a cover;
        // choosing tab 1 again afterwards requests nothing.
        if (isLoading || (before != index || _isRankingOld) && !IsSeasonEndingOrDidEnd)
        {
            // Cleared before the request, because its end may call ShowPanel again, which would
            // otherwise start another one.
            _isRankingOld = false;
            RefreshLeaderboards(isLoading, forceRefresh: false);
        }
        // While the reward of a season waits, the tab shows when the next season begins.
        ShowCover(isLoading && Arena.GetSeasonCycleStep() != PvpSeasonCycleStep.PendingSeasonEndReward ? Cover.Loading : Cover.None);
    }

    /// <summary>Updates the league, the place, the rating and the remaining time.</summary>
    public void UpdateSeason()
    {
        // Without league data the season is taken as null, which hides the whole head row and
        // skips the updates below that need a season.
        var season = Arena.HasLeagueData() ? Arena.GetCurrentSeason() : null;
        _seasonGroup.SetActive(season != null);
        if (season == null) return;
        UpdateLeagueEmblem(season);
        UpdatePlayerPosition(season);
        _rating.Text = Numbers.Write(Arena.GetActualRating());
        _seasonInfo.Say(KalnLocalization.Ui.Pvp_Season, season.GetSeasonNumber());
        UpdateClockForSeasonRunning(season);
    }

    private void UpdateLeagueEmblem(ISeason season)
    {
        _emblem.Sprite = LeagueLook.EmblemOf(season.GetLeagueVisualId());
        _league.Say(KalnLocalization.PvP.LeagueName, season.GetLeagueVisualId() ?? "").In(LeagueLook.ColorOf(season.GetLeagueVisualId()));
    }

    private void UpdatePlayerPosition(ISeason season)
    {
        var status = season.GetPlayerLeagueChangeStatus();
        // Positions count from zero, so 0 is written as place 1. Null means that the player has no
        // visible place, and the unranked text is used. The status is part of the text's key, so a
        // new status needs a text of its own.
        if (season.GetVisiblePosition() is { } position) _place.Say($"UI/PVP_Screen_Place_{status}", ("PLACE", position + 1));
        else _place.Say("UI/PvP_Screen_YourPosition_Unranked");
        _place.In(status switch { LeagueChangeStatus.Up => "green+15", LeagueChangeStatus.Down => "enemy+35", _ => "muted+30" });
        _leagueChange.SetLeagueChange(status switch
        {
            LeagueChangeStatus.Up => PvpLeagueChange.up, LeagueChangeStatus.Down => PvpLeagueChange.down, LeagueChangeStatus.Stay => PvpLeagueChange.stay, _ => PvpLeagueChange.missed,
        });
    }

    private void UpdateClockForSeasonRunning(ISeason season)
    {
        var isRunning = Arena.GetSeasonCycleStep() == PvpSeasonCycleStep.Running;
        _clockGroup.SetActive(isRunning);
        // The clock runs to one second after the season's end: for an end at 12:00:00 it counts to
        // 12:00:01. Outside a running season it gets null, and its group is hidden above.
        _seasonClock.Show(
            isRunning ? season.GetSeasonEndOn().AddSeconds(1) : null, Menus.Player.TimeSource,
            (label, first, second) => KalnLocalization.Ui.Pvp_SeasonClock(label, season.GetSeasonNumber(), first, second, isShort: true));
    }

    // Building the page

    protected override void Build()
    {
        var head = Row(Head, 24);
        _seasonGroup = head.SceneObject;
        _emblem = Picture(null, head, Align.MiddleCenter, 0, 0, Trophy, Trophy).Flow();
        _emblem.Tell(ExplainLeague);
        var words = Stack(head, 8).Grow();
        var league = Row(words, 12);
        _league = Text("", "display", league).Rim(4).Grow();
        (_league.MinSize, _league.MaxSize, _league.Alignment) = (44, 92, Align.MiddleLeft);
        _info = Act("", "button.icon", league, ExplainArena, "info").TellAtRest(ExplainArena);
        var rating = Row(Row(words), 8, "pill").Tell(() => Explain(_rating, KalnLocalization.Tooltips.PvP_RatingPoints));
        rating.Padding = new(14, 18, 6, 6);
        Text("UI/PvP_Tooltip_RatingPoints_Title", "body", rating).In("muted+30").Wrap = false;
        _rating = Text("", "number", rating);
        var place = Row(words, 8);
        _leagueChange = PvpLeagueChangeStyle.Create(place, 36);
        _place = Text("", "body", place).Grow().Tell(() =>
        {
            // A tap first tries to scroll the ranking to the player; the explanation is the
            // fallback when that returns false. Resting on the text explains it directly.
            if (!_leaderboard.TryScrollToYourPosition()) Explain(_place, KalnLocalization.Tooltips.PvP_Position);
        }).TellAtRest(() => Explain(_place, KalnLocalization.Tooltips.PvP_Position));
        var clock = Row(words);
        _clockGroup = clock.SceneObject;
        _seasonInfo = Text("", "body", clock).In("muted+30");
        _seasonClock = Countdown.On(CooldownClock.Pill(clock));
        _tokens = StaminaTokensWidget.Create(words, 400, new PvpTokenWidgetVisuals());
        _tokens.Init(Arena.GetBattleTokenProgression(), TooltipManager);
        var tiers = PvpTierProgressBar.Create(Head);
        tiers.Init(GuiId, ViewCommandExecutor, TooltipManager, WidgetPool);

        _tabs = UI_Tabs.Create(Body, tab =>
        {
            // Lets through just changes that did not come from ShowPanel itself.
            if (!_isChoosing) ShowPanel(tab);
        }, "UI/PVP_Screen_Duels", "UI/PVP_Screen_Ranking");
        _loading = LoadingViewManager.Create(Shape.New<RectTransform>("Waiting", "", Body).Size(0, LoadingSize), LoadingSize);
        _loading.Init(GuiId, WidgetPool, HandleRetryTapped);
        _loading.OfflineTerm = NoConnection;
        // The duels get the tier bar that was built into the head above, so the bar has to exist
        // before them.
        _duels = PvpDuelScreen.Create(Body, this, Menus, tiers, OnRefreshOpponents);
        _leaderboard = PvpLeaderboardScreen.Create(Body, this, Menus);
    }

    protected override void Fill()
    {
        UpdateSeason();
        _tokens.Show();
        _duels.Fill();
        _leaderboard.Fill();
        // Comes last, so that the current cover and tab are applied again after both tabs have
        // been filled.
        Arrange();
    }

    private void ShowCover(Cover cover)
    {
        _cover = cover;
        Arrange();
    }

    private void ShowSeason(bool isRunning)
    {
        UpdateSeason();
        _leaderboard.ShowSeason(isRunning);
        _duels.ShowSeason(isRunning);
        Refresh();
    }

    private void Arrange()
    {
        // The parent is the "Waiting" box made in Build, which is switched together with the
        // loading view inside it.
        _loading.Transform.Parent!.SceneObject.SetActive(_cover != Cover.None);
        // A tab needs both conditions: it is the chosen one and nothing covers it. At most one of
        // the two tabs is therefore visible.
        _duels.SetVisible(_cover == Cover.None && IsDuelTabOpen());
        _leaderboard.SetVisible(_cover == Cover.None && IsLeaderboardTabOpen());
        if (_cover == Cover.None) _loading.SetLoadingState(false);
        else if (_cover == Cover.Error) _loading.SetLoadingState(false, "UI/PvP_Screen_ServerError", showRetryButton: true, immediately: true);
        else _loading.SetLoadingState(
            true, Menus.Services?.clientApi.WasLastGameEventError() == true ? NoConnection : IsLeaderboardTabOpen() ? "UI/LiveEventLeaderboard_Loading" : "UI/PvP_Screen_Loading", immediately: true);
    }

    private void ShowError(bool hasRankingFailed)
    {
        // Set before the cover appears, as the retry button on it relies on this value. The public
        // ShowError resets it to false, so an earlier ranking failure does not misdirect a later
        // retry.
        _hasRankingFailed = hasRankingFailed;
        ShowCover(Cover.Error);
    }

    private void HandleRetryTapped()
    {
        if (_hasRankingFailed) ShowPanel();
        else StateMachine.OnRetryConnectionTapped();
    }

    private void ExplainArena() => Explain(_info, KalnLocalization.Tooltips.PvpScreenInfo, ArrowPosition.Up);

    /// <summary>Explains the league, and how to rise or fall.</summary>
    private void ExplainLeague()
    {
        if (Arena.GetCurrentSeason() is not { } season) return;
        // A league without configuration, or one from which nobody can be promoted, gets just its
        // name. Otherwise the text also gives the position needed to rise.
        if (Arena.GetPvpLeagueConfigData(season.GetLeagueIndex()) is not { } league || !league.CanPlayerBePromoted())
            TooltipManager?.ShowDescription(_emblem.SceneObject, ArrowPosition.Up, name => KalnLocalization.PvP.LeagueName(name, season.GetLeagueVisualId() ?? ""));
        else Explain(_emblem, (name, text) =>
        {
            KalnLocalization.PvP.LeagueName(name, season.GetLeagueVisualId() ?? "");
            text.Show("UI/PVP_Screen_Info_Rise", ("POSITION", league.overPositionPromoted));
        }, ArrowPosition.Up);
    }

    private void Explain(Component source, ShowTitleDescriptionCallback text, ArrowPosition arrow = ArrowPosition.Down) => TooltipManager?.ShowTitleDescription(source.SceneObject, arrow, text);

    // Requests to the server

    private bool IsSeasonEndingOrDidEnd => Arena.GetSeasonCycleStep() is PvpSeasonCycleStep.Ending or PvpSeasonCycleStep.DidEnd;

    private void Renew()
    {
        // The old source is cancelled before it is replaced, since running methods still hold its
        // token. The flag is reset here because a cancelled RefreshOpponents leaves it alone.
        _cancelAsyncTasksOnHide.Cancel();
        _cancelAsyncTasksOnHide = new();
        _isRefreshingOpponents = false;
    }

    /// <summary>Loads other opponents. Does nothing while they are being loaded or without a connection, so that the player does not pay for nothing.</summary>
    private void OnRefreshOpponents(Component button)
    {
        if (_isRefreshingOpponents) return;
        // Comparing with false lets the request go on when Services is null; just a definite
        // offline answer stops it.
        if (Menus.Services?.connectionService.IsOnline() == false) FlyoutManager.ShowGenericMessage("UI/Generic_NotConnection_Flyout", button.SceneObject);
        else RefreshOpponents();
    }

    private async void RefreshOpponents()
    {
        var token = _cancelAsyncTasksOnHide.Token;
        _isRefreshingOpponents = true;
        try
        {
            // The token is checked after the wait for the player's resources, so that leaving the
            // page in that time starts no request to refresh opponents.
            if (!await ViewCommandExecutor.CanSpendResources(ResourceType.gems, Arena.GetRefreshOpponentsCost()) || token.IsCancellationRequested)
            {
                StateMachine.DetermineStateFromPvpData();
                return;
            }
            _duels.ShowOpponentRefreshSpinner();
            var result = await TaskUtils.MinDuration(new(ShortestSpin), Arena.RefreshOpponentsAsync(), time => Clock.Delay((float)time.TotalSeconds));
            if (token.IsCancellationRequested) return;
            // Stands before the error check, so the menus are refreshed after a failed request as
            // well.
            Menus.Refresh();
            if (result.HasError())
            {
                StateMachine.GoToState<ErrorState>();
                return;
            }
            // The opponents must be handed over explicitly: during a running season the next call
            // finds the same state and leads just to Stay, which draws nothing.
            StateMachine.UpdateFromPvpData(result.Data.pvpEncounters);
            StateMachine.DetermineStateFromPvpData();
        }
        catch (Exception e)
        {
            Log.Exception(e);
            // After an exception the loading cover has to be replaced by the error.
            if (!token.IsCancellationRequested) StateMachine.GoToState<ErrorState>();
        }
        finally
        {
            // After a cancellation the flag may already belong to a request of a later visit.
            // Clearing it here would allow two at once.
            if (!token.IsCancellationRequested) _isRefreshingOpponents = false;
        }
    }

    private async void RefreshLeaderboards(bool showLoadingView, bool forceRefresh)
    {
        var token = _cancelAsyncTasksOnHide.Token;
        try
        {
            // Emptied before the request, so that HasData is false if it fails and
            // TellRankingFailed shows the error instead of an old ranking.
            if (showLoadingView) _leaderboard.ResetData();
            // Both requests are started before either is awaited, so they run side by side. An
            // error in one rejects both answers.
            var (trophies, ranking) = (Arena.RequestTrophyLeaderboardAsync(), Arena.RequestLeaderboardAsync(forceRefresh));
            var (trophyResult, result) = (await trophies, await ranking);
            if (token.IsCancellationRequested) return;
            if (trophyResult.HasError() || result.HasError())
            {
                TellRankingFailed();
                return;
            }
            UpdateSeason();
            _leaderboard.UpdateFromLeaderboards(result.Data!, trophyResult.Data!);
            // Goes through the stored tab: a player who has changed to the duels meanwhile stays
            // there, and the ranking is ready for later.
            if (showLoadingView) ShowPanel();
        }
        catch (Exception e)
        {
            Log.Exception(e);
            if (!token.IsCancellationRequested) TellRankingFailed();
        }
    }

    /// <summary>Tells that loading has failed. The old ranking stays visible.</summary>
    private void TellRankingFailed()
    {
        _leaderboard.CloseWaitingHallOfFame();
        // With an old ranking, or with the duels open, the failure stays silent. If there are no
        // data, opening the ranking tab asks again, unless the season is ending or has ended.
        if (!_leaderboard.HasData && IsLeaderboardTabOpen()) ShowError(hasRankingFailed: true);
    }
}

/// <summary>The colours of leagues.</summary>
public static class LeagueLook
{
    /// <summary>
    /// Null and unlisted leagues fall through to gold here and in EmblemOf. A new league has to be
    /// added to both, as they use different shades.
    /// </summary>
    public static string ColorOf(string? league) => league switch { "Copper" => "enemy-5", "Bronze" => "goldLow-5", "Silver" => "text-20", "Platinum" => "cyan", _ => "gold" };
    public static Sprite EmblemOf(string? league) => Art.ThingArt.Get("trophy", league switch { "Copper" => "enemy-35", "Bronze" => "goldLow-35", "Silver" => "common", "Platinum" => "cyan", _ => "gold" }, 256);
}
