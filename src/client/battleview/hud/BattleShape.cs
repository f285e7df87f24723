using Engine;

namespace KalnClient;

/// <summary>In a wide window the board has the left side for itself, and what stands below it otherwise forms a column at the right.</summary>
public static class BattleShape
{
    private const float ColumnWidth = 1080, LeastWideHeight = 1600, Height = 1920, LeastWideAspect = 1, WidestColumn = 0.47f, WidestRow = 1300;

    public static bool IsWide => Display.Size.X >= Display.Size.Y * LeastWideAspect;

    /// <summary>Of the window's width.</summary>
    public static float ColumnShare => IsWide ? ColumnWidth / CanvasWidth : 0;

    /// <summary>In a window that is hardly wider than high everything becomes smaller, so that the board keeps its half.</summary>
    private static float WideHeight => MathF.Max(LeastWideHeight, ColumnWidth / WidestColumn * Display.Size.Y / Display.Size.X);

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
        var (column, spare) = (isWide ? ColumnWidth : 0, Spare(isWide));
        (part.RectTransform.OffsetMin, part.RectTransform.OffsetMax) = (part.RectTransform.OffsetMin with { X = spare }, part.RectTransform.OffsetMax with { X = -spare - column });
    });

    /// <summary>Fills the window; in a wide one the column, in which it moves up over the place of the portraits.</summary>
    /// <param name="rise">How far.</param>
    public static void AtopColumn(RectTransform part, float rise) => Follow(part, isWide =>
    {
        (part.AnchorMin, part.AnchorMax) = (new(isWide ? 1 : 0, 0), new(1, 1));
        (part.OffsetMin, part.OffsetMax) = isWide ? (new Vector2(-ColumnWidth, 0), new Vector2(0, rise)) : (Vector2.Zero, Vector2.Zero);
    });

    /// <summary>Fills what is around the board; in a wide window it moves from there to the head of the column, where it covers nobody.</summary>
    /// <param name="rise">How far up.</param>
    public static void FromBoardToColumn(RectTransform part, float rise) => Follow(part, isWide =>
    {
        (part.AnchorMin, part.AnchorMax) = (new(isWide ? 1 : 0, 0), new(1, 1));
        (part.OffsetMin, part.OffsetMax) = isWide ? (new Vector2(Spare(true), 0), new Vector2(Spare(true) + ColumnWidth, rise)) : (Vector2.Zero, Vector2.Zero);
    });

    private static float Spare(bool isWide) => MathF.Max(0, CanvasWidth - (isWide ? ColumnWidth : 0) - WidestRow) / 2;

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
