using Engine;
using KalnClient;

namespace Kaln.Tests;

/// <summary>Somebody new, who does what tutorials say or leaves them.</summary>
[Collection("window"), Trait("Category", "Slow")]
public sealed class TutorialGameTests : IDisposable
{
    const int LongestWait = 3000;

    readonly string _folder = Directory.CreateTempSubdirectory("kaln-taught").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    [Fact]
    public void TheFirstTurnIsTaughtFromBeginningToEnd()
    {
        KalnCore.Seeds.Repeat(1);
        using var world = GameWorld.Open();
        var errors = GameWorld.ListErrors(world);
        Begin(world);
        ToFirstBattle(world);
        List<string> steps = [];
        while (Tutorials.Step is { } step)
        {
            steps.Add(step.name);
            Follow(world, step);
        }
        Assert.Equal(["1", "2", "3", "4", "5"], steps);
        // The first tap on the button asks, and the second one ends the turn.
        Assert.True(SceneObject.FindAll<EndTurnButton>()[0].IsInConfirmationMode);
        Assert.Empty(errors);
    }

    static TutorialManager Tutorials => (TutorialManager)((WrappedTutorialManager)Globals.Get().tutorialManager).Target!;

    void Begin(World world)
    {
        Title.Show(_folder);
        NewPlayerTests.Tap(world, "UI/Title_Play");
    }

    static void ToFirstBattle(World world)
    {
        NewPlayerTests.Tap(world, "UI/Home_Battle");
        NewPlayerTests.Tap(world, "UI/BattlePreviewPopup_Battle");
        Assert.NotNull(NewPlayerTests.Await(world, "Pause"));
    }

    /// <summary>Taps what the step points at until the next one comes.</summary>
    static void Follow(World world, Tutorial.TutorialPart step)
    {
        var arrow = step.dialog.arrows[0];
        for (var i = 0; i < LongestWait && Tutorials.Step == step; i++)
        {
            if (i % 30 == 29 && TutorialElements.Find(arrow.TutorialElement, arrow.TutorialElementDynamicId) is { } target)
            {
                var at = target.OnScreen().Center;
                Devices.Simulate(new Finger(0, at, TouchPhase.Began));
                Devices.Simulate(new Finger(0, at, TouchPhase.Ended));
            }
            world.Step(1 / 30f);
        }
        Assert.True(Tutorials.Step != step, $"step {step.name} never ended");
    }
}
