namespace KalnMeta;

/// <summary>Rewarded videos that the player may watch.</summary>
public interface IAdsProgression
{
    /// <summary>Whether a video is available and the player may still watch one today.</summary>
    bool IsAdAvailable();
    IAdsTokenProgression GetAdsTokenProgression();

    /// <summary>Shows a video after which a merchant has other products. The callbacks are only called after <see cref="AdsAvailabilityResult.Success"/>.</summary>
    AdsAvailabilityResult ShowDailyDealsVideo(Action? onSuccess, Action? onError, Action? onAdClosedAndGameHasFocusAgain);

    /// <summary>For developers: allows all of a day's videos again.</summary>
    void CheatRefillAdViewTokens();

    /// <summary>Raised with whether a video is available now.</summary>
    event Action<bool> OnRewardedVideoAvailabilityChanged;
}

/// <summary>How many videos the player may still watch today.</summary>
public interface IAdsTokenProgression : IAbstractTokenProgression
{
    bool CanSpendDefaultAmount();
    bool SpendDefaultAmount();
}
