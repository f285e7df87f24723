using KalnCore;

namespace KalnMeta;

/// <summary>A product that the shop shows. Two products are only equal if they are the same object; a changed hash code tells that the view must be updated.</summary>
public abstract class ShopProduct
{
    public string? icon;
    public ProductIconType iconType;
    public string? localizationKey;
    public string? decorationTextKey;

    /// <returns>Empty for a product without an id.</returns>
    public abstract string TryGetProductId();
    public virtual LiveEventId? TryGetLiveEventId() => null;

    /// <summary>The reward of a product that has only one.</summary>
    public virtual Reward? TryGetReward() => null;

    /// <summary>The possible rewards of a product whose rewards are drawn when it is bought.</summary>
    public virtual List<PossibleReward>? TryGetPossibleRewards(IProductProgression productProgression, ILootProgression lootProgression) => null;
    public virtual PurchasableState GetPurchaseState(DateTime serverNow) => PurchasableState.IsPurchasable;

    /// <summary>Whether neither resources nor videos can pay for the product.</summary>
    public virtual bool IsForMoneyOnly() => false;

    /// <summary>Whether the game offers a way to pay for the product, even if the player has too little.</summary>
    public virtual bool CanBePaid(IAdsProgression ads) => !IsForMoneyOnly();
}

public class ProductCost
{
    public ResourceType resourceType;
    public int amount;

    public override string ToString() => $"{amount} {resourceType}";
}

/// <summary>A product for money that sells certain heroes.</summary>
public class UnitRealMoneyProduct
{
    public List<string>? unitIds;
    public string? realMoneyProductId;
    public string? percent_off;
}

/// <summary>A product as the store describes it.</summary>
public class RealMoneyProduct
{
    /// <summary>The price as a text, in the player's currency.</summary>
    public string? displayPrice;
}

public class RealMoneyShopProduct : ShopProduct
{
    public string? displayPrice;
    public RealMoneyProduct? realMoneyProduct;
    public RealMoneyProductConfigId realMoneyProductConfigId;
    public Reward? reward;
    public bool doubleValue;

    public override string TryGetProductId() => realMoneyProductConfigId.GetStringValue() ?? "";
    public override Reward? TryGetReward() => reward;
    public override bool IsForMoneyOnly() => true;
}

/// <summary>A product that is paid with a resource.</summary>
public abstract class IngameCurrencyShopProduct : ShopProduct
{
    public ResourceType costType;
    public long costAmount;

    public ProductCost ToProductCost() => new() { resourceType = costType, amount = (int)costAmount };
}

public class RegularShopProduct : IngameCurrencyShopProduct
{
    public QuillmarkProductId productId;
    public Reward? reward;

    public override string TryGetProductId() => productId.GetStringValue() ?? "";
    public override Reward? TryGetReward() => reward;
    public override int GetHashCode() => productId.GetHashCode();
    public override string ToString() => $"{{[RegularShopProduct] productId: {productId}, reward: {reward} for {costAmount} {costType}}}";
}

/// <summary>A chest, whose content is drawn when it is opened.</summary>
public class ChestShopProduct : IngameCurrencyShopProduct
{
    public QuillmarkProductId productId;

    public override string TryGetProductId() => productId.GetStringValue() ?? "";
    public override List<PossibleReward>? TryGetPossibleRewards(IProductProgression productProgression, ILootProgression lootProgression) =>
        productProgression.GetChestIdForProduct(productId) is { } chestId ? productProgression.GetPossibleChestRewards(chestId) : null;
    public override int GetHashCode() => productId.GetHashCode();
    public override string ToString() => $"{{[ChestShopProduct] productId: {productId} for {costAmount} {costType}}}";
}

/// <summary>A product of a merchant, whose stock changes.</summary>
public class MerchantShopProduct : IngameCurrencyShopProduct
{
    public MerchantProductId productId;
    public string? merchantId;
    public Reward? reward;
    public ChestId? chestId;
    public int purchasesLeft = 1;
    public int maxPurchases = 1;

    public bool IsSold => purchasesLeft < 1;

    public override string TryGetProductId() => productId.GetStringValue() ?? "";
    public override Reward? TryGetReward() => reward;
    public override List<PossibleReward>? TryGetPossibleRewards(IProductProgression productProgression, ILootProgression lootProgression) =>
        chestId is { } chest && !string.IsNullOrEmpty(chest.GetStringValue()) ? productProgression.GetPossibleChestRewards(chest) : null;
    public override PurchasableState GetPurchaseState(DateTime serverNow) => IsSold ? PurchasableState.IsOutOfStock : PurchasableState.IsPurchasable;
    public override int GetHashCode() => productId.GetHashCode();
    public override string ToString() =>
        $"{{[MerchantShopProduct] productId: {productId}, reward: {reward}, purchasesLeft: {purchasesLeft}, maxPurchases: {maxPurchases}, IsSold: {IsSold} for {costAmount} {costType}}}";
}

/// <summary>Keeps the place of a merchant's product that has not been loaded yet.</summary>
public class EmptyShopProduct : ShopProduct
{
    public override string TryGetProductId() => "";
}
