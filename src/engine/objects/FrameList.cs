namespace Engine;

/// <summary>The parts of a frame in which components or parts of the world run, in this order.</summary>
enum Phase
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

/// <summary>The components that run in one phase, by frame order and then in the order in which they came.</summary>
sealed class FrameList(Phase phase)
{
    readonly int bit = 1 << (int)phase;
    readonly List<Behaviour> items = [], arrived = [];
    bool stale;

    public void Add(Behaviour b)
    {
        if ((b.Listed & bit) != 0)
            return;
        b.Listed |= bit;
        arrived.Add(b);
    }

    public void Left() => stale = true;

    public void Run()
    {
        Tidy();
        for (int i = 0; i < items.Count; i++)
            if (items[i].Live)
                items[i].Call(phase);
    }

    void Tidy()
    {
        if (stale)
        {
            int kept = 0;
            for (int i = 0; i < items.Count; i++)
                if (items[i].Live)
                    items[kept++] = items[i];
                else
                    items[i].Listed &= ~bit;
            items.RemoveRange(kept, items.Count - kept);
            stale = false;
        }
        for (int i = 0; i < arrived.Count; i++)
        {
            var b = arrived[i];
            if (!b.Live)
            {
                b.Listed &= ~bit;
                continue;
            }
            int at = items.Count;
            while (at > 0 && items[at - 1].Class.Order > b.Class.Order)
                at--;
            items.Insert(at, b);
        }
        arrived.Clear();
    }
}
