using Engine;

namespace KalnClient;

/// <summary>Computes positions and sizes for parts of the interface: over the world, inside each other, and on whole pixels.</summary>
public static class UiUtils
{
    /// <summary>Where a point of the world lies on a canvas, in canvas units from the canvas' pivot.</summary>
    public static Vector2 PositionOf3dIn2d(Camera cameraRendering3d, Vector3 worldPosition3d, RectTransform canvasRendering2d)
    {
        var point = cameraRendering3d.WorldToViewport(worldPosition3d);
        return canvasRendering2d.Rect.Size * (new Vector2(point.X, point.Y) - canvasRendering2d.Pivot);
    }

    /// <summary>Moves a rectangle into another one. If it is too large, it keeps to the right and upper edge.</summary>
    public static void RestrictRectIntoRect(RectTransform transformToRestrict, RectTransform restrictionRect)
    {
        Rect rect = transformToRestrict.Rect, limits = restrictionRect.Rect;
        var min = TransformPoint(restrictionRect, transformToRestrict, rect.Min);
        var max = TransformPoint(restrictionRect, transformToRestrict, rect.Max);
        Vector2 shift = new(Shift(min.X, max.X, limits.Min.X, limits.Max.X), Shift(min.Y, max.Y, limits.Min.Y, limits.Max.Y));
        transformToRestrict.AnchoredPosition += TransformDirection(transformToRestrict, restrictionRect, shift);
    }

    public static Vector2 TransformPoint(Transform targetSpace, Transform currentSpace, Vector2 point)
    {
        if (targetSpace == currentSpace) return point;
        var there = targetSpace.ToLocal(currentSpace.ToWorld(new(point, 0)));
        return new(there.X, there.Y);
    }

    /// <summary>Converts a direction from one space to another. The scales of both don't matter.</summary>
    public static Vector2 TransformDirection(Transform targetSpace, Transform currentSpace, Vector2 point)
    {
        if (targetSpace == currentSpace) return point;
        var there = Vector3.Transform(new(point, 0), Quaternion.Inverse(targetSpace.Rotation) * currentSpace.Rotation);
        return new(there.X, there.Y);
    }

    /// <summary>The size nearest to the given one that covers whole pixels of the screen, at least one.</summary>
    public static float CalculateObjectSizeForPixelPerfectRendering(float objectOriginalSize, float screenSize, float canvasSize, float containerScale)
    {
        var pixels = MathF.Max(1, MathF.Round(screenSize / canvasSize * (objectOriginalSize * containerScale), MidpointRounding.ToEven));
        return pixels * canvasSize / screenSize / containerScale;
    }

    /// <summary>The width nearest to the given one that covers whole pixels of the window, for a piece on a canvas.</summary>
    public static float FitToPixels(this Component on, float width) =>
        on.SceneObject.GetInParents<Canvas>(true) is { } canvas ? CalculateObjectSizeForPixelPerfectRendering(width, Display.Size.X, canvas.Root.RectTransform.Rect.Width, 1) : width;

    private static float Shift(float min, float max, float lower, float upper) => max > upper ? upper - max : min < lower ? lower - min : 0;
}
