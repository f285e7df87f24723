using System.Collections;
using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>A turret turns, and what carries it stays as it is. Whoever has none turns himself.</summary>
[Shows(ActiveAbilityType.TovrenHalsk_NormalAttack)]
public sealed class Brem_TovrenHalskBossAttackVisuals : SpecialNormalAttackVisuals
{
    private const string Turret = "Turret", TurretParent = "TurretParent";
    private static readonly Curve _speedCurve = new((0, 0), (0.2f, 0.08f), (0.8f, 0.92f), (1, 1));

    /// <summary>Seconds: for a degree, and for the shortest turn.</summary>
    [FromView] public float DurationPerAngle = 0.004f, MinDuration = 0.35f;

    protected override IEnumerator TurnToTarget(WeaponVisualConfig weapon)
    {
        if (GetInitialTarget() is not { } target || GetTurretParent() is not { } turret) return base.TurnToTarget(weapon);
        var way = Turn.Towards((target.Position - turret.Position) with { Y = 0 });
        var angle = float.RadiansToDegrees(2 * MathF.Acos(MathF.Min(1, MathF.Abs(Quaternion.Dot(way, turret.Rotation)))));
        return Utils.Actions.Rotate.WaitForTransformRotationTowardsInitialTarget(turret, MathF.Max(MinDuration, DurationPerAngle * angle), _speedCurve, correctForHandedness: true);
    }

    /// <summary>Clips move the turret itself, so it turns on something of its own.</summary>
    private Transform? GetTurretParent()
    {
        if (Caster.IsNullOrDisposed()) return null;
        if (Caster.GetVisualElement(TurretParent) is { } known) return known.Transform;
        if (Caster.GetVisualElement(Turret)?.Transform is not { } turret) return null;
        var made = new SceneObject(TurretParent);
        made.Transform.SetParent(turret.Parent, false);
        turret.SetParent(made.Transform, false);
        Caster.AddVisualElement(TurretParent, made);
        return made.Transform;
    }
}
