namespace Engine;

public class Dropdown : Selectable, IPointerClick, ISubmit
{
    public List<string> Options => throw Missing.Member();
    public int Index { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Signal<int> Changed => throw Missing.Member();
    public void SetSilently(int index) => throw Missing.Member();
    public virtual void OnPointerClick(PointerEvent e) => throw Missing.Member();
    public virtual void OnSubmit(PointerEvent e) => throw Missing.Member();
}
