/*
 * Lets a test decide what the battle draws: all draws take from one queue, so numbers, truths and
 * fractions must stand in the order in which the battle asks for them.
 */
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>Gives the numbers, truths and fractions that a test names, in that order, and fails when one more is asked.</summary>
public sealed class ScriptedRandom(params object[] results) : IPseudoRNG
{
    private readonly Queue<object> _results = new(results);

    public int Seed => 0;
    public int Remaining => _results.Count;

    public int Next(int n) => Next(0, n);

    public int Next(int min, int max)
    {
        var result = Take<int>($"a number from {min} to below {max}");
        // An empty range leaves just min: Next(0) counts as from 0 to below 1 and takes 0 alone,
        // while Next(2, 5) takes 2, 3 or 4.
        return result >= min && result < Math.Max(max, min + 1) ? result : throw new InvalidOperationException($"{result} is not from {min} to below {max}");
    }

    public Fix64 Next(Fix64 min, Fix64 max) => Take<Fix64>($"a fraction from {min} to {max}");
    public bool NextBool(Fix64 probability) => Take<bool>($"a truth of probability {probability}");
    public bool NextBool(int probability) => Take<bool>($"a truth of {probability} %");
    /// <summary>
    /// The script holds the index, not the element: with 1 next, the second one is given.
    /// </summary>
    public T NextElement<T>(IList<T> list) => list[Next(list.Count)];
    public void AddListener(IRngEventListener? listener) { }

    private T Take<T>(string wanted)
    {
        if (!_results.TryDequeue(out var next)) throw new InvalidOperationException($"The battle draws {wanted}, which the test does not expect");
        return next is T result ? result : throw new InvalidOperationException($"The battle draws {wanted}, but the next result is {next}");
    }
}
