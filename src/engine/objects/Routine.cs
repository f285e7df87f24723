using System.Collections;

namespace Engine;

/// <summary>What a routine yields to be resumed later; asked once a frame, for the first time in the next one.</summary>
public abstract class Wait
{
    public abstract bool KeepWaiting { get; }
}

/// <summary>
/// Steps that go on frame by frame. A step yields nothing (goes on in the next frame), a <see cref="Wait"/>, or other steps or
/// a routine: those run to their end, and this one goes on in the same step.
/// </summary>
public sealed class Routine : Wait
{
    readonly List<IEnumerator> steps = [];
    List<Routine>? followers;
    Wait? wait;
    int yieldedIn = -1;
    bool yieldedAtEnd, running, stopping;
    double waitsSince, waitsSinceReal;

    internal readonly Behaviour Owner;

    internal Routine(Behaviour owner, IEnumerator steps)
    {
        Owner = owner;
        this.steps.Add(steps);
    }

    /// <summary>Over, in whatever way; <see cref="Completed"/> only after a normal end.</summary>
    public bool Done { get; private set; }
    public bool Completed { get; private set; }
    public override bool KeepWaiting => !Done;

    internal void CountAsCompleted() => Done = Completed = true;

    internal void Resume(World world)
    {
        if (Done || running || yieldedIn == world.Frame || wait is Routine)
            return;
        if (wait is not null)
        {
            (world.WaitsSince, world.WaitsSinceReal) = (waitsSince, waitsSinceReal);
            try
            {
                if (wait.KeepWaiting)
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

    /// <summary>For those that wait for the end of the frame.</summary>
    internal void ResumeAtEnd(World world)
    {
        if (!Done && !running && wait is WaitFrameEnd && !(yieldedAtEnd && yieldedIn == world.Frame))
            Advance(world);
    }

    internal void Advance(World world)
    {
        wait = null;
        running = true;
        while (true)
        {
            var top = steps[^1];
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
                running = false;
                Fail(e);
                return;
            }
            if (stopping)
            {
                running = false;
                End(false);
                return;
            }
            if (!more)
            {
                steps.RemoveAt(steps.Count - 1);
                Dispose(top);
                if (steps.Count > 0)
                    continue;
                running = false;
                End(true);
                return;
            }
            if (yielded is IEnumerator inner)
            {
                steps.Add(inner);
                continue;
            }
            if (yielded is Routine other)
            {
                if (other.Completed)
                    continue;
                if (other.Done)
                {
                    running = false;
                    End(false);
                    return;
                }
                (other.followers ??= []).Add(this);
            }
            wait = yielded as Wait;
            yieldedIn = world.Frame;
            yieldedAtEnd = world.AtFrameEnd;
            (waitsSince, waitsSinceReal) = (world.Now, world.RealNow);
            running = false;
            return;
        }
    }

    internal void Stop()
    {
        if (Done)
            return;
        if (running)
            stopping = true;   // its blocks cannot be left from within; the step ends first
        else
            End(false);
    }

    void Fail(Exception e)
    {
        Log.Exception(e);
        End(false);
    }

    void End(bool completed)
    {
        if (Done)
            return;
        Done = true;
        Completed = completed;
        wait = null;
        Owner.SceneObject.Routines--;
        for (int i = steps.Count - 1; i >= 0; i--)
            Dispose(steps[i]);
        steps.Clear();
        if (followers is null)
            return;
        foreach (var f in followers)
        {
            if (f.Done || f.wait != this)
                continue;
            if (completed)
                f.Advance(Owner.SceneObject.World);
            else
                f.Stop();
        }
        followers = null;
    }

    /// <summary>Runs the "finally" blocks that the steps are in.</summary>
    static void Dispose(IEnumerator steps)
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

/// <summary>The routine keeps the time, so one object serves many waits at once.</summary>
public sealed class WaitSeconds(float seconds, bool realTime = false) : Wait
{
    // Frame lengths are not exact in binary: 30 of 1/60 s must make half a second.
    const double Tolerance = 1e-5;

    public override bool KeepWaiting
    {
        get
        {
            var world = World.Current;
            return (realTime ? world.RealNow - world.WaitsSinceReal : world.Now - world.WaitsSince) + Tolerance < seconds;
        }
    }
}

/// <summary>Until the last act of the frame, whether it is drawn or not.</summary>
public sealed class WaitFrameEnd : Wait
{
    public override bool KeepWaiting => !World.Current.AtFrameEnd;
}
