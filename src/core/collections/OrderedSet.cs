namespace KalnCore;

/// <summary>A set that is walked and indexed in the order of its list.</summary>
public interface IOrderedSet<T> : IList<T>
{
    /// <returns>False, with nothing changed, for null and for an item already present.</returns>
    new bool Add(T item);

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
    readonly HashSet<T> _set;

    public OrderedSet() => _set = [];

    public OrderedSet(int capacity) : base(capacity) => _set = new(capacity);

    public OrderedSet(IEnumerable<T> range) : this() => AddRange(range);

    public OrderedSet(T? range) : this() => Add(range!);

    public bool IsReadOnly => false;

    /// <summary>Writing inserts before the item at the index, never replaces it; a value already present changes nothing.</summary>
    public new T this[int index]
    {
        get => base[index];
        set => Insert(index, value);
    }

    public new bool Add(T item)
    {
        if (item is null || !_set.Add(item)) return false;
        base.Add(item);
        return true;
    }

    void ICollection<T>.Add(T item) => Add(item);

    public new void AddRange(IEnumerable<T> collection)
    {
        ArgumentNullException.ThrowIfNull(collection);
        foreach (T item in collection) Add(item);
    }

    public void UnionWith(IEnumerable<T> other) => AddRange(other);

    public int RemoveWhere(Predicate<T> predicate)
    {
        int removed = _set.RemoveWhere(predicate);
        if (removed > 0) RemoveExtraEntriesFromList();
        return removed;
    }

    public void ExceptWith(IEnumerable<T> other)
    {
        _set.ExceptWith(other);
        RemoveExtraEntriesFromList();
    }

    public void IntersectWith(IEnumerable<T> other)
    {
        _set.IntersectWith(other);
        RemoveExtraEntriesFromList();
    }

    public new void Clear()
    {
        _set.Clear();
        base.Clear();
    }

    public new bool Contains(T item) => _set.Contains(item);

    public new bool Remove(T item) => _set.Remove(item) && base.Remove(item);

    public new void Insert(int index, T item)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThan((uint)index, (uint)Count, nameof(index));
        if (_set.Add(item)) base.Insert(index, item);
    }

    public new void RemoveAt(int index)
    {
        if (_set.Remove(base[index])) base.RemoveAt(index);
    }

    void RemoveExtraEntriesFromList()
    {
        if (Count != _set.Count) RemoveAll(item => !_set.Contains(item));
    }
}
