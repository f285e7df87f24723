using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The decoy is just there; whoever believes in it comes on foot.</summary>
[Shows(TriggeredAbilityType.SpiritualLeader)]
public sealed class SpiritualLeaderVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        if (GetGroupMessage(GroupType.SpiritualLeader_SummonDecoy) is { } decoy) yield return Summon(Arrival.Growing, decoy);
        yield return Summon(Arrival.FromAround);
    }
}
