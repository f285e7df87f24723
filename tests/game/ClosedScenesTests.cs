using Engine;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

public class ClosedScenesTests
{
    [Fact, Trait("Category", "Slow")]
    public void MaintenanceEndsWithATapAndAForcedUpdateDoesNot()
    {
        using var world = GameWorld.Open();
        var errors = GameWorld.ListErrors(world);
        var content = GameContent.Load(Folders.Content);
        KalnApplication.Open(content, new(content, null));
        Assert.NotNull(NewPlayerTests.Await(world, "UI/Tabs_Home"));
        Loader.LoadMaintenance();
        NewPlayerTests.Tap(world, "UI/GameIsOpen_TryAgain");
        Assert.NotNull(NewPlayerTests.Await(world, "UI/Tabs_Home"));

        Loader.LoadForceClientUpdate(ForceUpdateReason.Global, "2.4");
        Assert.NotNull(NewPlayerTests.Await(world, "UI/QuitGamePopup_QuitButton"));
        Loader.LoadMeta();
        Assert.NotNull(NewPlayerTests.Await(world, "UI/QuitGamePopup_QuitButton"));
        Assert.Equal(nameof(KalnScene.ForceClientUpdate), Scenes.Active.Name);
        Assert.Empty(errors);
    }
}
