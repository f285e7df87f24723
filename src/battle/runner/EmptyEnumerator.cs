using System.Collections;

namespace KalnBattle;

/// <summary>Steps of a computer player that has nothing to do.</summary>
public sealed class EmptyEnumerator : IEnumerator
{
    public static readonly EmptyEnumerator Instance = new();

    private EmptyEnumerator() { }

    public object? Current => null;
    public bool MoveNext() => false;
    public void Reset() { }
}
