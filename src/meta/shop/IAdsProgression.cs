namespace KalnMeta;

/// <summary>Rewarded videos that the player may watch.</summary>
public interface IAdsProgression
{
    /// <summary>There is one, and the player may still watch one today.</summary>
    bool IsAdAvailable();
    IAdsTokenProgression GetAdsTokenProgression();

    /// <summary>For other products of a merchant. The callbacks come only after <see cref="AdsAvailabilityResult.Success"/>.</summary>
    AdsAvailabilityResult ShowDailyDealsVideo(Action? onSuccess, Action? onError, Action? onAdClosedAndGameHasFocusAgain);

    /// <summary>For developers.</summary>
    void CheatRefillAdViewTokens();

    /// <summary>Whether there is one now.</summary>
    event Action<bool> OnRewardedVideoAvailabilityChanged;
}

/// <summary>How many videos the player may still watch today.</summary>
public interface IAdsTokenProgression : IAbstractTokenProgression
{
    bool CanSpendDefaultAmount();
    bool SpendDefaultAmount();
}
