namespace KalnMeta;

/// <summary>A hero who needs no more shards, and the shards that the player has for the hero.</summary>
public readonly record struct EligibleUnitAndExcessShards(IUnitModel Unit, ResourceAmount ExcessShards);

/// <summary>The elder shop, where the player sells shards that heroes no longer need, for a currency of its own.</summary>
public interface IElderShopProgression
{
    bool HasAnyEligibleUnit();
    int GetAmountOfEligibleUnitsWithExcessShards();
    void UnlockFeatureIfNecessaryAfterProgressionIndexChange(string unitId);

    /// <summary>Includes heroes without shards. The list comes from a pool, and the caller has to give it back.</summary>
    List<EligibleUnitAndExcessShards> GetEligibleUnitsAndExcessShards();

    /// <summary>All shards that the player has for the hero, even if the hero still needs them.</summary>
    ResourceAmount GetExcessShards(string unitId);

    /// <param name="amountToSell">The number of shards to sell; no more are sold than the player has.</param>
    /// <returns>The shards that are left, and the currency gained.</returns>
    (ResourceAmount Shards, ResourceAmount Gained) SellShards(string unitId, int amountToSell);
    string? GetTutorialIdForAfterSeeingUnlockPopup();
    string? GetTutorialIdForWhenEnteringGameMode();
    ResourceAmount ElderCurrencyGainedForSellingShards(int amountOfShards);
}
