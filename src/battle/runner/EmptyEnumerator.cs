using System.Collections;

namespace KalnBattle;

/// <summary>An enumerator without steps, for a computer player that has nothing to do.</summary>
public sealed class EmptyEnumerator : IEnumerator
{
    public static readonly EmptyEnumerator Instance = new();

    private EmptyEnumerator() { }

    public object? Current => null;
    public bool MoveNext() => false;
    public void Reset() { }
}
