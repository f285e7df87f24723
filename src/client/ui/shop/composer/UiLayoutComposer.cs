using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>What whoever places objects hands on to whoever makes them.</summary>
public abstract class UiLayoutComposerCustomContextData;

/// <param name="numPerRow">0 for no row around it.</param>
/// <param name="height">In canvas units, as the spacing.</param>
public sealed record UiLayoutComposerRowLayoutConfig(int numPerRow, int height, int spacing);

/// <param name="priority">The smallest comes first.</param>
/// <param name="rowLayoutConfigId">What has the same one shares rows.</param>
public sealed record UiLayoutComposerPlacementConfig(
    int priority, string shopProductWidgetAssetId, string? rowLayoutConfigId = null, UiLayoutComposerRowLayoutConfig? uiLayoutComposerRowLayoutConfig = null);

/// <summary>Something that is to stand in a place, and how it is made.</summary>
public sealed record UiLayoutComposerPlacedObject(
    object instantiationData, string objectId, string displayLocation, string? liveEventId,
    Func<UiLayoutComposerPlacedObject, Transform, UiLayoutComposerCustomContextData, SceneObject?> instantiate, UiLayoutComposerPlacementConfig uiLayoutComposerPlacement);

/// <summary>Puts objects into a place in their order; what has a row layout goes into rows of equal cells.</summary>
public static class UiLayoutComposer
{
    public static void InstantiatePlacedObjects(
        IEnumerable<UiLayoutComposerPlacedObject> placedObjects, Transform locator, bool ignoreLayoutConfig, UiLayoutComposerCustomContextData context)
    {
        string? rowId = null;
        UiLayoutComposerRowLayoutConfig? row = null;
        var (parent, count) = (locator, 0);
        foreach (var placed in placedObjects.OrderBy(it => it.uiLayoutComposerPlacement.priority))
        {
            var placement = placed.uiLayoutComposerPlacement;
            if (!ignoreLayoutConfig && (placement.rowLayoutConfigId != rowId || row != null && count >= row.numPerRow))
            {
                (rowId, row, parent, count) = (placement.rowLayoutConfigId, placement.uiLayoutComposerRowLayoutConfig, locator, 0);
                if (row is { numPerRow: > 0 }) parent = CreateRow(locator, row);
            }
            placed.instantiate(placed, parent, context);
            count++;
        }
    }

    private static RectTransform CreateRow(Transform locator, UiLayoutComposerRowLayoutConfig row)
    {
        var it = Shape.New<RectTransform>("Row", "", locator);
        // Its goods are as wide as there is room. Asking for the width that they had would keep them wide in a window that has become narrow.
        var size = it.SceneObject.Add<LayoutElement>();
        (size.PreferredHeight, size.MinWidth, size.PreferredWidth, size.FlexibleWidth) = (row.height, 0, 0, 1);
        it.SceneObject.Add<GridLayout>();
        it.SceneObject.Add<DataDrivenGridLayoutGroup>().Setup(new(columns: row.numPerRow, horizontalStartAxis: true, scaleToFit: false, spacingX: row.spacing));
        return it;
    }
}
