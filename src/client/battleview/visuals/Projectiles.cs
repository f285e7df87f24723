#nullable disable annotations // looks and sounds are optional
using Engine;

namespace KalnClient;

/// <summary>Where an effect is placed.</summary>
public enum CreateObjectPosition
{
    CasterBase = 0,
    CasterWeaponTip = 1,
    CasterHead = 2,
    CasterChest = 3,
    TargetBase = 4,
    TargetWeaponTip = 5,
    TargetHead = 6,
    TargetChest = 7,
}

/// <summary>How one projectile is launched.</summary>
public sealed class ProjectileInfo
{
    public UnitViewPivotPoint StartingPivot = UnitViewPivotPoint.WeaponTip;
    public UnitViewPivotPoint TargetPivot = UnitViewPivotPoint.Chest;

    /// <summary>The hit effect takes the direction of the flight.</summary>
    public bool AlignHitToProjectileDirection;
    public float ObjectToInstantiateOnImpactScale = 1;

    /// <summary>How far the point of impact may be off: centre and half extents.</summary>
    public Box Spread;

    /// <summary>Seconds before the launch.</summary>
    public float Delay;
    public Quaternion? OverrideInitialRotation;
}

/// <summary>What a projectile effect looks and sounds like.</summary>
public sealed class ProjectileAnimationEventConfig : Behaviour
{
    public AProjectile ProjectilePrefab;
    public SoundEvent SoundToPlayOnStart, SoundToPlayOnImpact;
    public SceneObject ObjectToInstantiateOnStart, ObjectToInstantiateOnImpact;

    public override string ToString() =>
        $"[ProjectileAnimationEventConfig ProjectilePrefab: {ProjectilePrefab?.SceneObject.Name}, ObjectToInstantiateOnStart: {ObjectToInstantiateOnStart?.Name}, ObjectToInstantiateOnImpact: {ObjectToInstantiateOnImpact?.Name} ]";
}

public abstract class AProjectile : Behaviour;

/// <summary>Flies from target to target.</summary>
public class MultiTargetProjectile : AProjectile;
