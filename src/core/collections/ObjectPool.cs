using System.Collections.Concurrent;

namespace KalnCore;

/// <summary>Idle objects for reuse by any thread. Each object must come back exactly once.</summary>
public class ObjectPool<T> : IDisposable
{
    readonly ConcurrentBag<T> _objects = [];
    Func<T>? _objectGenerator;

    public ObjectPool(Func<T> objectGenerator)
    {
        ArgumentNullException.ThrowIfNull(objectGenerator);
        _objectGenerator = objectGenerator;
    }

    public T GetObject() => _objects.TryTake(out T? item) ? item : _objectGenerator!();

    public void PutObject(T item) => _objects.Add(item);

    public void Clear() => _objects.Clear();

    public void Dispose()
    {
        Clear();
        _objectGenerator = null;
        GC.SuppressFinalize(this);
    }
}
