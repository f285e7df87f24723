using Art;
using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Every sound event, to be heard by a tap.</summary>
sealed class SoundPage : GalleryPage
{
    public override string Name => "sounds";
    public override int Order => 55;

    public override void Open(GallerySheet sheet)
    {
        const float high = 104;
        var columns = Math.Max(1, (int)(sheet.Size.X / 340));
        sheet.Ground();
        sheet.Caption = "Tap to hear; once more ends what repeats";
        var rows = Math.Max(1, (int)(sheet.Size.Y / high));
        var (source, i) = (new SceneObject("Sound").Add<AudioSource>(), 0);
        foreach (var name in sheet.Take(SoundList.Banks.SelectMany(b => b.Events).ToArray(), rows * columns))
        {
            var button = Shape.New<Button>(name, name.StartsWith("music", StringComparison.Ordinal) || name.Contains("Jingle", StringComparison.Ordinal) ? "button.info" : "button", sheet.Body).Text(InWords(name));
            foreach (var label in button.GetInChildren<TextLabel>()) { label.Style("number.center"); label.MaxSize = 30; label.MinSize = 16; }
            button.Place(Align.UpperLeft, i % columns * 344, -(i / columns) * high);
            button.RectTransform.SizeDelta = new(336, 92);
            i++;
            button.Clicked.Add(() =>
            {
                var clip = SoundArt.Get(name);
                if (source.Playing && source.Clip == clip) { source.Stop(); return; }
                (source.Clip, source.Loop) = (clip, SoundArt.IsLoop(name));
                source.Play();
            });
        }
    }

    static string InWords(string name) => string.Concat(name.Replace("ability_", "").Select((c, i) => i > 0 && (char.IsUpper(c) || char.IsDigit(c) && !char.IsDigit(name[i - 1])) ? $" {char.ToLowerInvariant(c)}" : i == 0 ? char.ToUpperInvariant(c).ToString() : c.ToString()));
}
