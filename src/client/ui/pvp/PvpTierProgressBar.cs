/*
 * Draws a segmented bar over a row of reward tiers, with the next and the last reward beside it.
 * Create builds it hidden, Init hands over the services, and Setup shows it; AnimateProgress does
 * nothing before that. _currentProgression holds the position the bar is heading for, not the one
 * drawn while it moves, and _stop is set only during that movement. ShowStates combines the two to
 * decide which chest is active or checked. Unload returns the pooled widgets and makes the next
 * Setup draw everything anew.
 */
using Art;
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public interface IPvpTierProgressBar
{
    /// <param name="ratingDeltas">The points of each tier.</param>
    /// <param name="checkForFinalReward">Whether a full bar shows that all rewards were claimed.</param>
    void Setup(
        PvpTierProgressBar.IReward? nextReward, PvpTierProgressBar.IReward? finalReward, List<int> ratingDeltas, CurrentProgression levelPosition,
        PvpTierProgressBar.NextRewardTooltip nextRewardTooltip, bool checkForFinalReward);

    /// <param name="onShowReward">Called when a tier was filled, before onAnimationFinished.</param>
    /// <returns>False when the bar shows this progress already.</returns>
    bool AnimateProgress(CurrentProgression newLevelPosition, Action? onAnimationFinished, Action? onShowReward, Action? onProgressAnimationDone = null);
    void StopAnimations();
    void Unload();
}

/// <summary>A bar for a row of tiers, with the chests of the next and the last tier.</summary>
public sealed class PvpTierProgressBar : Behaviour, IPvpTierProgressBar
{
    /// <summary>
    /// The same time is used for the bar's run, for the life of the tap blocker and for the delay
    /// of the chest's pop, so that they end together.
    /// </summary>
    private const float SecondsToAnimateProgressBar = 0.9f, ChestSize = 104;
    private const int BlockerOrder = 980;

    /// <summary>
    /// Has no members; the kinds of reward are told apart by type tests. A new kind needs its own
    /// branch in Show and in the tap handlers.
    /// </summary>
    public interface IReward;
    public sealed record ChestReward(string? ChestType, ChestId ChestId, IChestTiers ChestTiers) : IReward;
    public sealed record DropTableReward(PossibleReward PossibleReward) : IReward;
    /// <summary>
    /// Lets the owner of the bar write the label. Both numbers are counted from the start of the
    /// whole bar, not of the tier.
    /// </summary>
    public delegate void NextRewardTooltip(Localize label, int current, int required);

    private MultiLevelProgressionModel? _model;
    private CurrentProgression _currentProgression;
    private List<int> _ratingDeltas = [];
    private IReward? _nextReward, _finalReward;
    private NextRewardTooltip _nextRewardTooltip = null!;
    /// <summary>
    /// True at the start and after Unload, which makes the next Setup rebuild the bar even if the
    /// values are the same.
    /// </summary>
    private bool _wasUnloaded = true;
    private string _whenFull = "";
    private Action? _stop;
    private GuiId _guiId;
    private IViewCommandExecutor _viewCommandExecutor = null!;
    private ITooltipManager? _tooltipManager;
    private IWidgetPool _widgetPool = null!;
    private SegmentedProgressBar _progressBar = null!;
    private Localize _tooltipText = null!;
    private Image _nextChest = null!, _finalChest = null!;
    private PvpRewardElement _next = null!, _final = null!;

    /// <summary>An invisible area that catches taps while the bar is moving.</summary>
    private SceneObject? _fullscreenBlocker;

    /// <summary>Whether the bar is moving.</summary>
    public bool IsMoving => _stop != null;

    /// <param name="title">The name of what is counted.</param>
    /// <param name="whenFull">The text when the last chest was reached.</param>
    public static PvpTierProgressBar Create(EngineObject parent, string title = "UI/PVP_Screen_Victories", string? whenFull = null)
    {
        var row = Row(parent, 18, "line").Explain(title, "UI/PVP_Screen_Victories_Tooltip");
        row.Padding = new(24, 18, 10, 10);
        var it = row.SceneObject.Add<PvpTierProgressBar>();
        it._whenFull = whenFull ?? TermOf(KalnLocalization.Tooltips.PvpCollectedAllTierRewards);
        var words = Stack(row, 8).Grow();
        var head = Row(words);
        Text(title, "body", head).Grow();
        it._tooltipText = Text("", "number", head).In("gold").SceneObject.Add<Localize>();
        it._progressBar = SegmentedProgressBar.Create(words, Align.MiddleCenter, 0, 0, 120, 30, "bar.fill.gold").Flow().Grow();
        (it._next, it._nextChest) = Chest(isLast: false);
        (it._final, it._finalChest) = Chest(isLast: true);
        it._nextChest.Tap(it.HandleOnNextTierRewardTapped);
        it._finalChest.Tap(() => it.HandleOnFinalTierRewardTapped(it._finalChest.SceneObject));
        // The row stays hidden until Setup has something to show.
        row.SceneObject.SetActive(false);
        return it;

        (PvpRewardElement, Image) Chest(bool isLast)
        {
            var element = PvpRewardElement.Create(row, ChestSize);
            element.Init(isLast);
            return (element, Picture(null, element.IconLocator, Align.MiddleCenter, 0, 0, ChestSize, ChestSize));
        }
    }

    /// <summary>
    /// Has to run before the first Setup, because that calls Unload, which uses the widget pool.
    /// </summary>
    public void Init(GuiId guiId, IViewCommandExecutor viewCommandExecutor, ITooltipManager? tooltipManager, IWidgetPool? widgetPool) =>
        (_guiId, _viewCommandExecutor, _tooltipManager, _widgetPool) = (guiId, viewCommandExecutor, tooltipManager, widgetPool!);

    public void Setup(
        IReward? nextReward, IReward? finalReward, List<int> ratingDeltas, CurrentProgression levelPosition, NextRewardTooltip nextRewardTooltip, bool checkForFinalReward)
    {
        (_nextRewardTooltip, _nextReward, _finalReward) = (nextRewardTooltip, nextReward, finalReward);
        SceneObject.SetActive(true);
        // The model turns the points of each tier into one scale. Tiers of 5 and 10 points make a
        // bar of 15.
        MultiLevelProgressionModel model = new(ratingDeltas);
        levelPosition = Clamp(model, levelPosition);
        // An unchanged Setup must not rebuild, or it would break off a running animation towards
        // the same position. checkForFinalReward forces the rebuild. The given list is kept rather
        // than copied, so a caller has to pass a new list when the points change; editing the old
        // one would compare as equal.
        var isNew = checkForFinalReward || _wasUnloaded || !levelPosition.Equals(_currentProgression) || !ratingDeltas.SequenceEqual(_ratingDeltas);
        (_model, _currentProgression) = (model, levelPosition);
        if (isNew)
        {
            Unload();
            // Needs the new model and position set above, because it moves the bar to them. The
            // old tier list is still in place at this point, but ShowNextReward updates the states
            // again at the end.
            StopAnimations();
            (_wasUnloaded, _ratingDeltas) = (false, ratingDeltas);
            _progressBar.Init(ratingDeltas, hideLastDivider: true);
            _progressBar.SetProgress(model.GetTotalProgress(levelPosition), model.GetTotalSize());
        }
        Show(_finalReward, _finalChest);
        ShowNextReward();
    }

    public bool AnimateProgress(CurrentProgression newLevelPosition, Action? onAnimationFinished, Action? onShowReward, Action? onProgressAnimationDone)
    {
        if (_model == null) return false;
        newLevelPosition = Clamp(_model, newLevelPosition);
        // Compares totals rather than positions, as only a different total would move the bar.
        if (_model.GetTotalProgress(newLevelPosition) == _model.GetTotalProgress(_currentProgression)) return false;
        // Any earlier run is ended before the target changes, so the bar first jumps to the old
        // target and counts on from there.
        StopAnimations();
        _currentProgression = newLevelPosition;
        ShowNextReward();
        // True when the position stands at the end of its tier instead of at the start of the
        // next: 5 of 5 points is filled, 0 of 10 is not.
        var isTierFilled = newLevelPosition.progressOnLevel >= _model.GetLevelSize(newLevelPosition);
        _fullscreenBlocker = Layer("FullscreenBlocker", BlockerOrder);
        Shape.New<HitArea>("Area", "", _fullscreenBlocker).Stretch().RaycastTarget = true;
        // The area is destroyed after this time even if the page is closed meanwhile.
        Destroy(_fullscreenBlocker, SecondsToAnimateProgressBar);
        // _stop is cleared first in the callback, so that ShowStates sees the bar at rest and may
        // check the last chest. The reward comes before onAnimationFinished, so a caller's own
        // animation flag is still set while the reward is being requested.
        _stop = _progressBar.CountForward(_model.GetTotalProgress(newLevelPosition), SecondsToAnimateProgressBar, () =>
        {
            _stop = null;
            ShowStates();
            onProgressAnimationDone?.Invoke();
            if (isTierFilled) onShowReward?.Invoke();
            onAnimationFinished?.Invoke();
        }, onProgressComplete: () => _finalChest.Pop());
        // ShowNextReward ran while _stop was null and could already have checked the last chest of
        // a full bar. Now that _stop is set, this call takes the check back until the bar arrives.
        ShowStates();
        _nextChest.Pop(SecondsToAnimateProgressBar, isTierFilled ? 1.5f : 1.1f);
        return true;
    }

    public void StopAnimations()
    {
        _stop?.Invoke();
        _stop = null;
        // The blocker would vanish by its timer anyway, but after an early stop it must not
        // swallow taps any longer.
        if (_fullscreenBlocker != null) Destroy(_fullscreenBlocker);
        _fullscreenBlocker = null;
        ShowStates();
        // Jumps to the target of the stopped run. Before the first Setup there is no model, and
        // the bar is left alone.
        if (_model != null) _progressBar.SetProgress(_model.GetTotalProgress(_currentProgression), _model.GetTotalSize());
    }

    public void Unload()
    {
        _wasUnloaded = true;
        _widgetPool.ReturnAllTrackedInstances(this);
        // The old pictures are removed, as the next reward may be of another kind or missing.
        _nextChest.Sprite = _finalChest.Sprite = null;
    }

    public void HandleOnNextTierRewardTapped()
    {
        // Only a chest has a content popup; for a drop table or no reward the tap does nothing
        // here.
        if (_nextReward is ChestReward chest) _viewCommandExecutor.ShowGenericChestContentPopup(chest.ChestId);
    }

    public void HandleOnFinalTierRewardTapped(SceneObject button)
    {
        if (IsFull) _tooltipManager?.ShowDescription(button, ArrowPosition.Down, text => text.Show(_whenFull));
        else if (_finalReward is ChestReward chest) _viewCommandExecutor.ShowGenericChestContentPopup(chest.ChestId);
    }

    /// <summary>
    /// Compares the target, so it is true from the moment the last run starts. ShowStates therefore
    /// asks for IsMoving too.
    /// </summary>
    private bool IsFull => _model != null && _model.GetTotalProgress(_currentProgression) >= _model.GetTotalSize();

    private void ShowNextReward()
    {
        // With tiers of 5 and 10 points and a total of 7, the label gets 7 and 5 + 10 = 15.
        _nextRewardTooltip(_tooltipText, _model!.GetTotalProgress(_currentProgression), _model.GetLevelStart(_currentProgression) + _model.GetLevelSize(_currentProgression));
        Show(_nextReward, _nextChest);
        ShowStates();
    }

    /// <summary>Shows which rewards can be claimed. That waits until the bar is full.</summary>
    private void ShowStates()
    {
        // When the next chest is the last one, only one picture is shown.
        var isLast = _nextReward is ChestReward next && _finalReward is ChestReward last && next.ChestId.Equals(last.ChestId) && _currentProgression.level == _ratingDeltas.Count - 1;
        // Equal chest ids alone are not enough for isLast, as an earlier tier may hold the same
        // chest; the level must also be the last index, which is 3 for four tiers. Drop tables
        // never count as last, so both places stay visible for them.
        _next.SceneObject.SetActive(!isLast);
        _next.SetState(PvpRewardElement.State.Active);
        _final.SetState(IsFull && !IsMoving ? PvpRewardElement.State.Checked : isLast ? PvpRewardElement.State.Active : PvpRewardElement.State.Inactive);
    }

    private void Show(IReward? reward, Image place)
    {
        if (reward is ChestReward chest) place.ShowChestImage(chest.ChestType);
        // Setup and AnimateProgress both come here without an Unload in between, so a widget that
        // is already in place is kept instead of adding a second one on top.
        if (reward is DropTableReward drop && place.GetInChildren<RewardWidget>(inactive: false).Length == 0)
            _widgetPool.GetTrackedInstance(this, _guiId, _widgetPool.GetTemplate<RewardWidget>(ChestSize, ChestSize), place.Transform).Show(drop.PossibleReward, new());
    }

    /// <summary>
    /// Pulls a position beyond the end back to it: with a bar of 15 points, a total of 18 becomes
    /// the position for 15. A total of exactly 15 is left as it is.
    /// </summary>
    private static CurrentProgression Clamp(MultiLevelProgressionModel model, CurrentProgression position) =>
        model.GetTotalProgress(position) > model.GetTotalSize() ? model.GetCurrentProgression(model.GetTotalSize(), includeLevelUp: true) : position;
}
