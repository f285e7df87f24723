namespace Engine;

public enum ControlState
{
    Normal,
    Highlighted,
    Pressed,
    Selected,
    Disabled,
}

/// <summary>Something that a pointer works. Its looks follow what is done to it.</summary>
[NeedsRect]
public class Selectable : Behaviour, IPointerDown, IPointerUp, IPointerEnter, IPointerExit, ISelect, IDeselect
{
    static readonly int NormalTrigger = Animator.Hash("Normal"), PressedTrigger = Animator.Hash("Pressed"), DisabledTrigger = Animator.Hash("Disabled");

    ControlState? state;
    bool under, pressed;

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

    /// <summary>Takes the colours of the states.</summary>
    public Graphic? Target { get; set; }

    /// <summary>What the target shows while the control is switched off. Without one it only gets darker.</summary>
    internal Sprite? Off { get => off; set => off = value; }
    [Setting] Sprite? off;

    /// <summary>Neither itself nor a group around it is switched off.</summary>
    internal bool Works => Interactable && ActiveAndEnabled && CanvasGroup.LetsWork(Transform);

    /// <summary>Has the selection and took it.</summary>
    private protected bool IsSelected { get; private set; }

    /// <summary>Called at each change of the visual state. Colours the target and sets the animator's trigger.</summary>
    protected virtual void OnState(ControlState state, bool instant)
    {
        bool greys = off is not null && Target is Image { Sprite: not null };
        if (greys && Target is Image image && state == ControlState.Disabled != image.Instead is not null)
        {
            image.Instead = state == ControlState.Disabled ? off : null;
            foreach (var label in GetInChildren<TextLabel>(true))
                label.ColorInstead = state == ControlState.Disabled ? new Color(0.55f, 0.60f, 0.72f) : null;
        }
        if (Target is { } target && target != null)
            // Whoever hides what is out of sight does so by alpha.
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
                ControlState.Pressed => PressedTrigger,
                ControlState.Disabled => DisabledTrigger,
                _ => NormalTrigger,
            });
    }

    public virtual void OnPointerDown(PointerEvent e)
    {
        pressed = true;
        Refresh();
    }

    public virtual void OnPointerUp(PointerEvent e)
    {
        pressed = false;
        Refresh();
    }

    public virtual void OnPointerEnter(PointerEvent e)
    {
        under = true;
        Refresh();
    }

    public virtual void OnPointerExit(PointerEvent e)
    {
        under = false;
        Refresh();
    }

    /// <summary>An override that does not call its base refuses the selection.</summary>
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

    /// <summary>Something above it has changed.</summary>
    internal static void RefreshBelow(SceneObject o)
    {
        if (!o.ActiveInHierarchy)
            return;
        foreach (var control in o.GetInChildren<Selectable>())
            control.Refresh();
    }

    internal override void EngineEnabled()
    {
        state = null;
        Refresh();
    }

    internal override void EngineDisabled()
    {
        under = pressed = false;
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
            : pressed ? ControlState.Pressed
            : IsSelected ? ControlState.Selected
            : under ? ControlState.Highlighted
            : ControlState.Normal;
        if (now == state)
            return;
        bool instant = state is null;
        state = now;
        OnState(now, instant);
    }
}
