/*
 * Adds small helpers to collections, dictionaries, hash sets and arrays: membership tests, bounds
 * checks, copies and text for display. They keep no state of their own; the only state they share
 * with other code is the set pools. A set obtained through CopyToHashSetFromPool or CopyFromPool
 * belongs to the caller until ReturnToPool hands it back. Where the receiver is marked nullable,
 * null gets a defined result; elsewhere the caller must pass a real collection.
 */
using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Text;

namespace KalnCore;

public static class CollectionExtensions
{
    /// <summary>Whether the list is null or has no elements. At most the first element is read.</summary>
    public static bool IsNullOrEmpty([NotNullWhen(false)] this IEnumerable? list)
    {
        if (list == null) return true;
        IEnumerator elements = list.GetEnumerator();
        // The non-generic IEnumerator does not include IDisposable, so the finally block tests for
        // it; without that, an iterator stopped after one element would not run its own cleanup.
        try
        {
            return !elements.MoveNext();
        }
        finally
        {
            (elements as IDisposable)?.Dispose();
        }
    }

    public static bool IsNullOrEmpty<T>([NotNullWhen(false)] this ICollection<T>? list) => list is null or { Count: 0 };

    public static bool MatchesAny<T>(this ICollection<T> list, Func<T, bool> match)
    {
        foreach (T element in list)
        {
            if (match(element)) return true;
        }
        return false;
    }

    public static bool ContainsAnyOf<T>(this ICollection<T> list, IEnumerable<T> other)
    {
        foreach (T element in other)
        {
            if (list.Contains(element)) return true;
        }
        return false;
    }

    /// <summary>
    /// Repeats in the other sequence do not count: [1, 2] contains all of [1, 1]. An empty sequence
    /// gives true here, but false in ContainsAnyOf.
    /// </summary>
    public static bool ContainsAll<T>(this ICollection<T> list, IEnumerable<T> other)
    {
        foreach (T element in other)
        {
            if (!list.Contains(element)) return false;
        }
        return true;
    }

    public static bool AddIfNotExisting<T>(this ICollection<T> list, T value)
    {
        if (list.Contains(value)) return false;
        list.Add(value);
        return true;
    }

    public static bool ContainsIndex<T>([NotNullWhen(true)] this ICollection<T>? list, int index) => list.IsIndexInRange(index);

    public static bool IsIndexInRange<T>([NotNullWhen(true)] this ICollection<T>? list, int index) => list != null && index >= 0 && index < list.Count;

    /// <returns>An empty array for a missing collection.</returns>
    public static T[] ToArray<T>(this ICollection<T>? list)
    {
        if (list == null) return [];
        T[] array = new T[list.Count];
        list.CopyTo(array, 0);
        return array;
    }

    /// <summary>Each element of <paramref name="toRemove"/> removes one equal element at most.</summary>
    public static void RemoveRange<T>(this ICollection<T> set, IEnumerable<T>? toRemove)
    {
        if (toRemove == null) return;
        // Passing the same List as both arguments throws, because it would change while being
        // walked.
        foreach (T element in toRemove) set.Remove(element);
    }

    /// <summary>"[1, 2]", or "null" for a missing collection.</summary>
    public static string ToStringNullSafe<T>(this ICollection<T>? list) => list == null ? "null" : $"[{string.Join(", ", list)}]";
}

public static class DictionaryExtensions
{
    /// <summary>
    /// The default replaces a missing key, not a stored null, which is returned as it is. The null
    /// check comes first because a Dictionary throws on a null key.
    /// </summary>
    public static TValue Get<TKey, TValue>(this IDictionary<TKey, TValue>? dictionary, TKey? key, TValue defaultValue) =>
        key is not null && dictionary != null && dictionary.TryGetValue(key, out TValue? value) ? value : defaultValue;

    /// <summary>"{{a=1},{b=2}}".</summary>
    public static string ToStringIncludingContent<TKey, TValue>(this IDictionary<TKey, TValue>? dictionary)
    {
        if (dictionary == null) return "{}";
        var text = new StringBuilder("{");
        foreach (var (key, value) in dictionary)
        {
            // A length of 1 means that only the outer brace is there, so the first entry gets no
            // comma.
            text.Append(text.Length == 1 ? "{" : ",{").Append(key).Append('=').Append(value).Append('}');
        }
        return text.Append('}').ToString();
    }
}

public static class HashSetExtensions
{
    public static HashSet<T> AddRange<T>(this HashSet<T> set, IEnumerable<T> toAdd)
    {
        set.UnionWith(toAdd);
        return set;
    }

    /// <summary>
    /// The copy compares with the default comparer, so a set that ignores case loses that
    /// behaviour. Null gives an empty set.
    /// </summary>
    public static HashSet<T> CopyToHashSetFromPool<T>(this HashSet<T>? set) => HashSetPool<T>.Get((IEnumerable<T>?)set);

    public static void ReturnToPool<T>(this HashSet<T>? set) => HashSetPool<T>.Release(set);
}

public static class QMHashSetExtensions
{
    public static QMHashSet<T> CopyFromPool<T>(this QMHashSet<T> set)
    {
        QMHashSet<T> copy = QMHashSetPool<T>.Get();
        copy.AddRange(set);
        return copy;
    }

    public static void ReturnToPool<T>(this QMHashSet<T>? set) => QMHashSetPool<T>.Release(set);

    /// <summary>
    /// Dispose already leads to the same Release, so a set in a using statement must not also come
    /// here.
    /// </summary>
    public static void ReturnToPool<T>(this DisposableQMHashSet<T>? set) => QMHashSetPool<T>.Release(set);
}

public static class ArrayExtension
{
    /// <summary>The element at the index, or the last element for an index past the end.</summary>
    public static int GetCapped(this int[] array, int index) => array[Math.Min(index, array.Length - 1)];

    /// <summary>
    /// As uint, -1 becomes 4294967295, so one comparison rejects negative indexes too.
    /// </summary>
    public static bool ContainsIndex<T>([NotNullWhen(true)] this T[]? array, int index) => array != null && (uint)index < (uint)array.Length;
}

public static class ArrayExtensions
{
    public static T[] CopyWithFirstElements<T>(this T[] array, int amountOfElements)
    {
        // Asking for 5 of 3 elements gives 3; a negative amount throws here.
        T[] copy = new T[Math.Min(amountOfElements, array.Length)];
        Array.Copy(array, copy, copy.Length);
        return copy;
    }
}
