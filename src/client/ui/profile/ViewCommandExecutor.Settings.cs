using System.Collections;
using System.Security.Cryptography;
using System.Text;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

// Settings and links to web pages
public sealed partial class ViewCommandExecutor
{
    /// <summary>The length of the hash by which the support can identify an account.</summary>
    private const int ShownSecretLength = 12;

    public void ShowSettings() => menus.settingsMenu.Get()!.Show();

    /// <summary>Copies the text, as the only way to share on this platform.</summary>
    public void Share(ShareMode shareMode, string text, string? androidTitle) => Devices.Clipboard = text;

    public void OpenUrl(string url)
    {
        if (string.IsNullOrEmpty(url))
        {
            ShowSimpleMessagePopup("UI/NotAvailable", null);
            return;
        }
        var opener = new SceneObject("Address").Add<CallbackGameObject>();
        opener.Run(Open());

        IEnumerator Open()
        {
            // The player should see the pressed button before another window covers it.
            yield return new WaitSeconds(0.1f, realTime: true);
            Display.Open(url);
            EngineObject.Destroy(opener.SceneObject);
        }
    }

    public void OpenFacebook() => OpenCommunity(UrlTarget.Facebook);
    public void OpenDiscord() => OpenCommunity(UrlTarget.Discord);

    /// <summary>Opens a page of the community. A build without one has no button for it.</summary>
    private void OpenCommunity(UrlTarget target)
    {
        if (new ActiveBuildSettings().GetUrl(target) is { } url) OpenUrl(url);
    }

    /// <summary>Opens the screen of the consent service.</summary>
    public void ShowPrivacySettings()
    {
        if (Loader.Started() && Loader.Get().ConsentManager is { } manager && manager.UseConsentManager()) manager.ShowConsentScreen(static () => { });
        else ShowSimpleMessagePopup("UI/NotAvailable", null);
    }

    public void ShowPrivacyPolicy(bool showConfirmationPopup) => OpenAfterQuestion("UI/Settings_ConfirmUrl_PrivacyPolicy", KalnLocalization.Languages.GetPrivacyPolicyUrl(), showConfirmationPopup, staysOpen: false);
    public void ShowTermsOfService(bool showConfirmationPopup) => OpenAfterQuestion("UI/Settings_ConfirmUrl_TermsOfUse", KalnLocalization.Languages.GetTermsOfServiceUrl(), showConfirmationPopup, staysOpen: true);

    /// <summary>Opens the support's page, which gets the player's id.</summary>
    public void ContactCustomerSupport()
    {
        QMLogger.LogDebug("Contact customer support");
        var services = Globals.Get()?.gameServices;
        var url = Globals.Get()?.globalValues?.supportUrl ?? "";
        foreach (var (name, value) in ((string, string?)[])
        [
            ("userId", services?.GetUserId()), ("client", GetClientSecretForSupportUrl(services?.Debug_GetClientSecret())), ("game", "gorvanel"), ("language", Terms.Language),
            ("language_for_url", KalnLocalization.Languages.GetCurrentSupportedLanguageCodeForSupportUrl()), ("version", new ActiveBuildSettings().VersionWithVersionCode),
            ("device", Devices.Model), ("os", Devices.OperatingSystem), ("level", $"{menus.Player.playerProgression.GetPowerLevel().GetValue()}"),
        ]) url = url.Replace($"{{{name}}}", Uri.EscapeDataString(value ?? ""), StringComparison.Ordinal);
        // Sends the logs, so that the support can see what has happened.
        if (url != "" && services is { crashLogManager: { } logs, logUploadManager: var uploads })
        {
            logs.UploadLogs("OPENING_SUPPORT", LogMetadata.UploadType.Manual);
            uploads.UploadUserProgression();
            if (LastBattleReplay.Get() is { } replay) uploads.UploadReplay($"{Guid.NewGuid()}", ReplaySerializer.SerializeReplay(replay, optimize: false));
        }
        OpenUrl(url);
    }

    /// <summary>A hash of the account's secret. The secret itself must not leave the device, as it opens the account.</summary>
    internal static string GetClientSecretForSupportUrl(string? secret) =>
        string.IsNullOrEmpty(secret) ? "" : Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(secret)))[..ShownSecretLength];

    private void OpenAfterQuestion(string question, string url, bool asks, bool staysOpen)
    {
        if (!asks) OpenUrl(url);
        else ShowGenericMessagePopup(null, text => text.Show(question), null, GenericMessagePopup.ButtonConfig.TappableGreenButton(null, null, () =>
        {
            if (!staysOpen) CloseGenericMessagePopup();
            OpenUrl(url);
        }), null, null, null, null, null, showCloseButtons: true, usePlainTextComponent: false, canCloseSelf: true);
    }
}
