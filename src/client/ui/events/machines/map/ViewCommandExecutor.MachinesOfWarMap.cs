using KalnMeta;

namespace KalnClient;

// The map of a tier in a machines of war event
public sealed partial class ViewCommandExecutor
{
    public void ShowMachinesOfWarApplyEnhancementPopup(int nodeIndex, OnEnhancementConfirmed onConfirmed) => new ShowMachinesOfWarApplyEnhancementPopupCommand(menus).Execute(nodeIndex, onConfirmed);

    /// <summary>Opens the chests that the run has reached one after the other, or only that of a node or battle.</summary>
    /// <param name="postAction">Called after the last chest, or at once when there is none.</param>
    /// <returns>Whether there was a chest to open.</returns>
    public bool TryClaimMachinesOfWarCampaignChests(int? nodeOrBattleIndex, Action? postAction)
    {
        if (MachinesOfWar.GetCurrentTier() is { } tier)
            foreach (var (place, chest) in GetDueChests(tier))
            {
                if (nodeOrBattleIndex is { } asked && asked != place) continue;
                if ((MachinesOfWar.IsV2() ? MachinesOfWar.ClaimTieredChestV2(place) : MachinesOfWar.ClaimTieredChest(place)) is not { } loot) continue;
                ShowChestUnlock(chest.ChestId, loot.Rewards, KalnChestScreen.Style.FlyInChestAndWaitForOpening, new()
                {
                    OnOneShotFinishedHiding = _ =>
                    {
                        if (nodeOrBattleIndex == null) TryClaimMachinesOfWarCampaignChests(null, postAction);
                        else postAction?.Invoke();
                    },
                });
                return true;
            }
        postAction?.Invoke();
        return false;
    }

    /// <summary>The chests that can be opened, with their node, or with their battle in a tier without a map.</summary>
    private IEnumerable<(int Place, BattleChest Chest)> GetDueChests(int tier) => MachinesOfWar.IsV2()
        ? MachinesOfWar.GetAllMapNodes(tier).Where(it => it.MapNodeType == MapNodeType.chest).Select(it => (it.NodeIndex, State: MachinesOfWar.GetBattleChestV2(tier, it.NodeIndex)))
            .Where(it => it.State is { MapNodeState: MachineOfWarMapNodeState.Available, BattleChest.Collected: false }).Select(it => (it.NodeIndex, it.State!.BattleChest))
        : MachinesOfWar.GetBattleChests(tier).Where(it => !it.Value.Collected && it.Key < MachinesOfWar.GetCurrentBattleIndex(tier)).OrderBy(it => it.Key).Select(it => (it.Key, it.Value));
}
