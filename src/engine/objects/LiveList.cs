namespace Engine;

/// <summary>The enabled components of one class, in the order in which they were enabled.</summary>
internal sealed class LiveList<T> : LiveLists where T : Behaviour
{
    private readonly List<T> _items = [];
    private bool _stale;

    /// <summary>Ask for it once and go through it by index: components that are enabled meanwhile are added at its end.</summary>
    public List<T> Items
    {
        get
        {
            if (_stale)
                Tidy();
            return _items;
        }
    }

    public override void Add(Behaviour b)
    {
        if (_stale)
            Tidy(b);
        _items.Add((T)b);
    }

    public override void Left() => _stale = true;

    private void Tidy(Behaviour? without = null)
    {
        int kept = 0;
        for (int i = 0; i < _items.Count; i++)
            if (_items[i].Live && !ReferenceEquals(_items[i], without))
                _items[kept++] = _items[i];
        _items.RemoveRange(kept, _items.Count - kept);
        _stale = false;
    }
}

internal abstract class LiveLists
{
    private static readonly Dictionary<Type, int> _indices = [];
    private static readonly List<Type> _types = [];

    public abstract void Add(Behaviour b);
    public abstract void Left();

    public static int IndexOf(Type type)
    {
        lock (_indices)
        {
            if (!_indices.TryGetValue(type, out int index))
            {
                _indices[type] = index = _types.Count;
                _types.Add(type);
            }
            return index;
        }
    }

    public static LiveLists Make(int index)
    {
        Type type;
        lock (_indices)
            type = _types[index];
        return (LiveLists)Activator.CreateInstance(typeof(LiveList<>).MakeGenericType(type))!;
    }

    /// <summary>Keeps the index of each class, so that it need not be looked up.</summary>
    public static class Of<T>
    {
        public static readonly int Index = IndexOf(typeof(T));
    }
}
