using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Data that are passed on to the functions that make the placed objects.</summary>
public abstract class UiLayoutComposerCustomContextData;

/// <param name="numPerRow">The number of objects in a row; 0 for no row.</param>
/// <param name="height">The height in canvas units, like the spacing.</param>
public sealed record UiLayoutComposerRowLayoutConfig(int numPerRow, int height, int spacing);

/// <param name="priority">The priority; the smallest number comes first.</param>
/// <param name="rowLayoutConfigId">The id of the row layout. Objects with the same one share rows.</param>
public sealed record UiLayoutComposerPlacementConfig(
    int priority, string shopProductWidgetAssetId, string? rowLayoutConfigId = null, UiLayoutComposerRowLayoutConfig? uiLayoutComposerRowLayoutConfig = null);

/// <summary>An object for a place, with the function that makes it.</summary>
public sealed record UiLayoutComposerPlacedObject(
    object instantiationData, string objectId, string displayLocation, string? liveEventId,
    Func<UiLayoutComposerPlacedObject, Transform, UiLayoutComposerCustomContextData, SceneObject?> instantiate, UiLayoutComposerPlacementConfig uiLayoutComposerPlacement);

/// <summary>Puts objects into a place in their order. Those with a row layout are put into rows of equal cells.</summary>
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
        // The rows ask for no width of their own: otherwise they would stay wide when the window becomes narrower.
        var size = it.SceneObject.Add<LayoutElement>();
        (size.PreferredHeight, size.MinWidth, size.PreferredWidth, size.FlexibleWidth) = (row.height, 0, 0, 1);
        it.SceneObject.Add<GridLayout>();
        it.SceneObject.Add<DataDrivenGridLayoutGroup>().Setup(new(columns: row.numPerRow, horizontalStartAxis: true, scaleToFit: false, spacingX: row.spacing));
        return it;
    }
}
