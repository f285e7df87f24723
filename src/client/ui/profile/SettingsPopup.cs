/*
 * Builds the settings page and gives the menus one lazily made instance of it, along with the
 * services and settings it works on. Build makes the controls and keeps those that change later,
 * and Refresh reads the whole state again and sets their texts, styles and visibility. A tap
 * changes a setting directly or goes through ViewCommandExecutor, and where the page has to change
 * with it, Refresh runs afterwards. Show must come after Build, since the fields are null until
 * then.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Made at the first access and kept, so that later calls reach the same menu.
    /// </summary>
    public IMenu<SettingsPopup> settingsMenu => field ??= Create<SettingsPopup>();

    /// <summary>The services for the player's account; null without a server.</summary>
    internal GameServices? Services { get => field ?? Globals.Get()?.gameServices; set; }

    /// <summary>The settings of this device.</summary>
    public Settings Settings { get => field ??= Globals.Get()?.settings ?? new(); set; }
}

/// <summary>The settings for sound, speed, graphics and language, and everything about the account. Changes apply at once and are saved.</summary>
public sealed class SettingsPopup : PanelPopup
{
    private SettingSliders _sliders = null!;
    private ConnectWidget _connect = null!;
    private SettingTile _speed = null!, _graphics = null!, _notices = null!;
    /// <summary>
    /// Kept as scene objects, since Refresh mainly switches them on and off. The referral button
    /// also gets a style there and is the anchor of its own message.
    /// </summary>
    private SceneObject _terms = null!, _privacy = null!, _consent = null!, _support = null!, _club = null!, _referral = null!, _discord = null!, _facebook = null!, _account = null!, _cancelDelete = null!;
    private Button _delete = null!;
    private InputField _promoCode = null!;
    private OnlineOfflineButton _redeem = null!;
    private TextLabel _language = null!;
    private VersionLines _version = null!;

    /// <summary>
    /// Read through the menus at each use, so that a replaced Settings object is seen by the code
    /// that goes through this property.
    /// </summary>
    private Settings Settings => Menus.Settings;
    private ITermsOfServiceProgression Account => Menus.Player.termsOfServiceProgression;
    protected override string Title => "UI/Home_Settings";

    /// <summary>
    /// The codes are cleared and the state is read before the animation starts, so that nothing
    /// from the last visit is seen while the page appears.
    /// </summary>
    public void Show()
    {
        ForgetPromoCode();
        _connect.ForgetCode();
        Refresh();
        AnimateShow();
    }

    /// <summary>Clears the code, as each can be used only once.</summary>
    internal void ForgetPromoCode() => _promoCode.SetSilently("");

    public override void FollowLanguage() => Refresh();
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.No;

    protected override void Build()
    {
        // The sliders are bound to methods of the Settings object that exists now, whereas the
        // tiles below ask for it at every tap. A different Settings object therefore has to be in
        // place before Build.
        _sliders = SettingSliders.Create(Body, Settings);
        var tiles = Row(Body, 12);
        tiles.ExpandWidth = true;
        // The tile runs the change first and Refresh second, so that it is redrawn with the new
        // value. Next wraps round: with three values, index 2 gives (2 + 1) % 3 = 0, the first one
        // again.
        _speed = SettingTile.Create("fast", tiles, () => Settings.SetGameSpeed(SettingTile.Next(Settings.GetGameSpeed())), Refresh);
        _graphics = SettingTile.Create("eye", tiles, () => Settings.GraphicsQuality = SettingTile.Next(Settings.GraphicsQuality), Refresh);
        _notices = SettingTile.Create("bell", tiles, () => Settings.SetRegisteredForNotifications(!Settings.ShowsNotices), Refresh);

        var links = Grid(Body, 380, 12);
        // Takes the last label in the button, inactive ones included, as Refresh writes the name
        // of the language into it.
        _language = Link("flag", "UI/Settings_Language", () => Menus.languagePopup.Get()!.AnimateShow()).GetInChildren<TextLabel>(inactive: true)[^1];
        _support = Link("help", "UI/Settings_Help", ViewCommandExecutor.ContactCustomerSupport).SceneObject;
        _terms = Link("script", "UI/Settings_Terms", () => ViewCommandExecutor.ShowTermsOfService(true)).SceneObject;
        _privacy = Link("lock", "UI/Settings_Privacy", () => ViewCommandExecutor.ShowPrivacyPolicy(true)).SceneObject;
        _consent = Link("list", "UI/Settings_Consent", ViewCommandExecutor.ShowPrivacySettings).SceneObject;
        _club = Link("trophy", "UI/LoyaltyProgram_Title", () => ViewCommandExecutor.ConnectOrLogInWithVellIdThenOpenTheLoyaltyProgram(Transform)).SceneObject;
        _referral = Link("people", "UI/PlayerReferral_Popup_Title", () =>
        {
            // The field is still null while this lambda is created, but it is only read on a tap,
            // after Link has returned. The lock is checked on the tap too, as it can change while
            // the page is open.
            if (Menus.Player.FeatureUnlocker.IsReferAFriendCompletelyDisabled()) FlyoutManager?.ShowGenericMessage(KalnLocalization.Flyouts.ReferAFriendDisabled, _referral);
            else ViewCommandExecutor.ShowPlayerReferralPopup();
        }).TellWhyNot(() => Menus.Player.FeatureUnlocker.IsReferAFriendCompletelyDisabled() ? TermOf(KalnLocalization.Flyouts.ReferAFriendDisabled) : null).SceneObject;
        _discord = Link("chat", "UI/WelcomeBack_Community", ViewCommandExecutor.OpenDiscord).SceneObject;
        _facebook = Link("people", "UI/News_Page", () => ViewCommandExecutor.ShowMessagePopup("UI/Settings_ConfirmUrl_Facebook", ViewCommandExecutor.OpenFacebook, showCancel: true)).SceneObject;
        Link("close", TermOf(KalnLocalization.Ui.Button_Quit), KalnHome.Quit);

        // Everything that needs an account goes into this stack, so that Refresh hides it all with
        // one switch.
        var account = Stack(Body, 12);
        _account = account.SceneObject;
        _connect = ConnectWidget.Create(account, Menus);
        var code = Row(account, 12);
        _promoCode = Shape.New<InputField>("PromoCode", "input", code).Grow();
        _promoCode.Limit = 40;
        _promoCode.Placeholder.Say("UI/Settings_PromoCode");
        // The action given to Act is empty, because the handler passed to Init below does the
        // work.
        _redeem = OnlineOfflineButton.On(Act("UI/Settings_PromoCode_Redeem", "button.info", code, () => { }, "gift").Size(ConnectWidget.CodeButtonWidth, 92));
        _redeem.Init(isValid =>
        {
            // The button is handed over so that the executor can mark it as busy and show its
            // messages there.
            if (isValid) ViewCommandExecutor.RedeemPromoCode(_promoCode.Text, _redeem);
        }, FlyoutManager);
        var deletion = Row(account, 12);
        // Refresh is passed on instead of called here, as the state only changes once the player
        // has answered the popup.
        _delete = Act("UI/Settings_DeleteUserButton", "button.clear", deletion, () => ViewCommandExecutor.SettingsRightToBeForgottenDeleteUserButtonClicked(Refresh), "trash").Grow();
        _cancelDelete = Act(KalnLocalization.Ui.Button_Cancel, "button", deletion, () =>
        {
            // Cancelling asks nothing, so that the page can be refreshed directly afterwards.
            ViewCommandExecutor.SettingsRightToBeForgottenDeleteUserCancelButtonClicked();
            Refresh();
        }).SceneObject;

        CopyDebugDataButton.AddTo(Body);
        Text("UI/Settings_Keys", "caption.center", Body).Wrap = true;
        _version = VersionLines.Create(Body, () => Menus);

        // Adds a button to the grid with its content on the left. It uses the local links, which
        // has to be assigned before the first call.
        Button Link(string sign, string text, Action open)
        {
            var link = Act(text, "button", links, open, sign);
            link.Get<HorizontalLayout>()!.ChildAlignment = Align.MiddleLeft;
            return link;
        }
    }

    /// <summary>
    /// Takes no hint about what has changed but reads everything anew, so that taps, a change of
    /// language and answers in popups can all use it.
    /// </summary>
    internal void Refresh()
    {
        _sliders.Refresh();
        // The speed can be set as soon as it can be changed in battles.
        _speed.SceneObject.SetActive(Menus.Player.FeatureUnlocker.HasUnlockedBattleSpeed());
        _speed.Show(Settings.GetGameSpeed());
        _graphics.Show(Settings.GraphicsQuality);
        _notices.SceneObject.SetActive(OutsideServices.Current.Reminders != null);
        _notices.Show(Settings.ShowsNotices, Settings.ShowsNotices ? "UI/Settings_Notices_On" : "UI/Settings_Notices_Off");
        // If no supported language has the current code, the code itself is shown instead of a
        // name.
        var language = KalnLocalization.Languages.GetSupportedLanguages().Find(it => it.LanguageCode == Terms.Language);
        _language.Say("UI/Settings_Language", ("LANGUAGE", language?.LanguageNameInItsOwnLocalFormat ?? Terms.Language));
        _terms.SetActive(KalnLocalization.Languages.GetTermsOfServiceUrl() != "");
        _privacy.SetActive(KalnLocalization.Languages.GetPrivacyPolicyUrl() != "");
        var build = new ActiveBuildSettings();
        _discord.SetActive(!string.IsNullOrEmpty(build.GetUrl(UrlTarget.Discord)));
        _facebook.SetActive(!string.IsNullOrEmpty(build.GetUrl(UrlTarget.Facebook)));
        // The consent from the first start can be changed here.
        _consent.SetActive(Loader.Started() && Loader.Get().ConsentManager?.UseConsentManager() == true);

        // Without a server there is no account and no support.
        var services = Menus.Services;
        // Comparing with true makes missing services count as no account.
        var hasAccount = services?.HasAccounts == true;
        _account.SetActive(hasAccount);
        _support.SetActive(hasAccount && !string.IsNullOrEmpty(Globals.Get()?.globalValues?.supportUrl));
        // Needs the service, the switch in the global values and an address for the page. A
        // missing global value counts as off.
        _club.SetActive(services?.vellIdService != null && Globals.Get()?.globalValues?.enableLoyaltyProgramButtonDesktop == true && !string.IsNullOrEmpty(BuildSettings.Current.loyaltyProgramUrl));
        _referral.SetActive(hasAccount && Menus.Player.ReferralProgression.FormattedReferralCode != null);
        // While referring is disabled the button only looks switched off. It stays visible, so
        // that a tap can tell the reason.
        _referral.Get<Button>()!.Style(Menus.Player.FeatureUnlocker.IsReferAFriendCompletelyDisabled() ? "button.off" : "button");
        // Only a deletion that is requested locks the button and offers to cancel. With any other
        // state, null included, the button can be used.
        var isDeleting = Account.GetRightToBeForgottenState() == RtbfState.REQUESTED;
        _delete.Interactable = !isDeleting;
        _delete.GetInChildren<TextLabel>(inactive: true)[^1].Say(isDeleting ? "UI/Settings_DeleteUserButton_WhileProcessingRequest" : "UI/Settings_DeleteUserButton");
        _cancelDelete.SetActive(isDeleting);
        // Without an account both are left alone, as the stack around them is hidden.
        if (hasAccount)
        {
            _redeem.Show(isOnlineOnly: true);
            _connect.Show();
        }
        // The services can't be null when there is an account. A null id hides the line with the
        // player's id.
        _version.Show(hasAccount ? services!.GetUserId() : null);
    }
}
