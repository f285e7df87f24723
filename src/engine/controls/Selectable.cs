namespace Engine;

public enum ControlState
{
    Normal,
    Highlighted,
    Pressed,
    Selected,
    Disabled,
}

/// <summary>A control that a pointer works. Its looks follow its state: normal, highlighted, pressed or disabled.</summary>
[NeedsRect]
public class Selectable : Behaviour, IPointerDown, IPointerUp, IPointerEnter, IPointerExit, ISelect, IDeselect
{
    private static readonly int _normalTrigger = Animator.Hash("Normal"), _pressedTrigger = Animator.Hash("Pressed"), _disabledTrigger = Animator.Hash("Disabled");

    private ControlState? _state;
    private bool _under, _pressed;

    public bool Interactable
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Refresh();
        }
    } = true;

    /// <summary>The graphic that takes the colours of the states.</summary>
    public Graphic? Target { get; set; }

    /// <summary>The picture that the target shows while the control is switched off. Without one the target only gets darker.</summary>
    internal Sprite? Off { get => _off; set => _off = value; }
    [Setting] private Sprite? _off;

    /// <summary>Whether the control works: neither it nor a group around it is switched off.</summary>
    internal bool Works => Interactable && ActiveAndEnabled && CanvasGroup.LetsWork(Transform);

    /// <summary>Whether the control was selected and did not refuse.</summary>
    private protected bool IsSelected { get; private set; }

    /// <summary>Called at each change of the visual state. By default it colours the target and sets the animator's trigger.</summary>
    protected virtual void OnState(ControlState state, bool instant)
    {
        bool greys = _off is not null && Target is Image { Sprite: not null };
        if (greys && Target is Image image && state == ControlState.Disabled != image.Instead is not null)
        {
            image.Instead = state == ControlState.Disabled ? _off : null;
            foreach (var label in GetInChildren<TextLabel>(true))
                label.ColorInstead = state == ControlState.Disabled ? new Color(0.55f, 0.60f, 0.72f) : null;
        }
        if (Target is { } target && target != null)
            // Alpha is left alone: it is how pages hide things.
            target.Tint = (state switch
            {
                ControlState.Highlighted => new Color(0.94f, 0.94f, 0.94f),
                ControlState.Pressed => new Color(0.78f, 0.78f, 0.78f),
                ControlState.Disabled => greys ? Color.White : new Color(0.5f, 0.5f, 0.5f),
                _ => Color.White,
            }).WithAlpha(target.Tint.A);
        if (Get<Animator>() is { Graph: not null, ActiveAndEnabled: true } animator)
            animator.Trigger(state switch
            {
                ControlState.Pressed => _pressedTrigger,
                ControlState.Disabled => _disabledTrigger,
                _ => _normalTrigger,
            });
    }

    public virtual void OnPointerDown(PointerEvent e)
    {
        _pressed = true;
        Refresh();
    }

    public virtual void OnPointerUp(PointerEvent e)
    {
        _pressed = false;
        Refresh();
    }

    public virtual void OnPointerEnter(PointerEvent e)
    {
        _under = true;
        Refresh();
    }

    public virtual void OnPointerExit(PointerEvent e)
    {
        _under = false;
        Refresh();
    }

    /// <summary>Called when the control is selected. An override that does not call its base refuses the selection.</summary>
    public virtual void OnSelect(PointerEvent e)
    {
        IsSelected = true;
        Refresh();
    }

    public virtual void OnDeselect(PointerEvent e)
    {
        IsSelected = false;
        Refresh();
    }

    /// <summary>Updates all controls below an object, after something above them was switched on or off.</summary>
    internal static void RefreshBelow(SceneObject o)
    {
        if (!o.ActiveInHierarchy)
            return;
        foreach (var control in o.GetInChildren<Selectable>())
            control.Refresh();
    }

    internal override void EngineEnabled()
    {
        _state = null;
        Refresh();
    }

    internal override void EngineDisabled()
    {
        _under = _pressed = false;
        // When the control is removed, its target becomes a picture like any other.
        if (SceneObject.ActiveInHierarchy && _state is not ControlState.Normal)
        {
            _state = ControlState.Normal;
            OnState(ControlState.Normal, instant: true);
        }
        if (!IsSelected)
            return;
        IsSelected = false;
        if (EventRouter.Selected == SceneObject)
            EventRouter.Selected = null;
    }

    internal override void EngineParentChanged() => Refresh();

    private protected virtual void Refresh()
    {
        if (!Live)
            return;
        var now = !Works ? ControlState.Disabled
            : _pressed ? ControlState.Pressed
            : IsSelected ? ControlState.Selected
            : _under ? ControlState.Highlighted
            : ControlState.Normal;
        if (now == _state)
            return;
        bool instant = _state is null;
        _state = now;
        OnState(now, instant);
    }
}
