#nullable disable annotations
using System.Text.RegularExpressions;
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The tile of one reward: what it is, how much of it, and what it was given for.</summary>
public sealed partial class RewardWidget : PoolableWidget
{
    private Image _frame, _picture, _source;
    private TextLabel _amount, _sourceText;
    private Reward _reward;
    private LootSource _lootSource;

    public void Show(Reward reward, Options options, LootSource lootSource = LootSource.Chest) => Show(new PossibleReward { Reward = reward, Source = lootSource }, options);

    public void Show(PossibleReward reward, Options options)
    {
        Fill(reward.Reward, reward.Source, options);
        if (reward.IsAmountVariable) _amount.Text = $"{reward.MinAmount}-{reward.MaxAmount}";
    }

    public void Show(LootReward reward, Options options) => Fill(reward.Reward, reward.Source, options);

    /// <summary>Tells what the reward is, what it is good for, and what it was given for.</summary>
    public void HandleOnTapped(SceneObject tooltipAnchor)
    {
        if (_reward?.Id is not { } id || TooltipManager is not { } tooltips) return;
        var (title, description) = (NameTerm(_reward), _reward switch
        {
            { Type: RewardType.Hero } => $"Units/{id}_Description",
            { ResourceCategory: ResourceCategory.Shards } => "UI/RewardTooltip_Shards",
            { Type: RewardType.Upgrade } => "UI/RewardTooltip_Upgrade",
            _ => $"Resources/{id}_Description",
        });
        if (!Terms.Has(title)) return;
        var source = $"UI/BattlePreviewPopup_LootTooltip_Title_{_lootSource}";
        if (Terms.Has(source))
            tooltips.ShowTitleDescription_InfoInTop(tooltipAnchor, ArrowPosition.Down, (name, text, info) => Tell(name, text, info));
        else tooltips.ShowTitleDescription(tooltipAnchor, ArrowPosition.Down, (name, text) => Tell(name, text, null));

        void Tell(Localize name, Localize text, Localize info)
        {
            name.Show(title);
            text.Show(description);
            info?.Show(source);
        }
    }

    protected override void Build()
    {
        var (width, height) = (RectTransform.SizeDelta.X, RectTransform.SizeDelta.Y);
        _frame = Shape.New<Image>("Frame", "tile", this).Stretch();
        _picture = Shape.New<Image>("Picture", "icon", this).Stretch(14, 38, 14, 10);
        _amount = Text("", "number.center", this, Align.LowerCenter, 0, 6, width - 8, 36, Align.MiddleCenter);
        (_amount.OutlineColor, _amount.OutlineWidth) = (Engine.Views.Theme.Color("ink"), 3);
        _source = Sign("star", "gold", this, Align.UpperLeft, -8, 8, height * 0.36f);
        _sourceText = Text("", "caption.center", _source, Align.MiddleCenter, 0, -1, 30, 30, Align.MiddleCenter);
        _sourceText.Color = Engine.Views.Theme.Color("goldText");
        foreach (var graphic in GetInChildren<Graphic>(inactive: true)) graphic.RaycastTarget = graphic == _frame;
        SceneObject.Add<Button>().Clicked.Add(() => HandleOnTapped(SceneObject));
    }

    private void Fill(Reward reward, LootSource source, Options options)
    {
        (_reward, _lootSource) = (reward, source);
        var rarity = RarityOf(reward)?.ToString().ToLowerInvariant() ?? ThingOf(reward).Rarity;
        _frame.Style(rarity == "" ? "tile" : $"tile.{rarity}");
        (_picture.Sprite, _picture.Color) = PictureOf(reward);
        if (options.ShowGreyedOut) _picture.Color = new(0.4f, 0.4f, 0.46f);
        _amount.Text = reward.Amount > 1 || reward.Type == RewardType.Resource ? KalnLocalization.Resources.FormatAmount(reward.Amount) : "";
        var sign = source switch
        {
            LootSource.Star1 or LootSource.Star2 or LootSource.Star3 => "star", LootSource.Chance => "dice", LootSource.BossDamage => "sword", LootSource.Guild => "guild",
            LootSource.LootMultiplier or LootSource.MachinesOfWar => "plus", LootSource.LightningVictory => "energy", _ => "",
        };
        _source.SceneObject.SetActive(sign != "");
        if (sign != "") _source.Sprite = Engine.Views.Theme.Icon(sign);
        _sourceText.Text = source is >= LootSource.Star1 and <= LootSource.Star3 ? $"{source - LootSource.Star1 + 1}" : "";
    }

    internal static string NameTerm(Reward reward) => reward switch
    {
        { Type: RewardType.Hero } or { ResourceCategory: ResourceCategory.Shards } => $"Units/{reward.Id}_Name",
        { Type: RewardType.Upgrade } => $"Upgrades/{reward.Id}_name",
        _ => $"Resources/{reward.Id}_Plural",
    };

    /// <summary>The model that stands for it, and the rarity in whose colours it is shown. None has a sign instead.</summary>
    private static (string Thing, string Rarity) ThingOf(Reward reward) => reward switch
    {
        { Type: RewardType.Stamina } => ("energy", "uncommon"),
        { Type: RewardType.XpBook } => ("book", (RarityOf(reward) ?? Rarity.Common).ToString().ToLowerInvariant()),
        { Type: RewardType.DropTable } => ("chest", "epic"),
        _ when reward.TryGetResourceType(out var type) => type switch
        {
            ResourceType.gold or ResourceType.globalCoins => ("coins.2", "legendary"), ResourceType.gems => ("gems", "rare"), ResourceType.dust => ("dust", "epic"), ResourceType.raidTicket => ("ticket", "common"),
            _ => ("", ""),
        },
        _ => ("", ""),
    };

    private static Rarity? RarityOf(Reward reward)
    {
        if (reward.ResourceCategory is { } category && (category.IsAbilityToken() || category.IsHeroAscensionOrb())) return category.ToRarity();
        if (reward.Type is not (RewardType.Upgrade or RewardType.XpBook or RewardType.Item)) return null;
        foreach (var rarity in (ReadOnlySpan<Rarity>)[Rarity.Legendary, Rarity.Epic, Rarity.Uncommon, Rarity.Common, Rarity.Rare])
            if (reward.Id?.Contains(rarity.ToString(), StringComparison.OrdinalIgnoreCase) == true) return rarity;
        // Short ids end with the letter of their rarity and a number.
        return Regex.Match(reward.Id ?? "", "([CUREL])[0-9]+$") is { Success: true } found ? (Rarity)"CUREL".IndexOf(found.Groups[1].Value[0], StringComparison.Ordinal) : null;
    }

    /// <summary>Short ids of upgrades tell the statistic that they raise.</summary>
    private static string InWords(Reward reward) => reward.Type != RewardType.Upgrade || reward.Id is not { } id ? reward.Id ?? reward.Type.ToString()
        : $"{(id.Contains("Hp", StringComparison.Ordinal) ? "Health" : id.Contains("Arm", StringComparison.Ordinal) ? "Armor" : id.Contains("Dmg", StringComparison.Ordinal) ? "Damage" : id)}{RarityOf(reward)}";

    /// <summary>The picture of a unit.</summary>
    internal static Sprite PictureOf(string unitId) => KalnVisuals.UnitSprite(UnitNamingConventions.GetUnitIdForUniverse(unitId)) ?? UnitArt.Portrait(unitId, 256);

    /// <summary>The sign of a currency, as it stands beside amounts and prices.</summary>
    internal static (Sprite Sprite, Color Color) SignOf(ResourceType type)
    {
        var (sign, color) = type switch
        {
            ResourceType.gold or ResourceType.globalCoins => ("coin", "gold"), ResourceType.gems => ("gem", "cyan"), ResourceType.dust => ("dust", "violet"),
            ResourceType.raidTicket => ("ticket", "enemy+30"), ResourceType.guildCredits or ResourceType.guildXp or ResourceType.guildWarCurrency => ("guild", "own+35"),
            ResourceType.machinesOfWarAmmo => ("rocket", "enemy+30"), ResourceType.scorePoints or ResourceType.loyaltyPoints => ("trophy", "gold"), _ => ("ticket", "violet+45"),
        };
        return (Engine.Views.Theme.Icon(sign), Engine.Views.Theme.Color(color));
    }

    internal static (Sprite Sprite, Color Color) PictureOf(Reward reward)
    {
        if (reward.Type == RewardType.Hero || reward.Type == RewardType.Resource && reward.ResourceCategory is ResourceCategory.Shards or ResourceCategory.Laurel)
            return (PictureOf(reward.Id), Color.White);
        return ThingOf(reward) is var (thing, rarity) && thing != "" ? (ThingArt.Get(thing, rarity), Color.White)
            : reward.TryGetResourceType(out var type) ? SignOf(type) : (IconArt.Get("item", InWords(reward)), Color.White);
    }
}

/// <summary>Holds a reward that can be moved, hidden and shown apart from its place.</summary>
public abstract class WrappedRewardWidget : PoolableWidget
{
    internal RewardWidget RewardWidgetTemplate;
    internal RectTransform RewardWidgetContainer;
    private RewardWidget _rewardWidget;

    public RewardWidget RewardWidget => _rewardWidget ??= WidgetPool.GetTrackedInstance(this, GuiId, RewardWidgetTemplate, RewardWidgetContainer);

    public void Show(Reward reward, RewardWidget.Options options) => RewardWidget.Show(reward, options, LootSource.Base);
    public virtual void Show(PossibleReward reward, RewardWidget.Options options) => RewardWidget.Show(reward, options);
    public virtual void Show(LootReward reward, RewardWidget.Options options) => RewardWidget.Show(reward, options);

    public override void ReturnToPool()
    {
        WidgetPool?.ReturnAllTrackedInstances(this);
        _rewardWidget = null;
        base.ReturnToPool();
    }

    protected override void Build()
    {
        RewardWidgetContainer = Shape.New<RectTransform>("Reward", "", this).Stretch();
        RewardWidgetTemplate = CreateTemplate<RewardWidget>(this, RectTransform.SizeDelta.X, RectTransform.SizeDelta.Y);
    }
}
