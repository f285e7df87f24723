namespace Engine;

/// <summary>The enabled components of one class, in the order in which they were enabled.</summary>
sealed class LiveList<T> : LiveLists where T : Behaviour
{
    readonly List<T> items = [];
    bool stale;

    /// <summary>Take it once a pass and go through it by index: what is enabled meanwhile is added at its end.</summary>
    public List<T> Items
    {
        get
        {
            if (stale)
                Tidy();
            return items;
        }
    }

    public override void Add(Behaviour b)
    {
        if (stale)
            Tidy(b);
        items.Add((T)b);
    }

    public override void Left() => stale = true;

    void Tidy(Behaviour? without = null)
    {
        int kept = 0;
        for (int i = 0; i < items.Count; i++)
            if (items[i].Live && !ReferenceEquals(items[i], without))
                items[kept++] = items[i];
        items.RemoveRange(kept, items.Count - kept);
        stale = false;
    }
}

abstract class LiveLists
{
    static readonly Dictionary<Type, int> Indices = [];
    static readonly List<Type> Types = [];

    public abstract void Add(Behaviour b);
    public abstract void Left();

    public static int IndexOf(Type type)
    {
        lock (Indices)
        {
            if (!Indices.TryGetValue(type, out int index))
            {
                Indices[type] = index = Types.Count;
                Types.Add(type);
            }
            return index;
        }
    }

    public static LiveLists Make(int index)
    {
        Type type;
        lock (Indices)
            type = Types[index];
        return (LiveLists)Activator.CreateInstance(typeof(LiveList<>).MakeGenericType(type))!;
    }

    /// <summary>Saves the look-up by type.</summary>
    public static class Of<T>
    {
        public static readonly int Index = IndexOf(typeof(T));
    }
}
