/*
 * Offers the chests of a machine's tiers, claims them and keeps the bonus on what is collected. On
 * a linear track a battle index is turned into a chest index through tierChestBattleIds, while on
 * a map the node index itself serves as the chest index. Both ways of claiming end in Claim, which
 * records the index in claimedTieredRewards of the current run, rolls the loot and tells the
 * server. The loot then passes CheckRewardsForBonusPayouts, which can start the bonus that
 * GetResourceBonusAmount reads.
 */
using KalnCore;

namespace KalnMeta;

public sealed partial class MachinesOfWarEventProgression
{
    /// <param name="chestIndex">The index of the battle or, where there is a map, of the node.</param>
    private bool IsTieredChestCollected(int chestIndex) => Module?.currentRun?.claimedTieredRewards?.Contains(chestIndex) == true;

    /// <summary>
    /// Gives null outside a run and for a battle that has no chest.
    /// </summary>
    public ChestId? GetBattleChest(int tierIndex, int battleIndex)
    {
        if (GetCurrentTier() is not { } tierOfRun || GetEventConfigForSelectedUnit() is not { } track) return null;
        return GetChestId(track, tierOfRun, GetChestIndexFromBattleIndex(battleIndex, track, GetAllBattleConfigs(tierIndex)));
    }

    /// <summary>
    /// Works without a run too, and then shows each chest as not collected. The keys are battle
    /// indices, and a battle without a chest has no entry.
    /// </summary>
    public Dictionary<int, BattleChest> GetBattleChests(int tierIndex)
    {
        Dictionary<int, BattleChest> chests = [];
        List<LinearBattleLevelConfigurationDto> battles = GetAllBattleConfigs(tierIndex);
        if (battles.Count == 0 || GetEventConfigForSelectedUnit() is not { } track) return chests;
        for (int i = 0; i < battles.Count; i++)
        {
            int index = GetChestIndexFromBattleIndex(i, track, battles);
            if (GetChestId(track, tierIndex, index) is { } chest) chests[i] = new(chest, _productProgression.GetChestType(chest), IsTieredChestCollected(index));
        }
        return chests;
    }

    /// <summary>
    /// The position of the battle's id in tierChestBattleIds is the chest index: with b3 and b7
    /// listed, the battle b7 gives 1. A battle that is out of range or not listed gives -1.
    /// </summary>
    private static int GetChestIndexFromBattleIndex(int battleIndex, MowEventTrackConfigDto track, List<LinearBattleLevelConfigurationDto> battleConfigs) =>
        battleConfigs.ElementAtOrDefault(battleIndex) is { } battle ? track.tierChestBattleIds?.IndexOf(battle.battleId!) ?? -1 : -1;

    /// <summary>
    /// Accepts the -1 of GetChestIndexFromBattleIndex, which fails the range check and gives null.
    /// </summary>
    private static ChestId? GetChestId(MowEventTrackConfigDto track, int tierIndex, int chestIndex) =>
        track.tiers?.ElementAtOrDefault(tierIndex)?.chests is { } chests && chestIndex >= 0 && chestIndex < chests.Count ? chests[chestIndex] : null;

    public LootResult? ClaimTieredChest(int battleIndex)
    {
        if (GetCurrentTier() is not { } tier || GetEventConfigForSelectedUnit() is not { } track) return null;
        int index = GetChestIndexFromBattleIndex(battleIndex, track, GetAllBattleConfigs(tier));
        // Stops before Claim, which would otherwise record -1 as a collected chest.
        if (index == -1)
        {
            _logger.LogError($"MOWE claim chest: Failed to find chest index for battleIndex: {battleIndex}");
            return null;
        }
        return Claim(index, GetBattleChest(tier, battleIndex));
    }

    // Chests on maps

    public MachineOfWarChestState? GetBattleChestV2(int tierIndex, int nodeIndex)
    {
        if (GetMapNode(tierIndex, nodeIndex) is not { } node) return null;
        if (node is MowEventChestNodeDto { chestId: var chest })
        {
            return new(new(chest, _productProgression.GetChestType(chest), IsTieredChestCollected(nodeIndex)), GetNodeState(nodeIndex));
        }
        ReportWrongType(tierIndex, nodeIndex, MapNodeType.chest, node.type);
        return null;
    }

    /// <summary>
    /// The position found is passed on as the node index, which works because GetMapNode picks
    /// nodes by position too.
    /// </summary>
    public MachineOfWarChestState? GetFinalBattleChestV2(int tierIndex)
    {
        int last = GetMap(Module, tierIndex).FindLastIndex(node => node.type == MapNodeType.chest);
        return last == -1 ? null : GetBattleChestV2(tierIndex, last);
    }

    /// <summary>
    /// Only a node in the state Available is claimed; for any other the answer is null and nothing
    /// is sent to the server.
    /// </summary>
    public LootResult? ClaimTieredChestV2(int nodeIndex) =>
        GetCurrentTier() is { } tier && GetBattleChestV2(tier, nodeIndex) is { MapNodeState: MachineOfWarMapNodeState.Available } chest
            ? Claim(nodeIndex, chest.BattleChest.ChestId)
            : null;

    /// <summary>A chest that was claimed is checked here, because a second tap must not open it again.</summary>
    private LootResult? Claim(int chestIndex, ChestId? chestId)
    {
        if (!GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out MachinesOfWarEventModuleData? module)) return null;
        if (module.currentRun is not { } run || IsTieredChestCollected(chestIndex)) return null;
        return _services.Claim(
            random =>
            {
                (run.claimedTieredRewards ??= []).Add(chestIndex);
                if (chestId is not { } chest) return null;
                LootResult result = _lootProgression.AddResourceBonusAmount(
                    _productProgression.GetChestLootResult(random, chest, LootSource.MachinesOfWar), LootSource.MachinesOfWar);
                CheckRewardsForBonusPayouts(result.Rewards);
                return result;
            },
            (_, seed) => _gameEventService.ClaimMachineOfWarEventTieredChest(liveEvent.liveEventId, chestIndex, _questEvents.ClaimQuestChanges(), seed));
    }

    // The bonus on what is collected for the machine

    public int GetNumBonusPayouts() => Module?.ecBonusPayouts ?? 0;

    /// <summary>
    /// The bonus is matched by resource id and time, not by resourceType, and goes only to loot of
    /// this event; otherwise the amount is 0.
    /// </summary>
    public int GetResourceBonusAmount(ResourceType? resourceType, string? resourceId, LootSource lootSource) =>
        lootSource == LootSource.MachinesOfWar && Module?.ecBonus is { } bonus && bonus.CurrentlyAppliesTo(resourceId, _timeSource) ? bonus.amount ?? 0 : 0;

    public int GetXpBonusAmount(string xpId, LootSource lootSource) => 0;
    public void OnPreResourceApplied(ResourceType resourceType) { }

    private void CheckRewardsForBonusPayouts(List<LootReward> lootRewards) => CheckRewardsForBonusPayouts([.. lootRewards.Select(loot => loot.Reward).OfType<Reward>()]);

    /// <summary>Checks whether rewards contain the resource that the event's bonus raises; several in one list count once.</summary>
    private void CheckRewardsForBonusPayouts(List<Reward> rewards)
    {
        if (!GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out MachinesOfWarEventModuleData? module)) return;
        if (rewards.Exists(reward => reward.ResourceCategory == ResourceCategory.Shards && reward.Id == module.selectedUnitId)) module.ecBonusPayouts++;
        // Of several bonus rewards in one list the last one counts.
        if (rewards.FindLast(reward => reward.Id == EC_BONUS_REWARD_ID) is not { } bonus) return;
        // The bonus lasts as long as the active time slot, so without both ends of the slot none
        // is set.
        if (liveEvent.activeTimeSlot is not { start: { } start, end: { } end }) return;
        // Replaces a running bonus instead of adding to it: after 5 and then 10 the amount is 10.
        // The machine's id serves as resourceId, since its shards carry that id.
        module.ecBonus = new() { amount = bonus.Amount, resourceId = module.selectedUnitId, validFrom = EventCurrencyTimeSlot.ToText(start), validUntil = EventCurrencyTimeSlot.ToText(end) };
    }
}
