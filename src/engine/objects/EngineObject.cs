namespace Engine;

/// <summary>Everything that can be destroyed. <c>==</c> takes a destroyed object for null; its members never throw.</summary>
public abstract class EngineObject
{
    public int Id => throw Missing.Member();

    /// <summary>The object stays alive until the frame's destroy step.</summary>
    public static void Destroy(EngineObject? o, float delay = 0) => throw Missing.Member();
    public static void DestroyNow(EngineObject? o) => throw Missing.Member();

    /// <summary>Copies an object with its children; a component is copied with its whole object.</summary>
    public static T Clone<T>(T source, Transform? parent = null) where T : EngineObject => throw Missing.Member();

    public static bool operator ==(EngineObject? a, EngineObject? b) => ReferenceEquals(a, b);
    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);
    public override bool Equals(object? other) => ReferenceEquals(this, other);
    public override int GetHashCode() => base.GetHashCode();
}

/// <summary>Data that scene objects share: sprites, materials, clips, timelines.</summary>
public abstract class Asset : EngineObject
{
    public string Name { get; set; } = "";
}
