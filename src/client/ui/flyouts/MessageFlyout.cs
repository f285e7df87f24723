using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>An answer to a tap that could not do more, beside the control that was tapped.</summary>
public sealed class MessageFlyout : PoolableFlyout
{
    private const float MostWidth = 620, Edge = 28, Height = 84, Above = 14;

    private RectTransform _source = null!;
    private Rect _place;

    public static MessageFlyout Create(EngineObject parent)
    {
        var panel = Shape.New<Image>("Message", "hint", parent).Place(Align.LowerLeft, 0, 0);
        panel.RaycastTarget = false;
        panel.RectTransform.Pivot = new(0.5f, 0);
        var it = panel.SceneObject.Add<MessageFlyout>();
        it.Label = Text("", "body.center", panel, Align.MiddleCenter, 0, 0, MostWidth, Height, Align.MiddleCenter);
        it.Label.Wrap = true;
        (it.Text, it.Group) = (it.Label.SceneObject.Add<Localize>(), panel.SceneObject.Add<CanvasGroup>());
        return it;
    }

    public void ShowMessage(Action<Localize> localize, RectTransform source)
    {
        (_source, _place) = (source, new(Display.Size / 2, default));
        localize(Text);
        var size = Label.PreferredFor(Label.Text, MostWidth);
        Label.RectTransform.SizeDelta = new(size.X + 4, size.Y);
        RectTransform.SizeDelta = new(size.X + 2 * Edge, size.Y + 2 * Edge);
    }

    protected override float Width => RectTransform.SizeDelta.X;

    /// <summary>Over the control; below it where the window ends.</summary>
    protected override Vector2 Where()
    {
        var canvas = (RectTransform)Transform.Parent!;
        var (size, mine) = (new Vector2(canvas.Rect.Width, canvas.Rect.Height), RectTransform.SizeDelta);
        // Its page may have closed, or a widget gone back to the pool: then the words stay where they are.
        if (_source != null && _source.SceneObject.ActiveInHierarchy) _place = _source.OnScreen();
        var control = _place;
        var (low, high) = (control.Min / Display.Size * size, control.Max / Display.Size * size);
        var half = MathF.Min(size.X / 2, mine.X / 2 + 20);
        var isAbove = high.Y + Above + mine.Y < size.Y;
        return new(Math.Clamp((low.X + high.X) / 2, half, size.X - half), isAbove ? high.Y + Above : low.Y - Above - mine.Y);
    }
}
