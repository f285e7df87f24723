using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The page of a live event with a ranking: its hero on a stage, and below that what the event brings on the way and the places of all who take part.</summary>
public abstract class ARankedEventScreen : PageScreen, IOpensAt<RankingPlace>
{
    protected const float TileWidth = 190, TileHeight = 236;
    private const float ListHeight = 760, AroundList = 160;

    /// <summary>Room for four facts in the longest words.</summary>
    private const float FactsWidth = 1000;

    private PageStage _stage = null!;
    private TextLabel _hero = null!, _points = null!;
    private Countdown _time = null!;
    private TabRow _tabs = null!;
    private SceneObject _progress = null!, _buttons = null!;
    private LiveEventLeaderboardScreen _leaderboard = null!;
    private LeaderboardPositionWidget _position = null!;
    private RectTransform _scroll = null!;
    private int _tabToShow;

    /// <param name="Hero">Who it is about.</param>
    /// <param name="Claimable">Rewards that wait on the first view.</param>
    protected sealed record State(LiveEventProgressionData LiveEvent, string? Hero, long Points, int Claimable);

    protected abstract IExplicitLeaderboardProgression Ranking { get; }
    protected abstract LiveEventLeaderboardScreen.Words RankingWords { get; }

    /// <summary>Of all buttons below the list together.</summary>
    protected abstract float ButtonsHeight { get; }

    /// <returns>None when the event is gone.</returns>
    protected abstract State? GetState();
    protected abstract void BuildProgress(VerticalLayout place);
    protected abstract void FillProgress(LiveEventProgressionData liveEvent, bool isActive);
    protected abstract void BuildButtons(VerticalLayout place);

    /// <summary>What places in the ranking have brought comes first.</summary>
    protected abstract void ShowOwedRewards(LiveEventProgressionData liveEvent);

    public void OpenAt(RankingPlace place) => _tabToShow = place.ShowLeaderboard ? 1 : 0;

    public override void Show()
    {
        base.Show();
        _tabs.Choose(_tabToShow);
        _tabToShow = 0;
        _leaderboard.LoadLeaderboard(Refresh);
        _position.Show(LeaderboardPositionWidget.UpdateMode.KeepOldValueUntilNewFetched);
        if (GetState() is { } state) ShowOwedRewards(state.LiveEvent);
    }

    protected override void HideInternal()
    {
        base.HideInternal();
        _leaderboard.CancelLeaderboardLoading();
        _position.Unload();
    }

    protected sealed override PageStage BuildStage() => _stage = PageStage.Hall(Head);

    /// <summary>Short facts about the event stand beside its points.</summary>
    protected virtual void BuildFacts(HorizontalLayout place) { }

    protected sealed override void Build()
    {
        var words = At(Stack(Head, 10), Align.LowerLeft, 0, 24, FactsWidth, 0);
        words.SceneObject.Add<FitContent>().Height = true;
        words.ExpandWidth = false;
        _hero = Text("", "display", words).Rim(5);
        var facts = Row(words, 12);
        _points = PillText(facts, "star");
        _time = Countdown.On(PillText(facts, "clock"));
        _position = LeaderboardPositionWidget.Create(facts, Ranking);
        BuildFacts(facts);
        // The ground reaches beyond the edges of the window.
        var ground = Shape.New<Image>("Ground", "sheet", Body).Stretch(-PageLayout.Edge - 12, -PageLayout.Edge - 12, -PageLayout.Edge - 12, -16);
        (ground.SceneObject.Add<LayoutElement>().Ignore, ground.RaycastTarget) = (true, true);
        _tabs = TabRow.Create(Body, _ => Refresh(), "UI/LiveEvent_Rewards", "UI/PVP_Screen_Ranking");
        var list = Scroll(Body);
        _scroll = (RectTransform)list.RectTransform.Parent!;
        var progress = Stack(list, 18);
        _progress = progress.SceneObject;
        BuildProgress(progress);
        _leaderboard = LiveEventLeaderboardScreen.Create(list, this, Menus, Ranking, RankingWords);
        var buttons = Stack(Body);
        _buttons = buttons.SceneObject;
        BuildButtons(buttons);
    }

    protected override void Fill()
    {
        if (GetState() is not { } state) return;
        var (liveEvent, time) = (state.LiveEvent, Menus.Player.TimeSource);
        var phase = liveEvent.GetState(time);
        var isActive = phase == LiveEventState.Active;
        if (state.Hero != null)
        {
            _stage.Show(state.Hero);
            _hero.Say(KalnLocalization.Units.UnitShortNameTerm(state.Hero));
        }
        _points.Text = Numbers.Write((int)Math.Min(state.Points, int.MaxValue));
        _time.Show(liveEvent, time, Refresh);
        _progress.SetActive(_tabs.Chosen == 0);
        _leaderboard.SceneObject.SetActive(_tabs.Chosen == 1);
        _tabs.Count(0, state.Claimable);
        // The ranking needs the room.
        _buttons.SetActive(isActive && _tabs.Chosen == 0);
        if (_tabs.Chosen == 1) _leaderboard.Fill();
        else FillProgress(liveEvent, isActive);
    }

    protected override void OnLateFrame()
    {
        // Upright the hero has the upper part; beside the hero there is room for all.
        var height = (PageLayout.IsWide ? RectTransform.Rect.Height - PageLayout.Above - 3 * PageLayout.Edge - AroundList : ListHeight) - (_buttons.ActiveSelf ? ButtonsHeight : 0);
        if (_scroll.Get<LayoutElement>()?.PreferredHeight != height) _scroll.Size(0, height);
        base.OnLateFrame();
    }

    protected static TextLabel PillText(EngineObject parent, string sign)
    {
        var row = Row(parent, 10, "pill");
        row.Padding = new(14, 18, 6, 6);
        Sign(sign, "gold", row, 34);
        return Text("", "body", row);
    }
}
