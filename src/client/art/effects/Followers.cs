using Engine;
using Engine.Views;

namespace KalnClient;

// Effects that keep to something else on the board

/// <summary>Faces its target.</summary>
public sealed class LookAtPoint : Behaviour
{
    [FromView(Optional = true)] public Transform? target;

    protected override void OnLateFrame()
    {
        if (target != null && target.Position != Transform.Position) Transform.LookAt(target.Position);
    }
}

/// <summary>Has its size by how far its target is.</summary>
public sealed class ScaleByDistance : Behaviour
{
    [FromView] public Curve ScaleOverDistance = Curve.Linear(0, 1);
    [FromView(Optional = true)] public Transform? Target;
    [FromView] public Vector3 InitScale = Vector3.One, multiplier = Vector3.One;

    protected override void OnFrame()
    {
        if (Target != null) Transform.LocalScale = InitScale + multiplier * ScaleOverDistance.At(Vector3.Distance(Transform.Position, Target.Position));
    }
}
