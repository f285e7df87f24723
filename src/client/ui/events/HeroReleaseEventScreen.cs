using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<HeroReleaseEventScreen> heroReleaseEventScreen => field ??= Create<HeroReleaseEventScreen>();
}

/// <summary>The event that brings a new hero: the points of all battles lead to rewards and to a place in the ranking.</summary>
[Route(ScreenType.HeroReleaseEvent)]
public sealed class HeroReleaseEventScreen : PageScreen, IOpensAt<RankingPlace>
{
    private const float TileWidth = 190, TileHeight = 236, ListHeight = 620, AroundList = 300, ButtonHeight = 140;

    private PageStage _stage = null!;
    private TextLabel _hero = null!, _points = null!;
    private Countdown _time = null!;
    private TabRow _tabs = null!;
    private SceneObject _milestones = null!;
    private WidgetList<SummoningPortalRewardInspectionWidget> _rewards = null!;
    private Button _claim = null!, _toBattle = null!;
    private LiveEventLeaderboardScreen _leaderboard = null!;
    private RectTransform _scroll = null!;
    private int _tabToShow;

    private IHeroReleaseEventProgression Event => Menus.Player.HeroReleaseEventProgression;

    protected override string Title => "LiveEvents/heroRelease_title";

    public void OpenAt(RankingPlace place) => _tabToShow = place.ShowLeaderboard ? 1 : 0;

    public override void Show()
    {
        base.Show();
        _tabs.Choose(_tabToShow);
        _leaderboard.LoadLeaderboard(Refresh);
        ShowOwedRewards();
    }

    /// <summary>What the places of past weeks have brought comes first.</summary>
    private void ShowOwedRewards()
    {
        var rewards = Event.GetUnclaimedRewards();
        if (rewards.Count > 0 && Event.GetVisibleLiveEvent(out var liveEvent, out _) && liveEvent.GetLeaderboardId() is { } leaderboardId)
            ViewCommandExecutor.ShowHeroReleaseEventEndOfWeekRewardPopup(liveEvent, leaderboardId, rewards, Menus.Refresh);
        rewards.ReturnToPool();
    }

    protected override void HideInternal()
    {
        base.HideInternal();
        _leaderboard.CancelLeaderboardLoading();
    }

    protected override PageStage BuildStage() => _stage = PageStage.Hall(Head);

    protected override void Build()
    {
        var words = At(Stack(Head, 10), Align.LowerLeft, 0, 24, 620, 0);
        words.SceneObject.Add<FitContent>().Height = true;
        words.ExpandWidth = false;
        _hero = Text("", "display", words).Rim(5);
        var facts = Row(words, 12);
        _points = Fact(facts, "star");
        _time = Countdown.On(Fact(facts, "clock"));
        // The ground reaches beyond the edges of the window.
        var ground = Shape.New<Image>("Ground", "sheet", Body).Stretch(-PageLayout.Edge - 12, -PageLayout.Edge - 12, -PageLayout.Edge - 12, -16);
        (ground.SceneObject.Add<LayoutElement>().Ignore, ground.RaycastTarget) = (true, true);
        _tabs = TabRow.Create(Body, _ => Refresh(), "UI/LiveEvent_Rewards", "UI/PVP_Screen_Ranking");
        var list = Scroll(Body);
        _scroll = (RectTransform)list.RectTransform.Parent!;
        var milestones = Stack(list, 18);
        _milestones = milestones.SceneObject;
        _rewards = new(this, Grid(milestones, TileWidth, 14), TileWidth, TileHeight);
        _claim = Act("UI/QuestScreen_Claim", "button.green", milestones, Claim).Breathe();
        _leaderboard = LiveEventLeaderboardScreen.Create(list, this, Menus, Event, new(
            title => title.Show("UI/HeroReleaseScreen_SeasonRewardsPopup_title", ("AMOUNT", Event.GetCurrentWeek())), text => text.Show("UI/HeroReleaseScreen_SeasonRewardsPopup_text")));
        _toBattle = Act("UI/LiveEvent_ToBattle", "button.primary", Body, () => ViewCommandExecutor.ToBattleTab(true), "sword").Main();

        static TextLabel Fact(EngineObject parent, string sign)
        {
            var row = Row(parent, 10, "pill");
            row.Padding = new(14, 18, 6, 6);
            Sign(sign, "gold", row, 34);
            return Text("", "body", row);
        }
    }

    protected override void Fill()
    {
        if (!Event.GetVisibleLiveEvent(out var liveEvent, out var module)) return;
        var isActive = liveEvent.GetState(Menus.Player.TimeSource) == LiveEventState.Active;
        _stage.Show(module.unlockableHero.heroId!);
        _hero.Say(KalnLocalization.Units.UnitShortNameTerm(module.unlockableHero.heroId!));
        _points.Text = Numbers.Write((int)Math.Min(Event.GetScorePoints(), int.MaxValue));
        _time.Show(isActive ? liveEvent.activeTimeSlot.end : null, Menus.Player.TimeSource, (label, first, second) => KalnLocalization.HomeScreenEvents.Time(label, false, first, second), Refresh);
        _milestones.SetActive(_tabs.Chosen == 0);
        _leaderboard.SceneObject.SetActive(_tabs.Chosen == 1);
        _tabs.Count(0, Event.CanClaimScorePointReward() ? 1 : 0);
        _claim.SceneObject.SetActive(Event.CanClaimScorePointReward());
        // The ranking needs its room.
        _toBattle.SceneObject.SetActive(isActive && _tabs.Chosen == 0);
        if (_tabs.Chosen == 1) _leaderboard.Fill();
        else
            foreach (var (i, milestone) in Event.GetMilestoneRewards().Index())
                if (milestone.Reward != null)
                    _rewards.Add().Show(new(milestone.Reward, milestone.Cost!.Amount, i == module.currentScorePointTier, false, i < module.currentScorePointTier, "star", IsTotal: true));
    }

    protected override void OnLateFrame()
    {
        // Upright the hero has the upper part; beside the hero there is room for all.
        var height = PageLayout.IsWide ? RectTransform.Rect.Height - PageLayout.Above - 3 * PageLayout.Edge - AroundList : ListHeight + (_toBattle.SceneObject.ActiveSelf ? 0 : ButtonHeight);
        if (_scroll.Get<LayoutElement>()?.PreferredHeight != height) _scroll.Size(0, height);
        base.OnLateFrame();
    }

    private void Claim()
    {
        var rewards = Event.ClaimScorePointReward().Rewards;
        if (rewards.Count > 0) ViewCommandExecutor.ShowGenericRewardSequence(rewards, _claim.Transform, GenericRewardStyle.Normal, Refresh);
        else Refresh();
    }
}
