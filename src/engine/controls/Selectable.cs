namespace Engine;

public enum ControlState
{
    Normal,
    Highlighted,
    Pressed,
    Selected,
    Disabled,
}

[NeedsRect]
public class Selectable : Behaviour, IPointerDown, IPointerUp, IPointerEnter, IPointerExit, ISelect, IDeselect
{
    public bool Interactable { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Graphic? Target { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>Called at each change of the visual state.</summary>
    protected virtual void OnState(ControlState state, bool instant) => throw Missing.Member();

    public virtual void OnPointerDown(PointerEvent e) => throw Missing.Member();
    public virtual void OnPointerUp(PointerEvent e) => throw Missing.Member();
    public virtual void OnPointerEnter(PointerEvent e) => throw Missing.Member();
    public virtual void OnPointerExit(PointerEvent e) => throw Missing.Member();

    /// <summary>An override that does not call its base refuses the selection.</summary>
    public virtual void OnSelect(PointerEvent e) => throw Missing.Member();
    public virtual void OnDeselect(PointerEvent e) => throw Missing.Member();
}
