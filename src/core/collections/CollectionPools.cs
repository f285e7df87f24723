namespace KalnCore;

/// <summary>
/// Lists for short use. Whoever gets one gives it back exactly once, by <see cref="Release"/>, by the extension
/// ReturnToPool, or by disposing a disposable one, and does not touch it afterwards.
/// </summary>
public static class ListPool<T>
{
    private static readonly ObjectPool<DisposableList<T>> _disposablePool = new(CreateDisposable);
    private static readonly ObjectPool<List<T>> _pool = new(Create);

    public static List<T> Get() => _pool.GetObject();

    public static List<T> Get(T[] values) => Get((IEnumerable<T>)values);

    public static List<T> Get(IEnumerable<T> values)
    {
        ArgumentNullException.ThrowIfNull(values);
        List<T> list = Get();
        list.AddRange(values);
        return list;
    }

    public static DisposableList<T> GetDisposable() => _disposablePool.GetObject();

    public static DisposableList<T> GetDisposable(T[] values) => GetDisposable((IEnumerable<T>)values);

    public static DisposableList<T> GetDisposable(IEnumerable<T> values)
    {
        ArgumentNullException.ThrowIfNull(values);
        DisposableList<T> list = GetDisposable();
        list.AddRange(values);
        return list;
    }

    public static void Release(List<T>? toRelease)
    {
        if (toRelease == null) return;
        if (toRelease is DisposableList<T> disposable)
        {
            PutBack(disposable);
            return;
        }
        toRelease.Clear();
        _pool.PutObject(toRelease);
    }

    internal static void PutBack(DisposableList<T> toRelease)
    {
        toRelease.Clear();
        _disposablePool.PutObject(toRelease);
    }

    private static DisposableList<T> CreateDisposable() => [];
    private static List<T> Create() => [];
}

/// <summary>A list that goes back to its pool when disposed.</summary>
public sealed class DisposableList<T> : List<T>, IDisposable
{
    public DisposableList() { }

    public DisposableList(IEnumerable<T> values) : base(values) { }

    public void Dispose() => ListPool<T>.PutBack(this);
}

/// <summary>Hash sets for short use; the rules are those of <see cref="ListPool{T}"/>.</summary>
public static class HashSetPool<T>
{
    private static readonly ObjectPool<HashSet<T>> _pool = new(Create);

    public static HashSet<T> Get() => _pool.GetObject();

    public static HashSet<T> Get(T? value)
    {
        HashSet<T> set = Get();
        if (value is not null) set.Add(value);
        return set;
    }

    public static HashSet<T> Get(IEnumerable<T>? values)
    {
        HashSet<T> set = Get();
        if (values != null) set.UnionWith(values);
        return set;
    }

    public static void Release(HashSet<T>? toRelease)
    {
        if (toRelease == null) return;
        toRelease.Clear();
        _pool.PutObject(toRelease);
    }

    private static HashSet<T> Create() => [];
}

/// <summary>
/// Dictionaries for short use; the rules are those of <see cref="ListPool{T}"/>. They are walked in the order of
/// insertion, also after removals, because battles must run the same everywhere.
/// </summary>
public static class DictionaryPool<TKey, TValue> where TKey : notnull
{
    private static readonly ObjectPool<OrderedDictionary<TKey, TValue>> _pool = new(Create);

    public static OrderedDictionary<TKey, TValue> Get() => _pool.GetObject();

    public static void Release(OrderedDictionary<TKey, TValue> toRelease)
    {
        toRelease.Clear();
        _pool.PutObject(toRelease);
    }

    private static OrderedDictionary<TKey, TValue> Create() => [];
}

/// <summary>Sets for short use where order does not matter; the rules are those of <see cref="ListPool{T}"/>.</summary>
public static class QMHashSetPool<T>
{
    private static readonly ObjectPool<QMHashSet<T>> _pool = new(Create);
    private static readonly ObjectPool<DisposableQMHashSet<T>> _disposablePool = new(CreateDisposable);

    public static QMHashSet<T> Get() => _pool.GetObject();

    public static DisposableQMHashSet<T> GetDisposable() => _disposablePool.GetObject();

    public static void Release(QMHashSet<T>? toRelease)
    {
        if (toRelease == null) return;
        toRelease.Clear();
        if (toRelease is DisposableQMHashSet<T> disposable) _disposablePool.PutObject(disposable);
        else _pool.PutObject(toRelease);
    }

    private static QMHashSet<T> Create() => [];
    private static DisposableQMHashSet<T> CreateDisposable() => [];
}

/// <summary>A set that goes back to its pool when disposed.</summary>
public class DisposableQMHashSet<T> : QMHashSet<T>, IDisposable
{
    public void Dispose()
    {
        QMHashSetPool<T>.Release(this);
        GC.SuppressFinalize(this);
    }
}
