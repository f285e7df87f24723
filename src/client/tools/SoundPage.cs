using Art;
using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Every sound event, to be heard by a tap, in any place and at any loudness.</summary>
sealed class SoundPage : GalleryPage
{
    public override string Name => "sounds";
    public override int Order => 55;

    public override void Open(GallerySheet sheet)
    {
        const float high = 104;
        var columns = Math.Max(1, (int)(sheet.Size.X / 340));
        sheet.Ground();
        sheet.Caption = "Tap to hear; once more ends it";
        var rows = Math.Max(1, (int)(sheet.Size.Y / high));
        var (tester, i) = (new SceneObject("Sound").Add<WwiseEventTester>(), 0);
        tester.LoadBanks(SoundList.Banks.Select(it => it.Bank));
        string[] events = [.. sheet.Take(SoundList.Banks.SelectMany(b => b.Events).ToArray(), rows * columns)];
        foreach (var name in events)
        {
            var button = Shape.New<Button>(name, name.StartsWith("music", StringComparison.Ordinal) || name.Contains("Jingle", StringComparison.Ordinal) ? "button.info" : "button", sheet.Body).Text(InWords(name));
            foreach (var label in button.GetInChildren<TextLabel>()) { label.Style("number.center"); label.MaxSize = 30; label.MinSize = 16; }
            button.Place(Align.UpperLeft, i % columns * 344, -(i / columns) * high);
            button.RectTransform.SizeDelta = new(336, 92);
            i++;
            button.Clicked.Add(() => tester.PostEvent(name));
        }
        sheet.Controls =
        [
            new DebugButton("All of this sheet in turn", () => tester.PostEventSequence(events)), new DebugButton("No further", tester.StopPosting),
            new DebugNumber("Tenths of a second between them", 1, 50, () => (int)MathF.Round(tester.SequenceInterval * 10), tenths => tester.SequenceInterval = tenths / 10f),
            .. SoundList.States.Select(it => Choice(it.Group, it.States)), .. SoundList.Parameters.Select(Loudness),
        ];
    }

    static DebugChoice Choice(string group, string[] states)
    {
        var chosen = 0;
        SoundBanks.SetState(group, states[chosen]);
        return new(group, states, () => chosen, to => SoundBanks.SetState(group, states[chosen = to]));
    }

    static DebugNumber Loudness(string parameter)
    {
        var decibels = 0;
        SoundBanks.SetParameter(parameter, decibels);
        return new($"{parameter}, in decibels", -40, 6, () => decibels, to => SoundBanks.SetParameter(parameter, decibels = to));
    }

    static string InWords(string name) =>
        string.Concat(name.Replace("ability_", "")
            .Select((c, i) => i > 0 && (char.IsUpper(c) || char.IsDigit(c) && !char.IsDigit(name[i - 1])) ? $" {char.ToLowerInvariant(c)}" : i == 0 ? char.ToUpperInvariant(c).ToString() : c.ToString()));
}
