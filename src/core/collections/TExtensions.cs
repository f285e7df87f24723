using System.Diagnostics.CodeAnalysis;

namespace KalnCore;

public static class TExtensions
{
    public static T? GetFirstOrNull<T>(this IList<T>? list) where T : class => list is { Count: > 0 } ? list[0] : null;

    public static T? GetFirstOrNullReadOnly<T>(this IReadOnlyList<T>? list) where T : class => list is { Count: > 0 } ? list[0] : null;

    // These two methods are no extension methods: otherwise calls that should copy a sequence would use them instead.

    [return: NotNullIfNotNull(nameof(element))]
    public static T[]? ToArray<T>(T? element) => element is null ? null : [element];

    /// <returns>A list from the pool, for the caller to give back.</returns>
    [return: NotNullIfNotNull(nameof(element))]
    public static List<T>? ToList<T>(T? element)
    {
        if (element is null) return null;
        List<T> list = ListPool<T>.Get();
        list.Add(element);
        return list;
    }

    /// <summary>
    /// All combinations of <paramref name="length"/> elements, each in ascending order. The combinations follow the order of the sequence, and battles depend on that. The elements must be comparable.
    /// </summary>
    public static IEnumerable<IEnumerable<T>> GetKCombs<T>(this IEnumerable<T> list, int length)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(length, 1);
        return Combinations(list, length);
    }

    private static IEnumerable<T[]> Combinations<T>(IEnumerable<T> list, int length)
    {
        if (length == 1)
        {
            foreach (T element in list) yield return [element];
            yield break;
        }
        foreach (T[] start in Combinations(list, length - 1))
        {
            foreach (T element in list)
            {
                if (Comparer<T>.Default.Compare(element, start[^1]) > 0) yield return [.. start, element];
            }
        }
    }
}
