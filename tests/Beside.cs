/// <summary>What goes on beside a test takes as long as a busy machine needs.</summary>
static class Beside
{
    const int Patience = 180_000;

    /// <summary>Gives up at last; what is wrong then is seen by whoever waited.</summary>
    public static void Wait(Func<bool> isDone, Action meanwhile)
    {
        for (var start = Environment.TickCount64; !isDone() && Environment.TickCount64 - start < Patience; Thread.Sleep(1)) meanwhile();
    }
}
