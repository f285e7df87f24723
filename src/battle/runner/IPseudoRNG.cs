using KalnCore;
using Newtonsoft.Json;

namespace KalnBattle;

/// <summary>The random generator of a battle. A battle repeats exactly when the same draws come in the same order.</summary>
public interface IPseudoRNG
{
    int Seed { get; }

    /// <summary>From 0 to below <paramref name="n"/>; 0 for 0.</summary>
    int Next(int n);

    /// <summary>From <paramref name="min"/> to below <paramref name="max"/>, which must not be smaller.</summary>
    int Next(int min, int max);

    /// <summary>From the smaller bound to below the larger one plus 1.</summary>
    Fix64 Next(Fix64 min, Fix64 max);

    /// <param name="probability">Always true from 1 up, never from 0 down.</param>
    bool NextBool(Fix64 probability);

    /// <param name="probability">In chances out of 99: always true from 99 up, never from 0 down.</param>
    bool NextBool(int probability);

    /// <summary>Which of several is picked: a draw like any other, which forecasts tell apart.</summary>
    int NextIndex(List<IEntity> pool) => Next(0, pool.Count);

    /// <summary>Whether a blow is critical: a draw like any other, which forecasts tell apart.</summary>
    bool NextCritical(int probability) => NextBool(probability);

    /// <summary>Whether a blow is blocked or evaded.</summary>
    /// <inheritdoc cref="NextCritical"/>
    bool NextBlock(int probability) => NextBool(probability);

    /// <param name="list">Must not be empty.</param>
    T NextElement<T>(IList<T> list);

    /// <summary>The draws from here to <see cref="ReturnToMark"/> will come again. There is one mark at a time.</summary>
    void Mark() { }

    void ReturnToMark() { }

    /// <summary>Sets the one listener, in place of an earlier one.</summary>
    void AddListener(IRngEventListener? listener);
}

public interface IRngEventListener
{
    void HandleOnRngEventCreated(RngEvent rngEvent);
}

/// <summary>A draw as text, for comparing two runs of a battle.</summary>
public struct RngEvent() : IEquatable<RngEvent>
{
    /// <summary>The draw and its arguments.</summary>
    public string Event = "";

    /// <summary>The result.</summary>
    public string Output = "";

    /// <summary>The methods that led to the draw, the innermost first, one a line. Does not count for equality.</summary>
    public string StackTrace = "";

    /// <summary>The place in a recording, or -1. Does not count for equality.</summary>
    [JsonIgnore] public int Index = -1;

    /// <summary>Old recordings have the decimal separator of their device.</summary>
    public readonly bool Equals(RngEvent other) =>
        Internationalize(Event) == Internationalize(other.Event) && Internationalize(Output) == Internationalize(other.Output);

    public override readonly bool Equals(object? other) => other is RngEvent rngEvent && Equals(rngEvent);
    public override readonly int GetHashCode() => HashCode.Combine(Internationalize(Event), Internationalize(Output));
    public static bool operator ==(RngEvent a, RngEvent b) => a.Equals(b);
    public static bool operator !=(RngEvent a, RngEvent b) => !a.Equals(b);

    private static string? Internationalize(string? text) => text?.Replace(',', '.');
}
