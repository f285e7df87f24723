using System.Diagnostics.CodeAnalysis;

namespace KalnCore;

public static class TExtensions
{
    // No extensions: these two would take precedence over those that copy a sequence.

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
}
