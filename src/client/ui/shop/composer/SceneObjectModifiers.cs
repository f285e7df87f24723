/*
 * Turns short configuration texts into changes on scene objects. SceneObjectModifierParser splits
 * a text such as "scale=2,2;enable=false" into entries, makes a modifier record from each readable
 * one and applies them to the targets in the order written; names it does not know go to an
 * optional custom parser. Unreadable numbers and colors are logged and replaced by defaults, with
 * ParseColorUtil doing this for colors. SceneObjectFinder works independently of the parser and
 * gathers objects by name from a transform tree.
 */
using System.Globalization;
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Changes an object that was made from a template.</summary>
public interface ISceneObjectModifier
{
    void Apply(SceneObject target);
}

/// <summary>Reads modifiers that <see cref="SceneObjectModifierParser"/> does not know.</summary>
public interface ISceneObjectModifierParser
{
    ISceneObjectModifier? TryParse(string name, string[] values, string valuesAsWritten, string entry);
}

public sealed record SceneObjectScaleModifier(Vector3 scale) : ISceneObjectModifier
{
    /// <summary>
    /// Multiplies the present scale, so applying a factor of 2 twice gives 4. Moving and rotating
    /// add up in the same way, while the color, enable and grid modifiers set a fixed value.
    /// </summary>
    public void Apply(SceneObject target) => target.Transform.LocalScale *= scale;
}

public sealed record SceneObjectMoveModifier(Vector3 delta) : ISceneObjectModifier
{
    public void Apply(SceneObject target)
    {
        // X and Y shift the anchored position, Z the local position. A plain Transform is left as
        // it is, with a warning.
        if (target.Transform is RectTransform rect)
        {
            rect.AnchoredPosition += new Vector2(delta.X, delta.Y);
            if (delta.Z != 0) rect.LocalPosition += new Vector3(0, 0, delta.Z);
        }
        else ComposerLog.Warning($"{target.Name} cannot be moved, as it has no RectTransform.");
    }
}

public sealed record SceneObjectRotateModifier(Quaternion rotation) : ISceneObjectModifier
{
    public void Apply(SceneObject target) => target.Transform.LocalRotation *= rotation;
}

public sealed record SceneObjectEnableModifier(bool enable) : ISceneObjectModifier
{
    public void Apply(SceneObject target) => target.SetActive(enable);
}

public sealed record SceneObjectColorModifier(Color color) : ISceneObjectModifier
{
    public void Apply(SceneObject target)
    {
        if (target.Get<Graphic>() is { } graphic) graphic.Color = color;
    }
}

public sealed record SceneObjectOutlineColorModifier(Color color) : ISceneObjectModifier
{
    public void Apply(SceneObject target)
    {
        if (target.Get<TextLabel>() is { } label) label.OutlineColor = color;
        if (target.Get<Outline>() is { } outline) outline.Color = color;
    }
}

public sealed record SceneObjectGridConstraintCountModifier(int gridConstraintCountModifier) : ISceneObjectModifier
{
    public void Apply(SceneObject target)
    {
        if (target.Get<GridLayout>() is { } grid) grid.FixedCount = gridConstraintCountModifier;
    }
}

/// <summary>Reads modifiers such as "scale=2,2;move=0,10;enable=false". Entries that can't be read are logged and left out.</summary>
public static class SceneObjectModifierParser
{
    private const int Axes = 3;

    public static void ParseAndApplyModifiers(IReadOnlyList<SceneObject> targets, string modifiers, ISceneObjectModifierParser? customParser)
    {
        // The text is parsed once, then a modifier goes to all targets before the next one starts;
        // of two colors for one target the later wins.
        foreach (var modifier in ParseSceneObjectModifiers(modifiers, customParser))
            foreach (var target in targets) modifier.Apply(target);
    }

    public static List<ISceneObjectModifier> ParseSceneObjectModifiers(string modifiers, ISceneObjectModifierParser? customParser) =>
        [.. modifiers.Split(';').Select(entry => ParseModifier(entry, customParser)).OfType<ISceneObjectModifier>()];

    public static ISceneObjectModifier? ParseModifier(string entry, ISceneObjectModifierParser? customParser)
    {
        entry = entry.Trim();
        // An entry needs exactly one '='. The empty piece after a trailing ';' is dropped here
        // without a log, as is "a=b=c".
        if (entry.Split('=') is not [var name, var written]) return null;
        var values = written.Split(',');
        // Names are matched by exact case. The custom parser is asked about unknown names only, so
        // it can't replace a built-in modifier.
        ISceneObjectModifier? modifier = name switch
        {
            "scale" => new SceneObjectScaleModifier(ParseVector3(values, written, entry, Vector3.One)),
            "move" => new SceneObjectMoveModifier(ParseVector3(values, written, entry, default)),
            "rotate" => new SceneObjectRotateModifier(Turn.By(ParseVector3(values, written, entry, default))),
            "enable" => new SceneObjectEnableModifier(ParseBool(values[0])),
            "color" => new SceneObjectColorModifier(ParseColorUtil.ParseRgb(values[0], entry, Color.White)),
            "outlineColor" => new SceneObjectOutlineColorModifier(ParseColorUtil.ParseRgb(values[0], entry, Color.White)),
            "gridConstraintCount" => new SceneObjectGridConstraintCountModifier(ParseInt(values[0], 0, written)),
            _ => customParser?.TryParse(name, values, written, entry),
        };
        if (modifier == null) ComposerLog.Error($"Can't parse modifier \"{name}\" from \"{entry}\"");
        return modifier;
    }

    /// <summary>
    /// Starts from usual and overwrites the axes that are given: "2,2" with Vector3.One gives (2,
    /// 2, 1), and a single "2" changes just X. An unreadable number keeps its axis at usual, while
    /// more than three values discard the whole text.
    /// </summary>
    public static Vector3 ParseVector3(string[] values, string valuesAsWritten, string entry, Vector3 usual)
    {
        if (values.Length > Axes)
        {
            ComposerLog.Error($"Too many inputs to value \"{valuesAsWritten}\" from \"{entry}\"");
            return usual;
        }
        var result = usual;
        for (var i = 0; i < values.Length; i++)
        {
            if (float.TryParse(values[i], NumberStyles.Float, CultureInfo.InvariantCulture, out var number)) result[i] = number;
            else ComposerLog.Error($"Can't parse numeric \"{values[i]}\" from \"{entry}\"");
        }
        return result;
    }

    /// <summary>
    /// Anything but "true" is false, without a log; a space next to the word makes it false as
    /// well.
    /// </summary>
    public static bool ParseBool(string text) => string.Equals(text, "true", StringComparison.OrdinalIgnoreCase);

    public static int ParseInt(string text, int usual, string context)
    {
        if (int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number)) return number;
        ComposerLog.Error($"Could not parse int value '{text}' and falling back to default value '{usual}' in: {context}");
        return usual;
    }
}

public static class ParseColorUtil
{
    /// <summary>
    /// Null stands for both an absent and an invalid color, but the invalid one is logged. ParseRgb
    /// then puts its default in place of either.
    /// </summary>
    public static Color? ParseNullableRgb(string? text, string context)
    {
        if (string.IsNullOrEmpty(text)) return null;
        if (Color.TryParse(text, out var color)) return color;
        ComposerLog.Warning($"Invalid color value \"{text}\" format in: {context}");
        return null;
    }

    public static Color ParseRgb(string? text, string context, Color usual) => ParseNullableRgb(text, context) ?? usual;
}

/// <summary>Finds parts of a template by their names. In "a;~b;!c", a finds parts with exactly that name, ~b those whose names contain b, and !c those whose names contain c and are longer.</summary>
public static class SceneObjectFinder
{
    public static List<SceneObject> FindSceneObjects(string pattern, Transform root)
    {
        List<SceneObject> found = [];
        var pieces = pattern.Split(';');
        foreach (var piece in pieces)
        {
            var isPart = piece.StartsWith('~') || piece.StartsWith('!');
            GatherSceneObjects(root, found, !isPart, isPart ? piece[1..] : piece);
        }
        // Runs after the gathering and over the whole list. With objects Icon and IconGlow,
        // "!Icon" first finds both and then drops Icon, even if another piece had asked for it by
        // name.
        foreach (var piece in pieces)
            if (piece.StartsWith('!')) found.RemoveAll(it => it.Name == piece[1..]);
        return found;
    }

    /// <summary>
    /// Tests the root itself, then its children in order, depth first, so a parent comes before its
    /// descendants in the result.
    /// </summary>
    public static void GatherSceneObjects(Transform root, List<SceneObject> found, bool exact, string name)
    {
        if (exact ? root.SceneObject.Name == name : root.SceneObject.Name.Contains(name, StringComparison.Ordinal)) found.Add(root.SceneObject);
        for (var i = 0; i < root.ChildCount; i++) GatherSceneObjects(root.Child(i), found, exact, name);
    }
}
