namespace KalnMeta;

/// <summary>The exchange of shards.</summary>
public interface IElderShopProgression
{
    int GetAmountOfEligibleUnitsWithExcessShards();
}
