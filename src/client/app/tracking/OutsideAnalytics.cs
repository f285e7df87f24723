using System.Diagnostics;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>An outside service that gets events and errors. When it is ready, it can be called on any thread.</summary>
public interface IOutsideAnalytics
{
    /// <summary>Calls back once with whether the service can be used in this run.</summary>
    void Start(Action<bool> onReady);
    void LogEvent(string eventName, IReadOnlyList<(string Name, object? Value)> parameters);
    void LogException(Exception exception);
    void Log(string message);
    void SetUserId(string userId);
    void SetUserProperty(string name, string? value);

    /// <summary>Sets a value that is sent with later error reports.</summary>
    void SetCustomKey(string key, string value);
}

public interface IFirebaseAnalytics
{
    void LogException(Exception exception);
    void LogEvent(string eventName, params (string Name, object? Value)[] parameters);
    void Log(string message);
}

/// <summary>
/// Collects everything from the start on and from any thread, until the service is ready. Then it passes on the events, the exceptions and the log lines. If the service can't be used, nothing is kept.
/// </summary>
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

/// <summary>The content's settings for events to outside services.</summary>
public sealed class FirebaseTrackingFilter(Func<GlobalValuesDTO> getGlobalValues)
{
    public bool ShouldTrackEvent(string name) => !getGlobalValues().ignoreFirebaseEvents.Contains(name);

    /// <summary>The number of additional events for each purchase.</summary>
    public int GetNumExtraPurchaseTrackingEvents() => getGlobalValues().numExtraCustomFirebasePurchaseEvents;
}

/// <summary>Sends the events that are needed for advertising the game: which players stay, pay and make progress. The content can switch events off.</summary>
public sealed class UserAcquisitionAlgorithmsTrackingService(QueuedFirebaseAnalytics analytics, FirebaseTrackingFilter filter) : ITracking
{
    /// <summary>The last tutorial, after which the player is free to choose his battles.</summary>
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

    /// <summary>Passes on only a hash, because outside services must not get the player's ID itself.</summary>
    public void SetUserId(string? newUserId)
    {
        if (!string.IsNullOrEmpty(newUserId)) analytics.SetUserId(Md5.CreateMd5("Firebase" + newUserId));
    }

    private void Log(string name, params (string Name, object? Value)[] parameters)
    {
        if (filter.ShouldTrackEvent(name)) analytics.LogEvent(name, parameters);
    }
}
