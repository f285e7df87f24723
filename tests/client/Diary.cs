using System.Text.RegularExpressions;
using Engine;
using Engine.Views;
using KalnCore;

namespace KalnClient.Tests;

/// <summary>
/// A file with a line for each of many situations, which tells what a player reads there. So a wrong number, a button that is there or grey when it must not
/// be, a sign that stays, or another order is noticed everywhere, without a test for each.
/// </summary>
/// <remarks>
/// Texts are told by the ends of their keys, followed by the values that they name, so that other words change nothing. Buttons stand in brackets.
/// A line that no longer holds is named with what comes and what goes. If that was meant, KALN_ANEW=1 ./check test Diary writes it anew.
/// </remarks>
/// <param name="path">Below the folder of tests.</param>
internal sealed partial class Diary(params string[] path)
{
    public const string Separator = " | ";

    private static readonly string[] _signs = ["check", "lock", "dot", "star"];

    /// <summary>A language in which each text is the end of its key, with its values.</summary>
    public static TermTable Language { get; } = CreateLanguage();

    private readonly string _file = System.IO.Path.Combine([FindTests(), .. path]);
    private Dictionary<string, string>? _lines;

    private Dictionary<string, string> Lines => _lines ??= File.Exists(_file) ? File.ReadLines(_file).Select(line => line.Split(Separator, 2)).ToDictionary(it => it[0], it => it[1]) : [];

    public IEnumerable<string> Names => Lines.Keys;

    /// <returns>What is wrong with the line of that name, if anything is.</returns>
    public string? FindFault(string name, IEnumerable<string> entries)
    {
        var text = string.Join(Separator, Count([.. entries]));
        var line = Lines.GetValueOrDefault(name, "");
        if (text == line) return null;
        if (Environment.GetEnvironmentVariable("KALN_ANEW") is { Length: > 0 })
        {
            Lines[name] = text;
            File.WriteAllLines(_file, Lines.OrderBy(it => it.Key, StringComparer.Ordinal).Select(it => $"{it.Key}{Separator}{it.Value}"));
            return null;
        }
        string[] old = line.Split(Separator), now = text.Split(Separator);
        return $"{name}\n    comes: {string.Join(Separator, Except(now, old))}\n    goes: {string.Join(Separator, Except(old, now))}\n    now: {text}";
    }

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

    /// <summary>What is left of the entries without the others.</summary>
    public static List<string> Except(IEnumerable<string> entries, IEnumerable<string> others)
    {
        var left = entries.ToList();
        foreach (var other in others) left.Remove(other);
        return left;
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
        Image { Sprite: { } sprite } image when _signs.Contains(sprite.Name) && (sprite.Name != "star" || image.Color == Theme.Color("gold")) => $"<{sprite.Name}>",
        _ => null,
    };

    private static IEnumerable<string> Count(List<string> entries)
    {
        for (var i = 0; i < entries.Count;)
        {
            var first = i++;
            while (i < entries.Count && entries[i] == entries[first]) i++;
            yield return i == first + 1 ? entries[first] : $"{entries[first]} ({i - first} times)";
        }
    }

    private static TermTable CreateLanguage()
    {
        TermTable names = new() { Language = "names" };
        foreach (var (term, text) in ContentTexts.Read(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!).Texts) names.Texts[term] = string.Join(' ', Parameter().Matches(text).Select(it => it.Value).Prepend(End(term)));
        return names;
    }

    private static string FindTests()
    {
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (!Directory.Exists(System.IO.Path.Combine(folder.FullName, "tests"))) folder = folder.Parent!;
        return System.IO.Path.Combine(folder.FullName, "tests");
    }

    /// <summary>Time stands still, so that all that is left of it is the same each time.</summary>
    internal sealed class StillClock : TimeProvider, IDisposable
    {
        private readonly TimeProvider _former = TimeManager.Device;

        public StillClock() => TimeManager.Device = this;
        public void Dispose() => TimeManager.Device = _former;
        public override DateTimeOffset GetUtcNow() => new(2026, 12, 24, 11, 0, 0, default);
        public override long GetTimestamp() => 0;
    }

    [GeneratedRegex(@"\{\[[^\]]*\]\}|\{\d+\}")] private static partial Regex Parameter();
}
