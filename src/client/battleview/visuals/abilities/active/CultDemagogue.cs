using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The decoy appears at once, while its followers arrive on foot.</summary>
[Shows(ActiveAbilityType.CultDemagogue)]
public sealed class CultDemagogueVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        if (GetGroupMessage(GroupType.CultDemagogue_SummonDecoy) is { } decoy) yield return Summon(Arrival.Growing, decoy);
        yield return Summon(Arrival.FromAround, apart: 0);
    }
}
