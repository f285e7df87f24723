using Art;
using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Small pieces of which most screens are made, for classes that place their parts by hand. Each is anchored to one of nine points of its parent, at an offset in canvas units.</summary>
public static partial class Pieces
{
    /// <summary>A canvas that covers the whole window. A canvas with a higher order is drawn above the others.</summary>
    public static SceneObject Layer(string name, int order = 0)
    {
        SceneObject layer = new(name, typeof(Canvas), typeof(CanvasScaler), typeof(Raycaster));
        layer.Get<CanvasScaler>()!.Expand = true;
        layer.Get<Canvas>()!.SortingOrder = order;
        return layer;
    }

    public static T At<T>(T it, Align corner, float x, float y, float width, float height) where T : Component
    {
        it.Place(corner, x, y);
        it.RectTransform.SizeDelta = new(width, height);
        return it;
    }

    /// <summary>A place whose content is anchored to the middle of it, such as a pooled widget.</summary>
    public static RectTransform Slot(string name, EngineObject parent, Align corner, float x, float y, float width, float height) =>
        Shape.New<RectTransform>("Inside", "", At(Shape.New<RectTransform>(name, "", parent), corner, x, y, width, height)).Stretch();

    /// <summary>Makes a piece as high as its parent but only as wide as a phone, in the middle of a wider window.</summary>
    public static T Upright<T>(T it, float width = 1080, float low = 0, float high = 0) where T : Component
    {
        var rect = it.RectTransform;
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (new(0.5f, 0), new(0.5f, 1), new(0.5f));
        (rect.OffsetMin, rect.OffsetMax) = (new(-width / 2, low), new(width / 2, -high));
        return it;
    }

    public static Image Panel(string style, EngineObject parent, Align corner, float x, float y, float width, float height) => At(Shape.New<Image>(style, style, parent), corner, x, y, width, height);

    /// <param name="text">A term, or a text that is the same in every language.</param>
    public static TextLabel Text(string text, string style, EngineObject parent, Align corner, float x, float y, float width, float height, Align align = Align.MiddleLeft)
    {
        var label = At(Shape.New<TextLabel>(text, style, parent), corner, x, y, width, height);
        (label.Alignment, label.Wrap) = (align, false);
        return label.Say(text);
    }

    public static Image Sign(string sign, string color, EngineObject parent, Align corner, float x, float y, float size) =>
        Sign(sign, (Theme.Icon(sign), Theme.Color(color)), parent, corner, x, y, size);

    /// <summary>An icon with its own colour, such as that of a currency.</summary>
    public static Image Sign((Sprite Sprite, Color Color) sign, EngineObject parent, Align corner, float x, float y, float size) => Sign(sign.Sprite.Name, sign, parent, corner, x, y, size);

    private static Image Sign(string name, (Sprite? Sprite, Color Color) sign, EngineObject parent, Align corner, float x, float y, float size)
    {
        var image = At(Shape.New<Image>(name, "icon", parent), corner, x, y, size, size);
        (image.Sprite, image.Color) = sign;
        return Centre(image);
    }

    /// <summary>Centres a picture that is no square in its place.</summary>
    internal static Image Centre(Image image)
    {
        var rect = image.RectTransform;
        rect.AnchoredPosition += (new Vector2(0.5f) - rect.Pivot) * rect.SizeDelta;
        rect.Pivot = new(0.5f);
        return image;
    }

    public static void Portrait(UnitLook look, EngineObject parent, Align corner, float x, float y, float size, string frame)
    {
        var face = At(Shape.New<Image>("Portrait", "icon", parent), corner, x, y, size, size);
        face.Sprite = PortraitArt.Get(look, 256);
        Shape.New<Image>("Frame", frame, face).Stretch(-4, -4, -4, -4);
    }

    /// <summary>A bar that is filled up to a share from 0 to 1.</summary>
    public static void Bar(EngineObject parent, Align corner, float x, float y, float width, float height, float share, string style)
    {
        var bar = Panel("bar", parent, corner, x, y, width, height);
        Shape.New<Image>("Fill", style, bar).Stretch(2, 2, 2, 2).RectTransform.AnchorMax = new(share, 1);
    }

    /// <summary>A row of stars, of which the first ones are won.</summary>
    public static void Stars(EngineObject parent, Align corner, float x, float y, float width, int won, int all, Color? color = null)
    {
        var row = At(Shape.New<RectTransform>("Stars", "", parent), corner, x, y, width, width / all);
        // All rims are drawn first, so that no rim covers the neighbouring star.
        for (var i = 0; i < all; i++) Sign("star", "ink", row, Align.MiddleLeft, i * width / all - 3, 0, width / all + 6);
        for (var i = 0; i < all; i++)
        {
            var star = Sign("star", i < won ? "gold" : "panelHigh+10", row, Align.MiddleLeft, i * width / all + 2, 0, width / all - 4);
            if (i < won && color is { } own) star.Color = own;
        }
    }

    /// <summary>The content of a scrolling list, which places its children one below the other.</summary>
    public static RectTransform Column(ScrollRect scroll, float spacing)
    {
        (scroll.Edge, scroll.Horizontal) = (ScrollEdge.Clamped, false);
        var content = scroll.Content = Shape.New<RectTransform>("Content", "", scroll);
        (content.AnchorMin, content.AnchorMax, content.Pivot, content.SizeDelta) = (new(0, 1), Vector2.One, new(0.5f, 1), default);
        var column = content.SceneObject.Add<VerticalLayout>();
        (column.Spacing, column.ExpandWidth) = (spacing, true);
        content.SceneObject.Add<FitContent>().Height = true;
        HintAtMore(scroll);
        return content;
    }

    /// <summary>A badge at the upper right corner that tells of something to collect.</summary>
    public static void Badge(EngineObject parent, string count)
    {
        var badge = Panel("badge", parent, Align.UpperRight, 16, 16, 50, 50);
        Text(count, "number.center", badge, Align.MiddleCenter, 0, 0, 46, 40, Align.MiddleCenter);
    }
}
