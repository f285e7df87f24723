using Art;
using Engine;

namespace KalnClient;

/// <summary>A bar for a value that is divided into steps and shows what an attack would take from it.</summary>
public abstract class AHealthBarWithPrediction : Behaviour
{
    protected const int AMOUNT_SEGMENTS_PREWARM = 5, VALUE_PER_SEGMENT = 10, MAX_NUMBER_OF_SEGMENTS = 20;

    internal HealthBarSegment _segmentTemplate = null!;
    protected int _maxValue, _currentValue, _numMembers = 1;
    protected Color? _foregroundColor;
    private SpareCopies<HealthBarSegment>? _segmentPool;
    private RectTransform _canvas = null!;
    private float _containerScale = 1;
    private bool _showSegments;

    /// <param name="canvas">The canvas to whose pixels the lines between the steps are aligned.</param>
    public void Init(int maxValue, int numMembers, RectTransform canvas, float containerScale, bool showSegments)
    {
        (_maxValue, _currentValue, _numMembers) = (maxValue, maxValue, numMembers);
        (_canvas, _containerScale, _showSegments) = (canvas, containerScale, showSegments);
        _segmentPool ??= new(_segmentTemplate, GetDefaultSegmentsContainer(), AMOUNT_SEGMENTS_PREWARM);
        InitInternal();
        HidePrediction();
        UpdateMax(maxValue);
        UpdateRemainingTurns(null);
    }

    public void UpdateMax(int maxValue)
    {
        _maxValue = maxValue;
        UpdateForegroundToCurrentValue();
        ClearSegments();
        if (_showSegments) AddSegments();
    }

    public void UpdateValue(int newValue, bool updateVisuals)
    {
        _currentValue = newValue;
        if (updateVisuals) UpdateForegroundToCurrentValue();
    }

    public void SetForegroundColor(Color color)
    {
        _foregroundColor = color;
        UpdateForegroundColor();
    }

    public void ShowSegments() => AddSegments();
    public void ClearSegments() => _segmentPool?.ReturnAll();

    public float GetDividerPixelPerfectWidth() => FitToPixels(_segmentTemplate.RectTransform.SizeDelta.X);
    public float GetDividerPixelPerfectPosition(float position) => FitToPixels(position);

    /// <summary>The share of the full value below which a unit is nearly dead.</summary>
    internal const float NearDeath = 0.25f;
    protected bool IsNearDeath => _currentValue > 0 && _currentValue <= _maxValue * NearDeath;

    protected abstract void InitInternal();
    protected abstract void AddSegments();
    protected abstract void UpdateForegroundToCurrentValue();
    protected abstract void UpdateForegroundColor();
    public abstract void UpdateRemainingTurns(int? remainingTurns);
    public abstract void ShowPrediction(int currentValue, int minDamage, int maxDamage);
    public abstract void HidePrediction();

    /// <summary>Shows the value that has just been lost, until <see cref="HidePrediction"/>.</summary>
    public abstract void ShowLost(int before);
    protected abstract RectTransform GetDefaultSegmentsContainer();

    protected void AddSegments(HealthBarWithPredictionSection section, int count)
    {
        if (count < 2) return;
        var divider = GetDividerPixelPerfectWidth();
        var segment = (section.GetSegmentsContainer().Rect.Width - divider * (count - 1)) / count;
        for (var i = 1; i < count; i++) AddDivider(section, i * segment + (i - 1) * divider);
    }

    protected void AddDivider(HealthBarWithPredictionSection section, float position) => section.AddSegment(
        _segmentPool!.Take(section.GetSegmentsContainer()), GetDividerPixelPerfectPosition(position), GetDividerPixelPerfectWidth());

    private float FitToPixels(float length) =>
        UiUtils.CalculateObjectSizeForPixelPerfectRendering(length, Display.Size.X, _canvas.Rect.Width, _containerScale);
}

/// <summary>The bar of a single unit.</summary>
public sealed class HealthBarWithPrediction : AHealthBarWithPrediction
{
    internal RectTransform _barContainer = null!, _highlightContainer = null!;

    /// <summary>Where the turns are told that the bar lasts; null for bars that last as long as the unit.</summary>
    internal RectTransform? _remainingTurnsContainer;
    internal TextLabel? _remainingTurnsLabel;
    internal HealthBarWithPredictionSection _bar = null!;
    internal float _minWidth, _maxWidth = float.MaxValue;
    private float _scale = 1;
    private float? _barContainerWidth, _highlightInitialWidth;

    public override void UpdateRemainingTurns(int? remainingTurns)
    {
        _remainingTurnsContainer?.SceneObject.SetActive(remainingTurns != null);
        if (_remainingTurnsLabel != null) _remainingTurnsLabel.Text = $"{remainingTurns}";
    }

    public void SetHeight(float height)
    {
        foreach (var part in (ReadOnlySpan<RectTransform>)[RectTransform, _barContainer]) part.SizeDelta = part.SizeDelta with { Y = height };
    }

    public override void ShowPrediction(int currentValue, int minDamage, int maxDamage) =>
        _bar.ShowPrediction(FractionOf(currentValue), FractionOf(currentValue - maxDamage), FractionOf(currentValue - minDamage), minDamage, maxDamage);

    public override void HidePrediction()
    {
        UpdateForegroundToCurrentValue();
        _bar.HidePrediction();
    }

    public override void ShowLost(int before) => _bar.ShowLost(FractionOf(before));
    public void AddSegment(float position) => AddDivider(_bar, position);
    public void AddSegmentAtPercent(float pct) => AddSegment(pct * _bar.GetSegmentsContainer().Rect.Width);

    /// <summary>Scales the length of the bar within its limits.</summary>
    /// <returns>The scale that was applied.</returns>
    public float UpdateScale(float scale)
    {
        var fullWidth = _barContainerWidth ??= _barContainer.SizeDelta.X;
        var width = Math.Min(_maxWidth, Math.Max(_minWidth, fullWidth * scale));
        _barContainer.SizeDelta = _barContainer.SizeDelta with { X = width };
        _scale = width / fullWidth;
        UpdateForegroundToCurrentValue();
        return _scale;
    }

    protected override void InitInternal() { }
    protected override void AddSegments() => AddSegments(_bar, Math.Min(_maxValue / VALUE_PER_SEGMENT, MAX_NUMBER_OF_SEGMENTS));

    protected override void UpdateForegroundToCurrentValue()
    {
        var fraction = FractionOf(_currentValue);
        _bar.SetForegroundFill(fraction, IsNearDeath);
        _highlightInitialWidth ??= _highlightContainer.SizeDelta.X;
        _highlightContainer.SizeDelta = _highlightContainer.SizeDelta with { X = fraction * _scale * _highlightInitialWidth.Value };
    }

    protected override void UpdateForegroundColor() => _bar.SetForeGroundColor(_foregroundColor ?? Color.White);
    protected override RectTransform GetDefaultSegmentsContainer() => _bar.GetSegmentsContainer();

    private float FractionOf(int value) => _maxValue < 1 ? 0 : (float)Math.Clamp(value, 0, _maxValue) / _maxValue;
}

/// <summary>The bar of a squad, with a section for each member. The last section empties first.</summary>
public sealed class GroupHealthBarWithPrediction : AHealthBarWithPrediction
{
    private const int AmountSectionsPrewarm = 2;

    internal HealthBarWithPredictionSection FirstSection = null!, MiddleSection = null!, LastSection = null!;
    internal RectTransform _sectionsContainer = null!;
    internal int sectionsPadding = -3;
    private readonly List<HealthBarWithPredictionSection> _sections = [];
    private SpareCopies<HealthBarWithPredictionSection>? _middleSectionPool;
    private float _sectionsContainerWidth;

    public override void UpdateRemainingTurns(int? remainingTurns) { }

    /// <summary>Predicts from the value that the bar shows, not from the given one.</summary>
    public override void ShowPrediction(int currentValue, int minDamage, int maxDamage)
    {
        for (var i = 0; i < _sections.Count; i++)
        {
            _sections[i].ShowPrediction(
                FillOf(i, _currentValue), FillOf(i, _currentValue - maxDamage), FillOf(i, _currentValue - minDamage), minDamage, maxDamage);
        }
    }

    public override void HidePrediction()
    {
        UpdateForegroundToCurrentValue();
        foreach (var section in _sections) section.HidePrediction();
    }

    public override void ShowLost(int before)
    {
        for (var i = 0; i < _sections.Count; i++) _sections[i].ShowLost(FillOf(i, before));
    }

    /// <summary>Lays out three sections, as a preview of the view.</summary>
    internal void DoLayout()
    {
        _numMembers = 3;
        InitInternal();
    }

    protected override void InitInternal()
    {
        _sectionsContainerWidth = _sectionsContainer.Rect.Width;
        _middleSectionPool ??= new(MiddleSection, _sectionsContainer, AmountSectionsPrewarm);
        _middleSectionPool.ReturnAll();
        _sections.Clear();
        _sections.Add(FirstSection);
        MiddleSection.SceneObject.SetActive(_numMembers > 2);
        if (_numMembers > 2) _sections.Add(MiddleSection);
        for (var i = 3; i < _numMembers; i++) _sections.Add(_middleSectionPool.Take(_sectionsContainer));
        _sections.Add(LastSection);

        var width = (_sectionsContainerWidth - (_sections.Count - 1) * sectionsPadding) / _sections.Count;
        for (var i = 0; i < _sections.Count; i++)
        {
            _sections[i].SetPosition(i * (width + sectionsPadding), width);
            _sections[i].SceneObject.SetActive(true);
        }
    }

    protected override void AddSegments()
    {
        var count = Math.Min(_maxValue / VALUE_PER_SEGMENT, MAX_NUMBER_OF_SEGMENTS / Math.Max(1, _sections.Count));
        foreach (var section in _sections) AddSegments(section, count);
    }

    protected override void UpdateForegroundToCurrentValue()
    {
        for (var i = 0; i < _sections.Count; i++) _sections[i].SetForegroundFill(FillOf(i, _currentValue), IsNearDeath);
    }

    protected override void UpdateForegroundColor()
    {
        foreach (var section in _sections) section.SetForeGroundColor(_foregroundColor ?? Color.White);
    }

    protected override RectTransform GetDefaultSegmentsContainer() => FirstSection.GetSegmentsContainer();

    /// <summary>How full a section is. If the value can't be divided evenly, the first sections are larger.</summary>
    private float FillOf(int section, int value)
    {
        var (share, left) = Math.DivRem(_maxValue, _sections.Count);
        var start = section * share + Math.Min(section, left);
        if (section < left) share++;
        return share == 0 ? 0 : Math.Clamp((float)(value - start) / share, 0, 1);
    }
}

/// <summary>A section of a bar. The part that will remain lies over the part that may be lost, and that one over the part that will be lost.</summary>
public sealed class HealthBarWithPredictionSection : Behaviour
{
    [Setting] internal Image _foregroundBar = null!, _middleBar = null!, _backgroundBar = null!;
    [Setting] internal RectTransform _segmentsContainer = null!;

    /// <summary>The smallest share that is drawn, so that a nearly empty bar doesn't look empty.</summary>
    [Setting] internal float _minFillPct = 0.03f;
    private const float LeastSeen = 0.14f;

    /// <summary>The lost part of the bar, in a dark tone of the side's colour; only health bars have it.</summary>
    [Setting] internal Image? _lost;

    /// <summary>The warning frame around the bar of a unit that is nearly dead.</summary>
    [Setting] internal Image? _alarm;
    private Color _color = Color.White;
    private bool _isNearDeath;
    private RectTransform? _rectTransform;

    public RectTransform GetRectTransform() => _rectTransform ??= RectTransform;
    public RectTransform GetSegmentsContainer() => _segmentsContainer;

    public void SetPosition(float x, float width)
    {
        var rect = GetRectTransform();
        (rect.AnchoredPosition, rect.SizeDelta) = (rect.AnchoredPosition with { X = x }, rect.SizeDelta with { X = width });
    }

    public void ShowPrediction(float currentFill, float maximumDamageFill, float minimumDamageFill, int minDamage, int maxDamage)
    {
        Fill(_backgroundBar, Seen(currentFill));
        Fill(_foregroundBar, maximumDamageFill);
        Fill(_middleBar, minimumDamageFill);
        _backgroundBar.SceneObject.SetActive(true);
        _middleBar.SceneObject.SetActive(minDamage != maxDamage);
    }

    /// <summary>Shows the lost part behind the remaining one, up to the former value.</summary>
    public void ShowLost(float before)
    {
        Fill(_backgroundBar, before);
        _backgroundBar.SceneObject.SetActive(true);
    }

    public void HidePrediction()
    {
        _backgroundBar.SceneObject.SetActive(false);
        _middleBar.SceneObject.SetActive(false);
    }

    public void SetForegroundFill(float value, bool isNearDeath)
    {
        Fill(_foregroundBar, Math.Min(1, Math.Max(Seen(value), _minFillPct)));
        if (_lost == null) return;
        _isNearDeath = isNearDeath;
        _alarm?.SceneObject.SetActive(isNearDeath);
        SetForeGroundColor(_color);
    }

    /// <summary>The share that is drawn. The last remains of health are drawn larger, so that the unit doesn't seem dead.</summary>
    internal static float Seen(float share) => share > 0 ? Math.Max(share, LeastSeen) : share;

    /// <summary>Sets the colour of the bar. Near death it is yellow for both sides: white is only what a blow takes.</summary>
    public void SetForeGroundColor(Color color)
    {
        _color = color;
        _foregroundBar.Color = _isNearDeath ? UnitBarParts.NearDeath : color;
        _middleBar.Color = _foregroundBar.Color.Mix(Color.White, 0.5f);
        if (_lost != null) _lost.Color = UnitBarParts.LostOf(color);
    }

    public void AddSegment(HealthBarSegment divider, float position, float width) =>
        (divider.RectTransform.AnchoredPosition, divider.RectTransform.SizeDelta) = (new(position, 0), new(width, 0));

    // Makes an image as long as its share. It is shortened instead of cut off, because its ends are round.
    private static void Fill(Image bar, float share) => bar.RectTransform.AnchorMax = new(Math.Clamp(share, 0, 1), 1);
}

/// <summary>Fades a light in and out all the time, but never completely out.</summary>
internal sealed class AlarmLight : Behaviour
{
    private const float PerSecond = 1.1f, Least = 0.45f;

    protected override void OnFrame()
    {
        var wave = (1 + MathF.Cos(Clock.RealNow * PerSecond * MathF.Tau)) / 2;
        Get<Image>()!.Color = UnitBarParts.NearDeath with { A = Least + (1 - Least) * wave };
    }
}

/// <summary>The part of a bar that is added or taken away by a temporary effect.</summary>
public sealed class HealthBarBuff : Behaviour
{
    internal Image _positiveBuffImage = null!, _negativeBuffImage = null!;

    /// <param name="buffPct">The share of the bar's length, counted from its end; negative if it is taken away.</param>
    public void Show(float buffPct)
    {
        Show(_positiveBuffImage, buffPct);
        Show(_negativeBuffImage, -buffPct);

        static void Show(Image image, float share)
        {
            image.SceneObject.SetActive(share > 0);
            image.RectTransform.AnchorMin = new(1 - Math.Clamp(share, 0, 1), 0);
        }
    }
}

/// <summary>A line between two steps of a bar.</summary>
public sealed class HealthBarSegment : PoolableWidget;

/// <summary>Copies of a part of a view. Unused copies are switched off and stay where they are.</summary>
internal sealed class SpareCopies<T> where T : Component
{
    private readonly T _template;
    private readonly List<T> _copies = [];
    private int _used;

    public SpareCopies(T template, Transform parent, int prewarm)
    {
        _template = template;
        for (var i = 0; i < prewarm; i++) Take(parent);
        ReturnAll();
    }

    public T Take(Transform parent)
    {
        if (_used == _copies.Count) _copies.Add(EngineObject.Clone(_template, parent));
        var copy = _copies[_used++];
        if (copy.Transform.Parent != parent) copy.Transform.SetParent(parent, false);
        copy.SceneObject.SetActive(true);
        return copy;
    }

    public void ReturnAll()
    {
        for (var i = 0; i < _used; i++) _copies[i].SceneObject.SetActive(false);
        _used = 0;
    }
}
