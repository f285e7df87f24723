namespace KalnMeta;

public interface IStaminaChangedListener
{
    void HandleOnStaminaChanged();
}

public interface IAmInterestedInServerActivity
{
    void OnServerActivity(DateTime time);
}

/// <summary>A stock that grows with time, such as stamina or battle tokens.</summary>
public interface IAbstractStaminaProgression : IAmInterestedInServerActivity
{
    bool CanSpendDefaultAmount();
    bool CanSpend(int amount);

    /// <returns>False if there is too little; nothing is spent then.</returns>
    bool Spend(int amount);
    int GetMaxAmount();
    int GetCurrentAmount();
    bool IsRegenerating();
    DateTime GetNextFullStaminaTime();
    TimeSpan TimeUntilNextFullStamina();
    TimeSpan TimeBetweenIncreases();
    TimeSpan TimeUntilNextIncrease();
    TimeSpan TimeCurrentIncreaseStarted();

    /// <summary>Returns the time in seconds.</summary>
    int GetConfiguredStaminaRegenerationTime();
    DateTime? GetConfiguredStaminaRegenerationStopDate();
    void Cheat_RefillStamina();
    void Cheat_ChangeStamina(int change);
    void Add(int amount);
    void SetStartStateToNow();
    void RegisterChangedListener(IStaminaChangedListener listener);
    void UnregisterChangedListener(IStaminaChangedListener listener);
    void SetEnergy(DateTime serverTimeUtc, int energy);

    /// <summary>The time, negative after the stop; null if the growth never stops.</summary>
    TimeSpan? GetConfiguredStaminaRegenerationTimeLeft();
}
