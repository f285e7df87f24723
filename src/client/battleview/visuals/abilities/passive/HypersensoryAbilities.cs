using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>It steps aside, something that only looks like it stays behind, and it fires at whoever fell for that.</summary>
[Shows(TriggeredAbilityType.HypersensoryAbilities)]
public sealed class HypersensoryAbilitiesVisuals() : SummoningVisuals(Arrival.Growing)
{
    protected override IEnumerator Show()
    {
        yield return Teleport();
        yield return base.Show();
        yield return Salvo();
    }
}
