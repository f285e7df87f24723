namespace Engine;

public enum WrapMode
{
    Once,
    Loop,
    PingPong,
    Hold,
}

public sealed class Clip : Asset
{
    public Clip(string name, float length)
    {
        Name = name;
        Length = length;
    }

    public float Length { get; }
    public WrapMode Wrap { get; set; }

    /// <summary>Sets everything for a time.</summary>
    public Action<Transform, float>? Pose { get; set; }

    /// <summary>Each calls the method on the player's object, in both playing directions.</summary>
    public List<(float Time, string Method, object? Argument)> Events { get; } = [];
}
