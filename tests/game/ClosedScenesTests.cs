using Engine;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

public class ClosedScenesTests
{
    [Fact, Trait("Category", "Slow")]
    public void MaintenanceAndAFullDiskEndWithATapAndAForcedUpdateDoesNot()
    {
        using var world = GameWorld.Open();
        var errors = GameWorld.ListErrors(world);
        var content = GameContent.Load(Folders.Content);
        LocalPlayer player = new(content, null);
        MadeUpPlayer.WinBattles(player, 2);
        KalnApplication.Open(content, player);
        Assert.NotNull(NewPlayerTests.Await(world, "UI/Tabs_Home"));
        foreach (var close in (Action[])[Loader.LoadMaintenance, Loader.LoadDiskFull])
        {
            close();
            NewPlayerTests.Tap(world, "UI/GameIsOpen_TryAgain");
            Assert.NotNull(NewPlayerTests.Await(world, "UI/Tabs_Home"));
        }

        Loader.LoadForceClientUpdate(ForceUpdateReason.Global, "2.4");
        Assert.NotNull(NewPlayerTests.Await(world, "UI/QuitGamePopup_QuitButton"));
        Loader.LoadMeta();
        Assert.NotNull(NewPlayerTests.Await(world, "UI/QuitGamePopup_QuitButton"));
        Assert.Equal(nameof(KalnScene.ForceClientUpdate), Scenes.Active.Name);
        Assert.Empty(errors);
    }
}
