using Engine;

namespace KalnClient;

/// <summary>A short text that rises from a point of the board or the screen and fades.</summary>
public class PoolableFlyout : Behaviour
{
    /// <summary>From the middle of a button to what is said of it.</summary>
    private const float OverButton = 70;

    private const float Line = 62, FadesFor = 0.35f, LongestFrame = 0.25f, PopsFor = 0.16f, HighestTower = Line * 1.6f, Margin = 20;

    public TextLabel Label = null!;
    public Localize Text = null!;
    public CanvasGroup Group = null!;

    private Camera? _camera;
    private Vector2 _place;
    private Vector2? _beside;
    private float _age, _seconds = 1, _lift, _halfWidth;

    public Action? OnFinished { get; set; }

    /// <summary>The point that it stays over.</summary>
    protected Vector3 At { get; set; }

    /// <param name="camera">Sees the point that the text stays over. None for a point of the interface.</param>
    public void Show(Vector3 at, Camera? camera, float seconds)
    {
        (At, _camera, _age, _seconds, _lift, _beside) = (at, camera, 0, seconds, 0, null);
        Fit();
        MoveTo(Where());
    }

    /// <summary>After what it says has changed.</summary>
    protected void Fit() => _halfWidth = Width * Size / 2;

    /// <summary>How far from its point it stays.</summary>
    /// <param name="corner">Its lower left corner, in pixels.</param>
    internal void StandAt(Vector2 corner)
    {
        var canvas = ((RectTransform)Transform.Parent!).Rect.Size;
        _beside = corner / Display.Size * canvas + new Vector2(_halfWidth, 0) - Point(canvas);
        MoveTo(Where());
    }

    /// <summary>Whom it is about, in pixels, from the feet to the top of the head.</summary>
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

    /// <summary>The nearest point of whom it is about, in the units of the canvas: the side of the body, the top of the head, or what lies free below the bars.</summary>
    protected Vector2 Nearest(Vector2 from)
    {
        var size = ((RectTransform)Transform.Parent!).Rect.Size;
        var (feet, figure) = (Point(size), FigureScale(size.Y));
        var way = (from - feet) / figure;
        // Further down stands the head of the next one.
        return feet + new Vector2(Math.Clamp(way.X, -34, 34), way.Y < 0 && MathF.Abs(way.X) < 34 ? -24 : Math.Clamp(way.Y, 16, 84)) * figure;
    }

    /// <summary>Looks for a place where it covers nobody.</summary>
    internal virtual bool LooksForRoom => _camera is not null;

    /// <summary>Units of the canvas for what is a unit of a figure's bars.</summary>
    protected float FigureScale(float height) => _camera == null ? 1 : UnitRoom.ScaleFor(_camera, height);

    /// <summary>Where it would stand over another point of the board, in pixels.</summary>
    internal Rect Over(Vector3 at)
    {
        var canvas = ((RectTransform)Transform.Parent!).Rect.Size;
        var (point, size) = ((Point(canvas, at) + new Vector2(0, Start * FigureScale(canvas.Y))) * Display.Size / canvas, OnScreen.Size);
        return new(point - new Vector2(size.X / 2, 0), size);
    }

    private Vector2 Point(Vector2 canvas) => Point(canvas, At);

    private Vector2 Point(Vector2 canvas, Vector3 at)
    {
        var seen = _camera == null ? Transform.Parent!.ToLocal(at) : _camera.WorldToViewport(at);
        return _camera == null ? canvas / 2 + new Vector2(seen.X, seen.Y) : new Vector2(seen.X, seen.Y) * canvas;
    }

    /// <summary>What must stay on the screen.</summary>
    protected virtual float Width => Label.PreferredSize.X;

    /// <summary>What the next one above it leaves free.</summary>
    protected virtual float LineHeight => Line * Size * Rest;

    /// <summary>From the feet upwards.</summary>
    protected virtual float Start => 40;

    /// <summary>On its way.</summary>
    protected virtual float RisesBy => 64;

    /// <summary>Others make room for it.</summary>
    protected virtual bool Stays => false;

    /// <summary>What weighs more is written larger.</summary>
    protected virtual float Size => 1;

    /// <summary>What remains of its size once a later one has pushed it up.</summary>
    protected virtual float SizeAbove => 1;

    private float Rest => _lift > 1 ? SizeAbove : 1;

    protected void Restart() => _age = 0;

    /// <summary>As long as if it came now.</summary>
    protected void Stay() => _age = MathF.Min(_age, PopsFor);

    /// <summary>Whoever tries the same again gets the same answer, not a second one.</summary>
    internal bool AnswersAgain(PoolableFlyout other)
    {
        if (Label == null || Label.Text != other.Label.Text || _camera != other._camera || !IsNear(other.At)) return false;
        Restart();
        return true;
    }

    protected bool IsNear(Vector3 at) => Vector3.DistanceSquared(at, At) < 1;

    /// <summary>Fades now.</summary>
    protected void End() => _age = MathF.Max(_age, _seconds - FadesFor);

    /// <summary>What it covers, in pixels of the screen.</summary>
    public Rect OnScreen
    {
        get
        {
            var scale = Display.Size / ((RectTransform)Transform.Parent!).Rect.Size;
            return new(new Vector2(_place.X - Width * Size * Rest / 2, _place.Y) * scale, new Vector2(Width * Size * Rest, LineHeight) * scale);
        }
    }

    /// <summary>Places it for this frame, over those that came later: the newest number is the one next to its unit. No two cover each other, not even while they move.</summary>
    /// <param name="shown">The oldest first.</param>
    internal void Place(List<PoolableFlyout> shown, int index)
    {
        var place = Where();
        var (free, wasMoved) = (place.Y, !Stays);
        while (wasMoved)
        {
            wasMoved = false;
            for (var i = index + 1; i < shown.Count; i++)
            {
                var other = shown[i];
                if (MathF.Abs(other._place.X - place.X) >= other._halfWidth + _halfWidth || free >= other._place.Y + other.LineHeight - 0.5f
                    || free + LineHeight <= other._place.Y + 0.5f) continue;
                (free, wasMoved) = (other._place.Y + other.LineHeight, true);
            }
        }
        _lift = Math.Max(_lift, free - place.Y);
        // A tower of numbers tells no more than its last ones.
        if (_lift > HighestTower) End();
        MoveTo(place with { Y = place.Y + _lift });
    }

    protected override void OnFrame()
    {
        // What comes up in a late picture has not been read in it.
        _age += MathF.Min(LongestFrame, Clock.ReadingDelta);
        // What it tells of went with its scene.
        var isLost = _camera is not null && _camera == null;
        if (_age >= _seconds || isLost) Dismiss();
    }

    /// <summary>Back to where it came from.</summary>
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
        var pop = MathF.Min(1, _age / PopsFor);
        Transform.LocalScale = new(Size * Rest * (pop < 0.6f ? 0.4f + 1.15f * pop : 1.09f - 0.09f * (pop - 0.6f) / 0.4f));
        Group.Alpha = MathF.Min(1, (_seconds - _age) / FadesFor);
    }

    /// <summary>In the units of the canvas, from its lower left corner.</summary>
    protected virtual Vector2 Where()
    {
        var canvas = (RectTransform)Transform.Parent!;
        var (size, left) = (canvas.Rect.Size, 1 - _age / _seconds);
        var place = Point(size) + (_beside ?? new Vector2(0, (_camera == null ? OverButton : Start * FigureScale(size.Y)) + RisesBy * (1 - left * left)));
        // Nothing may stand outside the screen. Of what is too wide the beginning is seen.
        var half = MathF.Max(_halfWidth, MathF.Min(size.X / 2, _halfWidth + Margin));
        return new(MathF.Max(half, MathF.Min(place.X, size.X - half)), _camera == null ? Math.Clamp(place.Y, 0, size.Y - Line) : place.Y);
    }
}
