using Engine;
using KalnCore;

namespace KalnClient;

// Cloth, plants and tentacles that bend and wave

/// <summary>Stretches a chain of bones towards a point and lets it waver. The effect grows from the root to the tip.</summary>
public sealed class StretchBoneChain : Behaviour
{
    public Transform? TargetControl;

    /// <summary>The bones from the root to the tip, each the child of the one before.</summary>
    public List<Transform> Bones = [];

    /// <summary>How much more the tip follows than the root.</summary>
    public float WeightFalloff = 2;

    /// <summary>The strength of the whole effect, from 0 to 1.</summary>
    public float OverallEffectWeight = 1;

    /// <summary>The length of the chain at rest. A chain that is stretched further wavers less.</summary>
    public float RestLength = 1;
    public float NoiseFrequency = 1, NoiseSpeed = 0.1f, NoiseScale = 1;

    /// <summary>The noise for each bone, from 0 at the root to 1 at the tip.</summary>
    public Curve NoiseScaleOverChain = Curve.Linear(0, 1);
    private float[] _noiseScalePerBone = [];
    private Vector3[] _places = [];
    private Transform? _boneChainRoot;

    public void Init()
    {
        if (Bones.Count == 0)
        {
            KalnViewLogger.Log("Bones count is 0!", LogTopic.BattleVisuals, LogLevel.Error);
            return;
        }
        _boneChainRoot = Bones[0];
        (_noiseScalePerBone, _places) = (new float[Bones.Count], new Vector3[Bones.Count]);
        for (var i = 0; i < Bones.Count; i++)
        {
            _noiseScalePerBone[i] = NoiseScaleOverChain.At(i / (float)Bones.Count);
            if (i > 0 && Bones[i].Parent != Bones[i - 1]) KalnViewLogger.Log("Bone-chain is not ordered correctly!", LogTopic.BattleVisuals, LogLevel.Error);
        }
    }

    protected override void OnStarted() => Init();
    protected override void OnLateFrame() => DistributeBones();

    public void DistributeBones()
    {
        if (TargetControl == null || _boneChainRoot == null) return;
        OverallEffectWeight = Math.Clamp(OverallEffectWeight, 0, 1);
        var (root, way, count) = (_boneChainRoot.Position, TargetControl.Position - _boneChainRoot.Position, Bones.Count);
        var (length, now) = (way.Length(), Clock.Now);
        if (length <= 1e-5f) way = default;
        var wavers = OverallEffectWeight * Math.Clamp(length / RestLength, 0, 1) * 2 * NoiseScale;
        for (var i = 0; i < count; i++)
        {
            var follows = Math.Clamp(OverallEffectWeight * MathF.Pow((i + 1f) / count, WeightFalloff), 0, 1);
            var noise = Maths.Perlin(NoiseFrequency * i + now * NoiseSpeed, NoiseFrequency * i * now * NoiseSpeed) - 0.5f;
            var aside = wavers * noise * _noiseScalePerBone[i];
            _places[i] = Vector3.Lerp(Bones[i].Position, root + way * i / count, follows) + new Vector3(aside, 0, aside);
        }
        for (var i = 0; i < count; i++)
        {
            Bones[i].Position = _places[i];
            if (i + 1 < count) Turn(Bones[i], _places[i + 1]);
        }
    }

    /// <summary>Points the whole chain at its control and stretches it along its own x axis.</summary>
    public void OrientChain()
    {
        if (TargetControl == null || _boneChainRoot == null) return;
        var length = Vector3.Distance(_boneChainRoot.Position, TargetControl.Position);
        _boneChainRoot.LocalScale = _boneChainRoot.LocalScale with { X = length / RestLength };
        Turn(_boneChainRoot, TargetControl.Position);
    }

    /// <summary>Points a bone at the next one. Bones lie along their x axis.</summary>
    private static void Turn(Transform bone, Vector3 next)
    {
        if (next == bone.Position) return;
        bone.LookAt(next);
        bone.Rotate(new(0, 90, 0));
    }
}

/// <summary>Lets an object bob and lean as if it drifted on waves.</summary>
public sealed class WaveDisplacement : Behaviour
{
    public float WaveLength = 1, WaveHeight = 1;

    public void ApplyWaveDisplacement()
    {
        var at = Clock.Now + (Transform.Parent?.Position.Z ?? 0) * MathF.Tau / WaveLength;
        Transform.Forward = Vector3.Normalize(new(WaveHeight * MathF.Sin(WaveHeight * at), -1, 0));
        Transform.LocalPosition = new(0, WaveHeight * MathF.Cos(at), 0);
    }

    protected override void OnLateFrame() => ApplyWaveDisplacement();
}

/// <summary>Deforms a mesh according to the angle at which the camera looks at the board, and moves other objects along with it.</summary>
public sealed class PerspectiveMorph : Behaviour
{
    /// <summary>The transforms of an object at both ends of the deformation.</summary>
    public sealed class DrivenTransformKeys
    {
        public Vector3 StartPos, EndPos;
    }

    /// <summary>The deformed mesh; null for the first one below this object.</summary>
    public SkinnedMeshRenderer? SkinnedMeshRenderer;

    /// <summary>Converts the distance to a weight from 0 to 100.</summary>
    public Curve BlendByDistanceCurve = new((0, 0), (1, 100));
    public List<Transform> DrivenTransforms = [];
    public List<DrivenTransformKeys> _drivenTransformKeys = [];
    public bool UseDrivenTransforms = true, UseAnimation, IsActive = true;
    public string BackwallAnimationStateName = "BackwallAnim";
    private SkinnedMeshRenderer? _skinnedMeshRenderer;
    private Camera? _targetCamera;
    private Animator? _animator;
    private int _backwallAnimationStateHash;

    public void Init()
    {
        _targetCamera = Camera.Main;
        _skinnedMeshRenderer = SkinnedMeshRenderer == null ? GetInChildren<SkinnedMeshRenderer>().FirstOrDefault() : SkinnedMeshRenderer;
        if (_skinnedMeshRenderer?.Mesh?.Shapes.Count != 1) Log.Write(LogKind.Warning, "Not one blendshape on mesh!");
    }

    public void InitAnimation()
    {
        (_animator, _backwallAnimationStateHash) = (Get<Animator>(), Animator.Hash(BackwallAnimationStateName));
        if (_animator == null) UseAnimation = false;
        else if (!_animator.Has(_backwallAnimationStateHash))
        {
            KalnViewLogger.Log("Animation state " + BackwallAnimationStateName + " not found on animator!", LogTopic.BattleVisuals, LogLevel.Info);
            UseAnimation = false;
        }
    }

    public float CalcGroundedDistance() => BattleParallaxAnimation.GetGroundedDistance(_targetCamera!, Transform);

    protected override void OnEnabled()
    {
        Init();
        InitAnimation();
    }

    protected override void OnFrame()
    {
        if (!IsActive) return;
        if (_targetCamera == null && (_targetCamera = Camera.Main) == null) return;
        var weight = BlendByDistanceCurve.At(CalcGroundedDistance());
        var share = weight / 100;
        _skinnedMeshRenderer?.SetBlend(0, weight);
        if (UseDrivenTransforms)
        {
            if (_drivenTransformKeys.Count != DrivenTransforms.Count) Log.Write(LogKind.Error, "Driven objects count does not match deformation keys amount. please set them up!");
            for (var i = 0; i < Math.Min(_drivenTransformKeys.Count, DrivenTransforms.Count); i++)
                DrivenTransforms[i].LocalPosition = Vector3.Lerp(_drivenTransformKeys[i].StartPos, _drivenTransformKeys[i].EndPos, Math.Clamp(share, 0, 1));
        }
        if (UseAnimation) _animator!.Play(_backwallAnimationStateHash, share);
    }
}

/// <summary>Moves the vanishing point of a camera away from the middle of the picture.</summary>
public sealed class OffsetVanishingPoint : Behaviour
{
    /// <summary>The offset, measured on the near plane of the camera.</summary>
    public float offsetX, offsetY;
    private Camera? _cam;

    /// <summary>Sets the offset. The camera keeps its field of view, also when the size of its window changes.</summary>
    public void SetVanishingPoint(Camera camera, Vector2 perspectiveOffset)
    {
        camera.Projection = null;
        var lens = camera.Lens;
        var (width, height) = (2 * camera.Near / lens.M11, 2 * camera.Near / lens.M22);
        var (left, bottom) = (-width / 2 - perspectiveOffset.X, -height / 2 - perspectiveOffset.Y);
        camera.Projection = PerspectiveOffCenter(left, left + width, bottom, bottom + height, camera.Near, camera.Far);
    }

    /// <summary>The projection for a rectangle on the near plane. Cameras look along their z axis.</summary>
    public static Matrix4x4 PerspectiveOffCenter(float left, float right, float bottom, float top, float near, float far) => new(
        2 * near / (right - left), 0, 0, 0, 0, 2 * near / (top - bottom), 0, 0,
        -(right + left) / (right - left), -(top + bottom) / (top - bottom), (far + near) / (far - near), 1, 0, 0, -2 * far * near / (far - near), 0);

    protected override void OnStarted() => _cam = Get<Camera>();

    protected override void OnFrame()
    {
        if (_cam is { Orthographic: false }) SetVanishingPoint(_cam, new(offsetX, offsetY));
    }
}
