using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Moves a popup from its left panel to its right one by a clip, and back by the same clip played backwards.</summary>
public sealed class AnimatedPopupPanel : Behaviour
{
    public ClipPlayer? StateChangeAnimation;

    /// <param name="onAnimationFinished">Called when the panel has arrived.</param>
    public void ShowRightPanelAnimated(Action? onAnimationFinished = null) => Play(1, null, onAnimationFinished);

    /// <inheritdoc cref="ShowRightPanelAnimated"/>
    public void ShowLeftPanelAnimated(Action? onAnimationFinished = null) => Play(-1, 1, onAnimationFinished);
    public void ShowRightPanelInstantly() => Play(1, 1, null);
    public void ShowLeftPanelInstantly() => Play(-1, 0, null);

    /// <param name="from">Where the clip begins, from 0 to 1; null to go on from its present position.</param>
    private void Play(float speed, float? from, Action? onFinished)
    {
        if (StateChangeAnimation is not { Clip: { } clip } player || player[clip.Name] is not { } state) return;
        state.Speed = speed;
        if (from is { } share) state.NormalizedTime = share;
        player.Play();
        if (onFinished != null) Run(Tell());

        IEnumerator Tell()
        {
            yield return new WaitSeconds(clip.Length);
            yield return null;
            onFinished();
        }
    }
}

/// <summary>The data of a page in an <see cref="InfiniteAnimatedPanel"/>.</summary>
public abstract record InfiniteAnimatedPanelItemData;

/// <summary>A page in an <see cref="InfiniteAnimatedPanel"/>.</summary>
public abstract class AInfiniteAnimatedPanelItem : Behaviour
{
    public abstract void Show(InfiniteAnimatedPanelItemData data);
    public abstract void Refresh();

    /// <summary>Whether nothing is left to do on this page, so that the previous one can be shown again.</summary>
    public abstract bool IsParentReady();
}

/// <summary>One of the two panels that show the pages in turn.</summary>
public sealed class InfiniteAnimatedPanelItem : Behaviour
{
    public AInfiniteAnimatedPanelItem infiniteAnimatedPanelItem = null!;
}

/// <summary>Shows any number of pages with only two panels. A new page comes in from the right, the previous one returns from the left. Taps are ignored while the panels move.</summary>
public sealed class InfiniteAnimatedPanel : Behaviour
{
    public InfiniteAnimatedPanelItem Panel1 = null!, Panel2 = null!;
    public Ease EaseType = Ease.CubicOut;

    /// <summary>Seconds</summary>
    public float Duration = 0.5f;
    private InfiniteAnimatedPanelItem? _visiblePanel;
    private InfiniteAnimatedPanelItemData? _currentData;
    private float _panelWidth;
    private Tween? _slide;

    /// <summary>The opened pages. The shown one lies on top, those to go back to below it.</summary>
    public Stack<InfiniteAnimatedPanelItemData> DataStack { get; } = [];

    public InfiniteAnimatedPanelItem? GetVisiblePanel() => _visiblePanel;
    public bool HasPreviousEntries() => DataStack.Count > 1;

    public void Init(InfiniteAnimatedPanelItemData data) => Init([data]);

    /// <param name="data">The pages to begin with. The last one is shown at once, the others are those to go back to.</param>
    public void Init(List<InfiniteAnimatedPanelItemData> data)
    {
        _slide?.Destroy();
        _slide = null;
        DataStack.Clear();
        foreach (var page in data) DataStack.Push(page);
        if (!DataStack.TryPeek(out var last)) return;
        (_panelWidth, _visiblePanel) = (RectTransform.Rect.Width, Panel1);
        (Panel1.RectTransform.AnchoredPosition, Panel2.RectTransform.AnchoredPosition) = (default, new(_panelWidth, 0));
        Fill(last);
    }

    public void ShowNext(InfiniteAnimatedPanelItemData data)
    {
        if (_slide != null) return;
        DataStack.Push(data);
        SlideTo(data, isForward: true);
    }

    public void ShowPrevious()
    {
        if (_slide != null || !HasPreviousEntries()) return;
        var last = DataStack.Pop();
        // Another page may have been opened meanwhile.
        SlideTo(last == _currentData ? DataStack.Peek() : last, isForward: false);
    }

    /// <param name="goToParentIfParentIsRefreshable">Whether to go back to the previous page when nothing is left to do on this one.</param>
    public void Refresh(bool goToParentIfParentIsRefreshable)
    {
        if (_visiblePanel is not { infiniteAnimatedPanelItem: var page }) return;
        if (goToParentIfParentIsRefreshable && page.IsParentReady() && HasPreviousEntries()) ShowPrevious();
        else page.Refresh();
    }

    private void SlideTo(InfiniteAnimatedPanelItemData data, bool isForward)
    {
        var (leaving, coming, aside) = (_visiblePanel!, _visiblePanel == Panel1 ? Panel2 : Panel1, isForward ? _panelWidth : -_panelWidth);
        _visiblePanel = coming;
        Fill(data);
        coming.RectTransform.AnchoredPosition = new(aside, 0);
        _slide = Tween.Flow((0, Move(leaving.RectTransform, -aside)), (0, Move(coming.RectTransform, 0))).OnDone(() => _slide = null);

        Tween Move(RectTransform panel, float x) => Tween.To(panel, () => panel.AnchoredPosition, at => panel.AnchoredPosition = at, new Vector2(x, 0), Duration, EaseType);
    }

    private void Fill(InfiniteAnimatedPanelItemData data)
    {
        _currentData = data;
        _visiblePanel!.infiniteAnimatedPanelItem.Show(data);
    }

    /// <summary>A panel that is hidden while it moves is at its destination when it is shown again.</summary>
    protected override void OnDisabled() => _slide?.Finish();
}
