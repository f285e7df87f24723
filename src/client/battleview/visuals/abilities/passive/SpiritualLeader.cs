using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The decoy appears at once, while its followers arrive on foot.</summary>
[Shows(TriggeredAbilityType.SpiritualLeader)]
public sealed class SpiritualLeaderVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        if (GetGroupMessage(GroupType.SpiritualLeader_SummonDecoy) is { } decoy) yield return Summon(Arrival.Growing, decoy);
        yield return Summon(Arrival.FromAround);
    }
}
