namespace KalnCore;

/// <summary>Hands jobs from any thread to the main thread, where the owner runs them once a frame.</summary>
public sealed class MainThreadDispatcher
{
    private readonly List<Action?> pendingJobs = [];
    private readonly List<Action?> executeJobs = [];
    private readonly object threadLock = new();

    public void Dispatch(Action? job)
    {
        lock (threadLock) pendingJobs.Add(job);
    }

    /// <summary>Runs what was queued so far. Jobs queued by these jobs wait for the next call; a failing job is logged and costs no other.</summary>
    public void Update()
    {
        lock (threadLock)
        {
            executeJobs.AddRange(pendingJobs);
            pendingJobs.Clear();
        }
        try
        {
            foreach (var job in executeJobs) Run(job);
        }
        finally
        {
            executeJobs.Clear();
        }
    }

    private static void Run(Action? job)
    {
        try
        {
            job?.Invoke();
        }
        catch (Exception e)
        {
            QMLogger.Log($"A dispatched job failed: {e}", QMLogType.Error, CommonLogCategory.General);
        }
    }
}
