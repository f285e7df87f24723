namespace KalnCore;

public interface IPublisher<in T>
{
    void Subscribe(T t);
    void Unsubscribe(T t);
}

/// <summary>A list of subscribers. Subscribers can be added and removed while the list is walked.</summary>
public sealed class Publisher<T> : IPublisher<T>
{
    private readonly HashSet<T> _subscribers = [];

    public void Subscribe(T t) => _subscribers.Add(t);
    public void Unsubscribe(T t) => _subscribers.Remove(t);
    public int CurrentSubscriberCount() => _subscribers.Count;

    /// <summary>The subscribers at the moment when the loop begins. Later changes do not affect the loop.</summary>
    public IEnumerable<T> IterateOverSubscribers()
    {
        var now = _subscribers.CopyToHashSetFromPool();
        foreach (var subscriber in now) yield return subscriber;
        now.ReturnToPool();
    }
}
