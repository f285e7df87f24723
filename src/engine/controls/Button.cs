namespace Engine;

public class Button : Selectable, IPointerClick, ISubmit
{
    public Signal Clicked { get; } = new();

    /// <summary>Players take buttons of the same role for one. Where one makes room for the other, each of many quick taps means whichever is there.</summary>
    public object? Role { get; set; }

    /// <summary>For what concerns all buttons of a world, such as their sound; comes before the button's own listeners.</summary>
    public static Signal<Button> AnyClicked => World.Current.Part<AllButtons>().Clicked;

    /// <summary>A finger has come onto one that works.</summary>
    public static Signal<Button> AnyPressed => World.Current.Part<AllButtons>().Pressed;

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        if (Works)
            AnyPressed.Send(this);
    }

    public virtual void OnPointerClick(PointerEvent e) => Click();
    public virtual void OnSubmit(PointerEvent e) => Click();

    /// <summary>Pictures let taps through unless they are told to catch them.</summary>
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
