using Engine;

namespace Kaln.Tests;

/// <summary>Where the game runs without a window.</summary>
internal static class GameWorld
{
    /// <summary>What happens by chance happens in the same way each time.</summary>
    public static World Open(int width = 540, int height = 960)
    {
        KalnCore.Seeds.Repeat(1);
        World world = new(new(width, height));
        Art.ArtFamilies.Define();
        return world;
    }

    /// <returns>Grows with each error that is logged from now on.</returns>
    public static List<string> ListErrors(World world)
    {
        List<string> errors = [];
        world.Logged += (kind, text, stack) => { if (kind is LogKind.Error or LogKind.Exception or LogKind.Assert) errors.Add($"{text}\n{stack}"); };
        return errors;
    }
}
