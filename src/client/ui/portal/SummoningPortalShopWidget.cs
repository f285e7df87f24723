using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<SummoningPortalRewardInspectionPopup> summoningRewards => field ??= Create<SummoningPortalRewardInspectionPopup>();
}

/// <summary>Many summons bring something extra: how far it is to the next reward. Once the bar is full, that comes by itself.</summary>
public sealed class SummoningPortalShopWidget : Behaviour
{
    private const float Tile = 108;

    private IWidgetOwner _owner = null!;
    private RectProgressBar _progress = null!;
    private TextLabel _text = null!;
    private RectTransform _reward = null!;
    private Action _onFull = null!;

    /// <summary>What part of the way is behind the player, and what the bar shows of it.</summary>
    private float _share;
    private float? _shownShare;
    private bool _isFull, _isStill = true, _isTold;

    /// <param name="onFull">Once for each reward, as long as the player looks at it.</param>
    public static SummoningPortalShopWidget Create(EngineObject parent, IWidgetOwner owner, Action onFull, Action onInfoButtonTapped)
    {
        var row = Row(parent, 18, "line");
        row.ChildAlignment = Align.MiddleLeft;
        var it = row.SceneObject.Add<SummoningPortalShopWidget>();
        (it._owner, it._onFull) = (owner, onFull);
        if (KalnVisuals.Configuration?.SummoningPortalProgressIconAsset?.asset is Sprite own) Picture(own, row, Align.MiddleCenter, 0, 0, Tile, Tile).Flow();
        var words = Stack(row, 8).Grow();
        it._text = Text("", "body", words);
        it._progress = Progress(words, "bar.fill.gold");
        it._progress.Init(1, hideText: true);
        (it._progress.IsHeard, it._progress.LightsUpWhenFull) = (true, true);
        it._reward = Shape.New<RectTransform>("Reward", "", row).Size(Tile, Tile);
        Sign("info", "muted", row, 48);
        row.Tap(onInfoButtonTapped).TaughtAs(TutorialType.SummoningPortalProgressBar);
        return it;
    }

    /// <summary>Where there is nothing extra.</summary>
    public void HideProgressRewards() => SceneObject.SetActive(false);

    public void Show(TieredProgressRewardsProgress progress, IPossibleChestOrDroptableReward nextReward)
    {
        SceneObject.SetActive(true);
        var tier = Math.Min(progress.CurrentProgression.level, progress.RatingDeltas.Count - 1);
        var (needed, has) = (progress.RatingDeltas[tier], progress.CurrentProgression.progressOnLevel);
        if (progress.HasClaimableReward) _text.Say("UI/Portal_ExtraReady");
        else _text.Say("UI/Portal_ExtraIn", ("AMOUNT", Math.Max(0, needed - has)));
        _share = progress.HasClaimableReward ? 1 : (float)has / Math.Max(1, needed);
        if (_shownShare == null) _progress.ImmediatelySetValue((_shownShare = _share).Value);
        _isFull = progress.HasClaimableReward;
        _owner.WidgetPool!.GetTrackedInstance((Component)_owner, _owner.GuiId, _owner.WidgetPool.GetTemplate<RewardWidget>(Tile, Tile), _reward).Size(Tile, Tile)
            .Show(nextReward, default);
    }

    /// <summary>The next reward may wait already, or the player has come back for one that could not be had.</summary>
    public void LookAgain() => (_isStill, _isTold) = (true, false);

    /// <summary>Fills the bar with what has come since. To be called as long as the player looks at it.</summary>
    public void ShowGain()
    {
        if (_shownShare is not { } shown) return;
        if (shown != _share)
        {
            // The way to the next reward begins anew.
            if (_share < shown) _progress.ImmediatelySetValue(0);
            (_shownShare, _isStill, _isTold) = (_share, false, false);
            _progress.AnimateToValue(_share, () => _isStill = true);
        }
        if (!_isFull || !_isStill || _isTold) return;
        _isTold = true;
        _onFull();
    }
}

/// <summary>All that many summons bring, from the first to the last.</summary>
public sealed class SummoningPortalRewardInspectionPopup : PanelPopup
{
    private const float TileWidth = 190, TileHeight = 250;

    private WidgetList<SummoningPortalRewardInspectionWidget> _rewards = null!;

    protected override string Title => TermOf(KalnLocalization.Ui.LootLocation_SummoningPortalProgressRewards_Title);

    public sealed record ViewData(List<SummoningPortalRewardInspectionWidget.ViewData> Rewards);

    public void Show(ViewData data)
    {
        ReturnAllTrackedInstancesToPool();
        foreach (var reward in data.Rewards) _rewards.Add().Show(reward);
        AnimateShow();
    }

    protected override void Build()
    {
        Text(KalnLocalization.Ui.LootLocation_SummoningPortalProgressRewards_Description, "body.center", Body).In("muted+30");
        var grid = Grid(Body, TileWidth, 20);
        grid.ChildAlignment = Align.UpperCenter;
        _rewards = new(this, grid, TileWidth, TileHeight);
    }
}

/// <summary>One reward, and how many summons or points it takes after the one before.</summary>
public sealed class SummoningPortalRewardInspectionWidget : PoolableWidget
{
    /// <param name="Reward">None for a chest.</param>
    /// <param name="IsEndless">It can be earned again and again.</param>
    /// <param name="CostIcon">The sign of what it takes.</param>
    /// <param name="CostPicture">In the sign's place, for things of an event.</param>
    /// <param name="IsLast">No arrow leads on.</param>
    /// <param name="IsTotal">What the rewards before it have taken counts as well.</param>
    public sealed record ViewData(
        Reward? Reward, int TotalSummonAmountRequired, bool IsNext, bool IsEndless, bool Collected, string CostIcon, bool IsLast = true, bool IsTotal = false, ChestId? Chest = null, Sprite? CostPicture = null);

    private const float Tile = 150;

    /// <summary>In place of a sign's name: summons are counted.</summary>
    public const string Summons = "summons";

    private Image _ground = null!, _cost = null!;
    private RectTransform _place = null!;
    private SceneObject _tick = null!, _again = null!, _arrow = null!;
    private TextLabel _amount = null!;
    private bool _isTotal;

    public void Show(ViewData viewData)
    {
        _isTotal = viewData.IsTotal;
        WidgetPool.ReturnAllTrackedInstances(this);
        _ground.Style(viewData.IsNext ? "line.gold" : "line");
        (_cost.Sprite, _cost.Color) = viewData.CostPicture is { } picture ? (picture, Color.White) : viewData.CostIcon == Summons ? RewardWidget.SignOf(ResourceType.summoningToken) : (Theme.Icon(viewData.CostIcon), Theme.Color("gold"));
        var reward = At(WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<RewardWidget>(Tile, Tile), _place), Align.MiddleCenter, 0, 0, Tile, Tile);
        if (viewData.Chest is { } chest) reward.Show(chest, new() { ShowGreyedOut = viewData.Collected });
        else reward.Show(new LootReward { Reward = viewData.Reward }, new() { ShowGreyedOut = viewData.Collected });
        _tick.SetActive(viewData.Collected);
        _again.SetActive(viewData.IsEndless);
        _arrow.SetActive(!viewData.IsLast);
        _amount.Text = $"{(viewData.IsTotal ? "" : "+")}{Numbers.Write(viewData.TotalSummonAmountRequired)}";
        _amount.Transform.Parent!.SceneObject.SetActive(viewData.TotalSummonAmountRequired > 0);
    }

    /// <summary>All that lies along a road.</summary>
    public static List<ViewData> ToRows(ITieredProgressRewardsProgression tiers, LiveEventComponentUuid track, string costIcon)
    {
        List<ViewData> rewards = [];
        if (tiers.GetProgress(track) is not { } progress) return rewards;
        foreach (var (i, model) in tiers.GetModels(track).Index())
        {
            var content = model?.GetPossibleChestOrDroptableReward();
            var (reward, chest) = ((content as PossibleDropTableReward)?.PossibleReward.Reward, (content as PossibleChestReward)?.ChestId);
            if (model == null || reward == null && chest == null) continue;
            var isNext = !model.IsClaimed() && (rewards.Count == 0 || rewards[^1].Collected);
            if (rewards.Count > 0) rewards[^1] = rewards[^1] with { IsLast = false };
            rewards.Add(new(reward, progress.RatingDeltas[i], isNext, model.IsEndless(), model.IsClaimed(), costIcon, Chest: chest));
        }
        return rewards;
    }

    protected override void Build()
    {
        _ground = Shape.New<Image>("Ground", "line", this).Stretch();
        _place = At(Shape.New<RectTransform>("Reward", "", this), Align.UpperCenter, 0, -18, Tile, Tile);
        var below = At(Row(this, 8), Align.LowerCenter, 0, 14, RectTransform.SizeDelta.X, 50);
        below.ChildAlignment = Align.MiddleCenter;
        below.Explain(rows => rows.AddDescription(text => text.Show(_isTotal ? "UI/RewardRoad_InAll" : "UI/RewardRoad_Further")));
        _cost = Sign(RewardWidget.SignOf(ResourceType.summoningToken), below, 40);
        _amount = Text("", "number", below);
        _again = Sign("turn", "gold", below, 36).SceneObject;
        _tick = Tick(this, Align.UpperRight, -8, -8).SceneObject;
        _arrow = Sign("right", "gold", this, Align.MiddleRight, 28, 0, 40).SceneObject;
    }
}

public sealed class ShowSummoningPortalRewardInspectionPopupCommand(MenuSystems menus)
{
    public void Execute()
    {
        var rewards = SummoningPortalRewardInspectionWidget.ToRows(menus.Player.TieredProgressRewardsProgression, TieredProgressRewardInstances.SummoningProgressComponentUuid, SummoningPortalRewardInspectionWidget.Summons);
        if (rewards.Count > 0) menus.summoningRewards.Get()!.Show(new(rewards));
    }
}

// What many summons bring
public sealed partial class ViewCommandExecutor
{
    public void ShowSummoningPortalRewardInspectionPopup() => new ShowSummoningPortalRewardInspectionPopupCommand(menus).Execute();
}
