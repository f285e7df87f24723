namespace KalnMeta;

/// <summary>Shows rewarded videos. All events and callbacks come on the main thread.</summary>
public interface IAdsManager
{
    /// <summary>Raised with a description and a code.</summary>
    event Action<string?, int>? OnRewardedVideoAdShowFailed;

    /// <summary>Raised with the reward's name and amount, and the placement.</summary>
    event Action<string?, int, string?>? OnRewardedVideoAdClicked;

    /// <inheritdoc cref="OnRewardedVideoAdClicked"/>
    event Action<string?, int, string?>? OnRewardedVideoAdRewarded;
    event Action<bool>? OnRewardedVideoAvailabilityChanged;

    AdsAvailabilityResult ShowVideo(Action? onSuccess, Action? onFailure);

    /// <summary>The callbacks are only called after <see cref="AdsAvailabilityResult.Success"/>.</summary>
    AdsAvailabilityResult ShowVideo(string? placement, Action? onSuccess, Action? onFailure, Action? onAdClosedAndGameHasFocusAgain);
    bool IsVideoAvailable();
    void OnApplicationPause(bool pauseStatus);
    void InitUserId(string newUserId);
    void InitDelayed();
    void Validate();
    void EnableDebugOutput(bool enable);

    /// <summary>Has to be called once a frame.</summary>
    void Update();
}
