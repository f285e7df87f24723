using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The units come at the very beginning of the battle. They wait until no screen covers the board.</summary>
[Shows(TriggeredAbilityType.EnvFactionSummons)]
public sealed class EnvFactionSummonsVisuals() : SummoningVisuals(Arrival.FromSide, apart: 0)
{
    protected override IEnumerator Show()
    {
        yield return Utils.Flow.Wait.WaitWhileBattleObscured();
        yield return base.Show();
    }
}
