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

    /// <summary>Nobody is invited to a war, or told what is missing for it.</summary>
    public bool Cheat_DisableEligibilityPopup { get; set; }

    /// <summary>All members take part at once in a war that a tester begins.</summary>
    public bool Cheat_AutoOptIn { get; set; } = true;
}

/// <summary>The war of the player's guild: who is ahead, what happens next and what has happened, the ranking of all guilds, and the shop for war coins.</summary>
[Route(ScreenType.GuildWars)]
public sealed class GuildWarsScreen : PageScreen, IOpensAt<GuildWarPlace>, IConnectionStatusListener, IGuildWarsStateChangedListener
{
    public enum GuildWarsScreenTab { Overview = 0, Leaderboard = 1, Shop = 2 }

    /// <summary>When nothing tells when something changes.</summary>
    private static readonly TimeSpan _usualWait = TimeSpan.FromMinutes(1);

    /// <summary>By then the server knows of it as well.</summary>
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

    /// <summary>Whoever comes back from the map has read it. At the next visit it is told again.</summary>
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
            // What earlier wars have brought can be collected all the same.
            TellResults(isUpdate: true);
            return;
        }
        // Whoever has left the map does not move that member any more.
        ClearSwitchPlayerData();
        if (Menus.guildWarsWarView.GetScreenStatus() != ScreenStatus.Enabled) _invitedIn = null;
        Player.GuildWarsSharedStateFetcher.Listen(this, true);
        var tab = place is { GoToShop: true } ? GuildWarsScreenTab.Shop : GuildWarsScreenTab.Overview;
        // Another tab of an open page tells of itself.
        if (IsHidden() || ChosenTab == tab) TellView(tab);
        _tabs.SetActiveTab((int)tab);
        _scroll.Get<ScrollRect>()!.ScrollToTop();
        base.Show();
        Menus.Services?.connectionService.RegisterListener(this);
        UpdateOnlineUI(Menus.Services?.connectionService.IsOnline() != false);
        QMLogger.LogDebug("guildwars screen with sound should trigger now...");
        MarkAsSeen();
        FetchCurrentPotentialSeasonReward();
        // Whoever left while something was told sees the rest now.
        _isTellingResults = false;
        if (place is { GoToShop: true } and not { ProductId: null, DisplayLocation: null }) _shop.ScrollShopToOffers(place.ProductId, place.DisplayLocation);
        TellResults(isUpdate: false);
        // Whoever comes from a battle wants the next one.
        if (place is { ComesFromBattle: true } && Current.Status == GuildWarsStatus.War) ViewCommandExecutor.ShowGuildWarsFrontline(FrontLineAffiliation.Enemy);
    }

    /// <summary>A leader looks for another place for somebody, on the map and in its zones.</summary>
    public void SetSwitchPlayerData(GuildWarsSwitchPlayerWidget.SwitchPlayerData data) => _playerDataToSwitch = data;

    /// <returns>None unless a leader moves somebody.</returns>
    public GuildWarsSwitchPlayerWidget.SwitchPlayerData? GetSwitchPlayerData() => _playerDataToSwitch;
    public void ClearSwitchPlayerData() => _playerDataToSwitch = null;

    protected internal override void PlayAmbience(SoundPlayer sounds) => sounds.OnGuildWarsScreen(Ambience);

    internal void ShowTab(GuildWarsScreenTab tab) => _tabs.SetActiveTab((int)tab);

    /// <summary>Nobody reaches the war without a connection.</summary>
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

    /// <summary>On the map it still keeps whom a leader moves.</summary>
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

    // Its parts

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

        // The ground reaches beyond the edges of the window.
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
        // The ranking and the shop are not about this war.
        var isOverview = ChosenTab == GuildWarsScreenTab.Overview;
        _vs.SceneObject.SetActive(isOverview && status == GuildWarsStatus.War);
        if (isOverview && status == GuildWarsStatus.War) _vs.Show(GuildWarsCommandHelper.CreateVsData(war!, ViewCommandExecutor, TooltipManager, isUpdate: true));
        _preparation.SetActive(isOverview && status == GuildWarsStatus.Preparation);
        var (enlisted, all) = GuildWarsCommandHelper.GetEnlistedMemberCounts(war);
        _enlisted.Say(KalnLocalization.GuildWars.PreparationPhase_EnlistedMembers, enlisted, all);
        ShowTime(war, status);
        _phase.Transform.Parent!.SceneObject.SetActive(isOverview && war != null);
        _phase.SceneObject.SetActive(isInWar);
        // The next season may begin before anybody has a place in it.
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
        // Beside it lies the edge of the ground.
        var edge = PageLayout.IsWide ? PageLayout.Edge + 12 : 0;
        _scores.Padding = new(0, edge, 0, 0);
        _vs.Fit(width - edge);
        // Upright they stand below what is told about the war.
        if (PageLayout.IsWide) _stage.Look(new(0, 7.5f, -9), new(0, 3.6f, 5.4f), 34, 1.1f);
        else _stage.Look(new(0, 7.5f, -9), new(0, 6.6f, 5.4f), 45, 1.1f);
    }

    protected override void OnLateFrame()
    {
        // Upright the armies have the upper part; beside them there is room for all.
        var height = (PageLayout.IsWide ? RectTransform.Rect.Height - PageLayout.Above - 3 * PageLayout.Edge - AroundList : ListHeight) - (_continue.SceneObject.ActiveSelf ? ButtonHeight : 0)
            - (_season.SceneObject.ActiveSelf ? SeasonHeight : 0);
        if (_scroll.Get<LayoutElement>()?.PreferredHeight != height) _scroll.Size(0, height);
        base.OnLateFrame();
    }

    /// <summary>The best hero of each side.</summary>
    private void ShowArmies(IGuildWarsSharedState? war)
    {
        var own = Player.UnitProgression.GetUnlockedUnits().MaxBy(it => it.GetPower())?.Id;
        var enemy = war?.GetTeamData(FrontLineAffiliation.Enemy)?.defendingFrontline.GetAllWarZones().SelectMany(zone => zone.GetParts()).SelectMany(part => part.warZoneSlots ?? [])
            .SelectMany(slot => slot.defendingUnits ?? []).Where(unit => !unit.isNpc).MaxBy(unit => unit.power)?.unitInfo.id;
        if (_armies == (own, enemy)) return;
        _armies = (own, enemy);
        if (_land != null) EngineObject.Destroy(_land);
        _land = null;
        _stage.Bring(PlaceArt.Prepare("mars", new[] { own, enemy }.OfType<string>().Select(UnitArt.Look)), () =>
        {
            (int, int)[] road = [(-3, 1), (-1, 2), (1, 2), (3, 1)];
            _land = PlaceArt.Country("mars", road.SkipLast(1).Select((stop, i) => (stop, road[i + 1], true)), 3);
            _land.Transform.SetParent(_stage.Transform, false);
            if (own != null) CampaignLand.Stand(UnitArt.Model(UnitArt.Look(own)), _land, PlaceArt.At(-1, 2), 1.7f, 130);
            if (enemy != null) CampaignLand.Stand(UnitArt.Model(UnitArt.Look(enemy)), _land, PlaceArt.At(1, 2), 1.7f, 230);
        });
        _stage.Camera.Background = Color.Rgb(0x707991);
    }

    // Time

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
        // Whoever reads the ranking is not invited to the next war meanwhile.
        TellResults(isUpdate: isRanking);
    }

    // What wars have brought

    /// <summary>One after the other, and only once at a time: whatever is claimed changes the state.</summary>
    /// <param name="isUpdate">Also on the pages behind this one. Nobody is invited then.</param>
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
            // The season may be over by the time of the answer.
            if (chestType == null || Seasons.CurrentLeaderboardPosition is not { } place || showing != _showing || IsHidden()) return;
            (_currentSeasonChestId, _seasonOfChest) = (chestId, season);
            ShowCurrentSeasonChest(chestType);
            _seasonPlace.Say("UI/GuildWars_SeasonChest_Place", ("PLACE", place + 1));
            _seasonChest.SceneObject.SetActive(chestId != null);
        });
    }

    private void ShowCurrentSeasonChest(string chestType) => _seasonChestImage.ShowChestImage(chestType);

    // What can be tapped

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

    /// <summary>The ranking tells of itself each time that it asks the server.</summary>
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
