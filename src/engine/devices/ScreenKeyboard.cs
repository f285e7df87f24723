namespace Engine;

public enum TypingState
{
    Visible,
    Done,
    Cancelled,
    LostFocus,
}

public sealed class ScreenKeyboard
{
    ScreenKeyboard() { }

    public static bool Supported => throw Missing.Member();
    public static bool Shown => throw Missing.Member();
    public static Rect Area => throw Missing.Member();
    public static ScreenKeyboard Open(string text, bool multiLine = false, bool secret = false) => throw Missing.Member();

    public string Text { get => throw Missing.Member(); set => throw Missing.Member(); }
    public TypingState State => throw Missing.Member();
}
