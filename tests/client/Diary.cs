using System.Text.RegularExpressions;
using Engine;
using Engine.Views;
using KalnCore;
using Newtonsoft.Json.Linq;

namespace KalnClient.Tests;

/// <summary>
/// What a player reads: a wrong number, a button that is there or grey when it must not be, a sign that stays, or another order is noticed everywhere.
/// </summary>
/// <remarks>Texts are told by the ends of their keys, followed by the values that they name but for those of tags, so that other words change nothing. Buttons stand in brackets.</remarks>
internal sealed partial class Diary
{
    private const float Dim = 0.8f;

    private static readonly Vector2 _window = new(540, 7680), _wideWindow = new(_window.Y, _window.Y - 1);

    private static readonly string[] _signs = ["check", "lock", "dot", "star", "wound", "warning", "banned", "crown"];

    private static readonly int[] _changes = [30, 20, 35, 45, 15, -20, 25, 10, -45, -55, -35, -10, -40, -12, 50, -72, 40, -30];

    private static readonly JObject _theme = JObject.Parse(File.ReadAllText(System.IO.Path.Combine(ContentFolder.Of("art"), "theme.json")));

    private static readonly Dictionary<string, string> _plainStyles =
        _theme["styles"]!.Children<JProperty>().Where(it => (string?)it.Value["shape"] == "plain").ToDictionary(it => it.Name, it => (string)it.Value["color"]!);

    private static Dictionary<int, string> Colours => field ??= NameColours();

    /// <summary>A language in which each text is the end of its key, with its values.</summary>
    public static TermTable Language { get; } = CreateLanguage();

    private static readonly HashSet<string> _words = [.. Language.Texts.Keys.Where(it => it.StartsWith("UI/", StringComparison.Ordinal)).Select(End)];

    public static bool IsUnrolled => Display.Size == _window || Display.Size == _wideWindow;

    /// <summary>From now on all of each page is seen at once, as in a very high window. So what is read, counted and tapped there does not depend on the size of letters and gaps.</summary>
    public static void Unroll()
    {
        Display.Size = _window;
        new SceneObject("Unrolled", typeof(WholeLists)).KeepAcrossScenes = true;
    }

    /// <summary>What could be read in such a window, for a moment.</summary>
    public static List<string> ReadUnrolled(World world)
    {
        var size = Display.Size;
        Display.Size = _window;
        world.Step(0.05f);
        List<string> entries = [.. Read()];
        Display.Size = size;
        world.Step(0.05f);
        return entries;
    }

    /// <summary>To the wide layout or back.</summary>
    public static void Turn() => Display.Size = Display.Size == _window ? _wideWindow : _window;

    /// <summary>All that can be read on the screen now, and whatever else tells something: bars, buttons and signs.</summary>
    public static IEnumerable<(string Entry, Behaviour Part)> Look()
    {
        Rect window = new(default, Display.Size);
        foreach (var it in SceneObject.FindAll<Behaviour>())
        {
            if (it is not (TextLabel or Selectable or Image or AResizeableProgressBarContainer) || !it.ActiveAndEnabled || Describe(it) is not { Length: > 0 } entry || !it.IsSeen()) continue;
            var place = it.Clip(it is TextLabel label ? label.GlyphsOnScreen() : it.RectTransform.OnScreen());
            // The names of texts are longer than they are: at the edge of the window they may leave it.
            if (place.Width <= 1 || place.Height <= 1 || !window.Contains(place.Center) && !(it is TextLabel && window.Contains(it.RectTransform.OnScreen().Center))) continue;
            // A button is named after its words.
            if (it is not TextLabel || it.GetInParents<Selectable>() is not { } button || End(button.SceneObject.Name) != entry) yield return (entry, it);
        }
    }

    /// <summary>The same in a battle. Its pause lets players set what the page of settings does, which tells the words of that.</summary>
    public static IEnumerable<string> Read(bool withSettings = false) => Look()
        .Where(it => withSettings || !IsWordOfPage(it.Entry) || it.Part.GetInParents<SettingSliders>() == null && it.Part.GetInParents<SettingTile>() == null).Select(it => it.Entry);

    /// <summary>Pictures and the colours of all that is seen, so that a wrong sign or light is noticed where words stay the same.</summary>
    public static IEnumerable<(string Entry, Behaviour Part)> LookAtColours()
    {
        Rect window = new(default, Display.Size);
        foreach (var it in SceneObject.FindAll<Graphic>())
        {
            if (it is not (TextLabel { Text: not "" } or Image { Sprite: not null }) || !it.ActiveAndEnabled || it.Color.A < 0.05f || !it.IsSeen()) continue;
            var place = it.Clip(it.RectTransform.OnScreen());
            if (place.Width <= 1 || place.Height <= 1 || !window.Contains(place.Center)) continue;
            var name = it is Image { Sprite: { } sprite } ? sprite.Name : "text";
            var look = (name == Sprite.White.Name ? PlainStyleOf(it) : null) ?? $"{name} {Tell(it.Color)}".Trim();
            if (name != "") yield return (look + (it.Get<Selectable>() is { Interactable: false } ? " off" : "") + (Opacity(it) < Dim ? " dim" : ""), it);
        }
    }

    /// <summary>Other shapes are pictures that are called as their styles. The plain ones share a picture, and have the colour of their style unless the page gives them another.</summary>
    private static string? PlainStyleOf(Graphic it) => _plainStyles.FirstOrDefault(style => it.HasStyle(style.Key) && it.Color == Theme.Color(style.Value)).Key;

    /// <summary>What is locked or used up is often seen only faintly, with all that lies on it.</summary>
    private static float Opacity(Component it)
    {
        var alpha = 1f;
        for (var at = it.Transform; at != null; at = at.Parent)
            if (at.SceneObject.Get<CanvasGroup>() is { Enabled: true } group) alpha *= group.Alpha;
        return alpha;
    }

    private static string Tell(Color color)
    {
        var name = Colours.GetValueOrDefault(Rgb(color)) ?? $"{Rgb(color):X6}";
        var share = (int)MathF.Round(color.A * 10);
        return share < 10 ? $"{name}/{share}0" : name;
    }

    private static int Rgb(Color color) => (int)MathF.Round(color.R * 255) << 16 | (int)MathF.Round(color.G * 255) << 8 | (int)MathF.Round(color.B * 255);

    /// <summary>Whether a page says it by itself, as its title or one of its buttons. The names of things, people and events are no such words, nor are those with values, or of a button that is grey.</summary>
    public static bool IsWordOfPage(string entry) => _words.Contains(entry.StartsWith('[') ? entry[1..^1] : entry);

    public static string End(string key) => key[(key.LastIndexOf('/') + 1)..];

    /// <summary>Colours as the theme calls them.</summary>
    private static Dictionary<int, string> NameColours()
    {
        Dictionary<int, string> names = new() { [0xFFFFFF] = "" };
        var palette = _theme["palette"]!.ToObject<Dictionary<string, string>>()!.Keys;
        foreach (var change in (int[])[0, .. _changes])
            foreach (var name in palette)
            {
                var changed = change == 0 ? name : $"{name}{change:+0;-0}";
                names.TryAdd(Rgb(Theme.Color(changed)), changed);
            }
        return names;
    }

    private static string? Describe(Behaviour part) => part switch
    {
        // Each build has another one.
        TextLabel { Text: var text } when text.StartsWith("Settings_Version", StringComparison.Ordinal) => "Settings_Version",
        // What players typed is marked, so that a name that is read as something else is noticed.
        TextLabel label => $"{(label.Color == Theme.Color("enemy+35") ? "red " : "")}{label.Text.Replace('\r', '~').ReplaceLineEndings(" ").Trim()}",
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

    [GeneratedRegex(@"(?<!=)\{\[[^\]]*\]\}|\{\d+\}")] private static partial Regex Parameter();

    /// <summary>Lists that a page keeps low are as high as what is in them, and begin at their top. Posters stand still: which of them is there would depend on how long everything before has taken.</summary>
    [FrameOrder(int.MaxValue)]
    private sealed class WholeLists : Behaviour
    {
        protected override void OnLateFrame()
        {
            foreach (var posters in SceneObject.FindAll<PointOfInterestCarousel>()) posters.ForceDisableAutoRotation(true);
            Canvas.LayoutAll();
            foreach (var list in SceneObject.FindAll<ScrollRect>())
            {
                if (list is not { Vertical: true, Content: { } content } || list.Get<LayoutElement>() is not { PreferredHeight: > 0 } room || room.PreferredHeight >= content.Rect.Height || list.GetInParents<DynamicTooltip>() != null) continue;
                // The page may give it the usual height again and again.
                room.MinHeight = content.Rect.Height;
                if (content.Pivot.Y == 1 && content.AnchorMin.Y == 1 && content.AnchoredPosition.Y != 0) list.ScrollToTop();
            }
        }
    }
}
