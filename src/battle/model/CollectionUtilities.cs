using KalnCore;

namespace KalnBattle;

public static class DictionaryExtensions
{
    public static void Add<TKey, TValue>(this IDictionary<TKey, TValue> dict, KeyValuePair<TKey, TValue> pair) => dict.Add(pair.Key, pair.Value);

    /// <summary>Adds all entries of the other dictionary. Fails when a key exists already.</summary>
    public static void AddRange<TKey, TValue>(this IDictionary<TKey, TValue>? dict, IEnumerable<KeyValuePair<TKey, TValue>>? other)
    {
        if (dict == null || other == null) return;
        foreach (var (key, value) in other) dict.Add(key, value);
    }

    public static void AddDefaultValueIfNotExisting<TKey, TValue>(this IDictionary<TKey, TValue> dict, TKey key) where TValue : new()
    {
        if (!dict.ContainsKey(key)) dict.Add(key, new());
    }

    public static TValue GetOrCreateAndAdd<TKey, TValue>(this IDictionary<TKey, TValue> dict, TKey key) where TValue : new()
    {
        if (!dict.TryGetValue(key, out TValue? value)) dict.Add(key, value = new());
        return value;
    }

    /// <summary>Sets the value of a key. An existing key keeps its place in the order.</summary>
    public static void SetOrAdd<TKey, TValue>(this IDictionary<TKey, TValue> dict, TKey key, TValue value) => dict[key] = value;

    public static void SetOrAddRange<TKey, TValue>(this IDictionary<TKey, TValue>? dict, IEnumerable<KeyValuePair<TKey, TValue>>? other)
    {
        if (dict == null || other == null) return;
        foreach (var (key, value) in other) dict[key] = value;
    }

    /// <summary>Adds the numbers of both under each key.</summary>
    public static void Merge<TKey>(this IDictionary<TKey, int> dict, IEnumerable<KeyValuePair<TKey, int>> other)
    {
        foreach (var (key, value) in other) dict[key] = dict.TryGetValue(key, out int old) ? old + value : value;
    }

    /// <summary>The value of the key, or a new default, which is not stored.</summary>
    public static TValue TryGetValueWithDefault<TKey, TValue>(this IDictionary<TKey, TValue> dict, TKey key, Func<TValue> createDefault) =>
        dict.TryGetValue(key, out TValue? value) ? value : createDefault();

    public static OrderedDictionary<TKey, TValue> CopyToDictionaryFromPool<TKey, TValue>(this IEnumerable<KeyValuePair<TKey, TValue>> dict)
        where TKey : notnull
    {
        var copy = DictionaryPool<TKey, TValue>.Get();
        foreach (var (key, value) in dict) copy.Add(key, value);
        return copy;
    }

    public static void ReturnToPool<TKey, TValue>(this OrderedDictionary<TKey, TValue> dict) where TKey : notnull =>
        DictionaryPool<TKey, TValue>.Release(dict);

    public static string ToDebugString<TKey, TValue>(this IEnumerable<KeyValuePair<TKey, TValue>>? dict) => dict.ToStringIncludingContent();
}

public static class ListExtensions
{
    /// <summary>Shuffles in place with one draw less than there are elements.</summary>
    public static void Shuffle<T>(this IList<T> list, IPseudoRNG rng)
    {
        for (int n = list.Count; n > 1; n--)
        {
            int k = rng.Next(n);
            (list[k], list[n - 1]) = (list[n - 1], list[k]);
        }
    }
}

public static class EnumerableExtensions
{
    public static List<T> CopyToListFromPool<T>(this IEnumerable<T> sequence) => ListPool<T>.Get(sequence);

    /// <summary>Walks a snapshot taken at the first step, so that the source may change meanwhile.</summary>
    public static IEnumerable<T> IterateOverCopy<T>(this IEnumerable<T> sequence)
    {
        // The pooled copy is given back only at the end: a caller that stops early may still use the list's elements.
        var copy = sequence.CopyToListFromPool();
        for (var i = 0; i < copy.Count; i++) yield return copy[i];
        ListPool<T>.Release(copy);
    }

    public static TResult Reduce<T, TResult>(this IEnumerable<T> sequence, TResult initialValue, Func<TResult, T, TResult> reduceFunc) =>
        sequence.Aggregate(initialValue, reduceFunc);

    /// <summary>[a, b, c], or "null" for a missing sequence.</summary>
    public static string ToStringIncludingContent<T>(this IEnumerable<T>? sequence) => sequence == null ? "null" : $"[{string.Join(", ", sequence)}]";
}

public static class IEnumeratorExtensions
{
    /// <summary>Counts the elements that remain and so uses up the iterator.</summary>
    public static int Count<T>(this IEnumerator<T> iterator)
    {
        int count = 0;
        while (iterator.MoveNext()) count++;
        return count;
    }

    public static IEnumerable<T> EnumerableWith<T>(this IEnumerable<T> sequence, params IEnumerable<T>[] sequences)
    {
        foreach (T item in sequence) yield return item;
        foreach (var next in sequences)
            foreach (T item in next) yield return item;
    }

    public static T? TryGetFirst<T>(this IEnumerable<T> sequence) where T : class
    {
        foreach (T item in sequence) return item;
        return null;
    }

    public static T? TryGetFirstVal<T>(this IEnumerable<T> sequence) where T : struct
    {
        foreach (T item in sequence) return item;
        return null;
    }
}

public static class SetExtensions
{
    public static bool IsNullOrEmpty<T>(this ISet<T>? set) => set == null || set.Count == 0;
    public static List<T> ToList<T>(this ISet<T> set) => [.. set];
}
