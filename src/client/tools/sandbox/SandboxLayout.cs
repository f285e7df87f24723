/*
 * Places controls in rows of one common height; the callers pass corner, offset and width, and
 * SandboxScreen and SandboxEnhancementDropdown compute their own rows from Line.
 */
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Creates controls that are small enough for a panel with many of them.</summary>
internal static class SandboxLayout
{
    /// <summary>
    /// Changing this height also moves the rows of callers that derive their offsets from it.
    /// </summary>
    public const float Line = 64;

    public static Dropdown Dropdown(string name, EngineObject parent, Align corner, float x, float y, float width) => At(Shape.New<Dropdown>(name, "", parent), corner, x, y, width, Line);
    public static InputField Input(string name, EngineObject parent, Align corner, float x, float y, float width) => At(Shape.New<InputField>(name, "", parent), corner, x, y, width, Line);

    public static Button Button(string text, string style, EngineObject parent, Align corner, float x, float y, float width, Action onTap, float height = Line)
    {
        var button = At(Shape.New<Button>(text, style, parent).Text(text), corner, x, y, width, height);
        button.Clicked.Add(onTap);
        return button;
    }

    /// <summary>Creates a toggle with its text beside it.</summary>
    public static Toggle Toggle(string text, EngineObject parent, Align corner, float x, float y, float width)
    {
        const float size = 52;
        var row = At(Shape.New<RectTransform>(text, "", parent), corner, x, y, width, Line);
        // The text starts 66 from the left, after the box of 52 and a gap of 14; a row of 506
        // leaves it 440.
        Text(text, "body", row, Align.MiddleLeft, size + 14, 0, width - size - 14, Line);
        // Returns the toggle and not the row, so the text is a sibling that the caller does not
        // get.
        return At(Shape.New<Toggle>("Toggle", "", row), Align.MiddleLeft, 0, 0, size, size);
    }
}
