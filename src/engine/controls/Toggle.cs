namespace Engine;

public class Toggle : Selectable, IPointerClick, ISubmit
{
    public bool On { get => throw Missing.Member(); set => throw Missing.Member(); }
    public ToggleGroup? Group { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>Shown while on.</summary>
    public Graphic? Mark { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Signal<bool> Changed => throw Missing.Member();
    public void SetSilently(bool on) => throw Missing.Member();
    public virtual void OnPointerClick(PointerEvent e) => throw Missing.Member();
    public virtual void OnSubmit(PointerEvent e) => throw Missing.Member();
}

public sealed class ToggleGroup : Behaviour
{
    public bool AllowNone { get => throw Missing.Member(); set => throw Missing.Member(); }
}
