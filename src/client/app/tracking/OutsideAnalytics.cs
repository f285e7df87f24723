using System.Diagnostics;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>An outside service that is told how the game is used and why it fails. It may be asked on any thread, once it has said that it is ready.</summary>
public interface IOutsideAnalytics
{
    /// <summary>Calls back once, with whether it can be used in this run.</summary>
    void Start(Action<bool> onReady);
    void LogEvent(string eventName, IReadOnlyList<(string Name, object? Value)> parameters);
    void LogException(Exception exception);
    void Log(string message);
    void SetUserId(string userId);
    void SetUserProperty(string name, string? value);

    /// <summary>Goes with the reports of faults that follow.</summary>
    void SetCustomKey(string key, string value);
}

public interface IFirebaseAnalytics
{
    void LogException(Exception exception);
    void LogEvent(string eventName, params (string Name, object? Value)[] parameters);
    void Log(string message);
}

/// <summary>Takes everything from the first moment on, from any thread, and hands it over when the service is ready: events, then exceptions, then lines. If it never will be, nothing is kept.</summary>
public sealed class QueuedFirebaseAnalytics(IOutsideAnalytics service) : IFirebaseAnalytics
{
    private readonly Lock _lock = new();
    private readonly List<(int Order, Action Send)> _waiting = [];
    private bool? _isReady;

    public void Load()
    {
        var watch = Stopwatch.StartNew();
        service.Start(isReady =>
        {
            if (isReady)
            {
                QMLogger.LogDebug($"Loading firebase took: {watch.ElapsedMilliseconds} milliseconds");
                Log("InitializeFirebase done");
            }
            else QMLogger.LogError("Could not resolve all Firebase dependencies: they cannot be used in this run");
            Begin(isReady);
            if (isReady) QMLogger.LogDebug("Firebase dependencies initialised properly");
        });
    }

    private void Begin(bool isReady)
    {
        Action[] waiting;
        lock (_lock)
        {
            _isReady = isReady;
            waiting = isReady ? [.. _waiting.OrderBy(it => it.Order).Select(it => it.Send)] : [];
            _waiting.Clear();
        }
        foreach (var send in waiting) send();
    }

    public void LogEvent(string eventName, params (string Name, object? Value)[] parameters) => Add(0, () => service.LogEvent(eventName, parameters));
    public void LogException(Exception exception) => Add(1, () => service.LogException(exception));
    public void Log(string message) => Add(2, () => service.Log(message));
    public void SetUserId(string userId) => Add(0, () => service.SetUserId(userId));
    public void SetUserProperty(string name, string? value) => Add(0, () => service.SetUserProperty(name, value));
    public void SetCustomKey(string key, string value) => Add(0, () => service.SetCustomKey(key, value));

    private void Add(int order, Action send)
    {
        lock (_lock)
        {
            if (_isReady == null) _waiting.Add((order, send));
            if (_isReady != true) return;
        }
        send();
    }
}

/// <summary>What the content says about events that go outside.</summary>
public sealed class FirebaseTrackingFilter(Func<GlobalValuesDTO> getGlobalValues)
{
    public bool ShouldTrackEvent(string name) => !getGlobalValues().ignoreFirebaseEvents.Contains(name);

    /// <summary>So many more are told of each purchase, by their numbers.</summary>
    public int GetNumExtraPurchaseTrackingEvents() => getGlobalValues().numExtraCustomFirebasePurchaseEvents;
}

/// <summary>What whoever advertises the game wants to know: which players stay, pay and come far. The content can leave out events.</summary>
public sealed class UserAcquisitionAlgorithmsTrackingService(QueuedFirebaseAnalytics analytics, FirebaseTrackingFilter filter) : ITracking
{
    /// <summary>From then on players fight as they like.</summary>
    private const string LastLesson = "burrowers";

    public void OnJoinGuild(string? guildId) => Log("join_group", ("group_id", guildId));
    public void OnGooglePlayConnected() => Log("sign_up", ("method", "google play"));
    public void OnGameCenterConnected() => Log("sign_up", ("method", "game center"));
    public void OnVellIdConnected() => Log("sign_up", ("method", "vell id"));
    public void TutorialBegin(string? tutorialId) => Log("tutorial_begin", ("tutorialId", tutorialId));

    public void TutorialComplete(string? tutorialId)
    {
        if (tutorialId == LastLesson) Log("tutorial_complete", ("tutorialId", tutorialId));
    }

    public void OfferSeen(
        OfferGUID offerId, RealMoneyProductConfigId? productId, int productAmount, string? currencyType, int currencyAmount, int secondsSinceOfferActivated, int secondsUntilOfferExpires,
        OfferSeenLocationType offerLocationType, int offerSeenLocationIdValue, string? offerSeenLocationIdName) =>
        Log("view_promotion", ("promotion_id", $"{TrackingHash.GetHashForTracking(offerId.GetStringValue() ?? "")}"), ("location_id", $"{offerLocationType}_{offerSeenLocationIdValue}"));

    public void OnStoreTabOpened() => Log("store_tab_opened", ("location_id", ""));
    public void AdRewardedVideoAdClicked(string? rewardName, int rewardAmount, string? placementName) => Log("ad_started");
    public void AdRewardedVideoAdRewarded(string? rewardName, int rewardAmount, string? placementName) => Log("ad_rewarded", ("ad_type", "rewarded_video"));
    public void OnAdImpressionSuccess(string? ad_platform, string? ad_source, string? ad_unit_name, string? ad_format, string? currency, double value) => Log(
        "ad_impression", ("ad_platform", ad_platform), ("ad_source", ad_source), ("ad_unit_name", ad_unit_name), ("ad_format", ad_format), ("currency", currency), ("value", value));
    public void PlayerLevelUp(int level) => Log("level_up", ("character", "Player"), ("level", level));
    public void StartBattle(string? levelName) => Log("level_start", ("level_name", levelName));
    public void EndBattle(string? levelName, bool wasSuccessful) => Log("level_end", ("level_name", levelName), ("success", wasSuccessful));
    public void SummoningPortal(string? portalId) => Log("summoning_portal", ("portalId", portalId));
    public void UnlockHero(string? heroId) => Log("unlock_hero", ("heroId", heroId));
    public void TrackLanguageChanged(string? previousLanguageCode, string? newLanguageCode) => analytics.SetUserProperty("current_language", newLanguageCode);

    /// <summary>Nobody outside learns whose account it is.</summary>
    public void SetUserId(string? newUserId)
    {
        if (!string.IsNullOrEmpty(newUserId)) analytics.SetUserId(Md5.CreateMd5("Firebase" + newUserId));
    }

    private void Log(string name, params (string Name, object? Value)[] parameters)
    {
        if (filter.ShouldTrackEvent(name)) analytics.LogEvent(name, parameters);
    }
}
