using System.Collections;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<RaidRewardsScreen> raidRewardsScreen => field ??= Create<RaidRewardsScreen>();
}

/// <summary>The loot of battles that were won without a fight. Each further raid adds its own; what the player came for stands above all.</summary>
public sealed class RaidRewardsScreen : PanelPopup
{
    public interface IViewData
    {
        /// <summary>Of the first raid.</summary>
        LootResult Rewards { get; }
        ICampaignTokenProgression? AttemptTokenProgression { get; }
        GameMode GameMode { get; }
        Action OnRaidAgain { get; }

        /// <summary>Runs when everything about the raids has been shown.</summary>
        Action? OnRaidingFinished { get; }
        int StaminaTokenCost { get; }
        int RaidTokenCost { get; }
        Action? OnBackButtonPressed { get; }

        /// <summary>What the player is raiding for.</summary>
        IUpgradeModel? Upgrade { get; }
        CraftableUpgradeIngredientPath? CraftableUpgradeIngredientPath { get; }
        int UpgradesNeeded => CraftableUpgradeIngredientPath?.TargetUpgradeIngredient.Amount ?? 1;
    }

    public sealed record CampaignViewData(
        LootResult Rewards, string CampaignId, int LocationIndex, CampaignType CampaignType, ICampaignTokenProgression? AttemptTokenProgression, GameMode GameMode, Action OnRaidAgain,
        int StaminaTokenCost, int RaidTokenCost, Action? OnRaidingFinished = null, Action? OnBackButtonPressed = null, IUpgradeModel? Upgrade = null,
        CraftableUpgradeIngredientPath? CraftableUpgradeIngredientPath = null) : IViewData;

    public sealed record CampaignEventViewData(
        LootResult Rewards, ICampaignTokenProgression? AttemptTokenProgression, GameMode GameMode, Action OnRaidAgain, int StaminaTokenCost, int RaidTokenCost,
        Action? OnRaidingFinished = null, Action? OnBackButtonPressed = null, IUpgradeModel? Upgrade = null, CraftableUpgradeIngredientPath? CraftableUpgradeIngredientPath = null) : IViewData;

    private const float Inner = 952, ListHeight = 510, Wanted = 170;

    private IViewData _data = null!;
    private Image _picture = null!;
    private TextLabel _name = null!, _gain = null!, _energyLeft = null!, _ticketsLeft = null!;
    private RectProgressBar _bar = null!;
    private SceneObject _upgradeGroup = null!;
    private WidgetList<RaidRewardsWidget> _raids = null!;
    private ScrollRect _scroll = null!;
    private CampaignTokens _tokens = null!;
    private RelevantLiveEventsWidget _liveEvents = null!;
    private CostButton _again = null!, _done = null!;
    private int _raidNumber, _before;

    protected override string Title => "UI/RaidRewardsScreen_TitleText";
    private Reward? GetWanted() => _data.Upgrade is { } upgrade ? Reward.ForUpgrade(upgrade.Id, 1) : null;
    protected override float Width => 1032;

    public void Show(IViewData data)
    {
        ReturnAllTrackedInstancesToPool();
        (_data, _raidNumber) = (data, 0);
        _before = (data.Upgrade?.GetAmount() ?? 0) - CountWanted(data.Rewards);
        _upgradeGroup.SetActive(data.Upgrade != null);
        if (data.Upgrade is { } upgrade)
        {
            _picture.Sprite = RewardWidget.PictureOf(Reward.ForUpgrade(upgrade.Id, 1)).Sprite;
            _name.Say($"Upgrades/{upgrade.Id}_name");
        }
        _tokens.Show(data.AttemptTokenProgression);
        _liveEvents.Show(data.GameMode, true, RelevantLiveEventsWidget.Context.BattleScreen);
        SoundPlayer.Instance?.OnRaid();
        AnimateShow();
        AppendRewards(data.Rewards);
    }

    /// <summary>One more raid.</summary>
    public void AppendRewards(LootResult rewards)
    {
        if (_raidNumber > 0) SoundPlayer.Instance?.OnRaidShort();
        _raids.Add().Show(++_raidNumber, rewards.Rewards.Sum(), _data.Upgrade?.Id);
        _tokens.RefreshTokens();
        if (_data.Upgrade is { } upgrade)
        {
            _bar.Init(_data.UpgradesNeeded, updateText: true);
            _bar.ImmediatelySetValue(Math.Min(upgrade.GetAmount(), _data.UpgradesNeeded));
            var gain = upgrade.GetAmount() - _before;
            _gain.Text = gain > 0 ? $"+{gain}" : "";
            _gain.Pop(0.2f);
        }
        // Whoever has what was looked for goes on with it.
        var isEnough = _data.Upgrade?.GetAmount() >= _data.UpgradesNeeded;
        _done.Look(isEnough ? "button.primary" : "button");
        _again.Look(isEnough ? "button" : "button.primary");
        var player = Menus.Player;
        _again.Show(
            Cost.Energy(_data.StaminaTokenCost, player.staminaProgression.CanSpend(_data.StaminaTokenCost)),
            Cost.Of(ResourceType.raidTicket, _data.RaidTokenCost, player.resourceProgression.HasResourceAmount(ResourceType.raidTicket, _data.RaidTokenCost)));
        (_energyLeft.Text, _ticketsLeft.Text) = (Numbers.Write(player.staminaProgression.GetCurrentAmount()), Numbers.Write(player.resourceProgression.GetResourceAmount(ResourceType.raidTicket)));
        Run(ScrollLater());

        IEnumerator ScrollLater()
        {
            yield return null;
            _scroll.ScrollToBottom();
        }
    }

    /// <summary>None for events.</summary>
    public (string CampaignId, int LocationIndex, CampaignType CampaignType)? Debug_GetCampaignIdAndIndex() =>
        _data is CampaignViewData campaign ? (campaign.CampaignId, campaign.LocationIndex, campaign.CampaignType) : null;

    public override void HandleOnCloseTapped()
    {
        base.HandleOnCloseTapped();
        _data.OnBackButtonPressed?.Invoke();
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        _liveEvents.Hide();
        Menus.Refresh();
        ViewCommandExecutor.ShowAdditionalUnlockSequencesIfNeeded(_data.OnRaidingFinished, ResourceCategory.PendingHeroUnlocks);
    }

    protected override void Build()
    {
        BuildWanted();
        _scroll = Shape.New<ScrollRect>("Raids", "", Body).Size(Inner, ListHeight);
        _raids = new(this, Column(_scroll, 12));
        _tokens = CampaignTokens.Create(Body, Inner);
        _tokens.Init(TooltipManager!);
        _liveEvents = RelevantLiveEventsWidget.Create(Body, Inner);
        var player = Menus.Player;
        _liveEvents.Init(player.LiveEventsProgression, player.HeroReleaseEventProgression, player.BattlePassProgression, player.FeatureUnlocker);
        var left = Row(Body, 12);
        left.ChildAlignment = Align.MiddleCenter;
        (_energyLeft, _ticketsLeft) = (Left(Cost.Energy(0, isThere: true)), Left(Cost.Of(ResourceType.raidTicket, 0)));
        var buttons = Row(Body, 16);
        _done = CostButton.Create("UI/RaidRewardsScreen_Done", "button", buttons, HandleOnCloseTapped, width: 300);
        _done.Show();
        _again = CostButton.Create("UI/RaidRewardsScreen_Again", "button.primary", buttons, () => _data.OnRaidAgain()).Grow();

        // What the player has left for more.
        TextLabel Left(Cost kind)
        {
            Sign(kind.Sign, left, 44).NameAtRest(kind.Name);
            return Text("", "number", left).NameAtRest(kind.Name);
        }
    }

    private void BuildWanted()
    {
        var wanted = Row(Body, 28, "line.gold");
        wanted.Padding = new(24, 36, 20, 20);
        _upgradeGroup = wanted.SceneObject;
        Light("rare/70", wanted, Align.MiddleLeft, -80, 0, 420, 420, "rays").Spin();
        _picture = Shape.New<Image>("Picture", "", wanted).Size(Wanted, Wanted).Explain(Menus.Player, GetWanted);
        var middle = Stack(wanted, 10).Grow();
        _name = Text("", "title", middle);
        _bar = Progress(middle, "bar.fill.green", 42).Explain(Menus.Player, GetWanted);
        _gain = Text("", "display", wanted).In("green+15");
    }

    private int CountWanted(LootResult rewards) => rewards.Rewards.Where(it => it.Reward is { Type: RewardType.Upgrade } reward && reward.Id == _data.Upgrade?.Id).Sum(it => it.Reward!.Amount);
}

/// <summary>What one raid brought.</summary>
public sealed class RaidRewardsWidget : PoolableWidget
{
    private const float TileWidth = 144, TileHeight = 148;
    private TextLabel _number = null!;
    private WidgetList<RewardWidget> _rewards = null!;

    /// <param name="raidNumber">From 1.</param>
    /// <param name="wanted">The upgrade that the player came for; it is marked.</param>
    public void Show(int raidNumber, List<LootReward> rewards, string? wanted)
    {
        _number.Text = $"{raidNumber}";
        foreach (var (i, reward) in rewards.Index())
        {
            var tile = _rewards.Add();
            tile.Show(reward, new() { ShowLaurelHighlightIfPendingUnlockOrEvolve = true, ShowLockedUnitAnimatedShardsProgressBar = true });
            tile.Arrive(0.1f + i * 0.06f, wanted != null && reward.Reward?.Id == wanted ? 1.8f : 1.4f);
        }
    }

    protected override void Build()
    {
        this.AsRow(20, "line");
        _number = Text("", "title.center", Panel("plate", this, Align.MiddleLeft, 0, 0, 100, 88).Flow(), Align.MiddleCenter, 0, 2, 90, 64, Align.MiddleCenter);
        _rewards = new(this, Grid(this, TileWidth, 14).Grow(), TileWidth, TileHeight);
    }
}
