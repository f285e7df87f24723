namespace Engine;

public class Slider : Selectable, IPotentialDrag, IDrag
{
    public float Value { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>Changing a limit never raises <see cref="Changed"/>.</summary>
    public float Min { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float Max { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Whole { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Signal<float> Changed => throw Missing.Member();
    public void SetSilently(float value) => throw Missing.Member();
    public virtual void OnPotentialDrag(PointerEvent e) => throw Missing.Member();
    public virtual void OnDrag(PointerEvent e) => throw Missing.Member();
}
