namespace KalnCore;

public interface IPublisher<in T>
{
    void Subscribe(T t);
    void Unsubscribe(T t);
}

/// <summary>Those who want to hear of something. They may come and go while they are told.</summary>
public sealed class Publisher<T> : IPublisher<T>
{
    private readonly HashSet<T> _subscribers = [];

    public void Subscribe(T t) => _subscribers.Add(t);
    public void Unsubscribe(T t) => _subscribers.Remove(t);
    public int CurrentSubscriberCount() => _subscribers.Count;

    /// <summary>All subscribers at the moment the loop began, whoever comes or goes meanwhile.</summary>
    public IEnumerable<T> IterateOverSubscribers()
    {
        var now = _subscribers.CopyToHashSetFromPool();
        foreach (var subscriber in now) yield return subscriber;
        now.ReturnToPool();
    }
}
