/*
 * Holds the plain values for placing things in the plane: rectangles, margins, and named axes,
 * corners and alignments, none of which check or reorder their input.
 */
namespace Engine;

/// <summary>X and Y are the lower left corner: y grows upwards.</summary>
public record struct Rect(float X, float Y, float Width, float Height)
{
    public Rect(Vector2 position, Vector2 size) : this(position.X, position.Y, size.X, size.Y) { }

    /// <summary>
    /// Swapped corners give a negative size, and such a rectangle contains no point.
    /// </summary>
    public static Rect MinMax(Vector2 min, Vector2 max) => new(min, max - min);

    public readonly Vector2 Position => new(X, Y);
    public readonly Vector2 Size => new(Width, Height);
    public readonly Vector2 Min => new(X, Y);
    public readonly Vector2 Max => new(X + Width, Y + Height);
    public readonly Vector2 Center => new(X + Width / 2, Y + Height / 2);

    public readonly float Along(Axis axis) => axis == Axis.Horizontal ? Width : Height;
    /// <summary>
    /// The left and lower edges count as inside, the right and upper ones do not, so two rectangles
    /// side by side do not both contain their common edge.
    /// </summary>
    public readonly bool Contains(Vector2 p) => p.X >= X && p.X < X + Width && p.Y >= Y && p.Y < Y + Height;
}

public record struct Edges(float Left, float Right, float Top, float Bottom)
{
    public Edges(float all) : this(all, all, all, all) { }

    public readonly float Horizontal => Left + Right;
    public readonly float Vertical => Top + Bottom;
}

public enum Axis
{
    Horizontal = 0,
    Vertical = 1,
}

public enum Corner
{
    UpperLeft = 0,
    UpperRight = 1,
    LowerLeft = 2,
    LowerRight = 3,
}

/// <summary>
/// Value / 3 is the row from the top, value % 3 the column from the left: LowerCenter is 7, row 2,
/// column 1.
/// </summary>
public enum Align
{
    UpperLeft = 0,
    UpperCenter = 1,
    UpperRight = 2,
    MiddleLeft = 3,
    MiddleCenter = 4,
    MiddleRight = 5,
    LowerLeft = 6,
    LowerCenter = 7,
    LowerRight = 8,
}
