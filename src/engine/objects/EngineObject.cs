namespace Engine;

/// <summary>Everything that can be destroyed. <c>==</c> takes a destroyed object for null; its members never throw.</summary>
public abstract class EngineObject
{
    private static int _lastId;

    private int _id = Interlocked.Increment(ref _lastId);

    public int Id => _id;
    internal bool Destroyed { get; private protected set; }

    /// <summary>Whether the object will be destroyed at the end of this frame.</summary>
    internal bool Doomed { get; private set; }

    /// <summary>Destroys an object at the end of the frame; until then it stays alive.</summary>
    public static void Destroy(EngineObject? o, float delay = 0)
    {
        if (o is null || o.Destroyed || !o.MayBeDestroyed())
            return;
        if (World.CurrentOrNone is not { } world)
        {
            o.DestroyCore();
            return;
        }
        o.Doomed |= delay <= 0;
        world.DestroyLater(o, delay);
    }

    public static void DestroyNow(EngineObject? o)
    {
        if (o is not null && !o.Destroyed && o.MayBeDestroyed())
            o.DestroyCore();
    }

    /// <summary>Copies an object with its children; a component is copied with its whole object.</summary>
    public static T Clone<T>(T source, Transform? parent = null) where T : EngineObject => (T)Copier.Copy(source, parent);

    public static bool operator ==(EngineObject? a, EngineObject? b) =>
        ReferenceEquals(a, b) || (a is null || a.Destroyed) && (b is null || b.Destroyed);
    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);
    public override bool Equals(object? other) => ReferenceEquals(this, other) || other is null && Destroyed;
    public override int GetHashCode() => _id;

    private protected virtual bool MayBeDestroyed() => true;
    private protected virtual void DestroyCore() => Destroyed = true;

    private protected EngineObject Twin()
    {
        var twin = (EngineObject)MemberwiseClone();
        twin._id = Interlocked.Increment(ref _lastId);
        twin.Destroyed = twin.Doomed = false;
        return twin;
    }
}
