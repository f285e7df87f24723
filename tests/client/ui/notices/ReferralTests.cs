/*
 * Tests the popup in which players enter the code of a friend and see the friends they have
 * brought. Codes are pasted into the real input field, sending goes through a fake progression
 * that holds its answers back, and the list is opened with friends already there. What the player
 * reads is checked by the terms of the labels.
 */
using Engine;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class ReferralTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    [Fact]
    public void TheMessageOfAFriendCanBePastedWhole()
    {
        var menus = new ReferralPages().Begin(ReferralPages.Nobody);
        _world.Wait();
        menus.viewCommandExecutor.SharePlayerReferralCode();
        var input = SceneObject.FindAll<InputField>().Single(it => it.SceneObject.Name == "ReferralCode");
        // As it is seen on the screen, in capitals.
        foreach (var code in (string[])[menus.Player.ReferralProgression.FormattedReferralCode!, "KAL-7N-4RS"])
        {
            // The field cuts the code out of the sentence as soon as its text is set, so reading
            // it back gives the bare code, with its hyphens.
            input.Text = $"Hi! My code is {code}. It brings you gems.";
            Assert.Equal(code, input.Text);
        }
        // Nothing in here looks like a code, so the words stay as they were typed. The change of
        // state below must not overwrite them either.
        input.Text = "hello there, friend";
        // A friend may come further meanwhile.
        menus.playerReferralPopup.Get()!.HandleOnReferralStateChanged();
        Assert.Equal("hello there, friend", input.Text);
    }

    /// <summary>The line may have broken just then.</summary>
    [Fact]
    public void ACodeWithoutAnAnswerIsNotSentTwice()
    {
        var menus = new ReferralPages().Begin(ReferralPages.Nobody);
        List<Action<bool, ReferralPlayerInfo?>> sent = [];
        // The fake allows and accepts every code, so the popup gets as far as sending. It keeps
        // the callback, which is the third argument, and does not call it, as if the line were
        // dead.
        var referrals = Fake<IReferralProgression>.New().On(nameof(IReferralProgression.IsAllowedToRegister), _ => ReferralSubmitAllowed.Yes)
            .On(nameof(IReferralProgression.IsValidCode), _ => ReferralCodeStatus.Ok).On(nameof(IReferralProgression.RegisterInstallReferrer), arguments =>
            {
                sent.Add((Action<bool, ReferralPlayerInfo?>)arguments[2]!);
                return null;
            });
        menus.playerReferralPopup.Get()!.Init(referrals.Object, menus.Player.pvpProgression);
        // Both rounds end with the message that it took too long, but only the first one may send.
        // The second tap goes on waiting for the answer to the first.
        for (var i = 0; i < 2; i++)
        {
            _world.Tap("UI/PlayerReferral_Popup_Submit");
            // Time passes in twenty steps of one second, which is longer than the popup waits for
            // an answer.
            for (var second = 0; second < 20; second++) _world.Step(1);
            Assert.Equal("PromoCode/Redeem_TooLong", menus.genericMessagePopup.Get()!.GetInChildren<Localize>().First(it => it.Term.StartsWith("PromoCode", StringComparison.Ordinal)).Term);
            menus.genericMessagePopup.Get()!.ImmediatelyHide();
        }
        // Assert.Single returns the one callback, and calling it gives the refusal after all. The
        // popup still listens and tells that the code is invalid.
        Assert.Single(sent)(false, null);
        Assert.Contains(SceneObject.FindAll<Localize>(), it => it.Term == "UI/PlayerReferral_Popup_Submit_Flyout_InvalidCode");
    }

    [Fact]
    public void FriendsAreShownWithWhatTheyHaveBrought()
    {
        new ReferralPages().Begin(ReferralPages.Friends);
        _world.Wait();
        Assert.Equal(3, SceneObject.FindAll<PlayerReferralPlayerWidget>().Count(it => it.ActiveAndEnabled));
        // Whoever has used a code is told so.
        Assert.False(SceneObject.FindAll<InputField>().Single(it => it.SceneObject.Name == "ReferralCode").Interactable);
        // The field is locked, but the button still takes taps, so that it can say why nothing
        // more can be sent.
        _world.Tap("UI/PlayerReferral_Popup_Submit");
        Assert.Contains(SceneObject.FindAll<Localize>(), it => it.Term == "UI/PlayerReferral_Popup_Submit_Flyout_AlreadySubmitted");
    }
}
