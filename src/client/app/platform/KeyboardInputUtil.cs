using Engine;

namespace KalnClient;

public static class KeyboardInputUtil
{
    public static bool IsKeyboardAllowed() => OperatingSystem.IsWindows() || OperatingSystem.IsMacOS() || OperatingSystem.IsLinux();

    /// <summary>Whether a text is being written, so that shortcuts have to wait.</summary>
    public static bool IsTyping => ScreenKeyboard.Shown || GlobalInput.HasSelectedInputSystem() || Globals.Get()?.IsKeyboardInputEnabled() == false;

    /// <summary>Whether the escape key was pressed. The back button of a device counts as this key.</summary>
    public static bool BackButtonDown() => Devices.KeyPressed(Key.Escape);

    public static bool ControlActive() =>
        GetKey(Key.LeftControl) || GetKey(Key.RightControl) || GetKey(Key.LeftCommand) || GetKey(Key.RightCommand);

    public static bool ShiftActive() => GetKey(Key.LeftShift) || GetKey(Key.RightShift);
    public static bool GetKey(Key keyCode) => IsKeyboardAllowed() && Devices.KeyHeld(keyCode);
    public static bool GetKeyDown(Key keyCode) => IsKeyboardAllowed() && Devices.KeyPressed(keyCode);
    public static bool GetKeyUp(Key keyCode) => IsKeyboardAllowed() && Devices.KeyReleased(keyCode);
}
