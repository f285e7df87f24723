// These methods have a namespace of their own, because a list is a read-only list too, and calls of Last would be ambiguous.
namespace KalnCore.ReadonlyList;

public static class IReadonlyListExtensions
{
    public static T Last<T>(this IReadOnlyList<T> list) => list[list.Count - 1];
}
