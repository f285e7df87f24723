using Engine;

namespace KalnClient;

/// <summary>
/// The layout of the battle. In a wide window the board lies across with the player's side at the left, and the parts below it stand side by side: the player's choices at the left, the panel at the right. In a very wide window the turn stands beside the board's far corner, and the portraits beside its middle.
/// </summary>
public static class BattleShape
{
    /// <summary>The margin at the edges, and the height of the panel at the lower edge.</summary>
    internal const float Margin = 10, PanelHeight = 296;

    private const float Width = 1080, Height = 1920, WideHeight = 1600, WidestRow = 1300, Bar = 140;

    /// <summary>Half the width of the parts at the lower edge of a wide window.</summary>
    internal const float Half = 1058;

    /// <summary>The width of the parts beside an end of the board.</summary>
    internal const float CornerWidth = 352;

    /// <summary>The aspect ratio from which on the board becomes larger when no bar lies above it.</summary>
    private const float AspectOfCorners = 1.65f;

    public static bool IsWide => Display.Size.X >= Display.Size.Y;

    /// <summary>Whether the window is so wide that the bar's content stands in the corners beside the board.</summary>
    public static bool HasCorners => Display.Size.X >= Display.Size.Y * AspectOfCorners;

    /// <summary>The free space around a board that lies across, while the camera rests.</summary>
    internal static RoomAroundBoard AroundBoard { get; set; }

    /// <summary>The space at both sides that is too far from the board to be used, in units of the interface.</summary>
    internal static (float Left, float Right) Spare => HasCorners ? (MathF.Max(0, AroundBoard.Left / Unit - CornerWidth), MathF.Max(0, AroundBoard.Right / Unit - CornerWidth))
        : MathF.Max(0, Display.Size.X / Unit - WidestRow) / 2 is var same ? (same, same) : default;

    /// <summary>The height of the bar above the board in a wide window. Without a bar it is the margin above the parts of a game mode.</summary>
    internal static float BarHeight => HasCorners ? Margin : Bar;

    /// <summary>The angle in degrees by which the camera is turned, so that the board lies across.</summary>
    internal static float Turn => !IsWide ? 0 : IsFromFarEnd ? 90 : -90;

    /// <summary>Whether the player begins at the end where the enemies usually do. The camera is turned, so that the player is still at the left.</summary>
    internal static bool IsFromFarEnd { get; set; }

    /// <summary>The side of the board on which the camera stands, seen along the board: 1 for the right, -1 for the left.</summary>
    internal static int Side => IsFromFarEnd ? -1 : 1;

    /// <summary>Rotates objects that are made for a narrow window towards the camera.</summary>
    internal static Quaternion ToPlayer => Engine.Turn.About(Vector3.UnitY, Turn);

    private static Vector2 Reference => IsWide ? new(2 * Half, WideHeight) : new(Width, Height);

    /// <summary>The number of pixels of a unit of the interface.</summary>
    internal static float Unit => MathF.Min(Display.Size.X / Reference.X, Display.Size.Y / Reference.Y);

    /// <summary>Converts units of the interface to a share of the window's height.</summary>
    internal static float ShareOf(float units) => units * Unit / Display.Size.Y;

    /// <summary>Sets the scale of a canvas. Texts are larger in a wide window, where there is room.</summary>
    public static void Scale(CanvasScaler scaler) => Follow(scaler, _ => scaler.Reference = Reference);

    /// <summary>Anchors a part to the middle of the lower edge; in a wide window in the right half.</summary>
    public static void AtRight(Component part) => Beside(part, Half / 2, null, null);

    /// <summary>Anchors a part to the middle of the lower edge, above the panel; in a wide window to the left of the panel.</summary>
    /// <param name="lower">The height above the lower edge in a wide window.</param>
    /// <param name="then">Called whenever the shape of the window has changed.</param>
    public static void AtLeft(Component part, float lower, Action? then = null) => Beside(part, -Half / 2, lower, then);

    private static void Beside(Component part, float aside, float? lower, Action? then)
    {
        var (place, at) = (part.RectTransform, part.RectTransform.AnchoredPosition);
        Follow(part, isWide =>
        {
            place.AnchoredPosition = isWide ? new(at.X + aside, lower ?? at.Y) : at;
            then?.Invoke();
        });
    }

    /// <summary>Makes a part fill the window, except for the space that is too far from the board.</summary>
    public static void BesideBoard(Component part) => Follow(part, _ =>
    {
        var (left, right) = Spare;
        (part.RectTransform.OffsetMin, part.RectTransform.OffsetMax) = (part.RectTransform.OffsetMin with { X = left }, part.RectTransform.OffsetMax with { X = -right });
    });

    /// <summary>Makes a part fill the window, for content below the portraits. In a wide window it is as wide as a narrow one, and lies directly above the board.</summary>
    /// <param name="top">The height at which the uppermost piece of the part hangs.</param>
    public static void BelowPortraits(RectTransform part, float top) => Follow(part, isWide =>
    {
        (part.AnchorMin, part.AnchorMax) = (new(isWide ? 0.5f : 0, 0), new(isWide ? 0.5f : 1, 1));
        (part.OffsetMin, part.OffsetMax) = isWide ? (new Vector2(-Width / 2, 0), new Vector2(Width / 2, -top - BarHeight)) : (Vector2.Zero, Vector2.Zero);
    });

    /// <summary>Calls an action now and whenever the window gets another shape.</summary>
    internal static void Follow(Component part, Action<bool> arrange)
    {
        part.SceneObject.Add<ShapeFollower>().Arrange = arrange;
        arrange(IsWide);
    }
}

/// <summary>
/// The free space in pixels: from the window's sides to the ends of the board, between the far side of the board and the bar above it, and from the upper edge to the board's middle.
/// </summary>
internal readonly record struct RoomAroundBoard(float Left, float Right, float Above, float Middle);

/// <summary>Calls its action whenever the size of the window or of the board in it has changed.</summary>
internal sealed class ShapeFollower : Behaviour
{
    private (Vector2 Window, RoomAroundBoard Around) _seen = (Display.Size, BattleShape.AroundBoard);

    public Action<bool>? Arrange { get; set; }

    protected override void OnEnabled() => Look();
    protected override void OnFrame() => Look();

    private void Look()
    {
        if (_seen == (Display.Size, BattleShape.AroundBoard)) return;
        _seen = (Display.Size, BattleShape.AroundBoard);
        Arrange?.Invoke(BattleShape.IsWide);
    }
}
