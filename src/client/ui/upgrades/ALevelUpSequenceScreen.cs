using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>
/// A new level: what it gives, one thing after the other. A tap shows them all. What fills the counters flies there when the player goes on.
/// </summary>
public abstract class ALevelUpSequenceScreen : KalnBasePopup
{
    private const int Order = 872;
    private const float TileWidth = 164, TileHeight = 176, FirstReward = 0.9f, EachReward = 0.3f;

    private readonly List<(RewardWidget Tile, Reward? Reward)> _rewardWidgets = [];
    private WidgetList<RewardWidget> _rewards = null!;
    private Button _continue = null!;
    private List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)> _resourceBarAnimationTriggers = [];
    private int _nextRewardWidget;
    private float _nextReward;

    protected TextLabel LevelBefore { get; set; } = null!;
    protected TextLabel LevelNow { get; set; } = null!;

    private bool IsRevealing => _nextRewardWidget <= _rewardWidgets.Count;

    /// <summary>A tap anywhere: all that is still to come comes at once.</summary>
    public void HandleOnBlockerTap()
    {
        while (IsRevealing) RevealNext();
    }

    public override void HandleOnCloseTapped()
    {
        if (IsRevealing) return;
        ViewCommandExecutor.EnableResourceBarInteraction();
        foreach (var (trigger, reward) in _resourceBarAnimationTriggers)
        {
            // What has no tile comes from the middle.
            var tile = _rewardWidgets.Find(it => it.Reward.IsSameKind(reward)).Tile;
            trigger?.Execute(new(tile != null ? tile.RectTransform.OnScreen().Center : Display.Size / 2, 0));
        }
        _resourceBarAnimationTriggers = [];
        AnimateHide();
    }

    /// <summary>After whatever else changes has been written.</summary>
    /// <param name="resourceBarAnimationTriggers">Let gains fly from their tiles to their counters.</param>
    protected void Begin(Level newLevel, List<LootReward> rewards, List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)> resourceBarAnimationTriggers)
    {
        (_resourceBarAnimationTriggers, _nextRewardWidget, _nextReward) = (resourceBarAnimationTriggers, 0, (float)Clock.RealNow + FirstReward);
        LevelBefore.Text = Numbers.Write(newLevel.GetValue() - 1);
        LevelNow.Text = Numbers.Write(newLevel.GetValue());
        LevelNow.Pop(0.35f, 3);
        _rewardWidgets.Clear();
        foreach (var reward in rewards.Sum())
        {
            if (reward.Reward == null) continue;
            var tile = _rewards.Add();
            tile.Show(reward, new() { ShowLockedUnitAnimatedShardsProgressBar = true, SaysName = RewardWidget.IsNameable(reward.Reward) });
            (tile.Get<CanvasGroup>() ?? tile.SceneObject.Add<CanvasGroup>()).Alpha = 0;
            _rewardWidgets.Add((tile, reward.Reward));
        }
        SetContinue(false);
        SoundPlayer.Instance?.OnEnterContext(SoundContext.PowerLevelUp);
        SoundPlayer.Instance?.OnPowerLevelUp();
        ViewCommandExecutor.DisableResourceBarInteraction();
        AnimateShow();
    }

    /// <returns>What all that is shown stands in, from top to bottom.</returns>
    protected VerticalLayout MakeColumn()
    {
        BuildCanvas(Order);
        Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
        var scrim = Shape.New<Image>("Scrim", "scrim", this).Stretch();
        // The titles of pages are as large as its own.
        (scrim.Color, scrim.RaycastTarget) = (Theme.Color("ink/94"), true);
        scrim.SceneObject.Add<Button>().Clicked.Add(HandleOnBlockerTap);
        var column = Stack(this, 22);
        column.RectTransform.SizeDelta = new(940, 0);
        column.SceneObject.Add<FitContent>().Height = true;
        Content = column.RectTransform;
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
        if (IsHidden() || !IsRevealing || Clock.RealNow < _nextReward) return;
        _nextReward = (float)Clock.RealNow + EachReward;
        RevealNext();
    }

    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        SoundPlayer.Instance?.OnExitContext(SoundContext.PowerLevelUp);
    }

    /// <summary>After the last reward comes the way on.</summary>
    private void RevealNext()
    {
        if (_nextRewardWidget < _rewardWidgets.Count)
        {
            _rewardWidgets[_nextRewardWidget].Tile.Pop();
            SoundPlayer.Instance?.OnBattleEndReward();
        }
        else SetContinue(true);
        _nextRewardWidget++;
    }

    private void SetContinue(bool isThere)
    {
        // It keeps its place, so that nothing jumps.
        (_continue.Get<CanvasGroup>() ?? _continue.SceneObject.Add<CanvasGroup>()).Alpha = isThere ? 1 : 0;
        _continue.Interactable = isThere;
    }
}
