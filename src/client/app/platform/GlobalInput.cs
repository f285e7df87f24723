using Engine;

namespace KalnClient;

/// <summary>Whether keys are shortcuts in this frame. Whoever needs them for something else keeps shortcuts away, a frame at a time.</summary>
public sealed class GlobalInput
{
    private bool _keyboardInputEnabled = true, _blockKeyboardInputNextFrame;

    /// <summary>Once a frame.</summary>
    public void Update() => (_keyboardInputEnabled, _blockKeyboardInputNextFrame) = (!_blockKeyboardInputNextFrame, false);

    public bool IsKeyboardInputEnabled() => _keyboardInputEnabled;
    public void DisableKeyboardInput() => _blockKeyboardInputNextFrame = true;

    /// <summary>The keys write a text.</summary>
    public static bool HasSelectedInputSystem() => EventRouter.Selected is { } selected && selected != null && selected.Get<InputField>() != null;
}
