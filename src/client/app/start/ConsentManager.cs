using KalnCore;

namespace KalnClient;

/// <summary>What the player allows one of the services that collect data, by the id that the consent service gives it.</summary>
public sealed record Consent(string TemplateId, bool Status);

/// <param name="ShouldCollectConsent">The player has not decided yet, or has to decide anew.</param>
public sealed record ConsentStatus(bool ShouldCollectConsent, IReadOnlyList<Consent> Consents);

/// <summary>An outside service that asks the player what data may be collected, on screens of its own, and keeps the answers.</summary>
public interface IConsentService
{
    void Start(bool previewVersion, Action<ConsentStatus> onReady, Action<string> onError);
    void ShowFirstLayer(Action<IReadOnlyList<Consent>> onDismissed);
}

/// <summary>Those whom the player's decisions concern. What a build does not have need not be told.</summary>
public interface IDataCollectors
{
    void SetAdsConsent(bool isGiven) { }
    void LimitAttributionDataSharing(bool isLimited) { }
    void SetAnalyticsConsent(bool isGiven) { }
    void SetMessagingConsent(bool isGiven) { }
    void SetCrashReporting(bool isOn) { }
}

/// <summary>Asks for consent where a service does so, and passes every decision on. Without a service there is nothing to ask.</summary>
public sealed class ConsentManager(IConsentService? service, IDataCollectors? collectors = null)
{
    private const string Attribution = "VwrRpxZya2kQ2a", Analytics = "29mJsvlaI11Q-E", Messaging = "Rn6OH-y6r", Crashes = "sZ2L7bt5E";

    /// <summary>As the log calls those whom consents concern.</summary>
    private static readonly Dictionary<string, string> _names =
        new() { [Attribution] = "Attribution", [Analytics] = "FirebaseAnalytics", [Messaging] = "FirebaseMessaging", [Crashes] = "FirebaseCrashlytics" };
    private static readonly HashSet<string> _adsServices = ["1nasfC285", "E9_0Uabd-M", "sfc75P78E", "XFP7dVCf4", "ew7Aqvxg4xfK_e", "oQpwPQtR6"];

    private bool _initialized, _shouldCollectConsent, _tryCollectConsentOnInitComplete;

    public bool UseConsentManager() => service != null;

    /// <param name="onComplete">Also when the service cannot be reached: the game goes on without it.</param>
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

    /// <summary>Asks if that is due. A service that is not ready yet asks as soon as it is; nobody waits for that.</summary>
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

    /// <summary>One that is not in the list has not been refused.</summary>
    public static bool IsGivingConsentToAllAdNetworks(IReadOnlyList<Consent> consents) => !consents.Any(it => _adsServices.Contains(it.TemplateId) && !it.Status);
}
