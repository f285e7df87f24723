using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>A single shot hits all units around the impact.</summary>
[Shows(TriggeredAbilityType.PoundThemToDust_Attack)]
public sealed class PoundThemToDust_AttackVisuals : DelayedAbilityVisuals
{
    private const float RockingDuration = 0.6f, RockingStrength = 9;

    /// <summary>The seconds for turning the turret.</summary>
    public float Duration = 0.5f;

    /// <summary>If there is a turret, only this part turns.</summary>
    protected override IEnumerator TurnToAim() => FindGround() is not { } aim || GetTurretParent() is not { } turret
        ? base.TurnToAim() : Utils.Actions.Rotate.WaitForTransformRotation(Caster, turret, aim, Duration, TurretPace, correctForHandedness: true);

    protected override IEnumerator Show()
    {
        if (FindGround() is { } aim)
        {
            Utils.Flow.Wait.StartManagedCoroutine(Rock(aim));
            yield return Throw(aim);
        }
        if (GetTurretParent() is { } turret) Utils.Flow.Wait.StartManagedCoroutine(TurnBack(turret));
        yield return Bombard(0);
    }

    private TileView? FindGround()
    {
        // Tiles without a unit are hit, too.
        List<TileView> shelled = [.. Utils.Board.Tiles.GetTilesFromMessages(HitTargets).Where(tile => tile != null), .. GetMissed()];
        return shelled.Count > 0 ? Utils.Board.Tiles.GetTileClosestToCenter(shelled) : null;
    }

    /// <summary>Returns the turret to its place. The whole vehicle turns for its other weapons, and would aim past its target otherwise.</summary>
    private IEnumerator TurnBack(Transform turret)
    {
        var start = turret.LocalRotation;
        return AbilityVisualsUtils.MoveActions.Over(Duration, share =>
        {
            if (turret != null) turret.LocalRotation = Quaternion.Slerp(start, Quaternion.Identity, TurretPace.At(share));
        });
    }

    /// <summary>The recoil shakes the vehicle.</summary>
    private IEnumerator Rock(TileView aim)
    {
        if (Caster.IsNullOrDisposed()) yield break;
        var (body, rest) = (Caster.ContainerTransform, Caster.ContainerTransform.Rotation);
        var ahead = Turn.Towards((aim.Position - body.Position) with { Y = 0 });
        yield return AbilityVisualsUtils.MoveActions.Over(RockingDuration, share =>
        {
            if (Caster.IsNullOrDisposed()) return;
            // It leans back at once and sways until it stands still.
            var lean = RockingStrength * MathF.Sin(share * 3 * MathF.PI) * (1 - share);
            body.Rotation = ahead * Turn.About(Vector3.UnitX, -lean) * Quaternion.Inverse(ahead) * rest;
        });
        if (!Caster.IsNullOrDisposed()) body.Rotation = rest;
    }
}

/// <summary>A hit, which is followed by an attack on the ground around.</summary>
[Shows(ActiveAbilityType.PoundThemToDust)]
public sealed class PoundThemToDustVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        if (RootGroup.GetGroupMessage(group => group.Type == GroupType.Ability_Power && group.EntityId == RootGroup.EntityId) is { } attack)
            yield return Utils.Flow.Execute.ExecuteAndWaitForMessages(attack);
        yield return Aim();
    }
}
