using Engine;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<ConfirmShopPurchaseWithTextPopup> confirmShopPurchaseWithTextPopup => field ??= Create<ConfirmShopPurchaseWithTextPopup>();
    public IMenu<ConfirmShopItemOrUpgradePurchasePopup> confirmShopItemOrUpgradePurchasePopup => field ??= Create<ConfirmShopItemOrUpgradePurchasePopup>();
    public IMenu<ConfirmShopChestPurchasePopup> confirmShopChestPurchasePopup => field ??= Create<ConfirmShopChestPurchasePopup>();
    public IMenu<ConfirmShopPurchaseWithMultipleRewardsPopup> confirmShopPurchaseWithMultipleRewardsPopup => field ??= Create<ConfirmShopPurchaseWithMultipleRewardsPopup>();
}

/// <summary>Asks whether to buy, or to take what costs nothing. It closes before anything is paid, and one question has one answer, however often the button is tapped.</summary>
public abstract class AConfirmPurchasePopup : PanelPopup
{
    /// <summary>Grey while the player cannot pay: a tap then tells what is missing.</summary>
    private CostButton TextAndImageBuyButton { get; set; } = null!;
    private TextLabel TextOnlyButton => TextAndImageBuyButton.Words;
    private OnlineOfflineButton _online = null!;
    private Action? _onConfirm;

    /// <summary>Why the player cannot have it now. The question stays open then.</summary>
    private string? _refusal;

    /// <param name="isOnlineOnly">Without a connection a tap only tells that there is none.</param>
    protected void Open(ProductCost cost, Action onConfirm, string? refusal = null, bool isOnlineOnly = false)
    {
        var isFree = cost.amount == 0;
        (_onConfirm, _refusal) = (onConfirm, refusal);
        TextOnlyButton.Say(isFree ? TermOf(KalnLocalization.Ui.ShopProductWidget_FreeCost) : "UI/ShopScreen_ConfirmationPopup_Buy");
        Cost[] price = isFree ? [] : [Cost.Of(new(cost.resourceType, cost.amount), Menus.Player.resourceProgression)];
        TextAndImageBuyButton.Show(price);
        TextAndImageBuyButton.ShowReady(CanPay);
        TextAndImageBuyButton.Breathe(CanPay() ? 0.02f : 0);
        _online.SetAllowed(refusal == null);
        _online.Show(isOnlineOnly);
        TextAndImageBuyButton.NeedsTap = !isFree;
        AnimateShow();

        bool CanPay() => Array.TrueForAll(price, static it => it.IsThere);
    }

    public void HandleOnConfirmTapped()
    {
        if (HasJustOpened) return;
        if (_refusal != null)
        {
            FlyoutManager?.ShowGenericMessage(_refusal, TextAndImageBuyButton.SceneObject);
            return;
        }
        var onConfirm = _onConfirm;
        _onConfirm = null;
        if (onConfirm == null) return;
        AnimateHide();
        onConfirm();
    }

    /// <summary>An answer after that would come too late.</summary>
    public override void AnimateHide()
    {
        _onConfirm = null;
        _online.Hide();
        base.AnimateHide();
    }

    protected sealed override void Build()
    {
        BuildContent();
        TextAndImageBuyButton = CostButton.Create(KalnLocalization.Ui.ShopProductWidget_FreeCost, "button.primary", Body, () => { }, height: 124).TellWhyNot(() => _refusal);
        TextAndImageBuyButton.IsExact = true;
        _online = OnlineOfflineButton.On(TextAndImageBuyButton.Get<Button>()!);
        _online.Init(isReady =>
        {
            KalnViewLogger.AddBreadcrumb(LogTopic.Store, "[{0}] Confirm tapped", GetType().Name);
            if (isReady) HandleOnConfirmTapped();
        }, FlyoutManager);
    }

    protected abstract void BuildContent();
}

/// <summary>Shows one reward, large, with all that helps to decide.</summary>
public abstract class AConfirmRewardPopup : AConfirmPurchasePopup
{
    private const float TileWidth = 240, TileHeight = 250, HeroWidth = 132;
    private const int MostHeroes = 6;

    private TextLabel _title = null!, _below = null!, _owned = null!, _description = null!, _heroesTitle = null!, _moreHeroes = null!;
    private WidgetList<RewardWidget> _reward = null!;
    private WidgetList<ComparableStatWidget> _stats = null!;
    private WidgetList<WrappedHeroWidget> _heroes = null!;
    private UpgradeStat _upgradeStat = null!;
    private List<IUnitModel> _others = [];

    protected override float Width => 880;

    /// <param name="below">Stands under the title.</param>
    /// <param name="picture">As where it is sold; none shows the reward's own.</param>
    private protected void ShowReward(Reward reward, string? title, Words below, Words description, string heroesTitle, List<IUnitModel> eligibleUnits, Sprite? picture = null)
    {
        ReturnAllTrackedInstancesToPool();
        var player = Menus.Player;
        if (!string.IsNullOrEmpty(title)) _title.Say(title);
        else RewardKinds.Of(reward).Title(reward, player).On(_title);
        var tile = _reward.Add();
        // Who waits for it has a dot below.
        tile.Show(reward, new() { HideGreenDot = true });
        if (picture != null) tile.ShowPicture(picture);
        if (reward.Type == RewardType.Item)
            foreach (var (stat, value) in player.itemProgression.GetItem(new ItemConfigId(reward.Id!)).StatsAsDictionary()) _stats.Add().ShowStat(stat, value, ComparableStatWidget.IsSeparateChance(stat));
        _upgradeStat.SceneObject.SetActive(reward.Type == RewardType.Upgrade);
        if (reward.Type == RewardType.Upgrade) _upgradeStat.Show(player.UpgradeProgression.GetItemStat(reward.Id!));
        foreach (var (label, words) in (ReadOnlySpan<(TextLabel, Words)>)[(_below, below), (_description, description)])
        {
            label.SceneObject.SetActive(words.Term != "");
            words.On(label);
        }
        ShowOwned(reward, player);
        _heroesTitle.SceneObject.SetActive(eligibleUnits.Count > 0);
        _heroesTitle.Say(heroesTitle);
        // Who has waited for just this upgrade has a dot.
        var upgrade = reward.Type == RewardType.Upgrade ? reward.Id : null;
        // The last place tells how many more there are.
        var shown = eligibleUnits.Count > MostHeroes ? MostHeroes - 1 : eligibleUnits.Count;
        _moreHeroes.SceneObject.SetActive(shown < eligibleUnits.Count);
        _moreHeroes.Text = $"+{eligibleUnits.Count - shown}";
        _others = eligibleUnits[shown..];
        foreach (var unit in eligibleUnits.Take(shown)) _heroes.Add().Load(unit, onHeroTapped: null, upgrade);
    }

    protected override void BuildContent()
    {
        _title = AddTitle();
        _below = Text("", "body.center", Body);
        var place = Row(Body);
        place.ChildAlignment = Align.MiddleCenter;
        Light("gold/35", place, Align.MiddleCenter, 0, 0, 700, 460).Get<LayoutElement>()?.Ignore = true;
        _reward = new(this, place, TileWidth, TileHeight);
        _stats = new(this, Stack(Body, 6));
        var stat = Text("", "heading.center", Body).In("green+20");
        _upgradeStat = stat.SceneObject.Add<UpgradeStat>();
        _upgradeStat.Localize = stat.SceneObject.Add<Localize>();
        _owned = Text("", "body.center", Body).In("muted+30");
        _description = Text("", "body.center", Body);
        _heroesTitle = Text("", "caption.center", Body);
        var heroes = Row(Body, 12);
        heroes.ChildAlignment = Align.MiddleCenter;
        _heroes = new(this, Row(heroes, 12), HeroWidth, HeroWidth * WrappedHeroWidget.Shape);
        _moreHeroes = Text("", "heading", heroes).Explain(rows => rows.Add(new DynamicTooltipUnitGrid(_others)));
    }

    private void ShowOwned(Reward reward, UserProgression player)
    {
        var (owned, cap) = (reward.GetCurrentlyOwnedAmount(player), ResourceRewards.CapOf(reward, player));
        // All pages count gold and its like, and the words about shards tell it already.
        _owned.SceneObject.SetActive(
            owned != null && (cap != null || reward.Type is RewardType.Upgrade or RewardType.XpBook || reward.IsAbilityToken() || reward.IsHeroAscensionOrb() || reward.IsMachinesOfWarToken()));
        if (owned == null) return;
        // What does not fit is paid all the same.
        if (cap is { } limit && limit - owned.Value is > 0 and var room && room < reward.Amount)
            _owned.Say("UI/ConfirmPurchasePopup_OnlySomeFit", ("OWNED_AMOUNT", owned.Value), ("MAX_AMOUNT", limit), ("AMOUNT", room));
        else if (cap is { } most) _owned.Say(KalnLocalization.Ui.ConfirmPurchasePopup_YouOwnAmount_MachinesOfWarAmmo, owned.Value, most);
        else _owned.Say(KalnLocalization.Ui.ConfirmPurchasePopup_YouOwnAmount, owned.Value);
        _owned.In(owned + reward.Amount > cap ? "enemy+30" : "muted+30");
    }
}

/// <summary>For resources, books, energy and pictures of players.</summary>
public sealed class ConfirmShopPurchaseWithTextPopup : AConfirmRewardPopup
{
    private Button _chances = null!;
    private Action? _onChancesTapped;

    public void Show(Reward reward, IngameCurrencyShopProduct product, Action onConfirmCallback) => Show(
        reward, product.ToProductCost(), onConfirmCallback, product.localizationKey, picture: string.IsNullOrEmpty(product.icon) ? null : product.Look(Menus.Player).Picture);

    /// <param name="productTerm">What it is called where it is sold; it takes the place of the usual words about gold, books, energy and faces.</param>
    /// <param name="onChancesTapped">Whoever pays for luck can see who may come, and how likely.</param>
    /// <param name="picture">As where it is sold, such as a larger heap of coins.</param>
    public void Show(Reward reward, ProductCost productCost, Action onConfirmCallback, string? productTerm = null, Action? onChancesTapped = null, Sprite? picture = null)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.Store, "[ConfirmShopPurchaseWithTextPopup] Showing for {0} for {1} {2}", reward, productCost.amount, productCost.resourceType);
        var player = Menus.Player;
        var (kind, title, below) = (RewardKinds.Of(reward), default(string), Words.None);
        var description = kind.Text(reward, player);
        if (reward.Type == RewardType.XpBook)
            (below, description) = (description, new("UI/ShopScreen_ConfirmationPopup_XpBook_Description", ("XP", player.consumablesProgression.GetXpIncreaseFromBook(reward.Id!))));
        else if (reward.Type == RewardType.DropTable)
        {
            var isDraft = description.Term == RewardKinds.Draft;
            (title, below, description) = (isDraft ? RewardKinds.Draft : "UI/RovarUzaRudido_Popup_Rewards", kind.Title(reward, player), isDraft ? Words.None : description);
        }
        if (!string.IsNullOrEmpty(productTerm) && (reward.ResourceCategory == ResourceCategory.Global || reward.Type is RewardType.XpBook or RewardType.Stamina or RewardType.Avatar)) description = new(productTerm);
        List<IUnitModel> heroes = reward.IsAbilityToken() || reward.IsHeroAscensionOrb() || reward.IsMachinesOfWarToken() ? ResourceRewards.HeroesFor(reward, player) : [];
        ShowReward(reward, title, below, description, TermOf(KalnLocalization.Tooltips.CurrentlyNeededBy), heroes, picture);
        _onChancesTapped = onChancesTapped;
        _chances.SceneObject.SetActive(onChancesTapped != null);
        Open(
            productCost, onConfirmCallback,
            ResourceRewards.IsFull(reward, player) ? "UI/MoW_Resource_Flyout_MaxCapacity"
                : player.LootProgression.WouldGiveNothing(reward) ? TermOf(KalnLocalization.BattlePass.BattlePass_Claim_Claimed) : null);
    }

    protected override void BuildContent()
    {
        base.BuildContent();
        _chances = Act(KalnLocalization.Loot.DropTablePopup.DroptableRewardPopup_TrackLabel_DropChances, "button", Body, () => _onChancesTapped?.Invoke(), "search");
    }
}

/// <summary>For what makes somebody stronger: it tells by how much, and whom.</summary>
public sealed class ConfirmShopItemOrUpgradePurchasePopup : AConfirmRewardPopup
{
    public void Show(Reward reward, ProductCost cost, List<IUnitModel> eligibleUnits, Action onConfirmCallback)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.Store, "[ConfirmShopItemOrUpgradePurchasePopup] Showing for " + (reward.Type == RewardType.Item ? "item" : "upgrade") + " {0} for {1} {2}", reward.Id, cost.amount, cost.resourceType);
        ShowReward(
            reward, null, reward.Type == RewardType.Item ? RewardKinds.Of(reward).Text(reward, Menus.Player) : RewardKinds.HowRare("Upgrades/ColouredRarityName", reward, Menus.Player), Words.None,
            reward.Type == RewardType.Item ? TermOf(KalnLocalization.Ui.ItemEquipmentPopup_BetterItemFor) : TermOf(KalnLocalization.Ui.ApplyUnitUpgradePopup_CanAlsoBeUsedBy), eligibleUnits);
        Open(cost, onConfirmCallback);
    }
}

/// <summary>Shows what can lie in a chest.</summary>
public sealed class ConfirmShopChestPurchasePopup : AConfirmPurchasePopup
{
    private ChestContentWidget _content = null!;
    private Action? _onInfoTapped;

    /// <param name="visualChestTier">Counted from 0.</param>
    /// <param name="isOnlineOnly">Only a server knows what is in it.</param>
    public void Show(
        string chestNameLocalizationKey, string? chestType, int visualChestTier, List<PossibleReward> rewards, ProductCost cost, bool isOnlineOnly, Action onConfirmTapped, Action onInfoTapped)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.Store, "[ConfirmShopChestPurchasePopup] Showing for {0}:{1} for {2} {3}", chestType, visualChestTier, cost.amount, cost.resourceType);
        _onInfoTapped = onInfoTapped;
        ReturnAllTrackedInstancesToPool();
        _content.Show(chestNameLocalizationKey, chestType, visualChestTier, rewards);
        Open(cost, onConfirmTapped, isOnlineOnly: isOnlineOnly);
    }

    protected override void ReturnAllTrackedInstancesToPool()
    {
        _content.Hide();
        base.ReturnAllTrackedInstancesToPool();
    }

    protected override void BuildContent()
    {
        _content = ChestContentWidget.Create(Body, this);
        At(Act("", "button.icon", Body, HandleOnInfoTapped, "info"), Align.UpperLeft, 24, -24, 88, 88).NameAtRest(KalnLocalization.Loot.DropTablePopup.DroptableRewardPopup_TrackLabel_DropChances);
    }

    private void HandleOnInfoTapped()
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.Store, "[ConfirmShopChestPurchasePopup] Info tapped");
        _onInfoTapped?.Invoke();
    }
}

/// <summary>For offers with several things in them.</summary>
public sealed class ConfirmShopPurchaseWithMultipleRewardsPopup : AConfirmPurchasePopup
{
    private TextLabel _title = null!, _note = null!;
    private RewardGrid _rewards = null!;
    private Action? _onInfoTapped;

    /// <param name="note">What the pictures can't tell.</param>
    public void Show(string titleLocaTerm, List<PossibleReward> rewards, ProductCost cost, bool isOnlineOnly, Action onConfirmTapped, Action? onInfoTapped, Action<Localize>? note = null)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.Store, "[ConfirmShopPurchaseWithMultipleRewardsPopup] Showing for {0} for {1} {2}", titleLocaTerm, cost.amount, cost.resourceType);
        _onInfoTapped = onInfoTapped;
        ReturnAllTrackedInstancesToPool();
        _title.Say(titleLocaTerm);
        _rewards.Show([.. rewards.Sum()]);
        _note.SceneObject.SetActive(note != null);
        if (note != null) _note.Say(note);
        Open(cost, onConfirmTapped, isOnlineOnly: isOnlineOnly);
    }

    public void HandleOnInfoTapped()
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.Store, "[ConfirmShopPurchaseWithMultipleRewardsPopup] Info tapped");
        _onInfoTapped?.Invoke();
    }

    protected override void ReturnAllTrackedInstancesToPool()
    {
        _rewards.Hide();
        base.ReturnAllTrackedInstancesToPool();
    }

    protected override void BuildContent()
    {
        _title = AddTitle();
        _rewards = RewardGrid.Create(Body, this);
        _note = Text("", "body.center", Body);
        At(Act("", "button.icon", Body, HandleOnInfoTapped, "info"), Align.UpperLeft, 24, -24, 88, 88).NameAtRest(KalnLocalization.Loot.DropTablePopup.DroptableRewardPopup_TrackLabel_DropChances);
    }
}
