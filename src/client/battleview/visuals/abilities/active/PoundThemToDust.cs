using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>One shot, and all around it are pounded.</summary>
[Shows(TriggeredAbilityType.PoundThemToDust_Attack)]
public sealed class PoundThemToDust_AttackVisuals : DelayedAbilityVisuals
{
    private const float RockingDuration = 0.6f, RockingStrength = 9;

    protected override IEnumerator Show()
    {
        // The ground is pounded as well when everybody has left it.
        List<TileView> shelled = [.. Utils.Board.Tiles.GetTilesFromMessages(HitTargets).Where(tile => tile != null), .. GetMissed()];
        if (shelled.Count > 0 && Utils.Board.Tiles.GetTileClosestToCenter(shelled) is { } aim)
        {
            Utils.Flow.Wait.StartManagedCoroutine(Rock(aim));
            yield return Throw(aim);
        }
        yield return Bombard(0);
    }

    /// <summary>So heavy a shot throws back whatever carries the cannon.</summary>
    private IEnumerator Rock(TileView aim)
    {
        if (Caster.IsNullOrDisposed()) yield break;
        var (body, rest) = (Caster.ContainerTransform, Caster.ContainerTransform.Rotation);
        var ahead = Turn.Towards((aim.Position - body.Position) with { Y = 0 });
        yield return AbilityVisualsUtils.MoveActions.Over(RockingDuration, share =>
        {
            if (Caster.IsNullOrDisposed()) return;
            // Back at once, and then it sways until it stands again.
            var lean = RockingStrength * MathF.Sin(share * 3 * MathF.PI) * (1 - share);
            body.Rotation = ahead * Turn.About(Vector3.UnitX, -lean) * Quaternion.Inverse(ahead) * rest;
        });
        if (!Caster.IsNullOrDisposed()) body.Rotation = rest;
    }
}

/// <summary>A strike, and the ground around will follow.</summary>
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
