namespace Engine;

/// <summary>The parts of a frame in which components or parts of the world run, in this order.</summary>
internal enum Phase
{
    Devices,
    Pointer,
    FixedStep,
    Frame,
    Tweens,
    Animators,
    Clips,
    Timelines,
    Constraints,
    Particles,
    Sound,
    Scroll,
    LateFrame,
    Layout,
    Count,
}

/// <summary>The components that run in one phase, sorted by frame order and then by when they were added.</summary>
internal sealed class FrameList(Phase phase)
{
    private readonly int _bit = 1 << (int)phase;
    private readonly List<Behaviour> _items = [], _arrived = [];
    private bool _stale;

    public void Add(Behaviour b)
    {
        if ((b.Listed & _bit) != 0)
            return;
        b.Listed |= _bit;
        _arrived.Add(b);
    }

    public void Left() => _stale = true;

    public void Run()
    {
        Tidy();
        for (int i = 0; i < _items.Count; i++)
            if (_items[i].Live)
                _items[i].Call(phase);
    }

    private void Tidy()
    {
        if (_stale)
        {
            int kept = 0;
            for (int i = 0; i < _items.Count; i++)
                if (_items[i].Live)
                    _items[kept++] = _items[i];
                else
                    _items[i].Listed &= ~_bit;
            _items.RemoveRange(kept, _items.Count - kept);
            _stale = false;
        }
        for (int i = 0; i < _arrived.Count; i++)
        {
            var b = _arrived[i];
            if (!b.Live)
            {
                b.Listed &= ~_bit;
                continue;
            }
            int at = _items.Count;
            while (at > 0 && _items[at - 1].Class.Order > b.Class.Order)
                at--;
            _items.Insert(at, b);
        }
        _arrived.Clear();
    }
}
