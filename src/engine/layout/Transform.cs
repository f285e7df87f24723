using System.Collections;

namespace Engine;

/// <summary>Place in the tree and in space. Enumerates a snapshot of the children.</summary>
public class Transform : Component, IEnumerable<Transform>
{
    public Transform? Parent => throw Missing.Member();
    public void SetParent(Transform? parent, bool keepWorld = true) => throw Missing.Member();

    public int ChildCount => throw Missing.Member();
    public int SiblingIndex { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Transform Child(int i) => throw Missing.Member();
    public Transform? Find(string path) => throw Missing.Member();

    public Vector3 Position { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Vector3 LocalPosition { get => throw Missing.Member(); set => throw Missing.Member(); }

    /// <summary>Degrees in [0, 360).</summary>
    public Vector3 Angles { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Vector3 LocalAngles { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Vector3 LocalScale { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Vector3 Forward { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Vector3 Up { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Vector3 Right { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Quaternion Rotation { get => throw Missing.Member(); set => throw Missing.Member(); }
    public Quaternion LocalRotation { get => throw Missing.Member(); set => throw Missing.Member(); }

    public Vector3 WorldScale => throw Missing.Member();
    public Matrix4x4 LocalToWorld => throw Missing.Member();
    public Vector3 ToWorld(Vector3 local) => throw Missing.Member();
    public Vector3 ToLocal(Vector3 world) => throw Missing.Member();
    public void LookAt(Vector3 point, Vector3? up = null) => throw Missing.Member();
    public void Rotate(Vector3 angles, bool world = false) => throw Missing.Member();

    public IEnumerator<Transform> GetEnumerator() => throw Missing.Member();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
