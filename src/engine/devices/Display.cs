namespace Engine;

/// <summary>The inside of the window or, in a world without a window, a pretended screen. All sizes are in pixels.</summary>
public static class Display
{
    public static Vector2 Size
    {
        get => World.Current.ScreenSize;
        set
        {
            if (value != World.Current.ScreenSize && value.X >= 1 && value.Y >= 1)
                Host.Current.Resize(value);
        }
    }

    /// <summary>The part of the screen that neither the device's edge nor its camera covers; all of it unless it is set.</summary>
    public static Rect SafeArea
    {
        get => World.Current.Part<Settings>().SafeArea ?? new Rect(Vector2.Zero, Size);
        set => World.Current.Part<Settings>().SafeArea = value;
    }

    public static float Dpi
    {
        get => World.Current.Part<Settings>().Dpi ?? Host.Current.Dpi;
        set => World.Current.Part<Settings>().Dpi = value;
    }

    /// <summary>Whether the screen stays on while nobody touches anything.</summary>
    public static bool KeepAwake
    {
        get => World.Current.Part<Settings>().KeepAwake;
        set
        {
            World.Current.Part<Settings>().KeepAwake = value;
            Host.Current.KeepAwake(value);
        }
    }

    /// <summary>Replaces the mouse pointer by a picture whose upper left corner is the tip.</summary>
    public static void SetPointer(Texture picture) => Host.Current.SetPointer(picture);

    /// <summary>Opens a web page or a new letter in the program that the user has for it.</summary>
    public static void Open(string address)
    {
        // Addresses of other kinds could start programs or show files.
        if (Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme is "http" or "https" or "mailto")
            Host.Current.Open(uri.AbsoluteUri);
        else
            Log.Write(LogKind.Error, $"This is no address that can be opened: {address}");
    }

    /// <summary>Gives unused memory back to the system. Looking for unused objects takes as long as several frames, so do that where nothing moves.</summary>
    public static void FreeMemory(bool objects = true)
    {
        if (objects)
        {
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
            GC.WaitForPendingFinalizers();
        }
        Host.Current.FreeMemory();
    }

    /// <summary>The picture that was drawn last; black without a window.</summary>
    public static Texture Capture() => Host.Current.Capture();

    private sealed class Settings
    {
        public Rect? SafeArea;
        public float? Dpi;
        public bool KeepAwake;
    }
}
