/*
 * Turns an offer as the server sends it into an OfferProduct that the shop can ask about its
 * state, price and rewards. GetOfferProduct joins the offer's own fields with those of its product
 * configuration and uses GetUnitMapping for the nested list, while GetTimeSlot makes a slot from
 * two times in milliseconds. The class holds no state.
 */
using KalnCore;

namespace KalnMeta;

public static class ProductConfigParser
{
    public static OfferProduct GetOfferProduct(OfferProductDto offerProductDto, LiveEventId liveEventId, TimeSlot? activeSlot)
    {
        DynamicProductConfigDto? config = offerProductDto.productConfig;
        // Without a configuration the offer has no cost and cannot be paid with an ad, so
        // IsForMoneyOnly is true for it. A missing purchasesLeft becomes 0, which GetPurchaseState
        // reports as IsOutOfStock between the offer's start and its end.
        return new()
        {
            liveEventId = liveEventId,
            activeTimeSlot = activeSlot,
            offerProductId = offerProductDto.id,
            offerConfigId = offerProductDto.productId,
            visualId = offerProductDto.visualId,
            showDuringRunningSession = offerProductDto.showDuringRunningSession,
            interstitialInterval = offerProductDto.interstitialInterval,
            displayLocation = offerProductDto.displayLocation,
            purchasesLeft = offerProductDto.purchasesLeft ?? 0,
            unlockedAt = offerProductDto.unlockedAt.ToDateTimeUtcFromUnixMs(),
            lastShownAt = offerProductDto.lastShownAt.ToDateTimeUtcFromUnixMs(),
            startsOn = offerProductDto.startsOn.ToDateTimeUtcFromUnixMs(),

            rewards = config?.rewards,
            conditions = config?.conditions,
            duration = config?.duration,
            payWithAd = config?.payWithAd ?? false,
            onlyUnlockWhenSeen = config?.onlyUnlockWhenSeen ?? false,
            productVisualId = config?.visualId,
            cost = config?.cost is { } cost ? new() { resourceType = cost.resourceType, amount = cost.amount } : null,
            productId = config?.productId is { } productId ? new(productId) : null,
            realMoneyProductConfigId = config?.realMoneyProductId is { } configId ? new(configId) : null,
            realMoneyProductId = config?.originalPriceVendralId,
            unitRMPMapping = GetUnitMapping(config?.unitRMPMapping),
        };
    }

    /// <summary>
    /// A missing list becomes an empty one, since GetUnitIdsInMapping goes through it without a
    /// null check.
    /// </summary>
    public static List<UnitRealMoneyProduct> GetUnitMapping(List<UnitRealMoneyProductDto>? unitRMPMappingDto) => unitRMPMappingDto?.ConvertAll(
        product => new UnitRealMoneyProduct { unitIds = product.unitIds, realMoneyProductId = product.realMoneyProductId, percent_off = product.percent_off }) ?? [];

    /// <param name="start">The start in milliseconds since 1970, like the end.</param>
    public static TimeSlot GetTimeSlot(long? start, long? end) => new(start.ToDateTimeUtcFromUnixMs(), end.ToDateTimeUtcFromUnixMs());
}
