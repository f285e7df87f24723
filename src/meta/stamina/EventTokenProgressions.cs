/*
 * Supplies two stocks of battle tokens with their settings, while the base classes keep the amount
 * and ask the overrides here for interval, growth, maximum and stop date. The linear hero event
 * stock can also be refilled by a video or with gems. Both ways report to the game event service
 * and then raise the local amount at once, without using an answer.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>A video gives one token, gems fill all of them.</summary>
public sealed class LinearHeroEventBattleTokenProgression(
    LinearHeroEventBattleTokenProgressionData staminaProgressionData, IGameEventService gameEventService, IResourceProgression resourceProgression,
    LinearHeroEventConfigDataDto? config, IQuestEventHandler questEventHandler, IKalnLogger logger)
    : AbstractStaminaProgression("LinearHeroEventBattleToken", staminaProgressionData, questEventHandler, logger), ILinearHeroEventBattleTokenProgression
{
    private const int BattleTokenCost = 1;
    /// <summary>
    /// Without a configuration, one token grows every 7200 seconds, which is two hours. Maximum and
    /// gem price are not set here and keep the defaults of the DTO.
    /// </summary>
    private LinearHeroEventConfigDataDto _config = config ?? new() { staminaRegenerationTime = 7200, staminaRegenerationAmount = 1 };

    /// <summary>The end of the event.</summary>
    public DateTime? End { private get; set; }

    /// <param name="config">The new configuration; null to keep the present one.</param>
    public void UpdateConfig(LinearHeroEventConfigDataDto? config) => _config = config ?? _config;

    /// <summary>
    /// Comparing with 0 fits a cost of one token, so this has to change together with
    /// BattleTokenCost.
    /// </summary>
    public override bool CanSpendDefaultAmount() => GetCurrentAmount() > 0;
    public bool SpendDefaultAmount() => Spend(BattleTokenCost);

    /// <summary>
    /// The caller decides that the video was watched, as nothing here checks it.
    /// </summary>
    public void RefillOneTokenAfterWatchingAd()
    {
        gameEventService.PurchaseLinearHeroEventStamina(isAdRefresh: true);
        Add(1);
    }

    public void RefillAllTokensByPayingWithResource()
    {
        // Leaves without a message if the gems are too few, so that neither the event is sent nor
        // the stock filled unless the price can be taken.
        if (!CanAffordTokenRefillWithResource()) return;
        resourceProgression.ReduceResourceLocally(GetRefillCurrency(), ResourceCostToRefillAllTokens());
        gameEventService.PurchaseLinearHeroEventStamina(isAdRefresh: false);
        SetFullEnergyNow();
    }

    /// <summary>
    /// The price counts the maximum and not the gap: with a maximum of 5 and 20 gems for each token
    /// it is 100, even if only one token is missing.
    /// </summary>
    public int ResourceCostToRefillAllTokens() => _config.maxStamina * ResourceCostToRefillOneToken();
    public int ResourceCostToRefillOneToken() => _config.staminaRefillGemsCost;
    public ResourceType GetRefillCurrency() => ResourceType.gems;
    public bool CanAffordTokenRefillWithResource() => resourceProgression.HasResourceAmount(GetRefillCurrency(), ResourceCostToRefillAllTokens());
    public bool IsAllowedToWatchAdToRefillToken() => true;
    public Timestamp<Milliseconds, Server> TimestampWhenRefillByAdsBecomeAvailableAgain() => default;

    /// <summary>
    /// While End is null, the growth has no stop date.
    /// </summary>
    public override DateTime? GetConfiguredStaminaRegenerationStopDate() => End;
    public override int GetConfiguredStaminaRegenerationTime() => _config.staminaRegenerationTime;
    protected override int GetConfiguredStaminaRegenerationAmount() => _config.staminaRegenerationAmount;
    protected override int GetConfiguredMaxStamina() => _config.maxStamina;
}

public sealed class PvpBattleTokenProgression(
    IAbstractStaminaProgressionData staminaProgressionData, GlobalValuesDTO globalValues, IQuestEventHandler questEventHandler, IKalnLogger logger)
    : ABattleTokenProgression<GlobalValuesDTO>("PvpBattleToken", staminaProgressionData, globalValues, questEventHandler, logger), IPvpBattleTokenProgression
{
    /// <summary>
    /// These overrides read Config at each call and keep no copy of its values.
    /// </summary>
    public override int GetConfiguredStaminaRegenerationTime() => Config.pvpStaminaRegenerationTime;
    protected override int GetConfiguredStaminaRegenerationAmount() => Config.pvpStaminaRegenerationAmount;
    protected override int GetConfiguredMaxStamina() => Config.pvpMaxStamina;
}
