namespace KalnCore;

/// <summary>A set that is walked and indexed in the order of its list.</summary>
public interface IOrderedSet<T> : IList<T>
{
    /// <returns>False, with nothing changed, for null and for an item already present.</returns>
    new bool Add(T? item);

    void AddRange(IEnumerable<T> collection);
    void UnionWith(IEnumerable<T> other);
    void ExceptWith(IEnumerable<T> other);
    void IntersectWith(IEnumerable<T> other);

    /// <returns>The number of items removed.</returns>
    int RemoveWhere(Predicate<T> predicate);
}

/// <summary>
/// A set that is walked in the order of insertion, the same on every machine. Do not change one through a reference
/// to <see cref="List{T}"/>: its own methods do not know the rules of the set.
/// </summary>
public class OrderedSet<T> : List<T>, IOrderedSet<T>
{
    // Most sets stay small, and are searched faster than a hash set is built.
    private const int MaxCountWithoutHashSet = 16;

    private HashSet<T>? _set;

    public OrderedSet() { }

    public OrderedSet(int capacity) : base(capacity)
    {
        if (capacity > MaxCountWithoutHashSet) _set = new(capacity);
    }

    public OrderedSet(IEnumerable<T> range) => AddRange(range);

    public OrderedSet(T? range) => Add(range);

    public bool IsReadOnly => false;

    /// <summary>The item at the index. Setting does not replace that item: it inserts the new one before it, or does nothing when the set has the new one already.</summary>
    public new T this[int index]
    {
        get => base[index];
        set => Insert(index, value);
    }

    public new bool Add(T? item)
    {
        if (item is null || !AddToSet(item)) return false;
        base.Add(item);
        return true;
    }

    void ICollection<T>.Add(T item) => Add(item);

    public new void AddRange(IEnumerable<T> collection)
    {
        ArgumentNullException.ThrowIfNull(collection);
        // Lists are handled apart, because enumerating a list through an interface allocates memory.
        if (collection is List<T> list)
        {
            if (Count == 0) EnsureCapacity(list.Count);
            for (int i = 0; i < list.Count; i++) Add(list[i]);
            return;
        }
        foreach (T item in collection) Add(item);
    }

    public void UnionWith(IEnumerable<T> other) => AddRange(other);

    public int RemoveWhere(Predicate<T> predicate) => _set == null ? RemoveAll(predicate) : RemoveWhere(predicate, _set);

    private int RemoveWhere(Predicate<T> predicate, HashSet<T> set) => RemoveAll(item => predicate(item) && set.Remove(item));

    public void ExceptWith(IEnumerable<T> other)
    {
        if (_set == null && other is List<T> list && list != this)
        {
            for (int i = 0; i < list.Count && Count > 0; i++) Remove(list[i]);
            return;
        }
        HashSet<T> set = GetOrCreateSet();
        set.ExceptWith(other);
        RemoveExtraEntriesFromList(set);
    }

    public void IntersectWith(IEnumerable<T> other)
    {
        HashSet<T> set = GetOrCreateSet();
        set.IntersectWith(other);
        RemoveExtraEntriesFromList(set);
    }

    public new void Clear()
    {
        _set?.Clear();
        base.Clear();
    }

    public new bool Contains(T item) => _set != null ? _set.Contains(item) : Find(item) >= 0;

    public new bool Remove(T item)
    {
        int index = _set == null || _set.Remove(item) ? Find(item) : -1;
        if (index < 0) return false;
        base.RemoveAt(index);
        return true;
    }

    public new void Insert(int index, T item)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThan((uint)index, (uint)Count, nameof(index));
        if (AddToSet(item)) base.Insert(index, item);
    }

    public new void RemoveAt(int index)
    {
        T item = base[index];
        _set?.Remove(item);
        base.RemoveAt(index);
    }

    private bool AddToSet(T item)
    {
        if (_set == null)
        {
            if (Find(item) >= 0) return false;
            if (Count < MaxCountWithoutHashSet) return true;
        }
        return GetOrCreateSet().Add(item);
    }

    private HashSet<T> GetOrCreateSet()
    {
        if (_set != null) return _set;
        _set = new(capacity: 2 * Count);
        for (int i = 0; i < Count; i++) _set.Add(base[i]);
        return _set;
    }

    /// <summary>Finds an item as a hash set would: items with different hash codes are different, even if Equals calls them equal.</summary>
    private int Find(T item)
    {
        var comparer = EqualityComparer<T>.Default;
        int hash = item is null ? 0 : comparer.GetHashCode(item);
        for (int i = 0; i < Count; i++)
        {
            T candidate = base[i];
            if ((candidate is null ? 0 : comparer.GetHashCode(candidate)) == hash && comparer.Equals(candidate, item)) return i;
        }
        return -1;
    }

    private void RemoveExtraEntriesFromList(HashSet<T> set)
    {
        if (Count != set.Count) RemoveAll(item => !set.Contains(item));
    }
}
