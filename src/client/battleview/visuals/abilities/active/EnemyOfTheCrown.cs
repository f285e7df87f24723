using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The units that will attack are lit, the target is marked, and then they attack.</summary>
[Shows(ActiveAbilityType.EnemyOfTheCrown)]
public sealed class EnemyOfTheCrownVisuals : CurseAbilityVisuals
{
    public float AttackDelay = 0.15f;

    protected override IEnumerator Show()
    {
        foreach (var call in GetGroupMessages(GroupType.User_UseAbility))
            if (Utils.Board.Units.Get(call.EntityId, skipPendingUnits: true) is { IsDisposed: false } called) BattleFeel.Mended(called, Element);
        yield return base.Show();
        yield return Utils.Flow.Wait.WaitForSeconds(AttackDelay);
    }
}
