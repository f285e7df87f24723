namespace Draw;

/// <summary>Shows what was drawn. The library's own way also writes a picture into the folder that the game was started from, whenever F12 is pressed.</summary>
internal static class FrameEnd
{
    private static double _last;

    /// <summary>Frames a second at most; 0 for as many as there can be.</summary>
    public static int Rate { get; set; }

    /// <summary>Ends a frame without drawing: the window keeps its picture.</summary>
    public static void Skip()
    {
        Rlgl.DrawRenderBatchActive();
        // Other threads may be making what the next picture needs; the pause lets them.
        Thread.Sleep(1);
        Raylib.PollInputEvents();
    }

    public static void Show()
    {
        Rlgl.DrawRenderBatchActive();
        Raylib.SwapScreenBuffer();
        if (Rate > 0 && _last + 1.0 / Rate - Raylib.GetTime() is > 0 and var early) Raylib.WaitTime(early);
        _last = Raylib.GetTime();
        Raylib.PollInputEvents();
    }
}
