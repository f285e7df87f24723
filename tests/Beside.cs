/// <summary>What goes on beside a test takes as long as a busy machine needs.</summary>
internal static class Beside
{
    private const int Patience = 180_000;

    /// <summary>Fails where it never comes.</summary>
    public static void Wait(Func<bool> isDone, Action meanwhile)
    {
        for (var start = Environment.TickCount64; !isDone(); Thread.Sleep(1))
        {
            Assert.True(Environment.TickCount64 - start < Patience, "What the test waits for never came.");
            meanwhile();
        }
    }
}
