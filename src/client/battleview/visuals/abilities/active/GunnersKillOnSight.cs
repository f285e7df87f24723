using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>All guns sweep over the targets and back.</summary>
[Shows(TriggeredAbilityType.GunnersKillOnSight_Attack)]
public sealed class GunnersKillOnSight_AttackVisuals : DelayedAbilityVisuals
{
    public float ArcTime = 0.4f;
    protected override IEnumerator Show() => Rake(ArcTime, returns: true);
}

[Shows(ActiveAbilityType.GunnersKillOnSight)]
public sealed class GunnersKillOnSightVisuals : AimAbilityVisuals
{
    /// <summary>The seconds for one degree, and for the shortest turn.</summary>
    public float DurationPerAngle = 0.004f, MinDuration = 0.35f;

    /// <summary>The targets are those in front of the vehicle, so a turret that points elsewhere first turns back.</summary>
    protected override IEnumerator TurnToAim() => GetTurretParent() is not { } turret ? base.TurnToAim() : Utils.Actions.Rotate.WaitForTransformRotationTowardsAngle(
        turret, Caster.Transform.Angles.Y, MathF.Max(MinDuration, DurationPerAngle * DegreesBetween(Caster.Transform.Rotation, turret.Rotation)), TurretPace, correctForHandedness: true);
}
