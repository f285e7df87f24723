using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Counts a number evenly from one value to another.</summary>
public static class VaskUIUtils
{
    private const float ShortestCount = 0.001f, Hurry = 2;

    /// <param name="host">The component that runs the count, which ends when the component is destroyed.</param>
    /// <param name="delay">The seconds for which only the first value is shown.</param>
    /// <param name="onUpdate">Called with each value, from the first one at once to the last one before <paramref name="onDone"/>.</param>
    /// <param name="fastForwardController">Can skip the delay and double the speed.</param>
    /// <returns>A source whose cancellation stops the count at its present value.</returns>
    public static CancellationTokenSource CountUp<T>(
        T host, int from, int to, float duration, float delay, Action? onStart, Action<float>? onUpdate, Action? onDone, FastForwardController? fastForwardController = null)
        where T : Behaviour
    {
        CancellationTokenSource source = new();
        host.Run(IncreaseCounter(from, to, duration, delay, onStart, onUpdate, onDone, fastForwardController, source.Token));
        return source;
    }

    private static IEnumerator IncreaseCounter(
        int from, int to, float duration, float delay, Action? onStart, Action<float>? onUpdate, Action? onDone, FastForwardController? fastForwardController, CancellationToken cancellationToken)
    {
        onUpdate?.Invoke(from);
        if (delay > 0) yield return fastForwardController != null ? new WaitForSecondsSkippable(delay, fastForwardController) : new WaitSeconds(delay);
        if (cancellationToken.IsCancellationRequested) yield break;
        onStart?.Invoke();
        // With a float, small steps between large amounts would be rounded away, and the count would never end.
        var velocity = ((double)to - from) / (MathF.Abs(duration) < ShortestCount ? ShortestCount : duration);
        for (double value = from; to >= from ? (int)value < to : (int)value > to;)
        {
            onUpdate?.Invoke((float)value);
            yield return null;
            if (cancellationToken.IsCancellationRequested) yield break;
            value += velocity * Clock.Delta * (fastForwardController?.ShouldFastForward() == true ? Hurry : 1);
        }
        onUpdate?.Invoke(to);
        onDone?.Invoke();
    }
}
