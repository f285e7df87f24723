using System.Collections.Concurrent;

namespace KalnCore;

/// <summary>Idle objects for reuse by any thread. Each object must come back exactly once.</summary>
public class ObjectPool<T> : IDisposable
{
    const int FrontSize = 32;

    /// <summary>What a thread gave back last, within its reach alone: battles that run at the same time would otherwise wait for each other.</summary>
    [ThreadStatic] static Front? _front;

    readonly ConcurrentBag<T> _objects = [];
    Func<T>? _objectGenerator;

    public ObjectPool(Func<T> objectGenerator)
    {
        ArgumentNullException.ThrowIfNull(objectGenerator);
        _objectGenerator = objectGenerator;
    }

    public T GetObject()
    {
        if (_front is { Count: > 0 } front && front.Owner == this)
        {
            T taken = front.Items[--front.Count];
            front.Items[front.Count] = default!;
            return taken;
        }
        return _objects.TryTake(out T? item) ? item : _objectGenerator!();
    }

    public void PutObject(T item)
    {
        Front front = _front ??= new(this);
        if (front.Owner == this && front.Count < FrontSize) front.Items[front.Count++] = item;
        else _objects.Add(item);
    }

    public void Clear()
    {
        if (_front?.Owner == this) _front = null;
        _objects.Clear();
    }

    public void Dispose()
    {
        Clear();
        _objectGenerator = null;
        GC.SuppressFinalize(this);
    }

    /// <param name="owner">Where several pools hold the same type, the first that a thread uses has the front.</param>
    sealed class Front(ObjectPool<T> owner)
    {
        public readonly ObjectPool<T> Owner = owner;
        public readonly T[] Items = new T[FrontSize];
        public int Count;
    }
}
