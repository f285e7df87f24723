using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Only the turret turns to the target. A unit without one turns completely.</summary>
[Shows(ActiveAbilityType.TovrenHalsk_NormalAttack)]
public sealed class Brem_TovrenHalskBossAttackVisuals : SpecialNormalAttackVisuals
{
    /// <summary>The seconds for one degree, and for the shortest turn.</summary>
    public float DurationPerAngle = 0.004f, MinDuration = 0.35f;

    protected override IEnumerator TurnToTarget(WeaponVisualConfig weapon)
    {
        if (GetInitialTarget() is not { } target || GetTurretParent() is not { } turret) return base.TurnToTarget(weapon);
        var way = Turn.Towards((target.Position - turret.Position) with { Y = 0 });
        return Utils.Actions.Rotate.WaitForTransformRotationTowardsInitialTarget(
            turret, MathF.Max(MinDuration, DurationPerAngle * DegreesBetween(way, turret.Rotation)), TurretPace, correctForHandedness: true);
    }
}
