namespace Engine;

/// <summary>Data that scene objects share: sprites, materials, clips, timelines.</summary>
public abstract class Asset : EngineObject
{
    public string Name { get; set; } = "";

    public override string ToString() => Name;

    /// <summary>Frees what the garbage collector does not free, such as memory of the graphics card.</summary>
    internal virtual void Freed() { }

    /// <summary>Called on a fresh copy, after it has got its own arrays, lists and dictionaries.</summary>
    internal virtual void Copied() { }

    internal Asset Copy()
    {
        var copy = (Asset)Twin();
        Copier.OwnCollections(copy);
        copy.Copied();
        return copy;
    }

    private protected override void DestroyCore()
    {
        Destroyed = true;
        Freed();
    }
}
