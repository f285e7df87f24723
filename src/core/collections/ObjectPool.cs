using System.Collections.Concurrent;
using System.Runtime.CompilerServices;

namespace KalnCore;

/// <summary>Idle objects for reuse by any thread. Each object must come back exactly once.</summary>
public class ObjectPool<T> : IDisposable
{
    private const int FrontSize = 32;

    private readonly int _place = PoolFronts.GetNextPlace();
    private readonly ConcurrentBag<T> _objects = [];
    private Func<T>? _objectGenerator;

    public ObjectPool(Func<T> objectGenerator)
    {
        ArgumentNullException.ThrowIfNull(objectGenerator);
        _objectGenerator = objectGenerator;
    }

    public T GetObject()
    {
        Front front = GetFront();
        if (front.Count > 0)
        {
            T taken = front.Items[--front.Count];
            front.Items[front.Count] = default!;
            return taken;
        }
        return _objects.TryTake(out T? item) ? item : _objectGenerator!();
    }

    public void PutObject(T item)
    {
        Front front = GetFront();
        if (front.Count < FrontSize) front.Items[front.Count++] = item;
        else _objects.Add(item);
    }

    public void Clear()
    {
        Front front = GetFront();
        Array.Clear(front.Items);
        front.Count = 0;
        _objects.Clear();
    }

    public void Dispose()
    {
        Clear();
        PoolFronts.Drop(_place);
        _objectGenerator = null;
        GC.SuppressFinalize(this);
    }

    /// <summary>The objects that this thread has returned last. Other threads do not use them, because battles that run at the same time would wait for each other.</summary>
    private Front GetFront()
    {
        object?[] fronts = PoolFronts.OfThread ?? [];
        // Only this pool uses its place in the array, so the type is certain. A checked cast would take as long as everything else here.
        return _place < fronts.Length && fronts[_place] is { } front ? Unsafe.As<Front>(front) : AddFront();
    }

    private Front AddFront()
    {
        var front = new Front();
        PoolFronts.Set(_place, front);
        return front;
    }

    private sealed class Front
    {
        public readonly T[] Items = new T[FrontSize];
        public int Count;
    }
}

/// <summary>The fronts of all pools for the current thread. They are not stored in the generic class, because its thread-static fields would be slow to access.</summary>
internal static class PoolFronts
{
    /// <summary>The fronts of the current thread, by the place of their pool.</summary>
    [ThreadStatic] public static object?[]? OfThread;

    private static int _places;

    public static int GetNextPlace() => Interlocked.Increment(ref _places) - 1;

    public static void Set(int place, object front)
    {
        if (OfThread == null || OfThread.Length <= place) Array.Resize(ref OfThread, place + 16);
        OfThread[place] = front;
    }

    /// <summary>Drops the front of a disposed pool, because some pools are made for one battle only.</summary>
    public static void Drop(int place)
    {
        if (place < OfThread?.Length) OfThread[place] = null;
    }
}
