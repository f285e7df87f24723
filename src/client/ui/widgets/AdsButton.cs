using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A button that plays a video. It appears as soon as a video is available, and turns grey when that is no longer so.</summary>
public sealed class AdsButton : Engine.Behaviour
{
    private IAdsProgression? _adsProgression;
    private string _currentPathInScene = "";
    private bool _isBeingDestroyed, _isWanted, _isFree;

    public void Init(IAdsProgression? adsProgression)
    {
        Unsubscribe();
        _adsProgression = adsProgression;
    }

    /// <param name="isWanted">Whether a video would bring anything now.</param>
    /// <param name="isFree">Whether the button gives the reward without a video.</param>
    public void Show(bool isWanted, bool isFree = false)
    {
        (_isWanted, _isFree) = (isWanted, isFree);
        SceneObject.SetActive(isWanted && IsAvailable);
        SaveCurrentPathInScene();
        Unsubscribe();
        if (_adsProgression != null) _adsProgression.OnRewardedVideoAvailabilityChanged += AdsProgressionOnOnRewardedVideoAvailabilityChanged;
        RefreshButton();
    }

    public void Hide() => Unsubscribe();

    private bool IsAvailable => _isFree || _adsProgression?.IsAdAvailable() == true;

    public void RefreshButton()
    {
        if (_isWanted && IsAvailable) SceneObject.SetActive(true);
        if (SceneObject.ActiveInHierarchy) GetOrAddComponent<ImageDisabler>().SetEnabled(IsAvailable);
    }

    public bool IsDestroyed() => _isBeingDestroyed || this == null;

    public void SaveCurrentPathInScene()
    {
        if (!IsDestroyed()) _currentPathInScene = RenderUtil.GetHierarchyString(Transform);
    }

    public void Unsubscribe()
    {
        if (_adsProgression != null) _adsProgression.OnRewardedVideoAvailabilityChanged -= AdsProgressionOnOnRewardedVideoAvailabilityChanged;
    }

    protected override void OnDestroyed()
    {
        _isBeingDestroyed = true;
        Unsubscribe();
    }

    private void AdsProgressionOnOnRewardedVideoAvailabilityChanged(bool canShowAds)
    {
        if (IsDestroyed())
            KalnViewLogger.Log("AdsButton.RefreshButton after being destroyed!", LogTopic.UI, LogLevel.Error, StackDict.New("_currentPathInScene", _currentPathInScene));
        else RefreshButton();
    }
}
