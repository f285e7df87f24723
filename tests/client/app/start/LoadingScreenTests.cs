/*
 * Sets a loading bar moving and counts how many steps a waiting coroutine needs until the bar has
 * reached its value.
 */
using Engine;

namespace KalnClient.Tests;

public sealed class LoadingScreenTests : IDisposable
{
    /// <summary>
    /// Cap of the loop; a count of ten means the wait did not end.
    /// </summary>
    private const int Never = 10;

    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <param name="frames">Of a tenth of a second each, until the bar is there.</param>
    [Theory, InlineData(0.8f, 0.25f, 0.8f, 3), InlineData(0.8f, 0.25f, 0.5f, 2), InlineData(0.8f, 0.25f, 0.2f, 0), InlineData(0.8f, 0, 0.8f, 0), InlineData(0.8f, 0.25f, 0.9f, Never), InlineData(0.1f, 0, 0.3f, Never)]
    public void WhoeverWaitsForTheBarGoesOnOnceItIsThere(float desired, float seconds, float waitsFor, int frames)
    {
        var screen = LoadingScreen.Create();
        screen.SetProgress(0.2f);
        // Whoever asks last decides.
        screen.ApproachProgressOverTime(1, 0.1f);
        screen.ApproachProgressOverTime(desired, seconds);
        var wait = screen.YieldUntilProgressIsReached(waitsFor);
        var waited = 0;
        // From 0.2 to 0.8 in 0.25 seconds the bar stands at 0.44, 0.68 and 0.8 after the steps, so
        // waiting for 0.5 takes two and for 0.8 three.
        for (; waited < Never && wait.MoveNext(); waited++) _world.Step(0.1f);
        Assert.Equal(frames, waited);
    }
}
