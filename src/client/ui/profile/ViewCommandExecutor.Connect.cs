/*
 * Links the account to a platform, a VellId login or a transfer code, and undoes the links to
 * platforms and VellId. The platforms and the code go through Connect, which shows a spinner,
 * while VellId opens a browser under a popup of its own; both end in EndConnecting, which turns
 * the outcome into messages and one MultiDeviceFlowResult. ConnectTexts holds the terms for each
 * kind of link. Messages share the generic popup, so an open one is closed before the next is
 * shown. ShowTransferCode is separate and gives out the code for another device.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

// Links the player's account to others, and changes to another game account if one is found there
public sealed partial class ViewCommandExecutor
{
    /// <summary>The texts while linking. A name in them is that of the other account.</summary>
    private sealed record ConnectTexts(string Title, string Connecting, string? Connected, string Failed, string OtherAccount, string Switched)
    {
        private const string Start = "UI/MultiDevice_";

        /// <summary>
        /// One set of terms for each kind of link. Connected is null for the transfer code, and
        /// EndConnecting then shows no message of success.
        /// </summary>
        public static readonly ConnectTexts
            GooglePlay = new(
                Start + "GooglePlayPopup_Title", Start + "GooglePlayConnecting_Content", Start + "ConnectedToGooglePlay_Content", Start + "GooglePlayFailed_Content",
                Start + "ExistingAccountWarning_Content", Start + "GameCenterOnAccountSwitchDone_Content"),
            GameCenter = new(
                Start + "GameCenterSection_Title", Start + "GameCenterConnecting_Content", Start + "ConnectedToGameCenter_Content", Start + "GameCenterFailed_Content",
                Start + "ExistingAccountWarning_Content", Start + "GameCenterOnAccountSwitchDone_Content"),
            VellId = new(
                "UI/VellId_Platform_Name", Start + "VellIdConnecting_Content", Start + "ConnectedToVellId_Content", Start + "VellIdFailed_Content", Start + "VellIdExistingAccountWarning_Content",
                Start + "VellIdOnAccountSwitchDone_Content"),
            TransferCode = new(
                Start + "TransferCodeSection_Title", Start + "TransferCodeConnecting_Content", null, Start + "TransferCodeFailed_Content", Start + "TransferCodeExistingAccountWarning_Content",
                Start + "TransferCodeOnAccountSwitchDone_Content");
    }

    /// <summary>
    /// The first limits the wait in ShowTransferCode, the second delays the reaction to an answer
    /// from the browser.
    /// </summary>
    private const float SecondsToWaitForCode = 10, SecondsBeforeAnswer = 0.5f;
    private const string TestPlayerName = "TestPlayer";

    /// <summary>
    /// True from the request for a transfer code until an answer, the timeout or the last callback
    /// of the loading popup clears it. An answer that finds it false shows nothing.
    /// </summary>
    private bool _isWaitingForCode;

    private GameServices? Services => menus.Services;

    /// <summary>
    /// With fake set, the link is made for the test player, even where the platform is not
    /// available.
    /// </summary>
    public void ConnectToGooglePlay(Action<MultiDeviceFlowResult> onFinished, bool automatic, Transform messagePopupParent, bool fake) =>
        ConnectToPlatform(Services?.googlePlayService, ConnectTexts.GooglePlay, LocalPlayer.Tracking.OnGooglePlayConnected, automatic, onFinished, fake);

    public void ConnectToGameCenter(Action<MultiDeviceFlowResult> onFinished, bool automatic, Transform messagePopupParent, bool fake) =>
        ConnectToPlatform(Services?.gameCenterService, ConnectTexts.GameCenter, LocalPlayer.Tracking.OnGameCenterConnected, automatic, onFinished, fake);

    /// <summary>
    /// Ends at once if there is no service, which the player is told, or if the account is linked
    /// already. Otherwise the browser is opened and onFinished waits for its outcome or for the
    /// player to give up.
    /// </summary>
    public void ConnectWithVellIdIfNotConnected(Action<MultiDeviceFlowResult> onFinished, Transform messagePopupParent)
    {
        if (Services?.vellIdService is not { } service) TellNotAvailable(automatic: false, onFinished);
        else if (service.IsConnected()) onFinished?.Invoke(MultiDeviceFlowResult.LOGGED_IN);
        else
        {
            // The popup is opened before the login starts, so that the answer finds it there to
            // close.
            ShowThatBrowserIsOpen(service, () => onFinished?.Invoke(MultiDeviceFlowResult.NOT_LOGGED_IN));
            // The player who comes back from the browser first sees the game for a moment.
            service.AuthenticateWithVellIdAndConnect(outcome => Tween.Pause(SecondsBeforeAnswer).OnDone(() =>
            {
                // Closed before the outcome is handled, as EndConnecting may open a message in the
                // same generic popup, which this call would otherwise close.
                CloseGenericMessagePopup();
                EndConnecting(outcome, ConnectTexts.VellId, LocalPlayer.Tracking.OnVellIdConnected, automatic: false, onFinished);
            }));
        }
    }

    /// <summary>Opens the loyalty programme after linking the account, as its page needs the same login.</summary>
    public void ConnectOrLogInWithVellIdThenOpenTheLoyaltyProgram(Transform anchor)
    {
        // A linked account only needs a fresh login. Otherwise it is linked first, and the page
        // opens only for LOGGED_IN, so neither after giving up nor after a switch to another
        // account.
        if (Services?.vellIdService is { } service && service.IsConnected()) LogInAgain(service, Open);
        else
        {
            ConnectWithVellIdIfNotConnected(result =>
            {
                if (result == MultiDeviceFlowResult.LOGGED_IN) Open();
            }, anchor);
        }

        void Open() => OpenUrl(BuildSettings.Current.loyaltyProgramUrl ?? "");
    }

    /// <summary>Renews the login. The account stays linked, but the login expires. The browser is only opened when it can't be renewed.</summary>
    private void LogInAgain(VellIdService service, Action onLoggedIn)
    {
        // Stays up during the renewal and the login after it, until End or the way through the
        // browser hides it.
        menus.genericSpinner.Get()!.Show(Term(ConnectTexts.VellId.Title), Term(ConnectTexts.VellId.Connecting));
        service.RefreshConnected(isRenewed =>
        {
            if (isRenewed)
            {
                // A renewed link still needs the login itself. End gets its error, or null when it
                // worked.
                service.VellIdLogin(End);
                return;
            }
            // The spinner makes way for the popup with the Cancel button, which the player needs
            // while the browser is open.
            HideSpinner();
            // There is nobody to tell when the player gives up here: the pending login is
            // cancelled and onLoggedIn does not run.
            ShowThatBrowserIsOpen(service, null);
            service.AuthenticateWithVellIdAndLogin(error =>
            {
                // Comes before End, which may show an error in the same generic popup.
                CloseGenericMessagePopup();
                End(error);
            });
        });

        void HideSpinner() => menus.genericSpinner.Try(it => it.AnimateHide());

        // The common end of both ways. A null error means success, and only then does onLoggedIn
        // run.
        void End(string? error)
        {
            HideSpinner();
            if (error == null) onLoggedIn();
            else TellAboutAccount(ConnectTexts.VellId.Title, ConnectTexts.VellId.Failed);
        }
    }

    /// <summary>Shows that the browser is open, with a button to cancel, as the player may never come back from there.</summary>
    private void ShowThatBrowserIsOpen(VellIdService service, Action? onGivenUp)
    {
        // GiveUp is passed on its own as well as in the Cancel button, as the popup can also be
        // closed without that button.
        ShowGenericMessagePopup(
            Term(ConnectTexts.VellId.Title), Term(ConnectTexts.VellId.Connecting), KalnLocalization.Ui.MultiDevice_VellIdLogIn_Content,
            GenericMessagePopup.ButtonConfig.TappableGreenButton(null, KalnLocalization.Ui.Button_Cancel, () =>
            {
                CloseGenericMessagePopup();
                GiveUp();
            }), null, GiveUp, null, null, null, showCloseButtons: true, usePlainTextComponent: false, canCloseSelf: true);

        void GiveUp()
        {
            // The pending request is cancelled before the caller hears that the player gave up.
            service.CancelPendingConnect();
            onGivenUp?.Invoke();
        }
    }

    public void ConnectWithProgressTransferCode(string code, Action<MultiDeviceFlowResult> onFinished, bool automatic, Transform messagePopupParent)
    {
        // An empty code ends without a message, even if the player entered it. Only a missing
        // account is reported as not available.
        if (string.IsNullOrEmpty(code)) onFinished?.Invoke(MultiDeviceFlowResult.NOT_LOGGED_IN);
        else if (Services is not { HasAccounts: true } services) TellNotAvailable(automatic, onFinished);
        else Connect(onDone => services.transferCodeConnectService.TransferCodeConnect(code, onDone), ConnectTexts.TransferCode, null, automatic, onFinished);
    }

    /// <summary>
    /// The callback gets null when it worked, and also when there is no service.
    /// </summary>
    public void DisconnectFromGooglePlay(Action<Error> callback) => Disconnect(Services?.googlePlayService, callback);
    public void DisconnectFromGameCenter(Action<Error> callback) => Disconnect(Services?.gameCenterService, callback);

    /// <summary>
    /// Asks before it disconnects. The callback runs only after OK; with Cancel the popup just
    /// closes and the caller hears nothing.
    /// </summary>
    public void DisconnectFromVellId(Action<Error> callback, Transform messagePopupParent) => Ask(
        ConnectTexts.VellId.Title, Pieces.TermOf(KalnLocalization.Ui.MultiDevice_VellIdDisconnect_Content), GenericMessagePopup.ButtonConfig.TappableGreenButton(null, KalnLocalization.Ui.Button_OK, () =>
        {
            CloseGenericMessagePopup();
            // Without the service there is no link to undo, which is reported like a success, with
            // a null error.
            if (Services?.vellIdService is not { } service) callback?.Invoke(null!);
            else
            {
                // The popup blocks a second request, which would fail.
                menus.genericSpinner.Get()!.Show(Term(ConnectTexts.VellId.Title), Term("UI/LoadingView_Loading_Text"));
                service.Disconnect(error =>
                {
                    menus.genericSpinner.Try(it => it.AnimateHide());
                    if (error != null) TellAboutAccount(ConnectTexts.VellId.Title, Pieces.TermOf(KalnLocalization.Ui.MultiDevice_VellIdDisconnectFailed_Content));
                    callback?.Invoke(error!);
                });
            }
        }), GenericMessagePopup.ButtonConfig.TappableRedButton(null, KalnLocalization.Ui.Button_Cancel, CloseGenericMessagePopup));

    /// <summary>Shows the code for the player's other device. The server is asked until it answers, when the player may be doing something else.</summary>
    public void ShowTransferCode()
    {
        // Set before the request, as the answer may come while RequestTransferCode is still
        // running and would be ignored if the flag were false.
        _isWaitingForCode = true;
        menus.Player.TransferCodeProgression.RequestTransferCode(error =>
        {
            // An error means that the code was asked for before, and that answer is still to come.
            if (error != null || !_isWaitingForCode) return;
            // Cleared first, so that a further answer to the same request does not show the code
            // twice.
            _isWaitingForCode = false;
            HideLoadingPopup();
            ShowGenericMessagePopup(
                Term(ConnectTexts.TransferCode.Title), text => text.Show("UI/Settings_TransferCode_Own", ("CODE", menus.Player.TransferCodeProgression.GetFormattedTransferCode())), null,
                GenericMessagePopup.ButtonConfig.TappableGreenButton(null, KalnLocalization.Ui.Button_OK, CloseGenericMessagePopup), null, null, null, null, null, showCloseButtons: true,
                usePlainTextComponent: false, canCloseSelf: true);
        });
        // If the code is already on screen, a loading popup would only cover it.
        if (!_isWaitingForCode) return;
        ShowLoadingPopupWithTimeout("UI/LoadingView_Loading_Text", SecondsToWaitForCode, () =>
        {
            // From here on a late answer is ignored and can't follow the message about the missing
            // connection.
            _isWaitingForCode = false;
            HideLoadingPopup();
            TellAboutAccount(ConnectTexts.TransferCode.Title, "UI/Generic_NotConnection_Flyout");
        }, () => _isWaitingForCode = false);
    }

    /// <summary>
    /// Wraps a term in the callback that the popups and the spinner take for their texts.
    /// </summary>
    private static KalnLocalization.LocalizeCallback Term(string term) => label => label.Show(term);

    private void ConnectToPlatform(APlatformConnectService? service, ConnectTexts texts, Action onLinked, bool automatic, Action<MultiDeviceFlowResult>? onFinished, bool fake)
    {
        // A missing service always ends here, even with fake set. An unavailable one does so only
        // for a real link, so that testing works on any device.
        if (service == null || !fake && !service.IsAvailable) TellNotAvailable(automatic, onFinished);
        else Connect(fake ? onDone => service.Cheat_Connect(TestPlayerName, onDone) : service.Connect, texts, onLinked, automatic, onFinished);
    }

    /// <summary>Shows a message, but only when the player has asked for the link.</summary>
    private void TellNotAvailable(bool automatic, Action<MultiDeviceFlowResult>? onFinished)
    {
        if (!automatic) ShowSimpleMessagePopup("UI/NotAvailable", null);
        onFinished?.Invoke(MultiDeviceFlowResult.NOT_LOGGED_IN);
    }

    /// <summary>
    /// Takes the call that makes the link as a parameter, so that platforms and transfer codes
    /// share the spinner and the handling of the outcome. An automatic link shows no spinner.
    /// </summary>
    private void Connect(Action<Action<ConnectOutcome>> connect, ConnectTexts texts, Action? onLinked, bool automatic, Action<MultiDeviceFlowResult>? onFinished)
    {
        if (!automatic) menus.genericSpinner.Get()!.Show(Term(texts.Title), Term(texts.Connecting));
        connect(outcome =>
        {
            // Hidden before the outcome is handled, so that a question or message does not appear
            // together with the spinner.
            if (!automatic) menus.genericSpinner.Try(it => it.AnimateHide());
            EndConnecting(outcome, texts, onLinked, automatic, onFinished);
        });
    }

    /// <param name="automatic">Whether the game has started the link by itself. Then only questions to the player are shown.</param>
    private void EndConnecting(ConnectOutcome outcome, ConnectTexts texts, Action? onLinked, bool automatic, Action<MultiDeviceFlowResult>? onFinished)
    {
        // Every case calls onFinished once, but for another account only after the player's
        // answer. onLinked, which tracks the link, runs for a new link alone, not for an existing
        // one or a switch of accounts.
        switch (outcome.Result)
        {
            case ConnectResult.OtherAccount:
                Ask(texts.Title, texts.OtherAccount, GenericMessagePopup.ButtonConfig.TappableRedButton(null, KalnLocalization.Ui.Button_Cancel, () =>
                {
                    CloseGenericMessagePopup();
                    // An outcome with this result has to carry Decide, which passes on whether the
                    // player wants the other account.
                    outcome.Decide!(false);
                    onFinished?.Invoke(MultiDeviceFlowResult.NOT_LOGGED_IN);
                }), GenericMessagePopup.ButtonConfig.TappableGreenButton(null, KalnLocalization.Ui.Button_OK, () =>
                {
                    CloseGenericMessagePopup();
                    outcome.Decide!(true);
                    // The open menus belong to the previous account, so that the game has to be restarted.
                    Ask(texts.Title, texts.Switched, GenericMessagePopup.ButtonConfig.TappableGreenButton(null, KalnLocalization.Ui.Button_Quit, QuitUtil.QuitApplication), null);
                    // Runs while the popup with the Quit button is already open, so the caller
                    // must not close the generic popup on SWITCH_USER.
                    onFinished?.Invoke(MultiDeviceFlowResult.SWITCH_USER);
                }));
                break;
            case ConnectResult.Success:
                // The name of the linked account is passed on for the text. An automatic link
                // succeeds silently.
                if (!automatic && texts.Connected != null) TellAboutAccount(texts.Title, texts.Connected, outcome.UserName);
                onLinked?.Invoke();
                onFinished?.Invoke(MultiDeviceFlowResult.LOGGED_IN);
                break;
            case ConnectResult.SuccessAlreadyConnected: onFinished?.Invoke(MultiDeviceFlowResult.LOGGED_IN); break;
            default:
                // A server that did not answer gets its own text, so that the player does not take
                // it for a refused link.
                if (!automatic) TellAboutAccount(texts.Title, outcome.IsUnanswered ? "UI/RovarUzaRudido_ConnectingToServer_Error" : texts.Failed);
                onFinished?.Invoke(MultiDeviceFlowResult.NOT_LOGGED_IN);
                break;
        }
    }

    private static void Disconnect(APlatformConnectService? service, Action<Error>? callback)
    {
        // A missing service counts as disconnected, so the callback gets null just as after a
        // success.
        if (service == null) callback?.Invoke(null!);
        else service.Disconnect(error => callback?.Invoke(error!));
    }

    /// <summary>
    /// The popup has no close buttons and does not close itself, so that OK is the only way on.
    /// Callers may leave out the name.
    /// </summary>
    private void TellAboutAccount(string title, string text, string? userName = null) => ShowGenericMessagePopup(
        Term(title), label => label.Show(text, ("USER_NAME", PlayerText.Of(userName))), null, GenericMessagePopup.ButtonConfig.TappableGreenButton(null, KalnLocalization.Ui.Button_OK, CloseGenericMessagePopup),
        null, null, null, null, null, showCloseButtons: false, usePlainTextComponent: false, canCloseSelf: false);

    /// <summary>
    /// A question has to be answered with one of its buttons, as there is no other way to close it.
    /// With second null a single button is left, as for the restart after a switch of accounts.
    /// </summary>
    private void Ask(string title, string text, GenericMessagePopup.ButtonConfig first, GenericMessagePopup.ButtonConfig? second) =>
        ShowGenericMessagePopup(Term(title), Term(text), null, first, second, null, null, null, null, showCloseButtons: false, usePlainTextComponent: false, canCloseSelf: false);
}
