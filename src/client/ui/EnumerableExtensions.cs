using Engine;
using KalnCore;

namespace KalnClient;

public static class IEnumerableExtensions
{
    /// <summary>A random element, or the default for an empty sequence. Only for effects that are seen, not for the rules of a battle.</summary>
    public static T? RandomElementWithEngineRandom<T>(this IEnumerable<T> sequence)
    {
        List<T> list = ListPool<T>.Get(sequence);
        T? element = list.Count == 0 ? default : list[Rng.Range(0, list.Count)];
        list.ReturnToPool();
        return element;
    }
}
