/*
 * Popups for deleting an account, rating the game and agreeing to terms, reached through entries
 * of MenuSystems that are created on first use. Build makes the widgets and keeps them in fields,
 * often with empty texts, so it has to run before Show fills them in. The popups with terms also
 * need Init before Show, since it hands over the progression or address they read. A popup can be
 * shown again, so Show resets what an earlier visit left, such as callbacks, a tick or the
 * spinner.
 */
using Engine;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// The first access creates the menu and stores it in the property's backing field; later ones
    /// return that same menu.
    /// </summary>
    public IMenu<RightToBeForgottenDeleteUserScreen> deleteUser => field ??= Create<RightToBeForgottenDeleteUserScreen>();
    public IMenu<RateUsPopup> rateUs => field ??= Create<RateUsPopup>();
    public IMenu<TermsOfServicePopup> termsOfService => field ??= Create<TermsOfServicePopup>(it => it.Init(Player.termsOfServiceProgression));
    public IMenu<KoreanTermsOfServicePopup> koreanTermsOfService => field ??= Create<KoreanTermsOfServicePopup>(it => it.Init("UI/KoreanTermsOfServicePopup", KalnLocalization.Languages.GetTermsOfServiceUrl));
    public IMenu<KoreanTermsOfServicePopup> koreanPrivacyPolicy => field ??= Create<KoreanTermsOfServicePopup>(it =>
    {
        // The Korean terms and the Korean privacy policy share one class but are separate menus,
        // so this one gets its own id and its own beginning for the terms.
        it.GuiId = GuiId.KoreanPrivacyPolicyPopup;
        it.Init("UI/KoreanPrivacyPolicyPopup", KalnLocalization.Languages.GetPrivacyPolicyUrl);
    });
    public IMenu<PreConsentPopup> preConsent => field ??= Create<PreConsentPopup>();
}

/// <summary>Tells that the account is being deleted or was deleted. It can't be closed.</summary>
public sealed class RightToBeForgottenDeleteUserScreen : PanelPopup
{
    /// <summary>
    /// Asked again on each Refresh, so the answer may change while the screen is open.
    /// </summary>
    private Func<bool> _isGone = null!;
    private TextLabel _text = null!;
    private SceneObject _spinner = null!, _undo = null!;

    protected override int Order => 944;
    protected override bool HasCloseButton => false;
    public override bool ShouldBeAlwaysOnTop => true;

    /// <summary>It does not count as a popup, so that it is not closed together with all others.</summary>
    public override bool IsPopup => false;

    /// <summary>
    /// The fixed answer keeps the spinner turning until another Show replaces it; checking it again
    /// on each frame changes nothing.
    /// </summary>
    public void ShowForPendingServerConfirmation() => Show(static () => false);
    public void ShowForReceivedServerConfirmation() => Show(static () => true);

    /// <summary>Shows the state of the account and follows its changes.</summary>
    public void Show(ITermsOfServiceProgression account) => Show(() => account.GetRightToBeForgottenState() == RtbfState.DELETION_CONFIRMED);

    private void Show(Func<bool> isGone)
    {
        (_isGone, ShouldCloseOnBackButtonTap) = (isGone, false);
        // Has to run here and not just in OnFrame: after an earlier confirmed deletion the spinner
        // is off, and OnFrame would then never ask the new _isGone.
        Refresh();
        Menus.viewCommandExecutor.HideResourceBar();
        AnimateShow();
    }

    /// <summary>The back button does nothing, not even for developers, whose only button cancels the deletion.</summary>
    public override void HandleOnBackButtonPressed() { }

    protected override void Build()
    {
        _spinner = Sign("again", "muted+30", Body, 96).SceneObject;
        _spinner.Add<Turning>();
        _text = Text("", "body.center", Body);
        // The button is only shown to developers.
        _undo = Act("Keep this player", "button.danger", Body, () =>
        {
            Menus.viewCommandExecutor.CheatUndoRightToBeForgotten();
            AnimateHide();
            // Counterpart to HideResourceBar in Show. Nothing else in this class brings the bar
            // back.
            Menus.viewCommandExecutor.ShowResourceBar(hidePlusIcons: false);
        }).SceneObject;
    }

    /// <summary>The server's answer can take a while, so that the state is checked regularly.</summary>
    protected override void OnFrame()
    {
        // The spinner doubles as the flag for waiting. Once the deletion is confirmed it is off,
        // and the state is not asked again until the next Show.
        if (_spinner.ActiveSelf) Refresh();
    }

    private void Refresh()
    {
        var isGone = _isGone();
        _spinner.SetActive(!isGone);
        // While the answer is pending the button stays hidden even in cheat mode; it needs both a
        // confirmed deletion and cheat mode.
        _undo.SetActive(isGone && Menus.Settings.IsCheatModeEnabled());
        _text.Say(isGone ? KalnLocalization.Ui.UserRequestedToBeForgotten_ServerConfirmedDeletion : KalnLocalization.Ui.UserRequestedToBeForgotten_WaitingForServerToDeleteUser);
    }
}

/// <summary>Asks the player to rate the game. The callbacks decide what follows and when the popup closes.</summary>
public sealed class RateUsPopup : PanelPopup
{
    /// <summary>
    /// Either may be null; the matching tap then does nothing and the popup stays open.
    /// </summary>
    private Action? _onRate, _onDismiss;
    private Button _rateButton = null!;

    /// <summary>The place from which a reward flies.</summary>
    public Transform RewardAnimationOrigin => _rateButton.Transform;
    protected override string Title => "UI/RateUs_Title";

    public void Show(Action? onRate, Action? onDismiss)
    {
        (_onRate, _onDismiss) = (onRate, onDismiss);
        AnimateShow();
    }

    public void OnRateTapped() => _onRate?.Invoke();
    public void OnDismissTaped() => _onDismiss?.Invoke();
    /// <summary>
    /// Closing counts as dismissing. The base method is not called, so the popup does not close by
    /// itself here.
    /// </summary>
    public override void HandleOnCloseTapped() => OnDismissTaped();
    /// <summary>
    /// The method has the same name as the enum, so inside this class the enum has to be written
    /// with its namespace.
    /// </summary>
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.Yes;

    protected override void UnloadInternal()
    {
        // Dropping the callbacks afterwards keeps an unloaded popup from holding on to its
        // caller's objects.
        base.UnloadInternal();
        (_onRate, _onDismiss) = (null, null);
    }

    protected override void Build()
    {
        Text("UI/RateUs_Description", "body.center", Body);
        var buttons = Row(Body, 16);
        Act("UI/RateUs_Dismiss", "button", buttons, OnDismissTaped).Main();
        _rateButton = Act("UI/RateUs_Rate", "button.primary", buttons, OnRateTapped, "star").Main().Grow();
    }
}

/// <summary>Base class for popups at the start that need an answer. They lie above the loading screen.</summary>
public abstract class AStartupPopup : PanelPopup
{
    protected override int Order => 985;
    /// <summary>
    /// Without a close button or closing by a tap beside the panel, a derived popup has to offer
    /// its own button that leads on. The back button is not covered here: the popups with terms
    /// switch it off in their Show.
    /// </summary>
    protected override bool HasCloseButton => false;
    protected override bool ClosesBesidePanel => false;
}

/// <summary>The terms of service and the data protection rules for players in Korea.</summary>
public sealed class KoreanTermsOfServicePopup : AStartupPopup
{
    /// <summary>
    /// A function and not a fixed text, so the address is fetched anew on each Show and each tap on
    /// the link.
    /// </summary>
    private Func<string> _getUrl = null!;
    private string _terms = "";
    private TextLabel _title = null!, _text = null!;
    /// <summary>
    /// _isAgreed is the tick and also the only record of the agreement. _confirm and _wait are two
    /// versions of one button, of which HandleOnToggleStateChanged shows exactly one.
    /// </summary>
    private SceneObject _link = null!, _isAgreed = null!, _confirm = null!, _wait = null!;
    private Action? _onFinished;

    /// <param name="terms">The beginning of the terms for title and text.</param>
    public void Init(string terms, Func<string> getUrl) => (_terms, _getUrl) = (terms, getUrl);

    public void Show(Action? onFinished)
    {
        (_onFinished, ShouldCloseOnBackButtonTap) = (onFinished, false);
        // The term is put together from the beginning given to Init:
        // "UI/KoreanTermsOfServicePopup" becomes "UI/KoreanTermsOfServicePopup_Title".
        _title.Say(_terms + "_Title");
        _text.Say(_terms + "_Description");
        // With an empty address there is nothing to open, so the link is hidden.
        _link.SetActive(_getUrl() != "");
        // Clears the tick of an earlier visit, so that the player has to agree again before the
        // confirming button appears.
        HandleOnToggleStateChanged(false);
        AnimateShow();
    }

    public void HandleOnToggleStateChanged(bool isChecked)
    {
        _isAgreed.SetActive(isChecked);
        _confirm.SetActive(isChecked);
        _wait.SetActive(!isChecked);
    }

    /// <summary>
    /// Does not hide the popup; that is left to the callback. Until the next Show sets a new
    /// callback, further taps do nothing.
    /// </summary>
    public void HandleOnConfirmationButtonTapped()
    {
        // The callback is cleared first, so that a double tap runs it only once.
        var onFinished = _onFinished;
        _onFinished = null;
        onFinished?.Invoke();
    }

    protected override void Build()
    {
        (_title, _text) = (Text("", "title.center", Body), Text("", "body.center", Body));
        _link = Act("UI/KoreanTermsOfServicePopup_Read", "button", Body, () => ViewCommandExecutor.OpenUrl(_getUrl()), "script").SceneObject;
        // Reads the tick and passes on its opposite: with the tick hidden, a tap passes true,
        // which shows the tick and swaps _wait for _confirm.
        var toggle = Act("UI/KoreanTermsOfServicePopup_Toggle", "button", Body, () => HandleOnToggleStateChanged(!_isAgreed.ActiveSelf));
        _isAgreed = Parts.Tick(toggle, Align.MiddleLeft, 28, 0, 52).SceneObject;
        // Stands in the place of the confirming button until the player agrees, and a tap explains
        // what is missing. The lambda reads _wait when tapped, by which time the field is
        // assigned.
        _wait = Act("UI/KoreanTermsOfServicePopup_Confirm", "button.off", Body, () => FlyoutManager.ShowGenericMessage("UI/KoreanTermsOfServicePopup_Missing", _wait)).Main()
            .TellWhyNot(static () => "UI/KoreanTermsOfServicePopup_Missing").SceneObject;
        _confirm = Act("UI/KoreanTermsOfServicePopup_Confirm", "button.primary", Body, HandleOnConfirmationButtonTapped).Main().SceneObject;
    }
}

/// <summary>Explains the request that the operating system will show next.</summary>
public sealed class PreConsentPopup : AStartupPopup
{
    private TextLabel _title = null!;
    private Action? _onClose;

    public void Show(Action? onClose = null)
    {
        // Assigned even when null, so that a callback from an earlier Show can't run again.
        _onClose = onClose;
        _title.Say(KalnLocalization.Ui.PreConsentPopup_Headline);
        AnimateShow();
    }

    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.Yes;

    /// <summary>
    /// The button built below leads here too, so both ways out run the callback, and they run it
    /// before the base method closes the popup.
    /// </summary>
    public override void HandleOnCloseTapped()
    {
        _onClose?.Invoke();
        base.HandleOnCloseTapped();
    }

    protected override void UnloadInternal()
    {
        base.UnloadInternal();
        _onClose = null;
    }

    protected override void Build()
    {
        _title = Text("", "title.center", Body);
        Text("UI/PreConsentPopup_Text", "body.center", Body);
        Act("UI/PreConsentPopup_Continue", "button.primary", Body, HandleOnCloseTapped).Main();
    }
}

/// <summary>The terms of service, which players have to accept at first and after each change.</summary>
public sealed class TermsOfServicePopup : AStartupPopup
{
    private ITermsOfServiceProgression _termsOfServiceProgression = null!;
    private TextLabel _title = null!, _description = null!;
    private SceneObject _terms = null!, _privacy = null!, _korea = null!;
    private Toggle _isInKorea = null!;

    public void Init(ITermsOfServiceProgression termsOfServiceProgression) => _termsOfServiceProgression = termsOfServiceProgression;

    public void Show()
    {
        ShouldCloseOnBackButtonTap = false;
        // The progression decides between the two wordings; the links and buttons are the same for
        // both.
        if (_termsOfServiceProgression.IsFirstTimeTermsOfServiceAreAsked(TermsOfServiceType.RegularTermsOfService)) ShowFirstTime();
        else ShowUpdate();
        _terms.SetActive(KalnLocalization.Languages.GetTermsOfServiceUrl() != "");
        _privacy.SetActive(KalnLocalization.Languages.GetPrivacyPolicyUrl() != "");
        // Needs both the build setting and permission for cheat mode; either one missing hides the
        // whole row.
        _korea.SetActive(BuildSettings.Current.showFakeBeingKoreanButtonInTermsOfUsePopup && Menus.Settings.AllowCheatMode);
        // Shows the stored setting without going through the switch's handler, which would write
        // the setting back.
        _isInKorea.SetSilently(Menus.Settings.IsFeatureToggleEnabled(FeatureToggle.FakeBeingKoreanInKorea));
        AnimateShow();
    }

    public void ShowFirstTime() => Say("FirstTime");
    public void ShowUpdate() => Say("Updates");
    public void OnTermsOfServiceButton() => ViewCommandExecutor.OpenUrl(KalnLocalization.Languages.GetTermsOfServiceUrl());
    public void OnPrivacyPolicyButton() => ViewCommandExecutor.OpenUrl(KalnLocalization.Languages.GetPrivacyPolicyUrl());

    /// <summary>
    /// Acceptance is recorded before the popup hides. No other method in this class closes it.
    /// </summary>
    public void OnAgreeButton()
    {
        _termsOfServiceProgression.AcceptTermsOfService(TermsOfServiceType.RegularTermsOfService);
        AnimateHide();
    }

    protected override void Build()
    {
        (_title, _description) = (Text("", "title.center", Body), Text("", "body.center", Body));
        var links = Row(Body, 12);
        links.ExpandWidth = true;
        _terms = Act("UI/Settings_Terms", "button", links, OnTermsOfServiceButton, "script").SceneObject;
        _privacy = Act("UI/Settings_Privacy", "button", links, OnPrivacyPolicyButton, "lock").SceneObject;
        // The button to the Korean terms is only shown to testers.
        var korea = Row(Body);
        _korea = korea.SceneObject;
        _isInKorea = Switch("Fake being Korean in Korea", korea, false, isOn => Menus.Settings.SetFeatureToggle(FeatureToggle.FakeBeingKoreanInKorea, isOn));
        Act("UI/TermsOfServicePopup_Agree", "button.primary", Body, OnAgreeButton).Main();
    }

    /// <summary>
    /// The word goes into the middle of both terms: "Updates" gives
    /// "UI/TermsOfServicePopup_UpdatesTitle" and "UI/TermsOfServicePopup_UpdatesDescription".
    /// Renaming it means renaming the terms.
    /// </summary>
    private void Say(string when)
    {
        _title.Say($"UI/TermsOfServicePopup_{when}Title");
        _description.Say($"UI/TermsOfServicePopup_{when}Description");
    }
}
