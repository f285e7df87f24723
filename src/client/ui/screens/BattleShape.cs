using Engine;

namespace KalnClient;

/// <summary>
/// In a wide window the board lies across, the player's side at the left, and what stands above each other below an upright board stands there side by side:
/// what the player chooses from at the left, the panel at the right. Where the window is wide enough, whose turn it is stands right beside the board's far corner, and the portraits beside its middle.
/// </summary>
public static class BattleShape
{
    /// <summary>From the edges to what stands there, and of the panel at the lower edge.</summary>
    internal const float Margin = 10, PanelHeight = 296;

    private const float Width = 1080, Height = 1920, WideHeight = 1600, WidestRow = 1300, Bar = 140;

    /// <summary>From the middle of a wide window to where what stands at its lower edge ends.</summary>
    internal const float Half = 1058;

    /// <summary>What stands beside an end of the board.</summary>
    internal const float CornerWidth = 352;

    /// <summary>From here on the board is larger when nothing stands above it.</summary>
    private const float AspectOfCorners = 1.65f;

    public static bool IsWide => Display.Size.X >= Display.Size.Y;

    /// <summary>The corners beside the board take what otherwise stands above it.</summary>
    public static bool HasCorners => Display.Size.X >= Display.Size.Y * AspectOfCorners;

    /// <summary>What a board that lies across leaves free when the camera rests.</summary>
    internal static RoomAroundBoard AroundBoard { get; set; }

    /// <summary>What is too far from the board for anything that belongs to it, at both sides, in units of the interface.</summary>
    internal static (float Left, float Right) Spare => HasCorners ? (MathF.Max(0, AroundBoard.Left / Unit - CornerWidth), MathF.Max(0, AroundBoard.Right / Unit - CornerWidth))
        : MathF.Max(0, Display.Size.X / Unit - WidestRow) / 2 is var same ? (same, same) : default;

    /// <summary>Of a wide window: what stands above the board in every battle, and between the upper edge and what a mode shows there.</summary>
    internal static float BarHeight => HasCorners ? Margin : Bar;

    /// <summary>Degrees by which the camera stands aside, so that the board lies across.</summary>
    internal static float Turn => !IsWide ? 0 : IsFromFarEnd ? 90 : -90;

    /// <summary>The player's side begins where usually the enemies do, and yet stands at the left.</summary>
    internal static bool IsFromFarEnd { get; set; }

    /// <summary>1 where whoever looks stands at the right of the board, seen along it, and -1 at the left.</summary>
    internal static int Side => IsFromFarEnd ? -1 : 1;

    /// <summary>Turns what is made for an upright window to whoever looks.</summary>
    internal static Quaternion ToPlayer => Engine.Turn.About(Vector3.UnitY, Turn);

    private static Vector2 Reference => IsWide ? new(2 * Half, WideHeight) : new(Width, Height);

    /// <summary>Pixels of a unit of the interface.</summary>
    internal static float Unit => MathF.Min(Display.Size.X / Reference.X, Display.Size.Y / Reference.Y);

    /// <summary>Of the window's height.</summary>
    internal static float ShareOf(float units) => units * Unit / Display.Size.Y;

    /// <summary>Makes texts larger in wide windows, where there is room.</summary>
    public static void Scale(CanvasScaler scaler) => Follow(scaler, _ => scaler.Reference = Reference);

    /// <summary>Hangs at the middle of the lower edge, or there in the right half.</summary>
    public static void AtRight(Component part) => Beside(part, Half / 2, null, null);

    /// <summary>Hangs at the middle of the lower edge above the panel, or left of it.</summary>
    /// <param name="lower">How far above the edge it is then.</param>
    /// <param name="then">What else depends on the window's shape.</param>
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

    /// <summary>Fills the window, but for what is too far from the board.</summary>
    public static void BesideBoard(Component part) => Follow(part, _ =>
    {
        var (left, right) = Spare;
        (part.RectTransform.OffsetMin, part.RectTransform.OffsetMax) = (part.RectTransform.OffsetMin with { X = left }, part.RectTransform.OffsetMax with { X = -right });
    });

    /// <summary>Fills the window for what hangs below the portraits; in a wide one it is as wide as an upright one, and right above the board.</summary>
    /// <param name="top">Where its uppermost part hangs.</param>
    public static void BelowPortraits(RectTransform part, float top) => Follow(part, isWide =>
    {
        (part.AnchorMin, part.AnchorMax) = (new(isWide ? 0.5f : 0, 0), new(isWide ? 0.5f : 1, 1));
        (part.OffsetMin, part.OffsetMax) = isWide ? (new Vector2(-Width / 2, 0), new Vector2(Width / 2, -top - BarHeight)) : (Vector2.Zero, Vector2.Zero);
    });

    /// <summary>Arranges something now and whenever the window has another shape.</summary>
    internal static void Follow(Component part, Action<bool> arrange)
    {
        part.SceneObject.Add<ShapeFollower>().Arrange = arrange;
        arrange(IsWide);
    }
}

/// <summary>In pixels: from the window's edges to the ends of the board, between its far side and what stands above it, and from the upper edge to its middle.</summary>
internal readonly record struct RoomAroundBoard(float Left, float Right, float Above, float Middle);

/// <summary>Arranges something anew when the window or the board in it gets another size.</summary>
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
