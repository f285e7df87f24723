using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Makes a button for a video grey as long as there is none to be seen.</summary>
public sealed class AdsButton : Engine.Behaviour
{
    private IAdsProgression? _adsProgression;
    private string _currentPathInScene = "";
    private bool _isBeingDestroyed;

    public void Init(IAdsProgression? adsProgression)
    {
        Unsubscribe();
        _adsProgression = adsProgression;
    }

    public void Show()
    {
        SaveCurrentPathInScene();
        Unsubscribe();
        if (_adsProgression != null) _adsProgression.OnRewardedVideoAvailabilityChanged += AdsProgressionOnOnRewardedVideoAvailabilityChanged;
        RefreshButton();
    }

    public void Hide() => Unsubscribe();

    public void RefreshButton()
    {
        if (SceneObject.ActiveInHierarchy) (Get<ImageDisabler>() ?? SceneObject.Add<ImageDisabler>()).SetEnabled(_adsProgression?.IsAdAvailable() == true);
    }

    public bool IsDestroyed() => _isBeingDestroyed || this == null;

    public void SaveCurrentPathInScene()
    {
        if (!IsDestroyed()) _currentPathInScene = PathOf(Transform);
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

    private static string PathOf(Engine.Transform place) => place.Parent == null ? place.SceneObject.Name : $"{PathOf(place.Parent)}/{place.SceneObject.Name}";

    private void AdsProgressionOnOnRewardedVideoAvailabilityChanged(bool canShowAds)
    {
        if (IsDestroyed())
            KalnViewLogger.Log("AdsButton.RefreshButton after being destroyed!", LogTopic.UI, LogLevel.Error, StackDict.New("_currentPathInScene", _currentPathInScene));
        else RefreshButton();
    }
}
