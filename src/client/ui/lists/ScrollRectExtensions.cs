using Engine;

namespace KalnClient;

public static class ScrollRectExtensions
{
    private const float Seconds = 0.5f, Middle = 0.5f;

    /// <summary>Scrolls to the top. A list that is anchored at its upper edge may also be filled afterwards.</summary>
    public static void ScrollToTop(this ScrollRect scrollRect)
    {
        var content = scrollRect.Content;
        if (content.AnchorMin.Y == 1 && content.Pivot.Y == 1) (scrollRect.Velocity, content.AnchoredPosition) = (default, content.AnchoredPosition.SetY(0));
        else if (scrollRect.NormalizedPosition.Y != 1) scrollRect.NormalizedPosition = scrollRect.NormalizedPosition.SetY(1);
    }

    /// <summary>Scrolls all lists of a page to the top, when it is opened. Other positions have to be set after that.</summary>
    public static void ScrollListsToTop(this Component page)
    {
        foreach (var list in page.GetInChildren<ScrollRect>(inactive: true))
            if (list.Vertical && list.Content != null) list.ScrollToTop();
    }

    public static void ScrollToBottom(this ScrollRect scrollRect) => scrollRect.NormalizedPosition = scrollRect.NormalizedPosition.SetY(0);

    /// <summary>Scrolls an element to the top of the view, as far as there is enough content below it.</summary>
    /// <param name="above">How much stays visible above the element.</param>
    public static void ScrollVerticallyTo(this ScrollRect scrollRect, RectTransform place, float above = 0)
    {
        if (Find(scrollRect, place, Axis.Vertical, 1, 1 - above / scrollRect.Viewport.Rect.Height) is { } y) scrollRect.NormalizedPosition = scrollRect.NormalizedPosition.SetY(y);
    }

    /// <inheritdoc cref="ScrollVerticallyTo"/>
    public static void ScrollVerticallyToAnimated(this ScrollRect scrollRect, RectTransform place)
    {
        if (Find(scrollRect, place, Axis.Vertical, 1, 1) is { } y) scrollRect.ScrollVerticallyToNormalizedPositionAnimated(y);
    }

    /// <summary>Scrolls an element to the middle of the view. One that is higher than the view begins at its top.</summary>
    public static void ScrollVerticallyIntoViewAnimated(this ScrollRect scrollRect, RectTransform place)
    {
        Canvas.LayoutAll();
        if (place.Rect.Height > scrollRect.Viewport.Rect.Height) scrollRect.ScrollVerticallyToAnimated(place);
        else scrollRect.ScrollVerticallyToElementAnimated(place);
    }

    /// <summary>Scrolls an element to the middle, as far as there is enough content around it.</summary>
    /// <param name="customYPivot">The point of the element that comes to the middle, from 0 at its lower edge to 1 at its upper one.</param>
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

    /// <summary>Scrolls to an entry of a list with rows of equal height, of which only the visible ones need to exist.</summary>
    public static void ScrollVerticallyToPositionAnimated(this ScrollRect scrollRect, int elementsCount, int elementIndex)
    {
        Canvas.LayoutAll();
        if (Find(scrollRect, 1 - (elementIndex + Middle) / elementsCount, Axis.Vertical, Middle) is { } y) scrollRect.ScrollVerticallyToNormalizedPositionAnimated(y);
    }

    /// <param name="normalizedPosition">The position to scroll to; 1 is the top.</param>
    public static void ScrollVerticallyToNormalizedPositionAnimated(this ScrollRect scrollRect, float normalizedPosition) => Tween.To(
        scrollRect, () => scrollRect.NormalizedPosition.Y, y => scrollRect.NormalizedPosition = scrollRect.NormalizedPosition.SetY(y), normalizedPosition,
        Seconds, Ease.ExpoOut);

    private static float? Find(ScrollRect scrollRect, RectTransform place, Axis axis, float pivot, float pointOfView)
    {
        // The list may have been filled again meanwhile, so that the element is not in it any more.
        if (place == null || place.SceneObject.GetInParents<Canvas>(true) == null) return null;
        Canvas.LayoutAll();
        var (all, it) = (scrollRect.Content.OnScreen(), place.OnScreen());
        var before = axis == Axis.Horizontal ? it.X - all.X : it.Y - all.Y;
        return Find(scrollRect, (before + pivot * it.Along(axis)) / all.Along(axis), axis, pointOfView);
    }

    /// <param name="pointOfContent">A point of the content, from 0 at its left or lower end to 1 at the other one.</param>
    /// <param name="pointOfView">The point of the view at which it should appear, in the same way.</param>
    /// <returns>The normalized position; null when the whole content is visible.</returns>
    private static float? Find(ScrollRect scrollRect, float pointOfContent, Axis axis, float pointOfView)
    {
        float content = scrollRect.Content.Rect.Along(axis), view = scrollRect.Viewport.Rect.Along(axis);
        return content <= view ? null : Math.Clamp((pointOfContent * content - pointOfView * view) / (content - view), 0, 1);
    }
}
