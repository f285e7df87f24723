using Engine;

namespace KalnClient;

public static class ScrollRectExtensions
{
    private const float Seconds = 0.5f, Middle = 0.5f;

    /// <summary>A list that hangs at its upper edge may also be filled afterwards.</summary>
    public static void ScrollToTop(this ScrollRect scrollRect)
    {
        var content = scrollRect.Content;
        if (content.AnchorMin.Y == 1 && content.Pivot.Y == 1) (scrollRect.Velocity, content.AnchoredPosition) = (default, content.AnchoredPosition.SetY(0));
        else if (scrollRect.NormalizedPosition.Y != 1) scrollRect.NormalizedPosition = scrollRect.NormalizedPosition.SetY(1);
    }

    /// <summary>For what is opened anew. Whoever wants another place in a list chooses it afterwards.</summary>
    public static void ScrollListsToTop(this Component page)
    {
        foreach (var list in page.GetInChildren<ScrollRect>(inactive: true))
            if (list.Vertical && list.Content != null) list.ScrollToTop();
    }

    public static void ScrollToBottom(this ScrollRect scrollRect) => scrollRect.NormalizedPosition = scrollRect.NormalizedPosition.SetY(0);

    /// <summary>Brings what lies anywhere in the content to the top, as far as there is enough below it.</summary>
    public static void ScrollVerticallyTo(this ScrollRect scrollRect, RectTransform place)
    {
        if (Find(scrollRect, place, Axis.Vertical, 1, 1) is { } y) scrollRect.NormalizedPosition = scrollRect.NormalizedPosition.SetY(y);
    }

    /// <inheritdoc cref="ScrollVerticallyTo"/>
    public static void ScrollVerticallyToAnimated(this ScrollRect scrollRect, RectTransform place)
    {
        if (Find(scrollRect, place, Axis.Vertical, 1, 1) is { } y) scrollRect.ScrollVerticallyToNormalizedPositionAnimated(y);
    }

    /// <summary>To the middle. What is higher than the view begins at its top.</summary>
    public static void ScrollVerticallyIntoViewAnimated(this ScrollRect scrollRect, RectTransform place)
    {
        Canvas.LayoutAll();
        if (place.Rect.Height > scrollRect.Viewport.Rect.Height) scrollRect.ScrollVerticallyToAnimated(place);
        else scrollRect.ScrollVerticallyToElementAnimated(place);
    }

    /// <summary>Brings it to the middle, as far as there is enough around it.</summary>
    /// <param name="customYPivot">The point of it that comes there, from its lower edge at 0 to its upper one at 1.</param>
    public static void ScrollVerticallyToElementImmediately(this ScrollRect scrollRect, RectTransform elementInScrollRect, float customYPivot = Middle)
    {
        if (Find(scrollRect, elementInScrollRect, Axis.Vertical, customYPivot, Middle) is { } y) scrollRect.NormalizedPosition = scrollRect.NormalizedPosition.SetY(y);
    }

    public static void ScrollHorizontallyToElementImmediately(this ScrollRect scrollRect, RectTransform elementInScrollRect)
    {
        if (Find(scrollRect, elementInScrollRect, Axis.Horizontal, Middle, Middle) is { } x) scrollRect.NormalizedPosition = scrollRect.NormalizedPosition with { X = x };
    }

    /// <inheritdoc cref="ScrollVerticallyToElementImmediately"/>
    public static void ScrollVerticallyToElementAnimated(this ScrollRect scrollRect, RectTransform elementInScrollRect, float customYPivot = Middle)
    {
        if (Find(scrollRect, elementInScrollRect, Axis.Vertical, customYPivot, Middle) is { } y) scrollRect.ScrollVerticallyToNormalizedPositionAnimated(y);
    }

    public static void ScrollHorizontallyToElementAnimated(this ScrollRect scrollRect, RectTransform elementInScrollRect)
    {
        if (Find(scrollRect, elementInScrollRect, Axis.Horizontal, Middle, Middle) is { } to)
            Tween.To(scrollRect, () => scrollRect.NormalizedPosition.X, x => scrollRect.NormalizedPosition = scrollRect.NormalizedPosition with { X = x }, to, Seconds, Ease.ExpoOut);
    }

    /// <summary>For rows that are all equally high, of which only those in view need to be there.</summary>
    public static void ScrollVerticallyToPositionAnimated(this ScrollRect scrollRect, int elementsCount, int elementIndex)
    {
        Canvas.LayoutAll();
        if (Find(scrollRect, 1 - (elementIndex + Middle) / elementsCount, Axis.Vertical, Middle) is { } y) scrollRect.ScrollVerticallyToNormalizedPositionAnimated(y);
    }

    /// <param name="normalizedPosition">1 is the top.</param>
    public static void ScrollVerticallyToNormalizedPositionAnimated(this ScrollRect scrollRect, float normalizedPosition) => Tween.To(
        scrollRect, () => scrollRect.NormalizedPosition.Y, y => scrollRect.NormalizedPosition = scrollRect.NormalizedPosition.SetY(y), normalizedPosition,
        Seconds, Ease.ExpoOut);

    private static float? Find(ScrollRect scrollRect, RectTransform place, Axis axis, float pivot, float pointOfView)
    {
        // Its list may have been filled anew meanwhile.
        if (place == null || place.SceneObject.GetInParents<Canvas>(true) == null) return null;
        Canvas.LayoutAll();
        var (all, it) = (scrollRect.Content.OnScreen(), place.OnScreen());
        var before = axis == Axis.Horizontal ? it.X - all.X : it.Y - all.Y;
        return Find(scrollRect, (before + pivot * it.Along(axis)) / all.Along(axis), axis, pointOfView);
    }

    /// <param name="pointOfContent">From its left or lower end at 0 to the other one at 1.</param>
    /// <param name="pointOfView">Where it is to be seen, counted alike.</param>
    /// <returns>The normalized position; none where all is seen.</returns>
    private static float? Find(ScrollRect scrollRect, float pointOfContent, Axis axis, float pointOfView)
    {
        float content = scrollRect.Content.Rect.Along(axis), view = scrollRect.Viewport.Rect.Along(axis);
        return content <= view ? null : Math.Clamp((pointOfContent * content - pointOfView * view) / (content - view), 0, 1);
    }
}
