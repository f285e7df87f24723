using KalnCore;

namespace KalnMeta;

/// <summary>So many uses a day. They are there anew from midnight on, by the server's time.</summary>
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

    /// <summary>No new ones come: the battle is gone by then.</summary>
    /// <param name="forRaids">They may go on for a while when nobody can fight there any more.</param>
    bool IsLastDay(bool forRaids);
}

/// <summary>How many refills of stamina the player may still buy today.</summary>
public interface IStaminaShopTokenProgression : IAbstractTokenProgression
{
    void UpdateConfig(StaminaShopTiersDto? config);
    bool SpendDefaultAmount();
}

/// <summary>Tokens that a video or gems can refill.</summary>
public interface IAbstractStaminaProgressionRefillableByAdsAndCurrency : IAbstractStaminaProgression
{
    void RefillOneTokenAfterWatchingAd();

    /// <summary>Does nothing when the player has too little.</summary>
    void RefillAllTokensByPayingWithResource();

    /// <returns>The same however many are missing.</returns>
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
