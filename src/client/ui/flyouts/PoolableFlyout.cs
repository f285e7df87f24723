using Engine;

namespace KalnClient;

/// <summary>A short text that rises from a point of the board or the interface and fades out.</summary>
public class PoolableFlyout : Behaviour
{
    /// <summary>The distance from the middle of a button to the text about it.</summary>
    private const float OverButton = 70;

    private const float Line = 62, FadesFor = 0.12f, GoesSoon = 0.4f, ReadAfter = 0.7f, New = 0.3f, LongestFrame = 0.25f, PopsFor = 0.16f, HighestTower = Line * 2.4f, Margin = 20;

    public TextLabel Label = null!;
    public Localize Text = null!;
    public CanvasGroup Group = null!;

    private Camera? _camera;
    private Vector2 _place;
    private Vector2? _beside;
    private float _age, _seen, _seconds = 1, _lift, _halfWidth;

    public Action? OnFinished { get; set; }

    /// <summary>The point above which the text stays.</summary>
    protected Vector3 At { get; set; }

    /// <summary>How far the text has followed its unit from that point.</summary>
    protected Vector3 Away { get; set; }

    /// <param name="camera">The camera that shows the point; null for a point of the interface.</param>
    public void Show(Vector3 at, Camera? camera, float seconds)
    {
        (At, Away, _camera, _age, _seen, _seconds, _lift, _beside) = (at, default, camera, 0, 0, seconds, 0, null);
        Fit();
        MoveTo(Where());
    }

    /// <summary>Has to be called after the text has changed.</summary>
    protected void Fit() => _halfWidth = Width * Size / 2;

    /// <summary>Keeps the text at its present distance from its point.</summary>
    /// <param name="corner">The lower left corner of the text in pixels.</param>
    internal void StandAt(Vector2 corner)
    {
        var canvas = ((RectTransform)Transform.Parent!).Rect.Size;
        _beside = corner / Display.Size * canvas + new Vector2(_halfWidth, 0) - Point(canvas);
        MoveTo(Where());
    }

    /// <summary>Takes the place that an earlier text about the same unit had at first. Beside a body it stands at the feet, so that it doesn't push the earlier one onto the bar of a unit behind.</summary>
    internal void Follow(PoolableFlyout earlier)
    {
        _beside = earlier._beside is { } place && MathF.Abs(place.X) > _halfWidth / 2 ? place with { Y = MathF.Min(place.Y, -LineHeight / 2) } : earlier._beside;
        MoveTo(Where());
    }

    /// <summary>The rectangle of the unit that the text is about, in pixels, from the feet to the top of the head.</summary>
    internal Rect About
    {
        get
        {
            var size = ((RectTransform)Transform.Parent!).Rect.Size;
            var (feet, figure) = (Point(size), FigureScale(size.Y));
            var scale = Display.Size / size;
            return new((feet - new Vector2(40, 20) * figure) * scale, new Vector2(80, 124) * figure * scale);
        }
    }

    /// <summary>The point of the unit that is nearest to the text, in canvas units: at the side of the body, at the top of the head, or below the bars.</summary>
    protected Vector2 Nearest(Vector2 from)
    {
        var size = ((RectTransform)Transform.Parent!).Rect.Size;
        var (feet, figure) = (Point(size), FigureScale(size.Y));
        var way = (from - feet) / figure;
        // Further down the tail would point to the head of the next unit.
        return feet + new Vector2(Math.Clamp(way.X, -34, 34), way.Y < 0 && MathF.Abs(way.X) < 34 ? -24 : Math.Clamp(way.Y, 16, 84)) * figure;
    }

    /// <summary>Whether the text looks for a place where it covers no unit.</summary>
    internal bool LooksForRoom => _camera is not null;

    /// <summary>The scale of texts above a figure, which grow with its bars.</summary>
    protected float FigureScale(float height) => _camera == null ? 1 : UnitRoom.ScaleFor(_camera, height);

    /// <summary>The rectangle that the text would have above another point of the board, in pixels.</summary>
    internal Rect Over(Vector3 at)
    {
        var canvas = ((RectTransform)Transform.Parent!).Rect.Size;
        var (point, size) = ((Point(canvas, at) + new Vector2(0, Start * FigureScale(canvas.Y))) * Display.Size / canvas, OnScreen.Size);
        return new(point - new Vector2(size.X / 2, 0), size);
    }

    private Vector2 Point(Vector2 canvas) => Point(canvas, At + Away);

    private Vector2 Point(Vector2 canvas, Vector3 at)
    {
        var seen = _camera == null ? Transform.Parent!.ToLocal(at) : _camera.WorldToViewport(at);
        return _camera == null ? canvas / 2 + new Vector2(seen.X, seen.Y) : new Vector2(seen.X, seen.Y) * canvas;
    }

    /// <summary>The width of the part that has to stay on the screen.</summary>
    protected virtual float Width => Label.PreferredSize.X;

    /// <summary>The height that the text above this one keeps free.</summary>
    protected virtual float LineHeight => Line * Size * Rest;

    /// <summary>The text's first height above the unit's feet.</summary>
    protected virtual float Start => 40;

    /// <summary>How far the text rises until it fades. On the board it then stands where there is room for it.</summary>
    protected virtual float RisesBy => _camera == null ? 64 : 0;

    /// <summary>Whether the text makes room for a later one.</summary>
    protected virtual bool YieldsTo(PoolableFlyout later) => true;

    /// <summary>The scale of the text.</summary>
    protected virtual float Size => 1;

    /// <summary>The scale of the text once a later one has pushed it up.</summary>
    protected virtual float SizeAbove => 1;

    /// <summary>How visible the text still is once a later one has pushed it up.</summary>
    protected virtual float AlphaAbove => 1;

    /// <summary>Whether a later text has taken the place of this one.</summary>
    public bool IsPushedUp => _lift > 1;

    protected float Rest => IsPushedUp ? SizeAbove : 1;

    protected void Restart() => _age = 0;

    /// <summary>Shows the text for as long as a new one.</summary>
    protected void Stay() => _age = MathF.Min(_age, PopsFor);

    /// <summary>Whether another text would say the same about the same point. This one then starts again instead.</summary>
    internal bool AnswersAgain(PoolableFlyout other)
    {
        if (Label == null || Label.Text != other.Label.Text || _camera != other._camera || !IsNear(other.At)) return false;
        Restart();
        return true;
    }

    internal bool IsNear(Vector3 at, float within = 1) => Vector3.DistanceSquared(at, At) < within * within;

    internal bool IsAboutSame(PoolableFlyout other) => IsNear(other.At);

    /// <summary>Whether the text answers a tap on the board.</summary>
    internal bool IsAnswer { get; set; }

    /// <summary>Lets the text go soon, because a later one follows it.</summary>
    internal void Hurry() => _age = MathF.Max(_age, _seconds - GoesSoon);

    /// <summary>Lets the text fade out now.</summary>
    internal void End() => _age = MathF.Max(_age, _seconds - FadesFor);

    /// <summary>Lets the text fade out as soon as it could be read, because another one waits for its place.</summary>
    internal void EndOnceRead()
    {
        if (_age > ReadAfter) End();
    }

    /// <summary>Whether the text fades out.</summary>
    protected bool IsGoing => _age > _seconds - FadesFor;

    /// <summary>Whether the text has only just appeared.</summary>
    internal bool IsNew => _age < New;

    /// <summary>Whether the text has been visible long enough to be seen, even if a later one makes it go sooner.</summary>
    internal bool HasBeenSeen => _seen >= New;

    /// <summary>The rectangle of the text in pixels, once it has risen to its place.</summary>
    public Rect OnScreen
    {
        get
        {
            var scale = Display.Size / ((RectTransform)Transform.Parent!).Rect.Size;
            return new(new Vector2(_place.X - Width * Size * Rest / 2, _place.Y) * scale, new Vector2(Width * Size * Rest, LineHeight) * scale);
        }
    }

    /// <summary>Places the text for this frame. The newest one stands next to its unit and pushes the earlier ones up, so that none cover each other.</summary>
    /// <param name="shown">All visible texts, the oldest first.</param>
    internal void Place(List<PoolableFlyout> shown, int index)
    {
        var place = Where();
        var (free, wasMoved) = (place.Y, true);
        while (wasMoved)
        {
            wasMoved = false;
            for (var i = index + 1; i < shown.Count; i++)
            {
                var other = shown[i];
                if (!YieldsTo(other) || MathF.Abs(other._place.X - place.X) >= other._halfWidth + _halfWidth || free >= other._place.Y + other.LineHeight - 0.5f
                    || free + LineHeight <= other._place.Y + 0.5f) continue;
                (free, wasMoved) = (other._place.Y + other.LineHeight, true);
            }
        }
        _lift = Math.Max(_lift, free - place.Y);
        // In a high tower of numbers only the latest ones matter, so that the highest fades.
        if (_lift > HighestTower) End();
        MoveTo(place with { Y = place.Y + _lift });
    }

    protected override void OnFrame()
    {
        // A slow frame counts less, as nobody could read the text during it.
        var passed = MathF.Min(LongestFrame, Clock.ReadingDelta);
        (_age, _seen) = (_age + passed, _seen + passed);
        // The text's scene was destroyed.
        var isLost = _camera is not null && _camera == null;
        if (_age >= _seconds || isLost) Dismiss();
    }

    /// <summary>Hides the text and returns it to its pool.</summary>
    internal void Dismiss()
    {
        SceneObject.SetActive(false);
        var onFinished = OnFinished;
        OnFinished = null;
        onFinished?.Invoke();
    }

    private void MoveTo(Vector2 place)
    {
        RectTransform.AnchoredPosition = _place = place;
        // The text swells beyond its size while it appears, and settles then.
        var pop = MathF.Min(1, _age / PopsFor);
        var swell = MathF.Min(1, pop / 0.6f);
        Transform.LocalScale = new(Size * Rest * (swell < 1 ? 0.75f + 0.34f * swell : 1.09f - 0.09f * (pop - 0.6f) / 0.4f));
        Group.Alpha = MathF.Min(IsPushedUp ? AlphaAbove : 1, MathF.Min(swell, (_seconds - _age) / FadesFor));
    }

    /// <summary>The place in canvas units, from the lower left corner of the canvas.</summary>
    protected virtual Vector2 Where()
    {
        var canvas = (RectTransform)Transform.Parent!;
        var (size, left) = (canvas.Rect.Size, 1 - _age / _seconds);
        var place = Point(size) + (_beside ?? new Vector2(0, _camera == null ? OverButton + RisesBy * (1 - left * left) : Start * FigureScale(size.Y)));
        // The text has to stay on the screen. If it is too wide, its beginning is visible.
        var half = MathF.Max(_halfWidth, MathF.Min(size.X / 2, _halfWidth + Margin));
        return new(MathF.Max(half, MathF.Min(place.X, size.X - half)), _camera == null ? Math.Clamp(place.Y, 0, size.Y - Line) : place.Y);
    }
}
