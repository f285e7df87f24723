namespace Engine;

public enum TypingState
{
    Visible,
    Done,
    Cancelled,
    LostFocus,
}

/// <summary>Takes a text from the user, apart from all screens. On a desktop a bar at the lower edge shows what the keys write.</summary>
public sealed class ScreenKeyboard
{
    /// <summary>The height of the bar as a part of the screen's.</summary>
    private const float Share = 0.08f;

    private readonly bool _multiLine;

    private ScreenKeyboard(string text, bool multiLine, bool secret) => (Text, _multiLine, Secret) = (text, multiLine, secret);

    public static bool Supported => true;
    public static bool Shown => Current is not null;

    /// <summary>The part of the screen that the bar covers.</summary>
    public static Rect Area => Shown ? new Rect(0, 0, Display.Size.X, MathF.Round(Display.Size.Y * Share)) : default;

    internal static ScreenKeyboard? Current => World.Current.Part<Typing>().Open;
    internal bool Secret { get; }

    /// <summary>Opens the keyboard. One that is open already closes and loses the focus.</summary>
    public static ScreenKeyboard Open(string text, bool multiLine = false, bool secret = false)
    {
        var typing = World.Current.Part<Typing>();
        typing.Open?.End(TypingState.LostFocus);
        return typing.Open = new ScreenKeyboard(text, multiLine, secret);
    }

    public string Text { get; set; }
    public TypingState State { get; private set; }

    /// <summary>Closes the keyboard without the user's doing, such as when the screen that asked for the text is left.</summary>
    public void Close() => End(TypingState.LostFocus);

    private void End(TypingState state)
    {
        if (State != TypingState.Visible)
            return;
        State = state;
        var typing = World.Current.Part<Typing>();
        if (typing.Open == this)
            typing.Open = null;
    }

    private void Read()
    {
        Text += Devices.Typed;
        if (Devices.KeyTyped(Key.Backspace) && Text.Length > 0)
            Text = Text[..^(Text.Length > 1 && char.IsLowSurrogate(Text[^1]) ? 2 : 1)];
        if (Devices.KeyPressed(Key.Escape))
        {
            Devices.Take(Key.Escape);
            End(TypingState.Cancelled);
        }
        else if (Devices.KeyPressed(Key.Enter) || Devices.KeyPressed(Key.KeypadEnter))
        {
            if (_multiLine && (Devices.KeyHeld(Key.LeftShift) || Devices.KeyHeld(Key.RightShift)))
                Text += "\n";
            else
                End(TypingState.Done);
        }
    }

    private sealed class Typing : IPhased
    {
        public ScreenKeyboard? Open;

        // Keys are read right after the devices.
        public Phase Phase => Phase.Pointer;
        public void Step() => Open?.Read();
    }
}
