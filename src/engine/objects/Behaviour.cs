using System.Collections;

namespace Engine;

/// <summary>A component that can be switched off and takes part in the frame.</summary>
public abstract class Behaviour : Component
{
    public bool Enabled { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool ActiveAndEnabled => throw Missing.Member();

    protected virtual void OnCreated() { }
    protected virtual void OnEnabled() { }
    protected virtual void OnStarted() { }
    protected virtual void OnFixedStep() { }
    protected virtual void OnFrame() { }
    protected virtual void OnLateFrame() { }
    protected virtual void OnDisabled() { }
    protected virtual void OnDestroyed() { }
    protected virtual void OnQuit() { }
    protected virtual void OnPaused(bool paused) { }
    protected virtual void OnFocused(bool focused) { }
    protected virtual void OnRectChanged() { }
    protected virtual void OnParentChanged() { }

    /// <summary>Runs the first step at once. Deactivating the object ends the routine for good.</summary>
    public Routine Run(IEnumerator steps) => throw Missing.Member();
    public void Stop(Routine? r) => throw Missing.Member();
    public void StopAll() => throw Missing.Member();
}

/// <summary>Lower orders run first in fixed steps, frame updates and late updates.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class FrameOrderAttribute(int order) : Attribute
{
    public int Order => order;
}
