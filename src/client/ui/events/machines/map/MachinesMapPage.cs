/*
 * Puts a made-up player at chosen points of a machine's run and shows the map there, in some
 * states with an enhancement popup on top. Begin selects a machine, starts the run and plays it
 * forward with Take, which completes one node at a time through the event's own methods. TakeRoad
 * instead rewrites the event's data for a tier without a map, so it needs the run that Begin has
 * started.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The map of a tier in a machines of war event, from its first node to its chest.</summary>
public sealed class MachinesMapPage : MenuPage
{
    public const string Start = "Before a run", Battle = "A battle is next", Fork = "A fork", Won = "A battle was won", Later = "With gifts", Heal = "A gift for the wounded", Gift = "A gift for some",
        Rest = "A gift for all", Friends = "A gift that comes along", Fallen = "A gift for the fallen", End = "The last battle was won", Joins = "The machine joins", Road = "A road without forks";

    public override string Name => "machinesmap";

    /// <summary>
    /// Begin counts steps taken, whereas the popup wants a node's index. With forks these differ,
    /// as with 3 steps and node 5. The popup command shows nothing if the index has no enhancement
    /// in the current tier, so both numbers must fit the configured map.
    /// </summary>
    protected override (string, Action<MenuSystems>)[] States =>
    [
        (Start, menus => Begin(menus, -1)),
        (Battle, menus => Begin(menus, 0)),
        (Fork, menus => Begin(menus, 1)),
        (Won, menus => Begin(menus, 1, isLastNew: true)),
        (Later, menus => Begin(menus, 6)),
        (Heal, menus =>
        {
            Begin(menus, 3);
            menus.viewCommandExecutor.ShowMachinesOfWarApplyEnhancementPopup(5, (_, _, _) => { });
        }),
        (Gift, menus =>
        {
            Begin(menus, 1);
            menus.viewCommandExecutor.ShowMachinesOfWarApplyEnhancementPopup(1, (_, _, _) => { });
        }),
        (Rest, menus =>
        {
            Begin(menus, 5);
            menus.viewCommandExecutor.ShowMachinesOfWarApplyEnhancementPopup(7, (_, _, _) => { });
        }),
        (Friends, menus =>
        {
            Begin(menus, 5, tier: 1);
            menus.viewCommandExecutor.ShowMachinesOfWarApplyEnhancementPopup(7, (_, _, _) => { });
        }),
        (Fallen, menus =>
        {
            // Dead heroes come from the battles that Take completes. Without such a battle before
            // it, a popup for the fallen would have nobody to list.
            Begin(menus, 3, tier: 1);
            menus.viewCommandExecutor.ShowMachinesOfWarApplyEnhancementPopup(5, (_, _, _) => { });
        }),
        (End, menus => Begin(menus, 7, isLastNew: true)),
        (Joins, menus => Begin(menus, 1, isLastNew: true, parts: 38)),
        (Road, menus =>
        {
            // Begin has to come first, because TakeRoad changes the current run and the selected
            // machine's data. It has already shown the map, so the map is shown again with the
            // changed data.
            Begin(menus, 0);
            TakeRoad(7);
            menus.MachinesOfWarMap.Execute(0);
        }),
    ];

    /// <param name="steps">How many battles and enhancements of the run are done; negative when no run has begun.</param>
    /// <param name="isLastNew">Whether the map has not shown the last step yet.</param>
    /// <param name="parts">How many of the machine's shards the player has.</param>
    private void Begin(MenuSystems menus, int steps, bool isLastNew = false, int tier = 0, int parts = 0)
    {
        Grow();
        MadeUpPlayer.BeginLiveEvent(Player, "machines", 2);
        var machines = Player.Progression.MachinesOfWarEventProgression;
        // A machine must be chosen before the shards are added, since they are booked under its
        // id.
        machines.SelectUnit(machines.GetSelectableUnits()[0].unitId!, null);
        Player.Services.Settle();
        Player.Progression.resourceProgression.AddResourceLocally(ResourceCategory.Shards, machines.GetChosenUnit()!, parts, ignoreResourceCap: true);
        if (steps >= 0) machines.StartRun(tier, null);
        Player.Services.Settle();
        // The next node is looked up in each round, because every step changes which nodes are
        // available. At a fork the first available one in the list is taken. There must be at
        // least as many steps on the way as asked for, or Find returns null.
        for (var i = 0; i < steps; i++) Take(menus, machines, machines.GetAllMapNodes(tier).Find(it => machines.GetNodeState(it.NodeIndex) == MachineOfWarMapNodeState.Available)!, isLastNew && i == steps - 1, tier);
        if (parts == 0) MadeUpPlayer.Claim(Player.Progression);
        menus.MachinesOfWarMap.Execute(tier);
    }

    private void Take(MenuSystems menus, IMachinesOfWarEventProgression machines, MachineOfWarMapNode node, bool isNew, int tier)
    {
        // Only living heroes can be used. The slices below throw when too few are left: healing
        // needs one, a general enhancement two.
        var heroes = machines.GetAvailableUnits(tier, null).FindAll(it => it.RemainingHealth > 0).ConvertAll(it => it.UnitModel.Id);
        if (node.MapNodeType == MapNodeType.incursionEnhancement)
        {
            var type = machines.GetEnhancementConfig(tier, node.NodeIndex)!.Type;
            if (type == MachineOfWarEventEnhancementType.Heal) machines.ApplyHealEnhancement(heroes[..1], tier, node.NodeIndex);
            else if (type == MachineOfWarEventEnhancementType.Resurrect) machines.ApplyResurrectEnhancement([], tier, node.NodeIndex);
            else machines.ApplyGenericEnhancement(heroes[..2], tier, node.NodeIndex);
            return;
        }
        // Saved before the battle, so that the map can compare stars and shards with the result.
        // Enhancements have returned above, so isNew has no effect on them.
        if (isNew) menus.MachinesOfWarMap.SaveBeforeBattleData(new(
            node.NodeIndex, 0, Player.Progression.resourceProgression.GetResourceAmount(ResourceCategory.Shards, machines.GetChosenUnit()!), machines.GetStarProgress(tier).Stars ?? 0,
            MachineOfWarMapNodeState.Available, Raided: false));
        machines.StartBattle(node.NodeIndex, new());
        // After each battle two heroes are wounded and one is dead.
        machines.CompleteBattle(
            new(new(), Placeholder.Of<IBattleStatisticQuery>(), [.. heroes.Take(3).Select((id, i) => new BattleEndHealthDto { unitId = id, startHP = 100, remainingHP = i * 40 })], [], []),
            BattleOutcome.Win, false, machines.GetCurrentLiveEventId()!.Value, node.NodeIndex, tier, 3 - node.NodeIndex % 2, false);
    }

    /// <summary>Uses a tier without a map, which servers can still send.</summary>
    private void TakeRoad(int won)
    {
        const int Battles = MachinesOfWarEventProgression.BATTLES_PER_TIER;
        Player.Progression.MachinesOfWarEventProgression.GetVisibleLiveEvent(out _, out var module);
        // The battles of the map serve as models for those of the road. At least five are needed,
        // because they are repeated with i % 5.
        var (track, known) = (module!.mowConfig!.mows!.Find(it => it.unitId == module.selectedUnitId)!, module.battleConfigForSelectedMowV2![0].battles!);
        module.selectedUnitEventVersion = 1;
        module.battleConfigForSelectedMow =
        [
            new()
            {
                // Ids are written with two digits, so i = 4 gives "05". The chests below refer to
                // these ids, which is why the format must stay the same in both places.
                battles = [.. Enumerable.Range(0, Battles).Select(i => new LinearBattleLevelConfigurationDto
                {
                    battleId = $"{i + 1:00}", boardId = known[i % 5].boardId, enemies = known[i % 5].enemies, loot = known[i % 5].loot, spawnpoints = 5, difficultyMultiplier = 100,
                })],
            },
        ];
        (track.tierChestBattleIds, track.tiers![0].chests) = (["05", "10", "15"], [new("chestMachine1"), new("chestMachine1"), new("chestMachine2")]);
        // With 7 battles won, indexes 0 to 6 are completed with 3 and 2 stars in turn, and the
        // others have none. The completed index is therefore 6, one less than the number won.
        module.currentRun!.levels = [.. Enumerable.Range(0, Battles).Select(i => new BattleLevelProgressDto { level = new() { stars = i < won ? 3 - i % 2 : 0 }, enemies = [], completed = i < won })];
        (module.currentRun.completedBattleIndex, module.currentRun.claimedTieredRewards) = (won - 1, [0]);
    }
}
