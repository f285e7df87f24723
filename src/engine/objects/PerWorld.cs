namespace Engine;

/// <summary>Keeps the value of a static member once for each world, so that tests can run side by side. Code that runs without a world shares one value.</summary>
internal static class PerWorld<T> where T : class, new()
{
    private static readonly T _outside = new();

    public static T Current => World.CurrentOrNone is { } world ? world.Part<T>() : _outside;
}
