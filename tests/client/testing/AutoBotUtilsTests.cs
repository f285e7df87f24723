/*
 * Checks the helpers an automatic player uses to see which page is open and to answer popups,
 * against real menus in a simulated world. The constructor loads the texts from the folder above
 * the game's content. Each test then begins a QuestsPage and lets the world run before it looks at
 * a result.
 */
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
        // Stepped by hand to count the frames: the wait takes 31 although the page is open
        // already, and the limit of 100 keeps an endless wait from hanging the test.
        var (wait, frames) = (AutoBotUtils.WaitForScreenOpened(menus.heroDetails), 0);
        for (; !wait.IsOver() && frames < 100; frames++) _world.Step();
        Assert.Equal(31, frames);
        menus.viewCommandExecutor.ToHome(true);
        _world.Wait(2);
        Assert.False(AutoBotUtils.IsScreenOpened(menus.heroDetails));
    }

    [Fact]
    public void WhatWaitsForAnAnswerGetsOne()
    {
        var menus = new QuestsPage().Begin(QuestsPage.New);
        List<string> answers = [];
        menus.messagePopup.Get()!.Show("Well?", cancel: true, () => answers.Add("ok"));
        menus.genericMessagePopup.Get()!.Show(null, null, null, Button("no"), Button("yes"));
        _world.Wait(2);
        // One popup is answered per pass, the message first with its ok, then the generic one with
        // the button passed last.
        for (var i = 0; i < 2; i++)
        {
            Assert.True(AutoBotUtils.DismissPopup(menus));
            _world.Wait(2);
        }
        Assert.False(AutoBotUtils.DismissPopup(menus));
        Assert.Equal(["ok", "yes"], answers);

        GenericMessagePopup.ButtonConfig Button(string answer) => new() { OnButtonTapped = () => answers.Add(answer) };
    }
}
