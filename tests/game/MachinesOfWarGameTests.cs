using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

public sealed class MachinesOfWarGameTests : IDisposable
{
    readonly GameContent _content = GameContent.Load(Folders.Content);

    public void Dispose() => TimeManager.SetTimeTravel(0, null);

    [Fact, Trait("Category", "Slow")]
    public void AMachineIsChosen()
    {
        using EventGame game = new(_content, "machines", nameof(MachinesOfWarEventGameModeButton));
        IMachinesOfWarEventProgression machines = game.Progression.MachinesOfWarEventProgression;
        game.Tap("UI/MoW_Event_Begin");
        game.Tap("UI/MoW_Event_StartConfirmationPopup_Button_Confirm");
        game.SeeRewards();
        Assert.Equal("belvoraOrdnanceBattery", machines.GetChosenUnit());
        machines.StartRun(0, null);
        game.SeeRewards();
        MenuSystems menus = Globals.Get().menuSystems;
        ShowMachinesOfWarCampaignViewCommand map = new(menus);
        menus.viewCommandExecutor.ShowMachinesOfWarEventBattlePreviewPopup(0, 0, map.SaveBeforeBattleData, map);
        game.Fight(start: "StartBattleWithMachine");
        Assert.Equal((1, 3), (machines.GetCurrentBattleIndex(0), machines.GetBattleProgress(0, 0)!.BattleLevelProgress.level!.stars));
        Assert.Empty(game.Errors);
    }
}
