namespace Engine;

/// <summary>Listeners in the order added. <see cref="Bind"/> is for views: <see cref="RemoveAll"/> keeps what it added.</summary>
public sealed class Signal<T> : IBound
{
    readonly Listeners<Action<T>> listeners = new();

    public void Add(Action<T> f) => listeners.Add(f, false);
    public void Remove(Action<T> f) => listeners.Remove(f);
    public void RemoveAll() => listeners.Remove(null);
    public void Bind(Action<T> f) => listeners.Add(f, true);

    public void Send(T value)
    {
        int count = listeners.Begin();
        try
        {
            for (int i = 0; i < count; i++)
                listeners[i]?.Invoke(value);
        }
        finally
        {
            listeners.End();
        }
    }

    void IBound.TakeBound(object from, Func<Delegate, Delegate> redirect) => listeners.TakeBound(((Signal<T>)from).listeners, redirect);
}

/// <inheritdoc cref="Signal{T}"/>
public sealed class Signal : IBound
{
    readonly Listeners<Action> listeners = new();

    public void Add(Action f) => listeners.Add(f, false);
    public void Remove(Action f) => listeners.Remove(f);
    public void RemoveAll() => listeners.Remove(null);
    public void Bind(Action f) => listeners.Add(f, true);

    public void Send()
    {
        int count = listeners.Begin();
        try
        {
            for (int i = 0; i < count; i++)
                listeners[i]?.Invoke();
        }
        finally
        {
            listeners.End();
        }
    }

    /// <summary>One that fails does not keep the others from hearing it.</summary>
    internal void SendToAll()
    {
        int count = listeners.Begin();
        for (int i = 0; i < count; i++)
        {
            try
            {
                listeners[i]?.Invoke();
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
        listeners.End();
    }

    void IBound.TakeBound(object from, Func<Delegate, Delegate> redirect) => listeners.TakeBound(((Signal)from).listeners, redirect);
}

interface IBound
{
    void TakeBound(object from, Func<Delegate, Delegate> redirect);
}

/// <summary>May change while it is gone through: who is removed hears nothing more, who is added hears the next one.</summary>
sealed class Listeners<D> where D : Delegate
{
    readonly List<(D? Call, bool Bound)> list = [];
    int passes;
    bool holes;

    public D? this[int i] => list[i].Call;

    public void Add(D f, bool bound) => list.Add((f, bound));

    /// <summary>All of those added by code where <paramref name="f"/> is null.</summary>
    public void Remove(D? f)
    {
        for (int i = 0; i < list.Count; i++)
            if (!list[i].Bound && (f is null || f.Equals(list[i].Call)))
            {
                list[i] = default;
                holes = true;
            }
        Tidy();
    }

    public int Begin()
    {
        passes++;
        return list.Count;
    }

    public void End()
    {
        passes--;
        Tidy();
    }

    public void TakeBound(Listeners<D> from, Func<Delegate, Delegate> redirect)
    {
        foreach (var (call, bound) in from.list)
            if (bound && call is not null)
                Add((D)redirect(call), true);
    }

    void Tidy()
    {
        if (!holes || passes > 0)
            return;
        list.RemoveAll(static l => l.Call is null);
        holes = false;
    }
}
