using System.Text.RegularExpressions;
using Engine;
using Engine.Views;
using KalnCore;

namespace KalnClient.Tests;

/// <summary>
/// What a player reads: a wrong number, a button that is there or grey when it must not be, a sign that stays, or another order is noticed everywhere.
/// </summary>
/// <remarks>Texts are told by the ends of their keys, followed by the values that they name, so that other words change nothing. Buttons stand in brackets.</remarks>
internal sealed partial class Diary
{
    private static readonly string[] _signs = ["check", "lock", "dot", "star", "wound", "warning", "banned", "crown"];

    /// <summary>A language in which each text is the end of its key, with its values.</summary>
    public static TermTable Language { get; } = CreateLanguage();

    /// <summary>All that can be read on the screen now, and whatever else tells something: bars, buttons and signs.</summary>
    public static IEnumerable<(string Entry, Behaviour Part)> Look()
    {
        Rect window = new(default, Display.Size);
        foreach (var it in SceneObject.FindAll<Behaviour>())
        {
            if (it is not (TextLabel or Selectable or Image or AResizeableProgressBarContainer) || !it.ActiveAndEnabled || Describe(it) is not { Length: > 0 } entry || !it.IsSeen()) continue;
            var place = it.Clip(it is TextLabel label ? label.GlyphsOnScreen() : it.RectTransform.OnScreen());
            if (place.Width <= 1 || place.Height <= 1 || !window.Contains(place.Center)) continue;
            // A button is named after its words.
            if (it is not TextLabel || it.GetInParents<Selectable>() is not { } button || End(button.SceneObject.Name) != entry) yield return (entry, it);
        }
    }

    public static string End(string key) => key[(key.LastIndexOf('/') + 1)..];

    private static string? Describe(Behaviour part) => part switch
    {
        // Each build has another one.
        TextLabel { Text: var text } when text.StartsWith("Settings_Version", StringComparison.Ordinal) => "Settings_Version",
        TextLabel label => $"{(label.Color == Theme.Color("enemy+35") ? "red " : "")}{label.Text.ReplaceLineEndings(" ").Trim()}",
        AResizeableProgressBarContainer bar => $"{bar.GetCurrentProgressClamped01() * 100:0}%",
        Toggle toggle => $"[{(toggle.On ? "on" : "off")} {End(toggle.SceneObject.Name)}]",
        Selectable when part.SceneObject.Name.Contains('/') => $"[{(part.HasStyle(CostButton.Grey) ? "grey " : "")}{End(part.SceneObject.Name)}]",
        Image { SceneObject.Name: "Shade" } when part.GetInParents<HeroWidget>() != null => "<grey>",
        Image { SceneObject.Name: "Selection" } when part.GetInParents<HeroWidget>() != null => "<chosen>",
        Image { Sprite: { } sprite } image when _signs.Contains(sprite.Name) && (sprite.Name != "star" || image.Color == Theme.Color("gold")) => $"<{sprite.Name}>",
        _ => null,
    };

    private static TermTable CreateLanguage()
    {
        TermTable names = new() { Language = "names" };
        foreach (var (term, text) in ContentTexts.Read(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!).Texts) names.Texts[term] = string.Join(' ', Parameter().Matches(text).Select(it => it.Value).Prepend(End(term)));
        return names;
    }

    [GeneratedRegex(@"\{\[[^\]]*\]\}|\{\d+\}")] private static partial Regex Parameter();
}
