/*
 * Sells refills of stamina at a price that depends on how many were bought today. The number of
 * spent tokens is the index of the current tier, so spending a token is what moves the shop on to
 * the next product. A purchase checks the limit, goes through the product progression, and only
 * after a reward came back reports the tier and spends the token.
 */
namespace KalnMeta;

/// <summary>The refills are products of the shop, one for each purchase of a day.</summary>
public sealed class StaminaShopProgression : IStaminaShopProgression
{
    private readonly IStaminaShopProgressionData _staminaShopProgressionData;
    private readonly StaminaShopTokenProgression _staminaShopTokenProgression;
    private readonly IProductProgression _productProgression;
    private readonly IGameEventService _gameEventService;
    private StaminaShopTiersDto _configDto = null!;
    private GlobalValuesDTO _globalValues = null!;

    public StaminaShopProgression(
        IStaminaShopProgressionData staminaShopProgressionData, IUserProgressionSave userProgressionSave, IProductProgression productProgression,
        IGameEventService gameEventService, StaminaShopTiersDto? configDto, GlobalValuesDTO globalValues)
    {
        (_staminaShopProgressionData, _productProgression, _gameEventService) = (staminaShopProgressionData, productProgression, gameEventService);
        // Works on the same token data from which the index is computed, and has to exist before
        // UpdateConfig passes the configuration on to it.
        _staminaShopTokenProgression = new(staminaShopProgressionData.GetStaminaShopTokenProgressionData(), userProgressionSave, configDto);
        UpdateConfig(configDto, globalValues);
    }

    public void UpdateConfig(StaminaShopTiersDto? configDto, GlobalValuesDTO globalValues)
    {
        (_configDto, _globalValues) = (configDto ?? [], globalValues);
        _staminaShopTokenProgression.UpdateConfig(configDto);
    }

    private int CurrentIndex
    {
        get
        {
            // This call fills up the tokens after midnight.
            _staminaShopTokenProgression.GetCurrentAmount();
            // With a maximum of 6 and 4 tokens left the index is 2. Without the call above,
            // yesterday's amount would still count.
            return _staminaShopProgressionData.GetCurrentIndex();
        }
    }
    private int MaxIndex => _staminaShopProgressionData.GetMaxConfiguredIndex();

    /// <summary>
    /// With 6 refills MaxIndex is 5; after the last sale the index is 6 and this becomes false.
    /// </summary>
    public bool CanPurchaseCurrentProduct() => CurrentIndex <= MaxIndex;
    public bool CanPurchaseCurrentProductWithAds() => CurrentIndex < MaxIndex - _globalValues.maxAdViewsPerStaminaInterval;
    public int GetRemainingRefills() => _staminaShopTokenProgression.GetCurrentAmount();
    public int GetMaxRefills() => _staminaShopTokenProgression.GetMaxAmount();
    public TimeSpan GetTimeTilReset() => _staminaShopTokenProgression.TimeUntilNextReset();

    /// <summary>
    /// The check for an empty list also keeps Math.Min from giving the index -1.
    /// </summary>
    public RegularShopProduct? GetCurrentProduct() =>
        _configDto.Count > 0 ? _productProgression.GetRegularShopProduct(_configDto[Math.Min(CurrentIndex, _configDto.Count - 1)]) : null;

    public bool CanAffordCurrentProduct(out ResourceType? costResourceType)
    {
        costResourceType = null;
        if (GetCurrentProduct() is not { } product) return false;
        // The resource is set before the check, so the caller learns it even if the player cannot
        // pay.
        costResourceType = _productProgression.GetProductPurchaseCost(product.productId);
        return _productProgression.CanPurchaseProduct(product.productId);
    }

    public void PurchaseCurrentProduct(TrackPurchaseLocationConcern concern, bool isAdRefresh, Action<Reward?>? onFinish)
    {
        concern.UpdateData(_productProgression);
        if (!(isAdRefresh ? CanPurchaseCurrentProductWithAds() : CanPurchaseCurrentProduct()) || GetCurrentProduct()?.productId is not { } productId)
        {
            // A refused purchase still calls onFinish, so the caller is not left waiting.
            onFinish?.Invoke(null);
            return;
        }
        _productProgression.PurchaseProduct(productId, concern, result =>
        {
            // Only an offline result with at least one reward counts as a success, and just the
            // first reward is passed on.
            Reward? reward = (result as OfflinePurchaseResult)?.Rewards?.FirstOrDefault();
            if (reward != null)
            {
                // Has to come before the token is spent, as that raises CurrentIndex: the third
                // refill is reported as 2, but would be 3 afterwards.
                _gameEventService.PurchaseStaminaTier(CurrentIndex, productId, isAdRefresh);
                _staminaShopTokenProgression.SpendDefaultAmount();
            }
            onFinish?.Invoke(reward);
        }, skipServerCall: true, ignoresCost: isAdRefresh);
    }
}
