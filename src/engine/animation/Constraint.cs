namespace Engine;

/// <summary>Follows the weighted mean of its sources.</summary>
public abstract class Constraint : Behaviour
{
    public List<(Transform Source, float Weight)> Sources => throw Missing.Member();
    public float Weight { get => throw Missing.Member(); set => throw Missing.Member(); }
}

public sealed class AimConstraint : Constraint;

public sealed class ParentConstraint : Constraint;

/// <summary>Turns on the chosen axes only.</summary>
public sealed class RotationConstraint : Constraint
{
    public bool X { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Y { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool Z { get => throw Missing.Member(); set => throw Missing.Member(); }
}
