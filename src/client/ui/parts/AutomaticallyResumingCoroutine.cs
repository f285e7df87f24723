using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Holds steps that stand still while their object is hidden, and go on from there when it is seen again.</summary>
public sealed class AutomaticallyResumingCoroutine : Behaviour
{
    private IEnumerator? _currentCoroutine;
    private Routine? _runningCoroutine;

    /// <summary>In place of those that it has.</summary>
    public void StartWrappedCoroutine(IEnumerator routine)
    {
        StopCurrentlyRunningCoroutine();
        _currentCoroutine = routine;
        RunCoroutine();
    }

    public void StopWrappedCoroutine()
    {
        StopCurrentlyRunningCoroutine();
        _currentCoroutine = null;
    }

    /// <summary>Until the object is seen again, or <see cref="RunCoroutine"/>.</summary>
    public void StopCurrentlyRunningCoroutine()
    {
        Stop(_runningCoroutine);
        _runningCoroutine = null;
    }

    public void RunCoroutine()
    {
        if (_currentCoroutine is not { } steps || !SceneObject.ActiveInHierarchy) return;
        var running = Run(Wrap(steps));
        // The first step may have started others, or ended them all.
        if (_currentCoroutine == steps) _runningCoroutine = running;
        else Stop(running);
    }

    protected override void OnEnabled()
    {
        if (_runningCoroutine is not { Done: false }) RunCoroutine();
    }

    protected override void OnDisabled() => StopCurrentlyRunningCoroutine();

    /// <summary>Ending these steps does not end those within.</summary>
    private static IEnumerator Wrap(IEnumerator steps)
    {
        while (steps.MoveNext()) yield return steps.Current;
    }
}

public static class BehaviourExtensions
{
    /// <summary>Runs steps that outlast hiding. What ran in the same wrapper before ends.</summary>
    /// <param name="wrapper">Made on first use, and kept by the caller.</param>
    public static void StartCoroutine(this Behaviour owner, IEnumerator routine, ref AutomaticallyResumingCoroutine? wrapper)
    {
        if (wrapper == null) wrapper = owner.SceneObject.Add<AutomaticallyResumingCoroutine>();
        wrapper.StartWrappedCoroutine(routine);
    }
}
