using Engine;

namespace KalnClient.Tests;

public sealed class AutoBotUtilsTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public AutoBotUtilsTests() => ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
    public void Dispose() => _world.Dispose();

    [Fact]
    public void APageIsOpenOnceItIsSeen()
    {
        var menus = new QuestsPage().Begin(QuestsPage.New);
        Assert.Equal((false, false), (AutoBotUtils.IsScreenOpened(menus.heroDetails), menus.heroDetails.IsInstantiated()));
        menus.navigation.ToHeroDetails(menus.Player.UnitProgression.GetUnlockedUnits(), 0);
        _world.Wait(2);
        Assert.True(AutoBotUtils.IsScreenOpened(menus.heroDetails));
        menus.viewCommandExecutor.ToHome(true);
        _world.Wait(2);
        Assert.False(AutoBotUtils.IsScreenOpened(menus.heroDetails));
    }
}
