using System.Text.RegularExpressions;
using Engine;

namespace KalnClient;

/// <summary>Finds faults in the layout of screens, so that no page has to be checked by hand in each shape of the window.</summary>
public static partial class ScreenFaults
{
    /// <summary>The share of a text or button that may lie below another one, since pictures and glyphs have empty edges.</summary>
    private const float Overlap = 0.2f;

    private static readonly Vector2 _tolerance = new(3);

    private static readonly Vector2[] _windows = [new(540, 960), new(1280, 720), new(1920, 400)];

    /// <summary>Opens each sheet of a page, and turns and stretches the window while it is open. The calling thread must not have a world.</summary>
    /// <param name="content">The folder of the game's content.</param>
    /// <param name="language">The language of the texts, as some need more room.</param>
    /// <param name="longer">By how many percent each word is longer, to test for languages that are still missing.</param>
    public static IEnumerable<string> Find(MenuPage page, string content, string language = ContentTexts.English, int longer = 0)
    {
        foreach (var state in page.StateNames)
        {
            using World world = new(_windows[0]);
            List<string> errors = [];
            world.Logged += (kind, text, stack) =>
            {
                // Some states show the errors of a server that refuses, which are no faults.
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

    /// <summary>Finds words, but not the names of parameters, marks and links.</summary>
    [GeneratedRegex(@"\{[^}]*\}|<[^>]*>|\[[^\]]*\]|https?:\S+|(?<word>\p{L}+)")] private static partial Regex Words();

    /// <summary>Returns the faults of the present screen, one in each line.</summary>
    public static List<string> Find()
    {
        List<string> faults = [];
        Rect window = new(default, Display.Size);
        var canvases = SceneObject.FindAll<Canvas>();
        var labels = SceneObject.FindAll<TextLabel>().Where(it => it.ActiveAndEnabled && !string.IsNullOrWhiteSpace(it.Text) && it.IsSeen()).Select(it => (Part: (Component)it, Rect: it.GlyphsOnScreen())).ToList();
        var buttons = SceneObject.FindAll<Button>().Where(it => it.ActiveAndEnabled && it.Get<HitArea>() == null && it.IsSeen()).Select(it => (Part: (Component)it, Rect: it.RectTransform.OnScreen()))
            // Buttons as large as the window lie behind all others and only take the taps that miss, so they are left out.
            .Where(it => it.Rect.Width < window.Width * 0.98f || it.Rect.Height < window.Height * 0.98f).ToList();
        foreach (var (part, rect) in labels.Concat(buttons))
        {
            // Scrolled content and the places of a map may lie outside of the window.
            if (part.SeenThrough() != null || part.GetInParents<LevelMapWidget>() != null) continue;
            // Some tolerance is allowed, as a bar may begin below the edge.
            var tolerance = _tolerance + rect.Size * 0.1f;
            if (rect.X < -tolerance.X || rect.Y < -tolerance.Y || rect.Max.X > window.Width + tolerance.X || rect.Max.Y > window.Height + tolerance.Y)
                faults.Add($"{Describe(part)} leaves the window: {Write(rect)}");
        }
        // A text whose neighbours take all the room has only one letter in each line.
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
            // Texts with an outline or a ground of their own are meant to lie on a button: amounts on pictures, badges.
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
            // Parts of a map may be covered by others that lie above it.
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
