/*
 * Lists named states of the profile, settings and account popups, each a label with an action that
 * brings the menus there. An action first prepares what its state needs, such as progress or
 * services, and then shows the popup. Where a state lies deeper, it goes on to call a handler of
 * that popup. SettingsPage also has buttons for variants that aren't states, and MakeAccount
 * builds services for its account states.
 */
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The player's profile and its editing.</summary>
public sealed class ProfilePage : MenuPage
{
    public const string New = "New", Own = "Own", Avatars = "Avatars", Halls = "Halls", Other = "Other";

    public override string Name => "profile";

    /// <summary>
    /// Avatars and Halls open the profile first and then call the handler that starts editing. New
    /// shows the same popup as Own but leaves out Grow, so the two differ in the player's progress.
    /// </summary>
    protected override (string, Action<MenuSystems>)[] States =>
    [
        (Own, Open), (Avatars, menus =>
        {
            Open(menus);
            menus.playerProfile.Get()!.HandleEditAvatar();
        }),
        (Halls, menus =>
        {
            Open(menus);
            menus.playerProfile.Get()!.HandleEditThemeAndOrnament();
        }),
        (New, menus =>
        {
            menus.viewCommandExecutor.ToHome(false);
            menus.viewCommandExecutor.ShowCurrentPlayerProfilePopup();
        }),
        (Other, menus =>
        {
            menus.viewCommandExecutor.ToHome(false);
            menus.viewCommandExecutor.ShowPlayerProfilePopup("somebody", "Aldery", AvatarData.CreateDefault());
        }),
    ];

    /// <summary>
    /// Grow runs before the popup is shown, so that the popup opens with its result.
    /// </summary>
    private void Open(MenuSystems menus)
    {
        Grow();
        menus.viewCommandExecutor.ToHome(false);
        menus.viewCommandExecutor.ShowCurrentPlayerProfilePopup();
    }
}

/// <summary>The settings and the popups about the account.</summary>
public sealed class SettingsPage : MenuPage
{
    public const string Settings = "Settings", Account = "Account", OldAccount = "Account of a veteran", Languages = "Languages", Rate = "Rate", Terms = "Terms", KoreanTerms = "Terms in Korea",
        Tracking = "Before the system asks", Deletion = "Deletion", BeingDeleted = "Being deleted";

    /// <summary>
    /// How long the pending state stays on screen in BeingDeleted before the confirmation follows.
    /// </summary>
    private const float SecondsUntilDeleted = 2;

    public override string Name => "settings";

    /// <summary>
    /// These actions get no menus as an argument, unlike the states, so they reach them through
    /// MadeUp.Menus.
    /// </summary>
    protected override DebugElement[] Controls =>
    [
        new DebugButton("Terms for the first time", () => ShowTerms(it => it.ShowFirstTime())), new DebugButton("Terms that have changed", () => ShowTerms(it => it.ShowUpdate())),
        new DebugButton("Deletion confirmed", () => MadeUp.Menus.deleteUser.Get()!.ShowForReceivedServerConfirmation()),
    ];

    /// <summary>
    /// Whatever changes the player or the services runs before Open, so that the settings are shown
    /// with it. OldAccount is Account with Grow in front.
    /// </summary>
    protected override (string, Action<MenuSystems>)[] States =>
    [
        (Settings, menus =>
        {
            // New players can't choose the speed of battles yet, so that the progress is raised.
            menus.Player.FeatureUnlocker.ForceDownloadDLC();
            Open(menus);
        }),
        (Account, menus =>
        {
            menus.Services = MakeAccount();
            Open(menus);
        }),
        (OldAccount, menus =>
        {
            Grow();
            menus.Services = MakeAccount();
            Open(menus);
        }),
        (Languages, menus =>
        {
            Open(menus);
            menus.languagePopup.Get()!.AnimateShow();
        }),
        (Rate, menus => menus.rateUs.Get()!.Show(() => EndRating(menus, "RateApp"), () => EndRating(menus, "DismissPopup"))), (Terms, menus => menus.termsOfService.Get()!.Show()),
        ("Report of a battle", menus => menus.reportBattleIssue.Get()!.Show()), ("Leaving the game", menus => menus.quitGamePopup.Get()!.AnimateShow()), ("Newer version", menus => menus.updateClientPopup.Get()!.Show()),
        (KoreanTerms, menus => menus.koreanTermsOfService.Get()!.Show(menus.koreanTermsOfService.Hide)), (Tracking, menus => menus.preConsent.Get()!.Show()),
        (Deletion, menus => menus.viewCommandExecutor.SettingsRightToBeForgottenDeleteUserButtonClicked(() => { })),
        (BeingDeleted, menus =>
        {
            // Kept in a variable so that the delayed confirmation goes to the same popup that
            // showed the pending state.
            var screen = menus.deleteUser.Get()!;
            screen.ShowForPendingServerConfirmation();
            Tween.Pause(SecondsUntilDeleted).OnDone(screen.ShowForReceivedServerConfirmation);
        }),
    ];

    /// <summary>Closes the popup and logs the button, as the result looks the same for each.</summary>
    private static void EndRating(MenuSystems menus, string chosen)
    {
        QMLogger.LogDebug($"{chosen} tapped");
        menus.rateUs.Get()!.AnimateHide();
    }

    /// <summary>
    /// Shows the popup first and then lets the caller switch it to a variant, the first time or an
    /// update.
    /// </summary>
    private void ShowTerms(Action<TermsOfServicePopup> say)
    {
        var popup = MadeUp.Menus.termsOfService.Get()!;
        popup.Show();
        say(popup);
    }

    /// <summary>
    /// Starts from home, whatever was open before. Unlike the method of the same name in
    /// ProfilePage it doesn't call Grow, so a state that needs progress has to raise it beforehand.
    /// </summary>
    private static void Open(MenuSystems menus)
    {
        menus.viewCommandExecutor.ToHome(false);
        menus.viewCommandExecutor.ShowSettings();
    }

    /// <summary>An account at a server that never answers, with all services.</summary>
    internal static GameServices MakeAccount()
    {
        // The data is reset before it is handed to the services, which start from that state.
        UserProgressionData data = new();
        data.Reset();
        // The build settings are shared by the whole program. They are replaced only while the
        // services are constructed and then put back, so that other pages keep their own. The
        // construction therefore has to stay between the two assignments.
        var build = BuildSettings.Current;
        BuildSettings.Current = new() { vellIdApplicationId = "game-1", vellIdBaseUrl = "https://login.example.org" };
        GameServices services = new(EnvironmentData.For("game.example.org"), null, Content, data, new MockUserProgressionSave(), new TimeSource(), new NullLogger());
        BuildSettings.Current = build;
        // Can only be set once the services exist, as the sender belongs to them. The function
        // ignores its argument, so every call gets a transport made in the same way.
        services.webSender.Line = static _ => ServerTransport.For("", null);
        return services;
    }
}
