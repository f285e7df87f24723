using KalnCore;

namespace KalnMeta;

/// <summary>Is filled up by the first who asks on a new day. What is there beyond the maximum stays until it is spent.</summary>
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
        // The clock may have been far ahead then: nobody waits for that day.
        if (_tokenProgressionData.GetAmount() < GetMaxAmount() && (updatedAt <= GetLastTokenResetTime() || updatedAt - TimeManager.ServerTimeUtc() > TimeSpan.FromDays(1))) SetFullTokens();
        return _tokenProgressionData.GetAmount();
    }

    public bool CanSpendDefaultAmount() => CanSpend(1);
    public bool SpendDefaultAmount() => Spend(1);
    public bool CanSpend(int amount) => GetCurrentAmount() >= amount || amount == 0;

    /// <returns>False, with nothing spent, when there are too few.</returns>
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

    /// <summary>For tokens that a server counts too.</summary>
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

/// <summary>Whoever owns the attempts tells them their battle.</summary>
/// <param name="getEnd">Until when the battle can be fought, or raided; none for one that stays.</param>
public sealed class CampaignTokenProgression(IAbstractTokenProgressionData tokenProgressionData, IUserProgressionSave userProgressionSave, Func<bool, DateTime?>? getEnd = null)
    : AbstractTokenProgression<IAbstractTokenProgressionData>(tokenProgressionData, userProgressionSave), ICampaignTokenProgression
{
    public bool IsLastDay(bool forRaids) => getEnd?.Invoke(forRaids) <= GetNextTokenResetTime();
}
