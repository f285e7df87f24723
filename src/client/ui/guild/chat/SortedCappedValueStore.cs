namespace KalnClient;

/// <summary>A sorted collection of values with keys and a limited size. When it is full the oldest values are removed.</summary>
public interface ISortedCappedValueStore<TKey, TVal> where TVal : class
{
    IReadOnlyCollection<TKey> Keys { get; }

    /// <summary>The values in their order, without keys whose value is null.</summary>
    IReadOnlyList<TVal> Values { get; }

    /// <summary>The number of keys, including those without a value.</summary>
    int Count { get; }
    void Clear();
    bool Contains(TKey uniqueId);

    /// <returns>The place among all values that are not null; -1 for a key whose value is null, 0 for an unknown key.</returns>
    int GetNonNullSortIndex(TKey uniqueId);
    IReadOnlyList<TVal> GetAllNonNull();
    List<TKey> GetAllKeys();
    T? Get<T>(TKey uniqueId) where T : class, TVal;
    bool TryGetValue<T>(TKey uniqueId, out T? value) where T : class, TVal;
    void Remove(TKey uniqueId);

    /// <param name="value">The value; null to reserve a place for it.</param>
    /// <param name="isProtected">Whether the value is never removed to make room.</param>
    /// <returns>False when the value is too old for the full collection.</returns>
    bool Add(TKey uniqueId, long sortId, TVal? value, bool isProtected);
    void UpdateSortId(TKey uniqueId, long newSortId);
}

public enum SortOrder { Ascending = 0, Descending = 1 }

/// <param name="sortOrder">Descending begins with the smallest sort id, ascending with the largest.</param>
/// <param name="removeAction">Called with each value that is removed.</param>
public sealed class SortedCappedValueStore<TKey, TVal>(int maxValueAmount, SortOrder sortOrder, Action<TKey, TVal>? removeAction) : ISortedCappedValueStore<TKey, TVal>
    where TKey : notnull where TVal : class
{
    private sealed record Entry(TKey Key, TVal? Value, bool IsProtected);

    private readonly Dictionary<TKey, long> _uniqueIdToSortIdLookup = [];

    /// <summary>The entries by their sort ids, which are unique.</summary>
    private readonly SortedList<long, Entry> _sorted = new(sortOrder switch
    {
        SortOrder.Descending => Comparer<long>.Default, SortOrder.Ascending => Comparer<long>.Create((a, b) => b.CompareTo(a)), _ => throw new ArgumentOutOfRangeException(nameof(sortOrder)),
    });

    public IReadOnlyCollection<TKey> Keys => _uniqueIdToSortIdLookup.Keys;
    public IReadOnlyList<TVal> Values => GetAllNonNull();
    public int Count => _sorted.Count;
    public bool Contains(TKey uniqueId) => _uniqueIdToSortIdLookup.ContainsKey(uniqueId);
    public IReadOnlyList<TVal> GetAllNonNull() => [.. _sorted.Values.Select(entry => entry.Value).OfType<TVal>()];
    public List<TKey> GetAllKeys() => [.. _sorted.Values.Select(entry => entry.Key)];

    public void Clear()
    {
        var leaving = _sorted.Values.ToList();
        _sorted.Clear();
        _uniqueIdToSortIdLookup.Clear();
        foreach (var entry in leaving) Tell(entry);
    }

    public int GetNonNullSortIndex(TKey uniqueId)
    {
        if (!_uniqueIdToSortIdLookup.TryGetValue(uniqueId, out var sortId)) return 0;
        if (_sorted[sortId].Value == null) return -1;
        var (values, place, index) = (_sorted.Values, _sorted.IndexOfKey(sortId), 0);
        for (var i = 0; i < place; i++)
            if (values[i].Value != null) index++;
        return index;
    }

    public T? Get<T>(TKey uniqueId) where T : class, TVal => _uniqueIdToSortIdLookup.TryGetValue(uniqueId, out var sortId) ? _sorted[sortId].Value as T : null;
    public bool TryGetValue<T>(TKey uniqueId, out T? value) where T : class, TVal => (value = Get<T>(uniqueId)) != null;

    public void Remove(TKey uniqueId)
    {
        if (Take(uniqueId) is { } entry) Tell(entry);
    }

    public bool Add(TKey uniqueId, long sortId, TVal? value, bool isProtected)
    {
        // A known key keeps its place.
        if (_uniqueIdToSortIdLookup.TryGetValue(uniqueId, out var known))
        {
            _sorted[known] = new(uniqueId, value, isProtected);
            return true;
        }
        if (!MakeRoom(sortId, isProtected)) return false;
        // Values with the same time follow each other in the order in which they were added.
        while (_sorted.ContainsKey(sortId)) sortId++;
        _sorted.Add(sortId, new(uniqueId, value, isProtected));
        _uniqueIdToSortIdLookup.Add(uniqueId, sortId);
        return true;
    }

    public void UpdateSortId(TKey uniqueId, long newSortId)
    {
        if (Take(uniqueId) is { } entry) Add(uniqueId, newSortId, entry.Value, entry.IsProtected);
    }

    private bool MakeRoom(long sortId, bool isProtected)
    {
        while (_sorted.Count >= maxValueAmount)
        {
            var unprotected = _sorted.Where(it => !it.Value.IsProtected);
            if (!unprotected.Any()) return false;
            var oldest = unprotected.MinBy(it => it.Key);
            if (!isProtected && oldest.Key > sortId) return false;
            Remove(oldest.Value.Key);
        }
        return true;
    }

    private Entry? Take(TKey uniqueId)
    {
        if (!_uniqueIdToSortIdLookup.Remove(uniqueId, out var sortId)) return null;
        var entry = _sorted[sortId];
        _sorted.Remove(sortId);
        return entry;
    }

    private void Tell(Entry entry)
    {
        if (entry.Value != null) removeAction?.Invoke(entry.Key, entry.Value);
    }
}
