/*
 * Drives the time travel controls of the quests page through their buttons and reads their state
 * from their first label.
 */
using Engine;
using KalnCore;

namespace KalnClient.Tests;

public sealed class DebugElementsTests : IDisposable
{
    readonly World _world = new(new(540, 960));

    public void Dispose()
    {
        // The offset is set on a static class and would outlast this world, so it goes back to
        // zero for the next test.
        TimeManager.SetTimeTravel(0, null);
        _world.Dispose();
    }

    [Fact]
    public void TimeStandsStillAndRunsOn()
    {
        var menus = new QuestsPage().Begin(QuestsPage.New);
        var controls = DebugElement.Get<DebugTimeTravelControls>(menus);
        Assert.Same(controls, DebugElement.Get<DebugTimeTravelControls>(menus));
        // Ninety seconds back reads as -1m 30s.
        controls.TimeTravel(-90);
        Assert.StartsWith("-1m 30s (", State());
        Press("Freeze");
        Assert.StartsWith("Frozen in time: (", State());
        Press("Unfreeze");
        Press("Real time");
        Assert.Equal("Open Time Travel", State());

        string State() => controls.GetInChildren<TextLabel>(inactive: true)[0].Text;
        void Press(string text) => controls.GetInChildren<TextLabel>(inactive: true).First(it => it.Text == text).SceneObject.GetInParents<Button>(inactive: true)!.Clicked.Send();
    }
}
