/*
 * Plays two runs of the machines of war event in one EventGame by tapping buttons by name, and
 * reads the outcome from the progression. The first run wins the battle at node 0 and is ended by
 * hand; the second raids that node, hands out a gift and then loses and wins the battle at node 3.
 * The order of taps follows the screens, so a step left out strands the ones after it.
 */
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

public sealed class MachinesOfWarGameTests
{
    /// <summary>
    /// Confirm both begins the event and ends a run.
    /// </summary>
    private const string Confirm = "UI/MoW_Event_StartConfirmationPopup_Button_Confirm", Start = "StartBattleWithMachine";

    private readonly GameContent _content = GameContent.Load(Folders.Content);

    /// <summary>By taps: a machine is chosen and helps to win; the next run raids that battle, and loses one at first.</summary>
    [Fact, Trait("Category", "Slow")]
    public void WhatWasWonInOneRunIsRaidedInTheNextAndADefeatCanBeMadeGood()
    {
        using EventGame game = new(_content, "machines", nameof(MachinesOfWarEventGameModeButton));
        IMachinesOfWarEventProgression machines = game.Progression.MachinesOfWarEventProgression;
        IResourceProgression resources = game.Progression.resourceProgression;
        game.Tap("UI/MoW_Event_Begin");
        game.Tap(Confirm);
        game.SeeRewards();
        // No machine is tapped: confirming has chosen the first selectable one.
        string machine = machines.GetSelectableUnits()[0].unitId!;
        Assert.Equal(machine, machines.GetChosenUnit());
        BeginRun();
        game.Tap("NextStep");
        game.Fight(start: Start);
        game.SeeRewards();
        Assert.Equal(3, machines.GetStarProgress(0).Stars);
        game.Tap("UI/MoW_Event_Screen_Campaign_Button_End");
        game.Tap(Confirm);

        BeginRun();
        // Read after BeginRun has collected its rewards and before the raid, so the differences
        // below come from the raid alone.
        int tickets = resources.GetResourceAmount(ResourceType.raidTicket), shards = resources.GetResourceAmount(ResourceCategory.Shards, machine);
        game.Tap("NextStep");
        game.Tap("UI/BattlePreviewPopup_Raid");
        // Checked before the rewards are looked at: the ticket, the shard and the completed node
        // are booked by the tap itself.
        Assert.Equal(
            (tickets - 1, shards + 1, MachineOfWarMapNodeState.Completed),
            (resources.GetResourceAmount(ResourceType.raidTicket), resources.GetResourceAmount(ResourceCategory.Shards, machine), machines.GetNodeState(0)));

        game.SeeRewards();
        game.Tap("Way1");
        game.Tap($"ButtonPortrait_{machines.GetAvailableUnits(0, null).MaxBy(it => it.Power)!.UnitModel.Id}");
        game.Tap("UI/MoW_Map_Gift_Confirm");
        game.SeeRewards();
        game.Tap("NextStep");
        game.Tap("UI/BattlePreviewPopup_Battle");
        // A defeat offers Retry, which leads back to the same start button; the victory in the
        // second round offers Continue.
        foreach (var (end, then) in new[] { (BattleEndReason.EnemyWon, "Retry"), (BattleEndReason.PlayerWon, "Continue") })
        {
            game.Tap(Start);
            // It is lent, and yet can do all that it was chosen for.
            game.End(end, views => Assert.Equal((machine, 2), (views.GetAllMachineViews().Single().UnitId, views.GetAllMachineViews().Single().Abilities.Count)));
            // The node must stay open after the defeat and be completed only by the victory.
            Assert.Equal(end == BattleEndReason.PlayerWon, machines.GetNodeState(3) == MachineOfWarMapNodeState.Completed);
            game.Tap(then);
        }
        game.SeeRewards();
        Assert.Empty(game.Errors);

        // Leads from the event screen into a new run and makes sure that it is on tier 0, whose
        // nodes the test asks for.
        void BeginRun()
        {
            game.Tap("UI/MoW_Event_ToMap");
            game.Tap("NextStep");
            game.Tap("NextStep");
            game.SeeRewards();
            Assert.Equal(0, machines.GetCurrentTier());
        }
    }
}
