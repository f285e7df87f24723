using System.Collections;

namespace Engine;

/// <summary>A component that can be switched off and takes part in the frame.</summary>
public abstract class Behaviour : Component
{
    private enum Stage : byte { New, Creating, Created, Gone }

    internal readonly ComponentType Class;

    /// <summary>Whether the component was told that it is enabled, and not yet that it is disabled.</summary>
    internal bool Live;

    /// <summary>The phases in whose lists the component stands, one bit each.</summary>
    internal int Listed;
    internal bool Started, StartPending;
    private Stage _stage;

    protected Behaviour() => Class = ComponentType.Of(GetType());

    public bool Enabled
    {
        get;
        set
        {
            field = value;
            RefreshLive();
        }
    } = true;

    public bool ActiveAndEnabled => Enabled && SceneObject is { ActiveInHierarchy: true } && !Destroyed;

    /// <summary>Called once, when the object is active for the first time.</summary>
    protected virtual void OnCreated() { }
    protected virtual void OnEnabled() { }

    /// <summary>Called once, before the first update.</summary>
    protected virtual void OnStarted() { }
    protected virtual void OnFixedStep() { }
    protected virtual void OnFrame() { }

    /// <summary>Called after routines and animations.</summary>
    protected virtual void OnLateFrame() { }
    protected virtual void OnDisabled() { }

    /// <summary>Called if the object was ever active, or if <see cref="HoldsSomething"/>.</summary>
    protected virtual void OnDestroyed() { }

    /// <summary>Whether the component has to give something back even if its object was never active.</summary>
    protected virtual bool HoldsSomething => false;
    protected virtual void OnQuit() { }
    protected virtual void OnPaused(bool paused) { }
    protected virtual void OnFocused(bool focused) { }

    /// <summary>Called when the rectangle has got another size.</summary>
    protected virtual void OnRectChanged() { }

    /// <summary>Called when the object, or one above it, has got another parent.</summary>
    protected virtual void OnParentChanged() { }

    // For the engine's own classes, so that game classes need not call the base of the methods above.
    internal virtual void EngineEnabled() { }
    internal virtual void EngineDisabled() { }
    internal virtual void EngineDestroyed() { }
    internal virtual void EngineStep() { }
    internal virtual void EngineRectChanged() { }
    internal virtual void EngineParentChanged() { }

    /// <summary>Starts a routine, whose first step runs at once. When the object becomes inactive, the routine ends for good.</summary>
    public Routine Run(IEnumerator steps)
    {
        var routine = new Routine(this, steps);
        if (SceneObject is { ActiveInHierarchy: true } && !Destroyed)
        {
            SceneObject.World.Start(routine);
            return routine;
        }
        Log.Write(LogKind.Error, $"{this} cannot run a routine: its object is inactive.");
        routine.CountAsCompleted();
        return routine;
    }

    public void Stop(Routine? r) => r?.Stop();
    public void StopAll() => SceneObject?.World.StopRoutines(SceneObject, this);

    internal void TellCreated()
    {
        if (_stage != Stage.New)
            return;
        _stage = Stage.Creating;
        try
        {
            OnCreated();
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
        if (_stage == Stage.Creating)
            _stage = Stage.Created;
    }

    /// <summary>Tells the component whether it is enabled, if that has changed.</summary>
    internal void RefreshLive()
    {
        bool live = _stage == Stage.Created && ActiveAndEnabled;
        if (live == Live)
            return;
        Live = live;
        try
        {
            if (live)
            {
                SceneObject.World.Enlist(this);
                EngineEnabled();
                OnEnabled();
            }
            else
            {
                SceneObject.World.Delist(this);
                EngineDisabled();
                OnDisabled();
            }
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    internal void Call(Phase phase)
    {
        try
        {
            switch (phase)
            {
                case Phase.FixedStep: OnFixedStep(); break;
                case Phase.Frame: OnFrame(); break;
                case Phase.LateFrame: OnLateFrame(); break;
                default: EngineStep(); break;
            }
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    internal void CallStarted()
    {
        Started = true;
        try
        {
            OnStarted();
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    internal void TellRectChanged()
    {
        if (!Live || !Class.HearsRect)
            return;
        try
        {
            EngineRectChanged();
            OnRectChanged();
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    internal void TellParentChanged()
    {
        if (!Live || !Class.HearsParent)
            return;
        try
        {
            EngineParentChanged();
            OnParentChanged();
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    internal void Tell(Notice notice, bool on)
    {
        if (!Live)
            return;
        try
        {
            switch (notice)
            {
                case Notice.Quit: OnQuit(); break;
                case Notice.Paused: OnPaused(on); break;
                case Notice.Focused: OnFocused(on); break;
            }
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    internal void TellDestroyed()
    {
        bool told = _stage is Stage.Created or Stage.Creating || HoldsSomething;
        if (_stage == Stage.Gone)
            return;
        _stage = Stage.Gone;
        try
        {
            EngineDestroyed();
            if (told)
                OnDestroyed();
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    private protected override void DestroyCore()
    {
        Enabled = false;
        StopAll();
        TellDestroyed();
        base.DestroyCore();
    }
}

/// <summary>An event that all components are told of.</summary>
internal enum Notice
{
    Quit,
    Paused,
    Focused,
}

/// <summary>Lower orders run first in fixed steps, frame updates and late updates.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class FrameOrderAttribute(int order) : Attribute
{
    public int Order => order;
}
