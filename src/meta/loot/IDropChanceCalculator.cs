namespace KalnMeta;

/// <summary>Tells what chests and drop tables can contain, and how likely each reward is. Nothing is drawn.</summary>
public interface IDropChanceCalculator
{
    /// <param name="applyMercyState">Whether the player's rolls without a hit so far raise the chances.</param>
    List<DropChanceEntry> BuildDropChanceTree(ChestId chestId, bool applyMercyState);

    /// <inheritdoc cref="BuildDropChanceTree(ChestId, bool)"/>
    /// <param name="dropTableId">A reference to a drop table or reward, with amount and chance.</param>
    /// <param name="useProbabilityHandlingForRewardList">Whether the result is for a list of rewards, which may show simpler tables than the details of chances.</param>
    List<DropChanceEntry> BuildDropChanceTree(string dropTableId, bool applyMercyState, bool useProbabilityHandlingForRewardList);

    /// <inheritdoc cref="BuildDropChanceTree(string, bool, bool)"/>
    List<DropChanceEntry> BuildDropChanceTree(List<PossibleReward> possibleRewards, bool applyMercyState, bool useProbabilityHandlingForRewardList);
    List<DropChanceEntry> GetRewardList(string dropTableId);

    /// <summary>All possible rewards of a table and the tables inside it. Chances are fractions of 1.</summary>
    List<PossibleReward> GetPossibleRewards(string dropTableId, LootSource lootSource);
}

/// <summary>A reward, or a drop table with its content.</summary>
public class DropChanceEntry
{
    public Reward Reward = null!;
    public string? Id;
    /// <summary>The chance as a fraction of 1.</summary>
    public double Probability;
    /// <summary>The content; null for a reward and for a table that is shown without its content.</summary>
    public List<DropChanceEntry>? Entries;
    public int? MinAmount;
    public int? MaxAmount;
    /// <summary>Whether the first draws are fixed, so that the chances only apply afterwards.</summary>
    public bool HasHardcodedDrops;
    public DropChanceWithMercyDetails? MercyDetails;

    public override string ToString() => $"{{[DropChanceEntry]: Id: {Id}, Probability: {Probability}, HasHardcodedDrops: {HasHardcodedDrops}}}";
}

/// <summary>How rolls without a hit raise a chance, which is given as a fraction of 1.</summary>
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
    /// <summary>After how many rolls a hit is certain; 0 when it never is.</summary>
    public int totalRollsForGuaranteedHit;
    /// <inheritdoc cref="totalRollsForGuaranteedHit"/>
    public int rollsLeftForGuaranteedHit;
    public bool isNextRollGuaranteedHit;
}

/// <summary>Several equal entries that are shown as one.</summary>
public class StackedEntry(DropChanceEntry entry, int amountMultiplier)
{
    public DropChanceEntry Entry = entry;
    public int AmountMultiplier = amountMultiplier;
    /// <summary>The sum of entries with different amounts.</summary>
    public int AmountAdditive = 1;
}

public static class DropChanceExtensions
{
    /// <summary>Searches a tree of entries, each before its content.</summary>
    public static DropChanceEntry? FindDropChanceEntry(this List<DropChanceEntry>? dropChanceEntriesWithMercyState, string dropTableId)
    {
        foreach (DropChanceEntry entry in dropChanceEntriesWithMercyState ?? [])
        {
            if ((entry.Id == dropTableId ? entry : FindDropChanceEntry(entry.Entries, dropTableId)) is { } found) return found;
        }
        return null;
    }
}
