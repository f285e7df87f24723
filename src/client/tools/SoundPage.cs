/*
 * Lays out a button for each sound event on a gallery sheet, with controls for states and
 * parameters. Open loads the banks through a WwiseEventTester and gives it the events of this
 * sheet; that one list feeds both the buttons and the sequence. Choice and Loudness add a tester
 * for each state group or parameter to the same scene object, and the controls they return act on
 * it.
 */
using Art;
using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Plays every sound event with a tap, in any place and at any volume.</summary>
internal sealed class SoundPage : GalleryPage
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
        tester.banksToLoad = [.. SoundList.Banks.Select(it => it.Bank)];
        tester.LoadBanks();
        tester.eventSequenceToPost = [.. sheet.Take(SoundList.Banks.SelectMany(b => b.Events).ToArray(), rows * columns)];
        foreach (var name in tester.eventSequenceToPost)
        {
            var button = Shape.New<Button>(name, name.StartsWith("music", StringComparison.Ordinal) || name.Contains("Jingle", StringComparison.Ordinal) ? "button.info" : "button", sheet.Body).Text(InWords(name));
            foreach (var label in button.GetInChildren<TextLabel>()) { label.Style("number.center"); label.MaxSize = 30; label.MinSize = 16; }
            // With three columns, button 4 gets column 4 % 3 = 1 and row 4 / 3 = 1, so it lies at
            // 344, -104.
            button.Place(Align.UpperLeft, i % columns * 344, -(i / columns) * high);
            button.RectTransform.SizeDelta = new(336, 92);
            i++;
            button.Clicked.Add(() =>
            {
                // StopEvent returns true if it found the event playing, so the second tap ends
                // here instead of posting it again.
                if (tester.StopEvent(name)) return;
                tester.eventToPost = name;
                tester.PostSingleEvent();
            });
        }
        var places = tester.SceneObject.Add<WwiseStateTester>();
        places.statesToCycle = [.. from it in SoundList.States from state in it.States select (it.Group, state)];
        sheet.Controls =
        [
            new DebugButton("All of this sheet in turn", PlayAll), new DebugButton("No further", tester.StopPosting),
            new DebugNumber("Tenths of a second between them", 1, 50, () => (int)MathF.Round(tester.sequenceInterval * 10), tenths => tester.sequenceInterval = tenths / 10f),
            .. SoundList.States.Select(it => Choice(tester.SceneObject, it.Group, it.States)),
            new DebugButton("The next place", places.CycleThroughStates), .. SoundList.Parameters.Select(it => Loudness(tester.SceneObject, it)),
        ];

        void PlayAll()
        {
            // Without this, a sequence that is still running would go on beside the new one.
            tester.StopPosting();
            tester.PostEventSequence();
        }
    }

    private static DebugChoice Choice(SceneObject owner, string group, string[] states)
    {
        var (tester, chosen) = (owner.Add<WwiseStateTester>(), 0);
        // Sets the first state at once, so that the sound agrees with the choice shown.
        Set(chosen);
        return new(group, states, () => chosen, Set);

        void Set(int to)
        {
            tester.state = (group, states[chosen = to]);
            tester.SetState();
        }
    }

    private static DebugNumber Loudness(SceneObject owner, string parameter)
    {
        var tester = owner.Add<WwiseRtpcTester>();
        tester.rtpc = parameter;
        // The value starts at 0, so opening the sheet sets the parameter to 0 decibels, as the
        // control shows.
        tester.ApplyValue();
        return new($"{parameter}, in decibels", -40, 6, () => (int)tester.value, to =>
        {
            tester.value = to;
            tester.ApplyValue();
        });
    }

    /// <summary>
    /// Drops "ability_", then turns each later capital into a space and a small letter:
    /// "musicBattle" becomes "Music battle".
    /// </summary>
    private static string InWords(string name) =>
        string.Concat(name.Replace("ability_", "")
            .Select((c, i) => i > 0 && (char.IsUpper(c) || char.IsDigit(c) && !char.IsDigit(name[i - 1])) ? $" {char.ToLowerInvariant(c)}" : i == 0 ? char.ToUpperInvariant(c).ToString() : c.ToString()));
}
