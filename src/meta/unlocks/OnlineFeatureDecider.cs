using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Reads from the configuration which decisions are left to the server. Before <see cref="Init"/>, or without that part of the configuration, there are none.</summary>
public sealed class OnlineFeatureDecider(OnlineFeaturesDto? config, LootConfigDto lootConfigDto) : IOnlineFeatureDecider
{
    private OnlineFeaturesDto? _config = config;
    private LootConfigDto _lootConfigDto = lootConfigDto;
    private ICampaignProgression? _mainCampaignProgression;
    private IProductProgression? _productProgression;
    private ILootProgression? _lootProgression;

    public void Init(ICampaignProgression mainCampaignProgression, IProductProgression productProgression, ILootProgression lootProgression) =>
        (_mainCampaignProgression, _productProgression, _lootProgression) = (mainCampaignProgression, productProgression, lootProgression);

    public void UpdateConfig(OnlineFeaturesDto? config, LootConfigDto lootConfigDto) => (_config, _lootConfigDto) = (config, lootConfigDto);

    public bool IsLoadBattleCallOnlineOnly(GameMode gameMode) => IsConditionCurrentlyOnlineOnly(_config?.battleStart?.GetValueOrDefault(gameMode));
    public bool IsSummoningPortalOnlineOnly() => IsFeatureOnlineOnly(OnlineFeature.SummoningPortal);
    public bool IsProductOnlineOnly(QuillmarkProductId productId) => _productProgression?.GetChestIdForProduct(productId) is { } chestId && IsChestOnlineOnly(chestId);

    // The chest is only examined if there are such features.
    public bool IsChestOnlineOnly(ChestId chestId) =>
        _config?.features is { Count: > 0 } && _productProgression?.GetChestOnlineFeatureType(chestId) is { } feature && IsFeatureOnlineOnly(feature);

    /// <summary>Whether the reward can only be claimed with a connection. Rewards without a draw can always be claimed.</summary>
    public bool IsTieredProgressRewardClaimingOnlineOnly(PossibleRewardStringOrChestId reward)
    {
        if (!IsFeatureOnlineOnly(OnlineFeature.TieredProgressReward)) return false;
        if (reward.IsChestId(_lootConfigDto)) return true;
        return reward.GetStringValue() is { Length: > 0 } name && _lootProgression!.IsDropTable(_lootProgression.GetDropTableInfo(name).RewardId);
    }

    private bool IsFeatureOnlineOnly(OnlineFeature feature) => IsConditionCurrentlyOnlineOnly(_config?.features?.GetValueOrDefault(feature));

    private bool IsConditionCurrentlyOnlineOnly(OnlineConditionsDto? conditions) =>
        conditions != null && _mainCampaignProgression != null
        && (conditions.forceAllowOfflineBeforeFTUEBattleIndex is not { } index || _mainCampaignProgression.IsLocationReached(index))
        && conditions.onlineOnlyConditions?.ContainsKey(OnlineOnlyCondition.Always) == true;
}
