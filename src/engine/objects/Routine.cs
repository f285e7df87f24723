using System.Collections;

namespace Engine;

/// <summary>A condition that a routine waits for. It is asked once a frame, for the first time in the frame after the routine yielded it.</summary>
public abstract class Wait
{
    public abstract bool KeepWaiting { get; }
}

/// <summary>
/// Code that runs step by step over several frames. A step yields null to go on in the next frame, a <see cref="Wait"/>, or other steps or a routine, after whose end this one goes on in the same frame.
/// </summary>
public sealed class Routine : Wait
{
    private readonly List<IEnumerator> _steps = [];
    private List<Routine>? _followers;
    private Wait? _wait;
    private int _yieldedIn = -1;
    private bool _yieldedAtEnd, _running, _stopping;
    private double _waitsSince, _waitsSinceReal;

    internal readonly Behaviour Owner;

    internal Routine(Behaviour owner, IEnumerator steps)
    {
        Owner = owner;
        _steps.Add(steps);
    }

    /// <summary>Whether the routine is over, in whatever way; <see cref="Completed"/> is true only after a normal end.</summary>
    public bool Done { get; private set; }
    public bool Completed { get; private set; }
    public override bool KeepWaiting => !Done;

    internal void CountAsCompleted() => Done = Completed = true;

    internal void Resume(World world)
    {
        if (Done || _running || _yieldedIn == world.Frame || _wait is Routine)
            return;
        if (_wait is not null)
        {
            (world.WaitsSince, world.WaitsSinceReal) = (_waitsSince, _waitsSinceReal);
            try
            {
                if (_wait.KeepWaiting)
                    return;
            }
            catch (Exception e)
            {
                Fail(e);
                return;
            }
        }
        Advance(world);
    }

    /// <summary>Continues the routine if it waits for the end of the frame.</summary>
    internal void ResumeAtEnd(World world)
    {
        if (!Done && !_running && _wait is WaitFrameEnd && !(_yieldedAtEnd && _yieldedIn == world.Frame))
            Advance(world);
    }

    internal void Advance(World world)
    {
        _wait = null;
        _running = true;
        while (true)
        {
            var top = _steps[^1];
            bool more;
            object? yielded = null;
            try
            {
                more = top.MoveNext();
                if (more)
                    yielded = top.Current;
            }
            catch (Exception e)
            {
                _running = false;
                Fail(e);
                return;
            }
            if (_stopping)
            {
                _running = false;
                End(false);
                return;
            }
            if (!more)
            {
                _steps.RemoveAt(_steps.Count - 1);
                Dispose(top);
                if (_steps.Count > 0)
                    continue;
                _running = false;
                End(true);
                return;
            }
            if (yielded is IEnumerator inner)
            {
                _steps.Add(inner);
                continue;
            }
            if (yielded is Routine other)
            {
                if (other.Completed)
                    continue;
                if (other.Done)
                {
                    _running = false;
                    End(false);
                    return;
                }
                (other._followers ??= []).Add(this);
            }
            _wait = yielded as Wait;
            _yieldedIn = world.Frame;
            _yieldedAtEnd = world.AtFrameEnd;
            (_waitsSince, _waitsSinceReal) = (world.Now, world.RealNow);
            _running = false;
            return;
        }
    }

    internal void Stop()
    {
        if (Done)
            return;
        if (_running)
            _stopping = true;   // its blocks cannot be left from within; the step ends first
        else
            End(false);
    }

    private void Fail(Exception e)
    {
        Log.Exception(e);
        End(false);
    }

    private void End(bool completed)
    {
        if (Done)
            return;
        Done = true;
        Completed = completed;
        _wait = null;
        Owner.SceneObject.Routines--;
        for (int i = _steps.Count - 1; i >= 0; i--)
            Dispose(_steps[i]);
        _steps.Clear();
        if (_followers is null)
            return;
        foreach (var f in _followers)
        {
            if (f.Done || f._wait != this)
                continue;
            if (completed)
                f.Advance(Owner.SceneObject.World);
            else
                f.Stop();
        }
        _followers = null;
    }

    /// <summary>Ends the steps early, which runs their "finally" blocks.</summary>
    private static void Dispose(IEnumerator steps)
    {
        try
        {
            (steps as IDisposable)?.Dispose();
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }
}

/// <summary>Waits for some seconds. The routine keeps the time, so one object can serve many waits at once.</summary>
public sealed class WaitSeconds(float seconds, bool realTime = false) : Wait
{
    // Frame lengths are not exact in binary: 30 of 1/60 s must make half a second.
    private const double Tolerance = 1e-5;

    public override bool KeepWaiting
    {
        get
        {
            var world = World.Current;
            return (realTime ? world.RealNow - world.WaitsSinceReal : world.Now - world.WaitsSince) + Tolerance < seconds;
        }
    }
}

/// <summary>Waits until everything else in the frame has run, whether the frame is drawn or not.</summary>
public sealed class WaitFrameEnd : Wait
{
    public override bool KeepWaiting => !World.Current.AtFrameEnd;
}
