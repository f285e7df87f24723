using Engine;

namespace KalnClient;

/// <summary>Knows whether keys are shortcuts in this frame. Code that uses them for something else can block shortcuts for a frame.</summary>
public sealed class GlobalInput
{
    private bool _keyboardInputEnabled = true, _blockKeyboardInputNextFrame;

    /// <summary>Has to be called once a frame.</summary>
    public void Update() => (_keyboardInputEnabled, _blockKeyboardInputNextFrame) = (!_blockKeyboardInputNextFrame, false);

    public bool IsKeyboardInputEnabled() => _keyboardInputEnabled;
    public void DisableKeyboardInput() => _blockKeyboardInputNextFrame = true;

    /// <summary>Whether a text field has the focus.</summary>
    public static bool HasSelectedInputSystem() => EventRouter.Selected is { } selected && selected != null && selected.Get<InputField>() != null;
}
