using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Tells beside a control why a tap on it did nothing. It lets taps through, avoids other controls where it can, and disappears with the next tap.</summary>
public sealed class MessageFlyout : PoolableFlyout
{
    private const float MostWidth = 620, Edge = 28, Height = 84, Above = 14;
    private const int Samples = 3;

    /// <summary>The text is as large as those of the pages, which are larger in a wide window.</summary>
    private static float Scale => PageLayout.IsWide ? 1.5f : 1;

    private RectTransform _source = null!;
    private Rect _place;
    private float _fontSize;
    private bool _isBelow;

    public static MessageFlyout Create(EngineObject parent)
    {
        var panel = Shape.New<Image>("Message", "hint", parent).Place(Align.LowerLeft, 0, 0);
        panel.RaycastTarget = false;
        panel.RectTransform.Pivot = new(0.5f, 0);
        var it = panel.SceneObject.Add<MessageFlyout>();
        it.Label = Text("", "body.center", panel, Align.MiddleCenter, 0, 0, MostWidth, Height, Align.MiddleCenter);
        (it.Label.Wrap, it._fontSize) = (true, it.Label.FontSize);
        (it.Text, it.Group) = (it.Label.SceneObject.Add<Localize>(), panel.SceneObject.Add<CanvasGroup>());
        return it;
    }

    /// <summary>Whether the message is about this control. Another tap on the control then shows no second one.</summary>
    internal bool IsAbout(RectTransform source) => _source == source;

    public void ShowMessage(Action<Localize> localize, RectTransform source)
    {
        (_source, _place, _isBelow) = (source, new(Display.Size / 2, default), false);
        localize(Text);
        Label.FontSize = _fontSize * Scale;
        var size = Label.PreferredFor(Label.Text, MostWidth * Scale);
        Label.RectTransform.SizeDelta = new(size.X + 4, size.Y);
        RectTransform.SizeDelta = new(size.X + 2 * Edge, size.Y + 2 * Edge);
        _isBelow = Covered(isBelow: true) < Covered(isBelow: false);
        Restart();
    }

    protected override void OnFrame()
    {
        if (Devices.Fingers.Any(finger => finger.Phase == TouchPhase.Began)) End();
        base.OnFrame();
    }

    protected override float Width => RectTransform.SizeDelta.X;
    protected override float LineHeight => RectTransform.SizeDelta.Y + Above;

    /// <summary>The message stands above the control, or below it when it covers less there.</summary>
    protected override Vector2 Where()
    {
        Follow();
        return Where(_isBelow);
    }

    /// <summary>Updates the control's place. When the page has closed or the control was destroyed, the message stays where it is.</summary>
    private void Follow()
    {
        if (_source != null && _source.SceneObject.ActiveInHierarchy && _source.GetInParents<Canvas>() != null) _place = _source.OnScreen();
    }

    private Vector2 Where(bool isBelow)
    {
        var canvas = (RectTransform)Transform.Parent!;
        var (size, mine) = (canvas.Rect.Size, RectTransform.SizeDelta);
        var (low, high) = (_place.Min / Display.Size * size, _place.Max / Display.Size * size);
        var half = MathF.Min(size.X / 2, mine.X / 2 + 20);
        return new(Math.Clamp((low.X + high.X) / 2, half, size.X - half), isBelow ? low.Y - Above - mine.Y : high.Y + Above);
    }

    /// <summary>How much of the message would cover controls or lie outside the window.</summary>
    private int Covered(bool isBelow)
    {
        Follow();
        var canvas = ((RectTransform)Transform.Parent!).Rect.Size;
        var (at, size, covered) = (Where(isBelow), RectTransform.SizeDelta, 0);
        for (var i = 0; i < Samples * 2; i++)
        {
            var point = (at + new Vector2((i % Samples + 0.5f) / Samples - 0.5f, i / Samples) * size) / canvas;
            if (point.Y is < 0 or > 1) covered += Samples * 2;
            else if (EventRouter.RaycastAll(point * Display.Size).FirstOrDefault()?.GetInParents<Button>() is { SceneObject.Name: not "Scrim" }) covered++;
        }
        return covered;
    }
}
