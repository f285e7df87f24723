/*
 * Drives message popups inside a simulated world: a page is begun, a popup is shown, then taps on
 * named buttons or the back key follow, and lists or counters filled by the callbacks tell which
 * answers were given. The tests share the field _world, yet xUnit builds a new instance for each
 * test case, so no popup survives from one case into the next. Showing comes first, then a wait
 * that lets the popup appear, and only then an answer.
 */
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
        // The second question is shown from inside the first one's callback, while the popup is
        // still dealing with the tap. It has to stay open with the new buttons instead of hiding
        // afterwards.
        popup.Show("First", okCallback: () => popup.Show("Second", cancel: true, okCallback: () => heard.Add("yes"), cancelCallback: () => heard.Add("no")));
        _world.Wait();
        _world.Tap("UI/UI_Message_Popup_Button_Okay");
        Assert.False(popup.IsHidden());
        _world.Tap("UI/UI_Message_Popup_Button_Cancel");
        Assert.True(popup.IsHidden());
        // The order matters: had the popup finished hiding between the two questions, the one-shot
        // subscription would have fired early and "gone" would stand before "no".
        Assert.Equal(["no", "gone"], heard);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void TheBackKeyGivesTheOnlyAnswer(bool isSimple)
    {
        var menus = new QuestsPage().Begin(QuestsPage.New);
        KalnBasePopup popup = isSimple ? menus.genericMessagePopup.Get()! : menus.messagePopup.Get()!;
        var answers = 0;
        if (isSimple) menus.viewCommandExecutor.ShowSimpleMessagePopup("UI/AfterDefeat_First", () => answers++);
        else menus.messagePopup.Get()!.Show("UI/AfterDefeat_First", okCallback: () => answers++, blocking: true);
        _world.Wait();
        // Nobody answers for the player.
        Assert.False(menus.BackButtonManager.TryToCloseAllPopupsByPressingBackButtonForAll());
        // The attempt to close everything returns false and must not run the callback on its way.
        // The real key press below then gives the answer exactly once.
        Assert.Equal(0, answers);
        ((BackButtonManager)menus.BackButtonManager).HandleOnBackButtonDown();
        _world.Wait();
        Assert.Equal((true, 1), (popup.IsHidden(), answers));

        // Of two it can't know which is meant.
        menus.messagePopup.Get()!.Show("UI/AfterDefeat_First", cancel: true, blocking: true);
        _world.Wait();
        ((BackButtonManager)menus.BackButtonManager).HandleOnBackButtonDown();
        _world.Wait();
        // With a cancel button there are two possible answers, so the key leaves the blocking
        // popup open.
        Assert.False(menus.messagePopup.Get()!.IsHidden());
    }

    [Theory, InlineData(true), InlineData(false)]
    public void TheSecondOfTwoQuickTapsAnswersNothing(bool isSimple)
    {
        var (menus, answers) = (new QuestsPage().Begin(QuestsPage.New), 0);
        if (isSimple) menus.viewCommandExecutor.ShowSimpleMessagePopup("UI/AfterDefeat_First", () => answers++);
        else menus.viewCommandExecutor.ShowMessagePopup("UI/AfterDefeat_First", () => answers++, showCancel: true);
        // The popup is only 0.2 seconds old at the first tap, which therefore must not count. The
        // next tap does, so the counter reads 0 and then 1.
        _world.Wait(0.2f);
        _world.Tap("UI/UI_Message_Popup_Button_Okay");
        Assert.Equal(0, answers);
        _world.Tap("UI/UI_Message_Popup_Button_Okay");
        Assert.Equal(1, answers);
    }

    /// <summary>
    /// Without a cancel button the back key counts as having read the message, so the callback runs
    /// once; with one it doesn't run at all.
    /// </summary>
    [Theory, InlineData(false, 1), InlineData(true, 0)]
    public void WhoeverClosesAMessageWithoutAChoiceHasReadIt(bool showCancel, int read)
    {
        var (menus, heard) = (new QuestsPage().Begin(QuestsPage.New), 0);
        menus.viewCommandExecutor.ShowMessagePopup("UI/AfterDefeat_First", () => heard++, showCancel);
        _world.Wait();
        ((BackButtonManager)menus.BackButtonManager).HandleOnBackButtonDown();
        // No wait comes before this check, so the callback has to run within the key handling
        // itself.
        Assert.Equal(read, heard);
    }

    /// <summary>Open popups go with their scene, and take no keys with them.</summary>
    [Fact]
    public void TheBackKeyWorksAfterASceneThatEndedWithAnOpenPopup()
    {
        var menus = new QuestsPage().Begin(QuestsPage.New);
        menus.messagePopup.Get()!.Show("Anything");
        _world.Wait();
        // The popup is left open on purpose, so that a leftover registration for the back key
        // would show up below.
        Scenes.Load("Empty");
        _world.Wait();
        // What waits for a player who comes home would take the key.
        menus.viewCommandExecutor.ToHome(false);
        _world.Wait();
        ((BackButtonManager)menus.BackButtonManager).HandleOnBackButtonDown();
        _world.Wait();
        // At home the key is expected to bring up a question. Declining it hides the popup and
        // leaves the home screen in place.
        _world.Tap("UI/UI_Message_Popup_Button_Cancel");
        Assert.Equal((true, false), (menus.messagePopup.Get()!.IsHidden(), menus.home.Get()!.IsHidden()));
    }
}
