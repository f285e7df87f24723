namespace Engine;

/// <summary>Mixes the places of an object and all below it with those that a clip gives them. A clip may set anything; only places are mixed.</summary>
internal sealed class PoseBlend
{
    [ThreadStatic] static PoseBlend? shared;
    public static PoseBlend Shared => shared ??= new();

    readonly List<(Transform Part, Vector3 Position, Quaternion Rotation, Vector3 Scale)> before = [];

    public void Apply(Transform root, float weight, Action<Transform, float> pose, float time)
    {
        Remember(root);
        pose(root, time);
        Mix(weight);
    }

    /// <summary>Stores the present pose, to be mixed into a later one.</summary>
    public void Remember(Transform root)
    {
        before.Clear();
        Collect(root);
    }

    /// <summary>Weight is the share of the pose that has been set since.</summary>
    public void Mix(float weight)
    {
        foreach (var (part, position, rotation, scale) in before)
        {
            if (part.LocalPosition != position) part.LocalPosition = Vector3.Lerp(position, part.LocalPosition, weight);
            if (part.LocalRotation != rotation) part.LocalRotation = Quaternion.Slerp(rotation, part.LocalRotation, weight);
            if (part.LocalScale != scale) part.LocalScale = Vector3.Lerp(scale, part.LocalScale, weight);
        }
    }

    void Collect(Transform t)
    {
        before.Add((t, t.LocalPosition, t.LocalRotation, t.LocalScale));
        for (var i = 0; i < t.ChildCount; i++) Collect(t.Child(i));
    }
}
