/*
 * Works out how much stamina or how many battle tokens a player has, without a running timer. The
 * data object stores an amount, the time its growth started, a temporary maximum and an allowance
 * for use between server updates, and GetCurrentEnergy combines them on each read. Spending and
 * adding change that data first and then notify the listeners. Subclasses supply the maximum, the
 * growth and the interval, so a changed setting counts from the next read.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>Computes the present amount from an earlier one and the time since then. The amount grows in whole minutes.</summary>
public abstract class AbstractStaminaProgression(
    string loggingTerm, IAbstractStaminaProgressionData staminaProgressionData, IQuestEventHandler questEventHandler, IKalnLogger logger)
    : IAbstractStaminaProgression
{
    /// <summary>The greatest amount, so that the sum of two never overflows.</summary>
    private const int Most = 1_000_000_000;

    private readonly List<IStaminaChangedListener> _staminaChangedListeners = [];

    // The settings of each kind

    protected abstract int GetConfiguredMaxStamina();
    protected abstract int GetConfiguredStaminaRegenerationAmount();
    /// <summary>
    /// In seconds, but growth uses whole minutes: 330 gives 5 minutes, and less than 60 gives no
    /// growth.
    /// </summary>
    public abstract int GetConfiguredStaminaRegenerationTime();
    /// <summary>
    /// Null means that the growth has no end.
    /// </summary>
    public virtual DateTime? GetConfiguredStaminaRegenerationStopDate() => null;
    public virtual bool CanSpendDefaultAmount() => CanSpend(1);

    /// <summary>Replaces the data, for kinds whose data comes from the server.</summary>
    protected void SetData(IAbstractStaminaProgressionData data) => staminaProgressionData = data;

    public int GetMaxAmount() => GetConfiguredMaxStamina();
    public int GetCurrentAmount() => GetCurrentEnergy(TimeManager.ServerTimeUtc());
    public bool CanSpend(int amount) => amount == 0 || GetCurrentAmount() >= amount;

    public bool Spend(int amount) => SpendEnergy(amount, TimeManager.ServerTimeUtc(), force: false);

    /// <param name="force">Whether more can be spent than there is.</param>
    protected bool SpendEnergy(int amount, DateTime now, bool force)
    {
        int before = GetCurrentEnergy(now), max = GetConfiguredMaxStamina();
        Breadcrumb("Spend {0}: {1}, time: {2}, force: {3}, was before spending: {4}", loggingTerm, amount, now, force, before);
        // A refused spend ends before ConsumeEnergy, the quest event and the listeners.
        if (!force && amount != 0 && before < amount) return false;
        staminaProgressionData.ConsumeEnergy(amount);
        questEventHandler.StaminaUsed(amount, this);
        if (before >= max)
        {
            if (before - amount <= max)
            {
                // The stock was full, so its growth begins now.
                staminaProgressionData.StartCountdownFrom(now);
                // GetCurrentMaxEnergy still includes the old temporary maximum, so this has to
                // come before that is lowered: with a maximum of 10 and a temporary one of 12,
                // spending 5 stores 7.
                staminaProgressionData.SetEnergyWhenUpdated(GetCurrentMaxEnergy() - amount);
            }
            // The surplus shrinks with the spending, but not below the configured maximum of, say,
            // 10: a temporary 20 less 5 becomes 15, and 12 less 5 becomes 10.
            int temporaryMax = Math.Max(max, staminaProgressionData.GetTemporaryMaxStamina() - amount);
            staminaProgressionData.SetTemporaryMaxStamina(temporaryMax);
            Breadcrumb("Set temp max stamina to: {0}, max configured: {1}", temporaryMax, max);
        }
        DispatchStaminaChangedEvent();
        return true;
    }

    /// <summary>Adds an amount, even beyond the maximum.</summary>
    public void Add(int amount) => AddEnergy(amount, TimeManager.ServerTimeUtc());

    protected void AddEnergy(int amount, DateTime now)
    {
        int before = GetCurrentEnergy(now);
        // Cuts the amount so that the total stays within Most; the long keeps the subtraction from
        // overflowing when the stock is negative.
        amount = (int)Math.Min(amount, (long)Most - before);
        Breadcrumb("Add {0}: {1}, time: {2}, was before adding: {3}", loggingTerm, amount, now, before);
        staminaProgressionData.AddEnergy(amount);
        // Reads cut the amount at the larger of the two maximums, so the temporary one has to rise
        // too: with a maximum of 10, 8 + 5 would otherwise show as 10 instead of 13.
        if (before + amount > GetConfiguredMaxStamina())
        {
            staminaProgressionData.SetTemporaryMaxStamina(before + amount);
            Breadcrumb("Set temp max stamina to: {0}", before + amount);
        }
        DispatchStaminaChangedEvent();
    }

    /// <summary>
    /// Does not notify the listeners; Cheat_ChangeStamina does so afterwards.
    /// </summary>
    public void SetEnergy(DateTime serverTimeUtc, int energy)
    {
        Breadcrumb("Set energy: {0}, time: {1}, max: {2}", energy, serverTimeUtc, GetConfiguredMaxStamina());
        staminaProgressionData.SetEnergyAtServerTime(energy, GetConfiguredMaxStamina(), serverTimeUtc);
    }

    protected void SetFullEnergyNow()
    {
        Breadcrumb("Set full stamina: {0}, max: {1}", TimeManager.ServerTimeUtc(), GetConfiguredMaxStamina());
        staminaProgressionData.SetFullEnergy(GetConfiguredMaxStamina());
    }

    public void SetStartStateToNow()
    {
        Breadcrumb("Set start state for {0}: {1}, max stamina: {2}", loggingTerm, TimeManager.ServerTimeUtc(), GetConfiguredMaxStamina());
        staminaProgressionData.Reset(GetConfiguredMaxStamina());
    }

    // Growing

    public bool IsRegenerating() => GetCurrentAmount() < GetConfiguredMaxStamina() && !HasRegenerationStopped();
    public TimeSpan TimeBetweenIncreases() => TimeSpan.FromMinutes(GetDelayInMinutes());
    public TimeSpan TimeUntilNextFullStamina() => GetTimeToFullEnergy(TimeManager.ServerTimeUtc());

    public DateTime GetNextFullStaminaTime()
    {
        DateTime now = TimeManager.ServerTimeUtc();
        return now + GetTimeToFullEnergy(now);
    }

    /// <summary>
    /// Adds one whole interval for each missing point after the first: at 7 of 10, with 5-minute
    /// intervals and 2 minutes to the next increase, 2 + 5 * 2 = 12 minutes.
    /// </summary>
    protected TimeSpan GetTimeToFullEnergy(DateTime time) =>
        TimeUntilNextIncrease() + TimeSpan.FromMinutes(GetDelayInMinutes() * ((long)GetCurrentMaxEnergy() - GetCurrentEnergy(time) - 1));

    public TimeSpan TimeUntilNextIncrease()
    {
        DateTime now = TimeManager.ServerTimeUtc();
        // Zero means that there is no increase to wait for. The test for a zero interval also
        // guards the remainder below, and GetCurrentEnergy may move the start that the next line
        // reads.
        if (GetDelayInMinutes() == 0 || GetCurrentEnergy(now) >= GetConfiguredMaxStamina() || HasRegeneratedAllOfflineEnergy(now)) return TimeSpan.Zero;
        long period = GetDelayInMinutes() * 60_000L, toStart = (long)(staminaProgressionData.GetCountdownStartedAt() - now).TotalMilliseconds;
        // The start lies in the past, so toStart is zero or negative and its remainder is shifted
        // up by one period: 7 minutes after the start, with 5-minute intervals, -7 % 5 = -2, and
        // -2 + 5 leaves 3 minutes. The outer remainder turns a full period into 0.
        return TimeSpan.FromMilliseconds((toStart % period + period) % period);
    }

    /// <summary>
    /// The time already passed in the present interval: 300 seconds with 3 minutes left gives 2
    /// minutes.
    /// </summary>
    public TimeSpan TimeCurrentIncreaseStarted() => TimeSpan.FromSeconds(GetConfiguredStaminaRegenerationTime()) - TimeUntilNextIncrease();
    /// <summary>
    /// Null without a stop date, and negative once that date has passed.
    /// </summary>
    public TimeSpan? GetConfiguredStaminaRegenerationTimeLeft() => GetConfiguredStaminaRegenerationStopDate() - TimeManager.ServerTimeUtc();

    // Others

    public void RegisterChangedListener(IStaminaChangedListener listener)
    {
        if (!_staminaChangedListeners.Contains(listener)) _staminaChangedListeners.Add(listener);
    }

    public void UnregisterChangedListener(IStaminaChangedListener listener) => _staminaChangedListeners.Remove(listener);
    public void OnServerActivity(DateTime time) { }

    /// <summary>Fills the stock. A greater amount stays.</summary>
    public void Cheat_RefillStamina()
    {
        if (GetCurrentAmount() < GetConfiguredMaxStamina()) SetFullEnergyNow();
        DispatchStaminaChangedEvent();
    }

    /// <summary>Changes the amount, even beyond the maximum but not below 0.</summary>
    public void Cheat_ChangeStamina(int change)
    {
        // At 8 of 10, a change of 5 wants 13: SetEnergy takes 10 and Add the other 3. Add notifies
        // the listeners itself, so the else branch covers the remaining case.
        int wanted = Math.Max(0, GetCurrentAmount() + change);
        SetEnergy(TimeManager.ServerTimeUtc(), Math.Min(wanted, GetConfiguredMaxStamina()));
        if (wanted > GetConfiguredMaxStamina()) Add(wanted - GetConfiguredMaxStamina());
        else DispatchStaminaChangedEvent();
    }

    private bool HasRegenerationStopped() => TimeManager.ServerTimeUtc() > GetConfiguredStaminaRegenerationStopDate();
    private int GetDelayInMinutes() => GetConfiguredStaminaRegenerationTime() / 60;
    /// <summary>
    /// A temporary maximum above the configured one keeps added surplus from being cut off.
    /// </summary>
    private int GetCurrentMaxEnergy() => Math.Max(GetConfiguredMaxStamina(), staminaProgressionData.GetTemporaryMaxStamina());

    /// <summary>
    /// Reading may also write, because the clock is checked first. The result is the smaller of the
    /// grown amount and the rest of the allowance: 10 grown, with 15 of 20 used, gives 5.
    /// </summary>
    private int GetCurrentEnergy(DateTime time)
    {
        ForgetWrongClock(time);
        return Math.Min(
            GetCurrentEnergyWithoutRegenerationCap(time),
            staminaProgressionData.GetAllowedEnergyUsageBeforeServerUpdate() - staminaProgressionData.GetEnergyUsedSinceServerUpdate());
    }

    /// <summary>Keeps a wrong clock from costing the player anything. If the clock was ahead and has been corrected, the growth begins now, with the amount that was left.</summary>
    private void ForgetWrongClock(DateTime time)
    {
        // The start has to be corrected first, because the amount below is counted from it.
        if (staminaProgressionData.GetCountdownStartedAt() > time) staminaProgressionData.StartCountdownFrom(time);
        if (GetCurrentEnergyWithoutRegenerationCap(time) >= 0) return;
        staminaProgressionData.SetEnergyWhenUpdated(0);
        staminaProgressionData.StartCountdownFrom(time);
    }

    /// <summary>
    /// Once the amount plus what was used reaches the allowance, as with 8 + 12 of 20, more growth
    /// would not raise the result of GetCurrentEnergy.
    /// </summary>
    private bool HasRegeneratedAllOfflineEnergy(DateTime time) =>
        GetCurrentEnergyWithoutRegenerationCap(time) + staminaProgressionData.GetEnergyUsedSinceServerUpdate()
        >= staminaProgressionData.GetAllowedEnergyUsageBeforeServerUpdate();

    /// <summary>
    /// Stored amount plus growth, cut at the present maximum: 3 stored and 12 minutes, at 2 points
    /// every 5 minutes, give 3 + 2 * 2 = 7. The sum is a long, so it is cut before the cast to int.
    /// </summary>
    private int GetCurrentEnergyWithoutRegenerationCap(DateTime time) => (int)Math.Min(
        GetCurrentMaxEnergy(),
        staminaProgressionData.GetEnergyWhenUpdated() + NumberOfTimesEnergyTimerHasTickedSinceWeUpdatedIt(CapServerTimeAtRegenerationStop(time)) * GetConfiguredStaminaRegenerationAmount());

    private long NumberOfTimesEnergyTimerHasTickedSinceWeUpdatedIt(DateTime time)
    {
        // Both ends are capped, so no time after the stop counts: with a start at 10:00 and a stop
        // at 10:12, a read at 10:30 sees 12 minutes.
        TimeSpan passed = time - CapServerTimeAtRegenerationStop(staminaProgressionData.GetCountdownStartedAt());
        // Parts of minutes and of intervals are dropped, so 12.9 minutes at 5 give 2. A zero
        // interval is caught before the division.
        return GetDelayInMinutes() == 0 || passed < TimeSpan.Zero ? 0 : (long)passed.TotalMinutes / GetDelayInMinutes();
    }

    private DateTime CapServerTimeAtRegenerationStop(DateTime time) => GetConfiguredStaminaRegenerationStopDate() is { } stop && time >= stop ? stop : time;

    private void DispatchStaminaChangedEvent()
    {
        // Goes through a copy, because a listener that registers or leaves during its call would
        // change the list and break the loop.
        foreach (IStaminaChangedListener listener in _staminaChangedListeners.ToArray()) listener.HandleOnStaminaChanged();
    }

    private void Breadcrumb(string format, params object?[] args) => logger.AddBreadcrumb(LogTopic.Stamina, format, args);
}

/// <summary>The stamina, which battles cost in different amounts.</summary>
public sealed class StaminaProgression(
    StaminaProgressionData staminaProgressionData, IPlayerProgression playerProgression, GlobalValuesDTO globalValues, IQuestEventHandler questEventHandler,
    IKalnLogger logger) : AbstractStaminaProgression("Stamina", staminaProgressionData, questEventHandler, logger), IStaminaProgression
{
    private GlobalValuesDTO _globalValues = globalValues;

    /// <summary>
    /// Growth is recounted from its start on each read, so new values also apply to time that has
    /// already passed.
    /// </summary>
    public void UpdateConfig(GlobalValuesDTO globalValues) => _globalValues = globalValues;

    public override bool CanSpendDefaultAmount() => false;
    public override int GetConfiguredStaminaRegenerationTime() => _globalValues.staminaRegenerationTime;
    protected override int GetConfiguredStaminaRegenerationAmount() => _globalValues.staminaRegenerationAmount;
    /// <summary>
    /// Comes from the player's progression, so it can change without UpdateConfig.
    /// </summary>
    protected override int GetConfiguredMaxStamina() => playerProgression.GetMaxStamina();
}

/// <summary>Battle tokens, of which each battle costs one. The configuration says how many there can be, and how fast they return.</summary>
public abstract class ABattleTokenProgression<TConfig>(
    string loggingTerm, IAbstractStaminaProgressionData staminaProgressionData, TConfig config, IQuestEventHandler questEventHandler, IKalnLogger logger)
    : AbstractStaminaProgression(loggingTerm, staminaProgressionData, questEventHandler, logger)
{
    /// <summary>
    /// CanSpendDefaultAmount in the base class tests for 1, so the two have to change together.
    /// </summary>
    public const int BATTLE_TOKEN_COST = 1;

    protected TConfig Config { get; private set; } = config;

    public void UpdateConfig(TConfig config) => Config = config;
    public bool SpendDefaultAmount() => Spend(BATTLE_TOKEN_COST);
}

public sealed class TreasureBeachBattleTokenProgression(
    IAbstractStaminaProgressionData staminaProgressionData, TreasureBeachConfigDto treasureBeachConfigDto, IQuestEventHandler questEventHandler, IKalnLogger logger)
    : ABattleTokenProgression<TreasureBeachConfigDto>("TreasureBeachBattleToken", staminaProgressionData, treasureBeachConfigDto, questEventHandler, logger),
        ITreasureBeachBattleTokenProgression
{
    public override int GetConfiguredStaminaRegenerationTime() => Config.staminaRegenerationTime;
    protected override int GetConfiguredStaminaRegenerationAmount() => Config.staminaRegenerationAmount;
    protected override int GetConfiguredMaxStamina() => Config.maxStamina;
}

/// <summary>
/// Reads the waves fields of the same global values from which StaminaProgression takes its own
/// settings.
/// </summary>
public sealed class WavesBattleTokenProgression(
    IWavesBattleTokenProgressionData staminaProgressionData, GlobalValuesDTO globalValues, IQuestEventHandler questEventHandler, IKalnLogger logger)
    : ABattleTokenProgression<GlobalValuesDTO>("WavesBattleToken", staminaProgressionData, globalValues, questEventHandler, logger), IWavesBattleTokenProgression
{
    public override int GetConfiguredStaminaRegenerationTime() => Config.wavesStaminaRegenerationTime;
    protected override int GetConfiguredStaminaRegenerationAmount() => Config.wavesStaminaRegenerationAmount;
    protected override int GetConfiguredMaxStamina() => Config.wavesMaxStamina;
}

public sealed class GuildBossBattleTokenProgression(
    IAbstractStaminaProgressionData staminaProgressionData, StaminaConfigDto staminaConfigDto, IQuestEventHandler questEventHandler, IKalnLogger logger)
    : ABattleTokenProgression<StaminaConfigDto>("GuildBossBattleToken", staminaProgressionData, staminaConfigDto, questEventHandler, logger),
        IGuildBossBattleTokenProgression
{
    public override int GetConfiguredStaminaRegenerationTime() => Config.staminaRegenerationTime;
    protected override int GetConfiguredStaminaRegenerationAmount() => Config.staminaRegenerationAmount;
    protected override int GetConfiguredMaxStamina() => Config.maxStamina;
}
