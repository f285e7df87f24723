namespace Engine;

/// <summary>Left is the least, right the most.</summary>
public class Slider : Selectable, IPotentialDrag, IDrag
{
    [Setting] float value, min, max = 1;
    [Setting] bool whole;

    public float Value { get => value; set => Set(value, true); }

    /// <summary>Changing a limit never raises <see cref="Changed"/>.</summary>
    public float Min
    {
        get => min;
        set
        {
            min = value;
            Set(this.value, false);
        }
    }

    public float Max
    {
        get => max;
        set
        {
            max = value;
            Set(this.value, false);
        }
    }

    /// <summary>Takes whole numbers only.</summary>
    public bool Whole
    {
        get => whole;
        set
        {
            whole = value;
            Set(this.value, false);
        }
    }

    /// <summary>Reaches from the left end to the value.</summary>
    public RectTransform? Fill
    {
        get;
        set
        {
            field = value;
            Show();
        }
    }

    /// <summary>Stands at the value.</summary>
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

    float Fraction => max > min ? (value - min) / (max - min) : 0;

    void Follow(PointerEvent e)
    {
        var way = Handle is { } handle && handle != null && handle.Parent is RectTransform inner ? inner : RectTransform;
        if (!Works || !way.ScreenToLocal(e.Position, e.Camera, out var at) || way.Rect is not { Width: > 0 } rect)
            return;
        Value = min + (max - min) * Math.Clamp((at.X - rect.X) / rect.Width, 0, 1);
    }

    void Set(float to, bool tell)
    {
        if (whole)
            to = MathF.Round(to);
        to = MathF.Max(min, MathF.Min(max, to));
        if (value == to)
        {
            Show();
            return;
        }
        value = to;
        Show();
        if (tell)
            Changed.Send(value);
    }

    void Show()
    {
        if (Fill is { } fill && fill != null)
            fill.AnchorMax = new(Fraction, fill.AnchorMax.Y);
        if (Handle is { } handle && handle != null)
            (handle.AnchorMin, handle.AnchorMax) = (new(Fraction, handle.AnchorMin.Y), new(Fraction, handle.AnchorMax.Y));
    }
}
