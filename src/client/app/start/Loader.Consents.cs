using System.Collections;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// The player's agreement and consents, with one question after the other above the loading screen
public sealed partial class Loader
{
    private const string FunnelStepTosPopupShown = "0020_ToS_PopupShown", FunnelStepTosPopupAccepted = "0025_ToS_Accepted",
        FunnelStepAttShowPrepopup = "0035_ATTShowPrePopup", FunnelStepAttShowPopup = "0040_ATTShowPopup";

    private MenuSystems _menus = null!;
    private Engine.Routine? _startupPopups;
    private bool _isConsentManagerStarted;

    /// <summary>Whether the player is asked. This isn't so for automatic runs, where nobody could answer.</summary>
    internal bool AsksForConsents { get; set; }

    /// <summary>Manages the consents. Without a service, and on systems that require none, nothing is asked.</summary>
    internal ConsentManager ConsentManager { get; set; } = new(OutsideServices.Current.Consents, OutsideServices.Current.Collectors);
    internal AppTrackingTransparencyManager TrackingConsent { get; set; } = new();

    /// <summary>Whether there are terms. Without a page for them no agreement is needed.</summary>
    private static bool HasTerms => KalnLocalization.Languages.GetTermsOfServiceUrl() != "";

    /// <summary>Starts the service for consents early, so that it is ready for its question. Otherwise the question would appear later over a page of the game.</summary>
    internal void StartConsents()
    {
        if (_isConsentManagerStarted) return;
        _isConsentManagerStarted = true;
        if (ConsentManager.UseConsentManager()) ConsentManager.Initialize(static () => { }, (Globals.Get()?.settings ?? Settings.OfThisBuild()).IsFeatureToggleEnabled(FeatureToggle.PreviewConsentVersion));
    }

    /// <returns>Whether all questions are answered.</returns>
    private bool AreStartupPopupsDone()
    {
        _startupPopups ??= Run(ShowStartupPopups());
        if (!_startupPopups.Done) return false;
        _startupPopups = null;
        return true;
    }

    private IEnumerator ShowStartupPopups()
    {
        if (!AsksForConsents || _player == null || _forceLoadScene != null) yield break;
        StartConsents();
        yield return AcceptTermsSequence(_player);
        yield return RequestIosAppTrackingConsent(_player);
        yield return CollectDataCollectionConsent();
        yield return WaitForPlatformServiceSignIn(_player);
    }

    private IEnumerator AcceptTermsSequence(UserProgression player)
    {
        var terms = player.termsOfServiceProgression;
        // These steps are also reported for players without a question. Otherwise they would seem to have left here.
        AddFunnelStep(player, FunnelStepTosPopupShown);
        if (HasTerms && terms.NeedsToAcceptTermsOfService(TermsOfServiceType.RegularTermsOfService))
        {
            _menus.termsOfService.Get()!.Show();
            yield return UntilClosed(_menus.termsOfService);
        }
        yield return AcceptKoreanTerms(terms, TermsOfServiceType.KoreanTermsOfService, _menus.koreanTermsOfService);
        yield return AcceptKoreanTerms(terms, TermsOfServiceType.KoreanPrivacyPolicy, _menus.koreanPrivacyPolicy);
        AddFunnelStep(player, FunnelStepTosPopupAccepted);
    }

    private static IEnumerator AcceptKoreanTerms(ITermsOfServiceProgression terms, TermsOfServiceType type, IMenu<KoreanTermsOfServicePopup> menu)
    {
        if (!HasTerms || !terms.NeedsToAcceptTermsOfService(type)) yield break;
        var popup = menu.Get()!;
        popup.Show(() =>
        {
            popup.AnimateHide();
            terms.AcceptTermsOfService(type);
        });
        yield return UntilClosed(menu);
    }

    private IEnumerator RequestIosAppTrackingConsent(UserProgression player)
    {
        int? status = null;
        TrackingConsent.GetTrackingConsentStatus(it => status = it);
        yield return new WaitForCondition(() => status != null);
        if (status != AppTrackingTransparencyManager.NotDecided) yield break;
        AddFunnelStep(player, FunnelStepAttShowPrepopup);
        _menus.preConsent.Get()!.Show();
        yield return UntilClosed(_menus.preConsent);
        AddFunnelStep(player, FunnelStepAttShowPopup);
        TrackingConsent.TryRequestTrackingConsent(Globals.Get()?.gameServices?.deviceIdentifierTracker);
    }

    private IEnumerator CollectDataCollectionConsent()
    {
        yield return new WaitForCallback(ConsentManager.TryCollectConsent);
    }

    /// <summary>Signs the player in to the phone's game service, once on each device. If he changes to another account, this doesn't return.</summary>
    private IEnumerator WaitForPlatformServiceSignIn(UserProgression player)
    {
        var isAutomatic = player.FeatureUnlocker.PlatformGameServiceAutoSignIn();
        KalnViewLogger.AddBreadcrumb(LogTopic.MultiDeviceFlow, "PlatformGameServiceAutoSignIn: {0}", isAutomatic);
        if (!isAutomatic || Globals.Get()?.gameServices?.clientSaveData.GetUserData().triedToGoogleConnect != false) yield break;
        KalnViewLogger.AddBreadcrumb(LogTopic.MultiDeviceFlow, "Attempting to automatically connect to Google Play");
        var isDone = false;
        _menus.viewCommandExecutor.ConnectToGooglePlay(result =>
        {
            KalnViewLogger.AddBreadcrumb(LogTopic.MultiDeviceFlow, "Google Play connect finished: {0}", result);
            isDone = result != MultiDeviceFlowResult.SWITCH_USER;
        }, automatic: true, _loadingScreen!.Transform, fake: false);
        yield return new WaitForCondition(() => isDone);
    }

    private static IEnumerator UntilClosed(IMenu menu)
    {
        yield return new WaitForCondition(() => menu.GetScreenStatus() is not (ScreenStatus.Enabled or ScreenStatus.BecomingDisabled));
    }

    private static void AddFunnelStep(UserProgression player, string? step) => player.userFunnelProgression.AddFunnelStep(step, CampaignType.Standard);
}
