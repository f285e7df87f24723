using KalnCore;

namespace KalnMeta;

/// <summary>Something on a shelf of the shop. Two products are the same only as objects.</summary>
public abstract class ShopProduct
{
    public string? icon;
    public ProductIconType iconType;
    public string? localizationKey;
    public string? decorationTextKey;
}

public class ProductCost
{
    public ResourceType resourceType;
    public int amount;
}

/// <summary>A product that is sold for money, for certain heroes.</summary>
public class UnitRealMoneyProduct
{
    public List<string>? unitIds;
    public string? realMoneyProductId;
    public string? percent_off;
}

/// <summary>A product for resources.</summary>
public abstract class IngameCurrencyShopProduct : ShopProduct
{
    public ResourceType costType;
    public long costAmount;
}

public class RegularShopProduct : IngameCurrencyShopProduct
{
    public QuillmarkProductId productId;
    public Reward? reward;
}

public class ChestShopProduct : IngameCurrencyShopProduct
{
    public QuillmarkProductId productId;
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
}

/// <summary>Keeps the place of a product that a merchant has not told yet.</summary>
public class EmptyShopProduct : ShopProduct;
