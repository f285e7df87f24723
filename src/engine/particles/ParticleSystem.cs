namespace Engine;

public struct Particle
{
    public Vector3 Position, Velocity;
    public float Life, StartLife, Size;
    public Color Color;
    public uint Seed;
}

public enum ParticleSpace
{
    Local,
    World,
    Custom,
}

public sealed class EmitShape
{
    public string Kind { get; set; } = "";
    public float Radius { get; set; }
    public float Angle { get; set; }
    public float NormalOffset { get; set; }
    public Renderer? Mesh { get; set; }
}

/// <summary>With Emitting off, or after Stop, living particles finish. The same seed gives the same particles.</summary>
public sealed class ParticleSystem : Renderer
{
    public float Duration { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float StartDelay { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float Gravity { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float Stretch { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Loop { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool PlayOnEnable { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Emitting { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool AutoSeed { get => throw Missing.Member(); set => throw Missing.Member(); }
    public uint Seed { get => throw Missing.Member(); set => throw Missing.Member(); }
    public int Max { get => throw Missing.Member(); set => throw Missing.Member(); }
    public (float Min, float Max) Rate { get => throw Missing.Member(); set => throw Missing.Member(); }
    public (float Min, float Max) Life { get => throw Missing.Member(); set => throw Missing.Member(); }
    public (float Min, float Max) Speed { get => throw Missing.Member(); set => throw Missing.Member(); }
    public (float Min, float Max) Size { get => throw Missing.Member(); set => throw Missing.Member(); }
    public (Color Min, Color Max) Color { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Curve? SizeOverLife { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Gradient? ColorOverLife { get => throw Missing.Member(); set => throw Missing.Member(); }
    public EmitShape Shape { get => throw Missing.Member(); set => throw Missing.Member(); }
    public ParticleSpace Space { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Transform? CustomSpace { get => throw Missing.Member(); set => throw Missing.Member(); }
    public (int X, int Y, float Start) Sheet { get => throw Missing.Member(); set => throw Missing.Member(); }

    public bool Playing => throw Missing.Member();
    public int Count => throw Missing.Member();
    public void Play() => throw Missing.Member();
    public void Pause() => throw Missing.Member();
    public void Stop() => throw Missing.Member();
    public void Emit(int count) => throw Missing.Member();
    public bool Alive(bool children) => throw Missing.Member();
    public void Simulate(float time, bool children, bool restart) => throw Missing.Member();
    public int Read(Particle[] buffer) => throw Missing.Member();
    public void Write(Particle[] buffer, int count) => throw Missing.Member();
}
