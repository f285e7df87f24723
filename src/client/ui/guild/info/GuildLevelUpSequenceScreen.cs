using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<GuildLevelUpSequenceScreen> guildLevelUp => field ??= Create<GuildLevelUpSequenceScreen>();
}

/// <summary>The guild has reached a new level: what each member gets for that, one thing after the other, and what the guild has more of.</summary>
public sealed class GuildLevelUpSequenceScreen : KalnBasePopup
{
    private const int Sorting = 872;
    private const float TileWidth = 164, TileHeight = 176, FirstReward = 0.9f, EachReward = 0.3f, EmblemSize = 290;

    private readonly List<(RewardWidget Tile, Reward? Reward)> _rewardWidgets = [];
    private TextLabel _guildLevelText = null!, _newGuildLevelText = null!, _guildName = null!;
    private GuildEmblemWidget _guildEmblem = null!;
    private WidgetList<RewardWidget> _rewards = null!;
    private WidgetList<GuildImprovementInfoWidget> _additionalInfo = null!;
    private Button _continue = null!;
    private List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)> _resourceBarAnimationTriggers = [];
    private int _nextRewardWidget;
    private float _nextReward;

    private bool IsRevealing => _nextRewardWidget <= _rewardWidgets.Count;

    public void Show(
        Level newGuildLevel, List<LootReward> rewards, List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)> resourceBarAnimationTriggers,
        List<GuildImprovementInfoWidget.Improvement>? guildImprovements, string? emblemId, string? guildName)
    {
        ReturnAllTrackedInstancesToPool();
        (_resourceBarAnimationTriggers, _nextRewardWidget, _nextReward) = (resourceBarAnimationTriggers, 0, (float)Clock.RealNow + FirstReward);
        _guildLevelText.Text = Numbers.Write(newGuildLevel.GetValue() - 1);
        _newGuildLevelText.Text = Numbers.Write(newGuildLevel.GetValue());
        _newGuildLevelText.Pop(0.35f, 3);
        _guildName.Text = PlayerText.Of(guildName);
        _guildEmblem.Show(emblemId);
        _rewardWidgets.Clear();
        foreach (var reward in rewards)
        {
            if (reward.Reward == null) continue;
            var tile = _rewards.Add();
            tile.Show(reward, default);
            (tile.Get<CanvasGroup>() ?? tile.SceneObject.Add<CanvasGroup>()).Alpha = 0;
            _rewardWidgets.Add((tile, reward.Reward));
        }
        foreach (var improvement in guildImprovements ?? []) _additionalInfo.Add().Show(improvement);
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
            var tile = _rewardWidgets.Find(it => ReferenceEquals(it.Reward, reward)).Tile;
            trigger?.Execute(new(tile != null ? tile.RectTransform.OnScreen().Center : Display.Size / 2, 0));
        }
        _resourceBarAnimationTriggers = [];
        AnimateHide();
    }

    internal override void Make()
    {
        BuildCanvas(Sorting);
        Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
        var scrim = Shape.New<Image>("Scrim", "scrim", this).Stretch();
        (scrim.Color, scrim.RaycastTarget) = (Theme.Color("ink/94"), true);
        scrim.SceneObject.Add<Button>().Clicked.Add(HandleOnBlockerTap);
        var column = Stack(this, 22);
        column.RectTransform.SizeDelta = new(940, 0);
        column.SceneObject.Add<FitContent>().Height = true;
        Content = column.RectTransform;
        Text("UI/GuildLevelUpSequence_Title", "title.center", column).Rim().Explain("UI/PowerLevelUpSequenceScreen_Tooltip_Title", "UI/GuildLevelUpSequence_Tooltip");
        var guild = Shape.New<RectTransform>("Guild", "", column).Size(0, EmblemSize);
        Light("own/70", guild, Align.MiddleCenter, 0, 0, 1100, 1100, "rays").Spin();
        Light("own/55", guild, Align.MiddleCenter, 0, 0, 720, 720);
        _guildEmblem = WidgetPool.GetInstance(GuiId, WidgetPool.GetTemplate<GuildEmblemWidget>(EmblemSize, EmblemSize), guild);
        At(_guildEmblem, Align.MiddleCenter, 0, 0, EmblemSize, EmblemSize);
        var before = Panel("plate", guild, Align.MiddleCenter, -290, 0, 140, 124);
        _guildLevelText = Text("", "title.center", before, Align.MiddleCenter, 0, 2, 120, 80, Align.MiddleCenter).In("muted+20");
        var now = Panel("plate.next", guild, Align.MiddleCenter, 290, 0, 190, 168);
        _newGuildLevelText = Text("", "display", now, Align.MiddleCenter, 0, 4, 160, 120, Align.MiddleCenter).In("goldText");
        _newGuildLevelText.OutlineWidth = 0;
        _guildName = Text("", "display", column).Rim(4);
        _guildName.Alignment = Align.MiddleCenter;
        var grid = Grid(column, TileWidth);
        grid.ChildAlignment = Align.UpperCenter;
        _rewards = new(this, grid, TileWidth, TileHeight);
        var notes = Stack(column, 10, "pill.low");
        notes.Padding = new(24, 24, 14, 14);
        _additionalInfo = new(this, notes);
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
        (_continue.Get<CanvasGroup>() ?? _continue.SceneObject.Add<CanvasGroup>()).Alpha = isThere ? 1 : 0;
        _continue.Interactable = isThere;
    }
}
