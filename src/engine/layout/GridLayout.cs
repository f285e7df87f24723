namespace Engine;

public sealed class GridLayout : LayoutGroup
{
    public Vector2 CellSize { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Vector2 Spacing { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Corner Start { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Axis StartAxis { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>0: as many as fit, as for <see cref="Rows"/>.</summary>
    public int Columns { get => throw Missing.Member(); set => throw Missing.Member(); }
    public int Rows { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>Whichever of columns and rows is fixed.</summary>
    public int FixedCount { get => throw Missing.Member(); set => throw Missing.Member(); }
}
