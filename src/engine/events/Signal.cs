namespace Engine;

/// <summary>Listeners in the order added. <see cref="Bind"/> is for views: <see cref="RemoveAll"/> keeps what it added.</summary>
public sealed class Signal<T>
{
    public void Add(Action<T> f) => throw Missing.Member();
    public void Remove(Action<T> f) => throw Missing.Member();
    public void RemoveAll() => throw Missing.Member();
    public void Bind(Action<T> f) => throw Missing.Member();
    public void Send(T value) => throw Missing.Member();
}

/// <inheritdoc cref="Signal{T}"/>
public sealed class Signal
{
    public void Add(Action f) => throw Missing.Member();
    public void Remove(Action f) => throw Missing.Member();
    public void RemoveAll() => throw Missing.Member();
    public void Bind(Action f) => throw Missing.Member();
    public void Send() => throw Missing.Member();
}
