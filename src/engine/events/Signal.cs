namespace Engine;

/// <summary>Calls its listeners in the order in which they were added. <see cref="RemoveAll"/> keeps the listeners that a view has added by <see cref="Bind"/>.</summary>
public sealed class Signal<T> : IBound
{
    private readonly Listeners<Action<T>> _listeners = new();

    public void Add(Action<T> f) => _listeners.Add(f, false);
    public void Remove(Action<T> f) => _listeners.Remove(f);
    public void RemoveAll() => _listeners.Remove(null);
    public void Bind(Action<T> f) => _listeners.Add(f, true);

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

    void IBound.TakeBound(object from, Func<Delegate, Delegate> redirect) => _listeners.TakeBound(((Signal<T>)from)._listeners, redirect);
}

/// <inheritdoc cref="Signal{T}"/>
public sealed class Signal : IBound
{
    private readonly Listeners<Action> _listeners = new();

    public void Add(Action f) => _listeners.Add(f, false);
    public void Remove(Action f) => _listeners.Remove(f);
    public void RemoveAll() => _listeners.Remove(null);
    public void Bind(Action f) => _listeners.Add(f, true);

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

    void IBound.TakeBound(object from, Func<Delegate, Delegate> redirect) => _listeners.TakeBound(((Signal)from)._listeners, redirect);
}

internal interface IBound
{
    void TakeBound(object from, Func<Delegate, Delegate> redirect);
}

/// <summary>A list of listeners that may change while they are called: a removed one is not called any more, a new one from the next time on.</summary>
internal sealed class Listeners<D> where D : Delegate
{
    private readonly List<(D? Call, bool Bound)> _list = [];
    private int _passes;
    private bool _holes;

    public D? this[int i] => _list[i].Call;

    public void Add(D f, bool bound) => _list.Add((f, bound));

    /// <summary>Removes a listener, or all that were added by code when <paramref name="f"/> is null.</summary>
    public void Remove(D? f)
    {
        for (int i = 0; i < _list.Count; i++)
            if (!_list[i].Bound && (f is null || f.Equals(_list[i].Call)))
            {
                _list[i] = default;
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

    public void TakeBound(Listeners<D> from, Func<Delegate, Delegate> redirect)
    {
        foreach (var (call, bound) in from._list)
            if (bound && call is not null)
                Add((D)redirect(call), true);
    }

    private void Tidy()
    {
        if (!_holes || _passes > 0)
            return;
        _list.RemoveAll(static l => l.Call is null);
        _holes = false;
    }
}
