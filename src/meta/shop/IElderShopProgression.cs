namespace KalnMeta;

/// <summary>A hero who needs no more shards, and those that the player has.</summary>
public readonly record struct EligibleUnitAndExcessShards(IUnitModel Unit, ResourceAmount ExcessShards);

/// <summary>Buys shards of heroes who have come far enough, for a currency of its own.</summary>
public interface IElderShopProgression
{
    bool HasAnyEligibleUnit();
    int GetAmountOfEligibleUnitsWithExcessShards();
    void UnlockFeatureIfNecessaryAfterProgressionIndexChange(string unitId);

    /// <summary>Also those without shards. The list comes from the pool, and the caller gives it back.</summary>
    List<EligibleUnitAndExcessShards> GetEligibleUnitsAndExcessShards();

    /// <summary>All that the player has, whoever the hero is.</summary>
    ResourceAmount GetExcessShards(string unitId);

    /// <param name="amountToSell">No more are sold than there are.</param>
    /// <returns>The shards that are left, and what they brought.</returns>
    (ResourceAmount Shards, ResourceAmount Gained) SellShards(string unitId, int amountToSell);
    string? GetTutorialIdForAfterSeeingUnlockPopup();
    string? GetTutorialIdForWhenEnteringGameMode();
    ResourceAmount ElderCurrencyGainedForSellingShards(int amountOfShards);
}
