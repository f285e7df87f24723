/*
 * Draws the shop tile of a single product with its picture, amount, price, stock and state. Build
 * creates the parts once, and Show fills them for a product and keeps the tap callback; without a
 * real product the tile gets a waiting look instead. Whatever depends on purchases is in
 * ShowState, which runs at the end of Show and again from UpdateShopProduct. A tile can be used
 * for several products in turn, so each step has to overwrite or hide what an earlier product
 * left. The extensions at the end choose a product's picture and find the hero in a reward.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The tile of a product that is not an offer. The user of the tile decides what a tap does.</summary>
public sealed class ShopProductWidget : PoolableWidget
{
    public const float Width = 328, Height = 330;
    /// <summary>
    /// The tops are distances from the upper edge, so they are used with a minus sign. SecondLine
    /// is the room that a title of two lines takes from the picture.
    /// </summary>
    private const float PictureSize = 172, FaceSize = 150, PictureTop = 54, KindTop = 44, WishLeft = 42, SecondLine = 26, SoldAlpha = 0.45f;

    /// <summary>
    /// Null while the tile is waiting, so a tap then does nothing.
    /// </summary>
    private Action<ShopProductWidget>? _onTap;
    private Image _ground = null!, _light = null!, _picture = null!, _kind = null!, _sign = null!;
    private TextLabel _title = null!, _amount = null!, _stock = null!, _price = null!, _free = null!, _sold = null!, _ribbonText = null!;
    private SceneObject _cost = null!, _dot = null!, _ribbon = null!, _done = null!, _waiting = null!;
    private Button _buy = null!;
    private CanvasGroup _goods = null!;
    private ImprovementWidget _improvement = null!;

    /// <summary>The product; null while the merchant's products are being loaded.</summary>
    public ShopProduct? CurrentProduct { get; private set; }

    public void Show(ShopProduct? shopProduct, Action<ShopProductWidget>? onTap)
    {
        if (shopProduct is null or EmptyShopProduct)
        {
            ShowAsLoading();
            return;
        }
        (CurrentProduct, _onTap) = (shopProduct, onTap);
        // Only the waiting sign is removed here. The other changes of ShowAsLoading are undone by
        // ShowPicture and ShowState.
        _waiting.SetActive(false);
        var reward = shopProduct.TryGetReward();
        // Names that contain an alliance are long and need two lines.
        var isLong = reward != null && (reward.IsAbilityToken() || reward.IsHeroAscensionOrb());
        ShowTitle(shopProduct, reward, isLong);
        ShowPicture(shopProduct.Look(Player), isLong ? SecondLine : 0);
        // Without a key the label keeps its old text, which isn't seen because ShowState hides the
        // ribbon.
        if (shopProduct.decorationTextKey is { } ribbon) _ribbonText.Say(ribbon);
        ShowState(shopProduct);
    }

    /// <summary>Updates the tile after a purchase, as fewer products are left.</summary>
    public void UpdateShopProduct(ShopProduct? shopProduct)
    {
        // ShowState reads a sold flag and a stock only from merchant products, so other tiles have
        // nothing to update. Title and picture are not drawn again.
        if (shopProduct is MerchantShopProduct) ShowState(shopProduct);
    }

    public void ShowAsLoading()
    {
        (CurrentProduct, _onTap) = (null, null);
        _waiting.SetActive(true);
        // ShowState hides the title of a sold product, so a reused tile has to bring it back for
        // the waiting text.
        _title.SceneObject.SetActive(true);
        _title.Say(KalnLocalization.Ui.ShopProductWidget_PleaseWait);
        // The pictures are hidden by a clear colour, which ShowPicture later replaces. The alpha
        // goes back to 1 because the title lies inside _goods and would stay faint after a sold
        // product.
        _amount.Text = _stock.Text = "";
        (_picture.Color, _light.Color, _goods.Alpha, _improvement.OnUpdateGreenDot) = (Color.Clear, Color.Clear, 1, null);
        _improvement.Hide();
        foreach (var part in (ReadOnlySpan<SceneObject>)[_kind.SceneObject, _buy.SceneObject, _dot, _ribbon, _done, _sold.SceneObject]) part.SetActive(false);
        _ground.Style("line.off");
    }

    /// <summary>
    /// Taps on the tile and on its buy button both come here. The breadcrumb is written first, so
    /// taps on sold products are logged although they do nothing else.
    /// </summary>
    public void HandleOnTap()
    {
        KalnViewLogger.AddBreadcrumb(KalnCore.LogTopic.Store, "[ShopProductWidget] Handling tap on {0}", CurrentProduct);
        if (CurrentProduct is not MerchantShopProduct { IsSold: true }) _onTap?.Invoke(this);
    }

    /// <summary>The place from which the bought product flies.</summary>
    public Transform GetRewardAnimationAnchor() => _picture.Transform;

    protected override void Build()
    {
        _ground = Shape.New<Image>("Ground", "line", this).Stretch();
        _light = Light("rare/45", this, Align.UpperCenter, 0, 20, 320, 280);
        // What lies in this group fades together when the product is sold. The sold text, the tick
        // and the buy button are children of the tile itself and keep their full strength.
        _goods = Shape.New<RectTransform>("Goods", "", this).Stretch().SceneObject.Add<CanvasGroup>();
        _picture = Picture(null, _goods, Align.UpperCenter, 0, -PictureTop, PictureSize, PictureSize);
        _kind = Picture(null, _goods, Align.UpperCenter, 70, -KindTop, 72, 72);
        _title = Text("", "body", _goods, Align.UpperLeft, 18, -12, 230, 40);
        (_title.MinSize, _title.MaxSize, _title.Wrap) = (13, 30, true);
        _amount = Text("", "number", _goods, Align.UpperRight, -16, -12, 120, 42, Align.MiddleRight).In("gold");
        _stock = Text("", "caption", _goods, Align.UpperRight, -18, -196, 292, 34, Align.MiddleRight).Rim();

        _buy = At(Act(KalnLocalization.Ui.ShopProductWidget_FreeCost, "button", this, HandleOnTap), Align.LowerCenter, 0, 14, 292, 84);
        (_buy.SceneObject.Name, _buy.Get<HorizontalLayout>()!.ExpandWidth) = ("Buy", false);
        // Taken before the price label is added to the button, so that index 0 can't mean the
        // price. ShowState shows either this label or the row with the price.
        _free = _buy.GetInChildren<TextLabel>(inactive: true)[0];
        var cost = Row(_buy, 8, "pill.low");
        (cost.Padding, _cost) = (new(12, 16, 4, 4), cost.SceneObject);
        (_sign, _price) = (Sign("coin", "gold", cost, 40), Text("", "number", cost));

        _sold = Text("UI/ShopProductWidget_Sold", "heading.center", this, Align.LowerCenter, 0, 24, 292, 60, Align.MiddleCenter).In("muted");
        _improvement = At(ImprovementWidget.SetUp(_goods, null, showNumber: false).AsWish(), Align.UpperLeft, WishLeft, -PictureTop, 48, 48);
        _done = Tick(this, Align.UpperCenter, 0, -100, 80).SceneObject;
        // The ribbon stands below the name and the amount, and above the price.
        var ribbon = Ribbon("", "green", this, Align.UpperCenter, 0, -172, 220, 58);
        (_ribbon, _ribbonText) = (ribbon.SceneObject, ribbon.GetInChildren<TextLabel>(inactive: true)[0]);
        _dot = Dot(this, "1").SceneObject;
        _waiting = Sign("again", "muted+30", this, Align.MiddleCenter, 0, 0, 72).SceneObject;
        _waiting.Add<Turning>();
        this.Tap(HandleOnTap).TellAtRest(TellGoods);
    }

    /// <summary>
    /// A fixed reward shows its own tooltip. For drawn rewards the names are listed once each, so
    /// titles A, A and B give "A · B". A waiting tile has no product and shows nothing.
    /// </summary>
    private void TellGoods()
    {
        if (TooltipManager is not { } tooltips || Player is not { } player || CurrentProduct is not { } product) return;
        if (product.TryGetReward() is { } reward) RewardWidget.ShowTooltip(SceneObject, reward, LootSource.Chest, null, tooltips, player);
        else if (product.TryGetPossibleRewards(player.productsProgression, player.LootProgression) is { Count: > 0 } possible)
        {
            // OfType drops entries without a reward, which have no title to ask for.
            var names = possible.Select(it => it.Reward).OfType<Reward>().Select(it => RewardKinds.Of(it).Title(it, player).Text).Distinct();
            tooltips.ShowTitleDescription(SceneObject, ArrowPosition.Down, (title, text) =>
            {
                title.Show(product.localizationKey ?? "");
                text.Show("UI/ShopProductWidget_Contents", ("REWARDS", string.Join(" · ", names)));
            });
        }
    }

    private void ShowTitle(ShopProduct product, Reward? reward, bool isLong)
    {
        // A name from the configuration wins over the title of the reward.
        if (!string.IsNullOrEmpty(product.localizationKey)) _title.Say(product.localizationKey);
        else if (reward != null) RewardKinds.Of(reward).Title(reward, Player).On(_title);
        var isMany = reward != null && reward.Amount != 1;
        // An amount of 1 isn't written. The text has to be set before the title's width is
        // computed, because that width depends on its measured size.
        _amount.Text = isMany ? $"×{Numbers.Write(reward!.Amount)}" : "";
        // A free product has a dot in the corner, so that the amount moves aside.
        var corner = product is IngameCurrencyShopProduct { costAmount: 0 } ? 42 : 16;
        _amount.RectTransform.AnchoredPosition = new(-corner, -12);
        // The title gets what the amount leaves free. With a corner of 16 and an amount 60 wide it
        // is 308 - 16 - 80 = 212; for a free product with an amount of 1 it is 308 - 42 = 266.
        _title.RectTransform.SizeDelta = new(308 - corner - (isMany ? _amount.PreferredSize.X + 20 : 0), isLong ? 60 : 40);
    }

    /// <param name="lower">The height by which the picture is made smaller, to leave room above it.</param>
    private void ShowPicture(RewardLook look, float lower)
    {
        // The picture shrinks by as much as it moves down. With a lower of 26, a size of 172
        // becomes 146 and the top goes from 54 to 80, so their sum stays 226.
        _picture.RectTransform.SizeDelta = new((look.IsFace ? FaceSize : PictureSize) - lower);
        (_picture.RectTransform.AnchoredPosition, _kind.RectTransform.AnchoredPosition) = (new(0, -PictureTop - lower), new(70, -KindTop - lower));
        _improvement.RectTransform.AnchoredPosition = new(WishLeft, -PictureTop - lower);
        (_picture.Sprite, _picture.Color) = (look.Picture, look.Color ?? Color.White);
        // The rarity's name in lower case is the name of the colour, as in "legendary/45". A look
        // without a rarity is lit as common.
        _light.Color = Theme.Color($"{look.Rarity ?? Rarity.Common}".ToLowerInvariant() + "/45");
        _kind.Sprite = look.SignPicture;
        _kind.SceneObject.SetActive(_kind.Sprite != null);
    }

    private void ShowState(ShopProduct product)
    {
        var offered = product as MerchantShopProduct;
        var (isSold, cost) = (offered?.IsSold == true, product as IngameCurrencyShopProduct);
        // A sold product never counts as free, and neither does one without a price in game
        // currency, since null isn't equal to 0.
        var isFree = !isSold && cost?.costAmount == 0;
        // This is the button of the tile itself, not _buy, which is hidden below for a sold
        // product.
        Get<Button>()!.Interactable = !isSold;
        _ground.Style(isFree ? "line.gold" : isSold ? "line.off" : "line");
        _goods.Alpha = isSold ? SoldAlpha : 1;
        _title.SceneObject.SetActive(!isSold);
        _amount.SceneObject.SetActive(!isSold);
        // A sold product, or one with an icon of its own, gets no improvement sign. The function
        // is replaced before UpdateState, so the state is worked out for this product and not for
        // the last one.
        _improvement.OnUpdateGreenDot = isSold || !string.IsNullOrEmpty(product.icon) ? null : RewardWidget.GetImprovement(product.TryGetReward(), isWon: false, allowRed: true, Player);
        _improvement.Hide();
        _improvement.UpdateState();
        _light.SceneObject.SetActive(!isSold);
        _sold.SceneObject.SetActive(isSold);
        // The cost is tested directly because isFree is already false for a sold product. A free
        // product that has been taken therefore promises another one tomorrow.
        _sold.Say(cost?.costAmount == 0 ? "UI/ShopProductWidget_Tomorrow" : "UI/ShopProductWidget_Sold");
        _done.SetActive(isSold);
        _ribbon.SetActive(!isSold && product.decorationTextKey != null);
        _dot.SetActive(isFree);
        _buy.SceneObject.SetActive(!isSold && cost != null);
        _buy.Style(isFree ? "button.green" : "button").Breathe(isFree ? 0.03f : 0);
        _free.SceneObject.SetActive(isFree);
        _cost.SetActive(!isFree);
        // The stock is of interest only if more than one can be bought: 2 left of 3 is shown, 1 of
        // 1 is not. Otherwise the text is emptied, as a reused tile may still have one.
        if (offered is { purchasesLeft: > 0, maxPurchases: > 1 }) _stock.Say(KalnLocalization.Ui.ShopProductWidget_StockText, offered.purchasesLeft, offered.maxPurchases);
        else _stock.Say("");
        // Without a cost the buy button is hidden, so its old sign and price can stay.
        if (cost == null) return;
        (_sign.Sprite, _sign.Color) = RewardWidget.SignOf(cost.costType);
        // The price shown and the check below use the same conversion to int, so the colour fits
        // the number that the player reads.
        _price.Text = Numbers.Write((int)cost.costAmount);
        // A price that the player can't pay is red.
        _price.Color = Theme.Color(Player.resourceProgression.HasResourceAmount(cost.costType, (int)cost.costAmount) ? "white" : "enemy+35");
    }
}

/// <summary>
/// Look lets a known icon replace only the picture and keeps the rarity and sign of the reward's
/// look. An unknown icon is logged and the reward's look is used unchanged. HeroOf accepts heroes
/// and their shards, whose Id is the hero.
/// </summary>
internal static class ShopProductExtensions
{
    /// <summary>The look of a product: the picture from the configuration, or else that of its reward.</summary>
    public static RewardLook Look(this ShopProduct product, UserProgression? player)
    {
        // For a chest the icon gives only the colour, and the reward isn't looked at.
        if (product.iconType == ProductIconType.chestSprite) return new(ThingArt.Get("chest", ChestLook.ColorOf(product.icon)), Rarity.Legendary);
        var reward = product.TryGetReward();
        var look = reward == null ? default : RewardKinds.Of(reward).Look(reward, player);
        if (string.IsNullOrEmpty(product.icon)) return look;
        if (ThingArt.Names.Contains(product.icon)) return look with { Picture = ThingArt.Get(product.icon, $"{look.Rarity ?? Rarity.Legendary}".ToLowerInvariant()) };
        ComposerLog.Warning($"The Id product visual id: \"{product.icon}\" doesn't exist.");
        return look;
    }

    /// <summary>The hero that the reward unlocks or improves; null for none.</summary>
    public static string? HeroOf(this Reward? reward) =>
        reward?.Type == RewardType.Hero || reward?.ResourceCategory == ResourceCategory.Shards ? reward.Id : null;
}
