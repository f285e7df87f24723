namespace Engine;

public class InputField : Selectable, IPointerClick, IBeginDrag, IDrag, IEndDrag, ISubmit
{
    public string Text { get => throw Missing.Member(); set => throw Missing.Member(); }
    public int Limit { get => throw Missing.Member(); set => throw Missing.Member(); }
    public int Caret { get => throw Missing.Member(); set => throw Missing.Member(); }
    public int SelectionStart { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool MultiLine { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool ReadOnly { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Focused => throw Missing.Member();
    public bool Cancelled => throw Missing.Member();
    public TextLabel Label { get => throw Missing.Member(); set => throw Missing.Member(); }
    public TextLabel Placeholder { get => throw Missing.Member(); set => throw Missing.Member(); }

    public Signal<string> Changed => throw Missing.Member();
    public Signal<string> Submitted => throw Missing.Member();
    public Signal<string> Ended => throw Missing.Member();
    public Signal<string> Focus => throw Missing.Member();

    public void SetSilently(string text) => throw Missing.Member();
    public void Activate() => throw Missing.Member();
    public void Deactivate() => throw Missing.Member();

    public virtual void OnPointerClick(PointerEvent e) => throw Missing.Member();
    public virtual void OnBeginDrag(PointerEvent e) => throw Missing.Member();
    public virtual void OnDrag(PointerEvent e) => throw Missing.Member();
    public virtual void OnEndDrag(PointerEvent e) => throw Missing.Member();
    public virtual void OnSubmit(PointerEvent e) => throw Missing.Member();
}
