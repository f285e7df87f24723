using Engine;

namespace KalnClient;

/// <summary>A short text that rises from a point of the board or the screen and fades.</summary>
public class PoolableFlyout : Behaviour
{
    private const float RisesBy = 90, Line = 62, FadesFor = 0.35f, PopsFor = 0.12f;

    public TextLabel Label = null!;
    public Localize Text = null!;
    public CanvasGroup Group = null!;

    private Camera? _camera;
    private Vector3 _at;
    private float _age, _seconds = 1, _lift;

    public Action? OnFinished { get; set; }

    /// <param name="camera">Sees the point that the text stays over.</param>
    public void Show(Vector3 at, Camera? camera, float seconds)
    {
        (_at, _camera, _age, _seconds, _lift) = (at, camera, 0, seconds, 0);
        Rest = Where(1);
        // Above those that would cover it, the lowest first.
        var others = Transform.Parent!.Select(t => t.SceneObject.ActiveSelf ? t.Get<PoolableFlyout>() : null).OfType<PoolableFlyout>().Where(f => f != this);
        foreach (var other in others.OrderBy(f => f.Rest.Y))
            if (MathF.Abs(other.Rest.Y - Rest.Y) < Line && MathF.Abs(other.Rest.X - Rest.X) < (other.Width + Width) / 2)
            {
                _lift += other.Rest.Y + Line - Rest.Y;
                Rest = Where(1);
            }
        Place();
    }

    /// <summary>Where it ends on the canvas.</summary>
    private Vector2 Rest { get; set; }

    /// <summary>What must stay on the screen.</summary>
    protected virtual float Width => Label.PreferredSize.X;

    protected void Restart() => _age = 0;

    protected override void OnLateFrame()
    {
        _age += Clock.Delta;
        if (_age < _seconds)
        {
            Place();
            return;
        }
        SceneObject.SetActive(false);
        var onFinished = OnFinished;
        OnFinished = null;
        onFinished?.Invoke();
    }

    private void Place()
    {
        RectTransform.AnchoredPosition = Where(_age / _seconds);
        Transform.LocalScale = new(0.7f + 0.3f * MathF.Min(1, _age / PopsFor));
        Group.Alpha = MathF.Min(1, (_seconds - _age) / FadesFor);
    }

    private Vector2 Where(float done)
    {
        var canvas = (RectTransform)Transform.Parent!;
        var (size, seen) = (new Vector2(canvas.Rect.Width, canvas.Rect.Height), _camera == null ? new(0.5f) : _camera.WorldToViewport(_at));
        var place = new Vector2(seen.X, seen.Y) * size + new Vector2(0, _lift + RisesBy * (1 - (1 - done) * (1 - done)));
        // Nothing may stand outside the screen.
        var half = MathF.Min(size.X / 2, Width / 2 + 20);
        return new(Math.Clamp(place.X, half, size.X - half), place.Y);
    }
}
