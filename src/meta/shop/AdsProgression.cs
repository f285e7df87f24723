/*
 * Offers rewarded videos to a player who is online and has view tokens left. The constructor ties
 * the ads manager's events to tracking and to this class's own event. A request to show a video
 * checks the connection first, then the tokens, and only then reaches the ads manager, whose
 * result is returned unchanged. The configuration is held here for the placement and in the token
 * progression, so both copies have to change together.
 */
namespace KalnMeta;

/// <summary>Shows rewarded videos. The callers give the reward in their callbacks.</summary>
public sealed class AdsProgression : IAdsProgression
{
    private readonly IAdsManager _adsManager;
    private readonly AdsTokenProgression _adsTokenProgression;
    private readonly IGameEventService _gameEventService;
    private AdsConfigDto? _configDto;

    public event Action<bool>? OnRewardedVideoAvailabilityChanged;

    public AdsProgression(
        IAdsManager adsManager, IAdsProgressionData adsProgressionData, IUserProgressionSave userProgressionSave, IGameEventService gameEventService,
        ITracking tracking, AdsConfigDto? configDto)
    {
        (_adsManager, _gameEventService, _configDto) = (adsManager, gameEventService, configDto);
        _adsTokenProgression = new(adsProgressionData.GetAdsTokenProgressionData(), userProgressionSave, configDto);
        adsManager.OnRewardedVideoAdShowFailed += tracking.AdRewardedVideoAdShowFailed;
        adsManager.OnRewardedVideoAdClicked += tracking.AdRewardedVideoAdClicked;
        adsManager.OnRewardedVideoAdRewarded += tracking.AdRewardedVideoAdRewarded;
        adsManager.OnRewardedVideoAvailabilityChanged += tracking.AdRewardedVideoAvailabilityChanged;
        // The lambda reads the event each time it is raised. Adding the event's delegate directly
        // would pass on its present value, which is null here, and later subscribers would hear
        // nothing.
        adsManager.OnRewardedVideoAvailabilityChanged += isAvailable => OnRewardedVideoAvailabilityChanged?.Invoke(isAvailable);
    }

    public void UpdateConfig(AdsConfigDto? configDto)
    {
        _configDto = configDto;
        _adsTokenProgression.UpdateConfig(configDto);
    }

    public IAdsTokenProgression GetAdsTokenProgression() => _adsTokenProgression;
    public bool IsAdAvailable() => _gameEventService.IsOnline() && _adsTokenProgression.CanSpendDefaultAmount() && _adsManager.IsVideoAvailable();

    public AdsAvailabilityResult ShowDailyDealsVideo(Action? onSuccess, Action? onError, Action? onAdClosedAndGameHasFocusAgain) =>
        ShowVideo(_configDto?.placementDailyDeals, onSuccess, onError, onAdClosedAndGameHasFocusAgain);

    public void CheatRefillAdViewTokens() => _adsTokenProgression.Cheat_RefillTokens();

    /// <summary>Shows a video. The view is only counted when the video was watched to its end.</summary>
    private AdsAvailabilityResult ShowVideo(string? placement, Action? onSuccess, Action? onFailure, Action? onAdClosedAndGameHasFocusAgain)
    {
        if (!_gameEventService.IsOnline()) return AdsAvailabilityResult.Offline;
        if (!_adsTokenProgression.CanSpendDefaultAmount()) return AdsAvailabilityResult.NotEnoughTokensLeft;
        // The combined delegate runs the caller's callback first, so the token is not yet spent
        // while the reward is given. An exception in that callback would keep the view from being
        // counted. A null callback leaves just the counting.
        return _adsManager.ShowVideo(placement, onSuccess + CountView, onFailure, onAdClosedAndGameHasFocusAgain);

        void CountView() => _adsTokenProgression.SpendDefaultAmount();
    }
}
