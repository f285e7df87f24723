using System.Text;
using Engine;

namespace Draw;

/// <summary>Hands on what the mouse and the keys did since the last frame.</summary>
sealed class Input
{
    static readonly (KeyboardKey From, Key To)[] keys =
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

    static readonly (MouseButton Button, int Finger, int Number)[] buttons = [(MouseButton.Left, Finger.LeftButton, 1), (MouseButton.Middle, Finger.MiddleButton, 2)];
    static readonly Dictionary<KeyboardKey, Key> names = keys.ToDictionary(it => it.From, it => it.To);
    readonly ShortClicks clicks = new();
    readonly HashSet<KeyboardKey> held = [];
    readonly bool[] down = new bool[3];
    readonly List<(Key Key, bool IsDown)> pressedKeys = [];
    string typed = "";
    Vector2 last;

    public void Close() => clicks.Close();

    Vector2? Find(int button, int back, bool end, float height)
    {
        if (clicks.PlaceOf(button, back, end) is not { } place) return null;
        var corner = Raylib.GetWindowPosition();
        return new(place.X - corner.X, height - (place.Y - corner.Y));
    }

    public void Read(float height)
    {
        var mouse = Raylib.GetMousePosition();
        var at = new Vector2(mouse.X, height - mouse.Y);
        var isHere = Raylib.IsWindowFocused() && Raylib.IsCursorOnScreen();
        clicks.Read();
        foreach (var (button, finger, number) in buttons)
        {
            var (isDown, missed) = ((bool)Raylib.IsMouseButtonDown(button), clicks.Take(number, Raylib.IsMouseButtonPressed(button), isHere));
            if (at != last && isDown && down[number]) Devices.Simulate(new Finger(finger, at, TouchPhase.Moved));
            TouchPhase[] phases = [.. ShortClicks.Complete(down[number], missed, isDown)];
            var (left, pressed, hasBegun) = (phases.Count(phase => phase == TouchPhase.Began), at, false);
            foreach (var phase in phases)
            {
                // Wherever the pointer went afterwards. A click between two frames ends where it began.
                if (phase == TouchPhase.Began) (pressed, hasBegun) = (Find(number, --left, end: false, height) ?? at, true);
                else if (!hasBegun) pressed = Find(number, left, end: true, height) ?? at;
                Devices.Simulate(new Finger(finger, pressed, phase));
            }
            // A quick drag is well on its way by now.
            if (isDown && !down[number] && pressed != at) Devices.Simulate(new Finger(finger, at, TouchPhase.Moved));
            down[number] = isDown;
        }
        if (at != last) Devices.MovePointer(last = at);
        if (Raylib.GetMouseWheelMoveV() is var wheel && wheel != default) Devices.Turn(wheel);
        // Every press counts, however many there were since the last frame. Of what was let go, the library only knows how it ended.
        for (KeyboardKey k; (k = (KeyboardKey)Raylib.GetKeyPressed()) != KeyboardKey.Null;)
        {
            if (!names.TryGetValue(k, out var pressed)) continue;
            if (!held.Add(k)) pressedKeys.Add((pressed, false));
            pressedKeys.Add((pressed, true));
        }
        foreach (var (from, to) in keys)
        {
            var isDown = Raylib.IsKeyDown(from);
            if (isDown != held.Contains(from)) pressedKeys.Add((to, isDown));
            if (isDown) held.Add(from);
            else held.Remove(from);
        }
        for (int c; (c = Raylib.GetCharPressed()) != 0;) if (Rune.IsValid(c)) typed += new Rune(c).ToString();
        // A click of which the library may still tell came first, and may open the field that the text is for.
        if (isHere && clicks.AreWaiting) return;
        foreach (var (key, isDown) in pressedKeys) Devices.Simulate(key, isDown);
        if (typed != "") Devices.Simulate(typed);
        pressedKeys.Clear();
        typed = "";
    }
}
