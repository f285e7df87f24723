using Engine;

namespace KalnClient;

// Effects that follow another object on the board

/// <summary>Turns its object towards the target.</summary>
public sealed class LookAtPoint : Behaviour
{
    public Transform? target;

    protected override void OnLateFrame()
    {
        if (target != null && target.Position != Transform.Position) Transform.LookAt(target.Position);
    }
}

/// <summary>Scales its object by the distance to the target.</summary>
public sealed class ScaleByDistance : Behaviour
{
    public Curve ScaleOverDistance = Curve.Linear(0, 1);
    public Transform? Target;
    public Vector3 InitScale = Vector3.One, multiplier = Vector3.One;

    protected override void OnFrame()
    {
        if (Target != null) Transform.LocalScale = InitScale + multiplier * ScaleOverDistance.At(Vector3.Distance(Transform.Position, Target.Position));
    }
}
