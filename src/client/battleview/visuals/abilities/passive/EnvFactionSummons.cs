using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>They come at the very beginning, and wait until a screen that covers the battle is gone.</summary>
[Shows(TriggeredAbilityType.EnvFactionSummons)]
public sealed class EnvFactionSummonsVisuals() : SummoningVisuals(Arrival.FromSide, apart: 0)
{
    protected override IEnumerator Show()
    {
        yield return Utils.Flow.Wait.WaitWhileBattleObscured();
        yield return base.Show();
    }
}
