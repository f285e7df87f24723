namespace KalnMeta;

/// <summary>Refills of stamina. Each one of a day has its own price, some may be paid by watching a video.</summary>
public interface IStaminaShopProgression
{
    /// <summary>There is a refill left today.</summary>
    bool CanPurchaseCurrentProduct();
    bool CanPurchaseCurrentProductWithAds();

    /// <param name="costResourceType">What the product is paid with; none for a free one, or without a product.</param>
    bool CanAffordCurrentProduct(out ResourceType? costResourceType);

    /// <summary>The next one, or the last when all are sold.</summary>
    RegularShopProduct? GetCurrentProduct();

    /// <param name="isAdRefresh">It was paid by watching a video.</param>
    /// <param name="onFinish">Gets what was bought, or nothing.</param>
    void PurchaseCurrentProduct(TrackPurchaseLocationConcern concern, bool isAdRefresh, Action<Reward?>? onFinish);
    int GetRemainingRefills();
    int GetMaxRefills();
    TimeSpan GetTimeTilReset();
}
