using Engine;

namespace KalnClient;

// Behaviours of particle systems that their settings can't express

/// <summary>Ends particles that have fallen below a height, and can create another effect there.</summary>
public sealed class ParticleHeightLifetime : Behaviour
{
    /// <summary>The height in the world at which particles end.</summary>
    public float killHeight;

    /// <summary>The seconds that a particle still lives below that height.</summary>
    public float remainingLife;
    public SceneObject? instantiateOnKill;
    private Particle[] _particles = [];
    private ParticleSystem? _ps;

    protected override void OnStarted()
    {
        if ((_ps = Get<ParticleSystem>()) == null) return;
        _ps.Space = ParticleSpace.World;
        _particles = new Particle[_ps.Max];
    }

    protected override void OnFixedStep()
    {
        if (_ps == null) return;
        var count = _ps.Read(_particles);
        for (var i = 0; i < count; i++)
        {
            if (_particles[i].Position.Y > killHeight) continue;
            _particles[i].Life = MathF.Min(_particles[i].Life, remainingLife);
            if (instantiateOnKill != null) EffectPool.Get(instantiateOnKill, _particles[i].Position, Quaternion.Identity);
        }
        _ps.Write(_particles, count);
    }
}

/// <summary>Shows the same picture of a sheet on all particles.</summary>
public sealed class ParticleTextureSheet : Behaviour
{
    /// <summary>The number of the picture, counted from 0.</summary>
    public int frameProperty;
    public int tileX = 8, tileY = 4;
    public Material? defaultMaterial;

    public float GetFrame() => frameProperty / (tileX * tileY - 1f);

    protected override void OnStarted()
    {
        if (Get<ParticleSystem>() is not { } particles) return;
        particles.Sheet = (tileX, tileY, GetFrame());
        if (defaultMaterial != null) particles.SharedMaterial = defaultMaterial;
    }
}

/// <summary>Chooses a random rate for new particles.</summary>
public sealed class PSRandomRate : Behaviour
{
    public ParticleSystem? particleSystem;
    public float minRate = 1, maxRate = 10;

    protected override void OnStarted()
    {
        if (particleSystem != null) particleSystem.Rate = (minRate, maxRate);
    }
}

/// <summary>Plays a sound each time the object appears, except on a button that can't be tapped.</summary>
public sealed class OnEnableSoundEvent : Behaviour
{
    public SoundEvent? soundEvent;

    public void PlaySound(SoundEvent? soundEvent) => SoundPlayer.Instance?.PlaySfx(soundEvent);

    protected override void OnEnabled()
    {
        if (Get<Button>() is not { Interactable: false }) PlaySound(soundEvent);
    }
}

/// <summary>Lets an effect fly behind a projectile in an arc that bends to a side and wavers.</summary>
public sealed class ProjectileEffects : Behaviour
{
    private const float Ahead = 75;

    public bool UseArc = true, ScaleOverHeight, UseHorizontalArc, ScaleWithDistance, UseNoise, overrideColor;
    public float ArcHeight, ScaleAtTopHeight = 1.5f, NoiseFrequency = 1, NoiseScale = 1;

    /// <summary>The least and the greatest distance by which the effect bends to a side.</summary>
    public Vector2 MaxMinSpread = new(1, 2);
    public AProjectile? SourceProjectile;
    public Color color;
    private Vector3 _startingPosition, _targetPosition, _initialScale;
    private float _spread, _side, _totalDistance, _seed;
    private bool _isInit;

    public void Init()
    {
        if (SourceProjectile == null || SourceProjectile.GetTarget() is var target && target.LengthSquared() < 1e-10f) return;
        (_isInit, _targetPosition, _startingPosition, _initialScale) = (true, target, SourceProjectile.Transform.Position, Transform.LocalScale);
        (_spread, _seed) = (Rng.Range(MaxMinSpread.X, MaxMinSpread.Y), Rng.Range(0, 1000f));
        if (overrideColor) foreach (var trail in GetInChildren<TrailRenderer>()) trail.Color = new((0, color), (1, color.WithAlpha(0)));
        var (way, ahead) = (_targetPosition - _startingPosition, Transform.Forward);
        var angle = float.RadiansToDegrees(MathF.Atan2(Vector3.Cross(ahead, way).Y, Vector3.Dot(ahead, way)));
        _side = MathF.Abs(angle) < Ahead ? Rng.Value() < 0.5f ? -1 : 1 : angle > 0 ? -1 : 1;
    }

    /// <summary>The height in the arc: 0 at both ends, 1 half-way.</summary>
    public float CalculateNormalizedHeight(Vector3 position, Vector3 startPosition, Vector3 endPosition)
    {
        var (behind, left) = (Vector3.Distance(startPosition, position), Vector3.Distance(endPosition, position));
        if (behind + left == 0) return 0;
        _totalDistance = behind + left;
        return behind * left * 4 / (_totalDistance * _totalDistance);
    }

    public static float CalculateArcOffset(float normalizedHeight, float arcHeight) => normalizedHeight * arcHeight;

    protected override void OnLateFrame()
    {
        if (!_isInit) Init();
        if (!_isInit) return;
        var height = CalculateNormalizedHeight(SourceProjectile!.Transform.Position, _startingPosition, _targetPosition);
        Vector3 offset = default;
        if (UseArc && ScaleOverHeight) Transform.LocalScale = _initialScale * (1 + (ScaleAtTopHeight - 1) * Math.Clamp(height, 0, 1));
        if (UseHorizontalArc) offset.X += height * _spread * _side * (ScaleWithDistance ? _totalDistance : 1);
        if (UseNoise)
        {
            var (u, v) = (NoiseFrequency * (offset.X + 50 * _seed), NoiseFrequency * offset.Z);
            offset += new Vector3(Maths.Perlin(u, v), 0, Maths.Perlin(2 * u, 2 * v)) * (height * NoiseScale);
        }
        var up = UseArc ? Vector3.Transform(new(0, CalculateArcOffset(height, ArcHeight), 0), Quaternion.Inverse(SourceProjectile.Transform.Rotation)) : default;
        Transform.LocalPosition = offset + up;
    }

    protected override void OnDisabled()
    {
        _isInit = false;
        GetInChildren<TrailRenderer>().FirstOrDefault()?.Clear();
    }
}
