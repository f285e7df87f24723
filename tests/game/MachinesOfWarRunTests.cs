using Engine;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

public sealed class MachinesOfWarRunTests
{
    private readonly GameContent _content = GameContent.Load(Folders.Content);

    /// <summary>By taps: through battles, a fork and gifts of each kind to the chest, and back to the tiers.</summary>
    [Fact, Trait("Category", "Slow")]
    public void ARunLeadsFromItsTierToItsChest()
    {
        const int MostSteps = 12, Tier = 1, Battles = 4;
        using EventGame game = new(_content, "machines", nameof(MachinesOfWarEventGameModeButton));
        IMachinesOfWarEventProgression machines = game.Progression.MachinesOfWarEventProgression;
        game.Tap("UI/MoW_Event_Begin");
        game.Tap("UI/MoW_Event_StartConfirmationPopup_Button_Confirm");
        game.SeeRewards();
        MenuSystems menus = Globals.Get().menuSystems;
        // The highest one stands above, out of sight.
        SceneObject.FindAll<MachinesOfWarEventTierWidget>().MaxBy(it => it.Transform.Position.Y)!.Get<Button>()!.Clicked.Send();
        game.Tap("NextStep");
        game.Tap("NextStep");
        game.SeeRewards();
        const string End = "UI/MoW_Event_StartConfirmationPopup_Button_Confirm";
        for (int step = 0; step < MostSteps && machines.GetAllMapNodes(Tier).Find(it => machines.GetNodeState(it.NodeIndex) == MachineOfWarMapNodeState.Available) is { } next; step++)
        {
            game.Tap(SceneObject.FindAll<MachinesOfWarEventChoiceWidget>().Length > 0 ? "Way1" : "NextStep");
            // What the map shows is followed by celebrations; the chest opens by itself, and then the run is over.
            if (next.MapNodeType == MapNodeType.incursionBattle) game.Fight(start: "StartBattleWithMachine", ends: game.Fought == Battles - 1 ? End : "UI/Tabs_Battle");
            else
            {
                if (menus.machinesOfWarEnhancement.Get()!.GetInChildren<HeroWidget>().FirstOrDefault(it => it.GetInParents<ScrollRect>() != null) is { } hero) game.Tap(hero.SceneObject.Name);
                game.Tap("UI/MoW_Map_Gift_Confirm");
                game.SeeRewards();
            }
        }
        Assert.Equal((Battles, RunStatus.BattlesCompleted), (game.Fought, machines.IsRunOver()));
        // The enemies of the last battle have brought one, too.
        Assert.Equal(2, game.Machines);
        Assert.Equal([MachineOfWarEventEnhancementType.HitBoost, MachineOfWarEventEnhancementType.Summons], machines.GetActiveEnhancements().Values.Select(it => it.Config.Type));
        game.Tap(End);
        game.Tap("UI/MoW_Event_ToMap");
        Assert.Empty(game.Errors);
    }
}
