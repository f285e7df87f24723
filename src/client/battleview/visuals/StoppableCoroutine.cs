using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>
/// A routine that can be stopped from outside. The finish action runs exactly once, however the routine ends, because other code may be waiting for it. Inner routines run here and not in the engine, so that their exceptions can be handled.
/// </summary>
public sealed class StoppableCoroutine(IEnumerator inner, Func<Exception, HandleBattleExceptionResult>? handleException = null, Action? onFinished = null)
    : IEnumerator, IDisposable
{
    private readonly Stack<IEnumerator> _steps = new([inner]);
    private bool _isStopped;

    public object? Current { get; private set; }

    public void Stop()
    {
        if (_isStopped) return;
        _isStopped = true;
        onFinished?.Invoke();
    }

    public bool MoveNext()
    {
        while (!_isStopped)
        {
            object? yielded;
            try
            {
                var top = _steps.Peek();
                if (!top.MoveNext())
                {
                    End(_steps.Pop());
                    if (_steps.Count == 0) break;
                    continue;
                }
                yielded = top.Current;
            }
            catch (Exception e)
            {
                bool isHandled = handleException?.Invoke(e) == HandleBattleExceptionResult.Handled;
                Stop();
                if (isHandled) return false;
                throw;
            }
            if (_isStopped) return false;
            if (yielded is IEnumerator steps)
            {
                _steps.Push(steps);
                continue;
            }
            // An engine routine that fails would also stop the routines that wait for it, so this one only checks for its end.
            if (yielded is Routine routine)
            {
                if (routine.Done) continue;
                yielded = new UntilOver(routine);
            }
            Current = yielded;
            return true;
        }
        Stop();
        return false;
    }

    public void Reset() => throw new NotSupportedException("Steps run once.");

    /// <summary>Called when the object on which the routine runs was switched off or destroyed.</summary>
    public void Dispose()
    {
        while (_steps.TryPop(out var steps)) End(steps);
        Stop();
    }

    private static void End(IEnumerator steps) => (steps as IDisposable)?.Dispose();

    private sealed class UntilOver(Routine routine) : Wait
    {
        public override bool KeepWaiting => !routine.Done;
    }
}
