using Engine;
using Engine.Views;

namespace KalnClient;

// Components that keep their object in place, let it follow another one, or create an object

/// <summary>Keeps the rotation of its object in the world, however its parent turns.</summary>
public sealed class FaceHexContentForward : Behaviour
{
    protected override void OnStarted() => Transform.Rotation = Quaternion.Identity;
    protected override void OnEnabled() => Transform.Rotation = Quaternion.Identity;
}

public sealed class LockRotation : Behaviour
{
    /// <summary>The rotation in the world, in degrees.</summary>
    public Vector3 rotations;

    protected override void OnLateFrame() => Transform.Rotation = Turn.By(rotations);
}

/// <summary>Keeps a shadow on the ground below its parent, however the parent leans.</summary>
public sealed class LockShadowTransform : Behaviour
{
    public enum Space { World = 0, Self = 1 }

    public Space space;
    private Space _oldSpace;
    private Quaternion _rotation = Quaternion.Identity;

    protected override void OnFrame()
    {
        if (Transform.Parent is { } carrier) Transform.Position = carrier.Position with { Y = 0 };
        if (space != _oldSpace) _rotation = space == Space.Self ? Transform.LocalRotation : Transform.Rotation;
        (Transform.Rotation, _oldSpace) = (_rotation, space);
    }
}

/// <summary>Raises its object above the position that an animation gives it.</summary>
public sealed class OffsetAnimationHeight : Behaviour
{
    public float HeightOffset;

    protected override void OnLateFrame() => Transform.Position += new Vector3(0, HeightOffset, 0);
}

/// <summary>Keeps its object at the position of a target.</summary>
public sealed class SimplePositionConstraint : Behaviour
{
    public Transform? target;

    public void SetTarget(Transform? target)
    {
        this.target = target;
        SetPosition();
    }

    public void SetPosition()
    {
        if (target != null) Transform.Position = target.Position;
    }

    protected override void OnEnabled() => SetPosition();
    protected override void OnLateFrame() => SetPosition();
}

/// <summary>Keeps its object at the position of a target and turned like it.</summary>
public sealed class SimpleParentConstraint : Behaviour
{
    public Transform? target;

    public void SetTarget(Transform? target)
    {
        this.target = target;
        Follow();
    }

    protected override void OnEnabled() => Follow();
    protected override void OnLateFrame() => Follow();

    private void Follow()
    {
        if (target != null) (Transform.Position, Transform.Rotation) = (target.Position, target.Rotation);
    }
}

/// <summary>Shows the mirror image of an object.</summary>
public sealed class MirrorObject : Behaviour
{
    private static readonly int _worldToMirror = Shader.Id("_WorldToMirror");

    public Transform? objectInFrontOfMirror;

    /// <summary>The plane of the mirror, whose upper side reflects.</summary>
    public Renderer? mirrorPlane;

    /// <summary>Mirroring turns the faces of a mesh inwards, so their order is reversed.</summary>
    protected override void OnStarted()
    {
        if (Get<MeshFilter>()?.Mesh is { } own) own.Triangles = [.. own.Triangles.Reverse()];
    }

    protected override void OnFrame()
    {
        if (mirrorPlane == null) return;
        var plane = mirrorPlane.Transform;
        if (Matrix4x4.Invert(plane.LocalToWorld, out var toMirror)) Get<Renderer>()?.SharedMaterial?.Set(_worldToMirror, toMirror);
        if (objectInFrontOfMirror is not { } shown) return;
        var behind = plane.ToLocal(shown.Position);
        (Transform.LocalScale, Transform.Rotation) = (-shown.LocalScale, Turn.About(plane.Up, 180) * shown.Rotation);
        Transform.Position = plane.ToWorld(behind with { Y = -behind.Y });
    }
}

/// <summary>Moves its object to the place where the object with the given name is seen. If that one belongs to the interface, the place in the scene behind it is used.</summary>
public sealed class MoveToObjectByName : Behaviour
{
    public string objectName = "";
    public Camera? optionalLocalCamera;

    public void TryMove()
    {
        if (SceneObject.Find(objectName) is not { } found) return;
        // The interface lies on the near plane of the screen, where no camera draws anything, so the object is moved further away.
        var at = found.Transform is RectTransform shown && found.GetInParents<Canvas>(true) != null ? new Vector3(shown.OnScreen().Center, 0) : found.Transform.Position;
        Transform.Position = optionalLocalCamera == null ? at : optionalLocalCamera.ScreenToWorld(at with { Z = optionalLocalCamera.WorldToScreen(Transform.Position).Z });
    }

    protected override void OnEnabled() => TryMove();
}

/// <summary>Creates a copy of a template each time its object appears.</summary>
public sealed class InstantiatePrefab : Behaviour
{
    public SceneObject? Prefab;

    /// <summary>The place of the copy; null for this object's own place.</summary>
    public Transform? SpawnTransform;

    /// <summary>The targets that the copy follows: the first with its position only, the second also with its rotation.</summary>
    public Transform? PositionConstrainTarget, ParentConstrainTarget;
    public bool ParentUnderSpawnTransform, ResetScale, ResetPosition;

    protected override void OnEnabled()
    {
        if (SpawnTransform == null) SpawnTransform = Transform;
        if (Prefab == null) return;
        var copy = Clone(Prefab).Transform;
        (copy.Position, copy.Rotation) = (SpawnTransform.Position, SpawnTransform.Rotation);
        if (ParentUnderSpawnTransform) copy.SetParent(SpawnTransform);
        if (PositionConstrainTarget != null) copy.GetOrAddComponent<SimplePositionConstraint>().SetTarget(PositionConstrainTarget);
        if (ParentConstrainTarget != null) copy.GetOrAddComponent<SimpleParentConstraint>().SetTarget(ParentConstrainTarget);
        if (ResetScale) Transform.LocalScale = Vector3.One;
        if (ResetPosition) Transform.LocalPosition = default;
    }
}

/// <summary>Creates particles, which come from the whole surface of a body if there is one.</summary>
public sealed class SpawnParticles : Behaviour
{
    public ParticleSystem? ParticleSystemPrefab;
    public Renderer? SpawnMeshRenderer;
    public float NormalOffset;
    private ParticleSystem? _particleSystem;

    public void SpawnFromMesh(Renderer meshRenderer)
    {
        SpawnMeshRenderer = meshRenderer;
        Spawn();
    }

    public void Spawn()
    {
        if (ParticleSystemPrefab == null) return;
        _particleSystem = Clone(ParticleSystemPrefab, Transform);
        if (SpawnMeshRenderer != null) SetSpawnFromMeshRenderer(SpawnMeshRenderer);
        _particleSystem.SceneObject.SetActive(true);
    }

    public void SetSpawnFromMeshRenderer(Renderer meshRenderer)
    {
        if (_particleSystem != null) _particleSystem.Shape = new() { Kind = "Mesh", Mesh = meshRenderer, NormalOffset = NormalOffset };
    }

    protected override void OnStarted() => Spawn();
}
