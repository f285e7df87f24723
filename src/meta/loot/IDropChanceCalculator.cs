namespace KalnMeta;

/// <summary>Tells what can come out of chests and drop tables, and how likely. Nothing is rolled.</summary>
public interface IDropChanceCalculator
{
    /// <param name="applyMercyState">Reckons with the player's misses so far.</param>
    List<DropChanceEntry> BuildDropChanceTree(ChestId chestId, bool applyMercyState);

    /// <inheritdoc cref="BuildDropChanceTree(ChestId, bool)"/>
    /// <param name="dropTableId">A reference to a drop table or reward, with amount and chance.</param>
    /// <param name="useProbabilityHandlingForRewardList">Reward lists may show other tables than the details of chances do.</param>
    List<DropChanceEntry> BuildDropChanceTree(string dropTableId, bool applyMercyState, bool useProbabilityHandlingForRewardList);

    /// <inheritdoc cref="BuildDropChanceTree(string, bool, bool)"/>
    List<DropChanceEntry> BuildDropChanceTree(List<PossibleReward> possibleRewards, bool applyMercyState, bool useProbabilityHandlingForRewardList);
    List<DropChanceEntry> GetRewardList(string dropTableId);

    /// <summary>What is in the table and in those within it. Chances are fractions of 1.</summary>
    List<PossibleReward> GetPossibleRewards(string dropTableId, LootSource lootSource);
}

/// <summary>A reward, or a drop table with what is in it.</summary>
public class DropChanceEntry
{
    public Reward Reward = null!;
    public string? Id;
    /// <summary>1 is certain.</summary>
    public double Probability;
    /// <summary>None for a reward, and for a table that is shown closed.</summary>
    public List<DropChanceEntry>? Entries;
    public int? MinAmount;
    public int? MaxAmount;
    /// <summary>The first drops are fixed: the chances hold after them.</summary>
    public bool HasHardcodedDrops;
    public DropChanceWithMercyDetails? MercyDetails;

    public override string ToString() => $"{{[DropChanceEntry]: Id: {Id}, Probability: {Probability}, HasHardcodedDrops: {HasHardcodedDrops}}}";
}

/// <summary>How misses make a hit more likely. 1 is certain.</summary>
public class DropChanceWithMercyDetails
{
    public bool isMercySystemActive;
    public int rollsUntilMercySystemActive;
    public int mercySystemActivationThreshold;
    public int rollsWithoutHit;
    public double chanceOfHit;
    public double chanceOfHitIncreaseFromNextMiss;
    public double chanceOfHitWithoutMercyActive;
    public double chanceOfHitFromMercySystem;
    /// <summary>0 when no number of misses makes a hit certain.</summary>
    public int totalRollsForGuaranteedHit;
    /// <inheritdoc cref="totalRollsForGuaranteedHit"/>
    public int rollsLeftForGuaranteedHit;
    public bool isNextRollGuaranteedHit;
}

/// <summary>Equal lines that are shown as one.</summary>
public class StackedEntry(DropChanceEntry entry, int amountMultiplier)
{
    public DropChanceEntry Entry = entry;
    public int AmountMultiplier = amountMultiplier;
    /// <summary>Lines of different amounts that were added up.</summary>
    public int AmountAdditive = 1;
}

public static class DropChanceExtensions
{
    /// <summary>An entry comes before those in it.</summary>
    public static DropChanceEntry? FindDropChanceEntry(this List<DropChanceEntry>? dropChanceEntriesWithMercyState, string dropTableId)
    {
        foreach (DropChanceEntry entry in dropChanceEntriesWithMercyState ?? [])
        {
            if ((entry.Id == dropTableId ? entry : FindDropChanceEntry(entry.Entries, dropTableId)) is { } found) return found;
        }
        return null;
    }
}
