using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Blends a clip's pose with the pose that an object and its children have. A clip may change anything, but only positions, rotations and scales are blended.</summary>
internal sealed class PoseBlend
{
    [ThreadStatic] private static PoseBlend? _shared;
    public static PoseBlend Shared => _shared ??= new();

    private struct Place
    {
        public Transform Part;
        public Vector3 Position, NewPosition, Scale, NewScale;
        public Quaternion Rotation, NewRotation;
    }

    private readonly List<Place> _places = [];

    /// <summary>Applies a clip's pose. Weight is the share of that pose in the result, from 0 to 1.</summary>
    public void Apply(Transform root, float weight, Action<Transform, float> pose, float time)
    {
        Remember(root);
        pose(root, time);
        Mix(weight);
    }

    /// <summary>Stores the present pose, to be blended into a later one.</summary>
    public void Remember(Transform root)
    {
        _places.Clear();
        Collect(root);
    }

    public void Mix(float weight)
    {
        foreach (ref var p in CollectionsMarshal.AsSpan(_places))
        {
            if (p.Part.LocalPosition != p.Position) p.Part.LocalPosition = Vector3.Lerp(p.Position, p.Part.LocalPosition, weight);
            if (p.Part.LocalRotation != p.Rotation) p.Part.LocalRotation = Quaternion.Slerp(p.Rotation, p.Part.LocalRotation, weight);
            if (p.Part.LocalScale != p.Scale) p.Part.LocalScale = Vector3.Lerp(p.Scale, p.Part.LocalScale, weight);
            (p.NewPosition, p.NewRotation, p.NewScale) = (p.Part.LocalPosition, p.Part.LocalRotation, p.Part.LocalScale);
        }
    }

    /// <summary>Takes the blending back, except where something else has moved an object since.</summary>
    public void Undo()
    {
        foreach (ref readonly var p in CollectionsMarshal.AsSpan(_places))
        {
            if (p.Part == null) continue;
            if (p.NewPosition != p.Position && p.Part.LocalPosition == p.NewPosition) p.Part.LocalPosition = p.Position;
            if (p.NewRotation != p.Rotation && p.Part.LocalRotation == p.NewRotation) p.Part.LocalRotation = p.Rotation;
            if (p.NewScale != p.Scale && p.Part.LocalScale == p.NewScale) p.Part.LocalScale = p.Scale;
        }
        _places.Clear();
    }

    private void Collect(Transform t)
    {
        _places.Add(new() { Part = t, Position = t.LocalPosition, Rotation = t.LocalRotation, Scale = t.LocalScale });
        for (var i = 0; i < t.ChildCount; i++) Collect(t.Child(i));
    }
}
