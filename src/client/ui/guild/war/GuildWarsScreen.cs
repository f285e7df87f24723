using Art;
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<GuildWarsScreen> guildWarsScreen => field ??= navigation.CreateMenu<GuildWarsScreen>();

    /// <summary>Whether players are neither invited to wars nor told what is missing for them.</summary>
    public bool Cheat_DisableEligibilityPopup { get; set; }

    /// <summary>Whether all members take part at once in a war that a tester starts.</summary>
    public bool Cheat_AutoOptIn { get; set; } = true;
}

/// <summary>The page of the guild war: the scores, the next steps and latest events, the ranking of all guilds, and the shop for war coins.</summary>
[Route(ScreenType.GuildWars)]
public sealed class GuildWarsScreen : PageScreen, IOpensAt<GuildWarPlace>, IConnectionStatusListener, IGuildWarsStateChangedListener
{
    public enum GuildWarsScreenTab { Overview = 0, Leaderboard = 1, Shop = 2 }

    /// <summary>The time until the next update, when no change is scheduled.</summary>
    private static readonly TimeSpan _usualWait = TimeSpan.FromMinutes(1);

    /// <summary>The delay after a scheduled change, by which time the server knows of it as well.</summary>
    private static readonly TimeSpan _afterChange = TimeSpan.FromMilliseconds(100);

    internal const string Ambience = "guildwars_main_screen";
    private const float ListHeight = 860, AroundList = 160, ButtonHeight = 140, SeasonHeight = 76, ScoresWidth = 800;

    private readonly IntervalScheduler _everySecond = new(1);
    private PageStage _stage = null!;
    private SceneObject? _land;
    private (string?, string?) _armies = ("", "");
    private HorizontalLayout _scores = null!;
    private GuildWarsVsWidget _vs = null!;
    private SceneObject _preparation = null!;
    private ConnectivityChecker _connection = null!;
    private TextLabel _enlisted = null!, _seasonPlace = null!;
    private GuildWarsTimer _phase = null!;
    private GuildWarsSwitchPlayerWidget.SwitchPlayerData? _playerDataToSwitch;
    private HorizontalLayout _seasonChest = null!;
    private Image _seasonChestImage = null!;
    private ChestId? _currentSeasonChestId;
    private int? _seasonOfChest;
    private DailyProgressWidget _season = null!;
    private UI_Tabs _tabs = null!;
    private RectTransform _scroll = null!;
    private GuildWarsMainView _main = null!;
    private GuildWarsLeaderboardView _leaderboard = null!;
    private GuildWarsShopView _shop = null!;
    private Button _continue = null!;
    private TextLabel _continueText = null!;
    private GuildWarPlace? _opening;
    private DateTime? _changesAt;
    private int _showing;
    private bool _isTellingResults;

    /// <summary>The status of the war at the last invitation. The invitation is not repeated when the player returns from the map, but at the next visit.</summary>
    private GuildWarsStatus? _invitedIn;

    protected override string Title => "UI/GuildWars_GameModeButton_Title";
    protected internal override IReadOnlyList<ResourceBarContentType> Resources => WithAmmoOrEnergy(ResourceBarContentType.GuildWarCurrency);

    private UserProgression Player => Menus.Player;
    private IGuildWarProgression Seasons => Player.GuildWarProgression;
    private (IGuildWarsSharedState? War, GuildWarsStatus Status) Current => Player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState();
    private GuildWarsScreenTab ChosenTab => (GuildWarsScreenTab)_tabs.CurrentTab;

    public void OpenAt(GuildWarPlace place) => _opening = place;

    public override void Show()
    {
        var place = _opening;
        _opening = null;
        if (!Player.FeatureUnlocker.HasUnlockedGuildWar() && !Player.FeatureUnlocker.IsCheatModeEnabled())
        {
            ViewCommandExecutor.ToBattleTab(true);
            Menus.FlyoutManager.ShowGenericMessage(text => KalnLocalization.GuildWars.GameModeButton_Locked(text, GuildWarsCommandHelper.GetPowerLevelNeeded(Player)), Menus.gameModes.Get()!.SceneObject);
            // The rewards of earlier wars can be collected all the same.
            TellResults(isUpdate: true);
            return;
        }
        // Leaving the map also ends the move of a member.
        ClearSwitchPlayerData();
        if (Menus.guildWarsWarView.GetScreenStatus() != ScreenStatus.Enabled) _invitedIn = null;
        Player.GuildWarsSharedStateFetcher.Listen(this, true);
        var tab = place is { GoToShop: true } ? GuildWarsScreenTab.Shop : GuildWarsScreenTab.Overview;
        // When the page is open already and its tab changes, the change itself logs the new view.
        if (IsHidden() || ChosenTab == tab) TellView(tab);
        _tabs.SetActiveTab((int)tab);
        _scroll.Get<ScrollRect>()!.ScrollToTop();
        base.Show();
        Menus.Services?.connectionService.RegisterListener(this);
        UpdateOnlineUI(Menus.Services?.connectionService.IsOnline() != false);
        QMLogger.LogDebug("guildwars screen with sound should trigger now...");
        MarkAsSeen();
        FetchCurrentPotentialSeasonReward();
        // If the player has left while results were shown, the others follow now.
        _isTellingResults = false;
        if (place is { GoToShop: true } and not { ProductId: null, DisplayLocation: null }) _shop.ScrollShopToOffers(place.ProductId, place.DisplayLocation);
        TellResults(isUpdate: false);
        // After a battle the map opens for the next attack.
        if (place is { ComesFromBattle: true } && Current.Status == GuildWarsStatus.War) ViewCommandExecutor.ShowGuildWarsFrontline(FrontLineAffiliation.Enemy);
    }

    /// <summary>Remembers the member for whom a leader is looking for another place, on the map and in its zones.</summary>
    public void SetSwitchPlayerData(GuildWarsSwitchPlayerWidget.SwitchPlayerData data) => _playerDataToSwitch = data;

    /// <returns>Null unless a leader is moving a member.</returns>
    public GuildWarsSwitchPlayerWidget.SwitchPlayerData? GetSwitchPlayerData() => _playerDataToSwitch;
    public void ClearSwitchPlayerData() => _playerDataToSwitch = null;

    protected internal override void PlayAmbience(SoundPlayer sounds) => sounds.OnGuildWarsScreen(Ambience);

    internal void ShowTab(GuildWarsScreenTab tab) => _tabs.SetActiveTab((int)tab);

    /// <summary>Shows whether there is a connection, without which the war can't be reached.</summary>
    public void UpdateOnlineUI(bool isOnline) => _connection.Show(isOnline);
    public void HandleOnConnectionStatusChanged(bool isOnline) => UpdateOnlineUI(isOnline);

    public void HandleOnGuildWarsStateChanged()
    {
        if (IsHidden()) return;
        Menus.Refresh();
        TellResults(isUpdate: true);
    }

    protected override void HideInternal()
    {
        _showing++;
        Menus.Services?.connectionService.DeregisterListener(this);
        (_changesAt, _currentSeasonChestId) = (null, null);
        Player.GuildWarsSharedStateFetcher.Listen(this, false);
        _vs.Hide();
        base.HideInternal();
    }

    /// <summary>While a leader moves a member the page is kept, as it remembers that member.</summary>
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => _playerDataToSwitch == null ? KalnClient.HasImplementedUnloadBehavior.Yes : KalnClient.HasImplementedUnloadBehavior.No;

    protected override void UnloadInternal()
    {
        Destroy(_stage.SceneObject);
        base.UnloadInternal();
    }

    protected override void OnDestroyed()
    {
        if (!Globals.ApplicationQuit && Menus?.Player != null) Player.GuildWarsSharedStateFetcher.Listen(this, false);
        Menus?.Services?.connectionService.DeregisterListener(this);
        base.OnDestroyed();
    }

    // Building the page

    protected override PageStage BuildStage() => _stage = PageStage.Open(Head, CampaignLand.Mood, CampaignLand.Ambient);

    protected override void Build()
    {
        var top = Stack(Head, 12);
        _scores = Row(top);
        _scores.ChildAlignment = Align.MiddleCenter;
        _vs = GuildWarsVsWidget.Create(_scores, ScoresWidth);
        _vs._widgetPool = WidgetPool;
        _connection = GuildWarsCommandHelper.AddOfflineSign(top);
        var facts = Row(top, 12);
        facts.ChildAlignment = Align.MiddleCenter;
        var preparation = Row(facts, 12, "pill");
        (preparation.Padding, _preparation) = (new(14, 20, 6, 6), preparation.SceneObject);
        Sign("people", "own+35", preparation, 38);
        _enlisted = Text("", "body", preparation);
        _phase = GuildWarsTimer.Create(facts);
        var prize = Row(top);
        prize.ChildAlignment = Align.MiddleCenter;
        _seasonChest = Row(prize, 10, "pill").Tap(HandleOnSeasonChestClicked).NameAtRest("UI/GuildWars_SeasonChest", "UI/GuildWars_SeasonChest_Text");
        (_seasonChest.Padding, _seasonChest.SceneObject.Name) = (new(20, 10, 2, 2), "SeasonChest");
        _seasonPlace = Text("", "body", _seasonChest);
        _seasonChestImage = Picture(null, _seasonChest, Align.MiddleCenter, 0, 0, 56, 56).Flow();

        // The background reaches beyond the edges of the window.
        var ground = Shape.New<Image>("Ground", "sheet", Body).Stretch(-PageLayout.Edge - 12, -PageLayout.Edge - 12, -PageLayout.Edge - 12, -16);
        (ground.SceneObject.Add<LayoutElement>().Ignore, ground.RaycastTarget) = (true, true);
        _tabs = UI_Tabs.Create(Body, HandleOnTabClicked, "UI/GuildWars_Tab_Overview", "UI/PVP_Screen_Ranking", "UI/GuildWars_Tab_Shop");
        _tabs.Follow((int)GuildWarsScreenTab.Shop, Player.ImprovementCalculator.GetForGuildWarShopTab);
        _season = DailyProgressWidget.Create(Body, Player.TimeSource);
        var list = Scroll(Body);
        _scroll = (RectTransform)list.RectTransform.Parent!;
        _main = GuildWarsMainView.Create(list, this, Menus);
        _leaderboard = GuildWarsLeaderboardView.Create(list, this, Menus);
        _shop = GuildWarsShopView.Create(list, this, Menus);
        _continue = Act("UI/GuildWars_MainView_Attack_Button", "button.green", Body, HandleOnContinueClicked, "sword").Main();
        _continueText = _continue.GetInChildren<TextLabel>(inactive: true)[0];
        ImprovementWidget.SetUp(_continue, Player.ImprovementCalculator.GetForGuildWarContinueButton, showNumber: false);
    }

    protected override void Fill()
    {
        var (war, status) = Current;
        var isInWar = war != null && Player.guildProgression.IsInGuild();
        // The ranking and the shop don't show the scores of this war.
        var isOverview = ChosenTab == GuildWarsScreenTab.Overview;
        _vs.SceneObject.SetActive(isOverview && status == GuildWarsStatus.War);
        if (isOverview && status == GuildWarsStatus.War) _vs.Show(GuildWarsCommandHelper.CreateVsData(war!, ViewCommandExecutor, TooltipManager, isUpdate: true));
        _preparation.SetActive(isOverview && status == GuildWarsStatus.Preparation);
        var (enlisted, all) = GuildWarsCommandHelper.GetEnlistedMemberCounts(war);
        _enlisted.Say(KalnLocalization.GuildWars.PreparationPhase_EnlistedMembers, enlisted, all);
        ShowTime(war, status);
        _phase.Transform.Parent!.SceneObject.SetActive(isOverview && war != null);
        _phase.SceneObject.SetActive(isInWar);
        // The chest belongs to an earlier season when the next one has begun.
        _seasonChest.SceneObject.SetActive(_currentSeasonChestId != null && _seasonOfChest == Seasons.GetCurrentSeason());
        ShowArmies(war);
        FitHead(Fit);

        if (Seasons.GetSeasonTimePassed() > TimeSpan.Zero) _season.Show(Seasons.GetSeasonTimePassed, Math.Max(0, Seasons.GetSeasonDurationInDays() - 1), "UI/GuildWars_SeasonDay");
        else _season.Hide();
        _main.SceneObject.SetActive(ChosenTab == GuildWarsScreenTab.Overview);
        _leaderboard.SceneObject.SetActive(ChosenTab == GuildWarsScreenTab.Leaderboard);
        _shop.SceneObject.SetActive(ChosenTab == GuildWarsScreenTab.Shop);
        if (ChosenTab == GuildWarsScreenTab.Overview) _main.Fill(war, status);
        else if (ChosenTab == GuildWarsScreenTab.Leaderboard) _leaderboard.Fill();
        else _shop.Fill();
        _continue.SceneObject.SetActive(isOverview && isInWar);
        _continue.Style(status == GuildWarsStatus.Preparation ? "button.turquoise" : "button.green").Main();
        KalnLocalization.GuildWars.MainView_ContinueButton(_continueText.Get<Localize>()!, status, war?.GetMyWarZone() != null);
    }

    private void Fit(float width)
    {
        // In a wide window the scores keep away from the edge of the background.
        var edge = PageLayout.IsWide ? PageLayout.Edge + 12 : 0;
        _scores.Padding = new(0, edge, 0, 0);
        _vs.Fit(width - edge);
        // In a narrow window the armies stand below the texts.
        if (PageLayout.IsWide) _stage.Look(new(0, 7.5f, -9), new(0, 3.6f, 5.4f), 34, 1.1f);
        else _stage.Look(new(0, 7.5f, -9), new(0, 6.6f, 5.4f), 45, 1.1f);
    }

    protected override void OnLateFrame()
    {
        // In a narrow window the armies have the upper part. In a wide one the list uses the whole height beside them.
        var height = (PageLayout.IsWide ? RectTransform.Rect.Height - PageLayout.Above - 3 * PageLayout.Edge - AroundList : ListHeight) - (_continue.SceneObject.ActiveSelf ? ButtonHeight : 0)
            - (_season.SceneObject.ActiveSelf ? SeasonHeight : 0);
        if (_scroll.Get<LayoutElement>()?.PreferredHeight != height) _scroll.Size(0, height);
        base.OnLateFrame();
    }

    /// <summary>Shows the best hero of each side.</summary>
    private void ShowArmies(IGuildWarsSharedState? war)
    {
        var own = Player.UnitProgression.GetUnlockedUnits().MaxBy(it => it.GetPower())?.Id;
        var enemy = war?.GetTeamData(FrontLineAffiliation.Enemy)?.defendingFrontline.GetAllWarZones().SelectMany(zone => zone.GetParts()).SelectMany(part => part.warZoneSlots ?? [])
            .SelectMany(slot => slot.defendingUnits ?? []).Where(unit => !unit.isNpc).MaxBy(unit => unit.power)?.unitInfo.id;
        if (_armies == (own, enemy)) return;
        foreach (var id in new[] { _armies.Item1, _armies.Item2 }) if (id is { Length: > 0 }) UnitArt.ForgetLarge(id);
        _armies = (own, enemy);
        if (_land != null) EngineObject.Destroy(_land);
        _land = null;
        _stage.Bring(Task.WhenAll(PlaceArt.Prepare("mars"), UnitArt.Prepare(new[] { own, enemy }.OfType<string>().Select(UnitArt.Look), isLarge: true)), () =>
        {
            (int, int)[] road = [(-3, 1), (-1, 2), (1, 2), (3, 1)];
            _land = PlaceArt.Country("mars", road.SkipLast(1).Select((stop, i) => (stop, road[i + 1], true)), 3);
            _land.Transform.SetParent(_stage.Transform, false);
            if (own != null) CampaignLand.Stand(UnitArt.LargeModel(UnitArt.Look(own)), _land, PlaceArt.At(-1, 2), 1.7f, 130);
            if (enemy != null) CampaignLand.Stand(UnitArt.LargeModel(UnitArt.Look(enemy)), _land, PlaceArt.At(1, 2), 1.7f, 230);
        });
        _stage.Camera.Background = Color.Rgb(0x707991);
    }

    // Updates by time

    private void ShowTime(IGuildWarsSharedState? war, GuildWarsStatus status)
    {
        var left = war?.GetTimeLeft() ?? Seasons.GetScheduledPhaseTimeLeft();
        TimeSpan? next = null;
        Offer(Seasons.GetSeasonTimePassed() > TimeSpan.Zero ? null : Seasons.GetTimeTilNextSeasonStart());
        if (Seasons.IsWaitingForPreparationPhase(out var wait)) Offer(wait);
        if (Seasons.IsWaitingForWarPhase(out wait)) Offer(wait);
        if (Seasons.IsWaitingForEndOfSeason(out wait)) Offer(wait);
        Offer(left);
        var now = Player.TimeSource.GetServerTimeUtcAsDateTime();
        _changesAt = now + (next ?? _usualWait) + _afterChange;
        _phase.Show(war == null ? null : left, status, Player.TimeSource);

        void Offer(TimeSpan? time)
        {
            if (time is { } span && !(next <= span)) next = span;
        }
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (_changesAt is not { } at || !_everySecond.IsScheduled() || Player.TimeSource.GetServerTimeUtcAsDateTime() < at) return;
        _changesAt = null;
        var isRanking = ChosenTab == GuildWarsScreenTab.Leaderboard;
        if (isRanking) HandleOnTabClicked((int)ChosenTab);
        else TellView(ChosenTab);
        // The next season may have begun.
        MarkAsSeen();
        FetchCurrentPotentialSeasonReward();
        Menus.Refresh();
        // While the player reads the ranking there is no invitation to the next war.
        TellResults(isUpdate: isRanking);
    }

    // Results of wars

    /// <summary>Shows the results one after the other. As claiming one changes the state, a call while they are shown does nothing.</summary>
    /// <param name="isUpdate">Whether the page was open already. Results also appear on the pages above it then, but no invitation.</param>
    internal void TellResults(bool isUpdate)
    {
        if (_isTellingResults) return;
        _isTellingResults = true;
        ViewCommandExecutor.ShowGuildWarWipeOutPopupIfNecessary(() => ViewCommandExecutor.ShowGuildWarsEndOfWarRewardPopup(() => ViewCommandExecutor.ShowGuildWarsEndOfSeasonRewardPopup(() =>
        {
            _isTellingResults = false;
            if (isUpdate || IsHidden() || _invitedIn == Current.Status || Menus.Cheat_DisableEligibilityPopup) return;
            _invitedIn = Current.Status;
            ViewCommandExecutor.ShowGuildWarsWelcomePopupIfNecessary();
        })));
    }

    private void MarkAsSeen()
    {
        Player.FeatureUnlocker.TryMark(Seen.GuildWar);
        if (Seasons.GetCurrentSeason() is { } season) Player.FeatureUnlocker.TryMark(Seen.GuildWar, [$"{season}"]);
    }

    private void FetchCurrentPotentialSeasonReward()
    {
        var (showing, season) = (++_showing, Seasons.GetCurrentSeason());
        Seasons.GetEndOfSeasonRewardAtCurrentPosition((chestType, chestId) =>
        {
            // The season may be over when the answer comes.
            if (chestType == null || Seasons.CurrentLeaderboardPosition is not { } place || showing != _showing || IsHidden()) return;
            (_currentSeasonChestId, _seasonOfChest) = (chestId, season);
            ShowCurrentSeasonChest(chestType);
            _seasonPlace.Say("UI/GuildWars_SeasonChest_Place", ("PLACE", place + 1));
            _seasonChest.SceneObject.SetActive(chestId != null);
        });
    }

    private void ShowCurrentSeasonChest(string chestType) => _seasonChestImage.ShowChestImage(chestType);

    // Taps

    private void HandleOnTabClicked(int tab)
    {
        if (IsHidden()) return;
        if ((GuildWarsScreenTab)tab == GuildWarsScreenTab.Leaderboard && !_leaderboard.Load())
        {
            _tabs.SetActiveTab((int)GuildWarsScreenTab.Overview);
            Menus.FlyoutManager.ShowGenericMessage(label => label.Show("UI/GuildWars_WarStatus_NoWar"), _tabs.SceneObject);
            return;
        }
        TellView((GuildWarsScreenTab)tab);
        Refresh();
    }

    /// <summary>Logs which view is shown. The ranking is left out, as it logs each of its requests itself.</summary>
    private void TellView(GuildWarsScreenTab tab)
    {
        if (tab == GuildWarsScreenTab.Overview) KalnViewLogger.AddBreadcrumb(LogTopic.GuildWars, "Showing MainView: {0}", Current.Status);
        else if (tab == GuildWarsScreenTab.Shop) KalnViewLogger.AddBreadcrumb(LogTopic.GuildWars, "Showing ShopView");
    }

    private void HandleOnContinueClicked()
    {
        var (_, status) = Current;
        if (status != GuildWarsStatus.None) ViewCommandExecutor.ShowGuildWarsFrontline(status == GuildWarsStatus.War ? FrontLineAffiliation.Enemy : FrontLineAffiliation.Friendly);
    }

    private void HandleOnSeasonChestClicked()
    {
        if (_currentSeasonChestId is { } chest) ViewCommandExecutor.ShowGenericChestContentPopup(chest);
    }
}
