using Engine;

namespace KalnClient;

/// <summary>Fades a scene to black and back, as between two shots of a film.</summary>
public sealed class MovieOverlay : Behaviour
{
    public Image fullBlack = null!;

    /// <summary>A picture on the overlay. It is hidden when the black fades away from the scene behind.</summary>
    public SceneObject? content;

    /// <summary>Seconds</summary>
    public float timeToBlack = 1, timeFromBlack = 1;
    private float _timer;
    private bool _fadingToBlack, _fadingAway, _fadeIn, _transitionOut;

    public bool IsBlack { get; private set; }

    /// <summary>Whether the overlay has faded away for good; it can't be used again.</summary>
    public bool IsDone { get; private set; }
    public bool Idling => !(_fadingToBlack || _fadingAway || _fadeIn || _transitionOut || IsDone);

    public void FadeToBlack()
    {
        if (!_fadingToBlack) (IsBlack, _timer, _fadingToBlack) = (false, 0, true);
    }

    /// <summary>Fades from black to the overlay's content.</summary>
    public void FadeIn()
    {
        if (!_fadeIn) (_timer, _fadeIn) = (0, true);
    }

    /// <summary>Fades from black to the scene behind the overlay.</summary>
    public void FadeAway()
    {
        (IsBlack, _timer, _fadingAway) = (false, 0, true);
        if (content != null) content.SetActive(false);
    }

    /// <summary>Removes the overlay by enlarging it beyond the screen.</summary>
    public void TransitionOut() => (_transitionOut, _timer) = (true, 0);

    public void SetFullBlackAlfa(float alpha) => fullBlack.Color = fullBlack.Color.WithAlpha(alpha);

    /// <summary>Runs the started fades in this order. They share one timer, which each new fade sets back.</summary>
    protected override void OnFrame()
    {
        _timer += Clock.Delta;
        if (_fadingToBlack)
        {
            SetFullBlackAlfa(ShareOf(timeToBlack));
            if (_timer >= timeToBlack) (_fadingToBlack, IsBlack) = (false, true);
        }
        else if (_fadingAway)
        {
            SetFullBlackAlfa(1 - ShareOf(timeFromBlack));
            if (_timer >= timeFromBlack) (_fadingAway, IsDone) = (false, true);
        }
        else if (_fadeIn)
        {
            SetFullBlackAlfa(1 - ShareOf(timeToBlack));
            if (_timer >= timeToBlack) (_fadeIn, IsBlack) = (false, false);
        }
        else if (_transitionOut)
        {
            var size = 1 + ShareOf(timeToBlack);
            Transform.LocalScale = new(size, size, 1);
            if (_timer >= timeToBlack) (_transitionOut, IsDone) = (false, true);
        }
    }

    private float ShareOf(float seconds) => _timer < seconds ? _timer / seconds : 1;
}
