using Engine;

namespace KalnClient;

/// <summary>Finds a place where a banner covers neither texts nor controls, in pixels of the window.</summary>
internal static class BannerPlace
{
    /// <summary>The margin around the banner and the distance between the tried heights, as shares of the window's height.</summary>
    private const float Gap = 0.008f, Step = 0.0125f;

    /// <summary>
    /// The heights from which a control or a card may be partly covered, as shares of the window's height. Large controls such as a hero on a stage can still be tapped then; a card is looked at as a whole, unless it is as large as the page.
    /// </summary>
    private const float Large = 0.2f, LargeCard = 0.6f;

    /// <summary>The tried places from left to right, as shares of the room beside the banner. The middle comes first.</summary>
    private static readonly float[] _columns = [0.5f, 1, 0, 0.75f, 0.25f];

    /// <summary>Returns the places of all texts and controls.</summary>
    /// <param name="banners">The screen of the banners, which is left out.</param>
    public static List<Rect> Taken(Screen banners)
    {
        List<Rect> taken = [];
        foreach (var label in SceneObject.FindAll<TextLabel>())
            if (label.ActiveAndEnabled && !string.IsNullOrWhiteSpace(label.Text) && label.IsSeen()) Add(label, label.GlyphsOnScreen());
        foreach (var button in SceneObject.FindAll<Button>())
            if (button.ActiveAndEnabled && button.IsSeen() && button.RectTransform.OnScreen() is var place && place.Height < Display.Size.Y * (IsCard(button) ? LargeCard : Large)) Add(button, place);
        // All of a list counts, as its gaps are filled when it is scrolled.
        foreach (var list in SceneObject.FindAll<ScrollRect>())
            if (list is { ActiveAndEnabled: true, Vertical: true } && list.Content != null && list.IsSeen()) Add(list.Content, list.Content.OnScreen());
        foreach (var panel in SceneObject.FindAll<NoBanners>())
            if (panel.ActiveAndEnabled) Add(panel, panel.RectTransform.OnScreen());
        return taken;

        static bool IsCard(Button button) => button.GetInChildren<Image>().Any();

        void Add(Component it, Rect place)
        {
            if (it.GetInParents<Screen>() != banners && it.Clip(place) is { Width: > 0, Height: > 0 } seen) taken.Add(seen);
        }
    }

    public static bool IsFree(Rect place, List<Rect> taken)
    {
        foreach (var it in taken)
            if (it.X < place.Max.X && place.X < it.Max.X && it.Y < place.Max.Y && place.Y < it.Max.Y) return false;
        return true;
    }

    /// <summary>Returns the lowest free place, as the face of a hero on a stage is higher up; null if there is none.</summary>
    /// <returns>The lower left corner of the banner.</returns>
    public static Vector2? Find(Vector2 size, List<Rect> taken)
    {
        var (window, gap) = (Display.Size, Display.Size.Y * Gap);
        for (var y = gap; y + size.Y + gap <= window.Y; y += window.Y * Step)
            foreach (var column in _columns)
                if (new Vector2(gap + (window.X - size.X - gap * 2) * column, y) is var at && IsFree(new(at - new Vector2(gap), size + new Vector2(gap * 2)), taken)) return at;
        return null;
    }
}

/// <summary>Marks a panel that banners must not cover at all, not even between its texts or while they are still to come.</summary>
internal sealed class NoBanners : Behaviour;
