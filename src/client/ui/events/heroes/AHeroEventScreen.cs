using System.Collections;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Base class for pages of events with battles for one hero, who stands above the battles.</summary>
public abstract class AHeroEventScreen : PageScreen
{
    private const float ListHeight = 1020;

    /// <summary>The width of the texts; the hero has the right half.</summary>
    protected const float WordsWidth = 520;

    private PageStage _stage = null!;
    private Countdown _time = null!;
    private RectTransform _scroll = null!;
    private (RectTransform Row, float CustomYPivot, bool IsFromBelow)? _wanted;
    private LiveEventProgressionData? _shown;

    protected UserProgression Player => Menus.Player;

    /// <summary>The texts before the stage, from top to bottom. The first one is the hero's name.</summary>
    protected VerticalLayout Words { get; private set; } = null!;
    protected TextLabel Name { get; private set; } = null!;

    /// <summary>The row with the remaining time, which has room for further facts.</summary>
    protected HorizontalLayout Facts { get; private set; } = null!;
    protected VerticalLayout List { get; private set; } = null!;
    protected ScrollRect Scrolling => _scroll.Get<ScrollRect>()!;

    /// <summary>The height of everything between the stage and the list.</summary>
    protected abstract float HeightAboveList { get; }

    /// <summary>Whether the list takes only the height of its rows and leaves the rest to the hero.</summary>
    protected virtual bool IsListShort => false;

    /// <summary>Whether the event is over, and only its rewards can still be collected.</summary>
    protected bool IsOver => _shown?.GetState(Player.TimeSource) == LiveEventState.Grace;

    /// <summary>Whether there are rewards to collect after the event.</summary>
    protected abstract bool HasRewardsLeft { get; }
    protected string WhatIsLeft => HasRewardsLeft ? "UI/LiveEvent_IsOver" : TermOf(KalnLocalization.LegendaryEvent.EventIsOver);
    protected abstract void BuildWords();

    /// <summary>Darkens the stage behind the texts, so that they are readable before any scenery.</summary>
    protected virtual void BuildShade() => Shade("spot", "night", Words, -440, -200, -260, -90);
    protected abstract void BuildAboveList();
    protected abstract void BuildList();

    protected sealed override PageStage BuildStage()
    {
        _stage = PageStage.Hall(Head);
        _stage.IsOfEvent = true;
        return _stage;
    }

    protected sealed override void Build()
    {
        Words = At(Stack(Head, 10), Align.LowerLeft, 0, 24, WordsWidth, 0);
        Words.SceneObject.Add<FitContent>().Height = true;
        Words.ExpandWidth = false;
        BuildShade();
        Name = Text("", "display", Words).Rim(5);
        (Name.Wrap, Name.Alignment) = (true, Align.LowerLeft);
        Facts = Row(Words, 12);
        var time = Row(Facts, 10, "pill");
        time.Padding = new(14, 18, 6, 6);
        Sign("clock", "gold", time, 34);
        var left = Text("", "body", time);
        (left.Wrap, left.MinSize, left.MaxSize) = (false, left.FontSize * 0.6f, left.FontSize);
        _time = Countdown.On(left);
        BuildWords();
        // The background reaches beyond the edges of the window.
        var ground = Shape.New<Image>("Ground", "sheet", Body).Stretch(-PageLayout.Edge - 12, -PageLayout.Edge - 12, -PageLayout.Edge - 12, -16);
        (ground.SceneObject.Add<LayoutElement>().Ignore, ground.RaycastTarget) = (true, true);
        BuildAboveList();
        var list = Scroll(Body);
        _scroll = (RectTransform)list.RectTransform.Parent!;
        List = Stack(list, 12);
        BuildList();
    }

    /// <summary>While the event runs the button explains it, and afterwards it tells that the event is over.</summary>
    protected override void BuildInfo(Action explain) => base.BuildInfo(() =>
    {
        if (IsOver) TellThatItIsOver(InfoButton);
        else explain();
    });

    protected void TellThatItIsOver(SceneObject anchor) => TooltipManager?.ShowDescription(anchor, ArrowPosition.Down, text => text.Show("UI/LiveEvent_IsOver_Info"));

    /// <summary>Shows a tutorial once, while the event runs.</summary>
    protected void Teach(string? tutorial)
    {
        if (_shown?.GetState(Player.TimeSource) == LiveEventState.Active && !string.IsNullOrEmpty(tutorial) && !Player.FeatureUnlocker.HasSeenTutorial(tutorial)) Menus.TutorialStarter?.TryStartTutorial(tutorial);
    }

    /// <param name="theme">The theme of the season, or the hero's faction.</param>
    protected void ShowEvent(LiveEventProgressionData liveEvent, string? heroId, string theme = "")
    {
        _shown = liveEvent;
        _stage.Follow(theme);
        _stage.Show(heroId != null ? [(heroId, false)] : []);
        ShowRemainingTime(liveEvent);
    }

    /// <param name="factionId">The faction whose banners stand on the stage.</param>
    protected void RaiseBanners(string factionId) => _stage.Raise(factionId);

    private void ShowRemainingTime(LiveEventProgressionData liveEvent) => _time.Show(liveEvent, Player.TimeSource, Refresh, HasRewardsLeft);

    protected override void OnLateFrame()
    {
        // In a narrow window the hero has the upper part. In a wide one the list uses the whole height beside the hero.
        var room = (PageLayout.IsWide ? RectTransform.Rect.Height - PageLayout.Above - 3 * PageLayout.Edge : ListHeight) - HeightAboveList;
        var (rows, height) = (Scrolling.Content.Rect.Height, room);
        if (IsListShort) height = MathF.Min(room, rows);
        if (_scroll.Get<LayoutElement>()?.PreferredHeight != height) _scroll.Size(0, height);
        else if (_wanted is var (row, pivot, isFromBelow))
        {
            _wanted = null;
            // A list that fits needs no scrolling, and would only shake.
            if (rows > room)
            {
                if (isFromBelow) Scrolling.ScrollToBottom();
                Scrolling.ScrollVerticallyToElementAnimated(row, pivot);
            }
        }
        base.OnLateFrame();
        LookAt(_stage);
    }

    /// <summary>Scrolls to a row as soon as the list has its final height.</summary>
    /// <inheritdoc cref="ScrollRectExtensions.ScrollVerticallyToElementImmediately"/>
    /// <param name="isFromBelow">Whether the list begins at its lower end.</param>
    protected void GlideTo(Component? row, float customYPivot = 0.5f, bool isFromBelow = false) => _wanted = row == null ? null : (row.RectTransform, customYPivot, isFromBelow);

    /// <summary>Points the camera so that the hero stands above the texts in a wide window, otherwise beside them.</summary>
    protected virtual void LookAt(PageStage stage)
    {
        if (PageLayout.IsWide) stage.LookAboveWords();
        else stage.Look(new(-1.5f, 3, -14), new(-1.5f, 1.65f, 0), 20, 1.4f);
    }
}

/// <summary>A battle of a hero's event, as the list shows it.</summary>
/// <param name="State">Ready for the battle to fight next. Done battles can be repeated.</param>
/// <param name="Points">The points that were reached so far.</param>
/// <param name="Before">The points before the last battle; null when they have not changed.</param>
/// <param name="Stars">The won stars; null when the battle has none.</param>
/// <param name="PointsPerStar">How many points each star is worth.</param>
/// <param name="PointsTerm">The term for the points, with the parameters AMOUNT and MAX.</param>
/// <param name="AboutPoints">Explains what the points are good for.</param>
/// <param name="OnCheatToBattle">Sets the player's progress to this battle, for developers.</param>
/// <param name="OpensNext">Whether the next battle is unlocked by reaching all points.</param>
public sealed record HeroEventBattle(
    int Number, Action<Localize>? Below, RoadState State, int Points, int MostPoints, bool CanFight, Cost Token, Action<SceneObject> OnFight, int? Before = null,
    int? Stars = null, int StarsBefore = 0, List<LegendaryEventObjective>? Objectives = null, string LockedTerm = "UI/LinearHeroEvent_BattleContainer_LockedSubtitle",
    string PointsTerm = "UI/LinearHeroEvent_PointsOf", string AboutPoints = "UI/HeroReleaseScreen_ScorePointProgressBar_Tooltip", int PointsPerStar = 0, Action? OnCheatToBattle = null,
    bool OpensNext = false);

/// <summary>A battle in the list. The next one is gold, and the points of the last one are animated.</summary>
public sealed class HeroEventBattleWidget : PoolableWidget
{
    private const float Delay = 0.25f, BetweenStars = 0.2f, ObjectiveSize = 54, AgainSize = 96;

    private readonly Image[] _stars = new Image[CampaignProgression.MAX_STARS];
    private Image _plate = null!, _lock = null!, _isFull = null!;
    private TextLabel _number = null!, _title = null!, _below = null!;
    private SceneObject _starRow = null!;
    private RectProgressBar _points = null!;
    private WidgetList<LegendaryEventObjectiveWidget> _objectives = null!;
    private CostButton _fight = null!;
    private Button _again = null!;
    private HeroEventBattle _battle = null!;
    private Routine? _starSequence;

    /// <summary>The place from which points fly.</summary>
    public Transform Emitter => _fight.SceneObject.ActiveSelf ? _fight.Transform : _again.Transform;

    /// <param name="onCounted">Called when the points of the last battle have been animated; for other battles at once.</param>
    public void Show(HeroEventBattle battle, Action? onCounted = null)
    {
        _battle = battle;
        var (isNext, isLocked) = (battle.State == RoadState.Ready, battle.State is RoadState.Locked or RoadState.Ahead);
        this.Style(isNext ? "line.gold" : isLocked ? "line.off" : "line");
        _plate.Style(isNext ? "plate.next" : isLocked ? "plate.dark" : "plate.won");
        _lock.SceneObject.SetActive(isLocked);
        _number.SceneObject.SetActive(!isLocked);
        _number.Text = Numbers.Write(battle.Number);
        _number.In(isNext ? "goldText" : "text");
        _title.Say(KalnLocalization.LinearHeroEvent.BattleTitle, battle.Number - 1).In(isLocked ? "muted" : "text");
        (battle.Below is { } below ? _below.Say(below) : _below.Say("")).In(isNext ? "gold+30" : "muted");
        _starRow.SetActive(battle.Stars != null && !isLocked);
        _points.SceneObject.SetActive(!isLocked);
        _fight.SceneObject.SetActive(isNext);
        _fight.ShowReady(battle.CanFight);
        _fight.Show(battle.Token);
        _again.Style(battle.CanFight ? "button.icon" : "button.off").Size(AgainSize, AgainSize);
        _again.SceneObject.SetActive(!isNext && !isLocked);
        foreach (var objective in isLocked ? [] : battle.Objectives ?? [])
        {
            var widget = _objectives.Add();
            widget.Init(TooltipManager);
            widget.Setup(objective, isInBattle: false);
        }
        _points.Init(Math.Max(1, battle.MostPoints));
        _points.ImmediatelySetValue(battle.Before ?? battle.Points);
        Count(battle.Before ?? battle.Points);
        _isFull.SceneObject.SetActive(battle.OpensNext);
        ShowWhetherFull(battle.Before ?? battle.Points);
        ShowStars(battle.Before == null ? battle.Stars ?? 0 : battle.StarsBefore);
        if (battle.Before == null) onCounted?.Invoke();
        else
            _points.AnimateToValue(battle.Points, () =>
            {
                ShowWhetherFull(battle.Points);
                _starSequence = Run(WinStars(battle.StarsBefore, battle.Stars ?? 0));
                onCounted?.Invoke();
            }, (_, points) => Count((int)points), battle.Stars == null ? Delay : 0);
    }

    private void Count(int points) => _points.Text.Say(_battle.PointsTerm, ("AMOUNT", points), ("MAX", _battle.MostPoints));

    private void ShowWhetherFull(int points) => _isFull.Sprite = Theme.Icon(points >= _battle.MostPoints ? "check" : "lock");

    private void ShowStars(int won)
    {
        Stop(_starSequence);
        for (var i = 0; i < _stars.Length; i++) _stars[i].Color = Theme.Color(i < won ? "gold" : "panelHigh+10");
    }

    private IEnumerator WinStars(int old, int won)
    {
        for (var i = old; i < won; i++)
        {
            _stars[i].Color = Theme.Color("gold");
            _stars[i].Pop();
            SoundPlayer.Instance?.OnCampaignScreenVictoryStar(i);
            yield return new WaitSeconds(BetweenStars);
        }
    }

    protected override void Build()
    {
        this.AsRow(20, "line");
        _plate = Panel("plate.dark", this, Align.MiddleLeft, 0, 0, 100, 88).Flow();
        _lock = Sign("lock", "muted", _plate, Align.MiddleCenter, 0, 0, 44);
        _number = Text("", "title.center", _plate, Align.MiddleCenter, 0, 2, 90, 66, Align.MiddleCenter);
        var middle = Stack(this, 6).Grow();
        var head = Row(middle, 10);
        _title = Text("", "heading", head).Grow();
        _objectives = new(this, Row(head, 12), ObjectiveSize, ObjectiveSize);
        var stars = Row(head, 2);
        _starRow = stars.SceneObject;
        for (var i = 0; i < _stars.Length; i++) _stars[i] = Sign("star", "gold", stars, 44);
        stars.Tell(() => TooltipManager?.ShowDescription(_starRow, ArrowPosition.Up, text => KalnLocalization.LinearHeroEvent.LinearHeroEvent_BPP_InfoTooltip_StarRating(text, _battle.PointsPerStar)));
        _below = Text("", "caption", middle);
        _points = Progress(middle, "bar.fill.gold", 34);
        _points.Get<Graphic>()!.RaycastTarget = true;
        _isFull = Sign("lock", "white", _points, Align.MiddleRight, -10, 0, 26);
        _points.TellAtRest(() => TooltipManager?.ShowDescription(_points.SceneObject, ArrowPosition.Down, text => text.Show(WhyNot() ?? _battle.AboutPoints)));
        _fight = CostButton.Create("UI/BattlePreviewPopup_Battle", "button.primary", this, Fight, width: 250, height: 120).TellWhyNot(WhyNot);
        _again = Act("", "button.icon", this, Fight, "sword").NameAtRest("UI/BattlePreviewPopup_Battle").TellWhyNot(WhyNot);
        this.Tap(() =>
        {
            if (_battle.State is RoadState.Locked or RoadState.Ahead) TellThatItIsClosed(WhyNot() ?? _battle.LockedTerm, _battle.OnCheatToBattle);
            else Fight();
        });
    }

    private string? WhyNot() => _battle.CanFight ? null : TermOf(KalnLocalization.LegendaryEvent.EventIsOver);

    /// <summary>After the event a tap only tells that it is over.</summary>
    private void Fight()
    {
        if (_battle.CanFight) _battle.OnFight(SceneObject);
        else FlyoutManager?.ShowGenericMessage(KalnLocalization.LegendaryEvent.EventIsOver, SceneObject);
    }
}
