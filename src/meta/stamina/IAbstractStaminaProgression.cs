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

    /// <returns>False, with nothing spent, when there is too little.</returns>
    bool Spend(int amount);
    int GetMaxAmount();
    int GetCurrentAmount();
    bool IsRegenerating();
    DateTime GetNextFullStaminaTime();
    TimeSpan TimeUntilNextFullStamina();
    TimeSpan TimeBetweenIncreases();
    TimeSpan TimeUntilNextIncrease();
    TimeSpan TimeCurrentIncreaseStarted();

    /// <summary>Seconds.</summary>
    int GetConfiguredStaminaRegenerationTime();
    DateTime? GetConfiguredStaminaRegenerationStopDate();
    void Cheat_RefillStamina();
    void Cheat_ChangeStamina(int change);
    void Add(int amount);
    void SetStartStateToNow();
    void RegisterChangedListener(IStaminaChangedListener listener);
    void UnregisterChangedListener(IStaminaChangedListener listener);
    void SetEnergy(DateTime serverTimeUtc, int energy);

    /// <summary>Negative after the stop; none when it never stops.</summary>
    TimeSpan? GetConfiguredStaminaRegenerationTimeLeft();
}
