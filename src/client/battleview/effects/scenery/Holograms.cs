/*
 * Moves decorations on a board without any input from the battle. BattleParallaxAnimation sets the
 * time of an animation anew in each frame from the distance between an object and a point on the
 * ground seen by the camera. ThroneHologramController waits for a set time, then has the current
 * ThroneHologram fade out, and only the callback of that fade brings in the next one.
 * PlayAnimationSyncedWithGameTime derives clip times from the shared clock, so objects need not
 * know of each other to stay in step.
 */
using Engine;
using KalnCore;

namespace KalnClient;

// Board decorations that move by themselves

/// <summary>Sets the time of a background animation by the distance of the camera.</summary>
public sealed class BattleParallaxAnimation : Behaviour
{
    public Curve BlendByDistanceCurve = Curve.Linear(0, 1);
    public bool IsActive = true;
    public string BackwallAnimationStateName = "BackwallAnim";
    public ClipPlayer? ParallaxAnimation;

    /// <summary>The object whose distance counts; null for this object.</summary>
    public Transform? DistanceTarget;
    private Camera? _targetCamera;
    private Animator? _animator;
    private int _backwallAnimationStateHash;

    public void Init()
    {
        _targetCamera = Camera.Main;
        KalnViewLogger.AddBreadcrumb(LogTopic.Camera, "BattleParallaxAnimation.Init");
        // Without an animator the hash stays unset, which does no harm because OnFrame then skips
        // the animator too.
        if ((_animator = Get<Animator>()) == null) return;
        _backwallAnimationStateHash = Animator.Hash(BackwallAnimationStateName);
        if (!_animator.Has(_backwallAnimationStateHash)) KalnViewLogger.Log("Animation state " + BackwallAnimationStateName + " not found on animator!", LogTopic.BattleVisuals, LogLevel.Info);
    }

    public float CalcGroundedDistance() => GetGroundedDistance(_targetCamera!, DistanceTarget == null ? Transform : DistanceTarget);

    /// <summary>The depth of an object in the picture, measured from the point where the lower left corner meets the ground.</summary>
    internal static float GetGroundedDistance(Camera camera, Transform target)
    {
        var ray = camera.ScreenRay(default);
        // Solves origin.Y + far * direction.Y = 0 for the ground at height 0: from height 10 with
        // a direction of -0.5, far is 20. A ray almost level with the ground would divide by
        // nearly zero, so the camera's own depth is used instead.
        var far = MathF.Abs(ray.Direction.Y) < 1e-6f ? 0 : -ray.Origin.Y / ray.Direction.Y;
        return MathF.Abs(target.Position.Z - (ray.Origin.Z + ray.Direction.Z * far));
    }

    protected override void OnEnabled() => Init();

    protected override void OnFrame()
    {
        // Looks for the main camera again while there is none. CalcGroundedDistance relies on this
        // check, as it takes the camera to be present.
        if (!IsActive || _targetCamera == null && (_targetCamera = Camera.Main) == null) return;
        _animator?.Play(_backwallAnimationStateHash, BlendByDistanceCurve.At(CalcGroundedDistance()));
        ParallaxAnimation?.Play();
    }
}

/// <summary>One of several holograms that are shown in turn.</summary>
public sealed class ThroneHologram : Behaviour
{
    private const float Seconds = 0.2f;

    public MeshAlphaAnimation? _fadeControl;

    public void FadeIn() => _fadeControl?.FadeIn(Seconds);

    public void FadeOut(Action onFadedOut)
    {
        // The callback must run even without a fade, or the controller would never show the next
        // hologram.
        if (_fadeControl == null) onFadedOut();
        else _fadeControl.FadeOut(Seconds, onFadedOut);
    }
}

/// <summary>Shows one hologram after the other, in random order.</summary>
public sealed class ThroneHologramController : Behaviour
{
    public List<ThroneHologram> HologramVariations = [];

    /// <summary>In seconds.</summary>
    public float MinChangeTime = 3, MaxChangeTime = 6;
    private float _changeToNextVariationTime;
    private ThroneHologram? _currentHologram;

    public void PickVariation()
    {
        // Set before the fade starts, so that OnFrame does not pick again in each frame while it
        // runs. At 10 seconds, a draw of 4 makes the next change due at 14.
        _changeToNextVariationTime = Clock.Now + Rng.Range(MinChangeTime, MaxChangeTime);
        if (_currentHologram is not { } before || before == null)
        {
            FadeInVariation();
            return;
        }
        before.FadeOut(() =>
        {
            // Comes before the next choice, which may fall on the same hologram and must then
            // leave it switched on.
            before.SceneObject.SetActive(false);
            FadeInVariation();
        });
    }

    public void FadeInVariation()
    {
        if (HologramVariations.RandomElementWithEngineRandom() is not { } hologram) return;
        _currentHologram = hologram;
        _currentHologram.SceneObject.SetActive(true);
        // Mirrors the hologram in about half of the cases, replacing whatever scale it had.
        _currentHologram.Transform.LocalScale = new(Rng.Value() <= 0.5f ? -1 : 1, 1, 1);
        _currentHologram.FadeIn();
    }

    protected override void OnStarted()
    {
        foreach (var hologram in HologramVariations) hologram.SceneObject.SetActive(false);
        // Makes the first change due at once.
        _changeToNextVariationTime = Clock.Now;
    }

    protected override void OnFrame()
    {
        if (Clock.Now >= _changeToNextVariationTime) PickVariation();
    }
}

/// <summary>Keeps the same clip on different objects in step.</summary>
public sealed class PlayAnimationSyncedWithGameTime : Behaviour
{
    public List<ClipPlayer> Animations = [];

    /// <summary>Whether the clips' own wrap modes are ignored.</summary>
    public bool OverrideWrapMode;
    public WrapMode WrapMode = WrapMode.Loop;

    public void SetGameTimeToAnimations()
    {
        foreach (var player in Animations)
        {
            foreach (var state in player.States)
            {
                if (OverrideWrapMode) state.Wrap = WrapMode;
                // At 7.5 seconds, a clip of 2 seconds is set to 1.5. An empty clip is left out, as
                // the remainder by zero is not a number.
                if (state.Clip.Length > 0) state.Time = Clock.Now % state.Clip.Length;
            }
            player.Play();
        }
    }

    protected override void OnEnabled() => SetGameTimeToAnimations();
}
