using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>
/// Shows a short animated clip in place of an offer's picture. The clips are made in code and named like the pictures of news (<see cref="NewsPicture"/>): each hero or thing in the name comes near, one after the other.
/// </summary>
public sealed class OfferVideo : Behaviour
{
    private const float Seconds = 6, Apart = 0.5f, Far = 0.55f, Near = 1.12f;

    private static OfferVideo? _currentlyActiveOfferVideo;

    private static SoundEvent? Jingle => SoundPlayer.Instance?.soundSetup.upgradeOrItemRarity[0];

    private string _offerId = "";
    private Image? _videoImage;
    private Tween? _playing;

    /// <summary>Parts of the offer that are hidden while the clip is running.</summary>
    public List<SceneObject> HideWhilePlaying { get; } = [];
    public Action? OnFinishVideo { get; set; }
    public bool IsPlayingVideo => _videoImage != null;

    public static bool CanPlayVideo(string offerId) => NewsPicture.IsDrawn(offerId);

    public void Setup(string offerId) => _offerId = offerId;

    /// <summary>Starts the clip and stops another one that is running.</summary>
    public void PlayVideo(string offerId)
    {
        if (_currentlyActiveOfferVideo != null) _currentlyActiveOfferVideo.StopVideo();
        (_currentlyActiveOfferVideo, _offerId) = (this, offerId);
        var size = RectTransform.Rect.Size;
        var image = Shape.New<Image>("Video", "", this).Stretch();
        if (!NewsPicture.Show(image, offerId, null, size.X, size.Y))
        {
            Destroy(image.SceneObject);
            return;
        }
        _videoImage = image;
        image.Transform.SiblingIndex = 0;
        foreach (var part in HideWhilePlaying) part.SetActive(false);
        var actors = image.GetInChildren<Image>().Where(it => it != image && it.Sprite != null).ToList();
        _playing = Tween.Flow([
            .. actors.Select((actor, i) => (i * Apart, Tween.To(actor, () => new Vector3(Far), it => actor.Transform.LocalScale = it, new Vector3(Near), Seconds - i * Apart, Ease.CubicOut))),
            (0, Tween.Pause(Seconds)),
        ]).OnDone(StopVideo);
        // The sound belongs to the opening of chests, so that it has to be loaded here.
        SoundPlayer.Instance?.PlayStinger(Jingle);
    }

    public void StopVideo()
    {
        if (_currentlyActiveOfferVideo == this) _currentlyActiveOfferVideo = null;
        if (_videoImage == null) return;
        _playing?.Destroy();
        SoundPlayer.Instance?.StopSoundEvent(Jingle);
        Destroy(_videoImage.SceneObject);
        (_videoImage, _playing) = (null, null);
        foreach (var part in HideWhilePlaying)
            if (part != null) part.SetActive(true);
        OnFinishVideo?.Invoke();
    }

    public void ToggleVideo()
    {
        if (IsPlayingVideo) StopVideo();
        else if (CanPlayVideo(_offerId)) PlayVideo(_offerId);
    }

    public void Unload() => StopVideo();

    protected override void OnDisabled() => Unload();
}
