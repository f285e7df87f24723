using Engine;
using Engine.Views;

namespace KalnClient;

public static class LabelExtensions
{
    /// <summary>Shows a term in the player's language, also when that changes. What is no term stands as it is.</summary>
    public static TextLabel Say(this TextLabel label, string text, params ReadOnlySpan<(string Name, object? Value)> parameters)
    {
        var term = label.Get<Localize>();
        if (IsTerm(text)) (term ?? label.SceneObject.Add<Localize>()).Show(text, parameters);
        else
        {
            // It would bring its own text back with the next language.
            if (term != null) EngineObject.DestroyNow(term);
            label.Text = text;
        }
        return label;
    }

    private static bool IsTerm(string text) => Terms.Has(text) || text.Length > 0 && char.IsLetter(text[0]) && text.Contains('/') && !text.Contains(' ');

    /// <summary>A label whose text comes from a term, hung on one of nine points of its parent.</summary>
    public static Localize Term(string name, string style, EngineObject parent, Align corner, float x, float y, float width, float height, Align align = Align.MiddleCenter)
    {
        var label = Pieces.At(Shape.New<Localize>(name, style, parent), corner, x, y, width, height);
        (label.Label.Text, label.Label.Alignment, label.Label.Wrap) = ("", align, false);
        return label;
    }
}

public static class GameObjectExtensions
{
    /// <summary>Of all of them; a missing list has none.</summary>
    public static void SetActive(this IEnumerable<SceneObject>? objects, bool active)
    {
        foreach (var it in objects ?? []) it.SetActive(active);
    }
}
