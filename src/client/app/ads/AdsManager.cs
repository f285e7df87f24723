using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>An event of the service for rewarded videos, which can come on any thread.</summary>
public abstract record VideoEvent
{
    /// <summary>The text about the event for later crash reports.</summary>
    public abstract string Breadcrumb { get; }
    public virtual LogTopic Topic => LogTopic.Ads;

    public sealed record Initialized : VideoEvent { public override string Breadcrumb => "InitCompletedEvent"; }
    public sealed record Available(bool IsAvailable) : VideoEvent { public override string Breadcrumb => "RewardedVideoAvailabilityChangedEvent"; }
    public sealed record Opened : VideoEvent { public override string Breadcrumb => "RewardedVideoAdOpenedEvent"; }
    public sealed record Closed : VideoEvent { public override string Breadcrumb => "RewardedVideoAdClosedEvent"; }
    public sealed record Clicked(string? RewardName, int RewardAmount, string? PlacementName) : VideoEvent { public override string Breadcrumb => "RewardedVideoAdClickedEvent"; }
    public sealed record Rewarded(string? RewardName, int RewardAmount, string? PlacementName) : VideoEvent { public override string Breadcrumb => "RewardedVideoAdRewardedEvent"; }
    public sealed record ShowFailed(string? Description, int Code) : VideoEvent
    {
        public override string Breadcrumb => $"RewardedVideoAdShowFailedEvent code: {Code} description: {Description}";
    }
    public sealed record Impression(string Platform, string? Source, string? UnitName, string? Format, double? Revenue) : VideoEvent
    {
        public override string Breadcrumb => "ImpressionSuccessEvent";
    }

    /// <summary>The result of starting the service that checks the quality of videos.</summary>
    /// <param name="Error">The error; null if the service is ready.</param>
    public sealed record QualityMonitor(string? Error = null, string? Message = null) : VideoEvent
    {
        public override string Breadcrumb => Error is null ? "AdsManager.adQualitySdkInitSuccess" : $"AdsManager.adQualitySdkInitFailed {Error} message: {Message}";
        public override LogTopic Topic => LogTopic.General;
    }
}

/// <summary>An outside service that shows videos for rewards.</summary>
public interface IRewardedVideos
{
    void Start(string applicationKey, string userId, Action<VideoEvent> onEvent);
    bool IsVideoAvailable();
    void Show(string placement);
    void OnApplicationPause(bool isPaused);
    void Validate();
    void EnableDebugOutput(bool isOn);
}

/// <summary>Shows rewarded videos, one at a time, to the player for whom the service was started.</summary>
/// <param name="now">Returns the seconds since a fixed moment.</param>
public sealed class AdsManager(string applicationKey, IRewardedVideos service, ITracking tracking, Func<double> now, bool isDelayed = false) : IAdsManager
{
    private const string Currency = "USD";

    /// <summary>The longest time in seconds between the end of a video and its reward.</summary>
    private const double LongestWaitForResult = 5;

    private readonly MainThreadDispatcher _happened = new();
    private string? _userId;
    private bool _isInitialized, _hasUserChanged, _wasDelayed;
    private Video? _video;

    private sealed record Video(Action? OnSuccess, Action? OnFailure, Action? OnClosed)
    {
        public bool IsOpen, HasResult;
        public double? ClosedAt;
    }

    public event Action<string?, int>? OnRewardedVideoAdShowFailed;
    public event Action<string?, int, string?>? OnRewardedVideoAdClicked;
    public event Action<string?, int, string?>? OnRewardedVideoAdRewarded;
    public event Action<bool>? OnRewardedVideoAvailabilityChanged;

    /// <returns>A manager that never has a video if the build or the system has no such service.</returns>
    public static IAdsManager Create(BuildSettings build, OutsideServices outside, ITracking tracking, bool isDelayed) =>
        !build.hideAllAds && build.adsApplicationKey is { Length: > 0 } key && outside.Videos is { } videos ? new AdsManager(key, videos, tracking, static () => Environment.TickCount64 / 1000.0, isDelayed) : new EmptyAdsManager();

    public bool IsVideoAvailable() => _isInitialized && !_hasUserChanged && service.IsVideoAvailable();
    public AdsAvailabilityResult ShowVideo(Action? onSuccess, Action? onFailure) => ShowVideo("", onSuccess, onFailure, null);

    public AdsAvailabilityResult ShowVideo(string? placement, Action? onSuccess, Action? onFailure, Action? onAdClosedAndGameHasFocusAgain)
    {
        var result = _video is { } shown ? shown.IsOpen ? AdsAvailabilityResult.IsAlreadyShowingAnAd : AdsAvailabilityResult.IsAlreadyTryingToShowAnAd
            : IsVideoAvailable() ? AdsAvailabilityResult.Success : AdsAvailabilityResult.NoRewardedVideosAvailable;
        KalnViewLogger.AddBreadcrumb(LogTopic.Ads, "AdsManager.ShowVideo : AdsAvailabilityResult.{0}", result);
        if (result != AdsAvailabilityResult.Success) return result;
        _video = new(onSuccess, onFailure, onAdClosedAndGameHasFocusAgain);
        service.Show(placement ?? "");
        return result;
    }

    /// <summary>Sets whether the player allows all video services to collect data.</summary>
    public static void Consent(IDataCollectors collectors, bool isGiven)
    {
        Tell($"consent: {isGiven}");
        collectors.SetAdsConsent(isGiven);
    }

    public void OnApplicationPause(bool pauseStatus)
    {
        Tell($"application paused: {pauseStatus}");
        service.OnApplicationPause(pauseStatus);
    }

    public void Validate()
    {
        Tell("validate");
        service.Validate();
    }

    public void EnableDebugOutput(bool enable)
    {
        Tell($"debug output: {enable}");
        service.EnableDebugOutput(enable);
    }

    public void InitUserId(string newUserId)
    {
        if (_isInitialized && _userId != newUserId && !_hasUserChanged)
        {
            // The service would give the reward to the previous player.
            KalnViewLogger.AddBreadcrumb(LogTopic.Ads, "AdsManager.Init: User id changed");
            Tell($"no more videos in this run: the player was {_userId} and is {newUserId}");
            _hasUserChanged = true;
            OnRewardedVideoAvailabilityChanged?.Invoke(false);
        }
        if (_isInitialized) return;
        _userId = newUserId;
        if (!isDelayed) Start();
    }

    public void InitDelayed()
    {
        (_wasDelayed, isDelayed) = (isDelayed, false);
        Start();
    }

    public void Update()
    {
        _happened.Update();
        // A player who closes a video early gets nothing, and some services don't report that.
        if (_video is { HasResult: false, ClosedAt: { } closedAt } && now() - closedAt > LongestWaitForResult) End(_video.OnFailure);
    }

    private void Start()
    {
        if (_isInitialized || string.IsNullOrEmpty(_userId)) return;
        _isInitialized = true;
        KalnViewLogger.AddBreadcrumb(LogTopic.Ads, "AdsManager.Init (delayed: {0})", _wasDelayed);
        Tell($"start for {_userId}");
        service.Start(applicationKey, _userId, happened => _happened.Dispatch(() => Take(happened)));
    }

    private void Take(VideoEvent happened)
    {
        KalnViewLogger.AddBreadcrumb(happened.Topic, "{0}", happened.Breadcrumb);
        if (happened is not VideoEvent.Impression) Tell($"{happened}");
        switch (happened)
        {
            case VideoEvent.Available it: OnRewardedVideoAvailabilityChanged?.Invoke(it.IsAvailable && !_hasUserChanged); break;
            case VideoEvent.Opened when _video is { } video: video.IsOpen = true; break;
            case VideoEvent.Clicked it: OnRewardedVideoAdClicked?.Invoke(it.RewardName, it.RewardAmount, it.PlacementName); break;
            case VideoEvent.Rewarded it:
                End(_video?.OnSuccess, () => OnRewardedVideoAdRewarded?.Invoke(it.RewardName, it.RewardAmount, it.PlacementName));
                break;
            case VideoEvent.ShowFailed it:
                // A video that was never opened is never closed either.
                if (_video is { IsOpen: false } failed) failed.ClosedAt ??= now();
                End(_video?.OnFailure, () => OnRewardedVideoAdShowFailed?.Invoke(it.Description, it.Code));
                break;
            case VideoEvent.Closed when _video is { } video:
                video.ClosedAt ??= now();
                if (video.HasResult) End(null);
                break;
            case VideoEvent.Impression it: tracking.OnAdImpressionSuccess(it.Platform, it.Source, it.UnitName, it.Format, Currency, it.Revenue ?? 0); break;
        }
    }

    private static void Tell(string what) => QMLogger.LogDebug($"[AdsManager] {what}");

    /// <summary>Ends a video. The caller gets the result before the video is reported as closed, each of them once, whatever the order of the service's events.</summary>
    /// <param name="tellOthers">Reports the result even if the caller no longer waits.</param>
    private void End(Action? tellResult, Action? tellOthers = null)
    {
        if (_video is not { } video)
        {
            tellOthers?.Invoke();
            return;
        }
        var hadResult = video.HasResult;
        video.HasResult = true;
        if (video.ClosedAt is not null) _video = null;
        if (!hadResult) tellResult?.Invoke();
        tellOthers?.Invoke();
        if (video.ClosedAt is not null) video.OnClosed?.Invoke();
    }
}
