namespace KalnCore;

/// <summary>Hands jobs from any thread to the main thread, where the owner runs them once a frame.</summary>
public sealed class MainThreadDispatcher
{
    private readonly List<Action?> _pendingJobs = [];
    private readonly List<Action?> _executeJobs = [];
    private readonly object _threadLock = new();

    public void Dispatch(Action? job)
    {
        lock (_threadLock) _pendingJobs.Add(job);
    }

    /// <summary>Runs all queued jobs. Jobs that are queued meanwhile wait for the next call. A failing job is logged, and the others still run.</summary>
    public void Update()
    {
        lock (_threadLock)
        {
            _executeJobs.AddRange(_pendingJobs);
            _pendingJobs.Clear();
        }
        try
        {
            foreach (var job in _executeJobs) Run(job);
        }
        finally
        {
            _executeJobs.Clear();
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
