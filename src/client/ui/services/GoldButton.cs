using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Marks an action outside the interface that a tap confirms. While it is visible, the keys press it instead of the gold button.</summary>
public sealed class GoldMark : Behaviour
{
    /// <summary>Confirms the action if that is possible, and returns whether it was.</summary>
    public Func<bool> Confirm { get; set; } = () => false;
}

/// <summary>While no control is selected, enter only selects a gold button below this object, and only where nothing else on the page is as likely to be meant.</summary>
public sealed class TapsOnly : Behaviour;

/// <summary>Marks the control or list at which tab and the arrows begin, even if it is not gold.</summary>
public sealed class KeysBeginHere : Behaviour;

/// <summary>Lets the keys press this button like a gold one while it is green.</summary>
public sealed class GreenAsGold : Behaviour;

/// <summary>Marks a control that gives the player something by a tap, as green buttons do.</summary>
public sealed class GivesSomething : Behaviour;

/// <summary>Marks a button with which a battle begins, or whose price was shown before. Only whoever has selected it himself presses it by enter. A <see cref="CostButton"/> with a price knows this by itself.</summary>
public sealed class ChosenFirst : Behaviour;

/// <summary>Marks a gold button that leads from a page to the next battle. Enter first takes what waits for the player on that page.</summary>
public sealed class AfterGifts : Behaviour;

/// <summary>Marks a button that throws away what the player has chosen, or uses up what is rare. Enter asks whether that is meant, and presses it the next time: the arrows lead to it by the way.</summary>
public sealed class AsksAgain : Behaviour
{
    public string Term { get; set; } = "";

    internal void Ask() => Globals.Get()?.menuSystems?.FlyoutManager?.ShowGenericMessage(Term, SceneObject);
}

/// <summary>Lets the keys press this button in any colour, because nothing else on the page is as likely to be meant, such as the next battle on a map.</summary>
public sealed class OnlyAnswer : Behaviour;

/// <summary>Marks a button whose action can't be undone or takes something from the player. While no control is selected, enter presses whatever else gives or leads on, and selects this one only where there is nothing of that kind: players who close several windows by a key don't read each question.</summary>
public sealed class Irrevocable : Behaviour;

/// <summary>
/// Lets enter and space press a button. The rules for players are these: enter presses what they have selected by tab or the arrows. With nothing selected, it presses what a tutorial marks, the gold button, or what gives something. What costs something or begins a battle is only pressed by whoever has selected it himself; otherwise enter leads there and tells so.
/// </summary>
/// <remarks>Of several buttons that could be meant, one is selected first, and pressed by the next key once the player could see that. A button that fills the window is pressed as well. Where nothing is likelier to be meant, the selection begins as by tab.</remarks>
public sealed class GoldButton
{
    private const string Style = "button.primary", Green = "button.green";

    /// <summary>The share of the window that a button has to cover to count as filling it.</summary>
    private const float Everywhere = 0.95f;

    private readonly KeyFocus _focus = new();
    private bool _wasTyping;

    /// <summary>Whether a button is being pressed that the player has selected by a key. A popup that has just opened ignores taps, but not this press.</summary>
    internal static bool IsFramed { get; private set; }

    /// <summary>At the end of each frame.</summary>
    public void Update()
    {
        var text = EventRouter.Selected is { } selected && selected != null ? selected.Get<InputField>() : null;
        var isTyping = KeyboardInputUtil.IsTyping;
        var isPressed = Devices.KeyPressed(Key.Enter) || Devices.KeyPressed(Key.KeypadEnter) || Devices.KeyPressed(Key.Space);
        _focus.Update(isTyping || _wasTyping, ScreenKeyboard.Shown ? null : text);
        // The key that ends a text input does not press a button. With alt it changes to full screen.
        if (isPressed && !isTyping && !_wasTyping && !Devices.KeyHeld(Key.LeftAlt) && !Devices.KeyHeld(Key.RightAlt) && Devices.Fingers.Count == 0) Press();
        _wasTyping = isTyping;
    }

    /// <summary>Whether there is a gold button at this position that only tooltips cover.</summary>
    internal static bool IsAt(Vector2 place) => EventRouter.RaycastAll(place).Find(hit => hit.GetInParents<BaseTooltip>() == null)?.GetInParents<Button>() is { } button && IsGold(button);

    internal static bool IsGold(Button button) => (button.HasStyle(Style) || button.HasStyle(Green) && button.Get<GreenAsGold>() != null || button.Get<OnlyAnswer>() is { Enabled: true } || button.Get<MachineOfWarStartButton>() != null) && button is { ActiveAndEnabled: true, Interactable: true };

    internal static bool NeedsTap(Button button) => button.Get<Irrevocable>() != null || button.Get<CostButton>() is { NeedsTap: true };

    /// <summary>Whether the control gives something for nothing. In battles green has other meanings.</summary>
    internal static bool Gives(Selectable it) => it is Button { ActiveAndEnabled: true, Interactable: true } button && (button.HasStyle(Green) && (button.GetInParents<PageScreen>() != null || button.GetInParents<PanelPopup>() != null)
        || button.Get<GivesSomething>() is { Enabled: true }) && !IsDear(button);

    /// <summary>Whether the control costs something or begins a battle.</summary>
    internal static bool IsDear(Selectable it) => it is Button button && (NeedsTap(button) || NeedsChoice(button));

    internal static bool NeedsChoice(Button button) => button.Get<ChosenFirst>() is { Enabled: true } || button.Get<CostButton>() is { NeedsChoice: true };

    /// <summary>How likely the button is to be meant, the likeliest first; null for one that has to be selected.</summary>
    private static int? RankOf(Button button) => button.Get<CostButton>() is { CostsGems: true } ? null : !IsGold(button) ? Gives(button) ? IsAside(button) ? 4 : 1 : null : IsAside(button) ? 4 : NeedsTap(button) ? 3 : button.Get<AfterGifts>() != null ? 2 : 0;

    private static bool IsAside(Button button) => button.GetInParents<TapsOnly>() != null;

    private void Press()
    {
        // A button that the player has selected by a key is pressed even if it has a price.
        var chosen = _focus.IsOnOpenTab ? null : _focus.Place;
        if (chosen != null && !_focus.MayPress()) return;
        if ((chosen ?? FindUnchosen()) is not { } place) return;
        var tooltips = SceneObject.FindAll<TooltipManager>();
        var hasRead = tooltips.Any(static it => it.IsAnyTooltipOpen());
        // Tooltips are closed as after a tap, as they would cover what the button opens.
        foreach (var it in tooltips) it.HideCurrentTooltips(invokeOnTooltipsClosedOnceCallbacks: true);
        // Where a tap anywhere goes on, the next key does so for whoever has read about something.
        if (hasRead && _focus.IsOnWords && FillsWindow())
        {
            _focus.Forget();
            return;
        }
        IsFramed = chosen != null;
        try { EventRouter.TapAt(place); }
        finally { IsFramed = false; }
        if (chosen != null) _focus.GoOn();
        // A finger puts the caret at the tapped letter. After a key it stands at the end of the text.
        if (EventRouter.Selected is { } opened && opened != null && opened.Get<InputField>() is { } text) text.Caret = text.Text.Length;
    }

    /// <returns>The position to tap while no control is selected; null if the key has done something else, or does nothing.</returns>
    private Vector2? FindUnchosen()
    {
        if (SceneObject.FindAll<GoldMark>().Any(static mark => mark.Confirm())) return null;
        // Whoever holds a hero wants to place him, not to begin the battle.
        if (RunningBattle.PlacesHero?.Invoke() == true)
        {
            RunningBattle.MarkNext?.Invoke(default);
            return null;
        }
        if (RunningBattle.AnswerEnter?.Invoke() == true) return null;
        if (Find() is not var (button, place))
        {
            _focus.Begin();
            return null;
        }
        if (button == null || place != null && !IsDear(button) && !IsAside(button)) return place;
        _focus.Choose(button);
        return null;
    }

    /// <returns>The button to press and the position to tap; null when there is none. Of several that could be meant it is the first one, without a position.</returns>
    private static (Button? Button, Vector2? Place)? Find()
    {
        // During a tutorial in battle the button to end the turn can be reached, but is not the one that is asked for.
        if (Globals.Get()?.tutorialManager?.FindAskedButton() is { } asked && GetFreePlace(asked) is { } ringed) return (asked, ringed);
        List<(Button Button, Vector2 Place)> reached = [];
        var best = int.MaxValue;
        foreach (var button in SceneObject.FindAll<Button>())
        {
            if (RankOf(button) is not { } rank || rank > best || GetFreePlace(button) is not { } place) continue;
            if (rank < best) reached.Clear();
            best = rank;
            reached.Add((button, place));
        }
        if (reached.Count == 1) return reached[0];
        if (reached.Count > 1) return (KeyFocus.FindAll().OfType<Button>().FirstOrDefault(it => reached.Exists(one => one.Button == it)), null);
        return FillsWindow() ? (null, Display.Size / 2) : null;
    }

    /// <summary>Whether a button fills the window, below what explains something.</summary>
    private static bool FillsWindow() => EventRouter.RaycastAll(Display.Size / 2).Find(static hit => hit.GetInParents<BaseTooltip>() == null)?.GetInParents<Button>() is { } any && any.RectTransform.OnScreen().Size is var size
        && size.X >= Display.Size.X * Everywhere && size.Y >= Display.Size.Y * Everywhere;

    /// <summary>The first position on a control that is not covered. A tooltip of the resting mouse leaves one end of the control free.</summary>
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
