using KalnCore;

namespace KalnClient;

/// <summary>The player's decision about a service that collects data, with the service's ID.</summary>
public sealed record Consent(string TemplateId, bool Status);

/// <param name="ShouldCollectConsent">Whether the player still has to decide, or has to decide again.</param>
public sealed record ConsentStatus(bool ShouldCollectConsent, IReadOnlyList<Consent> Consents);

/// <summary>An outside service that asks the player for his consent on its own screens and stores the answers.</summary>
public interface IConsentService
{
    void Start(bool previewVersion, Action<ConsentStatus> onReady, Action<string> onError);
    void ShowFirstLayer(Action<IReadOnlyList<Consent>> onDismissed);
}

/// <summary>The services to which the player's decisions apply. Missing ones are ignored.</summary>
public interface IDataCollectors
{
    void SetAdsConsent(bool isGiven) { }
    void LimitAttributionDataSharing(bool isLimited) { }
    void SetAnalyticsConsent(bool isGiven) { }
    void SetMessagingConsent(bool isGiven) { }
    void SetCrashReporting(bool isOn) { }
}

/// <summary>Asks for the player's consent if there is a service for that, and passes on each decision.</summary>
public sealed class ConsentManager(IConsentService? service, IDataCollectors? collectors = null)
{
    private const string Attribution = "VwrRpxZya2kQ2a", Analytics = "29mJsvlaI11Q-E", Messaging = "Rn6OH-y6r", Crashes = "sZ2L7bt5E";

    /// <summary>The names of the services in the log.</summary>
    private static readonly Dictionary<string, string> _names =
        new() { [Attribution] = "Attribution", [Analytics] = "FirebaseAnalytics", [Messaging] = "FirebaseMessaging", [Crashes] = "FirebaseCrashlytics" };
    private static readonly HashSet<string> _adsServices = ["1nasfC285", "E9_0Uabd-M", "sfc75P78E", "XFP7dVCf4", "ew7Aqvxg4xfK_e", "oQpwPQtR6"];

    private bool _initialized, _shouldCollectConsent, _tryCollectConsentOnInitComplete;

    public bool UseConsentManager() => service != null;

    /// <param name="onComplete">Called even if the service can't be reached, because the game continues without it.</param>
    public void Initialize(Action onComplete, bool previewVersion)
    {
        if (service == null)
        {
            onComplete();
            return;
        }
        service.Start(previewVersion, HandleReady, message =>
        {
            QMLogger.LogDebug($"Consent service Initialize: {message}");
            onComplete();
        });

        void HandleReady(ConsentStatus status)
        {
            _initialized = true;
            if (status.ShouldCollectConsent && _tryCollectConsentOnInitComplete)
            {
                _tryCollectConsentOnInitComplete = false;
                ShowConsentScreen(onComplete);
                return;
            }
            if (status.ShouldCollectConsent) _shouldCollectConsent = true;
            else ApplyConsent(status.Consents);
            onComplete();
        }
    }

    /// <summary>Asks the player if that is due. If the service isn't ready yet, it asks later, and the game doesn't wait for that.</summary>
    public void TryCollectConsent(Action onComplete)
    {
        if (_shouldCollectConsent)
        {
            _shouldCollectConsent = false;
            ShowConsentScreen(onComplete);
            return;
        }
        if (!_initialized) _tryCollectConsentOnInitComplete = true;
        onComplete();
    }

    public void ShowConsentScreen(Action onComplete)
    {
        if (service == null) return;
        if (!_initialized)
        {
            QMLogger.LogWarning("ShowConsentScreen: SDK not initialized");
            return;
        }
        QMLogger.LogDebug("ShowConsentScreen");
        service.ShowFirstLayer(consents =>
        {
            _shouldCollectConsent = false;
            ApplyConsent(consents);
            onComplete();
        });
    }

    public void ApplyConsent(IReadOnlyList<Consent> consents)
    {
        QMLogger.LogDebug("Apply Consent");
        if (collectors == null) return;
        AdsManager.Consent(collectors, IsGivingConsentToAllAdNetworks(consents));
        foreach (var (id, status) in consents)
        {
            if (_names.TryGetValue(id, out var name)) QMLogger.LogDebug($"[{name}] Set Consent = {status}");
            switch (id)
            {
                case Attribution: collectors.LimitAttributionDataSharing(!status); break;
                case Analytics: collectors.SetAnalyticsConsent(status); break;
                case Messaging: collectors.SetMessagingConsent(status); break;
                case Crashes: collectors.SetCrashReporting(status); break;
            }
        }
    }

    /// <summary>A service that isn't in the list was not refused.</summary>
    public static bool IsGivingConsentToAllAdNetworks(IReadOnlyList<Consent> consents) => !consents.Any(it => _adsServices.Contains(it.TemplateId) && !it.Status);
}
