/*
 * Turns the mouse, wheel, key and text state polled from Raylib into simulated Engine device
 * events. Read does this on each call: buttons first, then pointer, right button and wheel, then
 * keys, then text. Buttons and keys are compared with what the previous call left behind, so
 * mostly changes go out, while ShortClicks adds presses that polling missed and the places where
 * they happened. Keys and text gather in fields that outlive a call, because Read may return
 * before passing them on.
 */
using System.Text;
using Engine;

namespace Draw;

/// <summary>Hands on what the mouse and the keys did since the last frame.</summary>
internal sealed class Input
{
    /// <summary>
    /// The ranges rely on both enums numbering their letters, digits, function keys and keypad
    /// digits in the same unbroken order: i = 2 pairs KeyboardKey.C with Key.C. A From may appear
    /// only once, or building _names throws.
    /// </summary>
    private static readonly (KeyboardKey From, Key To)[] _keys =
    [
        .. Enumerable.Range(0, 26).Select(i => (KeyboardKey.A + i, Key.A + i)), .. Enumerable.Range(0, 10).Select(i => (KeyboardKey.Zero + i, Key.D0 + i)),
        .. Enumerable.Range(0, 12).Select(i => (KeyboardKey.F1 + i, Key.F1 + i)), .. Enumerable.Range(0, 10).Select(i => (KeyboardKey.Kp0 + i, Key.Keypad0 + i)),
        (KeyboardKey.KpDecimal, Key.KeypadPeriod), (KeyboardKey.KpDivide, Key.KeypadDivide), (KeyboardKey.KpMultiply, Key.KeypadMultiply),
        (KeyboardKey.KpSubtract, Key.KeypadMinus), (KeyboardKey.KpAdd, Key.KeypadPlus), (KeyboardKey.KpEnter, Key.KeypadEnter),
        (KeyboardKey.Escape, Key.Escape), (KeyboardKey.Enter, Key.Enter), (KeyboardKey.Tab, Key.Tab), (KeyboardKey.Backspace, Key.Backspace), (KeyboardKey.Space, Key.Space),
        (KeyboardKey.Insert, Key.Insert), (KeyboardKey.Delete, Key.Delete), (KeyboardKey.Home, Key.Home), (KeyboardKey.End, Key.End), (KeyboardKey.PageUp, Key.PageUp),
        (KeyboardKey.PageDown, Key.PageDown), (KeyboardKey.Left, Key.Left), (KeyboardKey.Right, Key.Right), (KeyboardKey.Up, Key.Up), (KeyboardKey.Down, Key.Down),
        (KeyboardKey.LeftShift, Key.LeftShift), (KeyboardKey.RightShift, Key.RightShift), (KeyboardKey.LeftControl, Key.LeftControl), (KeyboardKey.RightControl, Key.RightControl),
        (KeyboardKey.LeftAlt, Key.LeftAlt), (KeyboardKey.RightAlt, Key.RightAlt), (KeyboardKey.LeftSuper, Key.LeftCommand), (KeyboardKey.RightSuper, Key.RightCommand),
        (KeyboardKey.CapsLock, Key.CapsLock), (KeyboardKey.Pause, Key.Pause), (KeyboardKey.PrintScreen, Key.PrintScreen),
        (KeyboardKey.Minus, Key.Minus), (KeyboardKey.Equal, Key.Equals), (KeyboardKey.LeftBracket, Key.LeftBracket), (KeyboardKey.RightBracket, Key.RightBracket),
        (KeyboardKey.Backslash, Key.Backslash), (KeyboardKey.Semicolon, Key.Semicolon), (KeyboardKey.Apostrophe, Key.Quote), (KeyboardKey.Grave, Key.BackQuote),
        (KeyboardKey.Comma, Key.Comma), (KeyboardKey.Period, Key.Period), (KeyboardKey.Slash, Key.Slash),
    ];

    /// <summary>
    /// Number is both the button's number for ShortClicks and its index in _down, which therefore
    /// has three slots for two buttons.
    /// </summary>
    private static readonly (MouseButton Button, int Finger, int Number)[] _buttons = [(MouseButton.Left, Finger.LeftButton, 1), (MouseButton.Middle, Finger.MiddleButton, 2)];
    /// <summary>
    /// Static fields are initialised from top to bottom, so this must stay below _keys.
    /// </summary>
    private static readonly Dictionary<KeyboardKey, Key> _names = _keys.ToDictionary(it => it.From, it => it.To);
    private readonly ShortClicks _clicks = new();
    private readonly HashSet<KeyboardKey> _held = [];
    private readonly bool[] _down = new bool[3];
    /// <summary>
    /// Events stay here in order when Read returns early. _held has moved on by then, so a dropped
    /// entry would not be reported again.
    /// </summary>
    private readonly List<(Key Key, bool IsDown)> _pressedKeys = [];
    private string _typed = "";
    private Vector2 _last;

    public void Close() => _clicks.Close();

    /// <summary>
    /// Turns a place on the screen into one in the window, with y counted from the bottom. With the
    /// window at (100, 50) and a height of 600, (300, 250) becomes (200, 400). Null when no place
    /// is known; Read then uses the current pointer.
    /// </summary>
    private Vector2? Find(int button, int back, bool end, float height)
    {
        if (_clicks.PlaceOf(button, back, end) is not { } place) return null;
        var corner = Raylib.GetWindowPosition();
        return new(place.X - corner.X, height - (place.Y - corner.Y));
    }

    public void Read(float height)
    {
        var mouse = Raylib.GetMousePosition();
        var at = new Vector2(mouse.X, height - mouse.Y);
        var isHere = Raylib.IsWindowFocused() && Raylib.IsCursorOnScreen();
        _clicks.Read();
        foreach (var (button, finger, number) in _buttons)
        {
            var (isDown, missed) = ((bool)Raylib.IsMouseButtonDown(button), _clicks.Take(number, Raylib.IsMouseButtonPressed(button), isHere));
            // Uses _down from the previous call, so a drag moves on before any release below. A
            // button that has only just gone down is left to the phases.
            if (at != _last && isDown && _down[number]) Devices.Simulate(new Finger(finger, at, TouchPhase.Moved));
            TouchPhase[] phases = [.. ShortClicks.Complete(_down[number], missed, isDown)];
            // Counts the presses still to come, which tells Find how far back to look. For Ended,
            // Began, the Ended looks 1 back and the Began 0 back. An Ended after a Began reuses
            // that press's place.
            var (left, pressed, hasBegun) = (phases.Count(phase => phase == TouchPhase.Began), at, false);
            foreach (var phase in phases)
            {
                // A click counts where it began, wherever the pointer went afterwards.
                if (phase == TouchPhase.Began) (pressed, hasBegun) = (Find(number, --left, end: false, height) ?? at, true);
                else if (!hasBegun) pressed = Find(number, left, end: true, height) ?? at;
                Devices.Simulate(new Finger(finger, pressed, phase));
            }
            // In a quick drag the pointer has already moved away from where the button went down.
            if (isDown && !_down[number] && pressed != at) Devices.Simulate(new Finger(finger, at, TouchPhase.Moved));
            _down[number] = isDown;
        }
        // Changes _last only after the loop, since each button compares against it.
        if (at != _last) Devices.MovePointer(_last = at);
        if (Raylib.IsMouseButtonPressed(MouseButton.Right))
        {
            // The right button goes out as a key, pressed and released at once, so holding it is
            // not reported.
            Devices.Simulate(Key.RightMouse, true);
            Devices.Simulate(Key.RightMouse, false);
        }
        if (Raylib.GetMouseWheelMoveV() is var wheel && wheel != default) Devices.Turn(wheel);
        // Counts each press of a key, even several since the last frame. For releases, the library only reports whether the key is down now.
        for (KeyboardKey k; (k = (KeyboardKey)Raylib.GetKeyPressed()) != KeyboardKey.Null;)
        {
            if (!_names.TryGetValue(k, out var pressed)) continue;
            // The key already counts as down, so a release goes in first; otherwise two presses
            // would follow each other with nothing between.
            if (!_held.Add(k)) _pressedKeys.Add((pressed, false));
            _pressedKeys.Add((pressed, true));
        }
        foreach (var (from, to) in _keys)
        {
            var isDown = Raylib.IsKeyDown(from);
            // Settles the difference left after the queue: a key tapped and let go between two
            // calls is in _held but no longer down, and gets its release here.
            if (isDown != _held.Contains(from)) _pressedKeys.Add((to, isDown));
            if (isDown) _held.Add(from);
            else _held.Remove(from);
        }
        // Rune's constructor throws on surrogates and values out of range, so those are skipped,
        // and the queue is still emptied.
        for (int c; (c = Raylib.GetCharPressed()) != 0;) if (Rune.IsValid(c)) _typed += new Rune(c).ToString();
        // While a click has not been passed on yet, typed text waits, because the click may open the field that the text is for.
        if (isHere && _clicks.AreWaiting) return;
        foreach (var (key, isDown) in _pressedKeys) Devices.Simulate(key, isDown);
        if (_typed != "") Devices.Simulate(_typed);
        _pressedKeys.Clear();
        _typed = "";
    }
}
