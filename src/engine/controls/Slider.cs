/*
 * Keeps a number between two limits and lets a pointer choose it by pressing or dragging. Pointer
 * input goes through Follow to Value; changes of value, limits or rounding all end in Set, which
 * has Show move the anchors of the bar and the knob. Set Max before Value: with the initial limits
 * 0 and 1, a value of 5 is stored as 1.
 */
namespace Engine;

/// <summary>A horizontal slider, with the least value on the left.</summary>
public class Slider : Selectable, IPotentialDrag, IDrag
{
    [Setting] private float _value, _min, _max = 1;
    [Setting] private bool _whole;

    public float Value { get => _value; set => Set(value, true); }

    /// <summary>The least value. Changing a limit never raises <see cref="Changed"/>.</summary>
    public float Min
    {
        get => _min;
        set
        {
            _min = value;
            Set(_value, false);
        }
    }

    public float Max
    {
        get => _max;
        set
        {
            _max = value;
            Set(_value, false);
        }
    }

    /// <summary>Whether only whole numbers can be chosen.</summary>
    public bool Whole
    {
        get => _whole;
        set
        {
            _whole = value;
            Set(_value, false);
        }
    }

    /// <summary>The bar that reaches from the left end to the value.</summary>
    public RectTransform? Fill
    {
        get;
        set
        {
            field = value;
            Show();
        }
    }

    /// <summary>The knob that stands at the value.</summary>
    public RectTransform? Handle
    {
        get;
        set
        {
            field = value;
            Show();
        }
    }

    public Signal<float> Changed { get; } = new();

    public void SetSilently(float value) => Set(value, false);

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        Follow(e);
    }

    public virtual void OnPotentialDrag(PointerEvent e) { }
    public virtual void OnDrag(PointerEvent e) => Follow(e);

    internal override void EngineEnabled()
    {
        base.EngineEnabled();
        Show();
    }

    /// <summary>
    /// Zero when the limits are equal or crossed, which avoids a division by zero.
    /// </summary>
    private float Fraction => _max > _min ? (_value - _min) / (_max - _min) : 0;

    private void Follow(PointerEvent e)
    {
        // The knob's anchors are fractions of its parent, so the pointer is measured in that same
        // rectangle.
        var way = Handle is { } handle && handle != null && handle.Parent is RectTransform inner ? inner : RectTransform;
        if (!Works || !way.ScreenToLocal(e.Position, e.Camera, out var at) || way.Rect is not { Width: > 0 } rect)
            return;
        // With limits 10 and 20 and a rectangle that starts at -50 and is 200 wide, a pointer at 0
        // gives a quarter, so 12.5, which Whole turns into 12.
        Value = _min + (_max - _min) * Math.Clamp((at.X - rect.X) / rect.Width, 0, 1);
    }

    /// <summary>
    /// Halves round to the even number. Clamping comes last, so a limit that is not whole can still
    /// be the result; if Min exceeds Max, Min wins.
    /// </summary>
    private void Set(float to, bool tell)
    {
        if (_whole)
            to = MathF.Round(to);
        to = MathF.Max(_min, MathF.Min(_max, to));
        if (_value == to)
        {
            // The value stayed, but a limit may have moved, which shifts its place on the track.
            Show();
            return;
        }
        _value = to;
        Show();
        if (tell)
            Changed.Send(_value);
    }

    private void Show()
    {
        if (Fill is { } fill && fill != null)
            fill.AnchorMax = new(Fraction, fill.AnchorMax.Y);
        if (Handle is { } handle && handle != null)
            (handle.AnchorMin, handle.AnchorMax) = (new(Fraction, handle.AnchorMin.Y), new(Fraction, handle.AnchorMax.Y));
    }
}
