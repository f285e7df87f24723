/*
 * Lays out possible rewards as pooled widgets in centred rows and shrinks them when a row would be
 * too wide. Create builds the rows and the widget template and calls Init, which has to happen
 * before Show or Hide. Show returns the old widgets, asks GetRowsRewardAmount for the row lengths
 * and fills the rows in list order.
 */
using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient;

/// <summary>Rewards in two or three rows of similar length.</summary>
public sealed class RewardGrid : Behaviour
{
    private const int MostInTwoRows = 8;
    /// <summary>
    /// Four tiles take 4 * 164 + 3 * 18 = 710 and keep their size. Five would take 892, so they
    /// shrink to (878 / 5 - 18) / 164, about 0.96.
    /// </summary>
    private const float RewardWidth = 164, RewardHeight = 176, Gap = 18, MostWidth = 860;

    internal RectTransform TopRowGrid = null!, BottomRowGrid = null!;

    /// <summary>The third row; null in grids without one.</summary>
    internal RectTransform? BottomBottomRowGrid;
    internal RewardWidget RewardWidgetPrefab = null!;
    private IWidgetPool _widgetPool = null!;
    private GuiId _guiId;

    public void Init(IWidgetPool? widgetPool, GuiId guiId) => (_widgetPool, _guiId) = (widgetPool!, guiId);

    public void Show(List<PossibleReward> rewards)
    {
        Hide();
        // The top row is never shorter than the others, so its length alone can set the scale for
        // all tiles.
        var (top, bottom, last) = GetRowsRewardAmount(rewards.Count, BottomBottomRowGrid != null);
        BottomRowGrid.SceneObject.SetActive(bottom > 0);
        BottomBottomRowGrid?.SceneObject.SetActive(last > 0);
        // Long rows are scaled down to the width of the panel.
        var scale = MathF.Min(1, ((MostWidth + Gap) / Math.Max(1, top) - Gap) / RewardWidth);
        for (var i = 0; i < rewards.Count; i++)
        {
            // Without a third row, top and bottom add up to the total, so the last choice is not
            // reached.
            var widget = _widgetPool.GetTrackedInstance(this, _guiId, RewardWidgetPrefab, i < top ? TopRowGrid : i < top + bottom ? BottomRowGrid : BottomBottomRowGrid);
            widget.Size(RewardWidth * scale, RewardHeight * scale).Show(rewards[i], default);
        }
    }

    public void Hide() => _widgetPool.ReturnAllTrackedInstances(this);

    /// <summary>
    /// Spreads the remainder from the top: with a third row, 10 gives 4, 3, 3 and 11 gives 4, 4, 3,
    /// while 7 stays in two rows as 4, 3, 0. A single reward gives 1, 0, 0.
    /// </summary>
    public static (int Top, int Bottom, int Last) GetRowsRewardAmount(int total, bool hasThirdRow)
    {
        var rows = hasThirdRow && total > MostInTwoRows ? 3 : 2;
        var (each, rest) = Math.DivRem(total, rows);
        return (rest >= 1 ? each + 1 : each, rest == 2 ? each + 1 : each, rows == 3 ? each : 0);
    }

    /// <param name="owner">The popup that contains the grid.</param>
    public static RewardGrid Create(EngineObject parent, IWidgetOwner owner)
    {
        var column = Shape.New<VerticalLayout>("Rewards", "", parent);
        (column.Spacing, column.ChildAlignment) = (Gap, Align.MiddleCenter);
        var it = column.SceneObject.Add<RewardGrid>();
        it.Init(owner.WidgetPool, owner.GuiId);
        it.RewardWidgetPrefab = PoolableWidget.CreateTemplate<RewardWidget>(it, RewardWidth, RewardHeight);
        (it.TopRowGrid, it.BottomRowGrid, it.BottomBottomRowGrid) = (Row(), Row(), Row());
        return it;

        // Called from left to right in the assignment above, so the top row is created first in
        // the column.
        RectTransform Row()
        {
            var row = Shape.New<HorizontalLayout>("Row", "", column);
            (row.Spacing, row.ChildAlignment) = (Gap, Align.MiddleCenter);
            return row.RectTransform;
        }
    }
}
