namespace Engine;

/// <summary>Follows the weighted mean of its sources, after all animations. With a weight below 1 the object stays partly where it would be without the constraint.</summary>
[StepIn(Phase.Constraints)]
public abstract class Constraint : Behaviour
{
    private Vector3 _restPosition, _setPosition;
    private Quaternion _restRotation, _setRotation;
    private bool _moved;

    public List<(Transform Source, float Weight)> Sources { get; } = [];
    public float Weight { get; set; } = 1;

    internal override void EngineEnabled() => _moved = false;

    internal override void EngineStep()
    {
        var total = 0f;
        var (position, rotation) = (Vector3.Zero, Quaternion.Identity);
        foreach (var (source, weight) in Sources)
        {
            if (source == null || weight <= 0) continue;
            total += weight;
            position += source.Position * weight;
            rotation = Quaternion.Slerp(rotation, source.Rotation, weight / total);
        }
        if (total <= 0) return;
        // When something else has moved the object since the last frame, that place is its new rest position.
        if (!_moved || Transform.LocalPosition != _setPosition) _restPosition = Transform.LocalPosition;
        if (!_moved || Transform.LocalRotation != _setRotation) _restRotation = Transform.LocalRotation;
        (Transform.LocalPosition, Transform.LocalRotation) = (_restPosition, _restRotation);
        Follow(position / total, rotation, Math.Clamp(Weight, 0, 1));
        (_setPosition, _setRotation, _moved) = (Transform.LocalPosition, Transform.LocalRotation, true);
    }

    private protected abstract void Follow(Vector3 position, Quaternion rotation, float weight);
}

/// <summary>Turns the object towards its sources.</summary>
public sealed class AimConstraint : Constraint
{
    private protected override void Follow(Vector3 position, Quaternion rotation, float weight)
    {
        if (Vector3.DistanceSquared(position, Transform.Position) < 1e-8f) return;
        var from = Transform.Rotation;
        Transform.LookAt(position);
        if (weight < 1) Transform.Rotation = Quaternion.Slerp(from, Transform.Rotation, weight);
    }
}

/// <summary>Moves and turns the object with its sources, as if it were their child.</summary>
public sealed class ParentConstraint : Constraint
{
    private protected override void Follow(Vector3 position, Quaternion rotation, float weight)
    {
        Transform.Position = Vector3.Lerp(Transform.Position, position, weight);
        Transform.Rotation = Quaternion.Slerp(Transform.Rotation, rotation, weight);
    }
}

/// <summary>Turns the object with its sources, on the chosen axes only.</summary>
public sealed class RotationConstraint : Constraint
{
    public bool X { get; set; }
    public bool Y { get; set; }
    public bool Z { get; set; }

    private protected override void Follow(Vector3 position, Quaternion rotation, float weight)
    {
        var (from, angles) = (Transform.Rotation, Transform.Angles);
        Transform.Rotation = rotation;
        var wanted = Transform.Angles;
        Transform.Angles = new(X ? wanted.X : angles.X, Y ? wanted.Y : angles.Y, Z ? wanted.Z : angles.Z);
        if (weight < 1) Transform.Rotation = Quaternion.Slerp(from, Transform.Rotation, weight);
    }
}
