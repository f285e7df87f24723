namespace Kaln.Breaks;

/// <summary>The changed program asks here whether one of its changes is on. Without a worker none is.</summary>
public static class Switch
{
    private static readonly List<int> _reached = [];
    private static bool[]? _isReached;
    private static int _current;
    private static bool _isNoting;

    /// <summary>Whether the current change has made a difference to what ran, as far as that can be told: code that runs once in a process does not run for later tests.</summary>
    public static bool WasAsked { get; private set; }

    /// <summary>0 is none.</summary>
    public static void TurnOn(int change)
    {
        _current = change;
        WasAsked = false;
    }

    public static bool On(int change)
    {
        if (_isNoting) Note(change);
        return change == _current && Answer();
    }

    private static bool Answer() => WasAsked = true;

    /// <summary>Notes from now on which changes are asked for.</summary>
    public static void BeginNotes(int most)
    {
        _isReached = new bool[most + 1];
        _isNoting = true;
    }

    public static int[] TakeNotes()
    {
        lock (_reached)
        {
            int[] reached = [.. _reached];
            foreach (var change in reached) _isReached![change] = false;
            _reached.Clear();
            return reached;
        }
    }

    private static void Note(int change)
    {
        if (_isReached![change]) return;
        lock (_reached)
        {
            if (_isReached[change]) return;
            _isReached[change] = true;
            _reached.Add(change);
        }
    }
}
