using Engine;
using KalnCore;

namespace KalnClient;

public static class IEnumerableExtensions
{
    /// <summary>For what is only seen. The default for an empty sequence, without drawing.</summary>
    public static T? RandomElementWithEngineRandom<T>(this IEnumerable<T> sequence)
    {
        List<T> list = ListPool<T>.Get(sequence);
        T? element = list.Count == 0 ? default : list[Rng.Range(0, list.Count)];
        list.ReturnToPool();
        return element;
    }
}
