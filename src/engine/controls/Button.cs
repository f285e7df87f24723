namespace Engine;

public class Button : Selectable, IPointerClick, ISubmit
{
    public Signal Clicked { get; } = new();

    public virtual void OnPointerClick(PointerEvent e) => Click();
    public virtual void OnSubmit(PointerEvent e) => Click();

    void Click()
    {
        if (Works)
            Clicked.Send();
    }
}
