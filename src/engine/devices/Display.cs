namespace Engine;

public static class Display
{
    public static Vector2 Size { get => throw Missing.Member(); set => throw Missing.Member(); }
    public static Rect SafeArea { get => throw Missing.Member(); set => throw Missing.Member(); }
    public static float Dpi { get => throw Missing.Member(); set => throw Missing.Member(); }
    public static bool KeepAwake { get => throw Missing.Member(); set => throw Missing.Member(); }
    public static void Open(string address) => throw Missing.Member();

    /// <summary>The last picture drawn; black without a window.</summary>
    public static Texture Capture() => throw Missing.Member();
}
