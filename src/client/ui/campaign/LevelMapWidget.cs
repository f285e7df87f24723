using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The map of a part of a campaign: a landscape with the buttons of the battles along its road.</summary>
public sealed class LevelMapWidget : Behaviour, IBeginDrag, IDrag, IEndDrag, ICanBeHeldStill
{
    private const float NodeSize = 2.5f, CurrentSize = 3.2f, BossSize = 3.2f;

    /// <summary>How far the landscape follows the finger. At the end, where there is no other part, it hardly moves.</summary>
    private const float Follows = 1, FollowsAtEnd = 0.15f;

    /// <summary>How fast the landscape returns after a drag, as a share of the way a second.</summary>
    private const float Return = 12;

    private readonly List<LevelButton> _buttons = [];
    private RectTransform _hero = null!, _boss = null!;
    private PageStage _stage = null!;
    private Action<int> _onSwipe = null!;
    private Action<float> _onSlide = null!;
    private Func<int, CampaignPart?> _findBeside = null!;
    private LandBeside _beside = null!;
    private SceneObject? _land;
    private ICampaignProgression? _campaign;
    private (ICampaignProgression, int Part, int Reached, bool IsWide) _shown;
    private (int Column, int Row)[] _stops = [];
    private string _heroId = "";
    private int _part, _current;

    /// <summary>How far the landscape was dragged, in widths of the window, now and in the previous frame.</summary>
    private float _dragged, _draggedBefore;

    /// <summary>The speed of the drag in canvas units a second, and its last movement.</summary>
    private float _velocity, _lastDelta;
    private bool _isDragged;

    public bool IsHeldStill { get; set; }

    /// <param name="onSwipe">Called with -1 or 1 when the player swipes to a neighbouring part.</param>
    /// <param name="onSlide">Called with the distance that the landscape was dragged, in parts: above 0 towards the next part, below 0 towards the previous one.</param>
    /// <param name="findBeside">Finds the neighbouring part on a side; null when there is none.</param>
    public static LevelMapWidget Create(
        EngineObject screen, PageStage stage, UserProgression player, Action<LevelButton> onLevelTapped, Action<int> onSwipe, Action<float> onSlide, Func<int, CampaignPart?> findBeside)
    {
        var it = Shape.New<HitArea>("Map", "", screen).Stretch().SceneObject.Add<LevelMapWidget>();
        (it._stage, it._onSwipe, it._onSlide, it._findBeside, it.Transform.SiblingIndex) = (stage, onSwipe, onSlide, findBeside, 0);
        it.TaughtAs(TutorialType.CampaignViewPort).Get<HitArea>()!.RaycastTarget = true;
        for (var i = 0; i < CampaignAddress.Config[CampaignType.Standard].LevelsPerPart; i++) it._buttons.Add(LevelButton.Create(it, player, onLevelTapped));
        // Buttons that are nearer lie over those behind them.
        foreach (var button in it._buttons) button.Transform.SiblingIndex = 0;
        // The figures at a battle react to taps like its button, without covering the buttons of other battles.
        it._hero = Figure("Hero", 100, 120, () => it._current);
        it._boss = Figure("Boss", 220, 230, () => it._stops.Length - 1);
        it._beside = LandBeside.Create((RectTransform)it.Transform.Parent!, stage);
        return it;

        RectTransform Figure(string name, float width, float height, Func<int> stop)
        {
            var figure = Pieces.At(Shape.New<HitArea>(name, "", it), Align.LowerLeft, 0, 0, width, height).Tap(() => onLevelTapped(it._buttons[stop()])).RectTransform;
            (figure.Pivot, figure.SiblingIndex) = (new(0.5f), 0);
            return figure;
        }
    }

    /// <param name="heroId">The hero that stands at the next battle.</param>
    public void Show(ICampaignProgression campaign, int part, string heroId)
    {
        (_campaign, _part, _heroId) = (campaign, part, heroId);
        _stops = CampaignLand.GetStops(campaign, part);
        RefreshLevelButtons();
        BuildLand();
        Place();
    }

    public void RefreshLevelButtons()
    {
        if (_campaign is not { } campaign) return;
        var (lastReached, last) = (campaign.IsLocked() ? -1 : campaign.GetLastLocationIndexReached(), campaign.GetNumberOfLocations());
        _current = lastReached - _part * campaign.LevelsPerPart;
        var (light, material) = CampaignLand.GetLight(campaign);
        for (var i = 0; i < _buttons.Count; i++)
        {
            _buttons[i].SceneObject.SetActive(i < campaign.LevelsPerPart);
            if (i >= campaign.LevelsPerPart) continue;
            var index = _part * campaign.LevelsPerPart + i;
            _buttons[i].SetLight(light, material);
            // No battle follows the last one, so that it remains the battle that was reached last. It counts as done once it is won.
            var state = index < lastReached || index == last - 1 && campaign.HasWonLocation(index) ? LevelButton.State.Done
                : index == lastReached ? LevelButton.State.Current : LevelButton.State.Locked;
            _buttons[i].Show(
                index, state, GetKind(index), campaign.GetStarsOfLocation(index), isLocked: campaign.IsLocked() || index >= last && lastReached + 1 >= last,
                index < last ? campaign.GetChanceRewardForLocation(index) : default,
                isOutOfBattleTokens: campaign.GetTokenProgression(index)?.CanSpendDefaultAmount() == false);
        }
    }

    /// <summary>The button of a battle; null when the battle belongs to another part.</summary>
    public LevelButton? GetButton(int locationIndex) => _campaign != null && locationIndex / _campaign.LevelsPerPart == _part ? _buttons[locationIndex % _campaign.LevelsPerPart] : null;

    /// <returns>Null while no part is shown.</returns>
    internal LevelButton? GetRandomButton() => _campaign == null ? null : _buttons[Rng.Range(0, _campaign.LevelsPerPart)];

    internal LevelButton.Kind GetKind(int locationIndex) => locationIndex < _campaign!.AMOUNT_OF_TUTORIAL_LEVELS ? LevelButton.Kind.Tutorial
        : CampaignAddress.GetIsBossLevel(locationIndex, _campaign.CampaignType) ? LevelButton.Kind.Boss : LevelButton.Kind.Plain;

    public void OnBeginDrag(PointerEvent e) => (_isDragged, _dragged, _draggedBefore, _velocity, _lastDelta) = (!IsHeldStill, 0, 0, 0, 0);

    public void OnDrag(PointerEvent e)
    {
        if (!_isDragged) return;
        _dragged += e.Delta.X / Display.Size.X;
        if (e.Delta.X != 0) _lastDelta = e.Delta.X;
        var beside = _findBeside(Direction);
        if (beside is { } part) _beside.Show(Direction, part, _heroId);
        _stage.Slide = _dragged * (beside != null ? Follows : FollowsAtEnd);
        _onSlide(-_stage.Slide);
    }

    public void OnEndDrag(PointerEvent e)
    {
        if (!_isDragged) return;
        _isDragged = false;
        // Decides as the pages of lists do: a quick swipe goes to the next part, a slow one has to drag it more than half the way.
        var closest = -(int)MathF.Round(_dragged);
        var to = Math.Clamp(InfiniteScrollRectSnap.FindFlicked(0, closest, _velocity, _lastDelta) ?? closest, -1, 1);
        // A quick swipe back cancels the change.
        if (to != Direction || _findBeside(to) == null) return;
        // The landscape stays where it was released until the next part is loaded.
        Pace.Hold();
        _stage.Slide = 0;
        _onSwipe(to);
    }

    private int Direction => _dragged < 0 ? 1 : -1;

    protected override void OnDisabled() => (_isDragged, _stage.Slide) = (false, 0);

    private void BuildLand()
    {
        var key = (_campaign!, _part, _current, PageLayout.IsWide);
        if (key == _shown) return;
        _shown = key;
        _beside.Forget();
        if (_land != null) EngineObject.Destroy(_land);
        _land = null;
        _stage.Bring(CampaignLand.Prepare(_campaign!, _part, _heroId), LayLand);
        _stage.Camera.Background = CampaignLand.GetHaze(_campaign!, _part);
        // In a narrow window the road leads away from the camera, in a wide one from left to right.
        if (PageLayout.IsWide) _stage.Look(new(40, 32, 18), new(0, 0, 19), 42, 0.95f);
        else _stage.Look(new(0, 37, -29), new(0, 0, 20.6f), 43, 0.95f);
    }

    private void LayLand()
    {
        _land = CampaignLand.Build(_campaign!, _part, _current);
        _land.Transform.SetParent(_stage.Transform, false);
        var turn = PageLayout.IsWide ? -90 : 0;
        // The hero and the boss stand on the landscape as models.
        if (_campaign!.GetBossId(_part) is { } boss) CampaignLand.Stand(UnitArt.Model(UnitArt.Look(boss) with { IsBoss = true }), _land, At(_stops.Length - 1), 2.2f, 180 + turn);
        if (_current >= 0 && _current < _stops.Length) CampaignLand.Stand(UnitArt.Model(UnitArt.Look(_heroId)), _land, At(_current), 1.25f, 200 + turn);
    }

    private Vector3 At(int stop) => PlaceArt.At(_stops[stop].Column, _stops[stop].Row);

    protected override void OnLateFrame()
    {
        if (_campaign == null) return;
        if (_isDragged && Clock.RealDelta > 0)
        {
            _velocity += ((_dragged - _draggedBefore) * RectTransform.Rect.Width / Clock.RealDelta - _velocity) * Math.Min(1, Clock.RealDelta * 10);
            _draggedBefore = _dragged;
        }
        if (!_isDragged && _stage.Slide != 0)
        {
            var left = _stage.Slide * (1 - Math.Clamp(Return * Clock.RealDelta, 0, 1));
            _stage.Slide = MathF.Abs(left) < 0.001f ? 0 : left;
            _onSlide(-_stage.Slide);
        }
        // The figures face another direction in a window of another shape.
        if (_shown.IsWide != PageLayout.IsWide) BuildLand();
        Place();
    }

    private void Place()
    {
        var near = PageLayout.IsWide ? Vector3.UnitX : -Vector3.UnitZ;
        _hero.SceneObject.SetActive(_current >= 0 && _current < _stops.Length);
        _boss.SceneObject.SetActive(_stops.Length > 0 && _campaign!.GetBossId(_part) != null);
        if (_hero.SceneObject.ActiveSelf) MapButton.Lay(_hero, RectTransform, _stage.Camera, At(_current) + Vector3.UnitY * 1.7f, CurrentSize);
        if (_boss.SceneObject.ActiveSelf) MapButton.Lay(_boss, RectTransform, _stage.Camera, At(_stops.Length - 1) + Vector3.UnitY * 3.4f, BossSize);
        for (var i = 0; i < _stops.Length; i++)
        {
            var (isCurrent, isBoss) = (i == _current, i == _stops.Length - 1);
            // The button is moved towards the camera, so that it does not cover the figure.
            MapButton.Lay(_buttons[i].RectTransform, RectTransform, _stage.Camera, At(i) + near * (isCurrent ? 2.1f : isBoss ? 2.6f : 0.2f), isCurrent ? CurrentSize : isBoss ? BossSize : NodeSize);
        }
    }
}
