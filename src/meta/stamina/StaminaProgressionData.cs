using KalnCore;

namespace KalnMeta;

/// <summary>The data of a stock that grows with time: the amount at a certain moment, from which the present one is computed.</summary>
public interface IAbstractStaminaProgressionData
{
    int GetEnergyWhenUpdated();
    int GetTemporaryMaxStamina();
    int GetAllowedEnergyUsageBeforeServerUpdate();
    int GetEnergyUsedSinceServerUpdate();
    DateTime GetCountdownStartedAt();
    void SetTemporaryMaxStamina(int value);
    void StartCountdownFrom(DateTime time);
    void AddEnergy(int amount);

    /// <summary>Reduces the amount. The caller has to make sure that there is enough.</summary>
    void ConsumeEnergy(int amount);
    void SetEnergyWhenUpdated(int amount);
    void SetEnergyAtServerTime(int energy, int maxEnergy, DateTime serverTime);
    void SetFullEnergy(int maxEnergy);
    void Reset(int maxEnergy);

    /// <summary>Sets the present amount.</summary>
    void SetEnergy(int energy, int maxEnergy);

    /// <summary>Takes over amount and time from the server, but only if both are there.</summary>
    void SyncFromPlayerState(EnergyPlayerStateDto? stamina);
}

public abstract class AbstractStaminaProgressionData : IAbstractStaminaProgressionData
{
    private const int AllowedUsage = 100000;

    /// <summary>Not used; only kept for people who read the file.</summary>
    public int maxPredictedEnergyUseageAllowed;
    public int energyWhenUpdated;
    /// <summary>The time from which the amount grows; the earliest possible date if the stock was never filled.</summary>
    public DateTime countdownStartedAt;
    public int allowedEnergyUseageBeforeServerUpdate;
    public int energyUsedSinceServerUpdate;
    /// <summary>The amount to which the stock was filled, which can be above its maximum.</summary>
    public int temporaryMaxEnergy;

    public virtual int GetEnergyWhenUpdated() => energyWhenUpdated;
    public virtual int GetTemporaryMaxStamina() => temporaryMaxEnergy;
    public virtual int GetAllowedEnergyUsageBeforeServerUpdate() => allowedEnergyUseageBeforeServerUpdate;
    public virtual int GetEnergyUsedSinceServerUpdate() => energyUsedSinceServerUpdate;
    public virtual DateTime GetCountdownStartedAt() => countdownStartedAt;
    public virtual void SetTemporaryMaxStamina(int value) => temporaryMaxEnergy = value;

    public virtual void StartCountdownFrom(DateTime time)
    {
        countdownStartedAt = time;
        UpdateCountdownStartedAtInternal();
    }

    public virtual void AddEnergy(int amount)
    {
        SetEnergyWhenUpdated(energyWhenUpdated + amount);
        allowedEnergyUseageBeforeServerUpdate += amount;
    }

    public virtual void ConsumeEnergy(int amount)
    {
        SetEnergyWhenUpdated(energyWhenUpdated - amount);
        energyUsedSinceServerUpdate += amount;
    }

    public virtual void SetEnergyWhenUpdated(int amount)
    {
        energyWhenUpdated = amount;
        SetEnergyWhenUpdatedInternal();
    }

    public virtual void SetEnergyAtServerTime(int energy, int maxEnergy, DateTime serverTime)
    {
        (temporaryMaxEnergy, allowedEnergyUseageBeforeServerUpdate, energyUsedSinceServerUpdate) = (energy, AllowedUsage, 0);
        SetEnergyWhenUpdated(energy);
        StartCountdownFrom(serverTime);
    }

    /// <summary>Renews the amount that can be spent without an answer. Without a server, the player never has to wait for one.</summary>
    public void RenewAllowance() => (allowedEnergyUseageBeforeServerUpdate, energyUsedSinceServerUpdate) = (AllowedUsage, 0);

    public virtual void SetFullEnergy(int maxEnergy) => SetEnergy(maxEnergy, maxEnergy);
    public virtual void Reset(int maxEnergy) => SetEnergy(maxEnergy, maxEnergy);

    public virtual void SetEnergy(int energy, int maxEnergy) => SetEnergyAtServerTime(energy, maxEnergy, TimeManager.ServerTimeUtc());

    public void SyncFromPlayerState(EnergyPlayerStateDto? stamina)
    {
        if (stamina?.lastUpdatedThreshold.ToTimeOrNull() is { } time) SetEnergyAtServerTime(stamina.currentAmount, stamina.currentAmount, time);
    }

    protected virtual void SetEnergyWhenUpdatedInternal() { }
    protected virtual void UpdateCountdownStartedAtInternal() { }
}

public interface IWavesBattleTokenProgressionData : IAbstractStaminaProgressionData;

public class StaminaProgressionData : AbstractStaminaProgressionData;
public class TreasureBeachBattleTokenProgressionData : AbstractStaminaProgressionData;
public class WavesBattleTokenProgressionData : AbstractStaminaProgressionData, IWavesBattleTokenProgressionData;
public class GuildBossBattleTokenProgressionData : AbstractStaminaProgressionData;
public class PvpBattleTokenProgressionData : AbstractStaminaProgressionData;

/// <summary>Is not saved itself: it writes its changes into the event that it belongs to.</summary>
public class LinearHeroEventBattleTokenProgressionData : AbstractStaminaProgressionData
{
    private LinearHeroEventModuleData? _liveEventState;

    public void SetLiveEventState(LinearHeroEventModuleData? liveEventState) => _liveEventState = liveEventState;

    protected override void SetEnergyWhenUpdatedInternal()
    {
        if (_liveEventState?.stamina is { } stamina) stamina.currentAmount = energyWhenUpdated;
    }

    protected override void UpdateCountdownStartedAtInternal()
    {
        if (_liveEventState?.stamina is { } stamina) stamina.lastUpdatedThreshold = countdownStartedAt.ToMillisSince1970();
    }
}
