using Engine;

namespace KalnClient;

/// <summary>A grid that fits its rows or columns into the available area. The configuration defines their number.</summary>
public sealed class DataDrivenGridLayoutGroup : Behaviour
{
    /// <param name="rows">The number of rows; 0 to use the number of columns.</param>
    /// <param name="widthPadding">The padding at each side as a share of the width. heightPadding is the same for the height.</param>
    /// <param name="cellAspect">The aspect ratio of the cells; 0 to fill the area.</param>
    /// <param name="inScrollableContext">Whether the grid may be larger than its area.</param>
    public readonly record struct Settings(
        int rows = 0, int columns = 0, bool horizontalStartAxis = false, bool scaleToFit = true, float widthPadding = 0, float heightPadding = 0, float spacingX = 0, float spacingY = 0,
        float cellAspect = 0, bool inScrollableContext = false);

    private GridLayout? _gridLayoutGroup;
    private Settings _settings;

    public void Setup(Settings settings)
    {
        (_gridLayoutGroup, _settings) = (Get<GridLayout>(), settings);
        Fit();
    }

    protected override void OnLateFrame() => Fit();

    /// <summary>Computes the sizes. Done in each frame, and on demand when they are needed at once.</summary>
    public void Fit()
    {
        if (_gridLayoutGroup is not { } grid) return;
        var (it, count, area) = (_settings, 0, RectTransform.Rect.Size);
        for (var i = 0; i < Transform.ChildCount; i++)
            if (Transform.Child(i).SceneObject.ActiveSelf) count++;
        float across = (int)(area.X * it.widthPadding), down = (int)(area.Y * it.heightPadding);
        Vector2 inner = new(area.X - across * 2, area.Y - down * 2), cell = default;
        if (it.rows >= 1)
        {
            cell.Y = (inner.Y - it.spacingY * (it.rows - 1)) / it.rows;
            cell.X = it.scaleToFit || it.cellAspect == 0 ? inner.X / Math.Max(1, count) : FitLine(cell.Y / it.cellAspect, inner.X, it.spacingX, ref across);
        }
        else if (it.columns >= 1)
        {
            cell.X = (inner.X - it.spacingX * (it.columns - 1)) / it.columns;
            cell.Y = it.scaleToFit ? inner.Y / Math.Max(1, count) : it.cellAspect == 0 ? inner.Y : FitLine(cell.X / it.cellAspect, inner.Y, it.spacingY, ref down);
        }
        (grid.Rows, grid.Columns) = (it.rows, it.rows >= 1 ? 0 : it.columns);
        (grid.Padding, grid.Spacing, grid.CellSize, grid.StartAxis) = (
            new(across, across, down, down), new(it.spacingX, it.spacingY), Vector2.Max(cell, default), it.horizontalStartAxis ? Axis.Horizontal : Axis.Vertical);

        float FitLine(float size, float room, float spacing, ref float padding)
        {
            var total = size * count + spacing * Math.Max(0, count - 1);
            if (total < room) padding = (int)(room - total) / 2;
            else if (!it.inScrollableContext) size -= (total - room) / Math.Max(1, count);
            return size;
        }
    }
}

/// <summary>A titled frame for a list of rewards.</summary>
public sealed class OfferItemsWidget : Behaviour
{
    public TextLabel? Header { get; internal set; }
    public RectTransform ItemsRoot { get; internal set; } = null!;
}

/// <summary>A button with a single action.</summary>
public sealed class ButtonWidget : Behaviour
{
    private Action? _onButtonPressed;

    public void Init(Action onButtonPressed) => _onButtonPressed = onButtonPressed;
    public void OnButtonPressed() => _onButtonPressed?.Invoke();
}
