using KalnCore;

namespace KalnMeta;

/// <summary>A limited number of uses for each day. They are renewed at midnight, by the server's time.</summary>
public interface IAbstractTokenProgression
{
    TimeSpan TimeUntilNextReset();
    Timestamp<Milliseconds, Server> TimeOfNextReset();
    int GetCurrentAmount();
    int GetMaxAmount();
    void Cheat_RefillTokens();
}

/// <summary>The attempts at one battle of a campaign.</summary>
public interface ICampaignTokenProgression : IAbstractTokenProgression
{
    bool CanSpendDefaultAmount();
    bool SpendDefaultAmount();

    /// <summary>Whether there will be no further attempts, as the battle ends before the next midnight.</summary>
    /// <param name="forRaids">Whether raids are meant, which may be possible for longer than battles.</param>
    bool IsLastDay(bool forRaids);
}

/// <summary>The refills of stamina that the player can still buy today.</summary>
public interface IStaminaShopTokenProgression : IAbstractTokenProgression
{
    void UpdateConfig(StaminaShopTiersDto? config);
    bool SpendDefaultAmount();
}

/// <summary>Tokens that can be refilled by a video or with gems.</summary>
public interface IAbstractStaminaProgressionRefillableByAdsAndCurrency : IAbstractStaminaProgression
{
    void RefillOneTokenAfterWatchingAd();

    /// <summary>Refills all tokens, if the player can pay.</summary>
    void RefillAllTokensByPayingWithResource();

    /// <returns>The price, which does not depend on the number of missing tokens.</returns>
    int ResourceCostToRefillAllTokens();
    int ResourceCostToRefillOneToken();
    ResourceType GetRefillCurrency();
    bool CanAffordTokenRefillWithResource();
    bool IsAllowedToWatchAdToRefillToken();
    Timestamp<Milliseconds, Server> TimestampWhenRefillByAdsBecomeAvailableAgain();
}

/// <summary>The battle tokens of a linear hero event.</summary>
public interface ILinearHeroEventBattleTokenProgression : IAbstractStaminaProgressionRefillableByAdsAndCurrency;

/// <summary>The battle tokens of the arena.</summary>
public interface IPvpBattleTokenProgression : IAbstractStaminaProgression
{
    void UpdateConfig(GlobalValuesDTO globalValues);
    bool SpendDefaultAmount();
}
