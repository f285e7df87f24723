namespace Engine;

/// <summary>Plays an <see cref="AnimGraph"/>. A flag and a trigger may share a name.</summary>
public sealed class Animator : Behaviour
{
    public AnimGraph? Graph { get => throw Missing.Member(); set => throw Missing.Member(); }
    public float Speed { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Ready => throw Missing.Member();
    public bool InTransition => throw Missing.Member();
    public StateInfo Current => throw Missing.Member();
    public StateInfo Next => throw Missing.Member();
    public void Rebind() => throw Missing.Member();

    public void Set(string parameter, bool on) => throw Missing.Member();
    public void Set(string parameter, float value) => throw Missing.Member();
    public void Set(string parameter, int value) => throw Missing.Member();
    public T Get<T>(string parameter) => throw Missing.Member();
    public void Trigger(string parameter) => throw Missing.Member();
    public void Trigger(int hash) => throw Missing.Member();
    public void ResetTrigger(int hash) => throw Missing.Member();
    public static int Hash(string name) => throw Missing.Member();

    public bool Has(int state) => throw Missing.Member();
    public void Play(string state, float normalizedTime = 0) => throw Missing.Member();
    public void Play(int state, float normalizedTime = 0) => throw Missing.Member();
    public T[] Behaviours<T>() where T : StateBehaviour => throw Missing.Member();

    /// <summary>A clip on top of all others, such as a camera shake; the last one wins.</summary>
    public void Overlay(Clip? clip, float weight) => throw Missing.Member();
}

/// <summary>Length is the clip's own, not divided by Speed.</summary>
public readonly record struct StateInfo(int Hash, Clip? Clip, float NormalizedTime, float Length, float Speed);
