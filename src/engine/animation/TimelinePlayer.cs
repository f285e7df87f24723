namespace Engine;

public sealed class TimelinePlayer : Behaviour
{
    public Timeline? Timeline { get => throw Missing.Member(); set => throw Missing.Member(); }
    public double Time { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>With <see cref="Time"/>, tells which markers were crossed.</summary>
    public double PreviousTime => throw Missing.Member();
    public double Duration => throw Missing.Member();
    public bool Playing => throw Missing.Member();
    public bool PlayOnEnable { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Loop { get => throw Missing.Member(); set => throw Missing.Member(); }
    public event Action? Stopped { add => throw Missing.Member(); remove => throw Missing.Member(); }

    public void Play() => throw Missing.Member();
    public void Pause() => throw Missing.Member();
    public void Resume() => throw Missing.Member();
    public void Stop() => throw Missing.Member();
    public void Evaluate() => throw Missing.Member();
    public void Rebuild() => throw Missing.Member();
    public object? GetBinding(Track track) => throw Missing.Member();
    public void SetBinding(Track track, object? target) => throw Missing.Member();
}
