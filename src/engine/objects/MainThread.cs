namespace Engine;

/// <summary>Brings what follows an <c>await</c> back to the world's thread, in its next frame.</summary>
sealed class MainThread : SynchronizationContext
{
    readonly int thread = Environment.CurrentManagedThreadId;
    readonly Lock gate = new();
    List<(SendOrPostCallback Call, object? State)> posted = [], taken = [];

    public override void Post(SendOrPostCallback d, object? state)
    {
        lock (gate)
            posted.Add((d, state));
    }

    public override void Send(SendOrPostCallback d, object? state)
    {
        if (Environment.CurrentManagedThreadId == thread)
        {
            d(state);
            return;
        }
        using var done = new ManualResetEventSlim();
        Post(_ =>
        {
            try
            {
                d(state);
            }
            finally
            {
                done.Set();
            }
        }, null);
        done.Wait();
    }

    public override SynchronizationContext CreateCopy() => this;

    public void Run()
    {
        lock (gate)
            (posted, taken) = (taken, posted);
        for (int i = 0; i < taken.Count; i++)
        {
            try
            {
                taken[i].Call(taken[i].State);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
        taken.Clear();
    }
}
