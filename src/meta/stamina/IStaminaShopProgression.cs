namespace KalnMeta;

/// <summary>Sells refills of stamina. Each refill of a day has its own price, and some can be paid by watching a video.</summary>
public interface IStaminaShopProgression
{
    /// <summary>Whether there is a refill left today.</summary>
    bool CanPurchaseCurrentProduct();
    bool CanPurchaseCurrentProductWithAds();

    /// <param name="costResourceType">The resource to pay with; null for a free product, or if there is none.</param>
    bool CanAffordCurrentProduct(out ResourceType? costResourceType);

    /// <summary>Returns the next refill, or the last one if all are sold.</summary>
    RegularShopProduct? GetCurrentProduct();

    /// <param name="isAdRefresh">Whether the refill was paid by watching a video.</param>
    /// <param name="onFinish">Called with the reward, or with null after a failure.</param>
    void PurchaseCurrentProduct(TrackPurchaseLocationConcern concern, bool isAdRefresh, Action<Reward?>? onFinish);
    int GetRemainingRefills();
    int GetMaxRefills();
    TimeSpan GetTimeTilReset();
}
