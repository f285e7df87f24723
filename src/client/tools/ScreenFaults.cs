using System.Text.RegularExpressions;
using Engine;

namespace KalnClient;

/// <summary>What is wrong with a screen in its window: found by looking, so that nobody has to try each page in each shape.</summary>
public static partial class ScreenFaults
{
    /// <summary>So much of a text or button may lie below another one, since pictures and glyphs have empty edges.</summary>
    private const float Overlap = 0.2f;

    private static readonly Vector2 _tolerance = new(3);

    private static readonly Vector2[] _windows = [new(540, 960), new(1280, 720), new(1920, 400)];

    /// <summary>Opens each sheet of a page, and turns and stretches the window while it is open. This thread must have no world.</summary>
    /// <param name="content">The folder of the game's content.</param>
    /// <param name="language">Others need more room.</param>
    /// <param name="longer">Percent that each word is longer, as in a language that nobody has written yet.</param>
    public static IEnumerable<string> Find(MenuPage page, string content, string language = ContentTexts.English, int longer = 0)
    {
        foreach (var state in page.StateNames)
        {
            using World world = new(_windows[0]);
            List<string> errors = [];
            world.Logged += (kind, text, stack) =>
            {
                // Some states show what comes of a server that refuses.
                if (kind is LogKind.Error or LogKind.Exception or LogKind.Assert && !text.Contains(MadeUpServer.Reason, StringComparison.Ordinal)) errors.Add($"{page.Name}, {state}: {text}\n{stack}");
            };
            var texts = ContentTexts.Read(content, language);
            if (longer > 0)
                foreach (var (key, text) in texts.Texts.ToArray()) texts.Texts[key] = Lengthen(text, longer);
            Terms.Start(texts);
            page.Begin(state);
            Wait(60);
            foreach (var size in _windows)
            {
                Display.Size = size;
                Wait(15);
                foreach (var fault in Find()) yield return $"{page.Name}, {state}, {size.X}x{size.Y}: {fault}";
            }
            foreach (var error in errors) yield return error;

            void Wait(int frames)
            {
                for (var i = 0; i < frames; i++) world.Step(1 / 30f);
            }
        }
    }

    internal static string Lengthen(string text, int percent) => Words().Replace(text, it => it.Groups["word"] is { Success: true, Length: > 1 } word
        ? word.Value + string.Concat(Enumerable.Repeat(word.Value.ToLowerInvariant(), 1 + percent / 100))[..(word.Length * percent / 100)] : it.Value);

    /// <summary>Words, but not the names of parameters, marks and links.</summary>
    [GeneratedRegex(@"\{[^}]*\}|<[^>]*>|\[[^\]]*\]|https?:\S+|(?<word>\p{L}+)")] private static partial Regex Words();

    /// <summary>Of what is shown now, one line each. Empty for a screen that works.</summary>
    public static List<string> Find()
    {
        List<string> faults = [];
        Rect window = new(default, Display.Size);
        var canvases = SceneObject.FindAll<Canvas>();
        var labels = SceneObject.FindAll<TextLabel>().Where(it => it.ActiveAndEnabled && !string.IsNullOrWhiteSpace(it.Text) && it.IsSeen()).Select(it => (Part: (Component)it, Rect: it.GlyphsOnScreen())).ToList();
        var buttons = SceneObject.FindAll<Button>().Where(it => it.ActiveAndEnabled && it.Get<HitArea>() == null && it.IsSeen()).Select(it => (Part: (Component)it, Rect: it.RectTransform.OnScreen()))
            // What lies behind everything else takes the taps that miss.
            .Where(it => it.Rect.Width < window.Width * 0.98f || it.Rect.Height < window.Height * 0.98f).ToList();
        foreach (var (part, rect) in labels.Concat(buttons))
        {
            // What can be scrolled may be anywhere along the way, and so may the places of a map.
            if (part.SeenThrough() != null || part.GetInParents<LevelMapWidget>() != null) continue;
            // A bar may begin below the edge.
            var tolerance = _tolerance + rect.Size * 0.1f;
            if (rect.X < -tolerance.X || rect.Y < -tolerance.Y || rect.Max.X > window.Width + tolerance.X || rect.Max.Y > window.Height + tolerance.Y)
                faults.Add($"{Describe(part)} leaves the window: {Write(rect)}");
        }
        // Neighbours that take all the room leave one letter a line.
        foreach (var (part, _) in labels)
        {
            if (part is not TextLabel { Wrap: true } label) continue;
            if (label.Glyphs.Count > 8 && label.RectTransform.Rect.Width < label.FontSize * 2) faults.Add($"{Describe(label)} is squeezed: {Write(label.RectTransform.OnScreen())}");
            else if (label.WordBroken) faults.Add($"{Describe(label)} breaks a word: {Write(label.RectTransform.OnScreen())}");
        }
        faults.AddRange(SeenParts.UnfilledTexts().Select(text => $"a value is missing in \"{text}\""));
        for (var i = 0; i < labels.Count; i++)
        {
            for (var j = i + 1; j < labels.Count; j++) Compare(labels[i], labels[j], "is written across");
            // A rim or a ground of its own tells that it belongs there: amounts on pictures, badges.
            if (((TextLabel)labels[i].Part).OutlineWidth > 0 || labels[i].Part.Transform.Parent?.SceneObject.Get<Image>() != null) continue;
            foreach (var button in buttons)
                Compare(labels[i], button, "is written across");
        }
        for (var i = 0; i < buttons.Count; i++)
            for (var j = i + 1; j < buttons.Count; j++)
                Compare(buttons[i], buttons[j], "lies on");
        return faults;

        void Compare((Component Part, Rect Rect) one, (Component Part, Rect Rect) other, string how)
        {
            // What lies on a map may cover any of its places.
            if (one.Part.GetInParents<LevelMapWidget>() != other.Part.GetInParents<LevelMapWidget>()) return;
            if (GetCanvas(one.Part) != GetCanvas(other.Part) || IsIn(one.Part, other.Part) || IsIn(other.Part, one.Part)) return;
            var (a, b) = (one.Part.Clip(one.Rect), other.Part.Clip(other.Rect));
            var (min, max) = (Vector2.Max(a.Min, b.Min), Vector2.Min(a.Max, b.Max));
            if (max.X <= min.X || max.Y <= min.Y) return;
            var shared = (max.X - min.X) * (max.Y - min.Y) / MathF.Max(1, MathF.Min(a.Width * a.Height, b.Width * b.Height));
            if (shared > Overlap) faults.Add($"{Describe(one.Part)} {how} {Describe(other.Part)}: {Write(a)}, {Write(b)}");
        }
    }

    private static bool IsIn(Component part, Component whole)
    {
        var at = part.Transform;
        while (at != null && at != whole.Transform) at = at.Parent;
        return at != null;
    }

    private static Canvas? GetCanvas(Component it) => it.GetInParents<Canvas>()?.Root;

    private static string Describe(Component it)
    {
        var words = it is TextLabel label ? label.Text : it.GetInChildren<TextLabel>().FirstOrDefault()?.Text ?? "";
        return $"{(it is TextLabel ? "text" : "button")} {it.GetInParents<Screen>()?.GetType().Name}/{it.Transform.Parent?.SceneObject.Name}/{it.SceneObject.Name} \"{(words.Length > 40 ? words[..40] : words).Replace("\n", " ", StringComparison.Ordinal)}\"";
    }

    private static string Write(Rect rect) => $"{rect.X:0},{rect.Y:0} {rect.Width:0}x{rect.Height:0}";
}
