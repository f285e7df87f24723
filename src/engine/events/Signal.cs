namespace Engine;

/// <summary>Calls its listeners in the order in which they were added.</summary>
public sealed class Signal<T>
{
    private readonly Listeners<Action<T>> _listeners = new();

    public void Add(Action<T> f) => _listeners.Add(f);
    public void Remove(Action<T> f) => _listeners.Remove(f);
    public void RemoveAll() => _listeners.Remove(null);

    public void Send(T value)
    {
        int count = _listeners.Begin();
        try
        {
            for (int i = 0; i < count; i++)
                _listeners[i]?.Invoke(value);
        }
        finally
        {
            _listeners.End();
        }
    }
}

/// <inheritdoc cref="Signal{T}"/>
public sealed class Signal
{
    private readonly Listeners<Action> _listeners = new();

    public void Add(Action f) => _listeners.Add(f);
    public void Remove(Action f) => _listeners.Remove(f);
    public void RemoveAll() => _listeners.Remove(null);

    public void Send()
    {
        int count = _listeners.Begin();
        try
        {
            for (int i = 0; i < count; i++)
                _listeners[i]?.Invoke();
        }
        finally
        {
            _listeners.End();
        }
    }

    /// <summary>Calls all listeners, even when one of them fails.</summary>
    internal void SendToAll()
    {
        int count = _listeners.Begin();
        for (int i = 0; i < count; i++)
        {
            try
            {
                _listeners[i]?.Invoke();
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
        _listeners.End();
    }
}

/// <summary>A list of listeners that may change while they are called: a removed one is not called any more, a new one from the next time on.</summary>
internal sealed class Listeners<D> where D : Delegate
{
    private readonly List<D?> _list = [];
    private int _passes;
    private bool _holes;

    public D? this[int i] => _list[i];

    public void Add(D f) => _list.Add(f);

    /// <summary>Removes a listener, or all when <paramref name="f"/> is null.</summary>
    public void Remove(D? f)
    {
        for (int i = 0; i < _list.Count; i++)
            if (f is null || f.Equals(_list[i]))
            {
                _list[i] = null;
                _holes = true;
            }
        Tidy();
    }

    public int Begin()
    {
        _passes++;
        return _list.Count;
    }

    public void End()
    {
        _passes--;
        Tidy();
    }

    private void Tidy()
    {
        if (!_holes || _passes > 0)
            return;
        _list.RemoveAll(static l => l is null);
        _holes = false;
    }
}
