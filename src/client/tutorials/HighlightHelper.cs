using Engine;

namespace KalnClient;

/// <summary>Turns the highlights of a step into holes of the darkness: it finds their elements, and lets them appear and disappear softly.</summary>
public sealed class HighlightHelper
{
    /// <summary>The frames in a second for which the speeds of fading are meant.</summary>
    private const float FramesPerSecond = 60, VignetteIntroSpeed = 0.1f, HideSpeed = 0.4f, Gone = 0.02f, Margin = 26;

    /// <summary>The share of the usual darkness for steps that only propose something. All other controls can be used as well, and have to look like it.</summary>
    private const float DarknessOfProposals = 0.55f;

    private const int FramesBetweenSearches = 6;

    private static readonly float[] _startScaleConstants = [1, 1.2f, 1.5f, 2], _fallOffConstants = [0.7f, 1.2f, 0.3f, 5, 15];

    private readonly Dictionary<TutorialElementIdentifier, TutorialElement> _tutorialElementCache = [];
    private readonly TutorialVignette _vignette;
    private readonly Completion.PressButtonCompletion _press;
    private readonly List<Highlight> _highlights;
    private List<Highlight>? _overrideHighlights;
    private float _transitionFraction, _appearDelay, _cachedAppearDelay;
    private bool _hiding;
    private int _numHighlights = -1;
    private readonly Dictionary<TutorialElementIdentifier, int> _nextSearch = [];
    private KalnBasePopup? _popup;

    public HighlightHelper(Tutorial.TutorialPart step, EngineObject parent)
    {
        (_highlights, _press) = (step.dialog.highlights, step.completion.PressButton);
        _vignette = TutorialVignette.Create(parent);
        // The darkness lies behind all other parts of the step.
        _vignette.Transform.SiblingIndex = 0;
        _vignette.Init(step.completion, step.GetDarkenIntensity() * (step.isFree ? DarknessOfProposals : 1), !step.isFree);
        UpdateHighlights();
    }

    /// <summary>How visible the highlights are, from 0 to 1.</summary>
    public float Fraction => _transitionFraction;

    public void Show()
    {
        (_hiding, _transitionFraction) = (false, 0);
        _appearDelay = _cachedAppearDelay = _highlights.Count > 0 ? _highlights[0].appearDelay : 0;
    }

    public void Hide()
    {
        if (_hiding) return;
        (_hiding, _transitionFraction) = (true, 1);
        _vignette.LetThrough();
    }

    public bool IsHiding => _hiding;
    public bool HideIsDone() => _hiding && _transitionFraction <= Gone;
    public bool DetectChanges() => _highlights.Count > 0 && _highlights[0].appearDelay != _cachedAppearDelay;
    public List<Highlight> GetHightlights() => _overrideHighlights ?? _highlights;
    public static float GetStartScale(Highlight.StartScale startScale) => _startScaleConstants[(int)startScale];
    public static float GetFalloff(Highlight.Falloff falloff) => _fallOffConstants[(int)falloff];

    /// <summary>Returns the scale of a hole, which shrinks to its size while the darkness appears.</summary>
    public float GetCurrentScale(float startScale) => startScale - (startScale - 1) * _transitionFraction;

    public void SetHighlightPosition(Vector2 position) => FirstOverride().position = position;
    public void SetHighlightSize(Vector2 size) => FirstOverride().size = size;
    public void SetHighlightPosition(int index, Vector2 position) => Override(index, it => it.position = position);
    public void SetHighlightSize(int index, Vector2 size) => Override(index, it => it.size = size);
    public void OverrideAllHighlights() => _overrideHighlights ??= _highlights.ConvertAll(it => it.Copy());

    /// <summary>Returns the element that a step points at; null while it can't be seen. If the page was rebuilt, its new element is found.</summary>
    public TutorialElement? GetTutorialElement(TutorialType type, string? dynamicId)
    {
        TutorialElementIdentifier identifier = new(type, dynamicId);
        if (type < TutorialType.OwnUnit && KalnCampaignScreen.IsCelebrating) return null;
        // After a new popup the element is checked at once, as it may be covered now.
        var popup = Globals.Get()?.menuSystems?.PopupOnTop;
        var hasChanged = popup != _popup;
        _popup = popup;
        if (_tutorialElementCache.TryGetValue(identifier, out var known))
        {
            // From time to time it is checked whether the element is covered.
            var isThere = known != null && known.ActiveAndEnabled && TutorialElements.Is(TutorialElements.Of(known.SceneObject) ?? known, type, dynamicId);
            if (isThere && (!hasChanged && Clock.Frame % FramesBetweenSearches != 0 || (type < TutorialType.OwnUnit ? TutorialElements.IsReachable(known!) : TutorialElements.Find(type, dynamicId) == known))) return known;
            _tutorialElementCache.Remove(identifier);
        }
        if (Clock.Frame < _nextSearch.GetValueOrDefault(identifier)) return null;
        if (TutorialElements.Find(type, dynamicId) is { } found) return _tutorialElementCache[identifier] = found;
        _nextSearch[identifier] = Clock.Frame + FramesBetweenSearches;
        return null;
    }

    /// <summary>Returns the element's place on the canvas of the step, from its middle.</summary>
    public Rect? GetPlace(TutorialType type, string? dynamicId) => GetTutorialElement(type, dynamicId) is { } element ? OnCanvas(element.OnScreen()) : null;

    /// <summary>Returns the place of the panel that the element lies on; null if there is none.</summary>
    public Rect? GetPlaceOfPanel(TutorialType type, string? dynamicId) =>
        type < TutorialType.OwnUnit && GetTutorialElement(type, dynamicId)?.GetInParents<PanelPopup>() is { } popup ? OnCanvas(popup.Panel.OnScreen()) : null;

    private Rect? OnCanvas(Rect seen)
    {
        var container = _vignette.GetHighlightContainer();
        return container.ScreenToLocal(seen.Min, null, out var low) && container.ScreenToLocal(seen.Max, null, out var high) ? Rect.MinMax(low, high) : null;
    }

    public void UpdateHighlights()
    {
        var all = GetHightlights();
        if (all.Count != _numHighlights)
        {
            _vignette.ClearHighlights();
            _numHighlights = all.Count;
        }
        var isAnythingThere = false;
        for (var i = 0; i < all.Count; i++) isAnythingThere |= UpdateHighlight(i, all[i]);
        // The darkness is only shown if the wanted button is there, or the player could do nothing.
        _vignette.SceneObject.SetActive(isAnythingThere && (!_press.Enable || GetTutorialElement(_press.TypeId, _press.DynamicId) != null));
    }

    /// <summary>Has to be called once a frame.</summary>
    public void Update()
    {
        UpdateHighlights();
        _vignette.SetAlpha(_transitionFraction);
        if (_appearDelay > 0)
        {
            _appearDelay -= Clock.RealDelta;
            return;
        }
        var frames = Clock.RealDelta * FramesPerSecond;
        if (_hiding)
        {
            _transitionFraction *= MathF.Pow(1 - HideSpeed, frames);
            if (_transitionFraction <= Gone) _transitionFraction = 0;
        }
        else
        {
            _transitionFraction = 1 - (1 - _transitionFraction) * MathF.Pow(1 - VignetteIntroSpeed, frames);
            // The fraction comes closer and closer to 1 but never reaches it, so the end is set here.
            if (_transitionFraction >= 1 - Gone / 2) _transitionFraction = 1;
        }
        _vignette.SetAlpha(_transitionFraction);
    }

    public void Destroy()
    {
        if (_vignette != null) EngineObject.Destroy(_vignette.SceneObject);
    }

    /// <returns>Whether the element was found.</returns>
    private bool UpdateHighlight(int index, Highlight it)
    {
        var (position, anchors, size) = (it.position, it.anchors, it.size);
        if (it.PositionType == TutorialPositionType.TutorialElement && GetPlace(it.TutorialElement, it.TutorialElementDynamicId) is { } place)
        {
            (position, anchors) = (place.Center + it.PositionOffset, new(0.5f));
            if (size == default) size = place.Size + new Vector2(Margin);
        }
        if (size == default) return false;
        _vignette.UpdateHighlight(
            index, position, size * GetCurrentScale(GetStartScale(it.startScale)), anchors, it.inputBlockerOffsetMin, it.inputBlockerOffsetMax, GetFalloff(it.falloff), it.rotation);
        return true;
    }

    private Highlight FirstOverride() => (_overrideHighlights ??= [_highlights.Count > 0 ? _highlights[0].Copy() : new()])[0];

    private void Override(int index, Action<Highlight> change)
    {
        if (index >= _highlights.Count) return;
        OverrideAllHighlights();
        if (index < _overrideHighlights!.Count) change(_overrideHighlights[index]);
    }
}
