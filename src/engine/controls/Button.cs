namespace Engine;

public class Button : Selectable, IPointerClick, ISubmit
{
    public Signal Clicked => throw Missing.Member();
    public virtual void OnPointerClick(PointerEvent e) => throw Missing.Member();
    public virtual void OnSubmit(PointerEvent e) => throw Missing.Member();
}
