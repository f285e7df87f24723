namespace KalnMeta;

/// <summary>So many uses a day.</summary>
public interface IAbstractTokenProgression
{
    TimeSpan TimeUntilNextReset();
    int GetCurrentAmount();
    int GetMaxAmount();
    void Cheat_RefillTokens();
}

/// <summary>The attempts at one battle of a campaign.</summary>
public interface ICampaignTokenProgression : IAbstractTokenProgression
{
    bool CanSpendDefaultAmount();
    bool SpendDefaultAmount();
}

/// <summary>Tokens that a video or gems can refill.</summary>
public interface IAbstractStaminaProgressionRefillableByAdsAndCurrency : IAbstractStaminaProgression
{
    int ResourceCostToRefillAllTokens();
}

/// <summary>The battle tokens of a linear hero event.</summary>
public interface ILinearHeroEventBattleTokenProgression : IAbstractStaminaProgressionRefillableByAdsAndCurrency;
