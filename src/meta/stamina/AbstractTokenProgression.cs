using KalnCore;

namespace KalnMeta;

/// <summary>Tokens that are filled up at the first call on a new day. An amount beyond the maximum stays until it is spent.</summary>
public abstract class AbstractTokenProgression<T>(T tokenProgressionData, IUserProgressionSave userProgressionSave) : IAbstractTokenProgression
    where T : IAbstractTokenProgressionData
{
    protected readonly T _tokenProgressionData = tokenProgressionData;

    private static DateTime Today => TimeManager.ServerTimeUtc().Date;
    protected virtual DateTime GetNextTokenResetTime() => Today.AddDays(1);
    protected virtual DateTime GetLastTokenResetTime() => Today;

    public TimeSpan TimeUntilNextReset() => GetNextTokenResetTime() - TimeManager.ServerTimeUtc();
    public Timestamp<Milliseconds, Server> TimeOfNextReset() => GetNextTokenResetTime().ToMillisecondTimestamp<Server>();
    public int GetMaxAmount() => _tokenProgressionData.MaxAmount;

    public int GetCurrentAmount()
    {
        DateTime updatedAt = _tokenProgressionData.GetLastUpdateAt();
        // A last update in the far future comes from a wrong clock and is ignored.
        if (_tokenProgressionData.GetAmount() < GetMaxAmount() && (updatedAt <= GetLastTokenResetTime() || updatedAt - TimeManager.ServerTimeUtc() > TimeSpan.FromDays(1))) SetFullTokens();
        return _tokenProgressionData.GetAmount();
    }

    public bool CanSpendDefaultAmount() => CanSpend(1);
    public bool SpendDefaultAmount() => Spend(1);
    public bool CanSpend(int amount) => GetCurrentAmount() >= amount || amount == 0;

    /// <returns>False if there are too few; none is spent then.</returns>
    public bool Spend(int amount)
    {
        if (!CanSpend(amount)) return false;
        _tokenProgressionData.Consume(amount);
        userProgressionSave.Save(UserProgressionSaveType.All);
        return true;
    }

    public void Cheat_RefillTokens()
    {
        if (HasMaxAmountOrMore()) return;
        SendRefillStaminaGameEvent();
        SetFullTokens();
    }

    /// <summary>Reports the refill, for tokens that the server counts as well.</summary>
    protected virtual void SendRefillStaminaGameEvent() { }

    private bool HasMaxAmountOrMore() => GetCurrentAmount() >= GetMaxAmount();

    private void SetFullTokens()
    {
        _tokenProgressionData.SetAmount(GetMaxAmount());
        userProgressionSave.Save(UserProgressionSaveType.All);
    }
}

public sealed class AdsTokenProgression : AbstractTokenProgression<IAdsTokenProgressionData>, IAdsTokenProgression
{
    public AdsTokenProgression(IAdsTokenProgressionData tokenProgressionData, IUserProgressionSave userProgressionSave, AdsConfigDto? adsConfig)
        : base(tokenProgressionData, userProgressionSave) => UpdateConfig(adsConfig);

    public void UpdateConfig(AdsConfigDto? adsConfig) => _tokenProgressionData.UpdateConfig(adsConfig);
}

public sealed class StaminaShopTokenProgression : AbstractTokenProgression<IStaminaShopTokenProgressionData>, IStaminaShopTokenProgression
{
    public StaminaShopTokenProgression(IStaminaShopTokenProgressionData tokenProgressionData, IUserProgressionSave userProgressionSave, StaminaShopTiersDto? config)
        : base(tokenProgressionData, userProgressionSave) => UpdateConfig(config);

    public void UpdateConfig(StaminaShopTiersDto? config) => _tokenProgressionData.UpdateConfig(config);
}

/// <summary>The attempts at one battle of a campaign. They do not know the battle itself.</summary>
/// <param name="getEnd">Returns until when the battle can be fought, or raided if the argument is true; null for a battle that stays.</param>
public sealed class CampaignTokenProgression(IAbstractTokenProgressionData tokenProgressionData, IUserProgressionSave userProgressionSave, Func<bool, DateTime?>? getEnd = null)
    : AbstractTokenProgression<IAbstractTokenProgressionData>(tokenProgressionData, userProgressionSave), ICampaignTokenProgression
{
    public bool IsLastDay(bool forRaids) => getEnd?.Invoke(forRaids) <= GetNextTokenResetTime();
}
