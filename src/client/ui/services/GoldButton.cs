using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Waits for a tap outside the interface. While it is shown, the keys mean it and not the gold button.</summary>
public sealed class GoldMark : Behaviour
{
    /// <summary>Says whether it could be reached.</summary>
    public Func<bool> Confirm { get; set; } = () => false;
}

/// <summary>The keys leave the gold buttons below it alone.</summary>
public sealed class TapsOnly : Behaviour;

/// <summary>Where tab and the arrows begin, also while its colour says that it can wait.</summary>
public sealed class KeysBeginHere : Behaviour;

/// <summary>While the button is green, the keys mean it as if it were gold.</summary>
public sealed class GreenAsGold : Behaviour;

/// <summary>Nothing else is meant there, such as the next battle on a map, so the keys mean it whatever its colour.</summary>
public sealed class OnlyAnswer : Behaviour;

/// <summary>What it does or takes cannot be had back. Whoever closes one window after the other by key has not read what the next one asks, so only a tap presses it.</summary>
public sealed class Irrevocable : Behaviour;

/// <summary>Enter and space press the button that a lesson rings, or else the one gold button that can be reached, or go on where a tap anywhere would, unless tab or the arrows have led to another button. What starts a battle in which machines may fight has other colours, but is meant, too.</summary>
public sealed class GoldButton
{
    private const string Style = "button.primary", Green = "button.green";

    /// <summary>Of the window, for a button that is meant to be hit anywhere.</summary>
    private const float Everywhere = 0.95f;

    private readonly KeyFocus _focus = new();
    private bool _wasTyping;

    /// <summary>While it is pressed: whoever has led the frame there by key has read it.</summary>
    internal static bool IsFramed { get; private set; }

    /// <summary>At the end of each frame.</summary>
    public void Update()
    {
        var text = EventRouter.Selected is { } selected && selected != null ? selected.Get<InputField>() : null;
        var isTyping = KeyboardInputUtil.IsTyping;
        var isPressed = Devices.KeyPressed(Key.Enter) || Devices.KeyPressed(Key.KeypadEnter) || Devices.KeyPressed(Key.Space);
        _focus.Update(isTyping || _wasTyping, ScreenKeyboard.Shown ? null : text);
        // The key that ends a text belongs to it, and with alt it fills the screen.
        if (isPressed && !isTyping && !_wasTyping && !Devices.KeyHeld(Key.LeftAlt) && !Devices.KeyHeld(Key.RightAlt) && Devices.Fingers.Count == 0) Press();
        _wasTyping = isTyping;
    }

    /// <summary>With nothing over it but tooltips.</summary>
    internal static bool IsAt(Vector2 place) => EventRouter.RaycastAll(place).Find(hit => hit.GetInParents<BaseTooltip>() == null)?.GetInParents<Button>() is { } button && IsGold(button);

    internal static bool IsGold(Button button) => (button.HasStyle(Style) || button.HasStyle(Green) && button.Get<GreenAsGold>() != null || button.Get<OnlyAnswer>() is { Enabled: true } || button.Get<MachineOfWarStartButton>() != null) && button is { ActiveAndEnabled: true, Interactable: true };

    internal static bool NeedsTap(Button button) => button.Get<Irrevocable>() != null || button.Get<CostButton>() is { NeedsTap: true };

    private void Press()
    {
        // What the player has chosen by key is meant, whatever it takes.
        if (_focus.Place != null && !_focus.MayPress(NeedsTap)) return;
        if ((_focus.Place ?? (SceneObject.FindAll<GoldMark>().Any(mark => mark.Confirm()) ? null : Find())) is not { } place) return;
        // As after a tap: they would lie over whatever the button opens.
        foreach (var tooltips in SceneObject.FindAll<TooltipManager>()) tooltips.HideCurrentTooltips(invokeOnTooltipsClosedOnceCallbacks: true);
        IsFramed = _focus.Place != null;
        try { EventRouter.TapAt(place); }
        finally { IsFramed = false; }
        // Only a finger means a certain letter.
        if (EventRouter.Selected is { } opened && opened != null && opened.Get<InputField>() is { } text) text.Caret = text.Text.Length;
    }

    /// <returns>Where to tap. None where there is nothing to press, or a choice between several.</returns>
    private static Vector2? Find()
    {
        // A lesson in battle leaves the end of the turn within reach, which is not what it asks for.
        if (Globals.Get()?.tutorialManager?.FindAskedButton() is { } asked && GetFreePlace(asked) is { } ringed) return NeedsTap(asked) ? null : ringed;
        List<Vector2> reached = [];
        foreach (var button in SceneObject.FindAll<Button>())
            if (IsGold(button) && !NeedsTap(button) && button.GetInParents<TapsOnly>() == null && GetFreePlace(button) is { } place) reached.Add(place);
        if (reached.Count == 1) return reached[0];
        if (reached.Count > 1) return null;
        var middle = Display.Size / 2;
        return EventRouter.RaycastAll(middle) is [var top, ..] && top.GetInParents<Button>() is { } any && any.RectTransform.OnScreen().Size is var size
            && size.X >= Display.Size.X * Everywhere && size.Y >= Display.Size.Y * Everywhere ? middle : null;
    }

    /// <summary>Where nothing lies over it. A tip that the resting mouse has opened leaves an end free.</summary>
    internal static Vector2? GetFreePlace(Selectable control)
    {
        var place = control.RectTransform.OnScreen();
        foreach (var share in (ReadOnlySpan<float>)[0.5f, 0.08f, 0.92f])
        {
            Vector2 at = new(place.Min.X + place.Size.X * share, place.Center.Y);
            if (EventRouter.RaycastAll(at) is not [var top, ..]) return null;
            if ((control is Button ? top.GetInParents<Button>() : top.GetInParents<Selectable>()) == control) return at;
            if (top.GetInParents<BaseTooltip>() == null) return null;
        }
        return null;
    }
}
