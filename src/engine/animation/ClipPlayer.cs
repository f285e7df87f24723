namespace Engine;

public sealed class ClipState
{
    internal ClipState(Clip clip) => Clip = clip;

    public Clip Clip { get; }

    /// <summary>-1 plays backwards.</summary>
    public float Speed { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float Time { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float NormalizedTime { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float Weight { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Enabled { get => throw Missing.Member(); set => throw Missing.Member(); }
    public WrapMode Wrap { get => throw Missing.Member(); set => throw Missing.Member(); }
}

/// <summary>Plays clips by name. A disabled player keeps its time.</summary>
public sealed class ClipPlayer : Behaviour
{
    public Clip? Clip { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool PlayOnEnable { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Playing => throw Missing.Member();
    public IReadOnlyList<ClipState> States => throw Missing.Member();
    public ClipState? this[string name] => throw Missing.Member();

    public void Add(Clip clip) => throw Missing.Member();

    /// <summary>Applies the pose at once.</summary>
    public bool Play(string? name = null) => throw Missing.Member();
    public void Stop() => throw Missing.Member();
    public void Sample() => throw Missing.Member();
}
