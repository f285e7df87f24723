using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<PowerLevelUpSequenceScreen> powerLevelUp => field ??= Create<PowerLevelUpSequenceScreen>();
}

/// <summary>
/// The player has reached a new power level: what it gives, one thing after the other. A tap shows them all. What fills the counters flies there when the
/// player goes on.
/// </summary>
public sealed class PowerLevelUpSequenceScreen : KalnBasePopup
{
    private const int Order = 872, MostNotes = 3;
    private const float TileWidth = 164, TileHeight = 176, FirstReward = 0.9f, EachReward = 0.3f;

    private readonly List<(SceneObject Row, Image Sign, TextLabel Text, TextLabel Number)> _notes = [];
    private readonly List<(RewardWidget Tile, Reward? Reward)> _rewardWidgets = [];
    private TextLabel _previousPowerLevel = null!, _powerLevel = null!, _chestInfo = null!;
    private RectProgressBar _score = null!;
    private WidgetList<RewardWidget> _rewards = null!;
    private Button _continue = null!;
    private List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)> _resourceBarAnimationTriggers = [];
    private int _currentRewardWidget;
    private float _nextReward;

    private bool IsRevealing => _currentRewardWidget <= _rewardWidgets.Count;

    /// <param name="resourceBarAnimationTriggers">Let gains fly from their tiles to their counters.</param>
    /// <param name="additionalInfo">What else is new at this level.</param>
    public void Show(
        Level newPowerLevel, int currentPowerScore, int powerScoreNeededForNextLevel, int newMaxStamina, int previousMaxStamina, List<LootReward> rewards,
        List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)> resourceBarAnimationTriggers, List<PowerLevelAdditionalInfo>? additionalInfo)
    {
        ReturnAllTrackedInstancesToPool();
        (_resourceBarAnimationTriggers, _currentRewardWidget, _nextReward) = (resourceBarAnimationTriggers, 0, (float)Clock.RealNow + FirstReward);
        _previousPowerLevel.Text = Numbers.Write(newPowerLevel.GetValue() - 1);
        _powerLevel.Text = Numbers.Write(newPowerLevel.GetValue());
        _powerLevel.Pop(0.35f, 3);
        // Nothing follows the highest level.
        _score.SceneObject.SetActive(powerScoreNeededForNextLevel > 0);
        _score.Init(Math.Max(1, powerScoreNeededForNextLevel), updateText: true);
        _score.ImmediatelySetValue(currentPowerScore);
        _chestInfo.Say("UI/PowerLevelUpSequenceScreen_NewChestTier", ("CHEST_TIER", newPowerLevel.GetValue()));
        _rewardWidgets.Clear();
        foreach (var reward in rewards)
        {
            if (reward.Reward == null) continue;
            var tile = _rewards.Add();
            tile.Show(reward, default);
            (tile.Get<CanvasGroup>() ?? tile.SceneObject.Add<CanvasGroup>()).Alpha = 0;
            _rewardWidgets.Add((tile, reward.Reward));
        }
        foreach (var (i, note) in _notes.Index()) ShowNote(note, additionalInfo?.Count > i ? additionalInfo[i] : null, newMaxStamina, previousMaxStamina);
        SetContinue(false);
        SoundPlayer.Instance?.OnEnterContext(SoundContext.PowerLevelUp);
        SoundPlayer.Instance?.OnPowerLevelUp();
        ViewCommandExecutor.DisableResourceBarInteraction();
        AnimateShow();
    }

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
            var tile = _rewardWidgets.Find(it => ReferenceEquals(it.Reward, reward)).Tile;
            trigger?.Execute(new(tile != null ? tile.RectTransform.OnScreen().Center : Display.Size / 2, 0));
        }
        _resourceBarAnimationTriggers = [];
        AnimateHide();
    }

    internal override void Make()
    {
        BuildCanvas(Order);
        Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
        var scrim = Shape.New<Image>("Scrim", "scrim", this).Stretch();
        // The titles of pages are as large as its own.
        scrim.Color = Theme.Color("ink/94");
        scrim.RaycastTarget = true;
        scrim.SceneObject.Add<Button>().Clicked.Add(HandleOnBlockerTap);
        var column = Stack(this, 22);
        column.RectTransform.SizeDelta = new(940, 0);
        column.SceneObject.Add<FitContent>().Height = true;
        Content = column.RectTransform;
        Text("UI/PowerLevelUpSequenceScreen_Tooltip_Title", "title.center", column).Rim();

        var levels = Shape.New<RectTransform>("Levels", "", column).Size(0, 330);
        Light("gold/70", levels, Align.MiddleCenter, 0, 0, 1150, 1150, "rays").Spin();
        Light("gold/55", levels, Align.MiddleCenter, 0, 0, 720, 720);
        var before = Panel("plate", levels, Align.MiddleCenter, -260, 0, 140, 124);
        _previousPowerLevel = Text("", "title.center", before, Align.MiddleCenter, 0, 2, 120, 80, Align.MiddleCenter).In("muted+20");
        Sign("right", "gold", levels, Align.MiddleCenter, -160, 0, 56);
        var now = Panel("plate.next", levels, Align.MiddleCenter, 0, 0, 300, 264);
        _powerLevel = Text("", "display", now, Align.MiddleCenter, 0, 6, 260, 190, Align.MiddleCenter).In("goldText");
        (_powerLevel.FontSize, _powerLevel.OutlineWidth) = (170, 0);
        now.Explain(KalnLocalization.Tooltips.PowerLevelUpSequenceScreenTooltip);

        _score = Progress(column, "bar.fill.gold", 40).Explain(KalnLocalization.Tooltips.PowerLevelUpSequenceScreenTooltip);
        var chest = Row(column, 14);
        chest.ChildAlignment = Align.MiddleCenter;
        Thing("chest", "epic", chest, Align.MiddleCenter, 0, 0, 96).Flow();
        _chestInfo = Text("", "heading", chest);
        var grid = Grid(column, TileWidth);
        grid.ChildAlignment = Align.UpperCenter;
        _rewards = new(this, grid, TileWidth, TileHeight);
        for (var i = 0; i < MostNotes; i++)
        {
            var row = Row(column, 16, "pill.low");
            row.Padding = new(20, 24, 8, 8);
            _notes.Add((row.SceneObject, Sign("star", "gold", row, 52), Text("", "body", row).Grow(), Text("", "number", row).In("green+20")));
        }
        _continue = Act("UI/BattleEndScreen_Continue", "button.primary", column, HandleOnCloseTapped).Main().Breathe();
    }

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
        if (_currentRewardWidget < _rewardWidgets.Count)
        {
            _rewardWidgets[_currentRewardWidget].Tile.Pop();
            SoundPlayer.Instance?.OnBattleEndReward();
        }
        else SetContinue(true);
        _currentRewardWidget++;
    }

    private void SetContinue(bool isThere)
    {
        // It keeps its place, so that nothing jumps.
        (_continue.Get<CanvasGroup>() ?? _continue.SceneObject.Add<CanvasGroup>()).Alpha = isThere ? 1 : 0;
        _continue.Interactable = isThere;
    }

    private static void ShowNote((SceneObject Row, Image Sign, TextLabel Text, TextLabel Number) note, PowerLevelAdditionalInfo? info, int newMaxStamina, int previousMaxStamina)
    {
        note.Row.SetActive(info != null);
        if (info is not { } it) return;
        var isStamina = it.IconId == "maxStamina";
        (note.Sign.Sprite, note.Sign.Color) = isStamina ? (Theme.Icon("energy"), Theme.Color("green")) : (Art.IconArt.Get("feature", it.IconId ?? ""), Color.White);
        note.Text.Say(it.LocalizationKey ?? "");
        note.Number.SceneObject.SetActive(isStamina);
        if (isStamina) note.Number.Say("UI/PowerLevelUp_Max_Stamina_Modification", ("MAX_STAMINA", newMaxStamina), ("STAMINA_ADDITION", newMaxStamina - previousMaxStamina));
    }
}
