using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>Attempts that are renewed each day. The configuration gives their number.</summary>
public interface IAbstractTokenProgressionData
{
    DateTime GetLastUpdateAt();
    int GetAmount();

    /// <summary>The greatest number; 0 without a configuration.</summary>
    int MaxAmount { get; }

    /// <summary>Reduces the amount. The caller has to make sure that there is enough.</summary>
    void Consume(int amount);
    void SetAmount(int amount);
    void SetAmountAtServerTime(int amount, DateTime serverTime);

    /// <summary>Fills the attempts up to the greatest number, if there is one.</summary>
    void Reset();

    /// <summary>Takes over amount and time from the server, but only if both are there.</summary>
    void SyncFromPlayerState(DailyAttemptsDto? attempts);
}

public abstract class AbstractTokenProgressionData : IAbstractTokenProgressionData
{
    /// <summary>The earliest possible date if the amount was never set.</summary>
    public DateTime lastUpdateAt;
    public int amount;

    public virtual DateTime GetLastUpdateAt() => lastUpdateAt;
    public virtual int GetAmount() => amount;

    public abstract int MaxAmount { get; }

    public virtual void Consume(int amount) => SetAmount(this.amount - amount);
    public virtual void SetAmount(int amount) => SetAmountAtServerTime(amount, TimeManager.ServerTimeUtc());
    public virtual void SetAmountAtServerTime(int amount, DateTime serverTime) => (this.amount, lastUpdateAt) = (amount, serverTime);

    public virtual void Reset()
    {
        if (MaxAmount >= 1) SetAmount(MaxAmount);
    }

    public void SyncFromPlayerState(DailyAttemptsDto? attempts)
    {
        if (attempts?.lastUpdateAt.ToTimeOrNull() is { } time) SetAmountAtServerTime(attempts.currentAmount, time);
    }

    protected internal bool WasNeverSet => lastUpdateAt == default;
}

public interface IAdsTokenProgressionData : IAbstractTokenProgressionData
{
    void UpdateConfig(AdsConfigDto? adsConfig);
}

public class AdsTokenProgressionData : AbstractTokenProgressionData, IAdsTokenProgressionData
{
    private AdsConfigDto? _adsConfig;

    public override int MaxAmount => _adsConfig?.maxTokens ?? 0;
    public void UpdateConfig(AdsConfigDto? adsConfig) => _adsConfig = adsConfig;
}

/// <summary>The attempts at one battle of a campaign.</summary>
public class CampaignTokenProgressionData(CampaignConfigDto? campaignConfigDto) : AbstractTokenProgressionData
{
    private CampaignConfigDto? _campaignConfigDto = campaignConfigDto;

    [JsonConstructor] public CampaignTokenProgressionData() : this(null) { }

    public override int MaxAmount => _campaignConfigDto?.maxAttempts ?? 0;
    public void UpdateConfig(CampaignConfigDto? campaignConfigDto) => _campaignConfigDto = campaignConfigDto;
}

public interface IStaminaShopTokenProgressionData : IAbstractTokenProgressionData
{
    void UpdateConfig(StaminaShopTiersDto? staminaShopTiers);
}

public class StaminaShopTokenProgressionData : AbstractTokenProgressionData, IStaminaShopTokenProgressionData
{
    private StaminaShopTiersDto? _staminaShopTiers;

    public override int MaxAmount => _staminaShopTiers?.MaxAmount ?? 0;
    public void UpdateConfig(StaminaShopTiersDto? staminaShopTiers) => _staminaShopTiers = staminaShopTiers;
}

/// <summary>The videos that the player can still watch for a reward. They are not saved, as the server counts them.</summary>
public interface IAdsProgressionData
{
    IAdsTokenProgressionData GetAdsTokenProgressionData();
    void SyncFromPlayerState(DailyAttemptsDto? adViews);
    void Reset();
}

public class AdsProgressionData : IAdsProgressionData, IMigratable, ISavedRecord
{
    private readonly AdsTokenProgressionData _adsTokens = new();

    public IAdsTokenProgressionData GetAdsTokenProgressionData() => _adsTokens;
    public void SyncFromPlayerState(DailyAttemptsDto? adViews) => _adsTokens.SyncFromPlayerState(adViews);

    void IMigratable.Migrate(UserProgressionData player, GameConfigDto gameConfig) => MigrateIfNeeded(gameConfig);

    public void MigrateIfNeeded(GameConfigDto gameConfig)
    {
        if (_adsTokens.WasNeverSet && gameConfig.globalValues.ads is { } ads) _adsTokens.SetAmount(ads.maxTokens);
    }

    public void Reset() => _adsTokens.Reset();
}

/// <summary>The refills of stamina, each of which has its own price.</summary>
public interface IStaminaShopProgressionData
{
    IStaminaShopTokenProgressionData GetStaminaShopTokenProgressionData();

    /// <summary>Returns the next tier, which is the number of refills used today.</summary>
    int GetCurrentIndex();
    int GetMaxConfiguredIndex();
    void SyncFromPlayerState(DailyAttemptsDto? staminaTier);
    void MigrateIfNeeded(StaminaShopTiersDto? tiers);
    void Reset();
}

public class StaminaShopProgressionData : IStaminaShopProgressionData, IMigratable, ISavedRecord
{
    public StaminaShopTokenProgressionData shopTokens = new();

    public IStaminaShopTokenProgressionData GetStaminaShopTokenProgressionData() => shopTokens;

    public int GetCurrentIndex() => Math.Max(0, shopTokens.MaxAmount - shopTokens.amount);
    public int GetMaxConfiguredIndex() => shopTokens.MaxAmount - 1;
    public void SyncFromPlayerState(DailyAttemptsDto? staminaTier) => shopTokens.SyncFromPlayerState(staminaTier);
    void IMigratable.Migrate(UserProgressionData player, GameConfigDto gameConfig) => MigrateIfNeeded(gameConfig);

    public void MigrateIfNeeded(GameConfigDto gameConfig) => MigrateIfNeeded(gameConfig.shop?.staminaShopTiers);

    public void MigrateIfNeeded(StaminaShopTiersDto? tiers)
    {
        if (shopTokens.WasNeverSet && tiers != null) shopTokens.SetAmount(tiers.MaxAmount);
    }

    public void Reset() => shopTokens.Reset();
}
