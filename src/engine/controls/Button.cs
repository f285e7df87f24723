namespace Engine;

public class Button : Selectable, IPointerClick, ISubmit
{
    public Signal Clicked { get; } = new();

    /// <summary>Buttons with the same role count as one for the player. When one takes the place of another during several quick taps, each tap goes to the button that is there.</summary>
    public object? Role { get; set; }

    /// <summary>Raised for each click in a world, before the button's own listeners; for what concerns all buttons, such as their sound.</summary>
    public static Signal<Button> AnyClicked => World.Current.Part<AllButtons>().Clicked;

    /// <summary>Raised when a finger presses a button that works.</summary>
    public static Signal<Button> AnyPressed => World.Current.Part<AllButtons>().Pressed;

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        if (Works)
            AnyPressed.Send(this);
    }

    public virtual void OnPointerClick(PointerEvent e) => Click();
    public virtual void OnSubmit(PointerEvent e) => Click();

    /// <summary>Pictures let taps through by default, so a button without a picture that catches taps makes its own catch them.</summary>
    protected override void OnStarted()
    {
        if (Get<Graphic>() is not (null or HitArea) && !GetInChildren<Graphic>(true).Any(it => it.RaycastTarget))
            Log.Write(LogKind.Warning, $"The button \"{SceneObject.Name}\" hears no taps: nothing of it catches them.");
    }

    private void Click()
    {
        if (!Works)
            return;
        AnyClicked.Send(this);
        Clicked.Send();
    }

    private sealed class AllButtons
    {
        public readonly Signal<Button> Clicked = new(), Pressed = new();
    }
}
