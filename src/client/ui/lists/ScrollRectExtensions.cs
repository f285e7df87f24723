using Engine;

namespace KalnClient;

public static class ScrollRectExtensions
{
    private const float Seconds = 0.5f;

    public static void ScrollToTop(this ScrollRect scrollRect)
    {
        if (scrollRect.NormalizedPosition.Y != 1) scrollRect.NormalizedPosition = scrollRect.NormalizedPosition.SetY(1);
    }

    public static void ScrollToBottom(this ScrollRect scrollRect) => scrollRect.NormalizedPosition = scrollRect.NormalizedPosition.SetY(0);

    /// <summary>Brings what lies anywhere in the content to the top, or to the middle, as far as there is enough around it.</summary>
    public static void ScrollVerticallyTo(this ScrollRect scrollRect, RectTransform place, bool toMiddle = false)
    {
        Canvas.LayoutAll();
        var (view, content) = (scrollRect.RectTransform, scrollRect.Content);
        var room = content.Rect.Height - view.Rect.Height;
        if (room <= 0) return;
        var below = (content.OnScreen().Max.Y - place.OnScreen().Max.Y) / content.OnScreen().Height * content.Rect.Height;
        if (toMiddle) below -= (view.Rect.Height - place.Rect.Height) / 2;
        scrollRect.NormalizedPosition = new(0, 1 - Math.Clamp(below / room, 0, 1));
    }

    /// <param name="normalizedPosition">1 is the top.</param>
    public static void ScrollVerticallyToNormalizedPositionAnimated(this ScrollRect scrollRect, float normalizedPosition) => Tween.To(
        scrollRect, () => scrollRect.NormalizedPosition.Y, y => scrollRect.NormalizedPosition = scrollRect.NormalizedPosition.SetY(y), normalizedPosition,
        Seconds, Ease.ExpoOut);
}
