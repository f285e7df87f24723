using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>How far an info bar is open, from 0 to 1, and its height in that state.</summary>
/// <param name="dynamicMaskedContent">The content that is visible only in the open bar.</param>
/// <param name="expandedPadding">The space around that content; negative if it replaces other content.</param>
internal sealed class InfoBarExpansion(RectTransform dynamicMaskedContent, float collapsedHeight, int expandedPadding)
{
    public float Expansion { get; set; }
    public float ExpandedHeight { get; private set; }
    public float Height => collapsedHeight + Expansion * (ExpandedHeight - collapsedHeight);
    public void Measure() => ExpandedHeight = collapsedHeight + MathF.Max(0, dynamicMaskedContent.Rect.Height + expandedPadding);
}

/// <summary>
/// An info bar in the panel of a battle. If there is more to tell, a button opens it upwards over the board, and it stays open for the next unit or tile. If it is hidden and shown again within a frame, it stays as it is.
/// </summary>
[FrameOrder(51)]
public abstract class ExpandableInfoBar : Behaviour
{
    /// <summary>The width that the button takes from the title.</summary>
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

    /// <summary>Whether cards lie in the area into which the bar opens.</summary>
    internal Func<bool>? LiesBehindCards { private get; set; }

    internal Button ToggleButton => _toggleButton;

    /// <summary>The text for the open bar; null if the summary says everything.</summary>
    private protected abstract string? TellMore();

    /// <summary>Whether there is more to tell. Subclasses can answer this without building the text.</summary>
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

    /// <summary>Shows the bar after it has been filled.</summary>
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

    /// <summary>Updates the height in each frame from now on, until <see cref="HandleAnimationEnd"/>.</summary>
    public void HandleAnimationStart() => _isAnimating = true;
    public void HandleAnimationEnd() => (_isAnimating, _didAnimationEndThisFrame) = (false, true);

    /// <summary>Makes the marked words in the open bar's text tappable.</summary>
    private protected void LinkMore(StatefulAbilityConfiguration? ability) => ClickableTextLinks.On(_more, ability);

    /// <summary>Adds the longer text, which replaces the summary.</summary>
    private protected void BuildExpansion(TextLabel summary)
    {
        var place = summary.RectTransform;
        BuildExpansion(summary, place.AnchoredPosition.X, -place.AnchoredPosition.Y, place.SizeDelta.X);
    }

    /// <param name="summary">The summary that is replaced by the longer text; null if that text follows below.</param>
    private protected void BuildExpansion(TextLabel? summary, float left, float top, float width)
    {
        (_canvas, _raycaster, _summary) = (SceneObject.Add<Canvas>(), SceneObject.Add<Raycaster>(), summary);
        // Taps on the bar must not reach the board behind it.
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
        // Without more to tell the bar has the size of a closed one.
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
