using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>How far a bar is open, from 0 to 1, and how high that makes it.</summary>
/// <param name="dynamicMaskedContent">What is seen only when it is open.</param>
/// <param name="expandedPadding">Around that; less than nothing where it takes the place of something else.</param>
internal sealed class InfoBarExpansion(RectTransform dynamicMaskedContent, float collapsedHeight, int expandedPadding)
{
    public float Expansion { get; set; }
    public float ExpandedHeight { get; private set; }
    public float Height => collapsedHeight + Expansion * (ExpandedHeight - collapsedHeight);
    public void Measure() => ExpandedHeight = collapsedHeight + MathF.Max(0, dynamicMaskedContent.Rect.Height + expandedPadding);
}

/// <summary>
/// Tells the most important in the panel of a battle. Where there is more to tell, a button opens it upwards, over the board; it stays open for whatever is looked at next.
/// Hidden and shown again within a frame, it stays as it is.
/// </summary>
[FrameOrder(51)]
public abstract class ExpandableInfoBar : Behaviour
{
    /// <summary>What the button takes from the width of the title.</summary>
    internal const float ToggleSize = 56;

    private const float ToggleSeconds = 0.15f, BelowContent = 22, AboveBar = 150;
    private const int OverCards = 6;

    private Canvas _canvas = null!;
    private Raycaster _raycaster = null!;
    private SceneObject _background = null!, _maskableArea = null!;
    private TextLabel _more = null!;
    private TextLabel? _summary;
    private InfoBarExpansion _expansion = null!;
    private Button _toggleButton = null!;
    private Image _toggleSign = null!;
    private Tween? _expandTween;
    private bool _isExpanded, _isAnimating, _didAnimationEndThisFrame, _isHidden, _wasHiddenThisFrame;

    /// <summary>Cards lie where the bar opens.</summary>
    internal Func<bool>? LiesBehindCards { private get; set; }

    internal Button ToggleButton => _toggleButton;

    /// <summary>Nothing where the summary says everything.</summary>
    private protected abstract string? TellMore();

    /// <summary>Cheaper to answer than what it is.</summary>
    private protected virtual bool HasMore => TellMore() is { } more && _more.PreferredFor(more, _more.RectTransform.Rect.Width).Y > _summary!.RectTransform.Rect.Height;

    public bool IsHidden() => _isHidden;
    public bool WasHiddenThisFrame() => _wasHiddenThisFrame;
    public bool IsOrWillBeHidden() => IsHidden() || WasHiddenThisFrame();

    public void Init()
    {
        ResetExpand();
        _isHidden = false;
        Hide();
    }

    /// <summary>Once all is filled in.</summary>
    public virtual void Show()
    {
        (_isHidden, _wasHiddenThisFrame) = (false, false);
        SetVisible(true);
        ImmediatelyUpdateHeight();
    }

    public virtual void Hide()
    {
        if (!_isHidden) _wasHiddenThisFrame = true;
    }

    public void ResetExpand()
    {
        StopCurrentExpandTween();
        (_isExpanded, _expansion.Expansion) = (false, 0);
        UpdateToggle();
        ApplyHeight();
    }

    public void ImmediatelyUpdateHeight()
    {
        _toggleButton.SceneObject.SetActive(HasMore);
        if (_isExpanded || _isAnimating) Measure();
        ApplyHeight();
    }

    public void HandleExpandButtonTapped()
    {
        if (!_isExpanded) Measure();
        PlayExpandTween(_isExpanded ? 0 : 1);
        _isExpanded = !_isExpanded;
        UpdateToggle();
    }

    /// <summary>From now on the height follows in each frame, until <see cref="HandleAnimationEnd"/>.</summary>
    public void HandleAnimationStart() => _isAnimating = true;
    public void HandleAnimationEnd() => (_isAnimating, _didAnimationEndThisFrame) = (false, true);

    /// <summary>The marked words of what is told only in the open bar explain themselves, too.</summary>
    private protected void LinkMore(StatefulAbilityConfiguration? ability) => ClickableTextLinks.On(_more, ability);

    /// <summary>What is told takes the place of the summary.</summary>
    private protected void BuildExpansion(TextLabel summary)
    {
        var place = summary.RectTransform;
        BuildExpansion(summary, place.AnchoredPosition.X, -place.AnchoredPosition.Y, place.SizeDelta.X);
    }

    /// <param name="summary">Lies where more is told; nothing where that follows below.</param>
    private protected void BuildExpansion(TextLabel? summary, float left, float top, float width)
    {
        (_canvas, _raycaster, _summary) = (SceneObject.Add<Canvas>(), SceneObject.Add<Raycaster>(), summary);
        // Taps beside its parts are none on the board.
        GetOrAddComponent<HitArea>().RaycastTarget = true;
        (RectTransform.AnchorMin, RectTransform.AnchorMax, RectTransform.Pivot) = (default, new(1, 0), new(0.5f, 0));
        var background = Shape.New<Image>("Background", "panel", this).Stretch();
        (background.Transform.SiblingIndex, background.RaycastTarget, _background) = (0, false, background.SceneObject);

        var area = Shape.New<RectTransform>("More", "", this);
        (area.AnchorMin, area.AnchorMax, area.OffsetMin, area.OffsetMax) = (default, new(0, 1), new(left, BelowContent), new(left + width, -top));
        area.SceneObject.Add<RectMask>();
        _maskableArea = area.SceneObject;
        _more = Text("", "body", area, Align.UpperLeft, 0, 0, width, 0, Align.UpperLeft);
        (_more.Wrap, _more.MinSize, _more.MaxSize) = (true, _more.FontSize * 0.5f, _more.FontSize);
        ClickableTextLinks.On(_more);
        _expansion = new(_more.RectTransform, KalnInfoBarHud.Height, (int)(top + BelowContent - KalnInfoBarHud.Height));

        _toggleButton = At(Shape.New<Button>("Expand", "button", this), Align.UpperRight, -4, -2, ToggleSize, ToggleSize - 4);
        _toggleButton.Clicked.Add(HandleExpandButtonTapped);
        _toggleSign = Sign("down", "text", _toggleButton, Align.MiddleCenter, 0, 2, 30);
        ResetExpand();
    }

    protected override void OnLateFrame()
    {
        if (_isHidden) return;
        if (_isAnimating || _didAnimationEndThisFrame) ApplyHeight();
        _didAnimationEndThisFrame = false;
        if (_wasHiddenThisFrame)
        {
            ResetExpand();
            SetVisible(false);
            _isHidden = true;
        }
        _wasHiddenThisFrame = false;
    }

    private void Measure()
    {
        _more.Text = TellMore() ?? "";
        var width = _more.RectTransform.Rect.Width;
        var most = _canvas.Root.RectTransform.Rect.Height - KalnInfoBarHud.Height - AboveBar;
        _more.RectTransform.SizeDelta = new(width, MathF.Min(_more.PreferredFor(_more.Text, width).Y + 2, most));
        _expansion.Measure();
    }

    private void PlayExpandTween(float to)
    {
        StopCurrentExpandTween();
        HandleAnimationStart();
        _expandTween = Tween.To(this, () => _expansion.Expansion, value => _expansion.Expansion = value, to, ToggleSeconds, Ease.QuadOut).OnDone(HandleAnimationEnd);
    }

    private void StopCurrentExpandTween()
    {
        _expandTween?.Destroy();
        (_expandTween, _isAnimating) = (null, false);
    }

    private void UpdateToggle() => _toggleSign.RectTransform.LocalAngles = new(0, 0, _isExpanded ? 0 : 180);

    private void ApplyHeight()
    {
        // Whoever has nothing to add is told of as in a closed bar.
        var isOpen = _expansion.Expansion > 0 && _toggleButton.SceneObject.ActiveSelf;
        RectTransform.SizeDelta = new(0, isOpen ? _expansion.Height : KalnInfoBarHud.Height);
        _background.SetActive(isOpen);
        _maskableArea.SetActive(isOpen);
        _summary?.SceneObject.SetActive(!isOpen);
        (_canvas.OverrideSorting, _canvas.SortingOrder) = (isOpen && LiesBehindCards?.Invoke() == true, OverCards);
    }

    private void SetVisible(bool isVisible)
    {
        if (isVisible || MemoryGameConfigToggles.disableGameObjectsNotCanvases) SceneObject.SetActive(isVisible);
        (_canvas.Enabled, _raycaster.Enabled) = (isVisible, isVisible);
    }
}
