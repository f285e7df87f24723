using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Enter and space press the one gold button that can be reached, or go on where a tap anywhere would. What starts a battle in which machines may fight has other colours, but is meant, too.</summary>
public sealed class GoldButton
{
    private const string Style = "button.primary";

    /// <summary>Of the window, for a button that is meant to be hit anywhere.</summary>
    private const float Everywhere = 0.95f;

    private bool _wasTyping;

    /// <summary>At the end of each frame.</summary>
    public void Update()
    {
        var isTyping = ScreenKeyboard.Shown || EventRouter.Selected is { } selected && selected != null && selected.Get<InputField>() != null;
        var isPressed = Devices.KeyPressed(Key.Enter) || Devices.KeyPressed(Key.KeypadEnter) || Devices.KeyPressed(Key.Space);
        // The key that ends a text belongs to it, and with alt it fills the screen.
        if (isPressed && !isTyping && !_wasTyping && !Devices.KeyHeld(Key.LeftAlt) && !Devices.KeyHeld(Key.RightAlt) && Devices.Fingers.Count == 0 && Find() is { } place) EventRouter.TapAt(place);
        _wasTyping = isTyping;
    }

    /// <returns>Where to tap. None where there is nothing to press, or a choice between several.</returns>
    private static Vector2? Find()
    {
        List<Button> reached = [];
        foreach (var button in SceneObject.FindAll<Button>())
            if ((button.HasStyle(Style) || button.Get<MachineOfWarStartButton>() != null) && button is { ActiveAndEnabled: true, Interactable: true } && IsReached(button)) reached.Add(button);
        if (reached.Count > 0) return reached.Count == 1 ? reached[0].RectTransform.OnScreen().Center : null;
        var middle = Display.Size / 2;
        return EventRouter.RaycastAll(middle) is [var top, ..] && top.GetInParents<Button>() is { } any && any.RectTransform.OnScreen().Size is var size
            && size.X >= Display.Size.X * Everywhere && size.Y >= Display.Size.Y * Everywhere ? middle : null;
    }

    /// <summary>Nothing lies over it.</summary>
    private static bool IsReached(Button button) =>
        EventRouter.RaycastAll(button.RectTransform.OnScreen().Center) is [var top, ..] && top.GetInParents<Button>() == button;
}
