using Engine;

namespace Draw;

public static class Window
{
    /// <summary>Above 0, each frame takes <paramref name="fixedSeconds"/>, for captures.</summary>
    public static void Run(World world, string title, float fixedSeconds = 0) => throw new NotSupportedException(nameof(Run));
}
