using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Runs a coroutine that pauses while its object is hidden and goes on when it is visible again.</summary>
public sealed class AutomaticallyResumingCoroutine : Behaviour
{
    private IEnumerator? _currentCoroutine;
    private Routine? _runningCoroutine;

    /// <summary>Starts a coroutine in place of the present one.</summary>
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

    /// <summary>Pauses the coroutine until the object is shown again or <see cref="RunCoroutine"/> is called.</summary>
    public void StopCurrentlyRunningCoroutine()
    {
        Stop(_runningCoroutine);
        _runningCoroutine = null;
    }

    public void RunCoroutine()
    {
        if (_currentCoroutine is not { } steps || !SceneObject.ActiveInHierarchy) return;
        var running = Run(Wrap(steps));
        // The first step may have started another coroutine or ended all.
        if (_currentCoroutine == steps) _runningCoroutine = running;
        else Stop(running);
    }

    protected override void OnEnabled()
    {
        if (_runningCoroutine is not { Done: false }) RunCoroutine();
    }

    protected override void OnDisabled() => StopCurrentlyRunningCoroutine();

    /// <summary>Wraps the coroutine, so that ending the wrapper does not end the steps within it.</summary>
    private static IEnumerator Wrap(IEnumerator steps)
    {
        while (steps.MoveNext()) yield return steps.Current;
    }
}

public static class BehaviourExtensions
{
    /// <summary>Starts a coroutine that survives while its object is hidden. An earlier one in the same wrapper is ended.</summary>
    /// <param name="wrapper">The wrapper, which is made on the first call and kept by the caller.</param>
    public static void StartCoroutine(this Behaviour owner, IEnumerator routine, ref AutomaticallyResumingCoroutine? wrapper)
    {
        if (wrapper == null) wrapper = owner.SceneObject.Add<AutomaticallyResumingCoroutine>();
        wrapper.StartWrappedCoroutine(routine);
    }
}
