using Engine;

namespace KalnClient;

/// <summary>What is wrong with a screen in its window: found by looking, so that nobody has to try each page in each shape.</summary>
public static class ScreenFaults
{
    /// <summary>So much of a text or button may lie below another one, since pictures and glyphs have empty edges.</summary>
    private const float Overlap = 0.2f, Invisible = 0.1f, LineRoom = 0.2f;

    private static readonly Vector2 Tolerance = new(3);

    private static readonly Vector2[] _windows = [new(540, 960), new(1280, 720), new(1920, 400)];

    /// <summary>Opens each sheet of a page, and turns and stretches the window while it is open. This thread must have no world.</summary>
    /// <param name="content">The folder of the game's content.</param>
    /// <param name="language">Others need more room.</param>
    public static IEnumerable<string> Find(MenuPage page, string content, string language = ContentTexts.English)
    {
        foreach (var state in page.StateNames)
        {
            using World world = new(_windows[0]);
            Terms.Start(ContentTexts.Read(content, language));
            page.Begin(state);
            Wait(60);
            foreach (var size in _windows)
            {
                Display.Size = size;
                Wait(15);
                foreach (var fault in Find()) yield return $"{page.Name}, {state}, {size.X}x{size.Y}: {fault}";
            }

            void Wait(int frames)
            {
                for (var i = 0; i < frames; i++) world.Step(1 / 30f);
            }
        }
    }

    /// <summary>Of what is shown now, one line each. Empty for a screen that works.</summary>
    public static List<string> Find()
    {
        List<string> faults = [];
        Rect window = new(default, Display.Size);
        var canvases = SceneObject.FindAll<Canvas>();
        var labels = SceneObject.FindAll<TextLabel>().Where(it => it.ActiveAndEnabled && !string.IsNullOrWhiteSpace(it.Text) && IsSeen(it)).Select(it => (Part: (Component)it, Rect: GlyphsOnScreen(it))).ToList();
        var buttons = SceneObject.FindAll<Button>().Where(it => it.ActiveAndEnabled && it.Get<HitArea>() == null && IsSeen(it)).Select(it => (Part: (Component)it, Rect: it.RectTransform.OnScreen()))
            // What lies behind everything else takes the taps that miss.
            .Where(it => it.Rect.Width < window.Width * 0.98f || it.Rect.Height < window.Height * 0.98f).ToList();
        foreach (var (part, rect) in labels.Concat(buttons))
        {
            // What can be scrolled may be anywhere along the way, and so may the places of a map.
            if (GetView(part) != null || part.GetInParents<LevelMapWidget>() != null) continue;
            // A bar may begin below the edge.
            var tolerance = Tolerance + rect.Size * 0.1f;
            if (rect.X < -tolerance.X || rect.Y < -tolerance.Y || rect.Max.X > window.Width + tolerance.X || rect.Max.Y > window.Height + tolerance.Y)
                faults.Add($"{Describe(part)} leaves the window: {Write(rect)}");
        }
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
            if (GetCanvas(one.Part) != GetCanvas(other.Part) || IsIn(one.Part, other.Part) || IsIn(other.Part, one.Part)) return;
            var (a, b) = (Clip(one), Clip(other));
            var (min, max) = (Vector2.Max(a.Min, b.Min), Vector2.Min(a.Max, b.Max));
            if (max.X <= min.X || max.Y <= min.Y) return;
            var shared = (max.X - min.X) * (max.Y - min.Y) / MathF.Max(1, MathF.Min(a.Width * a.Height, b.Width * b.Height));
            if (shared > Overlap) faults.Add($"{Describe(one.Part)} {how} {Describe(other.Part)}: {Write(a)}, {Write(b)}");
        }
    }

    private static Rect Clip((Component Part, Rect Rect) it) => GetView(it.Part) is { } view ? Share(it.Rect, view) : it.Rect;

    private static Rect Share(Rect one, Rect other)
    {
        var (min, max) = (Vector2.Max(one.Min, other.Min), Vector2.Min(one.Max, other.Max));
        return Rect.MinMax(min, Vector2.Max(min, max));
    }

    /// <summary>The window through which a part is seen, if it is not the whole one.</summary>
    private static Rect? GetView(Component it)
    {
        Rect? view = null;
        for (var at = it.Transform; at != null; at = at.Parent)
            if (at.SceneObject.Get<RectMask>() is { } mask) view = view is { } inner ? Share(inner, mask.RectTransform.OnScreen()) : mask.RectTransform.OnScreen();
        return view;
    }

    private static bool IsIn(Component part, Component whole)
    {
        var at = part.Transform;
        while (at != null && at != whole.Transform) at = at.Parent;
        return at != null;
    }

    private static Canvas? GetCanvas(Component it) => it.GetInParents<Canvas>()?.Root;

    private static bool IsSeen(Component it)
    {
        var alpha = 1f;
        for (var at = it.Transform; at != null; at = at.Parent)
        {
            if (at.SceneObject.Get<Canvas>() is { Enabled: false }) return false;
            if (at.SceneObject.Get<CanvasGroup>() is { Enabled: true } group) alpha *= group.Alpha;
        }
        return alpha > Invisible && it.GetInParents<Canvas>() != null;
    }

    private static Rect GlyphsOnScreen(TextLabel label)
    {
        var (local, screen) = (label.RectTransform.Rect, label.RectTransform.OnScreen());
        if (label.Glyphs.Count == 0 || local.Width <= 0 || local.Height <= 0) return new(screen.Center, default);
        var (min, max) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (var glyph in label.Glyphs) (min, max) = (Vector2.Min(min, glyph.Min), Vector2.Max(max, glyph.Max));
        // Lines have room above and below their letters.
        var room = label.Glyphs[0] is var first ? new Vector2(0, (first.Max.Y - first.Min.Y) * LineRoom) : default;
        return Rect.MinMax(ToScreen(min + room), ToScreen(max - room));

        Vector2 ToScreen(Vector2 at) => screen.Min + (at - local.Min) / local.Size * screen.Size;
    }

    private static string Describe(Component it)
    {
        var words = it is TextLabel label ? label.Text : it.GetInChildren<TextLabel>().FirstOrDefault()?.Text ?? "";
        return $"{(it is TextLabel ? "text" : "button")} {it.GetInParents<Screen>()?.GetType().Name}/{it.Transform.Parent?.SceneObject.Name}/{it.SceneObject.Name} \"{(words.Length > 40 ? words[..40] : words).Replace("\n", " ", StringComparison.Ordinal)}\"";
    }

    private static string Write(Rect rect) => $"{rect.X:0},{rect.Y:0} {rect.Width:0}x{rect.Height:0}";
}
