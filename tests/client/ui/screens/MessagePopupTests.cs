using Engine;

namespace KalnClient.Tests;

public sealed class MessagePopupTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    [Fact]
    public void AnAnswerMayLeadToTheNextQuestionInTheSamePopup()
    {
        var popup = new QuestsPage().Begin(QuestsPage.New).messagePopup.Get()!;
        List<string> heard = [];
        popup.SubscribeOneShotToFinishedHiding(_ => heard.Add("gone"));
        popup.Show("First", okCallback: () => popup.Show("Second", cancel: true, okCallback: () => heard.Add("yes"), cancelCallback: () => heard.Add("no")));
        _world.Wait();
        _world.Tap("UI/UI_Message_Popup_Button_Okay");
        Assert.False(popup.IsHidden());
        _world.Tap("UI/UI_Message_Popup_Button_Cancel");
        Assert.True(popup.IsHidden());
        Assert.Equal(["no", "gone"], heard);
    }

    [Fact]
    public void AMessageThatCannotBeClosedLeavesTheBackKeyToItsButton()
    {
        var menus = new QuestsPage().Begin(QuestsPage.New);
        var (popup, isClosed) = (menus.genericMessagePopup.Get()!, false);
        menus.viewCommandExecutor.ShowSimpleMessagePopup("UI/AfterDefeat_First", () => isClosed = true);
        _world.Wait();
        ((BackButtonManager)menus.BackButtonManager).HandleOnBackButtonDown();
        _world.Wait();
        Assert.False(popup.IsHidden());
        _world.Tap("UI/UI_Message_Popup_Button_Okay");
        Assert.Equal((true, true), (popup.IsHidden(), isClosed));
    }

    /// <summary>Open popups go with their scene, and take no keys with them.</summary>
    [Fact]
    public void TheBackKeyWorksAfterASceneThatEndedWithAnOpenPopup()
    {
        var menus = new QuestsPage().Begin(QuestsPage.New);
        menus.messagePopup.Get()!.Show("Anything");
        _world.Wait();
        Scenes.Load("Empty");
        _world.Wait();
        // What waits for a player who comes home would take the key.
        menus.viewCommandExecutor.ToHome(false);
        _world.Wait();
        ((BackButtonManager)menus.BackButtonManager).HandleOnBackButtonDown();
        _world.Wait();
        _world.Tap("UI/UI_Message_Popup_Button_Cancel");
        Assert.Equal((true, false), (menus.messagePopup.Get()!.IsHidden(), menus.home.Get()!.IsHidden()));
    }
}
