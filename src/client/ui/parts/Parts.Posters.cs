using Art;
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Posters that lead to a mode or an event, and what stands in place of an empty list.</summary>
public static partial class Parts
{
    /// <summary>The height of a second line on a poster.</summary>
    private const float SecondLine = 28;

    /// <summary>A poster that leads to a mode or an event, with a unit, a title and a short text. The face stands at the right and the text at the left.</summary>
    public static Button Poster(string title, string below, UnitLook? look, string rarity, EngineObject parent, Align corner, float x, float y, float width, float height, string time = "", string count = "")
    {
        var isOpen = rarity != "";
        var card = At(Shape.New<Button>(title, isOpen ? $"tile.{rarity}" : "line.off", parent), corner, x, y, width, height);
        var face = MathF.Min(height - 10, width * 0.72f);
        // The figure is a separate element, so that it can move against the background.
        var figure = Shape.New<ParallaxingTransform>("Figure", "", card).Stretch().RectTransform;
        if (isOpen) Light($"{rarity}/60", figure, Align.MiddleRight, face * 0.22f, 0, face * 1.7f, height * 1.5f);
        if (look is not null)
        {
            var picture = Picture(PortraitArt.Get(look, 512, true), figure, Align.LowerRight, -4, 5, face, face);
            if (!isOpen) picture.Color = new(0.20f, 0.23f, 0.33f);
        }
        Shade("down", "ink/85", card, 5, 5, 5, height * 0.36f);
        if (time != "") Pill("clock", time, card, Align.UpperLeft, 12, -12, "gold");
        var isLarge = height > 190;
        var heading = Text(title, "heading", card, Align.LowerLeft, 22, isLarge ? 50 : 46, width - 40, 50).Rim().In(isOpen ? "text" : "muted");
        var line = Text(below, isLarge ? "body" : "caption", card, Align.LowerLeft, 22, 10, width - 40, 42).Rim().In(isOpen ? $"{rarity}+45" : "muted");
        // Longer texts need two lines.
        (line.MinSize, line.MaxSize, line.Wrap) = (16, line.FontSize, true);
        if (isLarge && line.PreferredSize.X > width - 40)
        {
            line.RectTransform.SizeDelta += new Vector2(0, SecondLine);
            heading.RectTransform.AnchoredPosition += new Vector2(0, SecondLine);
        }
        if (!isOpen) Sign("lock", "muted+20", card, Align.UpperRight, -16, -14, 48);
        if (count != "") Dot(card, count);
        return card.Feel();
    }

    /// <summary>A message in place of an empty list or a locked mode. It tells why there is nothing, and what to do or how long to wait.</summary>
    public static RectTransform Nothing(string thing, string rarity, string title, string text, EngineObject parent, Align corner, float x, float y, string wait = "", string act = "", string style = "button.info")
    {
        var place = At(Shape.New<RectTransform>(title, "", parent), corner, x, y, 900, 540);
        Light($"{rarity}/45", place, Align.UpperCenter, 0, 120, 620, 560);
        Thing(thing, rarity, place, Align.UpperCenter, 0, 0, 220);
        Text(title, "title.center", place, Align.UpperCenter, 0, -232, 900, 72, Align.MiddleCenter);
        var label = Text(text, "body.center", place, Align.UpperCenter, 0, -306, 760, 44, Align.UpperCenter).In("muted+20");
        label.Wrap = true;
        if (wait != "") Pill("clock", wait, place, Align.UpperCenter, 0, -366);
        if (act != "") Act(act, style, place, Align.UpperCenter, 0, wait == "" ? -376 : -432, 520, 104);
        return place;
    }
}
