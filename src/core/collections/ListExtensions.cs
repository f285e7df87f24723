using System.Diagnostics.CodeAnalysis;

namespace KalnCore;

/// <summary>
/// Operations on lists. Battle rules rely on the order in which they visit the elements: those that remove or filter
/// walk from the last to the first, all others from the first.
/// </summary>
public static class ListExtensions
{
    private static readonly Random _shuffleRandom = new();

    // Element access

    /// <summary>The element at the index, or the default for an index past the end. A negative index is an error.</summary>
    public static T GetOrDefault<T>(this IList<T> list, int index, T defaultVal) => index < list.Count ? list[index] : defaultVal;

    public static T? GetOrNull<T>(this List<T>? list, int index) where T : class =>
        list != null && (uint)index < (uint)list.Count ? list[index] : null;

    public static TValue? GetOrNull<TKey, TValue>(this IDictionary<TKey, TValue>? dictionary, TKey? key) where TValue : class =>
        key is not null && dictionary != null && dictionary.TryGetValue(key, out var value) ? value : null;

    public static T Get<T>(this List<T>? list, int index, T defaultElement) =>
        list != null && (uint)index < (uint)list.Count ? list[index] : defaultElement;

    public static T? FirstOrDefault<T>(this IList<T>? list) => list is { Count: > 0 } ? list[0] : default;

    /// <returns>The first element that matches, or none.</returns>
    public static T? First<T>(this IList<T> list, Func<T, bool> predicate) where T : struct
    {
        foreach (T element in list)
        {
            if (predicate(element)) return element;
        }
        return null;
    }

    public static T Last<T>(this IList<T> list) => list[list.Count - 1];

    /// <summary>The element at the index, or the nearest element for an index outside the list.</summary>
    public static T ClampedElementAt<T>(this IList<T> list, int index) => list[Math.Max(0, Math.Min(index, list.Count - 1))];

    /// <summary>The element at the index, which wraps around: -1 is the last element.</summary>
    public static T WrappedElementAt<T>(this IList<T> list, int index)
    {
        int count = list.Count;
        ArgumentOutOfRangeException.ThrowIfZero(count, nameof(list));
        return list[(index % count + count) % count];
    }

    /// <summary>Keeps the first <paramref name="truncateIndex"/> elements.</summary>
    public static void Truncate<T>(this List<T> list, int truncateIndex)
    {
        if (truncateIndex < list.Count) list.RemoveRange(truncateIndex, list.Count - truncateIndex);
    }

    public static List<T> EmptyListIfNull<T>(this List<T>? list) => list ?? [];

    public static void ReturnToPool<T>(this List<T>? list) => ListPool<T>.Release(list);

    /// <summary>Shuffles the list. Only views may use this, because battles must draw from their own generator.</summary>
    public static void Shuffle<T>(this IList<T> list)
    {
        for (int n = list.Count; n >= 2; n--)
        {
            int k = _shuffleRandom.Next(n);
            (list[n - 1], list[k]) = (list[k], list[n - 1]);
        }
    }

    // Searching and counting

    /// <summary>A null element matches nothing, not even null.</summary>
    public static bool Contains<T>(this IList<T> list, T value)
    {
        for (int i = 0; i < list.Count; i++)
        {
            if (list[i] is { } element && EqualityComparer<T>.Default.Equals(element, value)) return true;
        }
        return false;
    }

    public static bool Contains<T>(this IList<T> list, Func<T, bool> comparer)
    {
        for (int i = 0; i < list.Count; i++)
        {
            if (comparer(list[i])) return true;
        }
        return false;
    }

    public static bool ContainsAll<T>(this List<T> list1, List<T>? list2)
    {
        if (list2 == null) return true;
        foreach (T element in list2)
        {
            if (!list1.Contains(element)) return false;
        }
        return true;
    }

    public static bool ContainsNone<T>(this List<T> list1, List<T>? list2)
    {
        if (list2 == null) return true;
        foreach (T element in list2)
        {
            if (list1.Contains(element)) return false;
        }
        return true;
    }

    public static int Count<T>(this IList<T> list, Func<T, bool> predicate)
    {
        int count = 0;
        for (int i = 0; i < list.Count; i++)
        {
            if (predicate(list[i])) count++;
        }
        return count;
    }

    // Adding

    public static void AddIfNotExisting<T>(this IList<T> list, IEnumerable<T> values)
    {
        foreach (T value in values) list.AddIfNotExisting(value);
    }

    public static void AddRange<T>(this IList<T>? list, IEnumerable<T>? items, bool clearListFirst = false)
    {
        if (list == null) return;
        if (clearListFirst) list.Clear();
        if (items == null) return;
        // An ordered set is a list too, but takes its items one by one.
        if (list is List<T> standard and not IOrderedSet<T>)
        {
            standard.AddRange(items);
            return;
        }
        foreach (T item in items) list.Add(item);
    }

    // Removing

    /// <summary>Removes every element that matches.</summary>
    public static bool Remove<T>(this IList<T> list, Func<T, bool> predicate)
    {
        bool removed = false;
        for (int i = list.Count - 1; i >= 0; i--)
        {
            if (!predicate(list[i])) continue;
            list.RemoveAt(i);
            removed = true;
        }
        return removed;
    }

    /// <summary>Removes the last element that matches.</summary>
    /// <param name="index">The index of the removed element; -1 when none matches.</param>
    public static bool RemoveOne<T>([NotNullWhen(true)] this IList<T>? list, Func<T, bool> predicate, out int index)
    {
        index = -1;
        if (list == null) return false;
        for (int i = list.Count - 1; i >= 0; i--)
        {
            if (!predicate(list[i])) continue;
            list.RemoveAt(i);
            index = i;
            return true;
        }
        return false;
    }

    /// <inheritdoc cref="RemoveOne{T}(IList{T}, Func{T, bool}, out int)"/>
    public static bool RemoveOne<T>([NotNullWhen(true)] this IList<T>? list, Func<T, bool> predicate) => list.RemoveOne(predicate, out _);

    /// <summary>Removes and returns the first element that matches, if any.</summary>
    public static T? RemoveAndReturn<T>(this IList<T> list, Func<T, bool> predicate) where T : class
    {
        for (int i = 0; i < list.Count; i++)
        {
            T element = list[i];
            if (!predicate(element)) continue;
            list.Remove(element);
            return element;
        }
        return null;
    }

    public static T RemoveAndReturnAt<T>(this IList<T> list, int index)
    {
        T element = list[index];
        list.RemoveAt(index);
        return element;
    }

    /// <summary>Each element of <paramref name="range"/> removes one equal element at most.</summary>
    public static void RemoveRange<T>(this IList<T> list, IList<T> range)
    {
        for (int i = 0; i < range.Count; i++) list.Remove(range[i]);
    }

    // Filtering and mapping

    public static IList<T> FilterInPlace<T>(this IList<T> list, Func<T, bool> pred)
    {
        for (int i = list.Count - 1; i >= 0; i--)
        {
            if (!pred(list[i])) list.RemoveAt(i);
        }
        return list;
    }

    public static List<T> FilterInPlace<T>(this List<T> list, Func<T, bool> pred)
    {
        FilterInPlace((IList<T>)list, pred);
        return list;
    }

    public static List<T> FilterNewList<T>(this IList<T> list, Func<T, bool> pred) => new List<T>(list).FilterInPlace(pred);

    public static (List<T> Matching, List<T> Others) FilterAndSeparate<T>(this IList<T> list, Func<T, bool> predicate)
    {
        List<T> matching = [], others = [];
        foreach (T element in list) (predicate(element) ? matching : others).Add(element);
        return (matching, others);
    }

    public static List<TOut> FilterMap<TIn, TOut>(this IReadOnlyCollection<TIn> list, Func<TIn, TOut?> mapper) where TOut : class
    {
        List<TOut> results = [];
        foreach (TIn element in list)
        {
            if (mapper(element) is { } result) results.Add(result);
        }
        return results;
    }

    public static List<TOut> FilterMap<TIn, TOut>(this IReadOnlyCollection<TIn> list, Func<TIn, TOut?> mapper) where TOut : struct
    {
        List<TOut> results = [];
        foreach (TIn element in list)
        {
            if (mapper(element) is { } result) results.Add(result);
        }
        return results;
    }

    /// <returns>A list from the pool, for the caller to give back.</returns>
    [return: NotNullIfNotNull(nameof(list))]
    public static List<U>? Map<T, U>(this IEnumerable<T>? list, Func<T, U> mapper)
    {
        if (list == null) return null;
        List<U> results = ListPool<U>.Get();
        // Lists are handled apart, because enumerating a list through an interface allocates memory.
        if (list is List<T> standard)
        {
            foreach (T element in standard) results.Add(mapper(element));
        }
        else
        {
            foreach (T element in list) results.Add(mapper(element));
        }
        return results;
    }

    /// <inheritdoc cref="Map"/>
    [return: NotNullIfNotNull(nameof(list))]
    public static List<U>? FlatMap<T, U>(this IList<T>? list, Func<T, List<U>> mapper)
    {
        if (list == null) return null;
        List<List<U>> parts = list.Map(mapper);
        List<U> results = ListPool<U>.Get();
        foreach (List<U> part in parts) results.AddRange(part);
        parts.ReturnToPool();
        return results;
    }

    /// <param name="list">The entries.</param>
    /// <param name="ignoreDuplicatedKeys">The first entry of a key wins; otherwise a second one is an error.</param>
    public static Dictionary<TKey, TValue> ToDictionary<T, TKey, TValue>(
        this IList<T> list, Func<T, TKey> keySelector, Func<T, TValue> valueSelector, bool ignoreDuplicatedKeys) where TKey : notnull
    {
        Dictionary<TKey, TValue> dictionary = [];
        foreach (T entry in list)
        {
            TKey key = keySelector(entry);
            if (!ignoreDuplicatedKeys || !dictionary.ContainsKey(key)) dictionary.Add(key, valueSelector(entry));
        }
        return dictionary;
    }

    // Comparing and hashing

    /// <summary>Whether both hold the same elements equally often, in any order. A missing list equals an empty one.</summary>
    public static bool IsEquivalentTo<T>(this IList<T>? a, IList<T>? b)
    {
        int count = a?.Count ?? 0;
        if (count != (b?.Count ?? 0)) return false;
        if (count == 0) return true;
        List<T> rest = ListPool<T>.Get(a!);
        for (int i = 0; i < count && rest.Count == count - i; i++) rest.Remove(b![i]);
        bool equivalent = rest.Count == 0;
        rest.ReturnToPool();
        return equivalent;
    }

    /// <summary>A hash code that depends on the order of the elements. Null elements do not count.</summary>
    public static int GetContentHashCode<T>(this IList<T>? list)
    {
        int hash = 19;
        for (int i = 0; i < (list?.Count ?? 0); i++)
        {
            if (list![i] is { } element) hash = unchecked(hash * 31 + element.GetHashCode());
        }
        return hash;
    }

    // Sequences that read their sources only while they are walked

    /// <summary>The elements of the first sequence, then those of the second.</summary>
    public static IEnumerable<T> GetCombinedEnumerable<T>(this IEnumerable<T> list, IEnumerable<T> list2)
    {
        foreach (T element in list) yield return element;
        foreach (T element in list2) yield return element;
    }

    public static IEnumerable<U> MapEnumerable<T, U>(this IEnumerable<T>? source, Func<T, U> mapper)
    {
        if (source == null) yield break;
        foreach (T element in source) yield return mapper(element);
    }

    /// <summary>The elements two levels down, depth first.</summary>
    public static IEnumerator<TNested2> GetNestedEnumerator<T, TNested1, TNested2>(
        this IEnumerable<T> list, Func<T, IEnumerable<TNested1>> getNested1, Func<TNested1, IEnumerable<TNested2>> getNested2)
    {
        foreach (T element in list)
        {
            foreach (TNested1 nested in getNested1(element))
            {
                foreach (TNested2 result in getNested2(nested)) yield return result;
            }
        }
    }
}
