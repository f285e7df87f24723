namespace Draw;

/// <summary>Shows what was drawn. The library's own method is not used, because it also saves a picture into the working folder whenever F12 is pressed.</summary>
internal static class FrameEnd
{
    private static double _last;

    /// <summary>The highest number of frames in a second; 0 for no limit.</summary>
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
