namespace KalnMeta;

public sealed record ChestTierData(ChestId ChestId, ProductCost ProductCost);

/// <summary>Chests that are sold one after the other.</summary>
public interface IChestTiers
{
    int TierIndex { get; }
    List<ChestTierData> Chests { get; }

    /// <summary>Null when all chests are sold.</summary>
    ChestTierData? CurrentChestTierData { get; }
}

public class ChestTiers : IChestTiers
{
    public virtual int TierIndex { get; set; }
    public virtual List<ChestTierData> Chests { get; } = [];
    public virtual ChestTierData? CurrentChestTierData => Chests.ElementAtOrDefault(TierIndex);

    public ChestTiers() { }
    public ChestTiers(ChestId chestId, ProductCost productCost) => AddChestTierData(chestId, productCost);

    public void AddChestTierData(ChestId chestId, ProductCost productCost) => Chests.Add(new(chestId, productCost));
}

// Each event has its own class, by which it recognizes purchases of its chests and moves on to the next chest.

public class HeroReleaseEventChestPurchaseMetaData : ChestTiers, IPurchaseMetaData;
public class LegendaryEventChestPurchaseMetaData : ChestTiers, IPurchaseMetaData;
public class SeasonalEventChestPurchaseMetaData : ChestTiers, IPurchaseMetaData;
