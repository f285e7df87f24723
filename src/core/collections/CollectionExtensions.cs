using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Text;

namespace KalnCore;

public static class CollectionExtensions
{
    /// <summary>Looks at the first element only.</summary>
    public static bool IsNullOrEmpty([NotNullWhen(false)] this IEnumerable? list)
    {
        if (list == null) return true;
        IEnumerator elements = list.GetEnumerator();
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

    public static bool AddIfNotExisting<T>(this ICollection<T> list, T value)
    {
        if (list.Contains(value)) return false;
        list.Add(value);
        return true;
    }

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
        foreach (T element in toRemove) set.Remove(element);
    }

    /// <summary>"[1, 2]", or "null" for a missing collection.</summary>
    public static string ToStringNullSafe<T>(this ICollection<T>? list) => list == null ? "null" : $"[{string.Join(", ", list)}]";
}

public static class DictionaryExtensions
{
    public static TValue Get<TKey, TValue>(this IDictionary<TKey, TValue>? dictionary, TKey? key, TValue defaultValue) =>
        key is not null && dictionary != null && dictionary.TryGetValue(key, out TValue? value) ? value : defaultValue;

    /// <summary>"{{a=1},{b=2}}".</summary>
    public static string ToStringIncludingContent<TKey, TValue>(this IDictionary<TKey, TValue>? dictionary)
    {
        if (dictionary == null) return "{}";
        var text = new StringBuilder("{");
        foreach (var (key, value) in dictionary)
        {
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

    public static void ReturnToPool<T>(this HashSet<T>? set) => HashSetPool<T>.Release(set);
}

public static class QMHashSetExtensions
{
    public static void ReturnToPool<T>(this QMHashSet<T>? set) => QMHashSetPool<T>.Release(set);

    public static void ReturnToPool<T>(this DisposableQMHashSet<T>? set) => QMHashSetPool<T>.Release(set);
}

public static class ArrayExtension
{
}

public static class ArrayExtensions
{
}
