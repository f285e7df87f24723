/*
 * Gives scenes fixed or replaceable answers about stamina and battle tokens: how many are left,
 * whether one can be spent and when the next comes. The lookup in TestDouble takes a public method
 * with the operation's name first, then a public field with that name after an underscore, and
 * only then looks at the refused names. No method here counts a token down, so an amount stays as
 * it was set. TokensOnTheirWay holds answers that two of the doubles share, as the lookup also
 * finds inherited methods.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

[Refuses("TimeUntilNextFullStamina TimeBetweenIncreases GetConfiguredStaminaRegenerationStopDate SetStartStateToNow")]
public class TestStaminaProgression : TestDouble<IStaminaProgression>
{
    /// <summary>
    /// The operations say Amount and these fields say Energy, so the lookup by name cannot connect
    /// them. GetMaxAmount and GetCurrentAmount call them instead and answer 0 while they are null.
    /// </summary>
    public Func<int>? _getMaxEnergy, _getCurrentEnergy;
    public Func<bool> _isRegenerating = () => true;
    public Func<DateTime>? _getNextFullEnergyTime;
    public Func<TimeSpan>? _timeUntilNextEnergy, _timeCurrentIncreaseStarted;

    public bool CanSpendDefaultAmount() => true;
    public bool CanSpend(int _) => true;
    public bool Spend(int _) => true;
    public int GetMaxAmount() => _getMaxEnergy?.Invoke() ?? 0;
    public int GetCurrentAmount() => _getCurrentEnergy?.Invoke() ?? 0;
    public DateTime GetNextFullStaminaTime() => _getNextFullEnergyTime?.Invoke() ?? default;
    public TimeSpan TimeUntilNextIncrease() => _timeUntilNextEnergy?.Invoke() ?? default;
}

[Refuses("TimeUntilNextFullStamina TimeBetweenIncreases GetConfiguredStaminaRegenerationStopDate SetStartStateToNow SetEnergy")]
public class TestWavesBattleTokenProgression : TestDouble<IWavesBattleTokenProgression>
{
    public int GetMaxAmount() => 3;
    public int GetCurrentAmount() => 3;
    public bool IsRegenerating() => true;
    public DateTime GetNextFullStaminaTime() => DateTime.Now;
}

/// <summary>One token is left, and the next one will come after a time.</summary>
public abstract class TokensOnTheirWay<T> : TestDouble<T> where T : class
{
    /// <summary>
    /// One hour, one minute and 30 seconds. It is added to the clock on each call, so the moment of
    /// full tokens moves along and comes no closer.
    /// </summary>
    private static readonly TimeSpan _untilFull = new(1, 1, 30);

    public bool CanSpendDefaultAmount() => true;
    public bool CanSpend(int _) => true;
    public int GetMaxAmount() => 3;
    public int GetCurrentAmount() => 1;
    public bool IsRegenerating() => true;
    public DateTime GetNextFullStaminaTime() => DateTime.Now + _untilFull;
    public TimeSpan TimeUntilNextIncrease() => TimeSpan.FromSeconds(15);
    public int GetConfiguredStaminaRegenerationTime() => 15;
}

/// <summary>
/// The names are split at spaces and compared whole, so the first part must end with a space.
/// Without it, two names would merge into one and neither would be refused.
/// </summary>
[Refuses("Spend SpendDefaultAmount TimeUntilNextFullStamina TimeBetweenIncreases GetConfiguredStaminaRegenerationStopDate SetStartStateToNow Cheat_RefillStamina Add RegisterChangedListener "
    + "UnregisterChangedListener SetEnergy OnServerActivity UpdateConfig")]
public class TestTreasureBeachBattleTokenProgression : TokensOnTheirWay<ITreasureBeachBattleTokenProgression>;

[Refuses("Spend TimeUntilNextFullStamina TimeBetweenIncreases GetConfiguredStaminaRegenerationStopDate SetStartStateToNow Cheat_RefillStamina Add RegisterChangedListener UnregisterChangedListener "
    + "SetEnergy OnServerActivity IsAllowedToWatchAdToRefillToken TimestampWhenRefillByAdsBecomeAvailableAgain")]
public class TestLinearHeroEventBattleTokenProgression : TokensOnTheirWay<ILinearHeroEventBattleTokenProgression>
{
    public int ResourceCostToRefillAllTokens() => 10;
    public ResourceType GetRefillCurrency() => ResourceType.gems;
    public bool CanAffordTokenRefillWithResource() => true;
}

/// <summary>
/// The lookup tells overloads apart by parameter types for methods only. One field with the
/// operation's name would get both kinds of id, so each overload has a method and a field of its
/// own.
/// </summary>
public class TestLiveEventsStaminaProgression : TestDouble<ILiveEventsStaminaProgression>
{
    public Func<LiveEventId, IAbstractStaminaProgression?> _GetStaminaProgressionByEvent = _ => null;
    public Func<LiveEventComponentUuid, IAbstractStaminaProgression?> _GetStaminaProgressionByComponent = _ => null;

    public IAbstractStaminaProgression? GetStaminaProgression(LiveEventId liveEventId) => _GetStaminaProgressionByEvent(liveEventId);
    public IAbstractStaminaProgression? GetStaminaProgression(LiveEventComponentUuid componentUuid) => _GetStaminaProgressionByComponent(componentUuid);
}

public class TestCampaignTokenProgression : TestDouble<ICampaignTokenProgression>
{
    public Timestamp<Milliseconds, Server> _TimeOfNextReset;
    /// <summary>
    /// Without an underscore the lookup passes over this field and the next; the methods below read
    /// them.
    /// </summary>
    public int currentAmount;
    public TimeSpan timeUntilTimerReset;

    /// <summary>Null if the number of wins is not limited.</summary>
    public static ICampaignTokenProgression? CreateMockedCampaignTokenProgression(int winsLeftToday) =>
        winsLeftToday < 0 ? null : New<TestCampaignTokenProgression>(it => (it.currentAmount, it.timeUntilTimerReset) = (winsLeftToday, new(0, 22, 49))).Object;

    /// <summary>
    /// A double created for 2 wins can spend, one for 0 cannot, and for -1 there is no double at
    /// all.
    /// </summary>
    public bool CanSpendDefaultAmount() => currentAmount > 0;
    public int GetCurrentAmount() => currentAmount;
    public int GetMaxAmount() => 3;
    public TimeSpan TimeUntilNextReset() => timeUntilTimerReset;
}

/// <summary>
/// A field that exists wins over this list, even while it is null, so adding one for a name here
/// ends its refusal.
/// </summary>
[Refuses("SpendDefaultAmount GetCurrentAmount GetMaxAmount Cheat_RefillTokens")]
public class TestAdsTokenProgression : TestDouble<IAdsTokenProgression>
{
    public Func<bool> _CanSpendDefaultAmount = () => true;
    public Func<TimeSpan> _TimeUntilNextReset = () => TimeSpan.Zero;
    public Func<Timestamp<Milliseconds, Server>> _TimeOfNextReset = () => default;
}
