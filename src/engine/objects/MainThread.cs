/*
 * Collects callbacks from any thread in a locked list, which World.Step empties once a frame by
 * calling Run.
 */
namespace Engine;

/// <summary>Continues code after an <c>await</c> on the world's thread, in its next frame.</summary>
internal sealed class MainThread : SynchronizationContext
{
    private readonly int _thread = Environment.CurrentManagedThreadId;
    private readonly Lock _gate = new();
    private List<(SendOrPostCallback Call, object? State)> _posted = [], _taken = [];

    public override void Post(SendOrPostCallback d, object? state)
    {
        lock (_gate)
            _posted.Add((d, state));
    }

    public override void Send(SendOrPostCallback d, object? state)
    {
        // Waiting here would block the very thread that has to call Run, so the callback runs at
        // once.
        if (Environment.CurrentManagedThreadId == _thread)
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
                // Set even after an exception, or the sender would wait forever; Run logs the
                // exception.
                done.Set();
            }
        }, null);
        done.Wait();
    }

    public override SynchronizationContext CreateCopy() => this;

    public void Run()
    {
        // The swap lets callbacks run outside the lock. What they post lands in the other list and
        // waits for the next Run.
        lock (_gate)
            (_posted, _taken) = (_taken, _posted);
        for (int i = 0; i < _taken.Count; i++)
        {
            try
            {
                _taken[i].Call(_taken[i].State);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
        _taken.Clear();
    }
}
