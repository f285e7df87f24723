using System.Collections;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>All guns, there and back over everything in sight.</summary>
[Shows(TriggeredAbilityType.GunnersKillOnSight_Attack)]
public sealed class GunnersKillOnSight_AttackVisuals : DelayedAbilityVisuals
{
    [FromView] public float ArcTime = 0.4f;
    protected override IEnumerator Show() => Rake(ArcTime, returns: true);
}

[Shows(ActiveAbilityType.GunnersKillOnSight)]
public sealed class GunnersKillOnSightVisuals : AimAbilityVisuals
{
    /// <summary>Seconds: for a degree, and for the shortest turn.</summary>
    [FromView] public float DurationPerAngle = 0.004f, MinDuration = 0.35f;

    /// <summary>All that lies ahead is in sight, so a turret that looks elsewhere swings back there first.</summary>
    protected override IEnumerator TurnToAim() => GetTurretParent() is not { } turret ? base.TurnToAim() : Utils.Actions.Rotate.WaitForTransformRotationTowardsAngle(
        turret, Caster.Transform.Angles.Y, MathF.Max(MinDuration, DurationPerAngle * DegreesBetween(Caster.Transform.Rotation, turret.Rotation)), TurretPace, correctForHandedness: true);
}
