using KalnCore;
using Newtonsoft.Json;

namespace KalnBattle;

/// <summary>The random generator of a battle. A battle repeats exactly when the same draws come in the same order.</summary>
public interface IPseudoRNG
{
    int Seed { get; }

    /// <summary>A number from 0 to below <paramref name="n"/>; 0 for 0.</summary>
    int Next(int n);

    /// <summary>A number from <paramref name="min"/> to below <paramref name="max"/>, which must not be smaller.</summary>
    int Next(int min, int max);

    /// <summary>A number from the smaller bound to below the larger one plus 1.</summary>
    Fix64 Next(Fix64 min, Fix64 max);

    /// <param name="probability">The probability. The result is always true from 1 up, and always false from 0 down.</param>
    bool NextBool(Fix64 probability);

    /// <param name="probability">The chance out of 99. The result is always true from 99 up, and always false from 0 down.</param>
    bool NextBool(int probability);

    /// <summary>The index of a random entity. It is a normal draw, but forecasts override it.</summary>
    int NextIndex(List<IEntity> pool) => Next(0, pool.Count);

    /// <summary>Whether a hit is critical. It is a normal draw, but forecasts override it.</summary>
    bool NextCritical(int probability) => NextBool(probability);

    /// <summary>Whether a hit is blocked or evaded. It is a normal draw, but forecasts override it.</summary>
    /// <inheritdoc cref="NextCritical"/>
    bool NextBlock(int probability) => NextBool(probability);

    /// <param name="list">The list, which must not be empty.</param>
    T NextElement<T>(IList<T> list);

    /// <summary>Marks this point, so that <see cref="ReturnToMark"/> can repeat all later draws. Only one mark exists at a time.</summary>
    void Mark() { }

    void ReturnToMark() { }

    /// <summary>Sets the listener and replaces the previous one.</summary>
    void AddListener(IRngEventListener? listener);
}

public interface IRngEventListener
{
    void HandleOnRngEventCreated(RngEvent rngEvent);
}

/// <summary>A draw as text, for the comparison of two runs of a battle.</summary>
public struct RngEvent() : IEquatable<RngEvent>
{
    /// <summary>The draw and its arguments.</summary>
    public string Event = "";

    /// <summary>The result of the draw.</summary>
    public string Output = "";

    /// <summary>The methods that led to the draw, one per line, the innermost first. It does not count for equality.</summary>
    public string StackTrace = "";

    /// <summary>The position in a recording; -1 without one. It does not count for equality.</summary>
    [JsonIgnore] public int Index = -1;

    /// <summary>Old recordings use the decimal separator of their device.</summary>
    public readonly bool Equals(RngEvent other) =>
        Internationalize(Event) == Internationalize(other.Event) && Internationalize(Output) == Internationalize(other.Output);

    public override readonly bool Equals(object? other) => other is RngEvent rngEvent && Equals(rngEvent);
    public override readonly int GetHashCode() => HashCode.Combine(Internationalize(Event), Internationalize(Output));
    public static bool operator ==(RngEvent a, RngEvent b) => a.Equals(b);
    public static bool operator !=(RngEvent a, RngEvent b) => !a.Equals(b);

    private static string? Internationalize(string? text) => text?.Replace(',', '.');
}
