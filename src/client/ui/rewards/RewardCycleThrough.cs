/*
 * Cycles one pooled widget through a shuffled copy of the possible rewards. Init must run first,
 * since Show and Dispose both use the pool. Show fills the list and displays a reward through
 * NextReward, which OnFrame calls again whenever the countdown runs out. A null widget means that
 * nothing is on display, and makes both of them do nothing.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>A tile that shows possible rewards one after the other in a random order.</summary>
public sealed class RewardCycleThrough : Behaviour
{
    private const float Seconds = 1.6f;

    private readonly List<PossibleReward> _possibleRewards = [];
    private IWidgetPool _widgetPool = null!;
    private ITooltipManager? _tooltipManager;
    private RewardWidget? _widget;
    private RewardWidget.Options _options;
    private int _currentIndex;
    private float _left;

    public void Init(IWidgetPool? widgetPool, ITooltipManager? tooltipManager) => (_widgetPool, _tooltipManager) = (widgetPool!, tooltipManager);

    /// <summary>Sets the rewards. Does nothing when there are none.</summary>
    public void Show(IReadOnlyList<PossibleReward> possibleRewards, GuiId guiId, RewardWidget.Options options = default)
    {
        if (possibleRewards.Count == 0) return;
        Dispose();
        // OrderBy draws one random key per reward, so this shuffles a copy and leaves the caller's
        // list in its order.
        _possibleRewards.AddRange(possibleRewards.OrderBy(_ => Rng.Value()));
        (_options, _currentIndex) = (options, 0);
        // The template is made for the size that the tile has now, so it must be sized before
        // Show.
        var size = RectTransform.SizeDelta;
        _widget = _widgetPool.GetTrackedInstance(this, guiId, _widgetPool.GetTemplate<RewardWidget>(size.X, size.Y), Transform);
        NextReward();
    }

    public void NextReward()
    {
        if (_widget == null) return;
        _left = Seconds;
        // The step comes before the display: three rewards appear as 1, 2, 0, and a single one
        // stays at 0.
        _currentIndex = (_currentIndex + 1) % _possibleRewards.Count;
        _widget.Show(_possibleRewards[_currentIndex], _options);
        // An open tooltip is shown again for the new reward.
        if (_tooltipManager?.IsSameTooltipShowing(_widget.SceneObject) != true) return;
        _tooltipManager.HideCurrentTooltips(false);
        _widget.HandleOnTapped(_widget.SceneObject);
    }

    public void Dispose()
    {
        _widgetPool.ReturnAllTrackedInstances(this);
        _widget = null;
        _possibleRewards.Clear();
    }

    protected override void OnFrame()
    {
        if (_widget != null && _possibleRewards.Count > 1 && (_left -= Clock.RealDelta) <= 0) NextReward();
    }
}
