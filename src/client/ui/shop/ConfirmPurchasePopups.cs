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

/// <summary>Base class for popups that ask for confirmation before a purchase. They close before anything is paid, and several taps on the button count once.</summary>
public abstract class AConfirmPurchasePopup : PanelPopup
{
    /// <summary>The button with the price. It is grey when the player can't pay, and a tap then tells what is missing.</summary>
    private CostButton TextAndImageBuyButton { get; set; } = null!;
    private TextLabel TextOnlyButton => TextAndImageBuyButton.Words;
    private OnlineOfflineButton _online = null!;
    private Action? _onConfirm;

    /// <summary>Why the player can't buy the product now; null when it can be bought. The popup stays open after a tap then.</summary>
    private string? _refusal;

    /// <param name="isOnlineOnly">Whether the purchase needs a connection. Without one a tap only tells so.</param>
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

    /// <summary>After closing the popup, a tap must not buy anything.</summary>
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

/// <summary>Base class for popups that show a single large reward and what it is good for.</summary>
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

    /// <param name="below">The text below the title.</param>
    /// <param name="picture">The picture from the place where the reward is sold; null for that of the reward.</param>
    private protected void ShowReward(Reward reward, string? title, Words below, Words description, string heroesTitle, List<IUnitModel> eligibleUnits, Sprite? picture = null)
    {
        ReturnAllTrackedInstancesToPool();
        var player = Menus.Player;
        if (!string.IsNullOrEmpty(title)) _title.Say(title);
        else RewardKinds.Of(reward).Title(reward, player).On(_title);
        var tile = _reward.Add();
        // The heroes that need the reward are listed below with their own dots.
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
        // Heroes that are waiting for this upgrade have a dot.
        var upgrade = reward.Type == RewardType.Upgrade ? reward.Id : null;
        // The last place shows the number of the other heroes.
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
        // The owned amount is left out for gold and similar resources, which have a counter on all pages, and for shards, whose description contains it.
        _owned.SceneObject.SetActive(
            owned != null && (cap != null || reward.Type is RewardType.Upgrade or RewardType.XpBook || reward.IsAbilityToken() || reward.IsHeroAscensionOrb() || reward.IsMachinesOfWarToken()));
        if (owned == null) return;
        // Tells that only a part of the amount fits below the player's limit, although all of it is paid.
        if (cap is { } limit && limit - owned.Value is > 0 and var room && room < reward.Amount)
            _owned.Say("UI/ConfirmPurchasePopup_OnlySomeFit", ("OWNED_AMOUNT", owned.Value), ("MAX_AMOUNT", limit), ("AMOUNT", room));
        else if (cap is { } most) _owned.Say(KalnLocalization.Ui.ConfirmPurchasePopup_YouOwnAmount_MachinesOfWarAmmo, owned.Value, most);
        else _owned.Say(KalnLocalization.Ui.ConfirmPurchasePopup_YouOwnAmount, owned.Value);
        _owned.In(owned + reward.Amount > cap ? "enemy+30" : "muted+30");
    }
}

/// <summary>The popup for resources, books, energy and profile pictures.</summary>
public sealed class ConfirmShopPurchaseWithTextPopup : AConfirmRewardPopup
{
    private Button _chances = null!;
    private Action? _onChancesTapped;

    public void Show(Reward reward, IngameCurrencyShopProduct product, Action onConfirmCallback) => Show(
        reward, product.ToProductCost(), onConfirmCallback, product.localizationKey, picture: string.IsNullOrEmpty(product.icon) ? null : product.Look(Menus.Player).Picture);

    /// <param name="productTerm">The term for the product's name in the shop. It replaces the usual text for gold, books, energy and pictures.</param>
    /// <param name="onChancesTapped">Shows the chances, for products that are drawn by chance; null for others.</param>
    /// <param name="picture">The picture from the shop, such as a larger heap of coins; null for the usual one.</param>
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

/// <summary>The popup for items and upgrades. It shows which statistics they raise, and the heroes that can use them.</summary>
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

/// <summary>The popup for a chest, with its possible contents.</summary>
public sealed class ConfirmShopChestPurchasePopup : AConfirmPurchasePopup
{
    private ChestContentWidget _content = null!;
    private Action? _onInfoTapped;

    /// <param name="visualChestTier">The tier of the chest, counted from 0.</param>
    /// <param name="isOnlineOnly">Whether only the server can open the chest.</param>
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

/// <summary>The popup for an offer with several rewards.</summary>
public sealed class ConfirmShopPurchaseWithMultipleRewardsPopup : AConfirmPurchasePopup
{
    private TextLabel _title = null!, _note = null!;
    private RewardGrid _rewards = null!;
    private Action? _onInfoTapped;

    /// <param name="note">A text for what the pictures don't show; null for none.</param>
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
