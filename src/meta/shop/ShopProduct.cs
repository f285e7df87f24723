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
