namespace Draw;

/// <summary>What a window shows. It is asked for one picture after the other; time is in seconds since the start.</summary>
public interface IPicture
{
    void Resize(int width, int height);
    void Draw(float time);
}

/// <summary>Ends a window after so many frames of fixed length and keeps the last one as a PNG file.</summary>
public sealed record Capture(string File, int Frames)
{
    public const float Step = 1 / 30f;
}

/// <summary>The window could not be opened or has lost its graphics; the message is for the player.</summary>
public sealed class WindowException(string message) : Exception(message);

public static class Window
{
    /// <summary>Shows a picture until the window is closed or the capture is written.</summary>
    public static void Show(string title, int width, int height, Func<IPicture> open, Capture? capture = null)
    {
        Raylib.SetTraceLogLevel(TraceLogLevel.Error);
        Raylib.SetConfigFlags(capture is null ? ConfigFlags.ResizableWindow | ConfigFlags.VSyncHint : ConfigFlags.HiddenWindow);
        Raylib.InitWindow(width, height, title);
        if (!Raylib.IsWindowReady()) throw new WindowException("the window cannot be opened: there is no display, or its driver lacks OpenGL 3.3");
        try
        {
            Scene.Over();
            var picture = open();
            picture.Resize(width, height);
            if (capture is null) Run(picture);
            else Write(picture, capture);
        }
        finally { Raylib.CloseWindow(); }
    }

    static void Run(IPicture picture)
    {
        Raylib.SetTargetFPS(60);
        while (!Raylib.WindowShouldClose())
        {
            if (Raylib.IsWindowResized()) picture.Resize(Raylib.GetScreenWidth(), Raylib.GetScreenHeight());
            Raylib.BeginDrawing();
            picture.Draw((float)Raylib.GetTime());
            Raylib.EndDrawing();
        }
    }

    static unsafe void Write(IPicture picture, Capture capture)
    {
        for (var i = 1; ; i++)
        {
            Raylib.BeginDrawing();
            picture.Draw(i * Capture.Step);
            if (i == capture.Frames) break;
            Raylib.EndDrawing();
        }
        Rlgl.DrawRenderBatchActive();
        var image = Raylib.LoadImageFromScreen();
        Raylib.EndDrawing();
        Raylib.ImageFormat(ref image, PixelFormat.UncompressedR8G8B8);
        var size = 0;
        sbyte* bytes;
        fixed (byte* kind = ".png\0"u8) bytes = (sbyte*)Raylib.ExportImageToMemory(image, (sbyte*)kind, &size);
        File.WriteAllBytes(capture.File, new ReadOnlySpan<byte>(bytes, size));
        Raylib.MemFree(bytes);
        Raylib.UnloadImage(image);
    }
}
