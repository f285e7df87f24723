using Engine;

namespace Draw;

/// <summary>Tells what a camera can't see.</summary>
internal static class Sight
{
    /// <summary>Whether a box lies outside the picture.</summary>
    /// <param name="way">The way from the box to the picture.</param>
    public static bool Misses(Box box, in Matrix4x4 way)
    {
        var all = ~0;
        for (var i = 0; i < 8 && all != 0; i++)
        {
            var at = Vector4.Transform(Corner(box, i), way);
            // The outline reaches a little beyond the thing itself.
            var reach = at.W * 1.05f + 0.05f;
            all &= (at.X < -reach ? 1 : 0) | (at.X > reach ? 2 : 0) | (at.Y < -reach ? 4 : 0) | (at.Y > reach ? 8 : 0) | (at.W <= 0 ? 16 : 0);
        }
        return all != 0;
    }

    public static Vector3 Corner(Box box, int index) => new((index & 1) == 0 ? box.Min.X : box.Max.X, (index & 2) == 0 ? box.Min.Y : box.Max.Y, (index & 4) == 0 ? box.Min.Z : box.Max.Z);
}
