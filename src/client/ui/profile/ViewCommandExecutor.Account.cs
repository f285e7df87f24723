/*
 * Redeems promotion codes and leads the player through deleting the account. A code is checked
 * here, then sent, and either the server's result or the timeout of the button ends the wait. The
 * deletion depends on the state kept by Account: the settings page makes the request, and
 * ShowDeletion turns the current state into the final question, the last screen or nothing. The
 * Deletion command gets ShowDeletion as its callback, and TryShowRightToBeForgottenFlow is the way
 * in for callers that want to know whether something was shown.
 */
using KalnMeta;

namespace KalnClient;

// The player's account: promotion codes, and the deletion, which needs two answers of the player and two of the server
public sealed partial class ViewCommandExecutor
{
    /// <summary>
    /// How long the redeem button stays busy before the player is told that it takes too long.
    /// </summary>
    private const int RedeemSeconds = 15;

    /// <summary>
    /// Made at first use and kept, so that CancelCommand acts on the same command that Execute was
    /// called on. Its callback has no onCancel to pass on.
    /// </summary>
    private RightToBeForgottenFlowCommand Deletion => field ??= new(this, () => ShowDeletion(null));
    private ITermsOfServiceProgression Account => menus.Player.termsOfServiceProgression;

    // This build does not come from a store, so that the player is never asked to rate it.

    public bool TryShowRateUsPopup(bool isInitialAppLoad) => false;
    public void CheatShowRateUsPopup()
    {
        // Both callbacks are the same, so that either way the popup is marked as seen and hidden.
        menus.rateUs.Get()!.Show(Close, Close);

        void Close()
        {
            menus.Player.FeatureUnlocker.TryMark(Seen.RateUs);
            menus.rateUs.Get()!.AnimateHide();
        }
    }

    // Promotion codes

    public void RedeemPromoCode(string code, OnlineOfflineButton? redeemButton)
    {
        // Makes spelling uniform before the checks: " abc1 " becomes "ABC1", and a code of nothing
        // but spaces ends up empty and is caught below. The code must not be null.
        code = code.ToUpperInvariant().Trim();
        if (!menus.Player.FeatureUnlocker.HasUnlockedPromoCodes())
        {
            Tell(Pieces.TermOf(KalnLocalization.PromoCode.Locked_Flyout));
            return;
        }
        if (code == "")
        {
            // An empty code is not sent, as the server blocks players for a while after too many wrong ones.
            Tell(KalnLocalization.PromoCode.ResultFlyout_Terms(RedeemPromoCodeResult.Missing));
            return;
        }
        // Only the first result counts, which can also be the timeout.
        var isAnswered = false;
        // The button is made busy before the code is sent, so that even an immediate answer finds
        // it busy and frees it. The timeout belongs to the button: without one, only the server's
        // result ends the wait.
        redeemButton?.SetBusy(true, RedeemSeconds, () =>
        {
            if (!isAnswered) menus.TellWhenReady(() => ShowSimpleMessagePopup("PromoCode/Redeem_TooLong", null));
            isAnswered = true;
        });
        menus.Player.PromoCodeProgression.Redeem(code, (result, gift) =>
        {
            // A result that comes after the timeout is dropped, as the player has already been
            // told about the delay.
            if (isAnswered) return;
            isAnswered = true;
            redeemButton?.SetBusy(false);
            if (result != RedeemPromoCodeResult.Success)
            {
                menus.TellWhenReady(() => Tell(KalnLocalization.PromoCode.ResultFlyout_Terms(result)));
                return;
            }
            // Only a success clears the field. After a failure the code stays, so that a typing
            // mistake can be corrected.
            menus.settingsMenu.Try(static it => it.ForgetPromoCode());
            menus.TellWhenReady(() => ShowGenericMessagePopup(
                null, text => KalnLocalization.PromoCode.SuccessDescription(text, gift, code), null,
                GenericMessagePopup.ButtonConfig.TappableTurquoiseButton(null, KalnLocalization.PromoCode.SuccessPopup_Button_GoToInbox, () =>
                {
                    CloseGenericMessagePopup();
                    ToInboxTab(true);
                }), GenericMessagePopup.ButtonConfig.TappableGreenButton(null, KalnLocalization.PromoCode.SuccessPopup_Button_Continue, CloseGenericMessagePopup), null, null, null, null,
                showCloseButtons: false, usePlainTextComponent: false, canCloseSelf: false));
        });

        void Tell(string term)
        {
            // The message needs a visible button as its anchor. Without one it is dropped.
            if (redeemButton != null && redeemButton.SceneObject.ActiveInHierarchy) menus.FlyoutManager.ShowGenericMessage(term, redeemButton.SceneObject);
        }
    }

    // Deletion of the account

    public void SettingsRightToBeForgottenDeleteUserButtonClicked(Action? onFinished) => ShowGenericMessagePopup(
        null, KalnLocalization.Ui.UserDelete_UserRemovalProcessFooter, KalnLocalization.Ui.UserDelete_UserRemovalProcessInformation,
        GenericMessagePopup.ButtonConfig.TappableTurquoiseButton(null, KalnLocalization.Ui.Button_Cancel, () =>
        {
            CloseGenericMessagePopup();
            onFinished?.Invoke();
        }), GenericMessagePopup.ButtonConfig.TappableRedButton(null, KalnLocalization.Ui.UserRequestedToBeForgotten_ConfirmationPopup_ConfirmButton, () =>
        {
            CloseGenericMessagePopup();
            // The request is made before onFinished runs, since the settings page refreshes there
            // and has to read the state after the request.
            Account.RequestToBeForgotten();
            onFinished?.Invoke();
            // Started last, when the popup is closed and the page is refreshed, as its callback
            // may open the next question.
            Deletion.Execute();
        }), null, null, null, null, showCloseButtons: true, usePlainTextComponent: false, canCloseSelf: true);

    public void SettingsRightToBeForgottenDeleteUserCancelButtonClicked() => Account.CancelAccountRequestToBeForgotten();

    /// <returns>Whether there is a question to answer or the account was deleted.</returns>
    public bool TryShowRightToBeForgottenFlow(Action? onCancel)
    {
        // The command is cancelled before the state is looked at here, and started again only if
        // there is nothing to show. onCancel is used only for a question shown right now; the
        // command's callback runs without it.
        Deletion.CancelCommand();
        if (ShowDeletion(onCancel)) return true;
        Deletion.Execute();
        return false;
    }

    public void ShowUserConfirmRightToBeForgotten(Action? onCancel)
    {
        // The bar comes back only when the player cancels. After a confirmation the deletion
        // screen follows and the bar is not shown again here.
        HideResourceBar();
        ShowGenericMessagePopup(
            null, KalnLocalization.Ui.UserRequestedToBeForgotten_FinalConfirmationPopup_Description, null,
            GenericMessagePopup.ButtonConfig.TappableTurquoiseButton(null, KalnLocalization.Ui.Button_Cancel, () =>
            {
                CloseGenericMessagePopup();
                // Has to come before the refresh below, which reads the state again to unlock the
                // delete button.
                Account.CancelAccountRequestToBeForgotten();
                // Popups about the account may be open below, and have to show the new state.
                menus.settingsMenu.Try(static it => it.Refresh());
                ShowResourceBar(false);
                onCancel?.Invoke();
            }), GenericMessagePopup.ButtonConfig.TappableRedButton(null, KalnLocalization.Ui.UserRequestedToBeForgotten_FinalConfirmationPopup_ConfirmButton, () =>
            {
                CloseGenericMessagePopup();
                Account.ConfirmUserDeletionByPlayer(menus.Settings.IsCheatModeEnabled());
                ShowRightToBeForgottenDeleteUserScreen();
            }), null, null, null, null, showCloseButtons: false, usePlainTextComponent: false, canCloseSelf: false);
    }

    public void ShowRightToBeForgottenDeleteUserScreen() => menus.deleteUser.Get()!.Show(Account);

    /// <summary>Cancels the deletion, for developers.</summary>
    public void CheatUndoRightToBeForgotten() => Account.CheatUndoResetRightToBeForgotten();

    /// <summary>
    /// Shows what the current state asks for and returns whether that was anything.
    /// </summary>
    private bool ShowDeletion(Action? onCancel)
    {
        var state = Account.GetRightToBeForgottenState();
        // The final question goes first. The deletion screen follows for a confirmed deletion, or
        // for any state but null once the player has confirmed. So REQUESTED shows that screen
        // after the player's confirmation and gives false before it.
        if (state == RtbfState.SHOW_CONFIRMATION) ShowUserConfirmRightToBeForgotten(onCancel);
        else if (state == RtbfState.DELETION_CONFIRMED || state != null && Account.IsUserDeletionConfirmedByPlayer()) ShowRightToBeForgottenDeleteUserScreen();
        else return false;
        return true;
    }
}
