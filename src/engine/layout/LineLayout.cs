namespace Engine;

public abstract class LineLayout : LayoutGroup
{
    public float Spacing { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool ControlWidth { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool ControlHeight { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool ExpandWidth { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool ExpandHeight { get => throw Missing.Member(); set => throw Missing.Member(); }
}

public sealed class HorizontalLayout : LineLayout;

public sealed class VerticalLayout : LineLayout;
