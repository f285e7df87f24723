using KalnCore;

namespace KalnClient;

/// <summary>Records the running handlers of a factory for crash reports, and to notice when the queue gets stuck.</summary>
internal sealed class RunningHandlers(IKalnLogger logger, KalnLoggerCustomKey key, string separator)
{
    public List<IQueueableMessageHandler> Running { get; } = [];

    /// <summary>The names of finished handlers, in the order of their ends.</summary>
    public List<string> FinishedNames { get; } = [];

    public void Add(IQueueableMessageHandler handler)
    {
        Running.Add(handler);
        SetKey();
    }

    public void Remove(IQueueableMessageHandler handler)
    {
        if (Running.Remove(handler)) FinishedNames.Add(handler.Name);
        SetKey();
    }

    public void AbortAll()
    {
        foreach (var handler in Running.ToArray()) handler.Abort();
        Running.Clear();
    }

    public override string ToString() => string.Join(separator, Running.Select(handler => handler.Name));

    private void SetKey() => logger.SetCustomKey(key, ToString());
}
