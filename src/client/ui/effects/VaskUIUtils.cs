using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Numbers that count evenly from one value to another.</summary>
public static class VaskUIUtils
{
    private const float ShortestCount = 0.001f, Hurry = 2;

    /// <param name="host">The count ends with it.</param>
    /// <param name="delay">Seconds in which only the first value is shown.</param>
    /// <param name="onUpdate">Hears of the first value at once, and of the last one before <paramref name="onDone"/>.</param>
    /// <param name="fastForwardController">For whoever hurries, the delay is over at once and the count twice as fast.</param>
    /// <returns>Cancelled, it ends the count where it is.</returns>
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
        // A float would swallow small steps between great amounts, and the count would never end.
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
