using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Shows a hero on a podium, in a hall with the colours of faction and rarity. The next hero comes in from the side and follows the finger. Of locked heroes only the outline is lit.
/// </summary>
public sealed class HeroDetailScreenStagesManager : Behaviour, IBeginDrag, IDrag, IEndDrag, IPointerClick, IPointerDown, IPointerUp, ICanBeHeldStill
{
    private const float Distance = 9.5f, Angle = 196, Seconds = 0.35f;

    /// <summary>How far the finger has to move for the next hero, as a share of the stage's width.</summary>
    private const float Enough = 0.16f;

    /// <summary>Values for turning the hero: a resting finger makes the hero turn, and moving it on turns the hero with it. When it is released, the hero faces the player again.</summary>
    private const float RestSeconds = 0.35f, DegreesPerSecond = 110, Softness = 5, DegreesPerPixel = 0.5f, SecondsToTurnBack = 0.2f;

    /// <summary>The place of the camera, the point at which it looks, and its angle of view.</summary>
    private readonly record struct Framing(Vector3 From, Vector3 At, float Angle)
    {
        public static readonly Framing Usual = new(new(0, 3.3f, -18.2f), new(0, 1.7f, 0), 19);

        private static readonly KalnUnitType.UnitCameraSettings _usual = new();

        /// <param name="view">A camera's settings in the catalogue, where the depth axis points to the camera.</param>
        public static Framing? Of(KalnUnitType.UnitCameraSettings view)
        {
            if (view is not { Position: { } position, Rotation: { } rotation, FieldOfView: { } angle }) return null;
            var moved = (position - _usual._position) * (-Usual.From.Z / _usual._position.Z);
            var from = Usual.From + moved with { Z = -moved.Z };
            return new(from, from + Vector3.Transform(Usual.At - Usual.From, Turn.By(rotation)), Usual.Angle * angle / _usual._fieldOfView);
        }

        public Framing Towards(Framing other, float share) =>
            new(Vector3.Lerp(From, other.From, share), Vector3.Lerp(At, other.At, share), Angle + (other.Angle - Angle) * share);
    }

    private static readonly Color _ambient = new(0.42f, 0.50f, 0.86f), _darkAmbient = new(0.07f, 0.10f, 0.17f);
    private static readonly Mood _dark = Mood.Stage with { KeyColor = new(0.05f, 0.06f, 0.10f), Bounce = new(0.02f, 0.03f, 0.06f), Rim = new(0.7f, 1.9f, 2.3f) };

    private static readonly int _alpha = Shader.Id("_Alpha");
    private static readonly SoundEvent _cheer = new() { Name = "heroCheer", wwiseEvent = "gameModeScreenSwords" };

    private PageStage _stage = null!;
    private SceneObject? _podium, _current, _next;

    /// <summary>All figures on the stage, including those that are leaving, with their cameras; null to leave the camera as it is.</summary>
    private readonly List<(SceneObject Place, Framing? Camera)> _row = [];
    private Framing _framing = Framing.Usual;
    private string _shownId = "", _nextId = "";
    private UnitRarity? _shownRarity;

    /// <summary>The walls in the colours of the present and the next hero's faction. The nearer the next hero is, the more the next wall is visible.</summary>
    private (string Faction, SceneObject Whole)? _wall, _nextWall;
    private SceneObject? _oldWall;
    private Tween? _wallChange;

    /// <summary>Whether only the outline of the present hero is lit, and the same for the next one.</summary>
    private bool _isDark, _isNextDark;
    private int _nextBy;
    private Func<int, IUnitModel> _neighbour = null!;
    private Action<int> _onTurned = null!;
    private bool _isDragged, _hasTurned;
    private double? _pressedAt;
    private float? _turnedFrom;
    private float _speed;

    public bool IsHeldStill { get; set; }

    /// <summary>The hero's model; null for a hero that is only announced.</summary>
    private UnitMid? Model => _current!.GetInChildren<UnitMid>().FirstOrDefault();

    /// <param name="neighbour">Returns the hero that stands this many places further.</param>
    /// <param name="onTurned">Called with -1 or 1 when the player has gone to a neighbouring hero.</param>
    public static HeroDetailScreenStagesManager Create(PageStage stage, EngineObject place, Func<int, IUnitModel> neighbour, Action<int> onTurned)
    {
        var area = Shape.New<HitArea>("HeroStage", "", place).Stretch();
        area.SceneObject.GetOrAddComponent<LayoutElement>().Ignore = true;
        var it = area.SceneObject.Add<HeroDetailScreenStagesManager>();
        (it._stage, it._neighbour, it._onTurned) = (stage, neighbour, onTurned);
        StageArt.Hall().Transform.SetParent(stage.Transform, false);
        stage.Sway();
        it.Look();
        stage.Camera.Calm = true;
        return it;
    }

    private void Look() => _stage.Look(_framing.From, _framing.At, _framing.Angle, 0.9f);

    protected override void OnLateFrame()
    {
        _row.RemoveAll(static it => it.Place == null);
        if (_row.Count == 0) return;
        // The camera changes halfway between two figures, where both have the same framing, so that it never jumps.
        _row.Sort(static (a, b) => AwayOf(a.Place).CompareTo(AwayOf(b.Place)));
        if (_row[0].Camera is not { } framing) return;
        if (_row.Count > 1 && _row[1].Camera is { } other) framing = framing.Towards(other, AwayOf(_row[0].Place) / MathF.Max(float.Epsilon, AwayOf(_row[0].Place) + AwayOf(_row[1].Place)));
        if (framing == _framing) return;
        _framing = framing;
        Look();

        static float AwayOf(SceneObject place) => MathF.Abs(place.Transform.LocalPosition.X);
    }

    /// <summary>Lets swipes that begin on an object in front of the stage change the hero as well.</summary>
    public void FollowSwipesOn(Component place) => place.SceneObject.Add<Surroundings>().Stage = this;

    private sealed class Surroundings : Behaviour, IBeginDrag, IDrag, IEndDrag
    {
        public HeroDetailScreenStagesManager Stage = null!;

        public void OnBeginDrag(PointerEvent e)
        {
            // The previous touch may have turned the hero.
            Stage._hasTurned = false;
            Stage.OnBeginDrag(e);
        }

        public void OnDrag(PointerEvent e) => Stage.OnDrag(e);
        public void OnEndDrag(PointerEvent e) => Stage.OnEndDrag(e);
    }

    /// <param name="by">The side from which the hero comes; 0 to appear at once.</param>
    public void Show(IUnitModel unit, int by)
    {
        _isDark = unit.IsLocked();
        Light(0);
        ShowPodium(unit);
        ChangeWall(unit, by == 0);
        if (unit.Id == _shownId)
        {
            LetGo();
            return;
        }
        if (_nextId != unit.Id || _next == null) Bring(unit, by);
        var (old, side) = (_current, _nextBy);
        (_current, _shownId, _next, _nextId) = (_next, unit.Id, null, "");
        if (by == 0)
        {
            if (old != null) Destroy(old);
            // Locked heroes don't fade in, as only their outline is visible.
            if (!unit.IsLocked()) Model?.FadeIn(Seconds);
            PrepareNeighbours();
            return;
        }
        Move(_current!, 0).OnDone(PrepareNeighbours);
        if (old != null) Move(old, -side * Distance).OnDone(() => Destroy(old));
    }

    /// <summary>Lets other cores make the heroes on both sides, so that the finger doesn't have to wait for them.</summary>
    private void PrepareNeighbours()
    {
        if (!Camera.CanRender) return;
        foreach (var by in (ReadOnlySpan<int>)[1, -1])
            if (_neighbour(by) is var unit && IsReady(unit)) Recipes.Prepare("", PageStage.ModelOf(unit.Id).guid);
    }

    /// <summary>Plays the hero's greeting.</summary>
    public void PlayUnitAnimation()
    {
        if (Model is not { } model) return;
        model.PlayCheer();
        model.PlaySound(_cheer);
    }

    public void OnPointerClick(PointerEvent e)
    {
        if (!e.Dragging && !_isDragged && !_hasTurned) PlayUnitAnimation();
    }

    public void OnPointerDown(PointerEvent e) => (_pressedAt, _hasTurned) = (Clock.RealNow, false);

    public void OnPointerUp(PointerEvent e)
    {
        (_pressedAt, _speed) = (null, 0);
        if (_hasTurned) TurnBack();
    }

    /// <summary>Turns the hero to the front in the shorter direction.</summary>
    private void TurnBack()
    {
        if (_current is not { } unit) return;
        unit.Transform.LocalAngles = new(0, MathF.IEEERemainder(unit.Transform.LocalAngles.Y, 360), 0);
        Tween.To(unit, () => unit.Transform.LocalAngles, angles => unit.Transform.LocalAngles = angles, Vector3.Zero, SecondsToTurnBack, Ease.CubicOut);
    }

    protected override void OnFrame()
    {
        var isTurning = !_isDragged && Clock.RealNow - _pressedAt > RestSeconds;
        _hasTurned |= isTurning;
        if (_current == null || !isTurning) return;
        _speed += (DegreesPerSecond - _speed) * MathF.Min(1, Clock.Delta * Softness);
        _current.Transform.LocalAngles += new Vector3(0, _speed * Clock.Delta, 0);
    }

    public void OnBeginDrag(PointerEvent e) => (_isDragged, _speed, _turnedFrom) = (true, 0, _hasTurned ? e.Position.X : null);

    public void OnDrag(PointerEvent e)
    {
        if (_turnedFrom is { } from)
        {
            // A movement to the right shows the hero's left side.
            _current!.Transform.LocalAngles -= new Vector3(0, (e.Position.X - from) * DegreesPerPixel, 0);
            _turnedFrom = e.Position.X;
            return;
        }
        if (IsHeldStill) return;
        var share = ShareOf(e);
        var by = share < 0 ? 1 : -1;
        if (_next == null || by != _nextBy)
        {
            Bring(_neighbour(by), by);
            BringWall(_neighbour(by));
        }
        _current!.Transform.LocalPosition = new(share * Distance, 0, 0);
        _next!.Transform.LocalPosition = new((by + share) * Distance, 0, 0);
        Light(MathF.Abs(share));
        if (_nextWall is { } wall) Fade(wall.Whole, MathF.Abs(share));
    }

    /// <param name="share">How near the next hero is, from 0 to 1.</param>
    private void Light(float share)
    {
        if (share > 0 && _isDark == _isNextDark) return;
        var dark = (_isDark ? 1 - share : 0) + (_isNextDark ? share : 0);
        var lit = Mood.Stage;
        _stage.Light(
            lit with { KeyColor = Vector3.Lerp(lit.KeyColor, _dark.KeyColor, dark), Bounce = Vector3.Lerp(lit.Bounce, _dark.Bounce, dark), Rim = Vector3.Lerp(lit.Rim, _dark.Rim, dark) },
            Color.Lerp(_ambient, _darkAmbient, dark));
    }

    public void OnEndDrag(PointerEvent e)
    {
        _isDragged = false;
        if (_next == null) return;
        if (MathF.Abs(ShareOf(e)) > Enough) _onTurned(_nextBy);
        else LetGo();
    }

    /// <summary>Removes the next hero, whom the finger had brought in.</summary>
    private void LetGo()
    {
        if (_next is not { } gone) return;
        (_next, _nextId) = (null, "");
        Light(0);
        Move(_current!, 0);
        Move(gone, _nextBy * Distance).OnDone(() => Destroy(gone));
        if (_nextWall is not { } wall) return;
        _nextWall = null;
        FadeTo(wall.Whole, 0).OnDone(() => Destroy(wall.Whole));
    }

    private float ShareOf(PointerEvent e) => Math.Clamp((e.Position.X - e.PressPosition.X) / RectTransform.OnScreen().Size.X, -1, 1);

    private static Tween Move(SceneObject unit, float to) =>
        Tween.To(unit, () => unit.Transform.LocalPosition, at => unit.Transform.LocalPosition = at, new Vector3(to, 0, 0), Seconds, Ease.CubicOut);

    private void Bring(IUnitModel unit, int by)
    {
        if (_next != null) Destroy(_next);
        var place = new SceneObject("Unit");
        place.Transform.SetParent(_stage.Transform, false);
        place.Transform.LocalPosition = new(by * Distance, 0, 0);
        (_next, _nextId, _nextBy, _isNextDark) = (place, unit.Id, by, unit.IsLocked());
        var view = ViewOf(unit);
        _row.Add((place, Framing.Of(view)));
        if (!IsReady(unit)) return;
        var model = PageStage.Load(unit.Id, place.Add<GameObjectFromAssetBundle>());
        model.Transform.LocalPosition = (view.HDSUnitOffset ?? default) + new Vector3(0, view.HDSUnitY ?? 0, 0);
        model.Transform.LocalAngles = new Vector3(0, Angle, 0) - (view.UnitRotation ?? default);
        model.Transform.LocalScale = new(view.StageScale(isEvent: false) ?? 1);
        model.Add<ParallaxingRotation>();
        // The model stands on an object of its own that is turned: the sounds of turning check the model's own rotation.
        SceneObject back = new("Back");
        back.Transform.SetParent(place.Transform, false);
        back.Transform.LocalAngles = new(0, 180, 0);
        var turning = new SceneObject("Turning").Add<HDSRotationSoundEvent>();
        turning.Transform.SetParent(back.Transform, false);
        (turning.SoundEvent, turning.PlaybackTreshold, turning.CooldownTime) = (new() { Name = "heroTurn", wwiseEvent = "popupSlide" }, 5, 0.9f);
    }

    /// <summary>A hero that is only announced, or whose look is not ready, is not shown at all.</summary>
    private static bool IsReady(IUnitModel unit) => unit.GetLockedType() != UnitLockedType.ComingSoon && KalnVisuals.IsUnitReleaseReady(unit.Id);

    private static KalnUnitType.UnitCameraSettings ViewOf(IUnitModel unit) => KalnVisuals.GetUnitVisuals(unit.Id)?.CameraSettings ?? KalnUnitType.UnitCameraSettings.Empty;

    private void ShowPodium(IUnitModel unit)
    {
        var rarity = unit.GetRarity() ?? UnitRarity.Common;
        if (_shownRarity != rarity)
        {
            _shownRarity = rarity;
            if (_podium != null) Destroy(_podium);
            _podium = StageArt.Podium(Theme.Color($"{rarity}".ToLowerInvariant()));
            _podium.Transform.SetParent(_stage.Transform, false);
        }
        _podium!.Transform.LocalScale = new((ViewOf(unit).StageScale(isEvent: false) ?? 1) * (ViewOf(unit).PodiumScale(isEvent: false) ?? 1));
    }

    private void BringWall(IUnitModel unit)
    {
        var faction = UnitArt.Look(unit.Id).Faction;
        if (_nextWall?.Faction == faction.Id) return;
        if (_nextWall is { } other) Destroy(other.Whole);
        _nextWall = null;
        if (_wall?.Faction == faction.Id) return;
        var night = Color.Rgb(0x2B2F6E);
        // Light factions get darker walls, so that the hero stands out.
        var (wall, shine) = (faction.Main, faction.Glow.Mix(faction.Main, 0.35f));
        if (wall.R + wall.G + wall.B > 2) (wall, shine) = (wall.Mix(night, 0.6f), shine.Mix(night, 0.55f));
        var whole = PlaceArt.Sanctum(wall.Dark(0.55f), wall.Mix(night, 0.55f), shine);
        whole.Transform.SetParent(_stage.Transform, false);
        Fade(whole, 0);
        _nextWall = (faction.Id, whole);
    }

    private void ChangeWall(IUnitModel unit, bool atOnce)
    {
        BringWall(unit);
        if (_nextWall is not { } next) return;
        // If the player goes on quickly, the previous change of the wall is ended.
        _wallChange?.Destroy();
        if (_oldWall != null) Destroy(_oldWall);
        _oldWall = _wall?.Whole;
        if (_oldWall != null) Fade(_oldWall, 1);
        (_wall, _nextWall) = (next, null);
        if (atOnce) Finish();
        else _wallChange = FadeTo(next.Whole, 1).OnDone(Finish);

        void Finish()
        {
            Fade(next.Whole, 1);
            if (_oldWall != null) Destroy(_oldWall);
            (_oldWall, _wallChange) = (null, null);
        }
    }

    private static Tween FadeTo(SceneObject wall, float alpha) =>
        Tween.To(wall, () => (float)wall.GetInChildren<MeshRenderer>()[0].Block.GetValueOrDefault(_alpha, 1f), shown => Fade(wall, shown), alpha, Seconds);

    private static void Fade(SceneObject wall, float alpha)
    {
        foreach (var part in wall.GetInChildren<MeshRenderer>())
            if (alpha < 1) part.Block[_alpha] = alpha;
            else part.Block.Remove(_alpha);
    }
}
