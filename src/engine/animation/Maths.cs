namespace Engine;

public static class Maths
{
    /// <summary>Smooth noise from 0 to 1.</summary>
    public static float Perlin(float x, float y) => throw Missing.Member();

    /// <summary>Approaches the goal with a velocity that the caller keeps.</summary>
    public static float Damp(float now, float goal, ref float velocity, float time, float maxSpeed, float delta) => throw Missing.Member();
}

/// <summary>The shared generator for what is only seen; nothing that matters to the game draws from it.</summary>
public static class Rng
{
    public static void Seed(int seed) => throw Missing.Member();
    public static float Value() => throw Missing.Member();
    public static float Range(float a, float b) => throw Missing.Member();
    public static int Range(int a, int below) => throw Missing.Member();
    public static Vector3 InSphere() => throw Missing.Member();
}
