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

public static class Vector3ArrayExtensions
{
    /// <summary>Whether two upright rectangles share an area. Of their corners, the first is the lower left and the third the upper right.</summary>
    public static bool OverlapsNoValidation(this Vector3[] self, Vector3[] other) =>
        self[2].X > other[0].X && self[0].X < other[2].X && self[2].Y > other[0].Y && self[0].Y < other[2].Y;
}
