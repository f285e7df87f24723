using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A reward that appears with an animation, and calls for the next one at its end.</summary>
public sealed class PowerLevelUpSequenceRewardWidget : WrappedRewardWidget
{
    private const float Seconds = 0.3f;

    private double _end;
    private bool _isPlaying, _isFinished;
    private Tween? _landing;

    public Action? OnTimelineFinished { get; set; }

    public void PlayAnimations()
    {
        (_isPlaying, _isFinished, _end) = (true, false, Clock.RealNow + Seconds);
        _landing = this.Land();
        SoundPlayer.Instance?.OnBattleEndReward();
    }

    /// <summary>Hides the reward until its turn comes.</summary>
    public void StopAnimations()
    {
        _isPlaying = false;
        GetOrAddComponent<CanvasGroup>().Alpha = 0;
    }

    public void FinishQuick()
    {
        _landing?.Finish();
        HandleOnTimelineFinished();
    }

    /// <summary>The next owner of the widget must not receive the end of this animation.</summary>
    public override void ReturnToPool()
    {
        _landing?.Finish();
        (_isPlaying, _landing, OnTimelineFinished) = (false, null, null);
        base.ReturnToPool();
    }

    protected override void OnEnabled()
    {
        if (_isPlaying) FinishQuick();
    }

    protected override void OnFrame()
    {
        if (_isPlaying && Clock.RealNow >= _end) HandleOnTimelineFinished();
    }

    private void HandleOnTimelineFinished()
    {
        _isPlaying = false;
        if (_isFinished) return;
        _isFinished = true;
        OnTimelineFinished?.Invoke();
        RewardFullyVisible();
    }
}

/// <summary>
/// Base class for the screens of a new level, which show its rewards one after the other. A tap shows them all at once. When the player continues, the rewards fly to their counters.
/// </summary>
public abstract class ALevelUpSequenceScreen : KalnBasePopup
{
    private const int Order = 872;
    private const float TileWidth = 164, TileHeight = 176, FirstReward = 0.9f, Edge = 24;

    private readonly List<(PowerLevelUpSequenceRewardWidget Tile, Reward? Reward)> _rewardWidgets = [];
    private WidgetList<PowerLevelUpSequenceRewardWidget> _rewards = null!;
    private Button _continue = null!;
    private List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)> _resourceBarAnimationTriggers = [];
    private int _currentRewardWidget;
    private RectTransform _column = null!;
    private CanvasGroup _touch = null!;
    private bool _isAnimatingRewards;

    /// <summary>The times at which the first reward and the button to continue appear; null once they have appeared.</summary>
    private double? _firstReward, _wayOn;

    protected TextLabel LevelBefore { get; set; } = null!;
    protected TextLabel LevelNow { get; set; } = null!;

    /// <summary>Whether rewards are still appearing. The button to continue comes after all of them.</summary>
    private bool IsRevealing => !_continue.Interactable;

    /// <summary>Handles a tap anywhere: once the first reward has appeared, all others appear at once.</summary>
    public void HandleOnBlockerTap()
    {
        while (_isAnimatingRewards) _rewardWidgets[_currentRewardWidget - 1].Tile.FinishQuick();
    }

    public override void HandleOnCloseTapped()
    {
        if (IsRevealing) return;
        ViewCommandExecutor.EnableResourceBarInteraction();
        foreach (var (trigger, reward) in _resourceBarAnimationTriggers)
        {
            // A reward without a tile flies from the middle of the screen.
            var tile = _rewardWidgets.Find(it => it.Reward.IsSameKind(reward)).Tile;
            trigger?.Execute(new(tile != null ? tile.RectTransform.OnScreen().Center : Display.Size / 2, 0));
        }
        _resourceBarAnimationTriggers = [];
        AnimateHide();
    }

    /// <summary>Starts the sequence, after all other texts of the screen are filled.</summary>
    /// <param name="resourceBarAnimationTriggers">Let the rewards fly from their tiles to their counters.</param>
    protected void Begin(Level newLevel, List<LootReward> rewards, List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)> resourceBarAnimationTriggers)
    {
        _resourceBarAnimationTriggers = resourceBarAnimationTriggers;
        (_currentRewardWidget, _isAnimatingRewards, _firstReward, _wayOn) = (0, false, Clock.RealNow + FirstReward, null);
        LevelBefore.Text = Numbers.Write(newLevel.GetValue() - 1);
        LevelNow.Text = Numbers.Write(newLevel.GetValue());
        LevelNow.Pop(0.35f, 3);
        _rewardWidgets.Clear();
        foreach (var reward in rewards.Sum())
        {
            if (reward.Reward == null) continue;
            var tile = _rewards.Add();
            tile.Show(reward, new() { ShowLockedUnitAnimatedShardsProgressBar = true, SaysName = RewardWidget.IsNameable(reward.Reward) });
            tile.OnTimelineFinished = PlayNextRewardTimelineOrContinueButton;
            tile.StopAnimations();
            _rewardWidgets.Add((tile, reward.Reward));
        }
        SetContinue(false);
        SoundPlayer.Instance?.OnEnterContext(SoundContext.PowerLevelUp);
        SoundPlayer.Instance?.OnPowerLevelUp();
        ViewCommandExecutor.DisableResourceBarInteraction();
        AnimateShow();
    }

    /// <returns>The column that holds everything on the screen.</returns>
    protected VerticalLayout MakeColumn()
    {
        BuildCanvas(Order);
        Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
        var scrim = Shape.New<Image>("Scrim", "scrim", this).Stretch();
        // The screen covers the page completely, as the page's titles are as large as its own.
        (scrim.Color, scrim.RaycastTarget) = (Theme.Color("ink"), true);
        scrim.SceneObject.Add<Button>().Clicked.Add(HandleOnBlockerTap);
        Content = Shape.New<RectTransform>("Content", "", this).Stretch();
        var column = Stack(Content, 22);
        column.RectTransform.SizeDelta = new(940, 0);
        column.SceneObject.Add<FitContent>().Height = true;
        (_column, _touch) = (column.RectTransform, column.SceneObject.Add<CanvasGroup>());
        return column;
    }

    protected void MakeRewards(EngineObject column)
    {
        var grid = Grid(column, TileWidth);
        grid.ChildAlignment = Align.UpperCenter;
        _rewards = new(this, grid, TileWidth, TileHeight);
    }

    protected Button MakeContinue(EngineObject column) => _continue = Act("UI/BattleEndScreen_Continue", "button.primary", column, HandleOnCloseTapped).Main().Breathe();

    protected override void OnFrame()
    {
        if (IsHidden()) return;
        if (Clock.RealNow >= _firstReward)
        {
            _firstReward = null;
            PlayNextRewardTimelineOrContinueButton();
        }
        if (Clock.RealNow >= _wayOn) SetContinue(true);
    }

    /// <summary>Shrinks the column where many rewards make it higher than a wide window.</summary>
    protected override void OnLateFrame() => _column.LocalScale = new(MathF.Min(1, (RectTransform.Rect.Height - 2 * Edge) / MathF.Max(1, _column.Rect.Height)));

    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        SoundPlayer.Instance?.OnExitContext(SoundContext.PowerLevelUp);
    }

    private void PlayNextRewardTimelineOrContinueButton()
    {
        _isAnimatingRewards = _currentRewardWidget < _rewardWidgets.Count;
        if (_isAnimatingRewards) _rewardWidgets[_currentRewardWidget++].Tile.PlayAnimations();
        else _wayOn = Clock.RealNow + ShowAdditionalInfo();
    }

    /// <summary>Shows the news that comes after the last reward.</summary>
    /// <returns>The seconds that this takes.</returns>
    protected abstract float ShowAdditionalInfo();

    private void SetContinue(bool isThere)
    {
        // The hidden button keeps its place, so that nothing jumps when it appears.
        _continue.GetOrAddComponent<CanvasGroup>().Alpha = isThere ? 1 : 0;
        _continue.Interactable = isThere;
        // Until the button appears, a tap anywhere is meant for the rewards that are still to come.
        _touch.BlocksRaycasts = isThere;
        _wayOn = null;
    }
}
