using Engine;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Base class for popups with much content. In a wide window, which is low, they are about twice as wide with two halves side by side.</summary>
public abstract class HalvesPopup : PanelPopup
{
    protected const float Inner = 952;
    private const float Least = 860, Gap = 24, WideGap = 88, WideWidth = 2 * Inner + 80 + WideGap;

    private readonly List<ColumnLayout> _halves = [];

    protected override float Width => 1032;

    /// <summary>The width of the content in a half.</summary>
    protected float HalfWidth => HalfBeside(_halves[0].Spacing) is >= Least and var half ? half : Inner;

    /// <summary>Adds two parts that stand side by side in a wide window.</summary>
    protected ColumnLayout BuildHalves()
    {
        _halves.Add(Grid(Body, Least, Gap));
        return _halves[^1];
    }

    /// <summary>In a wide window each half is as wide as the popup in a narrow one, if there is room.</summary>
    protected override void Fit()
    {
        Body.SizeDelta = new(PageLayout.IsWide ? MathF.Min(WideWidth, PageLayout.WidestPanel) : Width, Body.SizeDelta.Y);
        foreach (var halves in _halves) halves.Spacing = PageLayout.IsWide && HalfBeside(WideGap) >= Least ? WideGap : Gap;
    }

    private float HalfBeside(float gap) => (Body.SizeDelta.X - (Width - Inner) - gap) / 2;
}
