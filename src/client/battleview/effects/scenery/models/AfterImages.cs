using Art;
using Engine;

namespace KalnClient;

/// <summary>Leaves fading images of a unit where it has just been, in the pose that it had there. Images are reused.</summary>
public sealed class SpawnAfterImage : Behaviour
{
    private const float Apart = 0.8f;

    /// <summary>The images a second while the component is switched on and the unit moves.</summary>
    public float rate = 30;

    /// <summary>The material of the images.</summary>
    public Material Material = Materials.Spirit(Element.Plasma);

    private readonly List<AfterImage> _images = [];
    private float _waited;
    private Vector3 _last;

    /// <summary>Returns the component of a unit, creating it on first use. It is switched off at first.</summary>
    internal static SpawnAfterImage? Of(AUnitView? unit, Element element)
    {
        if (unit?.PooledView is not { } view || unit.IsDisposed) return null;
        if (view.unitContainer.Get<SpawnAfterImage>() is not { } it)
        {
            it = view.unitContainer.Add<SpawnAfterImage>();
            it.Enabled = false;
        }
        it.Material = Materials.Spirit(element);
        return it;
    }

    public void SpawnSingleAfterImage()
    {
        foreach (var body in GetInChildren<SkinnedMeshRenderer>())
        {
            var image = _images.Find(static it => !it.IsSeen);
            if (image == null) _images.Add(image = new SceneObject("AfterImage").Add<AfterImage>());
            image.Show(body, Material);
        }
    }

    protected override void OnEnabled() => (_waited, _last) = (1 / rate, new(float.MaxValue));

    protected override void OnLateFrame()
    {
        _waited += BattleTime.DeltaTime;
        if (_waited < 1 / rate || Vector3.Distance(Transform.Position, _last) < Apart) return;
        (_waited, _last) = (0, Transform.Position);
        SpawnSingleAfterImage();
    }

    protected override void OnDestroyed()
    {
        foreach (var image in _images) if (image != null) Destroy(image.SceneObject);
    }
}

/// <summary>A copy of a unit's body that no longer moves.</summary>
internal sealed class AfterImage : Behaviour
{
    private const float Seconds = 0.4f, Strength = 0.75f, LastingStrength = 0.4f;
    private static readonly int _alpha = Shader.Id("_Alpha");

    private SkinnedMeshRenderer _body = null!;
    private float _age;

    public bool IsSeen => SceneObject.ActiveSelf;

    /// <summary>Creates a lasting image of a unit at rest. It is visible while its object is switched on.</summary>
    public static SceneObject? Stay(AUnitView? unit, Element element, Vector3 at)
    {
        if (unit?.PooledView is not { } view || unit.IsDisposed) return null;
        var all = new SceneObject("LeftBehind");
        // The unit may be playing its reaction to a hit, which must not be kept in the image.
        var rigs = view.unitContainer.GetInChildren<UnitRig>();
        var pose = rigs.SelectMany(rig => rig.Bones).Select(bone => (bone, bone.LocalPosition, bone.LocalRotation)).ToArray();
        foreach (var rig in rigs) rig.Relax();
        foreach (var body in view.unitContainer.GetInChildren<SkinnedMeshRenderer>())
        {
            var image = new SceneObject("Image").Add<AfterImage>();
            image.Show(body, Materials.Spirit(element));
            image._body.Block[_alpha] = LastingStrength;
            image.Enabled = false;
            image.Transform.SetParent(all.Transform);
        }
        foreach (var (bone, position, rotation) in pose) (bone.LocalPosition, bone.LocalRotation) = (position, rotation);
        all.Transform.Position = at - unit.Position;
        all.SetActive(false);
        return all;
    }

    public void Show(SkinnedMeshRenderer source, Material material)
    {
        while (_body.Bones.Length < source.Bones.Length)
        {
            var bone = new SceneObject("Bone").Transform;
            bone.SetParent(Transform, false);
            _body.Bones = [.. _body.Bones, bone];
        }
        Transform.Position = source.Transform.Position;
        for (var i = 0; i < source.Bones.Length; i++)
        {
            var (from, to) = (source.Bones[i], _body.Bones[i]);
            (to.Position, to.Rotation, to.LocalScale) = (from.Position, from.Rotation, from.WorldScale);
        }
        (_body.Mesh, _body.SharedMaterial, _age) = (source.Mesh, material, 0);
        Fade();
        SceneObject.SetActive(true);
    }

    protected override void OnCreated() => _body = SceneObject.Add<SkinnedMeshRenderer>();

    protected override void OnFrame()
    {
        _age += BattleTime.DeltaTime;
        Fade();
        if (_age >= Seconds) SceneObject.SetActive(false);
    }

    private void Fade() => _body.Block[_alpha] = Strength * MathF.Max(0, 1 - _age / Seconds);
}
