using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>One shot, and all around it are pounded.</summary>
[Shows(TriggeredAbilityType.PoundThemToDust_Attack)]
public sealed class PoundThemToDust_AttackVisuals : DelayedAbilityVisuals
{
    protected override IEnumerator Show()
    {
        var shelled = Utils.Board.Tiles.GetTilesFromMessages(HitTargets).FindAll(tile => tile != null);
        if (shelled.Count > 0) yield return Throw(Utils.Board.Tiles.GetTileClosestToCenter(shelled));
        yield return Bombard(0);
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
