using Engine;

namespace KalnClient;

/// <summary>In a wide window the board has the left side for itself, and what stands below it otherwise forms a column at the right.</summary>
public static class BattleShape
{
    private const float ColumnWidth = 1080, WideHeight = 1600, Height = 1920, LeastWideAspect = 1.4f, WidestRow = 1300;

    public static bool IsWide => Display.Size.X >= Display.Size.Y * LeastWideAspect;

    /// <summary>Of the window's width.</summary>
    public static float ColumnShare => IsWide ? ColumnWidth / CanvasWidth : 0;

    private static float CanvasWidth => Display.Size.X / MathF.Min(Display.Size.X / ColumnWidth, Display.Size.Y / (IsWide ? WideHeight : Height));

    /// <summary>Makes texts larger in wide windows, where there is room.</summary>
    public static void Scale(CanvasScaler scaler) => Follow(scaler, isWide => scaler.Reference = new(ColumnWidth, isWide ? WideHeight : Height));

    /// <summary>Hangs at the middle of the lower edge, or there in the column.</summary>
    /// <param name="then">What else depends on the window's shape.</param>
    public static void InColumn(Component part, Action? then = null)
    {
        var place = part.RectTransform;
        var (min, max, at) = (place.AnchorMin, place.AnchorMax, place.AnchoredPosition);
        Follow(part, isWide =>
        {
            (place.AnchorMin, place.AnchorMax, place.AnchoredPosition) =
                isWide ? (min with { X = 1 }, max with { X = 1 }, place.AnchoredPosition with { X = at.X - ColumnWidth / 2 }) : (min, max, place.AnchoredPosition with { X = at.X });
            then?.Invoke();
        });
    }

    /// <summary>Hangs at the middle of the window, or over the middle of the board.</summary>
    public static void OverBoard(Component part)
    {
        var (place, x) = (part.RectTransform, part.RectTransform.AnchoredPosition.X);
        Follow(part, isWide => place.AnchoredPosition = place.AnchoredPosition with { X = isWide ? x - ColumnWidth / 2 : x });
    }

    /// <summary>Fills the window, or the part of it that the board has, but for what is too far away from the board.</summary>
    public static void AroundBoard(Component part) => Follow(part, isWide =>
    {
        var column = isWide ? ColumnWidth : 0;
        var spare = MathF.Max(0, CanvasWidth - column - WidestRow) / 2;
        (part.RectTransform.OffsetMin, part.RectTransform.OffsetMax) = (part.RectTransform.OffsetMin with { X = spare }, part.RectTransform.OffsetMax with { X = -spare - column });
    });

    private static void Follow(Component part, Action<bool> arrange)
    {
        part.SceneObject.Add<ShapeFollower>().Arrange = arrange;
        arrange(IsWide);
    }
}

/// <summary>Arranges something anew when the window gets another size.</summary>
internal sealed class ShapeFollower : Behaviour
{
    private Vector2 _size = Display.Size;

    public Action<bool>? Arrange { get; set; }

    protected override void OnEnabled() => Look();
    protected override void OnFrame() => Look();

    private void Look()
    {
        if (Display.Size == _size) return;
        _size = Display.Size;
        Arrange?.Invoke(BattleShape.IsWide);
    }
}
