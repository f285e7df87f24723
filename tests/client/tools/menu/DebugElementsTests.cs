/*
 * Works the debug widgets as a tester would: a button that needs a second tap, a number with
 * slider and field, and the time travel controls. The lists get delegates that write to local
 * variables, so a test can compare what was changed with what is shown. The world moves simulated
 * time on, which the second tap and the time label depend on.
 */
using Engine;
using KalnCore;

namespace KalnClient.Tests;

public sealed class DebugElementsTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose()
    {
        TimeManager.SetTimeTravel(0, null);
        _world.Dispose();
    }

    /// <summary>What would be a pity asks for a second tap, for a moment.</summary>
    [Fact]
    public void AStrayTapDoesNothing()
    {
        var done = 0;
        var list = DebugElementsListWidget.Create(Pieces.Layer("Tools"), null, () => { });
        list.Show([new DebugButton("Forget it", () => done++) { NeedsSecondTap = true }]);
        // The first tap asks and still asks after 1 s; after 2 s without a tap the question is
        // gone. A new tap asks again, and another right after it acts, so done becomes 1 only in
        // the last row.
        foreach (var (wait, doneAfter, words) in new[] { (1f, 0, "u sure?"), (1f, 0, "Forget it"), (0f, 0, "u sure?"), (0f, 1, "Forget it") })
        {
            // The second moment comes without a tap.
            if (words != "Forget it" || wait == 0) SceneObject.FindAll<ConfirmCheatButton>().Single().HandleOnTap();
            _world.Wait(wait);
            Assert.Equal((doneAfter, words), (done, list.GetInChildren<TextLabel>()[0].Text));
        }
    }

    /// <summary>What is typed counts when it is done, and never leads beyond the ends.</summary>
    [Fact]
    public void NumbersAreDrawnOrTyped()
    {
        var number = 3;
        var list = DebugElementsListWidget.Create(Pieces.Layer("Tools"), null, () => { });
        list.Show([new DebugNumber("Heroes", 1, 20, () => number, to => number = to)]);
        var (slider, field) = (list.GetInChildren<Slider>()[0], list.GetInChildren<InputField>()[0]);
        // Empty text keeps 12 and a word keeps the 1 before it; 500 and -4 end at the limits 20
        // and 1.
        foreach (var (typed, after) in new[] { ("12", 12), ("", 12), ("500", 20), ("-4", 1), ("many", 1), ("7", 7) })
        {
            field.Activate();
            field.Text = typed;
            field.Deactivate();
            Assert.Equal((after, after, $"{after}"), (number, (int)slider.Value, field.Text));
        }
        // The other way round, moving the slider writes the number and the field.
        slider.Value = 5;
        Assert.Equal((5, "5"), (number, field.Text));
    }

    [Fact]
    public void TimeStandsStillAndRunsOn()
    {
        var menus = new QuestsPage().Begin(QuestsPage.New);
        var controls = DebugWidget.Get<DebugTimeTravelControls>(menus);
        Assert.Same(controls, DebugWidget.Get<DebugTimeTravelControls>(menus));
        controls.Show();
        Press("+1 day");
        Assert.StartsWith("1d  (Friday, 25 December", State());
        Press("Freeze");
        Assert.StartsWith("Frozen in time: (Friday, 25 December", State());
        Press("+1 day");
        Assert.Contains("(Saturday, 26 December", State());
        // The clock is already frozen, so this must not move it back.
        Press("Freeze");
        Press("Unfreeze");
        // Two days were added, but time ran on while the clock stood, so the offset may fall a
        // little short of 48 hours.
        Assert.InRange(TimeManager.GetOffset(), TimeSpan.FromHours(47.5), TimeSpan.FromHours(48));
        Press("Real time");
        Assert.Equal("Open Time Travel", State());
        Assert.Equal("-1m 30s", DebugTimePanel.Describe(TimeSpan.FromSeconds(-90)));

        var events = controls.GetInChildren<Dropdown>(inactive: true)[0];
        events.Index = events.Options.FindIndex(it => it.EndsWith(" linearHeroDrostan (vessiDrostan)", StringComparison.Ordinal));
        Press("Go to its first day");
        Assert.Contains("(Tuesday, 02 March 2027", State());

        string State()
        {
            _world.Wait();
            return controls.GetInChildren<TextLabel>(inactive: true)[0].Text;
        }

        // Buttons are found by their label, then upwards from it; inactive ones count too, so a
        // press needs no visible button.
        void Press(string text) => controls.GetInChildren<TextLabel>(inactive: true).First(it => it.Text == text).SceneObject.GetInParents<Button>(inactive: true)!.Clicked.Send();
    }
}
