using Engine;
using KalnMeta;

namespace KalnClient;

public delegate void OnEnhancementConfirmed(int tierIndex, int nodeIndex, Vector3 enhancementSourcePosition);

public sealed partial class ShowMachinesOfWarCampaignViewCommand
{
    /// <summary>How things stood when a battle began, so that the map can show what it has changed.</summary>
    /// <param name="CurrentNodeOrBattleIndex">A node where the run has a map, else a battle of the tier.</param>
    public sealed record BeforeBattleData(
        int CurrentNodeOrBattleIndex, int CurrentBattleStars, int CurrentAmountOfUnitShards, int CurrentTotalStars, MachineOfWarMapNodeState? MapNodeState, bool Raided);
}
